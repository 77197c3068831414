#pragma once

#include "engine/scene/component.h"
#include "game/core/store/globals.h"

namespace game {

/// Calls the listeners of polled keys once a frame. The application's scenes hold exactly one for the whole run.
class GlobalPolling : public engine::Component {
protected:
    void Frame() override { Globals::Instance().Poll(); }
};

}  // namespace game
