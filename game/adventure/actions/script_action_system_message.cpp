/*
 * Opens a window with a message and finishes when its callback comes, or at once if the message is
 * meant for the first time only and was seen.
 */
#include "game/adventure/actions/script_action_system_message.h"

#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/ui/popups/confirm_parameters.h"

namespace game {

// An active mod counts as seen even without a goal. Otherwise a missing goal, step or progress
// counts as not seen.
bool ScriptActionSystemMessage::WasSeen() {
    const AdvModel& model = AdvModel::Instance();
    if (model.activityState && model.activityState->IsModActive()) return true;
    if (!model.activeGoal()) return false;
    const auto step = QuestModel::Instance().getActiveQuestStep(model.activeGoal()->id());
    return step && step->progress && IsFinished(step->progress->state());
}

// The plain string serves only without a content line. A missing speaker or listener counts as
// male.
std::string ScriptActionSystemMessage::Text() const {
    if (!contentSC) return content;
    const bool speakerMale = !targetActor || targetActor->isMale();
    const bool targetMale = !contentSC->targetActor || contentSC->targetActor->isMale();
    return contentSC->textByKind(speakerMale, targetMale);
}

bool ScriptActionSystemMessage::Execute() {
    if (showOnlyFirstTime && WasSeen()) {
        Finish();
        return true;
    }
    const auto parameters = std::make_shared<ConfirmCancelParameters>();
    parameters->message = Text();
    thePopup = OpenPopup("SystemMessageWindow", parameters, true,
                         engine::Bind<&ScriptActionBase::Finish>(shared_from_this()));
    return true;
}

void ScriptActionSystemMessage::Abort() {
    ScriptActionBase::Abort();
    // Emptied before Close, so the popup is closed from here once at most.
    if (const auto popup = std::exchange(thePopup, nullptr)) popup->Close();
}

}  // namespace game
