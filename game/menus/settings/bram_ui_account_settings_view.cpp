/*
 * Runs the settings page: it turns button presses into changes of settings, save and testers'
 * tools, and shows the values that result. A press goes through OnButtonPressed, which raises an
 * event or runs an operation; most operations change a model or the store, and the listeners added
 * in Start then bring the toggles up to date. Resetting and synchronising can first go through
 * Ask, which holds one open question at a time in onYes_. A synchronisation is a chain of events,
 * load, push and finish, whose listeners are added and removed step by step.
 */
#include "game/menus/settings/bram_ui_account_settings_view.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/layout/layout.h"
#include "game/content/language_service.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_analytics_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persist.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/provided.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_account.h"
#include "game/learning/neighbours/i_notification_service.h"
#include "game/learning/prefs.h"
#include "game/loader/loader_model.h"
#include "game/menus/manager_config_model.h"
#include "game/menus/manager_model.h"
#include "game/services/customer_engagement.h"
#include "game/services/qa_model.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/texts/label_text.h"

namespace game {

using engine::Bind;
using engine::Log;
using View = BramUIAccountSettingsView;

namespace {

// The time runs from the first press of a series, not from one press to the next.
constexpr int kSecretPresses = 5;
constexpr double kSecretSeconds = 3;
/// Of which the reminder's time is made; another language brings others.
constexpr std::array kTimeTexts{TextIds::settingsReminderTime, TextIds::clockTime, TextIds::clockAm, TextIds::clockPm};

// Takes minutes since midnight and fills whichever placeholders the language's text has. For 1170,
// hours is 19 and the rest 30: {time} becomes 7:30, as (19 + 11) % 12 + 1 = 7, {time24} becomes
// 19:30, and {half} the text for PM. Midnight and noon both give 12 on the short clock, as 11 % 12
// + 1 and 23 % 12 + 1 show. Only the minutes are padded, so 5 gives 0:05 for {time24}.
std::string ClockText(int minutes) {
    const auto clock = [&](int hours) { return engine::Format("{}:{:02}", hours, minutes % 60); };
    const int hours = minutes / 60;
    std::string time = StringTable::TextOf(TextIds::clockTime);
    time = engine::text::Replace(time, "{time}", clock((hours + 11) % 12 + 1));
    time = engine::text::Replace(time, "{time24}", clock(hours));
    return engine::text::Replace(time, "{half}", StringTable::TextOf(hours < 12 ? TextIds::clockAm : TextIds::clockPm));
}

PersistenceModel& Save() { return PersistenceModel::main(); }
GameConfigModel& Config() { return GameConfigModel::Instance(); }
Dispatcher& Events() { return Dispatcher::Instance(); }

// Null stands for a toggle that the content lacks; SetupButton and the Enable methods pass over
// it.
engine::Button* ButtonOf(const engine::Ref<SettingsToggle>& toggle) { return toggle ? toggle->button.Get() : nullptr; }

/// The page of languages asks as if it had never been answered.
void ForgetChosenLanguage() {
    Globals& globals = Globals::Instance();
    const LanguageService& languages = LanguageService::Instance();
    // The flags are kept by language name, not by the id that GetLanguages returns, so the id has
    // to be converted before the key is built.
    for (const std::string& id : languages.GetLanguages())
        globals.Set("languages." + languages.ConvertSysLanguageToName(id) + ".chosen", false);
    globals.Set("runtime.native_language.chosen", false);
    globals.Delete("runtime.native_language.choice");
}

// For listeners that come and go while the page lives. A second call with the same method and
// object adds nothing, so an event is not answered twice when a step is begun again before it has
// ended.
void Listen(std::string_view event, const engine::Callback<void()>& listener) {
    if (!Events().HasListener(event, listener)) Events().AddListener(event, listener);
}

}  // namespace

// The two callbacks are set before the base class's init(), so that they are in place when it
// runs.
void View::init() {
    InitScreen();
    SetupButtons();
    SetQAToolsVisible();
    hideMeCallback = Bind<&View::SelfHide>(this);
    showMeCallback = Bind<&View::SelfOpen>(this);
    SocialMenuView::init();
}

// Buttons with a Bind run a method here; those with a name only raise that event. PRACTICE and
// FORCE_STAGING come back to this view through the listeners added in Start, while SOCIAL and
// GAMEPLAY have no listener here.
void View::SetupButtons() {
    SetupButton(close.Get(), Bind<&View::OnClose>(this));
    SetupButton(ButtonOf(voice), Bind<&View::OnVoice>(this));
    SetupButton(ButtonOf(sfx), Bind<&View::OnSfx>(this));
    SetupButton(ButtonOf(gender), Bind<&View::OnGender>(this));
    SetupButton(ButtonOf(unlockAllToggle), Bind<&View::OnUnlockAll>(this));
    SetupButton(remoteLogButton.Get(), Bind<&View::OnRemoteLog>(this));
    SetupButton(resetSaveButton.Get(), Bind<&View::OnReset>(this));
    SetupButton(ButtonOf(showQAUIToggle), Bind<&View::OnShowQAUI>(this));
    SetupButton(showConsoleButton.Get(), Bind<&View::OnShowConsole>(this));
    SetupButton(cheatButton.Get(), Bind<&View::OnCheat>(this));
    SetupButton(ButtonOf(syncButton), Bind<&View::OnSyncAuto>(this));
    SetupButton(syncNowButton.Get(), Bind<&View::OnSyncNow>(this));
    SetupButton(secretQAButton.Get(), Bind<&View::OnSecretQA>(this));
    SetupButton(ButtonOf(practice), PRACTICE);
    SetupButton(ButtonOf(social), SOCIAL);
    SetupButton(ButtonOf(gameplay), GAMEPLAY);
    SetupButton(ButtonOf(stagingToggle), FORCE_STAGING);
}

void View::SetupButton(Button* button, Callback operation) {
    if (!button) return;
    buttonCallbackMap[button] = std::move(operation);
    AddButton(*button);
}
void View::SetupButton(Button* button, std::string_view eventName) {
    if (!button) return;
    buttonEventMap[button] = eventName;
    AddButton(*button);
}
void View::AddButton(Button& button) {
    button.onClick.AddOnce(Bind<&View::OnButtonPressed>(this));
    // Social and gameplay are turned round once already at this point, so they begin with the
    // opposite of the look they had in the content. For other buttons this does nothing.
    ToggleButton(button);
}

// One handler serves all the buttons and learns from Button::Current() which was pressed. The
// event goes out before the operation runs, and the look is turned last.
void View::OnButtonPressed() {
    const engine::Ref<Button> button = Button::Current();
    if (!button) return;
    if (const std::string* event = buttonEventMap.Find(button)) Events().Dispatch(*event);
    if (const Callback* found = buttonCallbackMap.Find(button)) {
        // Copied, so that the running operation does not depend on its entry staying in the map.
        const Callback operation = *found;
        operation();
    }
    // Asked again because the operation may have taken the button away.
    if (button) ToggleButton(*button);
}

void View::SetButton(SettingsToggle* toggle, bool value) {
    if (toggle) toggle->Show(value);
}

void View::ToggleButton(const Button& button) const {
    // A missing toggle gives a null button, which never equals the address of a real one, so
    // toggle is followed only where it exists.
    for (const auto& toggle : {social, gameplay})
        if (&button == ButtonOf(toggle) && toggle->on) toggle->Show(!toggle->on->IsActiveSelf());
}

// Listeners only report later changes, so the values of the moment are fetched once at the end.
// OnQAUIEnabled goes on to ShowQATools there, which is why the staging and unlock toggles have no
// call of their own.
void View::Start() {
    SocialMenuView::Start();
    Events().AddListener(GameConfigEvent::PRACTICE_ENABLED_CHANGED, Bind<&View::OnPracticeChanged>(this));
    Events().AddListener(QAModelEvents::ALLOW_QA_TOOLS_CHANGED, Bind<&View::ShowQATools>(this));
    Events().AddListener(QAModelEvents::QA_UI_VISIBLE_CHANGED, Bind<&View::OnQAUIChanged>(this));
    Events().AddListener(QAModelEvents::FORCE_STAGING_CHANGED, Bind<&View::OnStagingChanged>(this));
    Events().AddListener(ManagerConfigEvents::ENABLE_GENDER_BUTTON_CHANGED, Bind<&View::OnGenderEnabled>(this));
    Events().AddListener(ManagerConfigEvents::ENABLE_QA_UI_CHANGED, Bind<&View::OnQAUIEnabled>(this));
    Events().AddListener(PRACTICE, Bind<&View::OnPractice>(this));
    Events().AddListener(FORCE_STAGING, Bind<&View::OnForceStaging>(this));
    Globals& globals = Globals::Instance();
    globals.AddListener(Prefs::practiceReminderTime, Bind<&View::OnPracticeChanged>(this), false);
    for (const char* text : kTimeTexts)
        globals.AddListener(StringTable::KeyOf(text), Bind<&View::OnPracticeChanged>(this), false);
    for (const std::string_view key : {Prefs::voiceEnabled, Prefs::sfxEnabled})
        globals.AddListener(key, Bind<&View::OnSoundChanged>(this), false);
    globals.AddListener(Prefs::gender, Bind<&View::OnGenderChanged>(this), false);
    globals.AddListener(Progress::QA::unlock_all, Bind<&View::OnUnlockAllChanged>(this), false);

    OnSoundChanged();
    OnGenderChanged();
    OnGenderEnabled();
    OnQAUIEnabled();
    OnPracticeChanged();
    SetSyncAuto();
    ShowOnlineRows();
}

void View::ShowOnlineRows() {
    const auto show = [](const engine::Ref<engine::Object>& row, bool isShown) {
        // A row that is already right is left alone, which spares its column a new layout.
        if (!row || row->IsActiveSelf() == isShown) return;
        row->SetActive(isShown);
        if (auto* column = row->GetAbove<engine::Layout>()) column->RepositionSoon();
    };
    // A heading stays as long as one of its rows does: with copies but no accounts, copyRows and
    // journalHeading are seen and accountRow is hidden. With neither, the heading goes too.
    const bool keepsCopies = Save().KeepsCopies(), hasAccounts = Provided<IAccount>::Instance().IsOffered();
    for (const auto& row : copyRows) show(row, keepsCopies);
    show(accountRow, hasAccounts);
    show(journalHeading, keepsCopies || hasAccounts);
    const bool takesFeedback = CustomerEngagement::TakesFeedback(), hasList = CustomerEngagement::HasMailingList();
    show(feedbackRow, takesFeedback);
    show(mailingListRow, hasList);
    show(lettersHeading, takesFeedback || hasList);
}

// The rows are settled before the base class handles the change, since what is on offer may have
// changed since the page was last seen. Only showing is logged, not hiding.
void View::OnVisibilityChange(bool visible) {
    if (visible) ShowOnlineRows();
    SocialMenuView::OnVisibilityChange(visible);
    if (visible) Provided<IAnalyticsService>::Instance().LogScreen("AccountSettings");
}

void View::SelfOpen() {
    Events().Dispatch(OPEN);
    ManagerModel::Instance().SetSettingsMenuVisibility(true);
}
// Unlike OnClose, which only lowers the flag, this also raises CLOSE for others to hear.
void View::SelfHide() {
    Events().Dispatch(CLOSE);
    ManagerModel::Instance().SetSettingsMenuVisibility(false);
}

void View::SetSoundSettings(bool sfxOn, bool voiceOn) {
    SetButton(sfx.Get(), sfxOn);
    SetButton(voice.Get(), voiceOn);
}
void View::SetGender(bool isMale) { SetButton(gender.Get(), isMale); }
void View::EnableGenderButton(bool enabled) {
    constexpr float kFaded = 0.45f;
    Button* button = ButtonOf(gender);
    if (!button) return;
    button->SetEnabled(enabled);
    if (auto* face = button->Get<engine::Widget>()) face->SetAlpha(enabled ? 1 : kFaded);
}
void View::EnableQAUIButton(bool enabled) {
    if (Button* button = ButtonOf(showQAUIToggle)) button->SetEnabled(enabled);
}
// Like the staging and unlock setters below, this leaves the toggle as it is while the tools are
// not allowed. ShowQATools therefore sets all three again when the permission changes.
void View::SetShowQAUI(bool shown) {
    if (QAModel::Instance().allowQATools) SetButton(showQAUIToggle.Get(), shown);
}
void View::OnUsingStagingChanged(bool usingStaging) {
    if (QAModel::Instance().allowQATools) SetButton(stagingToggle.Get(), usingStaging);
}
void View::SetUnlockAll(bool unlocked) {
    if (QAModel::Instance().allowQATools) SetButton(unlockAllToggle.Get(), unlocked);
}
void View::SetQAToolsVisible() {
    if (qaToolsParent) qaToolsParent->SetActive(QAModel::Instance().allowQATools);
}
// The line reads as the reminder text, a space and the clock text. When reminders are off the
// label gets an empty text, so no old time is left standing.
void View::SetPracticeStatus(bool enabled) {
    SetButton(practice.Get(), enabled);
    const std::string when = engine::Format("{} {}", StringTable::TextOf(TextIds::settingsReminderTime),
                                            ClockText(Config().practiceReminderTime()));
    LabelText().Show(practiceTime.Get(), enabled ? when : "", 0);
}
// Reads the save rather than the last press, so a question answered with no leaves the toggle as
// it was.
void View::SetSyncAuto() { SetButton(syncButton.Get(), Save().getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN)); }
void View::SetSyncEnabled() {
    if (syncNowButton) syncNowButton->SetEnabled(false);
}

