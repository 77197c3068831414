/*
 * Maps ids to widgets, where a later `Add` under the same id replaces the earlier one and an
 * unknown id gives an empty widget.
 */
#include "game/ui/widget_service.h"

#include "engine/core/instances.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

WidgetService& WidgetService::Instance() { return engine::Single<WidgetService>(); }

void WidgetService::Add(std::string_view id, const Widget& widget) { buttons.insert_or_assign(std::string(id), widget); }

WidgetService::Widget WidgetService::Get(std::string_view id) const {
    const auto found = buttons.find(id);
    return found == buttons.end() ? Widget() : found->second;
}

void WidgetService::Remove(std::string_view id) {
    if (!Contains(id)) return;
    // A copy, since the view may look into a string that the listeners below change.
    const std::string key(id);
    try {
        TutorialService::Instance().Remove(Get(key));
    } catch (...) {
        // A listener failed. The owner goes all the same and won't ask again.
        buttons.erase(key);
        throw;
    }
    buttons.erase(key);
}

// An owner that comes late doesn't remove the widget that has taken its id.
void WidgetService::Remove(std::string_view id, const Widget& widget) {
    if (Contains(id) && Get(id) == widget) Remove(id);
}

}  // namespace game
