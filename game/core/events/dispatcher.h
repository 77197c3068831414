#pragma once

#include "game/core/store/globals.h"

namespace game {

/// Events by name. Every listener has run before `Dispatch` returns, and nothing is kept of what was sent.
///
///     Dispatcher::Instance().AddListener("Log.MODEL_LOG_CHANGED", engine::Bind<&LogView::OnLogChanged>(this));
///     Dispatcher::Instance().Dispatch("Log.MODEL_LOG_CHANGED");
///
/// Listeners are those of the store: they take the payload, the payload converted to the kind of their argument, or
/// nothing. An exception from one ends the event and reaches the one who raised it, as does raising an event from
/// inside one of its own listeners.
class Dispatcher {
public:
    /// The application's events. One of your own is heard by nobody else's listeners.
    static Dispatcher& Instance();
    Dispatcher();

    void Dispatch(std::string_view event, engine::Value payload = engine::Value::Plain());
    /// For who may be called by one of the event's own listeners: it is raised on the timer's next pass then, else at once.
    void DispatchWhenFree(const std::string& event);

    template <class... Argument>
    void AddListener(std::string_view event, engine::Callback<void(Argument...)> listener) {
        Globals::Instance().AddListener(EventKey(event), std::move(listener), false);
    }
    template <class... Argument>
    void RemoveListener(std::string_view event, const engine::Callback<void(Argument...)>& listener) {
        Globals::Instance().RemoveListener(EventKey(event), listener);
    }
    template <class... Argument>
    bool HasListener(std::string_view event, const engine::Callback<void(Argument...)>& listener) const {
        return Globals::Instance().HasListener(EventKey(event), listener);
    }

private:
    std::string EventKey(std::string_view event) const { return std::string(key_).append(event); }

    std::string key_;
};

}  // namespace game
