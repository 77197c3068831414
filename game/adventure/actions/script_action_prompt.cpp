/*
 * Shows a spoken line in a popup and keeps the script waiting until that popup is closed. Execute
 * settles the forms of address, and Show opens the popup and sets speaker, subtitle and voice.
 * OnTranslated renews the texts while it is open. PopupComplete and Abort both stop listening and
 * take the line away through Clear, which subclasses may replace.
 */
#include "game/adventure/actions/script_action_prompt.h"

#include "engine/device/device.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/store/vars.h"
#include "game/ui/popups/confirm_view.h"

namespace game {

ScriptActionPrompt::ScriptActionPrompt(const ScriptActionArguments& arguments)
    : targetActor(arguments.actor), content(arguments.params[0].ScriptContent()) {
    // ScriptContent gives none unless the cell holds exactly one line, so with two lines here the
    // first parameter's line stays.
    const auto forKeys = arguments.params[1].ScriptContent();
    if (forKeys && !engine::Device::Instance().IsHandheld()) content = forKeys;
}

// Whoever is missing keeps the male default, which picks the form of the text.
bool ScriptActionPrompt::Execute() {
    if (targetActor) speakerMale = targetActor->isMale();
    if (content->targetActor) targetMale = content->targetActor->isMale();
    Show();
    return true;
}

ScriptActionPrompt::Texts ScriptActionPrompt::TextsOfLine() const {
    return {content->textByKind(speakerMale, targetMale), content->textInstructed(speakerMale, targetMale)};
}

SubtitleVO ScriptActionPrompt::Line(std::string subtitle) const {
    SubtitleVO line = Voiced(std::move(subtitle), *content, speakerMale, targetMale, targetActor);
    // What to do is read in the player's language already.
    if (content->isInstructions) line.translation.clear();
    return line;
}

void ScriptActionPrompt::Show() {
    const auto [subtitle, message] = TextsOfLine();
    const auto parameters = std::make_shared<ConfirmParameters>();
    parameters->message = message;
    thePopup = OpenPopup("SubtitlePromptPopup", parameters, false,
                         engine::Bind<&ScriptActionPrompt::PopupComplete>(Shared()));
    Globals::Instance().Set("runtime.adv.speaker", targetActor);
    AdvModel& model = AdvModel::Instance();
    model.SetSubtitleVoice(Line(subtitle));
    model.SetFaceCamPosition(0, 0);
    Listen(AdvEvent::TRANSLATED, engine::Bind<&ScriptActionPrompt::OnTranslated>(Shared()));
}

// Changes the texts in place, so the popup stays open. Only instructions have their voice offered
// again.
void ScriptActionPrompt::OnTranslated() {
    const auto [subtitle, message] = TextsOfLine();
    if (auto* popup = thePopup ? thePopup->Get<ConfirmView>() : nullptr) popup->SetMessage(message);
    const SubtitleVO line = Line(subtitle);
    Globals::Instance().Set(Vars::Adventure::Current::TRANSLATION, line.translation);
    AdvModel::Instance().SetSubtitleText(subtitle);
    if (content->isInstructions) AdvModel::Instance().OfferVoice(line);
}

void ScriptActionPrompt::Clear() {
    Globals::Instance().Set("runtime.adv.speaker", std::make_shared<ActorVO>());
    AdvModel::Instance().ClearSubtitle();
    Dispatcher::Instance().Dispatch(AdvEvent::PROMPT_COMPLETE);
}

// Clear comes before Finish, so the subtitle and speaker are reset before the step ends.
void ScriptActionPrompt::PopupComplete() {
    thePopup = nullptr;
    StopListening(AdvEvent::TRANSLATED, engine::Bind<&ScriptActionPrompt::OnTranslated>(Shared()));
    engine::Guarded(ClassName(), [&] { Clear(); });
    Finish();
}

void ScriptActionPrompt::Abort() {
    ScriptActionBase::Abort();
    StopListening(AdvEvent::TRANSLATED, engine::Bind<&ScriptActionPrompt::OnTranslated>(Shared()));
    // The member is emptied before Close, so code that runs during the closing finds no popup. If
    // none is open, there is nothing to clear.
    if (const auto popup = std::exchange(thePopup, nullptr)) {
        engine::Guarded(ClassName(), [&] { Clear(); });
        popup->Close();
    }
}

}  // namespace game
