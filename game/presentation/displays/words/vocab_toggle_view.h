#pragma once

#include "engine/widgets/button.h"

namespace game {

/// The button that switches the words of things: hidden, in the language of the course, in the player's own. Which of
/// them it is can be seen on it.
class VocabToggleView : public engine::Component {
public:
    /// What comes and goes with the button.
    engine::Ref<engine::Object> container;
    engine::Ref<engine::Object> labelsCurrentlyVisibleForeignState, labelsCurrentlyVisibleNativeState,
        labelsCurrentlyHiddenState;

    void ToggleLabels();
    /// Never where the content has no labels.
    void SetVisible(bool visible);
    void OnSelectionChange();
    void OnButtonVisible();

    static constexpr auto Fields() {
        using engine::Field;
        using V = VocabToggleView;
        return ListFields(Field("container", &V::container),
                          Field("labelsCurrentlyVisibleForeignState", &V::labelsCurrentlyVisibleForeignState),
                          Field("labelsCurrentlyVisibleNativeState", &V::labelsCurrentlyVisibleNativeState),
                          Field("labelsCurrentlyHiddenState", &V::labelsCurrentlyHiddenState));
    }

protected:
    void Start() override;

private:
    void SetToNative() { Show(labelsCurrentlyVisibleNativeState); }
    void SetToForeign() { Show(labelsCurrentlyVisibleForeignState); }
    void SetToHidden() { Show(labelsCurrentlyHiddenState); }
    void Show(const engine::Ref<engine::Object>& state);
};

}  // namespace game
