/*
 * Keeps the menus in a table by id and passes requests on through the virtual `ShowById`, so a
 * menu can answer in its own way.
 */
#include "game/ui/menus/menu_service.h"

#include "engine/core/instances.h"

namespace game {

MenuService& MenuService::Instance() { return engine::Single<MenuService>(); }

void MenuService::Add(const std::string& id, BaseMenuView& menu) {
    // The id stays taken until `Remove` or `Clear`; a later menu with it is dropped silently.
    if (!Contains(id)) menus_.insert_or_assign(id, menu);
}

BaseMenuView* MenuService::Get(std::string_view id) const {
    const auto* menu = menus_.Find(id);
    return menu ? menu->Get() : nullptr;
}

void MenuService::Show(std::string_view id) const {
    if (BaseMenuView* menu = Get(id)) menu->ShowById(true);
}

void MenuService::Hide(std::string_view id) const {
    if (BaseMenuView* menu = Get(id)) menu->ShowById(false);
}

}  // namespace game
