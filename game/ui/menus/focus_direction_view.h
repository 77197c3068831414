#pragma once

#include "engine/scene/object.h"

namespace game {

/// Lets the `KeyFocus` beside it go from right to left in languages that are read so.
class FocusDirectionView : public engine::Component {
protected:
    void Start() override;

private:
    void OnAlignment(int alignment);
};

}  // namespace game
