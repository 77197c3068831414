/*
 * Runs the map as a module: it sets up what the map needs, decides which objective and page are
 * shown, and leads from there into adventures and lessons. `Start` waits for the objectives, then
 * a skill level is chosen, its first objective shown and the highlighted place focused. Changes go
 * out as events for the views, while progress is read from and written to `Globals`. What has to
 * wait until the player is back on the map lies in `onFocusActions_` and `nextPage_`, and a
 * routine that stops when the focus goes takes it from there.
 */
#include "game/map/map_model.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/core/json.h"
#include "engine/device/device.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/language_service.h"
#include "game/content/variations/patches_service.h"
#include "game/core/console/console_register_service.h"
#include "game/core/env_model.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/events/post_office.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_speech.h"
#include "game/loader/loader_model.h"
#include "game/map/map_commands.h"
#include "game/map/places/map_adventures_data.h"
#include "game/map/places/map_confirm_params.h"
#include "game/map/places/visits.h"
#include "game/services/messaging_service.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/util.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

// `Advance` never looks for a lesson after this one, and `UpdateHighlight` falls back to it when
// it resumes at the last played and there is none.
constexpr std::string_view kRootAdventure = "new_user_adv";
// Behind an adventure's id it gives the id of its lesson: `abc` has `abc_pronun`.
constexpr std::string_view kPronunciation = "_pronun";
/// The id under which authors try an adventure's sheet.
constexpr const char* kTriedAdventure = "load_adventure_spreadsheet";
constexpr int kLaunchTokens = 20, kPronunciationTokens = 5;
/// Seconds.
constexpr double kMusicEnds = 10, kHighlightComes = 0.25, kBeforeMove = 0.5, kMove = 1, kTravel = 2, kNotice = 1.2;

std::string SheetOf(const std::string& activity) { return "sheet.activities." + activity; }
// For level `a` and column `next_skill` this gives `sheet.skill_level.a.next_skill`.
std::string LevelKey(const std::string& level, std::string_view column) {
    return engine::Format("sheet.skill_level.{}.{}", level, column);
}
bool IsAvailable(const std::string& activity) {
    return Globals::Instance().Get<bool>(Progress::Activities::Of(activity) + "available");
}
// An empty id is answered before the store is asked, so callers can pass on an empty cell as it
// is.
bool IsInSheet(std::string_view table, const std::string& id) {
    return !id.empty() && Globals::Instance().Get<Set<std::string>>(table)->Has(id);
}
bool Setting(std::string_view name) {
    return Globals::Instance().Get<bool>(engine::Format("sheet.config.{}.value", name));
}

// Keeps the objective's order, by which `ShowPlayConfirm` tells which place comes before another.
List<std::string> IdsOf(const ObjectiveVO& objective) {
    List<std::string> ids;
    for (const auto& activity : objective) ids.push_back(activity->id());
    return ids;
}

/// What is read while it loads. Where an adventure tells how to go about with the keyboard, whoever has one reads that.
std::string LoadingHint(const ActivityVO& activity) {
    // For `abc` this is the row `keys_abc` of the string sheet. On a handheld, or without such a
    // row, the activity's own hint is taken.
    const std::string keys = "keys_" + activity.id();
    const bool hasKeyboard = !engine::Device::Instance().IsHandheld();
    return StringTable::TextOf(hasKeyboard && IsInSheet("sheet.strings", keys) ? keys : activity.loadingHint);
}

/// Whoever plays already isn't disturbed by what another start would change.
bool IsBusy(const std::string& module) {
    const std::string other = ModuleManagerService::Instance().InTheWayOf(module);
    if (!other.empty()) Log::Error("Cannot launch {}: {} is there, and goes on", module, other);
    return !other.empty();
}

/// Each of them, whatever the others do; what they add waits for the next time.
void CallAll(List<MapModel::Action>& waiting) {
    for (const auto& callback : std::exchange(waiting, {})) engine::Guarded("whoever waits for the map", callback);
}

}  // namespace

