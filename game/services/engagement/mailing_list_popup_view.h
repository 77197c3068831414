#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"

namespace game {

/// Closes the popup that it belongs to once the player is on the mailing list, also when that was before.
class MailingListPopupView : public engine::Component {
public:
    /// Begins with the last address that was typed. Both may be missing.
    engine::Ref<engine::InputField> address;
    /// Off while there is no address.
    engine::Ref<engine::Button> sendButton;

    static constexpr auto Fields() {
        return ListFields(engine::Field("address", &MailingListPopupView::address),
                          engine::Field("sendButton", &MailingListPopupView::sendButton));
    }

protected:
    void Created() override;
    void Start() override;
    void Frame() override;

private:
    void OnStateChanged(const std::string& state);
    void OnAddressChanged();

    bool doneProcessing_ = false;
};

}  // namespace game
