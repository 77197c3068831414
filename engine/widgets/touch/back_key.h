#pragma once

#include "engine/scene/object.h"

namespace engine {

class Button;

/// Beside a button: Escape clicks it while a finger could reach it. Of several, the one that came last. Pressed by a
/// key, it keeps the focus whatever that brings, so that the next press leads back.
class BackKey : public Component {
public:
    /// The button that it would click now; none when no finger could reach any.
    static Button* Answering();
    /// Escape has closed something else in this frame, and clicks no button.
    static void Take();
    /// It has done something in this frame.
    static bool IsTaken();

protected:
    void Enabled() override;
    void Disabled() override;
    void Frame() override;
};

}  // namespace engine
