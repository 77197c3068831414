#pragma once

#include "engine/scene/object.h"

namespace game {

/// Keeps its object while scenes are replaced, if that is a root; a child goes with its root.
class Preserve : public engine::Component {
protected:
    void Created() override {
        if (!object().Parent()) object().KeepAcrossScenes();
    }
};

}  // namespace game
