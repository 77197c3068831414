#pragma once

#include "engine/core/routine.h"
#include "engine/scene/object.h"

namespace game {

/// Starts a row of fountains, one after the other, and again after a while. They stop by themselves.
class FX_FountainControl : public engine::Component {
public:
    /// Seconds from the end of a run to the next one.
    float playEvery = 10;
    /// Seconds between two fountains.
    float delayInterval = 0;
    /// 2 takes every other one.
    int skipFounts = 1;
    bool reversePlay = false;
    /// Asks for a run as soon as none is playing.
    bool reActivateManually = false;
    /// Each run goes its own way.
    bool randomizeFountain = false;
    std::vector<engine::Ref<engine::Object>> fountainList;
    /// In game time.
    double playAt = 0;
    bool isPlaying = false;

    void PlayFountain();
    void PlayFountain(float delay, int skip, bool reverse);
    engine::Routine RunFountain(float delay, int skip, bool reverse);

    static constexpr auto Fields() {
        using engine::Field;
        using Fx = FX_FountainControl;
        return ListFields(Field("playEvery", &Fx::playEvery), Field("delayInterval", &Fx::delayInterval),
                          Field("skipFounts", &Fx::skipFounts), Field("reversePlay", &Fx::reversePlay),
                          Field("randomizeFountain", &Fx::randomizeFountain));
    }

protected:
    void Start() override;
    void Frame() override;
    void Disabled() override { isPlaying = false; }
};

}  // namespace game
