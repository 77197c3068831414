#pragma once

#include "engine/widgets/widget.h"

namespace game {

/// The dark behind a dialog, on a widget of its own. It comes and goes with the dialog; where another one waits for its
/// turn it stays while they change places.
class PopupShade : public engine::Component {
protected:
    void Created() override;
    void Frame() override;

private:
    void Show(float share);

    /// Of the widget as the scene has it.
    float alpha_ = 1;
};

}  // namespace game
