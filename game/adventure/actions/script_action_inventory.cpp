/*
 * Asks the player for one thing out of the bag and judges each pick until the right one comes.
 * Picks arrive through a global key: `onSelect` hears them and leaves the judging to a timer. A
 * wrong pick shows a hint, if there is a text for it, and then `Ask` repeats the request. `Finish`
 * and `Abort` both remove the listener, the subtitle and an open popup.
 */
#include "game/adventure/actions/script_action_inventory.h"

#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/learning/resources/resource_vo.h"
#include "game/menus/manager_model.h"
#include "game/ui/popups/confirm_parameters.h"

namespace game {

using engine::Bind;

namespace {

/// What the player took out of the bag. Whoever hears of it clears it.
constexpr std::string_view kPick = "runtime.inventory.added_item";

// Never gives null, so the rest can read texts and ids without a check; a missing line reads as an
// empty one.
std::shared_ptr<ScriptContentVO> LineOf(const ScriptActionParam& param) {
    const auto line = param.ScriptContent();
    return line ? line : std::make_shared<ScriptContentVO>();
}

}  // namespace

ScriptActionInventory::ScriptActionInventory(const ScriptActionArguments& arguments)
    : requestContent(LineOf(arguments.params[0])), notRightContent(LineOf(arguments.params[1])),
      targetItem(arguments.params[2].resource), targetActor(arguments.actor) {}

bool ScriptActionInventory::Execute() {
    speakerMale = targetActor->isMale();
    if (requestContent->targetActor) targetMale = requestContent->targetActor->isMale();
    const auto listener = Bind<&ScriptActionInventory::onSelect>(Shared());
    // A second listener from another run would have each pick judged twice.
    if (!Globals::Instance().HasListener(kPick, listener)) Globals::Instance().AddListener(kPick, listener, false);
    // The page may have stayed for the next question; what is asked for is read below the bag.
    Dispatcher::Instance().DispatchWhenFree(std::string(AdvEvent::HIDE_CONVERSATION_UI));
    Ask();
    // One that nobody has judged yet.
    onSelect(Globals::Instance().Get<std::string>(kPick));
    return true;
}

void ScriptActionInventory::Ask() {
    AdvModel::Instance().SetSubtitleVoice(Voiced(requestContent->textInstructed(speakerMale, targetMale),
                                                 *requestContent, speakerMale, targetMale, targetActor));
    ManagerModel::Instance().ToggleInventory(InventoryUIState::OPEN_LOCK);
}

void ScriptActionInventory::onSelect(const std::string& selectedID) {
    // Empty means that nothing was picked: at the start of a run, or when the key has just been
    // cleared.
    if (selectedID.empty()) return;
    // The key can't be changed while it is heard, and must be empty before anybody else asks for a thing.
    EventTimerService::RunOnce(
        engine::Callback<void()>::Of([] { Globals::Instance().Set(kPick, std::string()); }), 0);
    // Judging is tied to this run, but the clearing above isn't, since the key has to be emptied
    // even if the run ends first.
    EventTimerService::RunOnce(
        DuringThisRun(engine::Callback<void()>::Of([self = Shared(), selectedID] { self->Judge(selectedID); })), 0);
}

void ScriptActionInventory::Judge(const std::string& selectedID) {
    const bool isRight = selectedID == targetItem->id();
    LogComplete(isRight ? 1 : 2, requestContent->id(), "");
    // Each judged pick counts for the score, also one made while the popup is open. It comes
    // before `Finish`, while the element still runs.
    if (const auto element = scriptElement.lock()) element->DoAccuracyScore(isRight);
    if (isRight)
        Finish();
    else if (!thePopup.IsSet())
        ShowNotRight();
}

void ScriptActionInventory::ShowNotRight() {
    const std::string text = notRightContent->textInstructed(speakerMale, targetMale);
    // Without a hint there is no popup whose closing would ask again, so that happens here.
    if (text.empty()) return Ask();
    AdvModel& model = AdvModel::Instance();
    // Built from an empty line, so the subtitle has no recording; the hint's own recording is only
    // offered below.
    SubtitleVO silent = Voiced(text, ScriptContentVO(), speakerMale, targetMale, nullptr);
    silent.translation = notRightContent->textNative(speakerMale, targetMale);
    model.SetSubtitleVoice(silent);
    model.OfferVoice(Voiced(text, *notRightContent, speakerMale, targetMale, targetActor));
    const auto parameters = std::make_shared<ConfirmParameters>();
    parameters->message = text;
    parameters->alignLeft = true;
    thePopup = OpenPopup("SubtitlePromptPopup", parameters, false,
                         Bind<&ScriptActionInventory::IncorrectPopupComplete>(Shared()));
}

void ScriptActionInventory::IncorrectPopupComplete() {
    // Must be empty again, or the next wrong pick would show no hint.
    thePopup = nullptr;
    Ask();
}

void ScriptActionInventory::CleanUp() {
    Globals::Instance().RemoveListener(kPick, Bind<&ScriptActionInventory::onSelect>(Shared()));
    AdvModel::Instance().ClearSubtitle();
}

void ScriptActionInventory::Finish() {
    CleanUp();
    // If the next element asks for a thing too, the bag stays open and locked between the two.
    const auto next = getNextElement(1);
    if (!next || next->actionStr != ActionKey)
        ManagerModel::Instance().ToggleInventory(InventoryUIState::CLOSE_UNLOCK);
    // The popup is closed only after the run has ended, when its callback does nothing any more.
    // Closed earlier, it could call `IncorrectPopupComplete` and open the bag again.
    const auto popup = std::exchange(thePopup, nullptr);
    ScriptActionBase::Finish();
    if (popup) popup->Close();
}

void ScriptActionInventory::Abort() {
    // Ends the run before the popup closes, for the same reason as in `Finish`. The bag closes
    // whatever comes next, as the script doesn't go on from here.
    ScriptActionBase::Abort();
    CleanUp();
    ManagerModel::Instance().ToggleInventory(InventoryUIState::CLOSE_UNLOCK);
    if (const auto popup = std::exchange(thePopup, nullptr)) popup->Close();
}

}  // namespace game