void View::OnSoundChanged() {
    Globals& globals = Globals::Instance();
    SetSoundSettings(globals.Get<bool>(Prefs::sfxEnabled), globals.Get<bool>(Prefs::voiceEnabled));
}
void View::OnGenderChanged() { SetGender(Config().isMale()); }
void View::OnPracticeChanged() { SetPracticeStatus(Config().practiceReminderEnabled()); }
void View::OnStagingChanged() { OnUsingStagingChanged(QAModel::Instance().ForceStagingManifest); }
void View::OnGenderEnabled() { EnableGenderButton(ManagerConfigModel::Instance().enableGenderButton); }
void View::OnUnlockAllChanged() { SetUnlockAll(Save().no_locks()); }
void View::OnQAUIChanged() { SetShowQAUI(QAModel::Instance().qaUIVisible()); }
void View::OnQAUIEnabled() {
    EnableQAUIButton(ManagerConfigModel::Instance().enableQAUIButton);
    ShowQATools();
}
// Runs when the permission changes: the parent is shown or hidden first, then the toggles take the
// values they missed while the tools were not allowed.
void View::ShowQATools() {
    SetQAToolsVisible();
    OnQAUIChanged();
    OnStagingChanged();
    OnUnlockAllChanged();
}

void View::OnClose() { ManagerModel::Instance().SetSettingsMenuVisibility(false); }
// This and the two handlers below pass on the opposite of the stored value and leave the toggle
// alone; it turns when the listener on that setting reports the change.
void View::OnVoice() { ManagerModel::Instance().SetAudioVoice(!Globals::Instance().Get<bool>(Prefs::voiceEnabled)); }
void View::OnSfx() { ManagerModel::Instance().SetAudioSFX(!Globals::Instance().Get<bool>(Prefs::sfxEnabled)); }
void View::OnGender() { ManagerModel::Instance().SetGender(!Config().isMale()); }
void View::OnUnlockAll() { QAModel::Instance().ToggleUnlockAllLevelsAndGoals(); }
void View::OnRemoteLog() {
    std::string text;
    // Keys and values lie by turns in one flat list, so the loop goes in twos. With five entries
    // it reads 0 and 1, then 2 and 3, and passes over the last, which has no value. The account
    // token is left out because it must not get into a log.
    const auto pairs = Save().GetModArray();
    for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
        if (pairs[i] == Persist::ACCOUNT_TOKEN) continue;
        text.append(pairs[i]).append(":").append(pairs[i + 1]).append("\r\n");
    }
    Log::Info("{}", text);
}
void View::OnShowQAUI() { ManagerModel::Instance().QA_EnableQAMenu(!QAModel::Instance().qaUIVisible()); }
void View::OnForceStaging() {
    QAModel& model = QAModel::Instance();
    model.ForceStagingManifest = !model.ForceStagingManifest;
    model.SetStagingManifest(model.ForceStagingManifest);
}
void View::OnShowConsole() { LoaderModel::Instance().ToggleConsole(); }
void View::OnCheat() { Config().cheat = true; }

