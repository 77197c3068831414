#include "game/adventure/actions/script_action_prompt.h"

#include "engine/device/device.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/ui/popups/confirm_parameters.h"

namespace game {

ScriptActionPrompt::ScriptActionPrompt(const ScriptActionArguments& arguments)
    : targetActor(arguments.actor), content(arguments.params[0].ScriptContent()) {
    const auto forKeys = arguments.params[1].ScriptContent();
    if (forKeys && !engine::Device::Instance().IsHandheld()) content = forKeys;
}

bool ScriptActionPrompt::Execute() {
    if (targetActor) speakerMale = targetActor->isMale();
    if (content->targetActor) targetMale = content->targetActor->isMale();
    Show(content->textByKind(speakerMale, targetMale), content->textInstructed(speakerMale, targetMale));
    return true;
}

void ScriptActionPrompt::Show(const std::string& subtitle, const std::string& message) {
    const auto parameters = std::make_shared<ConfirmParameters>();
    parameters->message = message;
    thePopup = OpenPopup("SubtitlePromptPopup", parameters, false,
                         engine::Bind<&ScriptActionPrompt::PopupComplete>(Shared()));
    Globals::Instance().Set("runtime.adv.speaker", targetActor);
    AdvModel& model = AdvModel::Instance();
    SubtitleVO line = Voiced(subtitle, *content, speakerMale, targetMale, targetActor);
    // What to do is read in the player's language already.
    if (content->isInstructions) line.translation.clear();
    model.SetSubtitleVoice(line);
    model.SetFaceCamPosition(0, 0);
}

void ScriptActionPrompt::Clear() {
    Globals::Instance().Set("runtime.adv.speaker", std::make_shared<ActorVO>());
    AdvModel::Instance().ClearSubtitle();
    Dispatcher::Instance().Dispatch(AdvEvent::PROMPT_COMPLETE);
}

void ScriptActionPrompt::PopupComplete() {
    thePopup = nullptr;
    engine::Guarded(ClassName(), [&] { Clear(); });
    Finish();
}

void ScriptActionPrompt::Abort() {
    ScriptActionBase::Abort();
    if (const auto popup = std::exchange(thePopup, nullptr)) {
        engine::Guarded(ClassName(), [&] { Clear(); });
        popup->Close();
    }
}

}  // namespace game
