/*
 * Loads the resource "env" into the global store, then adds what depends on the device, the build
 * and the number of launches. Begin does this in a fixed order, because later steps read or
 * replace keys set by earlier ones. Most getters look in the store at each call and so follow
 * later changes, while fields such as reviewURL and sessionID keep what Begin found.
 */
#include "game/core/env_model.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/text/text.h"
#include "game/core/build_settings.h"
#include "game/core/env.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"

namespace game {

using engine::Device;
using engine::Platform;

namespace {

constexpr std::string_view kUserId = "env.user_id";
// Begin adds the platform to the value under this key, and label() returns the extended text.
constexpr std::string_view kVariationLabels = "env.variationLabels";

std::string Text(std::string_view key) { return Globals::Instance().Get<std::string>(key); }
bool Flag(std::string_view key) { return Globals::Instance().Get<bool>(key); }

std::string PlatformName(Platform platform) {
    switch (platform) {
        case Platform::Ios:
            return "ios";
        case Platform::Windows:
            return "win32";
        case Platform::MacOs:
            return "osx";
        default:
            return "android";
    }
}

}  // namespace

EnvModel& EnvModel::Instance() { return engine::Single<EnvModel>(); }

void EnvModel::Begin() {
    // Has to come first: the steps below read these settings, and some replace them.
    LoadEnvFile();
    Globals& globals = Globals::Instance();
    globals.Set(Env::play_coming_soon, false);

    Device& device = Device::Instance();
    // Replaces a platform named in the resource. The variation labels below are built from it.
    SetPlatform(PlatformName(device.platform));
    remoteLoggingURL = Text("env.log_url");
    reviewDivertURL = Text(Env::feedbackURL);
    reviewURL = Text("env.product_page");
    if (device.platform == Platform::Android) {
        reviewURL = Text("env.android_store_page");
        // The id is appended as it is, so the setting must end right where the id belongs. An
        // empty setting stays empty instead of becoming a bare id.
        if (!reviewURL.empty()) reviewURL += device.applicationId;
    }
    if (device.platform == Platform::Ios) reviewURL = Text("env.ios_review_page");
    // Content may name others.
    for (const auto& [setting, key] : {std::pair{Env::mailingListURL, "mailing_list_url"},
                                       {Env::termsOfServiceURL, "terms_of_use_link"},
                                       {Env::privacyPolicyURL, "privacy_policy_link"}})
        if (const std::string address = Text(setting); !address.empty())
            globals.Set(engine::Format("sheet.config.{}.value", key), address);
    // Other platforms keep the default, ".mp3".
    if (device.platform == Platform::Windows || device.platform == Platform::MacOs) audioFileExtension = ".ogg";
    replaceLeavesShader = device.platform == Platform::Android;
    cachePath = engine::Files::Instance().Persistent() + "/cache";

    engine::Preferences& preferences = engine::Preferences::Instance();
    // A saved count of 4 makes this launch 5. It is written back at once, and with the user id
    // "abc" the session becomes "abc-5".
    numTimesPlayed = preferences.GetInt(PLAYTHROUGH_ID) + 1;
    preferences.SetInt(PLAYTHROUGH_ID, numTimesPlayed);
    // When no user id is stored yet, this call also sets it to the device's identifier.
    sessionID = user_id() + "-" + std::to_string(numTimesPlayed);
    engine::Screen::Instance().sleepTimeout = screenTimeOutSeconds;

    // The label "beta" becomes "beta android" on Android.
    globals.Set(kVariationLabels, label() + " " + platform());
    const BuildSettings build = BuildSettings::Load();
    WhiteListed = std::ranges::find(build.qaDevices, device.Identifier()) != build.qaDevices.end();
    // Takes the place of the resource's value, so GATrackingID() returns this one on a QA device.
    if (WhiteListed) globals.Set("env.GATrackingID", Text("env.whitelistedAnalytics"));
    // A copy: changing cacheEnabled later leaves the key as it is.
    globals.Set(Env::UseCache, cacheEnabled);
}

void EnvModel::LoadEnvFile() {
    const bool isWhole = engine::Guarded("reading the environment", [] {
        constexpr char kBlanks[] = " \t";
        const auto text = engine::Resources::Instance().LoadText("env");
        if (!text) throw std::runtime_error("there is no resource \"env\"");
        for (const std::string& line : engine::text::SplitAtAny(*text, "\r\n", engine::text::Empty::Drop)) {
            // For "  host   a b" the key starts at 2 and ends before 6, and the value starts at 9:
            // "env.host" becomes "a b". Blanks inside or behind the value stay part of it.
            const size_t key = line.find_first_not_of(kBlanks);
            const size_t keyEnd = line.find_first_of(kBlanks, key);
            const size_t value = line.find_first_not_of(kBlanks, keyEnd);
            // A line of blanks alone ends up here too, since all three searches find nothing.
            // Settings from the lines before stay in the store, and those behind are not read.
            if (value == line.npos) throw std::runtime_error("a line has no value: " + line);
            Globals::Instance().Set("env." + line.substr(key, keyEnd - key), line.substr(value));
        }
    });
    if (!isWhole) engine::Log::Error("ENV error loading env file.");
}

std::string EnvModel::host() const { return Text("env.host"); }
std::string EnvModel::name() const { return Text("env.name"); }
std::string EnvModel::platform() const { return Text(Env::platform); }
void EnvModel::SetPlatform(const std::string& platform) { Globals::Instance().Set(Env::platform, platform); }
bool EnvModel::useAnalytics() const { return Flag("env.useAnalytics"); }
std::string EnvModel::GATrackingID() const { return Text("env.GATrackingID"); }
bool EnvModel::showVersion() const { return Flag("env.showVersion"); }
bool EnvModel::showStats() const { return Flag("env.showFPS"); }
bool EnvModel::useStaging() const { return Flag("env.useStaging"); }
// WhiteListed is set near the end of Begin; until then the setting alone decides.
bool EnvModel::defaultQAToolsEnabled() const { return Flag("env.defaultQAToolsEnabled") || WhiteListed; }
bool EnvModel::checkLatestVersion() const { return Flag("env.checkLatestVersion"); }
std::string EnvModel::crashReportingProjectId() const { return Text("env.crashReportingProjectId"); }
std::string EnvModel::label() const { return Text(kVariationLabels); }
bool EnvModel::usePrecachedManifest() const { return Flag("env.usePrecachedManifest"); }

std::string EnvModel::user_id() {
    // An empty text counts as no id, so storing one brings the device's identifier back at the
    // next call.
    if (std::string id = Text(kUserId); !id.empty()) return id;
    SetUserId(deviceID());
    return deviceID();
}

void EnvModel::SetUserId(const std::string& id) {
    PersistenceShim::Instance().Persist(std::string(kUserId), deviceID(), false);
    Globals::Instance().Set(kUserId, id);
}

std::string EnvModel::PushNotificationDeviceToken() const { return Text("env.messaging.token"); }
std::string EnvModel::deviceID() const { return Device::Instance().Identifier(); }
int EnvModel::screenRefreshRate() const { return engine::Screen::Instance().refreshRate; }

}  // namespace game
