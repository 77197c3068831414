#pragma once

#include "engine/audio/audio_source.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/tween.h"

namespace game {

/// A star that the player has won. Each time its object is switched on it flies in after a pause: its picture shows,
/// its sound is heard, and its tweens play.
class AdventureRewardStar : public engine::Component {
public:
    /// In seconds. Stars come one after the other because each waits longer.
    float initPause = 0;
    /// Its effects start only once it has landed; else they are on from the beginning.
    bool fxOnAnimStop = false;
    std::vector<engine::Ref<engine::Object>> fxSystems;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("initPause", &AdventureRewardStar::initPause),
                          Field("fxOnAnimStop", &AdventureRewardStar::fxOnAnimStop),
                          Field("fxSystems", &AdventureRewardStar::fxSystems));
    }

protected:
    void Enabled() override;

private:
    engine::Routine InitStar();
    void TurnFX(bool on);
    bool IsFlying() const;

    engine::Ref<engine::AudioSource> sound_;
    engine::Ref<engine::Sprite> picture_;
    std::vector<engine::Ref<engine::Tween>> flyIn_;
};

}  // namespace game
