#pragma once

#include "engine/scene/object.h"

namespace game {

/// Something of a place that is heard now and then while the player explores it, such as a station's bell. It waits
/// while people talk.
class SoundNowAndThen : public engine::Component {
public:
    /// See `EffectSounds`.
    std::string thing;
    /// Seconds from one to the next. The first comes after half of them.
    float every = 60;

    static constexpr auto Fields() {
        return ListFields(engine::Field("thing", &SoundNowAndThen::thing),
                          engine::Field("every", &SoundNowAndThen::every));
    }

protected:
    void Created() override { wait_ = every / 2; }
    void Frame() override;

private:
    float wait_ = 0;
};

}  // namespace game
