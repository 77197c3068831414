#pragma once

#include <memory>

#include "game/core/store/collections.h"

namespace game {

/// The pairs of a save.
using SavedTexts = Dictionary<std::string, std::string>;

/// The save on its way to a remote store or back, with the time of its last push.
class SaveStateObject {
public:
    static constexpr std::string_view TIME_STAMP = "TIME_STAMP";

    /// Of a payload that the save pushes, the save's own pairs: a stamp set here is set there.
    std::shared_ptr<SavedTexts> scalars = std::make_shared<SavedTexts>();

    /// Whole seconds since 1970; 0 when there is no stamp.
    int64_t Time() const { return TimeOf(*scalars); }
    static int64_t TimeOf(const SavedTexts& pairs);
    static int64_t Now();
    void AddTimeStamp();

    /// Key, value, key, value …: views, for as long as the pairs don't change. Left out are pairs that hold a "#",
    /// which parts the joined form, and the account's token.
    std::vector<std::string_view> GetModArray() const;

    std::string GetBytes() const;
    /// Throws `std::runtime_error` for what `GetBytes` can't have made; the pairs stay as they were.
    void readBinary(std::string_view bytes);

    /// "key1#value1#key2#value2".
    std::string GetBigString() const;
    /// A last key without a value is left out.
    void ReadBigString(std::string_view text);

    /// Items 1 and 2 are a pair, 3 and 4 the next; a last one without a partner is left out.
    static std::shared_ptr<SavedTexts> PairsOf(const std::vector<std::string>& items);
};

}  // namespace game
