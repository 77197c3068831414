#pragma once

#include "game/ui/bool_view.h"

namespace game {

/// Shows its object while the value is true, also one that it has hidden itself.
class VisibleView : public BoolView {
protected:
    void Listener(bool value) override;
};

}  // namespace game
