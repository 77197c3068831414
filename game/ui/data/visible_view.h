#pragma once

#include "game/ui/data/bool_view.h"

namespace game {

/// Shows its object while the value is true, also one that it has hidden itself. Whoever else switches the object on, as
/// a menu that opens does with all its children, doesn't show it against its key.
class VisibleView : public BoolView {
protected:
    void Enabled() override;
    void Listener(bool value) override;

private:
    std::optional<bool> latest_;
};

}  // namespace game
