/*
 * Holds the core of the running adventure: the start of a run, the setters that announce a new
 * goal, actor, script element or sky, and the look-ups over the sheet's records. Begin connects
 * the model to the events; Start then resets what the last run left, registers the module and has
 * the sheet processed, which the look-ups depend on. Changing the active goal drives the play,
 * since the event it raises leads to RunScriptElement. Some settings, such as the subtitle and
 * free navigation, aren't fields but live in the Globals store, where others can reach them by
 * key.
 */
#include "game/adventure/adv_model.h"

#include <algorithm>
#include <utility>

#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_ee_actions.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/level_setup.h"
#include "game/adventure/qa_ui_interface_model.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/language_service.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/game_config_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/map/map_model.h"
#include "game/menus/manager_config_model.h"
#include "game/spots/art_labels.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

constexpr std::string_view kFreeNavigation = "runtime.adv.freeNavEnabled";
constexpr std::string_view kPlayer = "PLAYER";
constexpr std::string_view kMaleName = "Robin Marsh";
constexpr std::string_view kFemaleName = "Rosie Marsh";

/// Sets a flag for as long as a call lasts.
class Changing {
public:
    // Remembers the flag's earlier value instead of assuming false. If one is made while another
    // lives, the inner one finds true and puts true back, so the flag falls only when the outer
    // one ends. The destructor does this when a call throws, too.
    explicit Changing(bool& flag) : flag_(flag), before_(std::exchange(flag, true)) {}
    ~Changing() { flag_ = before_; }

private:
    bool& flag_;
    bool before_;
};

// An unknown name gives a default GlobalVar, so callers can read a field without testing for null.
// The result is a copy; changes to it don't reach the service.
GlobalVar VariableOf(std::string_view name) {
    const GlobalVar* variable = GlobalVarService::Instance().Get(name);
    return variable ? *variable : GlobalVar();
}

/// Another goal's questions change these before this one goes on.
void KeepLastAnswer(GoalVO& goal) {
    goal.lastAnswer = {VariableOf(AdvGlobals::LastCorrectAnswer).boolVar,
                       VariableOf(AdvGlobals::LastIncorrectAnswerIndex).intVar};
}

// Counterpart of KeepLastAnswer, for a goal that becomes active again.
void BringLastAnswerBack(const GoalVO& goal) {
    // A goal with nothing kept that is still at its first element leaves the variables alone. One
    // without a kept answer but already at element 3, say, goes on and writes the default answer,
    // so it doesn't see what another goal's question left there. A kept answer is written back at
    // whatever index.
    if (!goal.lastAnswer && goal.currentScriptElementIndex() <= 0) return;
    const auto [isCorrect, incorrectIndex] = goal.lastAnswer.value_or(GoalVO::LastAnswer());
    GlobalVarService& variables = GlobalVarService::Instance();
    variables.Set(AdvGlobals::LastCorrectAnswer, isCorrect);
    variables.Set(AdvGlobals::LastIncorrectAnswerIndex, incorrectIndex);
}

// Searches from the front, so the first of two records with the same id wins. Each entry is
// dereferenced, so the lists must not hold null pointers.
template <class Record>
std::shared_ptr<Record> ById(const List<std::shared_ptr<Record>>& records, std::string_view id) {
    const auto found = std::ranges::find_if(records, [&](const auto& record) { return record->id() == id; });
    return found == records.end() ? nullptr : *found;
}

// Keeps the order of the list, which is the sheet's order. The result shares its records with the
// model: changing one changes it for everybody. A goal without records gives an empty list.
template <class Record>
List<std::shared_ptr<Record>> OfGoal(const List<std::shared_ptr<Record>>& records, std::string_view goalId) {
    List<std::shared_ptr<Record>> found;
    std::ranges::copy_if(records, std::back_inserter(found),
                         [&](const auto& record) { return record->goalStr == goalId; });
    return found;
}