// Either event can come while the map isn't loaded; `Quit` then finds no module and does nothing.
void MapModel::Begin() {
    Dispatcher::Instance().AddListener(BramblewickEvent::RESTART, Bind<&MapModel::Quit>(this));
    Dispatcher::Instance().AddListener(MapEvent::COMMAND_QUIT, Bind<&MapModel::Quit>(this));
}

// Registers the module, its commands and its popups, then goes on to `OnReady`, either at once or
// when the objectives have come.
void MapModel::Start(engine::Object& root) {
    Log::Info("Starting Map Launcher");
    context_ = &root;
    Provided<ISpeech>::Instance().OpenMicrophone();
    PersistenceShim::Instance().PersistAll(Progress::Effects());
    PersistenceShim::Instance().PersistAll(Progress::Tutorials());
    // `ShowPlayConfirm` and `ShowAdventureComingSoon` ask for popups by these names later.
    for (const char* popup :
         {"AdventureConfirmationPopup", "PronunciationConfirmationPopup", "ConfirmCancelWindow", "ComingSoon"})
        PopupFactoryService::Instance().RegisterResource(popup);
    // From here on `Quit` finds the module, and the focus starts and stops the routine for waiting
    // actions.
    ModuleManagerService::Instance().Add(moduleName, root, Bind<&MapModel::Quit>(this), Bind<&MapModel::OnFocus>(this),
                                         Bind<&MapModel::OnLoseFocus>(this));
    ConsoleRegisterService::Instance().RegisterAll(MapCommands());
    EventTimerService::RunOnce(Bind<&GameConfigModel::StopMusic>(&GameConfigModel::Instance()), kMusicEnds);

    ObjectivesModel& objectives = ObjectivesModel::Instance();
    if (objectives.ready()) return OnReady();
    const auto onReady = Bind<&MapModel::OnObjectivesReady>(this);
    // The map may start again before the objectives are ready, and one listener is enough then.
    if (!Dispatcher::Instance().HasListener(ObjectivesModelEvents::READY, onReady))
        Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, onReady);
    // Comes after listening, so that a load which ends at once is heard too. One that already runs
    // isn't started again.
    if (!objectives.loading) objectives.LoadSheet();
}

void MapModel::OnObjectivesReady() {
    // It listens for a single load: a later one must not set up the map again while it is in use.
    Dispatcher::Instance().RemoveListener(ObjectivesModelEvents::READY, Bind<&MapModel::OnObjectivesReady>(this));
    // It may have been left meanwhile.
    if (context()) OnReady();
}

void MapModel::OnReady() {
    MessagingService::AppIsReady(true);
    // Set before the event, so that its listeners already find it true.
    Globals::Instance().Set(Vars::App::READY, true);
    // One who fails doesn't keep the player behind the loading screen.
    engine::Guarded("the application is ready", [] { Dispatcher::Instance().Dispatch("APP_READY"); });
    InitializeMap();
}

// Needs the loaded objectives, since it copies their skill levels. If no level is chosen and there
// is none to choose, it stops before a page is shown, with the loading screen already gone.
void MapModel::InitializeMap() {
    LoadingService::Instance().Hide();
    IAnalyticsService& analytics = Provided<IAnalyticsService>::Instance();
    // The cast takes the whole product, so the fraction survives: 2.5 becomes 2500, not 2000.
    analytics.LogTiming("MAP", int64_t(engine::Clock::Instance().SinceStart() * 1000), "LOAD_COMPLETE", "");
    analytics.LogEvent("MAP", "LOAD_COMPLETE", "", EnvModel::Instance().numTimesPlayed);

    GameConfigModel& config = GameConfigModel::Instance();
    config.skillLevels = ObjectivesModel::Instance().skillLevels;
    if (!config.skillLevel()) {
        Log::Info("Loading first skill level for test purposes");
        if (config.skillLevels.empty()) return Log::Error("No skill levels found. Can't load objectives");
        config.SetSkillLevel(config.skillLevels.front());
    }
    // Naming no level stands for the current one, so the choice above has to be made first.
    ChangeDifficulty();
    analytics.LogScreen("map_" + config.skillLevel()->id);
    EventTimerService::RunOnce(Bind<&MapModel::FocusHighlighted>(this), kHighlightComes);
}

