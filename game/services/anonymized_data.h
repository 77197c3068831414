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

    /// In the store: what the popup asks.
    static constexpr std::string_view QUESTION = "runtime.permissions.anonymized_data.question";

    static void RegisterCommands();
    /// A server that understands what players say gets their voices, whatever they answer: then the question tells so.
    static void ChooseQuestion();

    static void RequestPermissions(const List<std::string>& args);
    static void GrantPermissions();
    static void DeclinePermissions();
    /// The player is asked again at the next occasion.
    static void SkipPermissions() {}
};

}  // namespace game
