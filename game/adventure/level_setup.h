#pragma once

#include "engine/assets/resources.h"

namespace game {

/// The templates of what the adventure puts into each place. Stands in the module's scene, on the object tagged
/// "LevelSetup", and keeps it while places come and go.
class LevelSetup : public engine::Component {
public:
    std::shared_ptr<engine::Template> cameraTemplate;
    std::shared_ptr<engine::Template> dynamicSkyboxCameraTemplate;
    std::shared_ptr<engine::Template> goalIndicatorTemplate;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("cameraTemplate", &LevelSetup::cameraTemplate),
                          Field("dynamicSkyboxCameraTemplate", &LevelSetup::dynamicSkyboxCameraTemplate),
                          Field("goalIndicatorTemplate", &LevelSetup::goalIndicatorTemplate));
    }

protected:
    void Created() override {
        if (!object().Parent()) object().KeepAcrossScenes();
    }
};

}  // namespace game
