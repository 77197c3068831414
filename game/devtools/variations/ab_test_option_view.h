#pragma once

#include "engine/widgets/label.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// One segment of an A/B test as a button, marked for what it is.
class ABTestOptionView : public BaseMenuView {
public:
    /// Active is what the device runs, selected what it will run from the next start on.
    enum class State { NotSelected, SelectedAndActive, SelectedNotActive, ActiveNotSelected };

    engine::Ref<engine::Label> optionLabel;
    engine::Ref<engine::Object> selectedAndActiveObject, selectedNotActiveObject, activeNotSelectedObject;
    /// Its place in the test.
    int index = 0;
    /// The segment's id.
    std::string Value;

    const std::string& Text() const { return labelText_; }
    void SetText(const std::string& newText);
    void SetState(State state);
    void ClearCurrentState() { SetState(State::NotSelected); }

    static constexpr auto Fields() {
        using engine::Field;
        using V = ABTestOptionView;
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(Field("optionLabel", &V::optionLabel),
                                         Field("selectedAndActiveObject", &V::selectedAndActiveObject),
                                         Field("selectedNotActiveObject", &V::selectedNotActiveObject),
                                         Field("activeNotSelectedObject", &V::activeNotSelectedObject)));
    }

protected:
    void Start() override { init(); }

private:
    std::string labelText_;
};

}  // namespace game