template <class Record>
std::string Texts(const List<std::shared_ptr<Record>>& records) {
    std::string texts;
    // The comma goes in front of a record once there is some text, so "a" and "b" become "a,b"
    // with none at the end.
    for (const auto& record : records) texts += (texts.empty() ? "" : ",") + record->ToString();
    return texts;
}

}  // namespace

AdvModel& AdvModel::Instance() { return engine::Single<AdvModel>(); }

AdvModel::AdvModel() = default;
AdvModel::~AdvModel() = default;

void AdvModel::Begin() {
    SetFreeNavEnabled(true);
    AdvFiniteController::main().Initialize();
    Dispatcher& events = Dispatcher::Instance();
    // This listener makes SetActiveGoal run the goal's script: the event goes out there, and
    // RunScriptElement answers it.
    events.AddListener(AdvEvent::MODEL_GOAL_CHANGED, Bind<&AdvModel::RunScriptElement>(this));
    events.AddListener(AdvEvent::NAVIGATION_COMPLETE, Bind<&AdvModel::NavigationComplete>(this));
    events.AddListener(BramblewickEvent::RESTART, Bind<&AdvModel::RestartAdventure>(this));
    events.AddListener(LanguageEvent::APPLIED, Bind<&AdvModel::OnLanguageApplied>(this));
    Globals::Instance().AddListener(Prefs::gender, Bind<&AdvModel::OnGenderChanged>(this), false);
    AudioManager::Instance().OnAudioReady.Add(Bind<&AdvModel::OnAudioReady>(this));
}

// The new gender itself isn't used; listeners get the player's record. Without a root object or a
// placed player there is nobody on the scene to change, so no event goes out.
void AdvModel::OnGenderChanged(const std::string&) {
    const auto player = context() ? getActorByID(playerActorId) : nullptr;
    if (player && player->isPlaced) Dispatcher::Instance().Dispatch(ActorEvents::GENDER_CHANGED, player);
}

void AdvModel::OnAudioReady(const std::string& activityId) {
    if (activityId == id) Log::Info("Adventure audio is loaded.");
}

// Both tests are needed. If launch 1 waits for a download while the player leaves and starts
// again, the module is registered once more, but launch_ is 2 and the old wait finds 1 != 2. After
// leaving without a new start the number still fits, and only the module's absence tells.
bool AdvModel::IsRunning(int launch) const {
    return launch == launch_ && ModuleManagerService::Instance().Contains(moduleName);
}

