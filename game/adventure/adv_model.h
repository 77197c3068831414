#pragma once

#include <functional>
#include <set>
#include <source_location>

#include "engine/assets/bundle.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/core/task.h"
#include "game/adventure/configs.h"
#include "game/adventure/gathering.h"
#include "game/adventure/records/ambient_animation_vo.h"
#include "game/adventure/records/payloads.h"
#include "game/adventure/records/script_content_vo.h"
#include "game/adventure/records/script_element_vo.h"
#include "game/adventure/records/sheet_records.h"
#include "game/content/i_running_adventure.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/simple_data_provider.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/i_base_model.h"

namespace engine {
class Camera;
class LipSyncPlayer;
}  // namespace engine

namespace game {

class AdventureRewardPopupView;
struct ActorAnimateParams;

/// The running adventure: its sheet's records, its settings, and where the player is in it. One for the whole run; each
/// start fills it afresh.
///
/// Its operations lie in one source file a duty: `adv_sheet` reads, `adv_load_queue` fetches the scenes, `adv_world`
/// turns them into a playable place, `adv_flow` opens it or gives it up, `adv_engage` begins and leaves goals, whose
/// casts `Gathering` brings together, `adv_script` runs their scripts, `adv_things` knows who has what, `adv_voice` says
/// its lines, `adv_end` scores, rewards and leaves, and `adv_touch_tags` shows the words of things.
/// `AdvFiniteController` joins them.
class AdvModel : public IBaseModel, public IRunningAdventure {
public:
    static AdvModel& Instance();
    AdvModel();
    ~AdvModel() override;
    /// Adds the listeners that live as long as the model.
    void Begin();

    /// The module's name, and the domain of its expressions.
    const std::string moduleName = "Adventure";
    /// The last loading failure; never cleared.
    std::string loadError;

    // What is played.
    std::shared_ptr<ActivityVO> activity;
    /// No question comes back once it is answered, and no step's expression runs.
    bool IsAssessment() const;
    /// The activity's; empty while none runs.
    std::string id;
    const std::string& Activity() const override { return id; }
    std::shared_ptr<ActivityState> activityState;
    /// "this.progress.", "this.sheet.", "this.runtime." and "this.mysheet." are the activity's own keys.
    std::shared_ptr<AggregateDataProvider> dataProvider;
    /// The adventure's sheet by name; empty for none.
    std::string sheet;
    bool spreadSheetLoaded = false;

    // The sheet's records, in its order.
    List<std::shared_ptr<ConfigDataVO>> configs;
    List<std::shared_ptr<LabelVO>> labels;
    Dictionary<std::string, std::string> labelValues;
    List<std::shared_ptr<ScreenDataVO>> screens;
    List<std::shared_ptr<ActorVO>> actors;
    List<std::shared_ptr<GoalVO>> goals;
    List<std::shared_ptr<ScriptElementVO>> scriptElements;
    Dictionary<std::string, std::shared_ptr<ScriptContentVO>> scriptContent;
    List<std::shared_ptr<ScriptItemVO>> scriptItems;
    List<std::shared_ptr<AmbientAnimationVO>> ambientAnimations;

    /// Quitting keeps positions and time spent.
    bool saveOnExit = true;
    bool IsCurrentLevelLoaded = false;
    Configs configValues;
    std::string companionId;
    std::string playerActorId;
    std::shared_ptr<GoalVO> firstGoal;
    /// The one that is expected next.
    std::shared_ptr<GoalVO> currentGoal;
    int remainingTranslates = 0;
    bool freezeQuestions = false;
    bool isPlayerMoving = false;
    bool cheatsEnabled = false;
    Set<std::string> referencedBoundaries;
    /// The adventure was played to its end.
    bool complete = false;
    /// Since the application started.
    bool sessionFirstGoalEngaged = false;

