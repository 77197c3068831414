/*
 * Passes each call on to the single `WidgetService` and holds no widgets itself, so what is added
 * here is found there too.
 */
#pragma once

#include "engine/core/instances.h"
#include "game/ui/widget_service.h"

namespace game {

/// The way to the registry for views.
class Widgets final {
public:
    using Widget = IWidgetService::Widget;

    static Widgets& Instance() { return engine::Single<Widgets>(); }

    void Add(std::string_view id, const Widget& widget) { Registry().Add(id, widget); }
    Widget Get(std::string_view id) const { return Registry().Get(id); }
    void Remove(std::string_view id) { Registry().Remove(id); }
    void Remove(std::string_view id, const Widget& widget) { Registry().Remove(id, widget); }
    bool Contains(std::string_view id) const { return Registry().Contains(id); }
    void Clear() { Registry().Clear(); }

private:
    // The other methods reach the registry only through this one, and know just its interface.
    static IWidgetService& Registry() { return WidgetService::Instance(); }
};

}  // namespace game
