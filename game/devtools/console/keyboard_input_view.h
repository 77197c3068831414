#pragma once

#include "engine/scene/component.h"

namespace game {

/// The back-quote key and the left bracket open and close the developer's console.
class KeyboardInputView : public engine::Component {
protected:
    void Frame() override;
};

}  // namespace game
