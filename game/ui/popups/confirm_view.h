#pragma once

#include "engine/widgets/button.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/popups/confirm_parameters.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// A dialog with a message and one button, which raises the parameters' event and closes it. Only the first answer to a
/// dialog counts.
class ConfirmView : public BaseMenuView {
public:
    /// Raised by the second button of the dialogs that have one, with an `EventInfo`.
    static constexpr std::string_view PRESSED = "ConfirmView.PRESSED";
    struct EventInfo {
        engine::Value eventType;
        engine::Value eventData;
    };

    void init() override;
    /// Takes `ConfirmParameters`. With anything else the template's own texts stay.
    void SetParams(const engine::Value& parameters) override;
    void SetMessage(const std::string& text);
    /// As it was given: the label has right-to-left text in display order.
    std::string GivenMessage() const { return confirmParameters ? confirmParameters->message : std::string(); }
    void SetButtonLabel(const std::string& text);
    void OnConfirm();

    // Any of them may be missing.
    engine::Ref<engine::Button> confirmButton;
    engine::Ref<engine::Label> message;
    engine::Ref<engine::Label> buttonLabel;
    /// The room of the message.
    engine::Ref<engine::Widget> alignment;
    /// Off where Escape would agree to what nobody has read: then it goes to what lies below.
    bool takesBackKey = true;
    /// The most in a line of a right-to-left message; with 0 the label's width decides.
    int messageCharacters = 30;

    static constexpr auto Fields() {
        return CombinedFields(BaseMenuView::Fields(),
                              ListFields(engine::Field("confirmButton", &ConfirmView::confirmButton),
                                         engine::Field("message", &ConfirmView::message),
                                         engine::Field("buttonLabel", &ConfirmView::buttonLabel),
                                         engine::Field("alignment", &ConfirmView::alignment),
                                         engine::Field("takesBackKey", &ConfirmView::takesBackKey),
                                         engine::Field("messageCharacters", &ConfirmView::messageCharacters)));
    }

protected:
    void Start() override { init(); }
    void LateFrame() override;

    /// Escape presses it, unless the dialog leaves that key alone.
    virtual engine::Button* BackButton() const { return confirmButton.Get(); }

    /// Raises the answer's events and closes the dialog, unless it was answered before.
    template <class Raise>
    void Answer(Raise raise) {
        if (std::exchange(isAnswered_, true)) return;
        // A listener that fails doesn't keep the dialog open.
        engine::Guarded("a dialog's answer", raise);
        Close();
    }
    /// Puts a text of the parameters in the place of the template's own.
    static void Put(LabelText& text, engine::Label* label, const std::string& words, int maxCharactersInLine = -1);
    /// None for no event.
    static void RaiseByName(const engine::Value& eventType, const engine::Value& data = engine::Value::Plain());
    static void RaisePressed(const engine::Value& eventType, const engine::Value& data);

    engine::Value confirmEventType;
    engine::Value confirmData;
    std::shared_ptr<ConfirmParameters> confirmParameters;

private:
    bool isAnswered_ = false;
    LabelText messageText_, buttonText_;
};

}  // namespace game