    // The last spoken line, for saying it again.
    std::shared_ptr<engine::AudioClip> lastAudio;
    std::string lastFaceAnimURL;
    std::shared_ptr<ActorVO> lastFaceAnimActor;
    std::string lastFaceAnimation;

    // Each raises its event when it is set: the first at every set, the others when the value is another one.
    const std::shared_ptr<GoalVO>& nextGoal() const { return nextGoal_; }
    void SetNextGoal(std::shared_ptr<GoalVO> goal);
    /// The goal that is played; none while the player explores. Its current script element runs inside the call.
    const std::shared_ptr<GoalVO>& activeGoal() const { return activeGoal_; }
    void SetActiveGoal(std::shared_ptr<GoalVO> goal);
    /// The player's part in the cast, or none.
    const GoalVO::CastMember* PlayersPart(const GoalVO& goal) const;
    /// One is played, or its cast gathers.
    bool IsGoalOn() const { return activeGoal_ || gathering_.goal(); }
    const std::shared_ptr<ActorVO>& activeActor() const { return activeActor_; }
    void SetActiveActor(std::shared_ptr<ActorVO> actor);
    const std::shared_ptr<ScriptElementVO>& activeScriptElement() const { return activeScriptElement_; }
    void SetActiveScriptElement(std::shared_ptr<ScriptElementVO> element);
    const std::shared_ptr<SkyboxVO>& skybox() const { return skybox_; }
    void SetSkybox(std::shared_ptr<SkyboxVO> skybox);

    // Kept in the store below "runtime.adv.".
    bool showReplay() const;
    void SetShowReplay(bool show);
    bool showGoalIndicators() const;
    void SetShowGoalIndicators(bool show);
    bool freeNavEnabled() const;
    void SetFreeNavEnabled(bool enabled);
    std::string subtitle() const;
    void SetSubtitleText(const std::string& text);
    engine::Vec2 faceCameraPosition() const;
    void SetFaceCamPosition(float x, float y);

    /// The module's root, or none.
    engine::Object* context();

    /// Enters the module. Throws `std::runtime_error` when no activity was chosen.
    void Start();
    std::string ToString() const;

    // Look-ups: none when there is no such record.
    std::shared_ptr<ActorVO> getActorByID(std::string_view actorId) const;
    std::shared_ptr<GoalVO> getGoalByID(std::string_view goalId) const;
    List<std::shared_ptr<ScriptElementVO>> getScriptElementsForGoal(std::string_view goalId) const;
    List<std::shared_ptr<AmbientAnimationVO>> getAmbientAnimationsForGoal(std::string_view goalId) const;
    /// An empty one, and logged, when there is no such line.
    std::shared_ptr<ScriptContentVO> getScriptContentByID(std::string_view contentId) const;
    /// What the player reads for a line of it in their own language; empty for none.
    std::string TranslationOf(const std::string& said) const;
    std::shared_ptr<ScriptItemVO> getScriptItemByID(std::string_view itemId) const;
    std::shared_ptr<AmbientAnimationVO> getAmbientAnimationByID(std::string_view animationId) const;
    std::optional<std::string> getLabelValueByKey(std::string_view labelId) const;
    std::shared_ptr<IBaseVO> getVOByID(const std::string& tableID, const std::string& tableName) override;
    /// The activity's play mode, "NORMAL" without an activity.
    std::string ActiveMod() const;

    // adv_sheet.cpp
    void ProcessAdventureData();
    void StartSpreadsheetDownload(const std::string& sheetName);
    void DownloadSpreadsheet(const std::string& sheetName);
    void ParseSheet(const std::string& text);
    void ResolveAllData() override;
    void ZeroOut();

    // adv_flow.cpp
    void LoadAdventure();
    /// Leaves without saving, and tells the player and the reports why.
    void KillAdventureOnLoadingFailed();
    /// The same after an error that nobody foresaw.
    void FailLoading(std::exception_ptr error, const std::string& what);
    void QA_StartTestAdventure();

