#pragma once

#include "engine/scene/component.h"

namespace game::Adv {

/// The adventure's keys: F shows the words of a place, in the language of the course, in the player's, or not at all.
/// With the sheet's `dev_mode_enabled`, T marks the right answers and Y ends the goal that is played.
class KeyboardInputView : public engine::Component {
protected:
    void Start() override;
    void Frame() override;
};

}  // namespace game::Adv
