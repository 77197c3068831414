#pragma once

#include "game/ui/popups/confirm_view.h"

namespace game {

/// A dialog with a second button. That one raises `ConfirmView::PRESSED` with the exit event and its data, not the
/// event itself, and closes the dialog.
class ConfirmCancelView : public ConfirmView {
public:
    void init() override;
    /// An empty cancel text leaves the template's.
    void SetParams(const engine::Value& parameters) override;
    void OnExit();

    // Both may be missing.
    engine::Ref<engine::Button> exitButton;
    engine::Ref<engine::Label> cancelLabel;

    static constexpr auto Fields() {
        return CombinedFields(ConfirmView::Fields(),
                              ListFields(engine::Field("exitButton", &ConfirmCancelView::exitButton),
                                         engine::Field("cancelLabel", &ConfirmCancelView::cancelLabel)));
    }

protected:
    engine::Button* BackButton() const override { return exitButton ? exitButton.Get() : ConfirmView::BackButton(); }

private:
    engine::Value exitEventType;
    engine::Value exitEventData;
    LabelText cancelText_;
};

}  // namespace game
