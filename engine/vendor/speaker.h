#pragma once

#include "engine/vendor/vendor.h"

namespace engine {

/// The device's loudspeaker, as far as the platform has a mute switch of its own.
class Speaker : public Vendor<Speaker, class SpeakerStandIn> {
public:
    /// Sound plays while the mute switch is on.
    virtual void IgnoreMuteSwitch() = 0;
};

/// For devices without one.
class SpeakerStandIn : public Speaker {
public:
    bool ignoresMuteSwitch = false;

    void IgnoreMuteSwitch() override { ignoresMuteSwitch = true; }
};

}  // namespace engine
