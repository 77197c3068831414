#pragma once

#include "game/core/store/collections.h"

namespace game {

/// The player's answer to "Permissions_AnonymizedData", as commands.
class AnonymizedData {
public:
    /// What the consent popup and the console say.
    struct Commands {
        /// "true" behind it asks also who has answered.
        static constexpr std::string_view REQUESTED = "anonymized_data_permission_requested";
        static constexpr std::string_view GRANTED = "anonymized_data_permission_granted";
        static constexpr std::string_view DECLINED = "anonymized_data_permission_declined";
        static constexpr std::string_view SKIPPED = "anonymized_data_permission_skipped";
    };

    static void RegisterCommands();

    static void RequestPermissions(const List<std::string>& args);
    static void GrantPermissions();
    static void DeclinePermissions();
    /// The player is asked again at the next occasion.
    static void SkipPermissions() {}
};

}  // namespace game
