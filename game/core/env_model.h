#pragma once

#include "game/core/store/collections.h"

namespace game {

enum class FrameRateLimiter { NONE, SET_MAX, ALWAYS_VSYNC, NEVER_VSYNC, ADAPTIVE_VSYNC };

/// The configuration of this build, device and launch. Its first use reads the resource "env", lines of a key and a
/// value, into the store's keys "env." + key, where other parts read them too: `Env` names some. A line without a value
/// ends the reading, which is logged.
class EnvModel {
public:
    static EnvModel& Instance();
    void Begin();

    // Of the store, read at each call.
    std::string host() const;
    std::string name() const;
    /// "android", "ios", "win32" or "osx". Every other platform is "android" too: downloads are found by this name.
    std::string platform() const;
    void SetPlatform(const std::string& platform);
    bool useAnalytics() const;
    std::string GATrackingID() const;
    bool showVersion() const;
    bool showStats() const;
    bool useStaging() const;
    bool defaultQAToolsEnabled() const;
    bool checkLatestVersion() const;
    std::string crashReportingProjectId() const;
    std::string label() const;
    bool usePrecachedManifest() const;
    /// The device's identifier until another one is set; saved.
    std::string user_id();
    void SetUserId(const std::string& id);
    /// Empty when there is none.
    std::string PushNotificationDeviceToken() const;

    // Of the device.
    std::string deviceID() const;
    int screenRefreshRate() const;

    std::string audioFileExtension = ".mp3";
    std::string faceAnimFileExtension = ".xml";
    /// The application starts with a single adventure.
    bool isAdventureTest = false;
    /// Whether messages of a level go to the engine's log, or else to the standard output.
    bool useEngineDebugLog = false;
    bool useEngineDebugWarn = false;
    bool useGPGS = true;
    FrameRateLimiter frameRateLimiter = FrameRateLimiter::NONE;
    bool showLoadingItems = false;
    bool androidMarketItems = true;
    bool useEngineCaching = false;
    bool cacheEnabled = true;
    std::string cachePath;
    bool precacheAudio = true;
    bool precacheFaceAnimations = true;
    bool precacheLevelArt = true;
    /// In characters, of what the log windows show.
    int maxLogSize = 5000;
    bool remoteLogging = false;
    double remoteLoggingInterval = 30;
    std::string remoteLoggingURL;
    std::string sessionID;
    /// Where the preferences count the launches.
    std::string PLAYTHROUGH_ID = "numPlaythrough";
    int numTimesPlayed = 0;
    /// Below 0 it never sleeps.
    int screenTimeOutSeconds = -1;
    bool replaceLeavesShader = false;
    std::string updateURL;
    /// Content patches beside those of the variations.
    List<std::string> mainPatches;
    bool RunAutoBot = false;
    std::string reviewURL;
    std::string reviewDivertURL;
    /// This is one of the QA's devices.
    bool WhiteListed = false;

private:
    static void LoadEnvFile();
};

}  // namespace game
