#pragma once

#include "engine/assets/resources.h"

namespace game {

/// Makes an effect where it stands whenever it is shown, and takes it away with itself.
class FX_SpawnFXOnEnable : public engine::Component {
public:
    std::shared_ptr<engine::Template> fxToSpawn;
    engine::Ref<engine::Object> spawnedFX;

    static constexpr auto Fields() { return ListFields(engine::Field("fxToSpawn", &FX_SpawnFXOnEnable::fxToSpawn)); }

protected:
    void Enabled() override;
    void Disabled() override;
};

/// Makes an effect where it stands whenever it is asked to.
class FXTestSpawn : public engine::Component {
public:
    std::shared_ptr<engine::Template> fx;
    bool spawnFX = false;

    void Spawn();

    static constexpr auto Fields() {
        return ListFields(engine::Field("fx", &FXTestSpawn::fx), engine::Field("spawnFX", &FXTestSpawn::spawnFX));
    }

protected:
    void Frame() override;
};

}  // namespace game
