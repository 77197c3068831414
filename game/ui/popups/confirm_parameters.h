#pragma once

#include <string>

#include "engine/core/value.h"

namespace game {

/// What a dialog with one answer shows and says. Put it into `createAndAddPopup` as a `shared_ptr`.
struct ConfirmParameters : engine::Polymorphic {
    /// Event names for the two answers, for who needs no others.
    static constexpr std::string_view OK = "OK";
    static constexpr std::string_view CANCEL = "CANCEL";

    std::string message;
    std::string buttonLabel;
    /// For the dialogs that have a second button.
    std::string buttonCancelLabel;
    /// The event that the answer raises, with its data; null for none.
    engine::Value confirmEventType;
    engine::Value confirmEventData;
    /// The message takes only the left half, beside a picture.
    bool alignLeft = false;
    /// A message without an answer: only others can close it.
    bool hideButton = false;
};

/// With a second answer, which says no.
struct ConfirmCancelParameters : ConfirmParameters {
    engine::Value exitEventType;
    engine::Value exitEventData;
};

}  // namespace game
