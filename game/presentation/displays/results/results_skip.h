#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "game/presentation/displays/results/adventure_reward_popup_view.h"

namespace game {

/// On what a tap skips the arrival of the results page by.
class ResultsSkip : public engine::Component, public engine::TouchTarget {
public:
    void OnClick() override {
        if (auto* page = object().GetAbove<AdventureRewardPopupView>()) page->onSkipAll();
    }
};

}  // namespace game
