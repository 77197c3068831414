#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_model.h"
#include "game/learning/activities/progress.h"

namespace game {

namespace {

constexpr std::string_view kTouchTags = "runtime.touchtag.enabled";
/// Whose words the tags show: "w" for those of the course, "nw" for the player's.
constexpr std::string_view kTouchTagWords = "runtime.touchtag.state";

}  // namespace

void AdvModel::EnableTouchTags(bool enabled) {
    Globals& globals = Globals::Instance();
    // A text while their tutorial runs, which counts as off.
    if (enabled && !globals.Get<bool>(kTouchTags)) AdvAnalyticsService::Instance().LogScreen("TouchTags");
    globals.Set(kTouchTags, enabled);
    if (enabled && isPlayerMoving) {
        // Who stands still to look has given up the way to a talk; it can be chosen anew.
        if (nextGoal_) SetNextGoal(nullptr);
        NavigationComplete(playerActorId);
    }
    if (enabled) return globals.Set(kTouchTagWords, std::string("w"));
    using Tutorials = Progress::Tutorials;
    using States = Tutorials::TagTutorialStates;
    if (globals.Get<States>(Tutorials::touch_tag) == States::CLOSE) globals.Set(Tutorials::touch_tag, States::DONE);
}

void AdvModel::ToggleTouchTagsTranslation() {
    Globals& globals = Globals::Instance();
    const bool isNative = globals.Get<std::string>(kTouchTagWords) == "w";
    globals.Set(kTouchTagWords, std::string(isNative ? "nw" : "w"));
}

}  // namespace game
