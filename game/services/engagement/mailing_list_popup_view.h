#pragma once

#include "engine/scene/component.h"

namespace game {

/// Closes the popup that it belongs to once the player is on the mailing list, also when that was before.
class MailingListPopupView : public engine::Component {
protected:
    void Created() override;
    void Frame() override;

private:
    void OnStateChanged(const std::string& state);

    bool doneProcessing_ = false;
};

}  // namespace game