void View::OnSecretQA() {
    const double now = engine::Clock::Instance().SinceStart();
    // Presses at 0, 1, 2, 2.5 and 3 seconds open the page, for exactly 3 still counts. With the
    // fifth at 3.2 the series begins anew and that press is its first.
    if (qaPresses == 0 || now - firstQAPress > kSecretSeconds) {
        firstQAPress = now;
        qaPresses = 0;
    }
    if (++qaPresses < kSecretPresses) return;
    // Emptied before the page opens, so that opening it again takes a full series.
    qaPresses = 0;
    MenuService::Instance().Show("secret_qa");
}

// Only switching off happens at once; switching on is left to the popup. The toggle is not touched
// here but follows PRACTICE_ENABLED_CHANGED and the stored time.
void View::OnPractice() {
    if (Config().practiceReminderEnabled())
        Provided<INotificationService>::Instance().ClearDailyReminder();
    else
        PopupFactoryService::Instance().ShowPopup("SetDailyReminderPrompt");
}

void View::OnReset() { Ask(TextIds::settingsResetConfirm, Bind<&View::ResetSave>(this)); }

// Order matters: the running activity and the reminder end first, the account is signed out while
// the save still has its contents, and then save and store are emptied. The languages are
// forgotten after that, and the result is written before the first menu loads.
void View::ResetSave() {
    // Each step comes whatever becomes of the others: half a reset would be worse than none.
    const auto step = [](auto function) { engine::Guarded("resetting the save", function); };
    // An activity would start again otherwise.
    step([] {
        ModuleManagerService& modules = ModuleManagerService::Instance();
        const auto* running = modules.getFocusedModule();
        // A module without a quitFunction is left as it is.
        if (running && running->quitFunction) modules.QuitFocusedModule();
    });
    step([] { Provided<INotificationService>::Instance().ClearDailyReminder(); });
    step([] { Events().Dispatch(BramblewickEvent::RESTART); });
    step([] { Config().SetNativeLanguage(""); });
    step([] { Provided<IAccount>::Instance().SignOut(); });
    // Taken before reset(), because the loop below needs the keys that the save had.
    const auto saved = Save()._scalars;
    step([] { Save().reset(); });
    // The start has put all of the save into the store, also what nobody has asked for yet.
    for (const auto& [key, value] : *saved) step([&] { Globals::Instance().Delete(key); });
    step([] { PersistenceShim::Instance().BeginAnew(); });
    step([] { Globals::Instance().Set(Vars::App::READY, false); });
    step(&LoaderModel::ForgetLanguage);
    step(&ForgetChosenLanguage);
    // Comes after all the changes, so that what is written at once is the emptied save and not a
    // state halfway.
    step([] { Save().saveImmediate(); });
    // Stands outside the steps, as nothing follows it that a failure could skip.
    ModuleManagerService::Instance().LoadModule("FirstTimeMenu");
}

