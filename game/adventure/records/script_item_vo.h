#pragma once

#include "game/adventure/records/adv_base_vo.h"
#include "engine/scene/object.h"

namespace engine {
class Template;
}

namespace game {

/// A thing that a script puts into the scene, and that the player may pick up.
class ScriptItemVO : public Adv::BaseVO {
public:
    std::string itemLabel;
    std::string spawnLocation;
    std::string spawnAnimationName;
    std::string objectPackURL;
    std::string text_IL, audio_IL, text_L1, audio_L1;

    engine::Ref<engine::Object> sceneObject;
    /// Loaded from the item's pack when it is needed first.
    std::shared_ptr<const engine::Template> objectTemplate;

    /// Without folders and ending.
    std::string objectPackFileName() const;
    std::string ToString() const override;

    static constexpr auto Fields();
};

}  // namespace game
