/*
 * Runs one script element's action and sees that its end is reported to the model once. DoExecute
 * resets, validates and starts the action, and skips ahead when the parameters are invalid or the
 * start fails. An action that started well ends later through Finish, often from a timer or a
 * popup. Since such callbacks can outlive their run, DuringThisRun ties them to a run number that
 * DoExecute raises. The remaining helpers find neighbouring elements, build media addresses and
 * log completed steps.
 */
#include "game/adventure/actions/script_action_base.h"

#include "engine/core/demangle.h"
#include "engine/core/log.h"
#include "engine/core/log_place.h"
#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/store/text_ids.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/speech/spoken_answers.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

using engine::Bind;
using engine::Log;

void ScriptActionBase::DoExecute(bool dontReset) {
    // Holds the action for the length of this call, since completing the element may drop the last
    // other reference to it.
    const auto self = shared_from_this();
    const auto element = scriptElement.lock();
    if (!element) return;
    const engine::LogPlace place(element->PlaceOf());
    AdvModel& model = AdvModel::Instance();
    aborted = false;
    if (hasRun() && !dontReset) Reset();
    finished_ = false;
    // The number is kept locally because Execute may lead to another DoExecute on this same
    // object, which raises `run_` again.
    const int run = ++run_;

    const auto start = [&] {
        Globals::Instance().Set(SpokenAnswers::IS_OFF, element->disableSpeakup);
        // The run is counted after Execute has returned true, so a start that throws doesn't
        // count.
        if (Execute())
            ++runCount;
        else
            Log::Warning("{}: Could not execute action, returned false", ClassName());
    };
    if (ValidateParams()) {
        // After a failed start there is still nothing to clean up if the action was started anew
        // or stopped meanwhile; aborting then would hit the wrong run. Otherwise it is aborted,
        // under a guard of its own, so that a second failure can't keep the script from moving on.
        if (engine::Guarded(ClassName(), start) || run != run_ || !IsRunning()) return;
        engine::Guarded(ClassName(), [&] { Abort(); });
    } else {
        const auto& goal = model.activeGoal();
        Log::Warning(
            "CONTENT WARNING: Goal {} -> script element {} (action {}) says that it has invalid parameters, so it "
            "can't run.  Skipping to the next one. ({})",
            goal ? goal->id() : "", goal ? goal->currentScriptElementIndex() + 1 : 0, ClassName(), element->PlaceOf());
        // Nobody can correct an answer to a question that wasn't asked.
        const ScriptActionType* type = ScriptActionFactory::GetTypeFromActionName(element->actionStr);
        // An action name the factory doesn't know is treated like a question here.
        if (!type || type->isInput) GlobalVarService::Instance().Set(AdvGlobals::LastCorrectAnswer, true);
    }
    // Set before the model is told, so that a Finish called during or after the completion does
    // nothing.
    finished_ = true;
    model.CompleteScriptElement(true);
}

void ScriptActionBase::AbortAndFinish() {
    const auto self = shared_from_this();
    Abort();
    Finish();
}

void ScriptActionBase::Finish() {
    AdvModel& model = AdvModel::Instance();
    // The exchange must come first: it marks the action finished even when another element is
    // active by now. Of two callbacks that both call Finish, the second sees true and returns, so
    // the script doesn't advance twice.
    if (std::exchange(finished_, true) || model.activeScriptElement() != scriptElement.lock()) return;
    model.CompleteScriptElement(false);
}

void ScriptActionBase::Reset() {
    aborted = false;
    runCount = 0;
}

std::string ScriptActionBase::ClassName() const {
    const std::string name = engine::Demangle(typeid(*this).name());
    // Cuts the namespace: "game::ScriptActionPrompt" becomes "ScriptActionPrompt". Without a colon
    // rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    return name.substr(name.rfind(':') + 1);
}

// Wraps a callback so that it does nothing once its run is over: one made in run 1 stays silent in
// run 2, even though the object is the same. The wrapper also keeps the action alive for as long
// as somebody holds it.
engine::Callback<void()> ScriptActionBase::DuringThisRun(engine::Callback<void()> callback) {
    return engine::Callback<void()>::Of([self = shared_from_this(), run = run_, callback = std::move(callback)] {
        if (run == self->run_ && self->IsRunning()) callback();
    });
}

void ScriptActionBase::DelayAndFinish(float seconds) {
    DelayAndX(seconds, Bind<&ScriptActionBase::Finish>(shared_from_this()));
}
// The timer hangs on a component of the model's context; without one nothing is scheduled and the
// callback isn't called.
void ScriptActionBase::DelayAndX(float seconds, const engine::Callback<void()>& callback) {
    engine::Object* root = AdvModel::Instance().context();
    if (auto* host = root ? root->Get<engine::Component>() : nullptr)
        engine::CallLater(*host, DuringThisRun(callback), seconds);
}

