#pragma once

#include <string_view>

namespace game {

struct PopupEvents {
    /// The player answered a retry popup; with a `RetryPopupResponse`.
    static constexpr std::string_view ERROR_RETRY_POPUP_RESPONDED = "Popups.ERROR_RETRY_POPUP_RESPONDED";
};

}  // namespace game
