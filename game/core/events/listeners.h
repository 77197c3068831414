#pragma once

#include "engine/core/callback.h"

namespace game {

/// Listeners in the order in which they were added, for the main thread. A run calls those that were there when it
/// began, whatever they add or remove meanwhile. An exception ends the run and reaches whoever started it.
template <class... Args>
class Listeners {
public:
    using Listener = engine::Callback<void(Args...)>;

    bool IsEmpty() const { return !entries_ || entries_->empty(); }
    void Add(Listener listener) {
        auto& entries = Editable();
        // What is seldom or never raised would otherwise keep all that ever listened.
        if (entries.size() == entries.capacity()) {
            EraseDead(entries);
            entries.reserve(entries.size() * 2);
        }
        entries.push_back(std::move(listener));
    }
    /// Takes away the last equal one.
    void Remove(const Listener& listener) {
        if (!entries_) return;
        for (size_t i = entries_->size(); i-- > 0;) {
            if (!((*entries_)[i] == listener)) continue;
            auto& entries = Editable();
            // Its owner may go with it, and look at this list.
            const Listener removed = std::move(entries[i]);
            entries.erase(entries.begin() + ptrdiff_t(i));
            return;
        }
    }
    bool Has(const Listener& listener) const {
        return entries_ && std::find(entries_->begin(), entries_->end(), listener) != entries_->end();
    }
    /// The first one whose owner was destroyed, or none.
    const Listener* FindDead() const {
        if (entries_)
            for (const Listener& listener : *entries_)
                if (!listener.IsOwnerAlive()) return &listener;
        return nullptr;
    }
    void DropDead() {
        if (FindDead()) EraseDead(Editable());
    }

    void operator()(Args... args) const {
        const auto entries = entries_;
        if (!entries) return;
        for (const Listener& listener : *entries) listener(args...);
    }

private:
    static void EraseDead(std::vector<Listener>& entries) {
        std::erase_if(entries, [](const Listener& listener) { return !listener.IsOwnerAlive(); });
    }
    /// A copy of its own while a run goes through the entries.
    std::vector<Listener>& Editable() {
        if (!entries_)
            entries_ = std::make_shared<std::vector<Listener>>();
        else if (entries_.use_count() > 1)
            entries_ = std::make_shared<std::vector<Listener>>(*entries_);
        return *entries_;
    }

    std::shared_ptr<std::vector<Listener>> entries_;
};

}  // namespace game
