/*
 * Ties an input field to a global key and leads the focus on to the next field. Start connects the
 * field's change and submit, and the two events that empty it; Frame looks for the tab key.
 */
#include "game/ui/input/input_view.h"

#include "game/core/events/dispatcher.h"

namespace game {

void InputView::Start() {
    input_ = Get<engine::InputField>();
    // Nothing is connected without a field, so OnInputChange and OnSubmit can use input_
    // unchecked.
    if (!input_) return engine::Log::Error("{} has no input field", Name());
    input_->onChange.Add(engine::Bind<&InputView::OnInputChange>(this));
    input_->onSubmit.Add(engine::Bind<&InputView::OnSubmit>(this));
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("RESET_INPUT", engine::Bind<&InputView::OnReset>(this));
    dispatcher.AddListener(target, engine::Bind<&InputView::TargetReset>(this));
}

void InputView::Frame() {
    const bool isFocused = input_ && input_->IsFocused();
    // A field that got the focus by this very key would hand it on at once.
    const bool wasFocused = std::exchange(hadFocus_, isFocused);
    // The field must have had the focus in the last frame too, so one tab moves on by one field.
    if (isFocused && wasFocused && nextInput && engine::Input::Instance().WentDown(engine::Key::Tab))
        nextInput->SetFocused(true);
}

void InputView::OnInputChange() { Globals::Instance().Set(target, input_->Text()); }

void InputView::OnSubmit() {
    input_->SetFocused(false);
    if (SubmitButton)
        SubmitButton->Click();
    else if (nextInput)
        nextInput->SetFocused(true);
}

void InputView::TargetReset(bool reset) {
    if (reset && input_) input_->SetText("");
}

}  // namespace game