// `UpdateHighlight` comes first because it can change the value that is read here. With `false`
// the place is shown at once, without a tween.
void MapModel::FocusHighlighted() {
    UpdateHighlight();
    FocusAdventure(Globals::Instance().Get<std::string>(Progress::Effects::highlighted), false);
}

// Can be reached through two events, the quit command and the module's own callback. The check for
// the module lets a repeated call pass without effect.
void MapModel::Quit() {
    if (!ModuleManagerService::Instance().Contains(moduleName)) return;
    Log::Info("Quitting {}", moduleName);
    focusRoutine_.Stop();
    // Only the page is dropped; actions in `onFocusActions_` stay for the next time the map has
    // the focus.
    nextPage_ = {};
    ConsoleRegisterService::Instance().UnRegisterAll(MapCommands());
    ModuleManagerService::Instance().Remove(moduleName);
}

// The mailbox goes first, and the waiting actions follow through its callback.
void MapModel::OnFocus() { PostOffice::Instance().Process("map", Bind<&MapModel::ProcessQueuedActions>(this)); }

// Actions that haven't been taken from the queue stay there for the next focus.
void MapModel::OnLoseFocus() { focusRoutine_.Stop(); }

void MapModel::ProcessQueuedActions() {
    // The focus can come twice in a row, and go while the mailbox's lines still run.
    focusRoutine_.Stop();
    const ModuleManagerService& modules = ModuleManagerService::Instance();
    if (modules.focusedName() != moduleName || !modules.focused()) return;
    // The routine runs on a component of the focused module. If there is none, the actions wait
    // for another focus.
    if (auto* host = modules.focused()->Get<engine::Component>()) focusRoutine_ = host->Run(ProcessFocusActions());
}

// Takes one action after another and never returns by itself: `ProcessQueuedActions`,
// `OnLoseFocus` and `Quit` stop it.
engine::Routine MapModel::ProcessFocusActions() {
    // Whoever brings the player back is still at it, and may give the focus once more: an adventure that an action
    // starts now would lose it again.
    co_await engine::EndOfFrame{};
    for (;;) {
        // It stays alive with nothing to do, since a page can be added while the map already has
        // the focus, as `FinishAdvance` does.
        if (onFocusActions_.empty() && !nextPage_) {
            co_await engine::NextFrame{};
            continue;
        }
        // The page comes last: one of the others may start an adventure, which it would lie over.
        Action action;
        // The action is taken out before it runs, so one that fails isn't tried again, and one
        // that sets a new page doesn't lose it.
        if (onFocusActions_.empty()) {
            action = std::exchange(nextPage_, {});
        } else {
            action = std::move(onFocusActions_.front());
            onFocusActions_.pop_front();
        }
        engine::Guarded("what waits for the map", action);
        // This pause lets a loss of focus that the action has caused stop the routine before the
        // next one is taken.
        co_await engine::EndOfFrame{};
    }
}

