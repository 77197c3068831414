#pragma once

#include "engine/scene/object.h"
#include "engine/widgets/touch/touch_target.h"

namespace game {

/// Takes a tap on a person over whom a goal's mark stands, or with whom the talk to do now is, for a tap on the mark.
/// It belongs on the camera's rig, after the `CamView`: the way to the talk then replaces the one to the tapped point.
/// All other taps are left alone; after one on somebody else a hint tells who wants to talk, or that a search goes on.
class PersonTap : public engine::Component, public engine::TouchTarget {
public:
    void OnClick() override;
};

}  // namespace game
