#pragma once

#include "game/learning/activities/activity_state.h"
#include "game/map/places/adventure_button_challenge_elements.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// A place of the map: shows the state of one activity and follows it. `MapDexView` puts it on every object with an
/// `AdventureButtonChallengeElements`. It is hidden while it has no activity that the content knows.
class AdventureButtonView : public BaseMenuView {
public:
    /// With the click of a place; what the click does is up to the place's own commands.
    static constexpr std::string_view PRESSED = "AdventureButtonView.PRESSED";

    void init() override;

    const std::string& adventure() const { return adventure_; }
    void SetAdventure(const std::string& id);
    void OnActivitiesChanged();
    void SetHighlight(bool highlighted);
    void OnButtonClick();

    engine::Ref<AdventureButtonChallengeElements> elements;
    /// Under which the tutorial finds the place: "map_button_" and the activity.
    std::string registeredButtonName;
    engine::Ref<engine::Widget> button;

protected:
    void Start() override;
    void Destroyed() override;

private:
    using Icons = AdventureButtonChallengeElements::Icons;

    /// To where the map shows it.
    void MoveToSpot();
    void SetIcon(const std::string& imageUrl) { SetIcon(imageUrl, url_, elements->icons); }
    void SetBWIcon(const std::string& imageUrl) { SetIcon(imageUrl, disabledUrl_, elements->bw_icons); }
    void SetIcon(const std::string& imageUrl, std::string& last, const Icons& icons);
    engine::Task<> LoadIcon(std::string imageUrl, const std::string* wanted, Icons icons);
    void ShowLock(const ActivityVO& activity);
    void ShowTimer(ActivityState& state);
    void ShowAchievements(const ActivityState& state);
    void OnRegisterButton(const std::string& activityID);

    std::string adventure_;
    /// On its path.
    std::optional<engine::Vec3> home_;
    /// Of the pictures asked for last.
    std::string url_, disabledUrl_;
    std::vector<std::shared_ptr<engine::Texture>> pictures_;
};

}  // namespace game