// Id, availability and other modules are checked before the first change, so a launch refused
// there leaves the progress as it was. Then the adventure becomes the last played one, and its
// module is loaded with its picture and hint.
void MapModel::LaunchAdventure(const std::string& adventure) {
    Log::Info("Launch Adventure: {}", adventure);
    if (adventure.empty()) return Log::Error("Cannot launch null adventure");
    const auto* found = ObjectivesModel::Instance().activities.Find(adventure);
    if (!found) return Log::Error("Cannot find adventure: {}", adventure);
    if (!IsAvailable(adventure)) return Log::Error("Cannot launch un-owned adventure: {}", adventure);
    // A pointer of its own keeps the activity alive to the end, even if the table that `found`
    // points into changes meanwhile.
    const std::shared_ptr<ActivityVO> activity = *found;
    if (IsBusy(activity->module)) return;
    Globals& globals = Globals::Instance();
    // Has to be set before `UpdateHighlight`, which starts from it.
    globals.Set(Progress::Effects::lastPlayed, adventure);
    UpdateHighlight();
    LoadingService::Instance().AllocateTokens(kLaunchTokens);
    Log::Info("Launching adventure: {} as module: {}", adventure, activity->module);
    // Set before the module loads, so that the activity is already known when it starts.
    MiniGameDataModel::Instance().activity = adventure;
    activity->attempted = true;
    Dispatcher::Instance().Dispatch(ObjectiveEvents::MODEL_ACTIVITY_CHANGED, activity);
    ModuleManagerService& modules = ModuleManagerService::Instance();
    modules.LoadModule(activity->module, activity->LoadingImage(), LoadingHint(*activity));
    // There is no such module: the player has stayed here.
    if (modules.focusedName() == moduleName) return;
    // Reached only when the focus has left the map, so a launch that went nowhere neither sets the
    // flag nor counts as a start.
    globals.Set(Vars::Adventure::IN_ADVENTURE, true);
    Provided<IAnalyticsService>::Instance().LogEvent(
        "MAP", "PLAY_START", adventure, 0,
        {{"ACTIVITY_ID", adventure}, {"MOD_ID", ActivityState(activity).GetActiveMod()}});
}

// The lesson's sheet and activity are handed over as two runtime values, which have to be there
// before the module loads. The last played activity stays as it was.
void MapModel::LaunchPronunciation(const std::string& adventure) {
    if (IsBusy("Pronunciation")) return;
    Globals& globals = Globals::Instance();
    globals.Set("runtime.pronunciation.sheet",
                globals.Get<std::string>(engine::Format("sheet.adventure_activities.{}.json_data_sheet", adventure)));
    globals.Set("runtime.pronunciation.activity", adventure);
    // Loads alongside the module; nothing here waits for it.
    AudioManager::Instance().LoadAsync(adventure).Drop();
    LoadingService::Instance().AllocateTokens(kPronunciationTokens);
    ModuleManagerService::Instance().LoadModule("Pronunciation");
}

// Puts a row with the tried id into two tables of the objectives, points the second at the sheet
// and starts the adventure module on it. It doesn't go through `LaunchAdventure`, so availability
// isn't asked for.
void MapModel::LoadAdventureSpreadsheet(const std::string& hash, bool isMale) {
    using engine::Json;
    using engine::JsonObject;
    if (IsBusy("Adventure")) return;
    LoaderModel::Instance().ToggleConsole();
    // For `activities` and an empty row this gives
    // {"activities":[{"id":"load_adventure_spreadsheet"}]}.
    const auto patch = [](const char* table, JsonObject row) {
        row.At("id") = kTriedAdventure;
        return Json(JsonObject{{table, Json::Array{Json(std::move(row))}}}).Dump();
    };
    JsonObject sheetOf{{"id", kTriedAdventure}};
    if (!hash.empty()) sheetOf.At("json_data_sheet") = hash;
    ObjectivesModel& objectives = ObjectivesModel::Instance();
    // The current data comes first, then the two patches. If they can't be merged, the objectives
    // stay as they are.
    const auto merged = PatchesService::Instance().Patch(
        {objectives.json(), patch("activities", {}), patch("adventure_activities", std::move(sheetOf))});
    if (!merged) return;
    objectives.OverrideJSON(*merged);
    // The sheet's own texts are English.
    LanguageService& languages = LanguageService::Instance();
    languages.SetLanguage(languages.language());
    MiniGameDataModel::Instance().activity = kTriedAdventure;
    GameConfigModel::Instance().SetIsMale(isMale);
    ModuleManagerService::Instance().LoadModule("Adventure");
}

