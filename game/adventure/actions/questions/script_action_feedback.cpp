/*
 * Asks for a rating and goes on after a pause, whatever the rating was. `Execute` shows the page,
 * and the base class's listener reaches `onAnswered` here, which replaces the base's way of
 * scoring and completing. The stored answer index is left alone; `timerStarted` alone marks that a
 * rating came in.
 */
#include "game/adventure/actions/questions/script_action_feedback.h"

#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/event_timer_service.h"
#include "game/learning/config_data_service.h"

namespace game {

bool ScriptActionFeedback::Execute() {
    ScriptActionInputBase::Execute();
    // Cleared on each run, or a second run would ignore its rating.
    timerStarted = false;
    // The page sends one rating until this is cleared.
    Globals::Instance().Set("runtime.rating.sent", false);
    ConversationUIParams params = NewParams(ConversationUIMode::FEEDBACK);
    params.correctAnswers = {question ? question : std::make_shared<ScriptContentVO>()};
    const std::string text = Question().textInstructed(ActorIsMale(), params.playerIsMale);
    Show(std::move(params), text);
    AdvModel::Instance().OfferVoice(Voiced(text, Question(), ActorIsMale(), PlayerIsMale(), theActor));
    return true;
}

void ScriptActionFeedback::onAnswered(int rating) {
    AdvModel& model = AdvModel::Instance();
    // What wasn't heard is no rating.
    if (timerStarted || model.freezeQuestions || !IsRunning() || IsUnheard(rating)) return;
    // Set before anything is sent, so a second rating is turned away.
    timerStarted = true;
    engine::Guarded(ClassName(), [&] {
        if (const std::string said = Question().textByKind(PlayerIsMale(), ActorIsMale()); !said.empty())
            model.AddToHistory("You", said);
        Dispatcher::Instance().Dispatch(AdvEvent::ANSWER_RECORDED, true);
        if (!model.activeGoal()) return MissGoal();
        IAdvAnalyticsService::Parameters parameters;
        if (question) parameters[AdvAnalyticsConst::QUESTION_ID] = question->id();
        AdvAnalyticsService::Instance().LogEvent("FEEDBACK", "PLAY", "", rating, parameters);
    });
    // Stands outside the guarded part: a failed report, or a missing goal, doesn't keep the script
    // from going on.
    EventTimerService::RunOnce(DuringThisRun(engine::Bind<&ScriptActionFeedback::onTimerComplete>(Shared())),
                               ConfigDataService::Instance().GetFloat("rating_pause"));
}

}  // namespace game
