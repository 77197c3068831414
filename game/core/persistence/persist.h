#pragma once

#include "engine/core/fields.h"

namespace game {

/// Saved keys of the application itself.
struct Persist {
    /// The account's sign-in token. It is a credential: it is kept in the system's key ring and never in the save.
    static constexpr std::string_view ACCOUNT_TOKEN = "persist.account.token";
    static constexpr std::string_view ACCOUNT_USERNAME = "persist.account.username";
    static constexpr std::string_view MICROPHONE = "persist.settings.microphone";
    static constexpr std::string_view CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE =
        "persist.content.initial_download_complete";

    static constexpr auto Fields() {
        return ListFields(
            engine::Field("ACCOUNT_TOKEN", &ACCOUNT_TOKEN), engine::Field("ACCOUNT_USERNAME", &ACCOUNT_USERNAME),
            engine::Field("MICROPHONE", &MICROPHONE),
            engine::Field("CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE", &CONTENT_MANIFEST_INITIAL_DOWNLOAD_COMPLETE));
    }
};

}  // namespace game
