/*
 * Brings one activity to its end and the player back to the map, whatever lies in between.
 * PlayHome takes a turn about every second and decides afresh from what the screen shows: finish
 * the adventure, answer a page, leave by the menu or start from the map. FinishAdventure does the
 * playing, and its errors are only a reason to try something else, until too many turns are spent.
 */
#include "game/devtools/calm_player.h"

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/app/script.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/adventure/adv_model.h"
#include "game/core/console/shell_executer.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/globals.h"
#include "game/devtools/answer_step.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/map/places/map_confirm_view.h"
#include "game/menus/hud/hud_buttons.h"
#include "game/presentation/displays/disengage_view.h"

namespace game {

using engine::Script;

namespace {

constexpr int kMostTurns = 100;

/// The activity, or what must be played before it: somebody may have begun anew.
std::string NextOnTheWay(const std::string& activity) {
    const auto isOpen = [](const std::string& id) {
        return Globals::Instance().Get<bool>(Progress::Activities::Of(id) + "available");
    };
    if (!isOpen(activity))
        for (const auto& [id, other] : ObjectivesModel::Instance().activities)
            if (isOpen(id) && Globals::Instance().Get<int>(Progress::Activities::Of(id) + "complete_count") == 0)
                return id;
    return activity;
}

// Says whether a tap was made, so that callers can chain their attempts. Null, disabled and
// covered buttons give false.
bool Tap(Script& script, const engine::Button* button) {
    const auto place = button && button->IsEnabled() ? Reach(button->object()) : std::nullopt;
    if (!place) return false;
    engine::Log::Info("The calm player taps {}", button->object().Name());
    script.Tap(*place);
    return true;
}

/// The button of the game's menu; none while something lies over everything.
const engine::Button* MenuButton() {
    const auto* menu = engine::World::Instance().FindFirst<MenuButtonView>();
    return menu && menu->button && Reach(menu->button->object()) ? menu->button.Get() : nullptr;
}

/// The menu has the way out of what is played.
void LeaveByMenu(Script& script) {
    Tap(script, MenuButton());
    script.Wait(0.7);
    if (const auto* exit = engine::World::Instance().FindFirst<BramUIExitButtonView>())
        Tap(script, exit->exitButton.Get());
}

/// Is there a page over the adventure? Then only that holds up who plays.
bool IsCovered() {
    const engine::Button* back = engine::BackKey::Answering();
    // With a button answering the back key, only one that belongs to the DisengageView doesn't
    // count as a page. Without such a button, an unreachable menu button is the sign.
    return back ? !back->object().GetAbove<DisengageView>() : !MenuButton();
}

/// A page that wants an answer gets one; another one the next time.
void TapAny(Script& script, int turn) {
    std::vector<const engine::Button*> all;
    for (const auto* button : engine::World::Instance().FindAll<engine::Button>())
        if (button->IsOn() && button->IsEnabled() && Reach(button->object())) all.push_back(button);
    // The turn picks the button, so a tap that leads nowhere isn't repeated forever: with three
    // buttons, turn 7 takes index 1 and turn 8 index 2.
    if (!all.empty()) Tap(script, all[size_t(turn) % all.size()]);
}

void AwaitLoaded(Script& script) {
    // Loads take the time of the clock on the wall, which passes slower here.
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
    while (Globals::Instance().Get<bool>(LoadingService::IS_LOADING)) {
        if (std::chrono::steady_clock::now() > end) throw Script::Error("The loading screen stays.");
        script.Frames(1);
    }
}

}  // namespace

void StartFromMap(Script& script, const std::string& activity) {
    // Its place may lie on another page of the map.
    ShellExecuter::Instance().Execute("map_select " + activity);
    script.Wait(1);
    const auto* page = engine::World::Instance().FindFirst<MapConfirmView>();
    if (!page) return;
    const auto isTapped = [&](const engine::Button* button) {
        return button->object().Name().starts_with("Ticket") && Tap(script, button);
    };
    // Stops at the first ticket that could be tapped; the AccuracyMod button is tried only when no
    // ticket was.
    if (std::ranges::any_of(page->object().GetAllBelow<engine::Button>(), isTapped) ||
        Tap(script, page->AccuracyMod.Get()))
        script.Wait(1);
    AwaitLoaded(script);
}

void PlayHome(Script& script, const std::string& activity) {
    bool isFinished = false;
    std::string trouble;
    // Failures in a row with nothing over the adventure. The second one ends the loop, as waiting
    // longer wouldn't help; any turn that gets past the adventure sets it back to 0.
    int heldUp = 0;
    for (int turn = 0; turn < kMostTurns && heldUp < 2; ++turn) {
        script.Wait(1);
        AwaitLoaded(script);
        const AdvModel& adventure = AdvModel::Instance();
        const std::string module = ModuleManagerService::Instance().focusedName();
        const std::string next = NextOnTheWay(activity);
        const bool isInAdventure = Globals::Instance().Get<bool>("runtime.adv.in_adventure");
        // Kept once it is true, because the adventure is left before the map appears and couldn't
        // be asked any more.
        isFinished |= isInAdventure && adventure.id == activity && adventure.complete;
        if (isInAdventure && adventure.id == next && !adventure.complete) try {
                FinishAdventure(script);
                continue;
            } catch (const Script::Error& error) {
                trouble = error.what();
                engine::Log::Info("The calm player is held up: {}", trouble);
                if (!IsCovered()) {
                    ++heldUp;
                    continue;
                }
            }
        heldUp = 0;
        // Pages and prompts are dealt with before the menu button is looked for, since they may
        // cover it.
        if (Tap(script, engine::BackKey::Answering()) || TapPromptsAway(script)) continue;
        if (!MenuButton())
            TapAny(script, turn);
        else if (module != "Map")
            LeaveByMenu(script);
        else if (isFinished)
            return;
        else
            StartFromMap(script, next);
    }
    // Taken before the error is thrown, while the screen still shows what held the player up.
    script.GetWindow().TakePicture().SavePng("stuck.png");
    throw Script::Error(
        engine::Format("Nothing leads to the end of \"{}\" and back to the map, in \"{}\"; {}. See stuck.png.",
                       activity, ModuleManagerService::Instance().focusedName(), trouble));
}

}  // namespace game
