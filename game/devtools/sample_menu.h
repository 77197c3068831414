#pragma once

#include "game/core/store/globals.h"
#include "game/ui/menus/menu_view.h"

namespace game {

/// A menu that begins hidden, for scenes that show what names can do. It answers "this.line" with what the store holds
/// under "gallery.line", where `values` is "gallery.".
class SampleMenu : public MenuView {
public:
    std::string values;

    std::string GetValue(const std::string& id) override { return Globals::Instance().Get<std::string>(values + id); }

    static constexpr auto Fields() {
        return CombinedFields(MenuView::Fields(), ListFields(engine::Field("values", &SampleMenu::values)));
    }

protected:
    void Start() override {
        MenuView::Start();
        SetVisible(false);
    }
};

}  // namespace game
