#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"

namespace game {

/// Writes what is typed into the input field beside it to a key. The event "RESET_INPUT" empties every such field; an
/// event named like the key, sent with true, empties this one.
class InputView : public engine::Component {
public:
    std::string target;
    /// Clicked when the player submits the field; may be none.
    engine::Ref<engine::Button> SubmitButton;
    /// Gets the focus on tab, and on submit when there is no button; may be none.
    engine::Ref<engine::InputField> nextInput;

    static constexpr auto Fields() {
        return ListFields(engine::Field("target", &InputView::target),
                          engine::Field("SubmitButton", &InputView::SubmitButton),
                          engine::Field("nextInput", &InputView::nextInput));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void OnInputChange();
    void OnSubmit();
    void OnReset() { TargetReset(true); }
    void TargetReset(bool reset);

    engine::Ref<engine::InputField> input_;
    bool hadFocus_ = false;
};

}  // namespace game
