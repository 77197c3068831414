#pragma once

#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The menus by their "?menu=" id. An id that nobody has is ignored everywhere.
class MenuService {
public:
    static MenuService& Instance();

    /// The first one with an id keeps it.
    void Add(const std::string& id, BaseMenuView& menu);
    /// None when there is none.
    BaseMenuView* Get(std::string_view id) const;
    /// Whichever menu has it.
    void Remove(std::string_view id) { menus_.Remove(id); }
    bool Contains(std::string_view id) const { return menus_.Has(id); }
    void Clear() { menus_.clear(); }

    void Show(std::string_view id) const;
    void Hide(std::string_view id) const;

private:
    Dictionary<std::string, engine::Ref<BaseMenuView>> menus_;
};

}  // namespace game