// When no popup could be made, `closed` is scheduled with no delay instead, so an action that
// waits for the closing isn't stuck. The result is null in that case, which callers have to
// expect.
engine::Ref<BaseMenuView> ScriptActionBase::OpenPopup(const std::string& name,
                                                      const std::shared_ptr<ConfirmParameters>& parameters,
                                                      bool reportScreen, const engine::Callback<void()>& closed) {
    parameters->buttonLabel = ExpressionEngine::Instance().getStringValue(TextIds::okButton);
    engine::Object* popup = PopupFactoryService::Instance().createAndAddPopup(name, parameters, reportScreen);
    auto* view = popup ? popup->Get<BaseMenuView>() : nullptr;
    if (view)
        view->AddCloseCallback(DuringThisRun(closed));
    else
        EventTimerService::RunOnce(DuringThisRun(closed), 0);
    return view;
}

// Counts from the current element, so a negative number looks back: at index 4, -1 gives element
// 3. Null comes back without an active goal or beyond either end. At index 0, -1 turns into a huge
// number through size_t, so the single comparison covers both ends.
std::shared_ptr<ScriptElementVO> ScriptActionBase::getNextElement(int skip) {
    const auto& goal = AdvModel::Instance().activeGoal();
    if (!goal) return nullptr;
    // One before the first is none either.
    const size_t place = size_t(goal->currentScriptElementIndex() + skip);
    return place < goal->scriptElements.size() ? goal->scriptElements[place] : nullptr;
}

// Instructions are spoken in the native language and other lines in the instructed one, each with
// its own prefix. Without a file the address is empty rather than a bare prefix, so callers can
// test for it.
std::string ScriptActionBase::GetAudioUrl(const ScriptContentVO& content, bool speakerMale, bool addresseeMale) {
    const Configs& configs = AdvModel::Instance().configValues;
    const std::string file = content.isInstructions ? content.audioURLNative(speakerMale, addresseeMale)
                                                    : content.audioURLInstructed(speakerMale, addresseeMale);
    if (file.empty()) return {};
    return (content.isInstructions ? configs.audio_url_prefix_native : configs.audio_url_prefix) + "/" + file;
}
std::string ScriptActionBase::GetFaceAnimUrl(const ScriptContentVO& content, bool speakerMale, bool addresseeMale) {
    const Configs& configs = AdvModel::Instance().configValues;
    const std::string file = content.isInstructions ? content.faceAnimURLNative(speakerMale, addresseeMale)
                                                    : content.faceAnimURLInstructed(speakerMale, addresseeMale);
    if (file.empty()) return {};
    // No slash is put in here, unlike in the audio address, so the prefix or the file name has to
    // bring it.
    return (content.isInstructions ? configs.face_anim_url_prefix_native : configs.face_anim_url_prefix) + file;
}

// The caller chooses the text that is shown, while recording, face animation and translation come
// from the line, for the same speaker and addressee.
SubtitleVO ScriptActionBase::Voiced(std::string text, const ScriptContentVO& line, bool speakerMale, bool addresseeMale,
                                    std::shared_ptr<ActorVO> speaker) {
    return {.text = std::move(text),
            .url = GetAudioUrl(line, speakerMale, addresseeMale),
            .faceAnimActor = std::move(speaker),
            .faceAnimURL = GetFaceAnimUrl(line, speakerMale, addresseeMale),
            .translation = line.textNative(speakerMale, addresseeMale)};
}

void ScriptActionBase::LogComplete(int64_t value, const std::string& questionId, const std::string& answerId) {
    const AdvModel& model = AdvModel::Instance();
    // Values other than 1 and 2 are not logged, nor is an aborted run. The goal is checked here
    // because its id is part of the label below.
    if ((value != 1 && value != 2) || aborted || !model.activeGoal()) return;
    IAdvAnalyticsService::Parameters parameters;
    if (!questionId.empty()) parameters[AdvAnalyticsConst::QUESTION_ID] = questionId;
    if (!answerId.empty()) parameters[AdvAnalyticsConst::ANSWER_ID] = answerId;
    // Goal and adventure share one label: goal "g7" in adventure "a3" is logged as "g7_a3".
    AdvAnalyticsService::Instance().LogEvent("GOAL_STEP", "PLAY_COMPLETE", model.activeGoal()->id() + "_" + model.id,
                                             value, parameters);
}

}  // namespace game