// The page comes first, because the event is about a place that has to be on it.
void MapModel::FocusAdventure(const std::string& adventure, bool tween) {
    ShowObjectiveOf(adventure);
    Dispatcher::Instance().Dispatch(tween ? MapEvent::FOCUS : MapEvent::FOCUS_INSTANT, adventure);
}

// Both ids travel as one value, the start at index 0 and the target at 1.
void MapModel::TransitionBetweenAdventures(const std::string& startingAdv, const std::string& targetAdv) {
    Dispatcher::Instance().Dispatch(MapEvent::TRANSITION, Share(Array<std::string>{startingAdv, targetAdv}));
}

// Decides where to go after `previous` and leaves the move to a routine. An adventure with a
// lesson is followed by that lesson, and the lesson by the next adventure.
void MapModel::Advance(const std::string& previous, bool pronunciation, const Action& callback) {
    if (callback) advanceCallback_.push_back(callback);
    std::optional<std::string> next;
    // If the search fails, `next` stays empty and nothing moves.
    engine::Guarded("the next adventure", [&] { next = GameConfigModel::Instance().NextAdventure(previous); });
    if (!next) return;
    const std::string lesson = previous + std::string(kPronunciation);
    // After `abc` the way leads to `abc_pronun` if the sheet has it. With `pronunciation` set that
    // lesson is over, so the way leads to the next adventure, as it does where there is no lesson.
    const bool isNextAdventure = previous == kRootAdventure || pronunciation || !IsInSheet("sheet.activities", lesson);
    if (Setting("update_last_played_on_complete"))
        Globals::Instance().Set(Progress::Effects::lastPlayed, isNextAdventure ? *next : lesson);
    // Runs apart from `focusRoutine_`, so a loss of focus doesn't stop it: it has to reach its end
    // to give the clicks back.
    EngineCallbacks::Instance().StartRoutine(isNextAdventure ? AdvanceToNextAdventure(previous, *next)
                                                             : AdvanceToPronunciation(previous));
}

// Takes 3.5 seconds: 0.5 before anything moves, 1 for the focus and 2 for the way. The strings are
// taken by value, as the routine outlives the call that started it. The steps are guarded so that
// a failure still leads to `FinishAdvance`; without it the clicks would stay blocked.
engine::Routine MapModel::AdvanceToNextAdventure(std::string previous, std::string next) {
    TutorialService::Instance().BlockClicks();
    co_await engine::Seconds{kBeforeMove};
    engine::Guarded("showing the next place", [&] { FocusAdventure(next, true); });
    co_await engine::Seconds{kMove};
    engine::Guarded("the way to the next place", [&] { TransitionBetweenAdventures(previous, next); });
    co_await engine::Seconds{kTravel};
    FinishAdvance(next, &MapModel::ShowAdventurePlayConfirm);
}

// Takes 2.5 seconds, 0.5 and 2, as no focus is sent before the way.
engine::Routine MapModel::AdvanceToPronunciation(std::string previous) {
    TutorialService::Instance().BlockClicks();
    co_await engine::Seconds{kBeforeMove};
    engine::Guarded("the way to the lesson",
                    [&] { TransitionBetweenAdventures(previous, previous + std::string(kPronunciation)); });
    co_await engine::Seconds{kTravel};
    // The lesson's page is asked for with the adventure's id, not with the one that ends in
    // `_pronun`.
    FinishAdvance(previous, &MapModel::ShowPronunciationPlayConfirm);
}