// Switching on needs a yes and then synchronises at once; switching off needs neither. The early
// return leaves setting and toggle untouched until confirmAutoSync runs.
void View::OnSyncAuto() {
    if (!Save().getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN))
        return getSyncConfirmPopUp(Bind<&View::confirmAutoSync>(this));
    Save().setBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN, false);
    SetSyncAuto();
}
// With automatic synchronising on, the player has already agreed, so the question is left out.
void View::OnSyncNow() {
    if (Save().getBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN))
        confirmSyncOnce();
    else
        getSyncConfirmPopUp(Bind<&View::confirmSyncOnce>(this));
}

void View::confirmAutoSync() {
    Save().setBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN, true);
    SetSyncAuto();
    confirmSyncOnce();
}

// Starts the chain: a finished load leads to syncLoadComplete, which pushes, and a finished push
// leads to syncSaveComplete. Both listeners are in place before the start, so an answer that comes
// at once is heard too.
void View::confirmSyncOnce() {
    SetSyncEnabled();
    Listen(PersistenceModel::REMOTE_LOAD_COMPLETE, Bind<&View::syncLoadComplete>(this));
    Listen(PersistenceModel::REMOTE_FAIL, Bind<&View::showSyncFail>(this));
    Save().startRemoteStrategy();
}

