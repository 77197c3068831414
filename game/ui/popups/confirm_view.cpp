/*
 * Fills a dialog from its parameters and turns the press of its button into an event. SetParams
 * stores the event and writes the texts, init connects the button and shows the dialog, and
 * OnConfirm hands Answer the step that raises the event. Put, RaiseByName and RaisePressed are the
 * shared pieces that dialogs with more buttons build on.
 */
#include "game/ui/popups/confirm_view.h"

#include "engine/widgets/touch/key_focus.h"
#include "game/core/events/dispatcher.h"
#include "game/ui/texts/string_key.h"
#include "game/ui/texts/string_view.h"

namespace game {

// SetParams has to come first if hideButton is to count, as it is read here and not there.
void ConfirmView::init() {
    if (confirmButton) confirmButton->onClick.AddOnce(engine::Bind<&ConfirmView::OnConfirm>(this));
    // A button that already has a BackKey doesn't get a second one.
    if (engine::Button* back = takesBackKey ? BackButton() : nullptr; back && !back->Get<engine::BackKey>())
        back->object().Add<engine::BackKey>();
    BaseMenuView::init();
    Show();
    // The button's frame goes with it.
    if (confirmParameters && confirmParameters->hideButton && confirmButton)
        if (engine::Object* frame = confirmButton->object().Parent()) frame->SetActive(false);
}

void ConfirmView::SetParams(const engine::Value& parameters) {
    confirmParameters = parameters.Object<ConfirmParameters>();
    // Without parameters the texts and the event stay as they were.
    if (!confirmParameters) return;
    SetMessage(confirmParameters->message);
    SetButtonLabel(confirmParameters->buttonLabel);
    confirmEventType = confirmParameters->confirmEventType;
    confirmData = confirmParameters->confirmEventData;
    if (confirmParameters->alignLeft && alignment) {
        // The text's right edge moves to the middle of its anchor's target, with no offset.
        alignment->rightAnchor.relative = 0.5f;
        alignment->rightAnchor.absolute = 0;
    }
}

void ConfirmView::SetMessage(const std::string& text) {
    // Keeps the parameters in step with what is shown. They are the object that the caller passed
    // in, so a holder of it sees the new text too.
    if (confirmParameters) confirmParameters->message = text;
    Put(messageText_, message.Get(), text, messageCharacters);
}
void ConfirmView::SetButtonLabel(const std::string& text) { Put(buttonText_, buttonLabel.Get(), text); }

void ConfirmView::Put(LabelText& text, engine::Label* label, const std::string& words, int maxCharactersInLine) {
    if (!label) return;
    // A view that says the same stays, and follows its key into another language. Another one has to go: one that is
    // only switched off would follow its key too.
    auto* own = label->Get<StringView>();
    if (own && Globals::Instance().Get<std::string>(StringKey(own->variable)) != words) engine::Destroy(own);
    text.Show(label, words, maxCharactersInLine);
}

// Only the message is updated each frame; the button texts are just set by Put.
void ConfirmView::LateFrame() { messageText_.Update(); }

void ConfirmView::OnConfirm() {
    Answer([this] { RaiseByName(confirmEventType, confirmData); });
}

void ConfirmView::RaiseByName(const engine::Value& eventType, const engine::Value& data) {
    // A null event type means that this answer raises nothing by name.
    if (!eventType.IsNull()) Dispatcher::Instance().Dispatch(Convert<std::string>(eventType), data);
}

// Unlike RaiseByName this dispatches even with a null event type; listeners of PRESSED find the
// type and its data in the EventInfo.
void ConfirmView::RaisePressed(const engine::Value& eventType, const engine::Value& data) {
    Dispatcher::Instance().Dispatch(PRESSED, std::make_shared<EventInfo>(eventType, data));
}

}  // namespace game