// Ends both kinds of move. The page isn't opened here but left in `nextPage_` for the focus
// routine, and a later move replaces one that hasn't been shown yet. The callbacks run in either
// case and don't wait for the page.
void MapModel::FinishAdvance(const std::string& next, ShowPage showPage) {
    // Not over what comes after a reset of the save. Who plays again meanwhile finds it when back on the map.
    if (context() && Setting("autoadvance")) {
        // `next` is captured by value, since the routine that it comes from may be gone when the
        // page opens.
        nextPage_ = Action::Of([this, next, showPage] { Select(next, showPage); });
        // Nobody has asked for the page: a tap that was meant for what was there before doesn't start anything.
        EventTimerService::RunOnce(Bind<&TutorialService::UnblockClicks>(&TutorialService::Instance()), kNotice);
    } else {
        TutorialService::Instance().UnblockClicks();
    }
    CallAll(advanceCallback_);
}

void MapModel::ShowAdventurePlayConfirm(const std::string& adventure, const Action& callback) {
    ShowPlayConfirm("AdventureConfirmationPopup", adventure, callback);
}

void MapModel::ShowPronunciationPlayConfirm(const std::string& adventure, const Action& callback) {
    ShowPlayConfirm("PronunciationConfirmationPopup", adventure, callback);
}

// Calls back at once if the activity is unknown or the page can't be made; otherwise the page gets
// the callback for when it closes. `PageCommand` needs one or the other to end.
void MapModel::ShowPlayConfirm(const std::string& popup, const std::string& adventure, const Action& callback) {
    const auto& activities = ObjectivesModel::Instance().activities;
    const auto* activity = activities.Find(adventure);
    if (!activity) {
        Log::Error("Must pass valid adventure ID to confirm play");
        return callback();
    }
    MapConfirmParams parameters{*activity};
    const auto place = std::ranges::find(adventures_, adventure);
    // With a, b and c in the list, a counts as having its predecessor played, since it has none,
    // and c depends on whether b was visited. An activity outside the list keeps the default.
    if (place != adventures_.end())
        parameters.previous_played = place == adventures_.begin() || IsVisited(*std::prev(place));
    engine::Object* page = PopupFactoryService::Instance().createAndAddPopup(popup, Share(parameters), false);
    BaseMenuView* view = page ? page->Get<BaseMenuView>() : nullptr;
    if (!view) return callback();
    view->AddCloseCallback(callback);
}

// The popup gets the path of the activity's row, such as `sheet.activities.abc`, as its data.
void MapModel::ShowAdventureComingSoon(const std::string& adventure, const Action& callback) {
    if (IsInSheet("sheet.activities", adventure))
        return PopupFactoryService::Instance().ShowPopupWithDataProvider("ComingSoon", SheetOf(adventure), callback);
    Log::Error("Must pass non-null ActivityVO to MapConfirmCommand");
    callback();
}

// Chooses between the notice that the activity is still to come and the page that `showPage`
// opens. Nobody is told when either closes.
void MapModel::Select(const std::string& adventure, ShowPage showPage) {
    if (!IsInSheet("sheet.activities", adventure))
        return Log::Error("Cannot select {} as it does not exist in data.", adventure);
    if (Globals::Instance().Get<bool>(SheetOf(adventure) + ".coming_soon"))
        ShowAdventureComingSoon(adventure);
    else
        (this->*showPage)(adventure, {});
}

void MapModel::SelectAdventure(const std::string& adventure) { Select(adventure, &MapModel::ShowAdventurePlayConfirm); }
void MapModel::SelectPronunciation(const std::string& adventure) {
    Select(adventure, &MapModel::ShowPronunciationPlayConfirm);
}

// Goes to the skill level that has the activity, half a second later to its place, and two seconds
// after that to `FinishPending`. The target is kept in members, so a second call before the end
// replaces that of the first.
void MapModel::SetSkillLevel(const std::string& adventureToFocus, bool openAdventureAfterFocus,
                             const Action& callback) {
    // Nobody else goes to the skill level that was chosen by one of its activities.
    GoToSkillLevelOf(adventureToFocus);
    focusAdventure_ = adventureToFocus;
    openAdventureAfterFocus_ = openAdventureAfterFocus;
    if (callback) focusCallback_.push_back(callback);
    TutorialService::Instance().BlockClicks();
    EventTimerService::RunOnce(Bind<&MapModel::FocusPending>(this), kBeforeMove);
}