void AdvModel::Start() {
    GameConfigModel::Instance().StopMusic();
    TimingService::Instance().Restart("Adventure Configs");
    // Whatever ended the last run counts for that one only.
    saveOnExit = true;
    complete = false;
    // Counted before the checks below can throw, so work that still waits from an earlier launch
    // stops matching in IsRunning even if this start fails.
    ++launch_;

    engine::Object* root = context();
    if (!root) throw std::runtime_error("there is no object Adventure_Root to start in");
    // QuitAdventure is overloaded; the cast picks the one without a parameter for the module
    // manager to call.
    ModuleManagerService::Instance().Add(
        moduleName, *root, Bind<static_cast<void (AdvModel::*)()>(&AdvModel::QuitAdventure)>(this), {}, {});
    for (const char* popup :
         {"AdvConfirmCancelWindow", "AdvConfirmWindow", "ChoiceWindow", "SubtitlePromptPopup", "AdvGoalResultsWindow",
          "AdventureRewardPage", "AdventureFailPage", "SystemMessageWindow"})
        PopupFactoryService::Instance().RegisterResource(popup);
    ExpressionEngine::Instance().RegisterModel(moduleName, *this);
    ExpressionEngine::Instance().RegisterExternalActions(moduleName, AdvEEActions::Table());
    GlobalVarService& variables = GlobalVarService::Instance();
    // The variables live in a service that outlasts the run, so an answer from the last adventure
    // would otherwise still be there for the first script.
    variables.Set(AdvGlobals::ScriptElementIndexChanged, false);
    variables.Set(AdvGlobals::LastIncorrectAnswerIndex, 0);
    variables.Set(AdvGlobals::LastCorrectAnswer, false);

    const std::string& chosen = MiniGameDataModel::Instance().activity;
    const auto& activities = ObjectivesModel::Instance().activities;
    if (activities.empty() || chosen.empty()) throw std::runtime_error("Lets not do this anymore");
    if (const auto* found = activities.Find(chosen)) {
        // Set before the data provider is built, because its prefixes are made from id.
        id = chosen;
        activity = *found;
        activityState = std::make_shared<ActivityState>(activity);
        // The attempt is counted on entering, before the sheet is processed, not when the
        // adventure is finished.
        activityState->IncrementAttempts();
        // Maps short names to the activity's own place in the store. For an activity "x1",
        // "progress" stands for "progress.activities.x1" and "mysheet" for
        // "sheet.adventure_activities.x1.data".
        dataProvider = std::make_shared<AggregateDataProvider>(
            Dictionary<std::string, std::string>{{"progress", "progress.activities." + id},
                                                 {"sheet", "sheet.activities." + id},
                                                 {"runtime", "runtime.activities." + id},
                                                 {"mysheet", "sheet.adventure_activities." + id + ".data"}});
    }
    QAUIInterfaceModel::Instance().SetActivityID(id);
    for (std::string_view tag :
         {CommonTags::GameController, Tags::ConversationUI, Tags::GoalsUI, Tags::LevelLoader, Tags::RulesCheck,
          Tags::LevelSetup, Tags::ObjectLabelUI, CommonTags::Fade, Tags::SpeedAccuracyModUI})
        addComponentByTag(tag);
    AdvAnalyticsService::Instance().LogEvent("ADVENTURE", "LOAD_START", id, 0);
    ProcessAdventureData();
    if (sheet.empty()) Log::Info("Running in standalone (without engine).");
    variables.Set(AdvGlobals::PlayerName,
                  std::string(GameConfigModel::Instance().isMale() ? kMaleName : kFemaleName));
    // OnGenderChanged and PlayersPart find the player's record by this id, so the sheet has to
    // spell the player's actor exactly like this, in capitals.
    playerActorId = kPlayer;
    QuestModel& quests = QuestModel::Instance();
    quests.SetQuestStatusVisible(false);
    quests.SetQuestIconVisible(false);
    SetShowGoalIndicators(true);
    ManagerConfigModel& menus = ManagerConfigModel::Instance();
    menus.enableSkillSelection = false;
    menus.enableExitButton = true;
    menus.enableChangeCourseButton = false;
    menus.enableGenderButton = true;
    menus.enableQAUIButton = true;
    AdvFiniteController::main().state().StartCommandComplete();
    MapModel::Instance().QueueActionForFocus(Bind<&MapModel::UpdateHighlight>(&MapModel::Instance()));
    MicrophoneData::Instance().Reset();
    AdvVoiceRecorder::Instance().Reset();
}

engine::Object* AdvModel::context() {
    // Looked up on first use and then kept. While nothing is found the reference stays empty and
    // the next call searches again, so a root that appears later is still found.
    if (!context_) context_ = engine::World::Instance().FindByName("Adventure_Root");
    return context_.Get();
}

std::string AdvModel::ActiveMod() const {
    return activityState ? activityState->GetActiveMod() : std::string(ActivityState::NORMAL);
}

std::string AdvModel::ToString() const {
    // The check has to come first, since the last argument below dereferences the active goal.
    // Between goals the records aren't listed either.
    if (!activeGoal_) return "[AdvModel: not initialized]";
    return engine::Format("[AdvModel: \n\nconfigs={}\n\nactors={}\ngoals={}\n\nactiveGoal={}]", Texts(configs),
                          Texts(actors), Texts(goals), activeGoal_->ToString());
}