    // adv_load_queue.cpp
    /// Loads the level, the sky and the people that the settings name, then has the level checked.
    void QueueLoadItems();

    // adv_world.cpp
    /// Makes the loaded scenes a place to play in, after the call has returned.
    void StartWorldSetup();
    /// What things repeat at their spots, for as long as its condition holds.
    void UpdateAmbientAnimations() const;
    bool IsAdventureDataLoaded() const;
    void RemoveLoadingScreen();

    // adv_engage.cpp
    void StartGoal(const std::string& goalId);
    void StartTestGoal(const std::string& goalId);
    /// A walking actor is near its spot.
    void ActorGoalEntered(const std::string& actorId);
    void NavigationComplete(const std::string& actorId);
    void EngageGoal(std::shared_ptr<GoalVO> goal);
    /// Back to exploring.
    void DisengageGoal();
    /// Behind a fade of the screen.
    void Teleport(const List<TeleportParams>& list);
    void Navigate(const NavigateParams& params);
    void MoveTo(const NavigateParams& params);
    void Follow(const FollowParams& params);
    void Unfollow(const std::shared_ptr<ActorVO>& actor);

    // adv_script.cpp
    void RunScriptElement();
    void CompleteScriptElement(bool wasSkipped);
    void ChangeScriptElement(const ChangeScriptElementParams& params);
    void SkipCurrentElement();
    void SkipCurrentGoal();
    void CHEAT_FinishGoal();
    void ShowGoalID();
    /// An impossible state: said to the player and to the reports; the adventure goes on.
    void LogFatalIssue(const std::string& message,
                       const std::source_location& caller = std::source_location::current());
    List<std::shared_ptr<GoalVO>> completedGoals() const;

    // adv_things.cpp
    /// To the scripts, see `AdvGlobals::GoalDone` and `AdvGlobals::ThingGot`.
    void TellWhatHappened() const;
    /// People hold what the goals' scripts gave them so far, and nothing else.
    void HandOutThings();
    /// Runs what a cell says, and notes what it puts into the player's bag: that is the adventure's.
    void FillBag(const std::function<void()>& script) const;
    /// A goal that was done before is left on its way once more. It is done as it was: what it asks for has been given
    /// away. False for any other goal.
    bool LeaveReplay(GoalVO& goal) const;
    /// For a run that begins anew: what the player got in this adventure has to be found again, where somebody asks for
    /// it or it lies about.
    void EmptyBag() const;

    // adv_voice.cpp
    /// Shows and says a line; none clears.
    void SetSubtitleVoice(const std::optional<SubtitleVO>& line);
    /// The line isn't said now; the button that says the last one again has it.
    void OfferVoice(const SubtitleVO& line);
    void ClearSubtitle();
    void SetSubtitle(const std::string& message);
    /// Says an answer; `RESPONSE_AUDIO_COMPLETE` follows, maybe inside the call.
    void PlayAudio(const std::string& audioURL);
    void ClearAudio();
    void ResetFaceAnimation(const std::shared_ptr<ActorVO>& actor);
    void AddToHistory(const std::string& person, const std::string& message);
    void SetAmbientAudioLevels();
    static std::string NativeAnimPath(const std::string& nativeAudioPath);

    // adv_end.cpp
    void ShowEndAdventureUI();
    void QA_FailAdventure();
    void SetStars(int stars, int percentCorrect);
    void QuitAdventure(bool restart);
    void QuitAdventure();
    void RestartAdventure();
    void ClearState();
    void SaveActorPositions();
    /// Where everybody is, and how long it took so far; for who goes on later.
    void SaveRun();