// The current level is tried first and kept if it has the activity, even when one earlier in the
// list has it as well. If none has it, the level stays too.
void MapModel::GoToSkillLevelOf(const std::string& adventure) {
    GameConfigModel& config = GameConfigModel::Instance();
    // A missing level counts as one without objectives, and ids that have no objective are passed
    // over.
    const auto has = [&](const std::shared_ptr<SkillLevelVO>& level) {
        for (const std::string& id : level ? level->objectives : List<std::string>())
            if (const auto* objective = ObjectivesModel::Instance().objectives.Find(id))
                for (const auto& activity : **objective)
                    if (activity->id() == adventure) return true;
        return false;
    };
    if (has(config.skillLevel())) return;
    const auto level = std::ranges::find_if(config.skillLevels, has);
    if (level != config.skillLevels.end()) config.SetSkillLevel(*level);
}

void MapModel::FocusPending() {
    // Scheduled before the focus, so that the clicks come back even if focusing fails.
    EventTimerService::RunOnce(Bind<&MapModel::FinishPending>(this), kTravel);
    FocusAdventure(focusAdventure_, true);
}

void MapModel::FinishPending() {
    TutorialService::Instance().UnblockClicks();
    // With calls at 0 and 1 seconds, the end at 2.5 already takes the second target and clears it;
    // the end at 3.5 finds none and opens nothing.
    const std::string adventure = std::exchange(focusAdventure_, {});
    const bool opens = std::exchange(openAdventureAfterFocus_, false);
    // Of two that overlapped, the first one to end has done it for both.
    if (!adventure.empty()) Globals::Instance().Set(Progress::Effects::lastPlayed, adventure);
    CallAll(focusCallback_);
    if (opens) SelectAdventure(adventure);
}

// Shows the first objective of the given level, or of the current one if none is given. An
// objective that can't be found reaches `SetMap` as null, which logs it and leaves the page as it
// is.
void MapModel::ChangeDifficulty(const std::shared_ptr<SkillLevelVO>& skillLevel) {
    const auto level = skillLevel ? skillLevel : GameConfigModel::Instance().skillLevel();
    if (!level) return;
    if (level->objectives.empty()) return Log::Error("Skill level: {} has not objectives.", level->id);
    index_ = 0;
    const auto* objective = ObjectivesModel::Instance().objectives.Find(level->objectives.front());
    SetMap(objective ? *objective : nullptr);
}

void MapModel::NextObjective() {
    const auto level = GameConfigModel::Instance().skillLevel();
    // With three objectives `index_` 2 is the last one: 2 + 1 >= 3 stops here.
    if (!level || index_ + 1 >= int(level->objectives.size())) return;
    const auto* objective = ObjectivesModel::Instance().objectives.Find(level->objectives[size_t(++index_)]);
    SetMap(objective ? *objective : nullptr);
}

void MapModel::PreviousObjective() {
    const auto level = GameConfigModel::Instance().skillLevel();
    // The level may have become a shorter one since `index_` was set. An index equal to the count
    // still works, because it is lowered before use: 3 of 3 becomes 2.
    if (!level || index_ <= 0 || index_ > int(level->objectives.size())) return;
    const auto* objective = ObjectivesModel::Instance().objectives.Find(level->objectives[size_t(--index_)]);
    SetMap(objective ? *objective : nullptr);
}

void MapModel::SetMap(const std::shared_ptr<ObjectiveVO>& objective) {
    if (!objective) return Log::Error("Must provide an ObjectiveVO to MapSetAdventuresCommand");
    // Comes before the name, whose event makes `MapDexView` build the page: by then the list
    // already belongs to it.
    SetAdventures(IdsOf(*objective));
    map(objective->map);
}

