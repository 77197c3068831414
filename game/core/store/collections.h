#pragma once

#include <deque>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace game {

template <class T>
using List = std::vector<T>;

/// A kind of its own beside the lists: the store never reads one as the other.
template <class T>
struct Array : std::vector<T> {
    using std::vector<T>::vector;
    bool operator==(const Array&) const = default;
};

template <class T>
using Queue = std::deque<T>;

namespace detail {

/// Entries in the order in which they were added, found by their key.
template <class Key, class Entry, auto KeyOf>
class Ordered {
public:
    using Asked = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;
    using iterator = typename std::list<Entry>::iterator;
    using const_iterator = typename std::list<Entry>::const_iterator;

    Ordered() = default;
    Ordered(const Ordered& o) : entries_(o.entries_) { Index(); }
    Ordered(Ordered&&) noexcept = default;
    Ordered& operator=(Ordered o) noexcept {
        entries_.swap(o.entries_);
        places_.swap(o.places_);
        return *this;
    }

    bool Has(Asked key) const { return places_.contains(key); }
    bool Remove(Asked key) {
        const auto place = places_.find(key);
        if (place == places_.end()) return false;
        const iterator entry = *place;
        places_.erase(place);
        entries_.erase(entry);
        return true;
    }
    void clear() {
        places_.clear();
        entries_.clear();
    }

    size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

protected:
    struct Hash {
        using is_transparent = void;
        size_t operator()(iterator entry) const { return std::hash<Key>()(KeyOf(*entry)); }
        size_t operator()(Asked key) const { return std::hash<std::remove_cvref_t<Asked>>()(key); }
    };
    struct Equal {
        using is_transparent = void;
        bool operator()(iterator a, iterator b) const { return KeyOf(*a) == KeyOf(*b); }
        bool operator()(Asked key, iterator entry) const { return key == KeyOf(*entry); }
        bool operator()(iterator entry, Asked key) const { return key == KeyOf(*entry); }
    };

    void Index() {
        for (auto entry = entries_.begin(); entry != entries_.end();) {
            const auto next = std::next(entry);
            if (!places_.insert(entry).second) entries_.erase(entry);
            entry = next;
        }
    }
    Entry* Find(Asked key) const {
        const auto place = places_.find(key);
        return place == places_.end() ? nullptr : &**place;
    }
    template <class... Args>
    Entry& Append(Args&&... args) {
        entries_.emplace_back(std::forward<Args>(args)...);
        places_.insert(std::prev(entries_.end()));
        return entries_.back();
    }

    std::list<Entry> entries_;
    std::unordered_set<iterator, Hash, Equal> places_;
};

template <class T>
const T& Itself(const T& entry) {
    return entry;
}
template <class Key, class T>
const Key& FirstOf(const std::pair<const Key, T>& entry) {
    return entry.first;
}

}  // namespace detail

/// A set that is gone through in the order in which its elements were added.
template <class T>
class Set : public detail::Ordered<T, T, &detail::Itself<T>> {
public:
    Set() = default;
    Set(std::initializer_list<T> elements) {
        this->entries_ = std::list<T>(elements);
        this->Index();
    }

    /// False when it is there already.
    bool Add(T element) {
        if (this->Has(element)) return false;
        this->Append(std::move(element));
        return true;
    }
    bool operator==(const Set& o) const { return this->entries_ == o.entries_; }
};

/// A map that is gone through in the order in which its keys were added, as pairs of key and value.
template <class Key, class T>
class Dictionary : public detail::Ordered<Key, std::pair<const Key, T>, &detail::FirstOf<Key, T>> {
public:
    using key_type = Key;
    using mapped_type = T;
    using Asked = typename detail::Ordered<Key, std::pair<const Key, T>, &detail::FirstOf<Key, T>>::Asked;

    Dictionary() = default;
    Dictionary(std::initializer_list<std::pair<const Key, T>> entries) {
        this->entries_ = std::list<std::pair<const Key, T>>(entries);
        this->Index();
    }

    /// None when there is no such key.
    const T* Find(Asked key) const {
        const auto* entry = this->Ordered::Find(key);
        return entry ? &entry->second : nullptr;
    }
    T* Find(Asked key) {
        auto* entry = this->Ordered::Find(key);
        return entry ? &entry->second : nullptr;
    }
    /// The value of a key, made when it is missing.
    T& operator[](Asked key) {
        T* found = Find(key);
        return found ? *found : this->Append(Key(key), T()).second;
    }
    void insert_or_assign(Asked key, T value) { (*this)[key] = std::move(value); }

    using detail::Ordered<Key, std::pair<const Key, T>, &detail::FirstOf<Key, T>>::begin;
    using detail::Ordered<Key, std::pair<const Key, T>, &detail::FirstOf<Key, T>>::end;
    auto begin() { return this->entries_.begin(); }
    auto end() { return this->entries_.end(); }
    bool operator==(const Dictionary& o) const { return this->entries_ == o.entries_; }
};

/// Puts an object under shared ownership, as the store holds it: `globals.Set(key, Share(Set<std::string>{"a", "b"}))`.
template <class T>
std::shared_ptr<T> Share(T object) {
    return std::make_shared<T>(std::move(object));
}

}  // namespace game
