#pragma once

#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/ui/menus/base_menu_view.h"

namespace engine {
class Button;
}

namespace game {

/// A menu that is seen while a flag of `ManagerModel` is set. Escape presses its button `close`, see
/// `engine::BackKey`.
class FlagMenuView : public BaseMenuView {
public:
    engine::Ref<engine::Button> close;
    /// Made narrower where the screen is; may be missing.
    engine::Ref<engine::Widget> page;
    /// All of the page gets smaller instead, since what is on it stands side by side. On an upright screen it doesn't.
    bool keepsShape = false;

    static constexpr auto Fields() {
        using engine::Field;
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(Field("close", &FlagMenuView::close), Field("page", &FlagMenuView::page),
                                         Field("keepsShape", &FlagMenuView::keepsShape)));
    }

protected:
    /// Its key in the store.
    virtual std::string_view Flag() const = 0;
    /// After each change of the flag.
    virtual void OnVisibilityChange(bool visible) { visible ? Show() : Hide(); }

    // Whoever overrides these calls them too.
    void Start() override;
    void Frame() override;

    /// In place of the page's own; it still gets narrower where the screen is.
    void SetPageWidth(int width) { widthOfPage_ = width; }

    /// Adds a click handler, or logs what the scene lacks.
    void AddClick(engine::Button* button, std::string_view name, std::string_view view, Callback onClick) const;

private:
    void FitPage();

    int widthOfPage_ = 0;
};

}  // namespace game
