#pragma once

#include "engine/widgets/label.h"
#include "game/core/store/collections.h"
#include "game/menus/settings/settings_toggle.h"
#include "game/menus/settings/social_menu_view.h"

namespace game {

/// The player's settings, the save, and testers' tools. Any of its buttons may be missing.
class BramUIAccountSettingsView : public SocialMenuView {
public:
    // Of these it raises OPEN, CLOSE, PRACTICE, SOCIAL, GAMEPLAY, FORCE_STAGING and TOGGLE_SOCIAL_LOGIN; the others are
    // for content.
    static constexpr std::string_view CLOSE = "BramUIAccountSettingsView.CLOSE";
    static constexpr std::string_view OPEN = "BramUIAccountSettingsView.OPEN";
    static constexpr std::string_view CREATE_ACCOUNT = "BramUIAccountSettingsView.CREATE_ACCOUNT";
    static constexpr std::string_view ACCOUNT_INFO = "BramUIAccountSettingsView.ACCOUNT_INFO";
    static constexpr std::string_view SIGN_OUT = "BramUIAccountSettingsView.SIGN_OUT";
    static constexpr std::string_view VOICE = "BramUIAccountSettingsView.VOICE";
    static constexpr std::string_view SFX = "BramUIAccountSettingsView.SFX";
    static constexpr std::string_view PRACTICE = "BramUIAccountSettingsView.PRACTICE";
    static constexpr std::string_view SOCIAL = "BramUIAccountSettingsView.SOCIAL";
    static constexpr std::string_view GAMEPLAY = "BramUIAccountSettingsView.GAMEPLAY";
    static constexpr std::string_view GENDER = "BramUIAccountSettingsView.GENDER";
    static constexpr std::string_view COURSE = "BramUIAccountSettingsView.COURSE";
    static constexpr std::string_view CONFIRM_SKILL = "BramUIAccountSettingsView.CONFIRM_SKILL";
    static constexpr std::string_view INCREASE_SKILL = "BramUIAccountSettingsView.INCREASE_SKILL";
    static constexpr std::string_view DECREASE_SKILL = "BramUIAccountSettingsView.DECREASE_SKILL";
    static constexpr std::string_view SKILL_DISABLED_CLICK = "BramUIAccountSettingsView.SKILL_DISABLED_CLICK";
    static constexpr std::string_view RESET_SAVE = "BramUIAccountSettingsView.RESET_SAVE";
    static constexpr std::string_view UNLOCK_ALL = "BramUIAccountSettingsView.UNLOCK_ALL";
    static constexpr std::string_view SEND_REMOTE_LOG = "BramUIAccountSettingsView.SEND_REMOTE_LOG";
    static constexpr std::string_view SHOW_QA_UI = "BramUIAccountSettingsView.SHOW_QA_UI";
    static constexpr std::string_view SHOW_CONSOLE = "BramUIAccountSettingsView.SHOW_CONSOLE";
    static constexpr std::string_view CHEAT = "BramUIAccountSettingsView.CHEAT";
    static constexpr std::string_view SHOW_QA_SECRET = "BramUIAccountSettingsView.SHOW_QA_SECRET";
    static constexpr std::string_view FORCE_STAGING = "BramUIAccountSettingsView.FORCE_STAGING";
    static constexpr std::string_view SYNC_AUTO = "BramUIAccountSettingsView.SYNC_AUTO";
    static constexpr std::string_view SYNC_NOW = "BramUIAccountSettingsView.SYNC_NOW";
    static constexpr std::string_view SHOW_SKILL_SELECT = "show_skill_select";
    static constexpr std::string_view TOGGLE_SOCIAL_LOGIN = "BramUIAccountSettingsView.TOGGLE_SOCIAL_LOGIN";

    engine::Ref<SettingsToggle> voice, sfx, practice, social, gameplay, gender, syncButton, unlockAllToggle,
        showQAUIToggle, stagingToggle;
    engine::Ref<engine::Button> syncNowButton, remoteLogButton, resetSaveButton, showConsoleButton, secretQAButton,
        cheatButton;
    engine::Ref<engine::Object> qaToolsParent;
    /// When the player is reminded to practise.
    engine::Ref<engine::Label> practiceTime;
    /// Seen only where there is a store that takes a copy of the save.
    List<engine::Ref<engine::Object>> copyRows;
    /// Seen only where players can sign in.
    engine::Ref<engine::Object> accountRow;
    /// Stands over both.
    engine::Ref<engine::Object> journalHeading;
    /// Seen only where somebody reads what players think.
    engine::Ref<engine::Object> feedbackRow;
    /// Seen only where there is a mailing list.
    engine::Ref<engine::Object> mailingListRow;
    /// Stands over both.
    engine::Ref<engine::Object> lettersHeading;