void AdvModel::SetNextGoal(std::shared_ptr<GoalVO> goal) {
    // Stored before the event, which carries no goal: listeners have to ask nextGoal().
    nextGoal_ = std::move(goal);
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_NEXT_GOAL_CHANGED);
}

// The order matters. The old goal's answer is saved while the variables still hold it, and the new
// goal's variables and thread are restored before the event runs its script. If goal A was left
// with a wrong answer of index 2, it keeps {false, 2}; goal B may overwrite both variables, and
// setting A again writes false and 2 back. Passing null saves the old answer and raises the event,
// but restores nothing.
void AdvModel::SetActiveGoal(std::shared_ptr<GoalVO> goal) {
    // Setting the goal that is already active does nothing at all, so this can't be used to run
    // its current element again.
    if (activeGoal_ == goal) return;
    if (activeGoal_) KeepLastAnswer(*activeGoal_);
    activeGoal_ = std::move(goal);
    if (activeGoal_) {
        TellWhatHappened();
        BringLastAnswerBack(*activeGoal_);
        TakeUpThread();
    }
    {
        // The block keeps the flag up for just the dispatch; it has its old value again before the
        // QA model is told.
        const Changing changing(isGoalChanging_);
        Dispatcher::Instance().Dispatch(AdvEvent::MODEL_GOAL_CHANGED);
    }
    // Reads the member, not the parameter, which was moved from above. No active goal is passed on
    // as no id.
    QAUIInterfaceModel::Instance().SetGoalID(activeGoal_ ? std::optional(activeGoal_->id()) : std::nullopt);
}

void AdvModel::SetActiveActor(std::shared_ptr<ActorVO> actor) {
    // Compares pointers, not ids: another record with the same id counts as a change. Null clears
    // the actor and raises the event like any other change.
    if (activeActor_ == actor) return;
    activeActor_ = std::move(actor);
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_ACTOR_CHANGED);
}

void AdvModel::SetActiveScriptElement(std::shared_ptr<ScriptElementVO> element) {
    if (activeScriptElement_ == element) return;
    activeScriptElement_ = std::move(element);
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_SCRIPT_ELEMENT_CHANGED);
}

void AdvModel::SetSkybox(std::shared_ptr<SkyboxVO> skybox) {
    if (skybox_ == skybox) return;
    skybox_ = std::move(skybox);
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_SKYBOX_CHANGED);
}

bool AdvModel::showReplay() const { return Globals::Instance().Get<bool>(Vars::Adventure::UI::SHOW_REPLAY); }
void AdvModel::SetShowReplay(bool show) { Globals::Instance().Set(Vars::Adventure::UI::SHOW_REPLAY, show); }

bool AdvModel::showGoalIndicators() const {
    return Globals::Instance().Get<bool>(Vars::Adventure::UI::SHOW_GOAL_INDICATORS);
}
void AdvModel::SetShowGoalIndicators(bool show) {
    Globals::Instance().Set(Vars::Adventure::UI::SHOW_GOAL_INDICATORS, show);
}

bool AdvModel::freeNavEnabled() const { return Globals::Instance().Get<bool>(kFreeNavigation); }
void AdvModel::SetFreeNavEnabled(bool enabled) { Globals::Instance().Set(kFreeNavigation, enabled); }

std::string AdvModel::subtitle() const {
    return Globals::Instance().Get<std::string>(Vars::Adventure::Current::SUBTITLE);
}
void AdvModel::SetSubtitleText(const std::string& text) {
    // An unchanged text isn't written to the store again.
    if (subtitle() != text) Globals::Instance().Set(Vars::Adventure::Current::SUBTITLE, text);
}

engine::Vec2 AdvModel::faceCameraPosition() const {
    return Globals::Instance().Get<engine::Vec2>(Vars::Adventure::Current::FACE_CAM_POSITION);
}
void AdvModel::SetFaceCamPosition(float x, float y) {
    const engine::Vec2 position{x, y};
    if (faceCameraPosition() != position)
        Globals::Instance().Set(Vars::Adventure::Current::FACE_CAM_POSITION, position);
}

