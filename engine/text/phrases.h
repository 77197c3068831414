#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/instances.h"

namespace engine {

/// Finds the phrases of Japanese, which writes no spaces: a word with the endings that hang on it. Lines read well that
/// end between two of them.
class Phrases {
public:
    static const Phrases& Instance() { return Single<Phrases>(); }

    /// For each sign how well a line could begin with it: above 0 it begins a phrase, and below it is the worse, the
    /// closer the sign belongs to the one before it.
    std::vector<int> Scores(std::u32string_view text) const;

private:
    friend class Instances;
    /// Reads the model that ships beside the fonts. Without it there are no phrases.
    Phrases();

    static constexpr size_t kLongest = 3;
    /// One to three signs that stand side by side say something about each place round them.
    std::unordered_map<uint64_t, std::array<int, 6>> weights_;
    /// What all of them say together: more than half of it is needed for a phrase.
    int total_ = 0;
};

}  // namespace engine
