#include "engine/text/phrases.h"

#include "engine/assets/resources.h"
#include "engine/core/json.h"
#include "engine/text/text.h"

namespace engine {

namespace {

/// How far behind the beginning of one, two or three signs the last place lies about which they say something. The
/// first of their weights is for that place, the next one for the place before it.
constexpr size_t kReach[] = {3, 2, 3};

/// Up to here the model is wrong as often as right, and cuts words such as めがね.
constexpr int kDoubt = 100;

uint64_t KeyOf(std::u32string_view signs) {
    uint64_t key = 0;
    for (const char32_t c : signs) key = key << 21 | c;
    return key;
}

}  // namespace

Phrases::Phrases() {
    const Json model = Json::Parse(Resources::Instance().LoadText("Fonts/JapanesePhrases").value_or("{}"));
    // "BW2" has the second weights of two signs.
    for (const auto& [name, group] : model.Members())
        for (const auto& [signs, weight] : group.Members()) {
            weights_[KeyOf(text::ToUtf32(signs))].at(size_t(name.at(2) - '1')) = int(weight.Integer());
            total_ += int(weight.Integer());
        }
}

std::vector<int> Phrases::Scores(std::u32string_view text) const {
    std::vector<int> scores(text.size(), -total_ / 2 - kDoubt);
    for (size_t begin = 0; begin < text.size(); ++begin)
        for (size_t length = 1; length <= kLongest && begin + length <= text.size(); ++length) {
            const auto found = weights_.find(KeyOf(text.substr(begin, length)));
            if (found == weights_.end()) continue;
            size_t place = begin + kReach[length - 1];
            for (const int weight : found->second) {
                if (place < text.size()) scores[place] += weight;
                if (place-- == 0) break;
            }
        }
    return scores;
}

}  // namespace engine