// The load listener goes first, or a later load begun elsewhere would push as well. The one for
// REMOTE_FAIL stays, to cover the push.
void View::syncLoadComplete() {
    Events().RemoveListener(PersistenceModel::REMOTE_LOAD_COMPLETE, Bind<&View::syncLoadComplete>(this));
    // The push can fail too.
    Listen(PersistenceModel::REMOTE_SAVE_COMPLETE, Bind<&View::syncSaveComplete>(this));
    Save().RemotePush();
}

void View::syncSaveComplete() {
    Events().RemoveListener(PersistenceModel::REMOTE_SAVE_COMPLETE, Bind<&View::syncSaveComplete>(this));
    Events().RemoveListener(PersistenceModel::REMOTE_FAIL, Bind<&View::showSyncFail>(this));
    SetSyncEnabled();
    showInfoMessage(TextIds::settingsSyncCompletePass);
}

// Serves both halves. After a failed load the save listener was never added, and after a failed
// push the load listener is already gone; removing all three covers either case and leaves nothing
// behind for the next try.
void View::showSyncFail() {
    Events().RemoveListener(PersistenceModel::REMOTE_LOAD_COMPLETE, Bind<&View::syncLoadComplete>(this));
    Events().RemoveListener(PersistenceModel::REMOTE_SAVE_COMPLETE, Bind<&View::syncSaveComplete>(this));
    Events().RemoveListener(PersistenceModel::REMOTE_FAIL, Bind<&View::showSyncFail>(this));
    SetSyncEnabled();
    showInfoMessage(EnvModel::Instance().androidMarketItems ? TextIds::settingsSyncCompleteFail1
                                                            : TextIds::settingsSyncCompleteFail2);
}

