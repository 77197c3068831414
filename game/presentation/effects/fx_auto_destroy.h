#pragma once

#include "engine/particles/particles.h"

namespace game {

/// Clears an effect away once nothing of it is left.
class FX_AutoDestroy : public engine::Component {
public:
    /// Hides the object then.
    bool setInactive = false;
    /// Destroys it then.
    bool deleteWhenDone = true;
    std::vector<engine::Ref<engine::ParticleSystem>> pSystems;

    void GetAllPS();
    void CheckForFXFinish();

    static constexpr auto Fields() {
        return ListFields(engine::Field("setInactive", &FX_AutoDestroy::setInactive),
                          engine::Field("deleteWhenDone", &FX_AutoDestroy::deleteWhenDone));
    }

protected:
    void Start() override { GetAllPS(); }
    void Frame() override { CheckForFXFinish(); }
};

}  // namespace game