bool AdvModel::IsAssessment() const { return activity && activity->is_assesment; }

const GoalVO::CastMember* AdvModel::PlayersPart(const GoalVO& goal) const {
    // None has two causes here: the sheet has no record for the player, or the goal's cast doesn't
    // include them.
    const auto player = getActorByID(playerActorId);
    return player ? goal.FindCast(*player) : nullptr;
}

std::shared_ptr<ActorVO> AdvModel::getActorByID(std::string_view actorId) const { return ById(actors, actorId); }
std::shared_ptr<GoalVO> AdvModel::getGoalByID(std::string_view goalId) const { return ById(goals, goalId); }
std::shared_ptr<ScriptItemVO> AdvModel::getScriptItemByID(std::string_view itemId) const {
    return ById(scriptItems, itemId);
}
std::shared_ptr<AmbientAnimationVO> AdvModel::getAmbientAnimationByID(std::string_view animationId) const {
    return ById(ambientAnimations, animationId);
}
List<std::shared_ptr<ScriptElementVO>> AdvModel::getScriptElementsForGoal(std::string_view goalId) const {
    return OfGoal(scriptElements, goalId);
}
List<std::shared_ptr<AmbientAnimationVO>> AdvModel::getAmbientAnimationsForGoal(std::string_view goalId) const {
    return OfGoal(ambientAnimations, goalId);
}

std::shared_ptr<ScriptContentVO> AdvModel::getScriptContentByID(std::string_view contentId) const {
    if (const auto* found = scriptContent.Find(contentId)) return *found;
    Log::Error("ScriptContent does not contain id: {}", contentId);
    // Callers can read the result without a null test. The empty record is a new one for each miss
    // and isn't added to scriptContent, so the next request for the same id is logged again.
    return std::make_shared<ScriptContentVO>();
}

std::string AdvModel::TranslationOf(const std::string& said) const {
    // Only the player may be a man or a woman.
    const bool isMale = GameConfigModel::Instance().isMale();
    // Several lines may contain the same words. One whose native text equals what was said
    // translates nothing, so the search goes on: if "Taxi" stays "Taxi" in the first line found, a
    // later line with another wording can still answer. The words must match exactly, including
    // case and punctuation.
    for (const auto& [id, line] : scriptContent)
        if (std::ranges::count(line->text_IL, said) > 0)
            if (const std::string native = line->textNative(isMale, isMale); native != said) return native;
    return {};
}

// Tells a label with an empty text, which gives an empty string, from a label that doesn't exist,
// which gives no value.
std::optional<std::string> AdvModel::getLabelValueByKey(std::string_view labelId) const {
    const std::string* found = labelValues.Find(labelId);
    return found ? std::optional(*found) : std::nullopt;
}

std::shared_ptr<IBaseVO> AdvModel::getVOByID(const std::string& tableID, const std::string& tableName) {
    // Table names match in any case and mostly in singular or plural, so "Goals" and "goal" reach
    // the same list. The record's id is passed on unchanged and must match exactly.
    const std::string table = engine::text::Lower(tableName);
    if (table == "actor" || table == "actors") return getActorByID(tableID);
    if (table == "goal" || table == "goals") return getGoalByID(tableID);
    if (table == "scriptitem" || table == "scriptitems") return getScriptItemByID(tableID);
    if (table == "ambientanimation" || table == "ambientanimations") return getAmbientAnimationByID(tableID);
    // Looks into the dictionary directly instead of calling getScriptContentByID, so an unknown
    // line gives null, as in the other tables, and not an empty record with a logged error.
    if (const auto* line = table == "scriptcontent" ? scriptContent.Find(tableID) : nullptr) return *line;
    return nullptr;
}

}  // namespace game
