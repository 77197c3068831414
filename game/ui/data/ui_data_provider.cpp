/*
 * Keeps the records of listeners by key, so that they can be moved or removed together. Adding and
 * removing through the provider ends in Register and Unregister, which keep this list up to date.
 */
#include "game/ui/data/ui_data_provider.h"

#include "engine/core/log.h"

namespace game {

void UIDataProvider::Register(std::string_view key, Record record) { listeners_[key].push_back(std::move(record)); }

void UIDataProvider::Unregister(std::string_view key, const IRegisteredCallback& callback) {
    List<Record>* records = listeners_.Find(key);
    if (!records) return;
    const auto found = std::ranges::find_if(*records, [&](const Record& record) { return record->Matches(callback); });
    // Takes out the first match alone: a callback added twice for a key stays once.
    if (found != records->end()) records->erase(found);
    if (records->empty()) listeners_.Remove(key);
}

// The copy lets callers walk the records while listeners_ changes under them, as it may in
// RemoveAll and TransferFrom.
std::vector<std::pair<std::string, UIDataProvider::Record>> UIDataProvider::Records() const {
    std::vector<std::pair<std::string, Record>> all;
    for (const auto& [key, records] : listeners_)
        for (const Record& record : records) all.emplace_back(key, record);
    return all;
}

void UIDataProvider::TransferFrom(const UIDataProvider& other) {
    // A listener is added before it is called: one that fails has moved all the same, and the others follow.
    for (const auto& [key, record] : other.Records())
        engine::Guarded(key, [&] { record->Transfer(key, *this); });
}

void UIDataProvider::RemoveAll() {
    for (const auto& [key, record] : Records()) record->Unregister(key, *this);
}

}  // namespace game
