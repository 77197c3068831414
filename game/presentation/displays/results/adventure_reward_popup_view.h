#pragma once

#include <array>

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "game/presentation/displays/results/adventure_reward_popup_parameters.h"
#include "game/ui/data/reference_holders.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The page at an adventure's end: what the player has won, and the ways on. Only the first answer counts, and each
/// leads out of the adventure.
///
/// Views on the page find the activity's own keys below "this.sheet.", "this.progress." and "this.state.".
class AdventureRewardPopupView : public BaseMenuView {
public:
    /// An event of the shared dispatcher, with the play mode that is asked for.
    static constexpr std::string_view REPLAY_PRESSED = "AdventureRewardPopupView.REPLAY_PRESSED";
    static constexpr std::string_view RETURN_PRESSED = "AdventureRewardPopupView.RETURN_PRESSED";
    /// How much of the page's arrival the player has skipped.
    enum class skipStates { noSkip, skip1, skip2 };

    /// Seconds until it leads back to the map by itself; below 0 for never.
    float lifetime = 8;
    std::string activityID;
    int xpCount = 0;

    // Any of them may be missing; without a way on it is logged.
    engine::Ref<engine::Label> newWordsNumLabel, conversationsNumLabel, accuracyLabel, elapsedTimeLabel;
    engine::Ref<engine::Object> accuracySection, speedSection, trophySection, modsSection;
    /// Only where there are any.
    engine::Ref<engine::Object> newWordsSection;
    /// The share of right answers, which the stars come from.
    engine::Ref<engine::Object> scoreSection;
    /// In the place of the stars where right answers don't count.
    engine::Ref<engine::Object> stampSection;
    /// Hidden by `init`: the template brings it, see `RevealTween`.
    engine::Ref<engine::Object> returnToMapButtonSection;
    engine::Ref<engine::Sprite> accuracyStar1, accuracyStar2, accuracyStar3, speedStar1, speedStar2, speedStar3,
        trophyBronze, trophySilver, trophyGold;
    /// After a passed run it leads to the map like the others; to play that again there are the modes' own buttons.
    engine::Ref<engine::Button> replayActivityButton;
    engine::Ref<engine::Button> returnToMapButton, tutorialReturnToMapButton;
    engine::Ref<engine::Button> replayAccuracyButton, replaySpeedButton, replayBothButton;
    engine::Ref<engine::TextureView> icon;
    engine::Ref<TweenReferences> mapButtonTweenReference;
    std::vector<engine::Ref<TweenReferences>> otherTweenReference;

    /// Takes `AdventureRewardPopupParameters`.
    void SetParams(const engine::Value& parameters) override;
    void init() override;

    /// The energy that playing again takes: 0, and logged, when the setting is no number.
    int GetCost();
    void onReturnToMap();
    void onReplayActivity();
    void onReplayAccuracy();
    void onReplaySpeed();
    void onReplayBoth();
    void OnReplayPressed();
    void OnReturnPressed();
    /// For taps on the page. The first one starts all that still waits to come, the second one what goes, and the way to
    /// the map.
    void onSkipAll();
    void ResetSkipState() { curSkipStage = skipStates::noSkip; }

    static constexpr auto Fields() {
        using engine::Field;
        using V = AdventureRewardPopupView;
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(Field("newWordsNumLabel", &V::newWordsNumLabel),
                       Field("conversationsNumLabel", &V::conversationsNumLabel),
                       Field("accuracyLabel", &V::accuracyLabel), Field("elapsedTimeLabel", &V::elapsedTimeLabel),
                       Field("accuracySection", &V::accuracySection), Field("speedSection", &V::speedSection),
                       Field("trophySection", &V::trophySection), Field("modsSection", &V::modsSection),
                       Field("returnToMapButtonSection", &V::returnToMapButtonSection),
                       Field("accuracyStar1", &V::accuracyStar1), Field("accuracyStar2", &V::accuracyStar2),
                       Field("accuracyStar3", &V::accuracyStar3), Field("speedStar1", &V::speedStar1),
                       Field("speedStar2", &V::speedStar2), Field("speedStar3", &V::speedStar3),
                       Field("trophyBronze", &V::trophyBronze), Field("trophySilver", &V::trophySilver),
                       Field("trophyGold", &V::trophyGold), Field("replayActivityButton", &V::replayActivityButton),
                       Field("returnToMapButton", &V::returnToMapButton),
                       Field("tutorialReturnToMapButton", &V::tutorialReturnToMapButton),
                       Field("replayAccuracyButton", &V::replayAccuracyButton),
                       Field("replaySpeedButton", &V::replaySpeedButton),
                       Field("replayBothButton", &V::replayBothButton), Field("icon", &V::icon),
                       Field("newWordsSection", &V::newWordsSection), Field("scoreSection", &V::scoreSection),
                       Field("stampSection", &V::stampSection),
                       Field("mapButtonTweenReference", &V::mapButtonTweenReference),
                       Field("otherTweenReference", &V::otherTweenReference)));
    }

protected:
    void Start() override;
    void Frame() override;

    std::shared_ptr<AdventureRewardPopupParameters> p;
    skipStates curSkipStage = skipStates::noSkip;

private:
    using Sprites = std::array<engine::Ref<engine::Sprite>, 4>;
    /// By the number of stars, or the trophy's level.
    Sprites AccuracyStars() const { return {nullptr, accuracyStar1, accuracyStar2, accuracyStar3}; }
    Sprites SpeedStars() const { return {nullptr, speedStar1, speedStar2, speedStar3}; }
    Sprites Trophies() const { return {trophyBronze, trophyBronze, trophySilver, trophyGold}; }

    void resetStarsAndTrophies();
    void Replay(std::string_view mode);
    static void ResetDelayAndPlayTweens(const std::vector<engine::Ref<engine::Tween>>& tweens);
    static void SetTweenToEnd(engine::Tween& tween);

    float timer_ = 0;
    bool exited_ = false;
    bool isCostLogged_ = false;
};

}  // namespace game
