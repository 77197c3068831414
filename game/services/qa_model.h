#pragma once

#include <string>
#include <string_view>

namespace game {

/// Events of the shared dispatcher. The first one has the new value, the others have no payload.
struct QAModelEvents {
    static constexpr std::string_view ALLOW_QA_TOOLS_CHANGED = "QAMODEL.ALLOW_QA_TOOLS_CHANGED";
    static constexpr std::string_view QA_UI_VISIBLE_CHANGED = "QAMODEL.QA_UI_VISIBLE_CHANGED";
    static constexpr std::string_view FORCE_STAGING_CHANGED = "QAMODEL.FORCE_STAGING_CHANGED";
};

/// What testers may do on this device.
class QAModel {
public:
    /// Of the preferences.
    static constexpr std::string_view FORCE_STAGING_KEY = "FORCE_STAGING_MANIFEST";

    static QAModel& Instance();
    void Begin();

    /// Each set raises its event.
    class AllowSwitch {
    public:
        operator bool() const { return on_; }
        AllowSwitch& operator=(bool on);

    private:
        friend class QAModel;
        bool on_ = false;
    };
    /// The developer's tools may be used; at first as the environment says.
    AllowSwitch allowQATools;
    /// Allows the tools for the rest of the run when it is one of the passwords "env.qaPassword" and
    /// "env.qaInternalPassword"; the second one also marks the device's reports as the maker's own. An empty setting is
    /// no password.
    void UnlockQA(const std::string& password);

    /// What the adventure tells testers about itself lies over the game.
    bool qaUIVisible() const { return qaUIVisible_; }
    void SetQaUIVisible(bool visible);

    /// The staging manifest is wanted. At first what was kept; setting it keeps nothing.
    bool ForceStagingManifest = false;
    /// Keeps the choice for the next start, and leaves `ForceStagingManifest` as it is.
    void SetStagingManifest(int forceStaging);

    void ToggleUnlockAllLevelsAndGoals();

private:
    bool qaUIVisible_ = false;
};

}  // namespace game
