#pragma once

#include "engine/core/routine.h"
#include "engine/scene/object.h"

namespace game {

/// Loads the backdrop's scene in place of all others and takes it below its own object, which must be kept across
/// scenes.
class BackgroundSceneView : public engine::Component {
public:
    /// One that is still being loaded is dropped.
    void SetScene(const std::string& name);
    /// Only the background camera sees what is on this layer.
    void SetSkyboxObjectLayers();

protected:
    void Start() override;

private:
    void OnSceneChanged();
    void OnDestroyObjects();
    engine::Routine Load(std::string name);

    engine::RoutineHandle loading_;
};

}  // namespace game
