#pragma once

#include "game/ui/data/bool_view.h"

namespace game {

/// Destroys its object once the value is true.
class DestroyView : public BoolView {
protected:
    void Listener(bool value) override;
};

}  // namespace game
