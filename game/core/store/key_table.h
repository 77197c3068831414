#pragma once

#include <memory>
#include <string_view>
#include <vector>

namespace game {

/// Entries found by their `key`, made for a million of them: a look-up touches one slot and the entry. Entries stay
/// where they are in memory.
template <class Entry>
class KeyTable {
public:
    static size_t HashOf(std::string_view key) { return std::hash<std::string_view>()(key); }

    Entry* Find(std::string_view key) const {
        if (slots_.empty()) return nullptr;
        const size_t hash = HashOf(key);
        return slots_[PlaceOf(key, hash)].entry.get();
    }
    /// Calls `make()` for the entry of a key that has none.
    template <class Make>
    Entry& FindOrAdd(std::string_view key, Make&& make) {
        const size_t hash = HashOf(key);
        if (!slots_.empty())
            if (Entry* found = slots_[PlaceOf(key, hash)].entry.get()) return *found;
        if ((count_ + 1) * 4 > slots_.size() * 3) Grow();
        Slot& slot = slots_[PlaceOf(key, hash)];
        slot = {hash, make()};
        ++count_;
        return *slot.entry;
    }
    /// The entry goes to the caller; none when there is no such key.
    std::unique_ptr<Entry> Take(std::string_view key) {
        if (slots_.empty()) return nullptr;
        size_t hole = PlaceOf(key, HashOf(key));
        std::unique_ptr<Entry> taken = std::move(slots_[hole].entry);
        if (!taken) return nullptr;
        --count_;
        // Those behind it move up, so that no look-up ends at the hole before it reaches its key.
        for (size_t i = Next(hole); slots_[i].entry; i = Next(i)) {
            const size_t home = slots_[i].hash & (slots_.size() - 1);
            if (Distance(home, i) < Distance(hole, i)) continue;
            slots_[hole] = std::move(slots_[i]);
            hole = i;
        }
        return taken;
    }

    size_t size() const { return count_; }
    template <class Visit>
    void ForEach(Visit&& visit) const {
        for (const Slot& slot : slots_)
            if (slot.entry) visit(*slot.entry);
    }

private:
    struct Slot {
        size_t hash = 0;
        std::unique_ptr<Entry> entry;
    };

    size_t Next(size_t place) const { return (place + 1) & (slots_.size() - 1); }
    size_t Distance(size_t from, size_t to) const { return (to - from) & (slots_.size() - 1); }
    /// Where the key is, or the free slot where it belongs.
    size_t PlaceOf(std::string_view key, size_t hash) const {
        size_t place = hash & (slots_.size() - 1);
        while (slots_[place].entry && !(slots_[place].hash == hash && slots_[place].entry->key == key))
            place = Next(place);
        return place;
    }
    void Grow() {
        std::vector<Slot> before = std::exchange(slots_, std::vector<Slot>(std::max<size_t>(64, slots_.size() * 2)));
        for (Slot& slot : before) {
            if (!slot.entry) continue;
            size_t place = slot.hash & (slots_.size() - 1);
            while (slots_[place].entry) place = Next(place);
            slots_[place] = std::move(slot);
        }
    }

    std::vector<Slot> slots_;
    size_t count_ = 0;
};

}  // namespace game
