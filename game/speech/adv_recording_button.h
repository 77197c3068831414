#pragma once

#include "engine/widgets/button.h"

namespace game {

/// Makes the button beside it one to hold while speaking.
class HoldToSpeak : public engine::Component {
protected:
    void Start() override { button_ = Get<engine::Button>(); }
    void Frame() override;
    /// A recording doesn't outlive its button.
    void Disabled() override { SetPressed(false); }

    /// It went down, or came up.
    virtual void OnHold(bool pressed) = 0;

private:
    void SetPressed(bool pressed);

    engine::Ref<engine::Button> button_;
    bool pressed_ = false;
};

/// For spoken answers: "ADV_START_RECORDING" when it goes down, "ADV_STOP_RECORDING" when it comes up.
class AdvRecordingButton : public HoldToSpeak {
    void OnHold(bool pressed) override;
};

}  // namespace game
