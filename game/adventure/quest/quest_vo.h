#pragma once

#include "engine/core/fields.h"
#include "game/adventure/quest/quest_step_vo.h"

namespace game {

/// What an adventure asks of the player: a titled list of steps, one for each goal.
class QuestVO : public Common::BaseVO {
public:
    using BaseVO::BaseVO;

    /// The one that is shown; known once the record is resolved.
    std::string title;
    std::string title_foreign;
    std::string title_native;
    bool use_native_title = false;
    std::string description;
    std::string nextQuestStr;
    List<std::shared_ptr<QuestStepVO>> steps;
    /// An expression: what the player gets for it.
    std::string onFinishActionsList;
    std::string iconURL;
    std::string iconLargeURL;

    /// What its progress is saved under: the play mode, then the id.
    std::string GetPersistenceId() const { return scalar.GetPersistenceId(); }
    void SetStatePrefix(std::string prefix) { scalar.statePrefix = std::move(prefix); }

    void ResolveData() override;
    std::string ToString() const;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("id", &QuestVO::scalar, {}, &ReadId), Field("title_foreign", &QuestVO::title_foreign),
                          Field("title_native", &QuestVO::title_native),
                          Field("use_native_title", &QuestVO::use_native_title),
                          Field("description", &QuestVO::description),
                          Field("next_quest@quest", &QuestVO::nextQuestStr),
                          Field("on_finish_actions", &QuestVO::onFinishActionsList), Field("icon", &QuestVO::iconURL),
                          Field("icon_large", &QuestVO::iconLargeURL));
    }

private:
    static void ReadId(const engine::Json& json, Scalar& scalar) { engine::ReadJson(json, scalar.id); }
};

}  // namespace game