    void init() override;
    void SelfOpen();
    void SelfHide();

    void SetSoundSettings(bool sfxOn, bool voiceOn);
    void SetGender(bool isMale);
    void EnableGenderButton(bool enabled);
    void EnableQAUIButton(bool enabled);
    void SetShowQAUI(bool shown);
    void OnUsingStagingChanged(bool usingStaging);
    void SetUnlockAll(bool unlocked);
    void SetQAToolsVisible();
    void SetPracticeStatus(bool enabled);
    void SetSyncAuto();
    void SetSyncEnabled();

    /// Everything that the player has reached is gone, and the first questions come again.
    void ResetSave();

    static constexpr auto Fields() {
        using engine::Field;
        using V = BramUIAccountSettingsView;
        return CombinedFields(
            SocialMenuView::Fields(),
            ListFields(Field("voice", &V::voice), Field("sfx", &V::sfx), Field("practice", &V::practice),
                       Field("social", &V::social), Field("gameplay", &V::gameplay), Field("gender", &V::gender),
                       Field("syncButton", &V::syncButton), Field("unlockAllToggle", &V::unlockAllToggle),
                       Field("showQAUIToggle", &V::showQAUIToggle), Field("stagingToggle", &V::stagingToggle),
                       Field("syncNowButton", &V::syncNowButton), Field("remoteLogButton", &V::remoteLogButton),
                       Field("resetSaveButton", &V::resetSaveButton), Field("showConsoleButton", &V::showConsoleButton),
                       Field("secretQAButton", &V::secretQAButton), Field("cheatButton", &V::cheatButton),
                       Field("qaToolsParent", &V::qaToolsParent), Field("practiceTime", &V::practiceTime),
                       Field("copyRows", &V::copyRows), Field("accountRow", &V::accountRow),
                       Field("journalHeading", &V::journalHeading), Field("feedbackRow", &V::feedbackRow),
                       Field("mailingListRow", &V::mailingListRow), Field("lettersHeading", &V::lettersHeading)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::SETTINGS_MENU_VISIBLE; }
    std::string_view ToggleEvent() const override { return TOGGLE_SOCIAL_LOGIN; }
    void Start() override;
    void OnVisibilityChange(bool visible) override;

private:
    using Button = engine::Button;
    using Question = void (BramUIAccountSettingsView::*)();

    void SetupButtons();
    void SetupButton(Button* button, Callback operation);
    void SetupButton(Button* button, std::string_view eventName);
    void AddButton(Button& button);
    void OnButtonPressed();
    static void SetButton(SettingsToggle* toggle, bool value);
    /// Turns the look of a button round where no setting is behind it; the others follow theirs.
    void ToggleButton(const Button& button) const;
    /// Those that have something behind them.
    void ShowOnlineRows();

    void OnClose();
    void OnVoice();
    void OnSfx();
    void OnGender();
    void OnUnlockAll();
    void OnRemoteLog();
    void OnReset();
    void OnShowQAUI();
    void OnForceStaging();
    void OnShowConsole();
    void OnCheat();
    void OnSecretQA();
    void OnPractice();

    void OnSyncAuto();
    void OnSyncNow();
    void confirmAutoSync();
    void confirmSyncOnce();
    void syncLoadComplete();
    void syncSaveComplete();
    void showSyncFail();
    void showInfoMessage(const std::string& stringId);

    /// Shows a question, and runs the operation after a yes.
    void Ask(const std::string& stringId, Callback onYes);
    void getSyncConfirmPopUp(Callback onYes);
    void OnAnswerYes();
    void OnAnswered();

    void OnSoundChanged();
    void OnGenderChanged();
    void OnPracticeChanged();
    void OnStagingChanged();
    void OnGenderEnabled();
    void OnUnlockAllChanged();
    void OnQAUIChanged();
    void OnQAUIEnabled();
    /// As they are now, or not at all.
    void ShowQATools();

    Dictionary<engine::Ref<Button>, std::string> buttonEventMap;
    Dictionary<engine::Ref<Button>, Callback> buttonCallbackMap;
    Callback onYes_;
    /// In seconds since the start.
    double firstQAPress = 0;
    int qaPresses = 0;
};

}  // namespace game
