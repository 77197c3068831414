/*
 * Names keys of the global store, which EnvModel fills from the resource "env" by putting "env."
 * before the key of each line.
 */
#pragma once

#include <string_view>

namespace game {

/// Keys of environment settings.
struct Env {
    // EnvModel::Begin writes this key and the next two after reading the resource, so values given
    // there for them are replaced.
    static constexpr std::string_view UseCache = "env.UseCache";
    static constexpr std::string_view play_coming_soon = "env.play_coming_soon";
    static constexpr std::string_view platform = "env.platform";
    // The text after "env." must match the resource letter for letter, and the spelling varies:
    // "use_facebook" here, "assetHost" further down.
    static constexpr std::string_view UseFacebook = "env.use_facebook";
    static constexpr std::string_view testAccount = "env.test_account";
    // Begin copies this address, the privacy policy's and the mailing list's to "sheet.config."
    // keys, unless they are empty.
    static constexpr std::string_view termsOfServiceURL = "env.terms_of_service_url";
    static constexpr std::string_view privacyPolicyURL = "env.privacy_policy_url";
    static constexpr std::string_view manageAccountURL = "env.manage_account_url";
    static constexpr std::string_view createAccountURL = "env.create_account_url";
    static constexpr std::string_view forgotPasswordURL = "env.forgot_password_url";
    static constexpr std::string_view authenticateURL = "env.authenticate_url";
    static constexpr std::string_view logoutURL = "env.logout_url";
    static constexpr std::string_view partnerId = "env.partner_id";
    // The constant and its key differ in more than style, so look for uses by both.
    static constexpr std::string_view dsReportMessageURL = "env.direct_sales_report_url";
    static constexpr std::string_view fallbackAppID = "env.fallback_app_id";
    static constexpr std::string_view introVideoUrl = "env.intro_video_url";
    static constexpr std::string_view dashboardSendAdventureData = "env.dashboard_adventure_data_endpoint";
    static constexpr std::string_view dashboardSendPronunciationData = "env.dashboard_pronunciation_data_endpoint";
    static constexpr std::string_view registerURL = "env.register_url";
    static constexpr std::string_view recoveryURL = "env.recovery_url";
    static constexpr std::string_view mailingListURL = "env.mailing_list_url";
    // EnvModel also keeps this one as reviewDivertURL, read once in Begin; a later change of the
    // key doesn't reach that copy.
    static constexpr std::string_view feedbackURL = "env.feedback_url";
    static constexpr std::string_view connectionCheckURL = "env.connection_check_url";
    static constexpr std::string_view assetHost = "env.assetHost";
    static constexpr std::string_view bundleHost = "env.bundleHost";
    static constexpr std::string_view voiceServer = "env.voiceServer";
};

}  // namespace game