// A popup without a ConfirmView is only logged; nothing is taken back.
void View::showInfoMessage(const std::string& stringId) {
    const engine::Object* popup = PopupFactoryService::Instance().Tell("AdvConfirmCancelWindow", stringId);
    if (!popup || !popup->Get<ConfirmView>())
        Log::Error("BramUIAccountSettingsMediator: OnSkillDisabledClick: Couldn't find ConfirmView on popup");
}

void View::getSyncConfirmPopUp(Callback onYes) {
    Ask(EnvModel::Instance().androidMarketItems ? TextIds::settingsSyncConfirm1 : TextIds::settingsSyncConfirm2, onYes);
}

void View::Ask(const std::string& stringId, Callback onYes) {
    // A filled onYes_ means that a question is still open. A second one is dropped, not queued, so
    // its operation never runs.
    if (onYes_) return;
    const auto parameters = std::make_shared<ConfirmCancelParameters>();
    parameters->message = StringTable::TextOf(stringId);
    parameters->buttonLabel = StringTable::TextOf(TextIds::okButton);
    parameters->buttonCancelLabel = StringTable::TextOf(TextIds::cancelButton);
    parameters->confirmEventType = ConfirmParameters::OK;
    parameters->exitEventType = ConfirmParameters::CANCEL;
    PopupFactoryService& popups = PopupFactoryService::Instance();
    popups.RegisterResource("ChoiceWindow");
    const engine::Object* popup = popups.createAndAddPopup("ChoiceWindow", parameters, true);
    BaseMenuView* view = popup ? popup->Get<BaseMenuView>() : nullptr;
    if (!view) return;
    // Set only once the popup is known to have a view. Were it set earlier, a popup that failed to
    // appear would leave onYes_ filled and block every later question.
    onYes_ = std::move(onYes);
    // The names OK and CANCEL are shared with other popups, so these listeners may live only as
    // long as the question; OnAnswered removes them.
    Listen(ConfirmParameters::OK, Bind<&View::OnAnswerYes>(this));
    Listen(ConfirmParameters::CANCEL, Bind<&View::OnAnswered>(this));
    // It may go without an answer.
    view->AddCloseCallback(Bind<&View::OnAnswered>(this));
}

void View::OnAnswerYes() {
    // Copied because OnAnswered empties onYes_. Clearing up comes before the call, so the
    // operation may itself ask a new question.
    const Callback onYes = onYes_;
    OnAnswered();
    onYes();
}
// Can come twice for one question, from the answer and again from the closing popup; the second
// time there is nothing left to clear.
void View::OnAnswered() {
    onYes_ = {};
    Events().RemoveListener(ConfirmParameters::OK, Bind<&View::OnAnswerYes>(this));
    Events().RemoveListener(ConfirmParameters::CANCEL, Bind<&View::OnAnswered>(this));
}

}  // namespace game
