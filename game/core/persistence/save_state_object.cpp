/*
 * Turns the pairs of a save into bytes or one joined text and back. Both outward forms start from
 * the same filtered list, so they leave out the same pairs. Each read fills a fresh dictionary and
 * then puts it in place, so pairs shared with another holder aren't changed by reading.
 */
#include "game/core/persistence/save_state_object.h"

#include "engine/core/clock.h"
#include "engine/text/number.h"
#include "engine/text/text.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/text_records.h"

namespace game {

namespace text = engine::text;

namespace {
constexpr std::string_view kSeparator = "#";
}

int64_t SaveStateObject::TimeOf(const SavedTexts& pairs) {
    const std::string* stamp = pairs.Find(TIME_STAMP);
    // A stamp that can't be read as a number counts as 0, just like a missing one.
    return stamp ? text::ParseLong(*stamp).value_or(0) : 0;
}

int64_t SaveStateObject::Now() { return int64_t(engine::Clock::Instance().UtcNow().UnixSeconds()); }

void SaveStateObject::AddTimeStamp() { (*scalars)[TIME_STAMP] = text::FromNumber(Now()); }

std::vector<std::string_view> SaveStateObject::GetModArray() const {
    std::vector<std::string_view> items;
    items.reserve(scalars->size() * 2);
    for (const auto& [key, value] : *scalars) {
        // The whole pair is skipped, since dropping one text would shift the later keys into the
        // places of values.
        if (key.contains(kSeparator) || value.contains(kSeparator) || key == Persist::ACCOUNT_TOKEN) continue;
        items.push_back(key);
        items.push_back(value);
    }
    return items;
}

std::string SaveStateObject::GetBytes() const { return TextRecords::Write(GetModArray()); }

void SaveStateObject::readBinary(std::string_view bytes) {
    const auto items = TextRecords::Read(bytes);
    if (!items) throw std::runtime_error("these are no pairs of texts");
    const auto pairs = std::make_shared<SavedTexts>();
    TextRecords::ForEachPair(*items, [&](std::string_view key, std::string_view value) { (*pairs)[key] = value; });
    scalars = pairs;
}

std::string SaveStateObject::GetBigString() const {
    std::string joined;
    for (const std::string_view item : GetModArray()) joined.append(item).append(kSeparator);
    // Takes off the last separator, which must be a single character for this: "a#1#b#2#" becomes
    // "a#1#b#2".
    if (!joined.empty()) joined.pop_back();
    return joined;
}

void SaveStateObject::ReadBigString(std::string_view joined) {
    scalars = PairsOf(joined.contains(kSeparator) ? text::Split(joined, kSeparator) : std::vector<std::string>());
}

std::shared_ptr<SavedTexts> SaveStateObject::PairsOf(const std::vector<std::string>& items) {
    const auto pairs = std::make_shared<SavedTexts>();
    // Comparing i + 1 keeps an empty list from underflowing; a repeated key takes its later value.
    for (size_t i = 0; i + 1 < items.size(); i += 2) (*pairs)[items[i]] = items[i + 1];
    return pairs;
}

}  // namespace game
