#pragma once

#include "engine/scene/component.h"
#include "game/core/events/dispatcher.h"

namespace game {

/// Lets the device draw breath when the application comes back: it runs at half the frame rate for a moment.
class ResumeView : public engine::Component {
public:
    Dispatcher dispatcher;

    void WaitToResetFPS();

protected:
    void Paused(bool paused) override;
};

}  // namespace game
