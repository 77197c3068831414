#pragma once

#include "game/ui/popups/confirm_view.h"

namespace game {

/// A choice between two buttons, with a third one in the corner that leaves it like the second. Both raise
/// `ConfirmView::PRESSED` and then the exit event by its name, without data, and close the dialog.
class ChoiceWindowView : public ConfirmView {
public:
    void init() override;
    void SetParams(const engine::Value& parameters) override;
    void OnExit();

    /// May be missing.
    engine::Ref<engine::Button> exitButton;
    engine::Ref<engine::Button> cancelButton;
    engine::Ref<engine::Label> cancelLabel;

    static constexpr auto Fields() {
        return CombinedFields(ConfirmView::Fields(),
                              ListFields(engine::Field("exitButton", &ChoiceWindowView::exitButton),
                                         engine::Field("cancelButton", &ChoiceWindowView::cancelButton),
                                         engine::Field("cancelLabel", &ChoiceWindowView::cancelLabel)));
    }

protected:
    engine::Button* BackButton() const override { return exitButton ? exitButton.Get() : cancelButton.Get(); }

private:
    engine::Value exitEventType;
    LabelText cancelText_;
};

}  // namespace game