    // adv_touch_tags.cpp
    void EnableTouchTags(bool enabled);
    void ToggleTouchTagsTranslation();

private:
    std::shared_ptr<GoalVO> nextGoal_;
    std::shared_ptr<GoalVO> activeGoal_;
    std::shared_ptr<ActorVO> activeActor_;
    std::shared_ptr<ScriptElementVO> activeScriptElement_;
    std::shared_ptr<SkyboxVO> skybox_;
    engine::Ref<engine::Object> context_;
    /// `MODEL_GOAL_CHANGED` is on its way: setting another goal now would raise it inside itself.
    bool isGoalChanging_ = false;
    /// Counts the launches.
    int launch_ = 0;

    void OnAudioReady(const std::string& activityId);
    /// Is this launch still on? What waits for something asks before it goes on.
    bool IsRunning(int launch) const;

    // adv_sheet.cpp
    engine::Task<> LoadSheet(std::string sheetName);
    /// The running adventure's help comes in the player's language, which has changed.
    void OnLanguageApplied();
    void OnGenderChanged(const std::string& gender);
    engine::Task<> Translate();
    void TakeTexts(const engine::Json& pages);
    void FailParsing(const std::string& message);
    /// False when it has ended the adventure.
    bool FinishSetup(bool isTest);
    bool LoadConfigs(bool isTest);
    bool ValidConfigs() const;
    void ChooseLoadingPath();

    // adv_load_queue.cpp
    engine::Task<> ProcessLoadQueue(Queue<LoadVO> items);
    /// False when the adventure can't do without it.
    engine::Task<bool> Load(LoadVO item);
    engine::Task<bool> LoadLevel(std::string address);
    engine::Task<> LoadAvatars();
    void SetupActor(ActorVO& actor);

    /// The bundle of the level that was loaded last, also when it is closed.
    std::string currentLevelLoaded_;

    // adv_world.cpp
    engine::Task<> SetupWorld();
    /// Gives what the actors do once they are ready.
    List<std::shared_ptr<ActorAnimateParams>> PrepareWorld();
    /// Gives the objects of a tag the view that belongs to it.
    void addComponentByTag(std::string_view tag);

    /// The recordings are being fetched.
    engine::Task<> audioLoad_;

    // adv_engage.cpp
    /// Only one goal is played, or about to be.
    void LeaveOtherGoals(const GoalVO& goal);
    /// To the goal that the player walks to.
    void SendCompanion();
    /// Who set off for it stays where they are.
    void GiveUpNextGoal();
    /// Whatever the player was about to get to, a talk or a lift, doesn't come any more.
    void StayHere();
    /// Nobody walks to a search. Whoever can't get to their spot of it is taken there, since nothing else would lead to
    /// what is sought; and all are when those who talk about it stand far apart. False when everybody stays.
    bool GatherForSearch(const GoalVO& goal);
    /// For who quits: nothing of a goal is left, wherever the player was.
    void LeaveGoals();
    void LetClicksThrough();
    void DisableUserControls();
    void EnableUserControls(bool enable);
    /// How rich the player is, for reports.
    static IAnalyticsService::Parameters Points();

    Gathering gathering_{*this};

    // adv_script.cpp
    /// A goal that was left goes on with what its current element is about: a correction with its question, and a
    /// question or a search with the line before it. What was answered before the game was closed comes back into its
    /// history.
    void TakeUpThread();
    void RunNextElement();
    /// On the timer's next pass, if nothing of the goal runs then. Completed, it goes the way of a goal that was played;
    /// else it is only left.
    void EndGoalLater(bool completed);
    void EndGoal();

    std::weak_ptr<GoalVO> endingGoal_;
    bool isEndComplete_ = false;

    // adv_voice.cpp
    void StopSpeaking();

    // adv_end.cpp
    /// Scores the run, gives the quest's rewards if it passes, and shows the page that says so.
    void GiveReward(bool isFirstTime);
    /// For the learning dashboard. The wrong answers are counted afresh from here on.
    engine::Json GatherStats();
    void ReportExit();
    /// Deletes what the store has of a launch that is over.
    void CleanGlobals(const std::string& adventure, int launch);

    engine::Ref<AdventureRewardPopupView> resultsPage_;
};

}  // namespace game
