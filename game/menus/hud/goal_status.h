/*
 * Shows a goal as a text with one of two sprites, as told by the caller of SetData.
 */
#pragma once

#include "engine/widgets/label.h"

namespace game {

/// One line of a plan, done or not.
class GoalStatus : public engine::Component {
public:
    engine::Ref<engine::Object> InProgressSprite, GoalCompleteSprite;
    engine::Ref<engine::Label> goalLabel;

    void SetData(const std::string& description, bool complete) {
        if (goalLabel) goalLabel->SetText(description);
        // The two sprites are set to opposite states at each call, so a line can go from done back
        // to not done. Each part may be missing.
        if (GoalCompleteSprite) GoalCompleteSprite->SetActive(complete);
        if (InProgressSprite) InProgressSprite->SetActive(!complete);
    }

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("InProgressSprite", &GoalStatus::InProgressSprite),
                          Field("GoalCompleteSprite", &GoalStatus::GoalCompleteSprite),
                          Field("goalLabel", &GoalStatus::goalLabel));
    }
};

}  // namespace game
