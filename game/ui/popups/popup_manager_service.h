#pragma once

#include <deque>

#include "game/ui/menus/base_menu_view.h"

namespace game {

/// What came of a retry popup.
struct RetryPopupResponse {
    /// Of the operation that had failed.
    std::string OperationKey;
    bool IsRetry = false;
};

/// The queue of popups: one is shown at a time, in the order in which they came. The others wait inactive. Only what
/// lies below the menus, such as a spoken line, holds up nothing above them: it stays, and is the one again afterwards.
class PopupManagerService {
public:
    static PopupManagerService& Instance();

    void addPopup(BaseMenuView& popup);
    void Present();
    /// Behind the one that is shown.
    bool IsAnotherWaiting() const;
    /// Takes the shown popup away at once and shows the next one; then its close callbacks run. Throws
    /// `std::logic_error` when there is none.
    void closePopup();
    /// Says that something couldn't be loaded. The answer comes as `PopupEvents::ERROR_RETRY_POPUP_RESPONDED`, and a
    /// cancel as `ConfirmView::PRESSED` with that event in it.
    void ShowRetryPopup(const std::string& operationKey, bool cancelable);

private:
    using Popup = engine::Ref<engine::Object>;

    void OnClosed(const Popup& popup);
    /// Those in front that went with their scene.
    void ForgetDestroyed();

    std::deque<Popup> popups_;
};

}  // namespace game
