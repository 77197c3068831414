#pragma once

#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// A list of texts as the save file holds it: one array in the published binary record format MS-NRBF.
class TextRecords {
public:
    /// None is an item without a value.
    using Item = std::optional<std::string_view>;

    static std::string Write(std::span<const std::string_view> texts);
    /// Views into the bytes; none when these hold an object of another kind. Throws `std::runtime_error` for damaged
    /// ones.
    static std::optional<std::vector<Item>> Read(std::string_view bytes);

    /// Takes the items as key, value, key, value … An item without a value is an empty value; as a key it throws
    /// `std::runtime_error`, as does a last key that stands alone.
    template <class Visit>
    static void ForEachPair(const std::vector<Item>& items, Visit&& visit) {
        for (size_t i = 0; i < items.size(); i += 2) {
            if (!items[i]) throw std::runtime_error("there is a value without a key");
            if (i + 1 == items.size()) throw std::runtime_error("the last key has no value");
            visit(*items[i], items[i + 1].value_or(""));
        }
    }
};

}  // namespace game
