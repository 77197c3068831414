#pragma once

#include <string>

#include "engine/core/callback.h"
#include "engine/scene/object.h"
#include "game/learning/neighbours/i_loader_model.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct LoaderModelEvents {
    static constexpr std::string_view MODEL_LOG_WINDOW_VISIBILITY_CHANGE =
        "LoaderModel.MODEL_LOG_WINDOW_VISIBILITY_CHANGE";
    static constexpr std::string_view MODEL_SUGGEST_UPDATE_CONFIRM_CHANGE =
        "LoaderModel.MODEL_SUGGEST_UPDATE_CONFIRM_CHANGE";
};

/// The start of the application, in `Start`: services, save and texts come up in one go. Then the player is asked for a
/// native language and for consent, as far as they haven't answered yet, and at last the first modules load behind the
/// loading screen. Also the developer's switches.
class LoaderModel : public ILoaderModel {
public:
    static LoaderModel& Instance();

    /// Once, while the scene "Loader" is created. A step that fails ends it, and is logged.
    void Start();
    /// The services are up and the texts loaded.
    engine::CallbackList<void()> OnManifestLoaded;

    /// Asks what is open, one question at a time, and then starts the first modules.
    void InitializeSettingsAndContent();
    /// These two say whether they have asked.
    bool GetLanguage();
    bool GetAnalyticsPermissions();
    void StartFirstModule();
    void OnLanguageSelected();
    void OnAnalyticsPermissionGranted();
    /// From the question about data back to that for the language.
    void OnBackToLanguage();

    /// The scene object "_Loader_Root".
    engine::Object* context();
    void SetContext(engine::Object* context) { context_ = context; }

    bool showConsole() const;
    void SetShowConsole(bool show);
    /// Only where the developer's tools are allowed; else it is switched off.
    void ToggleConsole();
    void CloseConsole() { SetShowConsole(false); }
    /// The frame rate and other figures.
    bool showStats() const;
    void SetShowStats(bool show);
    void ToggleStats() { SetShowStats(!showStats()); }
    void ShowStats() { SetShowStats(true); }
    bool showLogWindow() const { return showLogWindow_; }
    void SetShowLogWindow(bool show);
    bool suggestUpdateConfirmed() const { return suggestUpdateConfirmed_; }
    void SetSuggestUpdateConfirmed(bool confirmed);

    /// For the view that hears pauses; there is nothing to do.
    void PauseApp() {}
    void ResumeApp() {}
    void OnSuspend();
    void OnResume();
    void OnQuit();
    void CloseApp();
    /// What the player reads is as before the first question.
    static void ForgetLanguage();

    void OnDynamicLink(const std::string& link);
    /// Hands the stored campaign to the analytics.
    void HandleFacebookDeepLink() override;
    /// Keeps a campaign's "utm…" parameters and the sponsor, "aff_id", of a link, who is told about the installation.
    void ParseInviteLink(const std::string& link);

private:
    static void TellOfFullDisk();
    static void TellOfUnsavedProgress();
    void StartServices();
    void StartSave();
    void LogFacts();
    void LoadTexts();

    engine::Ref<engine::Object> context_;
    bool showLogWindow_ = false;
    bool suggestUpdateConfirmed_ = false;
    bool isAskingForConsent_ = false;
    bool isBackToLanguage_ = false;
};

}  // namespace game
