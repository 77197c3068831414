#pragma once

#include "game/spots/art_code_enforcer.h"

namespace game {

/// The rules of a scene, by the path of their text. It survives the change of scenes.
class ArtCodeRulesInfo : public engine::Component {
public:
    std::string rules;

    /// Not without rules.
    bool CheckRules(ILog* log = nullptr);

    static constexpr auto Fields() { return ListFields(engine::Field("rules", &ArtCodeRulesInfo::rules)); }

protected:
    void Start() override;
};

/// Hands the verdict on an adventure's scenes to its flow once they are loaded.
class RulesCheckView : public engine::Component {
public:
    engine::Ref<ArtCodeRulesInfo> artCodeRulesInfo;

    void OnLevelChange();

protected:
    void Start() override;
};

}  // namespace game