// Does nothing if the activity is already in the list. Otherwise the first objective of the
// current level that has it is taken, and if there is none, the page stays.
void MapModel::ShowObjectiveOf(const std::string& adventure) {
    const auto level = GameConfigModel::Instance().skillLevel();
    if (!level || std::ranges::find(adventures_, adventure) != adventures_.end()) return;
    for (size_t i = 0; i < level->objectives.size(); ++i) {
        const auto* found = ObjectivesModel::Instance().objectives.Find(level->objectives[i]);
        if (!found || std::ranges::find((*found)->activities, adventure, &ActivityVO::id) == (*found)->activities.end())
            continue;
        // Lets `NextObjective` and `PreviousObjective` go on from the objective that is now shown.
        index_ = int(i);
        // Objectives may share a page, which then stays where it is.
        if ((*found)->map != map_) return SetMap(*found);
        return SetAdventures(IdsOf(**found));
    }
}

void MapModel::SetAdventures(List<std::string> ids) {
    adventures_ = std::move(ids);
    Dispatcher::Instance().Dispatch(MapEvent::MODEL_ADVENTURES_CHANGED);
}

// Sends the event for an unchanged name too, and the page is then built anew. `ShowObjectiveOf`
// compares the names first to avoid that.
void MapModel::map(const std::string& name) {
    map_ = name;
    Dispatcher::Instance().Dispatch(MapEvent::MODEL_MAP_CHANGED);
}

// Starts from the last played activity. By the sheet's setting it either focuses that one or works
// out `highlighted` from it.
void MapModel::UpdateHighlight() {
    Globals& globals = Globals::Instance();
    const auto last = globals.Get<std::string>(Progress::Effects::lastPlayed);
    // This way leaves the stored `highlighted` as it is.
    if (globals.Get<std::string>("sheet.config.map_resume_focus.value") == "last_played")
        return FocusAdventure(last.empty() ? std::string(kRootAdventure) : last, true);
    const auto activities = MapAdventuresData::ActivitiesOf(globals.Get<std::string>(Prefs::skillLevel));
    const auto place = std::ranges::find(*activities, last);
    // A last played activity that isn't in this skill level counts as the first one.
    HighlightFromAdventure(*activities, place == activities->end() ? 0 : int(place - activities->begin()));
}

// Walks on from `index` while the next adventure is available, and stores the last one reached.
// With a, b, c and d, of which only c isn't available, index 0 leads to b, and d isn't looked at.
// The one at `index` itself isn't checked.
void MapModel::HighlightFromAdventure(const List<std::string>& adventures, int index) {
    // Covers an empty list too, where index 0 is already out of range; the highlight before then
    // stays.
    if (index < 0 || index >= int(adventures.size())) return;
    auto place = adventures.begin() + index;
    while (std::next(place) != adventures.end() && IsAvailable(*std::next(place))) ++place;
    Globals::Instance().Set(Progress::Effects::highlighted, *place);
}

void MapModel::IncrementSkillLevel() { StepSkillLevel("next_skill"); }
void MapModel::DecrementSkillLevel() { StepSkillLevel("prev_skill"); }

// Both directions differ only in the column that names the neighbour. If the sheet has no such
// level, nothing changes.
void MapModel::StepSkillLevel(std::string_view neighbour) {
    Globals& globals = Globals::Instance();
    const auto level = globals.Get<std::string>(LevelKey(globals.Get<std::string>(Prefs::skillLevel), neighbour));
    if (!IsInSheet("sheet.skill_level", level)) return;
    globals.Set(Prefs::skillLevel, level);
    // Nobody hears that the level has changed, and the next steps need its page.
    ChangeDifficulty();
    // `UpdateHighlight` starts from the last played activity, which would otherwise still be one
    // from the level before.
    globals.Set(Progress::Effects::lastPlayed, globals.Get<std::string>(LevelKey(level, "first_activity")));
    UpdateHighlight();
    FocusAdventure(globals.Get<std::string>(Progress::Effects::highlighted), true);
}

}  // namespace game
