/*
 * Carries a pronunciation lesson from state to state in answer to dispatcher events. The current
 * state is kept in the globals under OVERALL_STATE, not in the object, so SetState and Now are the
 * way to it. After the intro a device that isn't handheld goes to SelectMic, and a handheld one
 * without a working microphone to MicInactive. From there, or at once, the lesson data decides
 * between ChangeFocus and Gameplay. A new focus phoneme leads from Gameplay to ChangeFocus, and
 * its confirmation leads back.
 */
#include "game/speech/lessons/state_machine.h"

#include "engine/device/device.h"
#include "game/core/console/shell.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/map/map_model.h"
#include "game/services/dashboard.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_analytics.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/microphone_data.h"

namespace game::pronunciation {

using engine::Bind;
using Vars = PronunciationVars;

namespace {

void SetState(StateMachine::State state) { Globals::Instance().Set(Vars::OVERALL_STATE, state); }

/// When the map has the focus again.
void QueueAdvance(const std::string& activity) {
    MapModel& map = MapModel::Instance();
    // The activity is captured by value, because the action waits in the map's queue after this
    // call has returned.
    map.QueueActionForFocus(MapModel::Action::Of([&map, activity] { map.Advance(activity, true); }));
}

}  // namespace

void StateMachine::Begin() {
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("INTRO_COMPLETE", Bind<&StateMachine::OnIntroComplete>(this));
    dispatcher.AddListener("INACTIVE_MIC_ACK", Bind<&StateMachine::OnInactiveMicAck>(this));
    dispatcher.AddListener("CHANGING_FOCUS_PHONEME", Bind<&StateMachine::OnFocusedPhonemeChanged>(this));
    dispatcher.AddListener("CHANGE_FOCUS_CONFIRM", Bind<&StateMachine::OnChangeFocusConfirm>(this));
    dispatcher.AddListener("GAMEPLAY_COMPLETE", Bind<&StateMachine::OnGameplayComplete>(this));
    dispatcher.AddListener("RECOGNIZER_ERROR", Bind<&StateMachine::OnRecognizerError>(this));
}

void StateMachine::Reset() { SetState(State::Intro); }

StateMachine::State StateMachine::Now() { return Globals::Instance().Get<State>(Vars::OVERALL_STATE); }

bool StateMachine::IsIn(State state, const char* event) {
    if (Now() == state) return true;
    // NameOf gets the state as a number, so the numbers in EnumMembers must keep to the order of
    // the enum, Intro 0 to SelectMic 6.
    engine::Log::Error("Pronunciation: Calling {} while in the wrong state: {}", event,
                       engine::EnumInfoOf<State>().NameOf(int(Now())));
    return false;
}

void StateMachine::OnIntroComplete() {
    if (IsIn(State::Intro, "OnIntroComplete")) {
        // Without a handheld the player gets to SelectMic even when a microphone already works.
        if (!engine::Device::Instance().IsHandheld()) {
            MicrophoneData::Instance().SetListenForDeviceChanges(true);
            SetState(State::SelectMic);
        } else if (MicrophoneData::Instance().MicActive()) {
            ChangeBasedOnData();
        } else {
            SetState(State::MicInactive);
        }
    }
    PronunciationAnalytics::Instance().PlayStart();
}

void StateMachine::OnInactiveMicAck() {
    // The way on from both SelectMic and MicInactive. The listening that OnIntroComplete turned on
    // for SelectMic ends here.
    MicrophoneData::Instance().SetListenForDeviceChanges(false);
    ChangeBasedOnData();
}

void StateMachine::OnFocusedPhonemeChanged() {
    if (!IsIn(State::Gameplay, "OnFocusedPhonemeChanged")) return;
    SetState(State::ChangeFocus);
    // Who says the sound's words isn't who said the line before.
    Dispatcher::Instance().Dispatch("FOCUS_ACTOR", Data::Actor());
}

void StateMachine::OnChangeFocusConfirm() {
    if (!IsIn(State::ChangeFocus, "OnChangeFocusConfirm")) return;
    Data::AppendNextLearnedPhoneme();
    Data::Advance();
    MoveToGamePlay();
}

void StateMachine::OnGameplayComplete() {
    if (IsIn(State::Gameplay, "OnGameplayComplete")) {
        // The lesson is done, whatever fails of what follows from it.
        engine::Guarded("completing a lesson", &StateMachine::Complete);
        SetState(State::Complete);
    }
    PronunciationAnalytics::Instance().PlayComplete();
}

void StateMachine::OnRecognizerError() {
    // Taken in any state. The map still moves on, but Complete doesn't run, so the activity isn't
    // counted as done.
    QueueAdvance(Globals::Instance().Get<std::string>(Vars::ACTIVITY_ID));
    SetState(State::Error);
}

void StateMachine::ChangeBasedOnData() {
    // Refreshed first, since IsPhoneme and the actor that MoveToGamePlay announces are read from
    // this data.
    Data::Refresh();
    if (Data::IsPhoneme())
        SetState(State::ChangeFocus);
    else
        MoveToGamePlay();
}

void StateMachine::MoveToGamePlay() {
    // Set before the events go out, so that their listeners already find Gameplay. The actor is
    // named before the prompt is asked for.
    SetState(State::Gameplay);
    Dispatcher::Instance().Dispatch("FOCUS_ACTOR", Data::Actor());
    Dispatcher::Instance().Dispatch("PLAY_PROMPT_AUDIO");
}

void StateMachine::Complete() {
    Globals& globals = Globals::Instance();
    Data::UpdateTotalPhonemeCount();
    // A copy, since the queued actions below need it later.
    const std::string activity = globals.Get<std::string>(Vars::ACTIVITY_ID);
    const std::string counter =
        engine::Format("{}{}{}", Vars::ACTIVITY_PROGRESS_PREFIX, activity, Vars::ACTIVITY_PROGRESS_COUNT);
    PersistenceShim::Instance().Persist(counter);
    // Read before it is raised, so 0 means that this is the first time the activity is completed.
    const int times = globals.Get<int>(counter);
    globals.Set(counter, times + 1);
    // The lesson has a row of its own, whose page shows that it was done.
    const char* lesson = activity.ends_with("_pronun") ? "" : "_pronun";
    // The lesson's row isn't counted by itself but gets the activity's new number: with 2
    // completions before, both become 3. An activity that already ends in "_pronun" gets no second
    // suffix.
    globals.Set(engine::Format("{}{}{}.{}", Vars::ACTIVITY_PROGRESS_PREFIX, activity, lesson,
                               Vars::ACTIVITY_PROGRESS_COUNT),
                times + 1);
    // Only the first completion queues the reward sheet and moves the map. The adventure's focus
    // is queued before the advance.
    if (times == 0) {
        Shell::New()->Queue(globals.Get<std::string>(
            engine::Format("{}{}{}", Vars::ACTIVITY_BRAM_SHEET_PREFIX, activity, Vars::ACTIVITY_BRAM_SHEET_REWARD)));
        MapModel& map = MapModel::Instance();
        map.QueueActionForFocus(MapModel::Action::Of([&map, activity] { map.FocusAdventure(activity, false); }));
        QueueAdvance(activity);
    }
    // Sent after each completion, also a repeated one.
    Dashboard::SendPronunciationStats(Pronunciation::Instance().GatherPronunciationStats(true));
}

}  // namespace game::pronunciation
