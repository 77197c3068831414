/*
 * Starts the whole game from its scenes and follows the player from the splash through the
 * questions to the map. Start loads a scene and lets it run, and Save or SaveAnswers first write
 * the file that an earlier run would have left, so a test chooses which questions are still open.
 * Answers are given through console commands or clicks, and IsPlaying waits until the loading
 * screen is gone and the map has the focus. Other tests take something away, such as the network,
 * a place to write or the UI, and check that the start still gets through. Where single frames
 * matter, the scene is loaded directly, without the time that Start lets pass.
 */
#include "engine/audio/audio.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/render/screen_picture.h"
#include "engine/vendor/deep_links.h"
#include "engine/vendor/push_messages.h"
#include "engine/vendor/speaker.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/persistence/persistence_model.h"
#include "game/services/qa_model.h"
#include "game/loader/loader_model.h"
#include "game/services/messaging_service.h"
#include "game/services/permissions.h"
#include "game/menus/language_select_view.h"
#include "game/ui/effect_sounds.h"
#include "game/ui/popups/popup_manager_service.h"
#include "tests/game/loader/loader_support.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr auto kData = Permissions::PermissionTypes::ANONYMIZED_DATA;

class StartTest : public LoaderTest {
public:
    // Gives the scene a fixed time and doesn't wait for the map. What is on the screen afterwards
    // is the first open question, or the load under way.
    void Start(const std::string& scene = "Loader") {
        World::Instance().LoadSingle(scene).Drop();
        // The splash takes its time to be read.
        app.Run(scene == "Splash" ? 3 : 1);
    }
    /// What an earlier run has left.
    void Save(const std::map<std::string, std::string>& values) {
        PersistenceModel& save = PersistenceModel::main();
        for (const auto& [key, value] : values) save.setString(key, value);
        // Written to the file first, then forgotten in memory. The start thus has to read the
        // values back, and the other order would write an empty save.
        save.saveImmediate();
        save.reset();
    }
    // Holds an answer for all that the start would ask. A test that needs one question open saves
    // fewer keys itself.
    void SaveAnswers(const char* language = "spanish") {
        Save({{"prefs.nativeLanguage", language},
              {"prefs.gender", "female"},
              {"prefs.skillLevel", "starter"},
              {"persist.permissions.anonymized_data.stop_asking", "True"}});
    }
    bool IsPlaying() {
        // Both are needed: the map can have the focus while the loading screen still covers it.
        // False after half a minute.
        return RunUntil([&] { return !loading.visible() && ModuleManagerService::Instance().focusedName() == "Map"; });
    }

    LoaderModel& loader = LoaderModel::Instance();
    LoadingService& loading = LoadingService::Instance();
};

TEST_F(StartTest, TheFirstRunAsksForLanguageAndConsentAndComesToTheMap) {
    Start("Splash");
    EXPECT_EQ(Find("Splash"), nullptr);
    ASSERT_NE(Find("LanguageSelectPopup"), nullptr);
    EXPECT_FALSE(loading.visible());
    EXPECT_FALSE(Find("LoadingScreen") || Find("Shown")) << "the loading screen has faded out";
    EXPECT_THAT(TakeReports(), Contains("MAP/LOAD_START//1"));

    // The choice takes effect while the popup is open, but the next question waits until it is
    // closed.
    Command("choose_native_language arabic");
    app.Run(1);
    EXPECT_EQ(Find("Permissions_AnonymizedData"), nullptr) << "one question at a time";
    Command("close_popup");
    ASSERT_NE(Find("Permissions_AnonymizedData"), nullptr);
    // The current text of the sheet must now be the one from the Arabic column.
    EXPECT_EQ(globals.Get<std::string>("sheet.strings.consent_no.text"),
              globals.Get<std::string>("sheet.strings.consent_no.ar"));

    // Closing isn't an answer, so the same question is back at once.
    Command("close_popup");
    ASSERT_NE(Find("Permissions_AnonymizedData"), nullptr) << "it comes again until it is answered";
    Command("anonymized_data_permission_granted");
    Command("close_popup");
    // With the consent given the load goes on, and the question for the gender interrupts it
    // later. How long that takes depends on the load, hence RunUntil.
    EXPECT_TRUE(loading.visible());
    EXPECT_TRUE(RunUntil([&] { return Find("GenderSelectPopup"); }));
    EXPECT_FALSE(loading.visible());
    Command("set_gender m");
    Command("close_popup");
    EXPECT_TRUE(IsPlaying());
    // Checked at the end, so it covers the whole way from the splash to the map.
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(StartTest, TheQuestionForTheLanguageIsAskedInTheChosenOne) {
    Start("Splash");
    const Object* page = Find("LanguageSelectPopup");
    ASSERT_TRUE(page);
    const Label& title = *page->Child("Out/In/Page/Content/Words/Texts/Message")->Get<Label>();
    EXPECT_EQ(title.Text(), "Which language do you speak?");
    const Object& languages = page->GetBelow<LanguageSelectView>()->object();
    for (const char* code : {"es", "fr"}) {
        // A click on a language changes the title at once, before the choice is confirmed.
        languages.Child(code)->Get<Button>()->Click();
        EXPECT_EQ(title.Text(), globals.Get<std::string>("sheet.strings.language_title." + std::string(code)));
    }
    // Guards the comparison above, which would also hold if both texts were empty.
    EXPECT_TRUE(title.Text().starts_with("Quelle langue"));
}

TEST_F(StartTest, TheQuestionAboutDataTellsOfAServerThatHearsThePlayer) {
    // Set before the start, so that the question is made with a voice server in place. The
    // language is saved and the consent isn't, which makes this question the first to appear.
    globals.Set("env.voiceServer", "http://127.0.0.1:1");
    Save({{"prefs.nativeLanguage", "spanish"}});
    Start();
    const Object* page = Find("Permissions_AnonymizedData");
    ASSERT_TRUE(page);
    EXPECT_THAT(page->Child("Out/In/Page/Content/Question")->Get<Label>()->Text(),
                HasSubstr("tu voz va a nuestro servidor"));
}

TEST_F(StartTest, EscapeLeadsFromTheQuestionAboutDataBackToTheLanguage) {
    // The key is held for one frame and then released. The second that follows gives the old page
    // time to leave and the other to come.
    const auto escape = [&] {
        Input::Instance().FeedKey(Key::Escape, true);
        app.Step();
        Input::Instance().FeedKey(Key::Escape, false);
        app.Run(1);
    };
    Start("Splash");
    escape();
    ASSERT_NE(Find("LanguageSelectPopup"), nullptr) << "nothing comes before it";
    // Kept for later: although Arabic is chosen in between, the page must ask in the same words
    // after the way back.
    const std::string title = globals.Get<std::string>("sheet.strings.language_title.text");
    EXPECT_FALSE(title.empty());
    Command("choose_native_language arabic");
    Command("close_popup");
    app.Run(1);
    ASSERT_NE(Find("Permissions_AnonymizedData"), nullptr);
    escape();
    ASSERT_NE(Find("LanguageSelectPopup"), nullptr);
    EXPECT_EQ(Find("Permissions_AnonymizedData"), nullptr);
    EXPECT_EQ(globals.Get<std::string>("sheet.strings.language_title.text"), title);
    const auto isChosen = [&](const std::string& code) {
        return Find("LanguageSelectPopup")->GetBelow<LanguageSelectView>()->object().Child(code + "/Chosen")->IsActive();
    };
    // The earlier choice is still marked on the page, and it can be replaced there before going
    // on.
    EXPECT_TRUE(isChosen("ar"));
    EXPECT_FALSE(isChosen("es"));
    Command("choose_native_language spanish");
    Command("close_popup");
    EXPECT_NE(Find("Permissions_AnonymizedData"), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(StartTest, AReturningPlayerGoesStraightToTheMap) {
    SaveAnswers();
    Start();
    EXPECT_EQ(Find("LanguageSelectPopup"), nullptr);
    EXPECT_THAT(TakeReports(), Contains("L_start"));
    EXPECT_TRUE(IsPlaying());
    // The hint is in Spanish, the saved language, so the save was read before the loading screen
    // got its text.
    EXPECT_EQ(loading.hint(), "Un verano en Longpond");
    EXPECT_EQ(Find("Permissions_AnonymizedData"), nullptr);
    EXPECT_NE(Find("_Loader_Root"), nullptr);
    // Loading a single scene clears away what belongs to the one before. These roots have to live
    // on without it.
    World::Instance().LoadSingle("Empty").Drop();
    app.Run(0.1);
    for (const char* kept : {"_Loader_Root", "Map_Root", "Manager_Root", "_Tutorial_Root", "_QA_UI_Root"})
        EXPECT_NE(Find(kept), nullptr) << kept << " outlives the scenes of an activity";
}

TEST_F(StartTest, AQuestionThatCantBeAskedIsTakenAsNo) {
    // The empty scene has nothing in which a question could appear.
    World::Instance().LoadSingle("Empty").Drop();
    app.Step();
    // True here doesn't mean consent, as the logged error says. The refusal holds for this run
    // alone and isn't stored as the player's answer.
    EXPECT_TRUE(loader.GetAnalyticsPermissions());
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("The player can't be asked about anonymized data: there will be none in this run"));
    EXPECT_FALSE(Permissions::UserHasDeclined(kData)) << "the next run asks again";
}

TEST_F(StartTest, TheTestOfAnAdventureLeavesThePlayersSaveAlone) {
    SaveAnswers();
    const auto before = Files::Read(folder.Path() + "/save.dat");
    // Must be set before the start. The saved answers are then left unread, which is why the
    // language is asked for again.
    EnvModel::Instance().isAdventureTest = true;
    Start();
    EXPECT_NE(Find("LanguageSelectPopup"), nullptr) << "nothing of the player's save is there";
    Command("anonymized_data_permission_declined");
    Command("choose_native_language spanish");
    Command("close_popup");
    EXPECT_TRUE(RunUntil([] { return Find("AdvConfirmWindow"); })) << "no adventure was chosen, and the player is told";
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Could not find Companion Actor")));
    app.Run(3);
    EXPECT_EQ(Find("FirstTimeMenu_Root"), nullptr);
    // The answers given above were for the test alone. The file must be the same, byte for byte,
    // as before the start.
    EXPECT_EQ(Files::Read(folder.Path() + "/save.dat"), before);
}

TEST_F(StartTest, PauseAndQuitKeepWhatWasJustReached) {
    SaveAnswers();
    Start();
    // A file that isn't there reads as an empty text, so the checks fail plainly instead of
    // throwing.
    const auto saved = [&] { return Files::Read(folder.Path() + "/save.dat").value_or(""); };
    Command("set_var prefs.gender female_before_pause");
    // Setting a variable doesn't write the file by itself at once. The pause does, and it must be
    // done when Pause returns, since no frame runs in between.
    EXPECT_THAT(saved(), Not(HasSubstr("female_before_pause")));
    app.Pause(true);
    EXPECT_THAT(saved(), HasSubstr("female_before_pause"));
    app.Pause(false);
    app.Step();
    EXPECT_THAT(TakeReports(), AllOf(Contains("RESUME"), Contains("APP/resume//0")));
    Command("set_var prefs.gender female_before_quit");
    Application::Quit();
    // Quitting is carried out in the next frame, and the save has to be written within it.
    app.Step();
    EXPECT_THAT(saved(), HasSubstr("female_before_quit"));
    EXPECT_THAT(TakeReports(), Contains("QUIT"));
}

TEST_F(StartTest, ProgressIsSavedThoughTheClockWasSetBack) {
    SaveAnswers();
    Start();
    // A rule such as "so many seconds since the last save" would wait for years after this jump.
    // Nothing here pauses or quits, so the save must come by itself while frames run.
    Clock::Instance().SetWallClock(DateTime::From({.year = 2001}));
    Command("set_var prefs.gender female_in_summer");
    // The second time for what found an earlier save still being written.
    for (int i = 0; i < 2; ++i) {
        app.Run(3);
        while (Workers::IsBusy()) std::this_thread::yield();
    }
    EXPECT_THAT(Files::Read(folder.Path() + "/save.dat").value_or(""), HasSubstr("female_in_summer"));
}

TEST_F(StartTest, ItStartsWithoutAPlaceToWrite) {
    // A plain file stands where a folder would be needed, so nothing can be written below it. This
    // works without changing access rights.
    Files::Write(folder.Path() + "/file", "");
    Files::Instance().SetPersistent(folder.Path() + "/file/nowhere");
    PersistenceModel::main().switchToSave();
    Start();
    EXPECT_NE(Find("LanguageSelectPopup"), nullptr);
    // All questions are answered by commands beforehand, as no earlier answers can be read.
    Command("anonymized_data_permission_declined");
    Command("choose_native_language spanish");
    Command("set_gender f");
    Command("set_var prefs.skillLevel starter");
    EXPECT_TRUE(IsPlaying());
    // The pause tries to save. The failure must end in a logged error and not stop the game.
    app.Pause(true);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("PERSISTENCE: Could not save to file."));
}

TEST_F(StartTest, ItStartsWithoutANetwork) {
    // Put in place before the start, so that each web call from the first on gets the error.
    Web::Instance().answer = [](const WebCall&) { return WebResponse{.error = "there is no network"}; };
    SaveAnswers();
    Start();
    // Content that can't be fetched is done without, and the log names the reason as a warning.
    EXPECT_TRUE(IsPlaying());
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains("Starting without some of the content: there is no network"));
}

TEST_F(StartTest, ServicesOfOthersAreAskedOnce) {
    SaveAnswers();
    Start();
    EXPECT_TRUE(Speaker::StandIn().ignoresMuteSwitch);
    // Starting up must not subscribe to anything. The topic appears once the permission has been
    // requested.
    EXPECT_THAT(PushMessages::StandIn().topics, IsEmpty()) << "the player hasn't asked for messages";
    MessagingService::Instance().RequestNotificationPermissions();
    EXPECT_THAT(PushMessages::StandIn().topics, Contains("INSTALLED"));
    TakeLog(LogLevel::Info);
    // Called by hand, as it would be when a link arrives, to see that the start has connected a
    // listener.
    DeepLinks::Instance().onReceived("app://town?x=1");
    EXPECT_THAT(TakeLog(LogLevel::Info), Contains("Received dynamic link app://town?x=1"));
}

TEST_F(StartTest, TheConsoleNeedsTheTestersTools) {
    // Without the tools the console can't be opened.
    QAModel::Instance().allowQATools = false;
    loader.ToggleConsole();
    EXPECT_FALSE(loader.showConsole());
    QAModel::Instance().allowQATools = true;
    loader.ToggleConsole();
    EXPECT_TRUE(loader.showConsole());
    // With the tools taken away while the console is open, the switch must still be able to close
    // it.
    QAModel::Instance().allowQATools = false;
    loader.ToggleConsole();
    EXPECT_FALSE(loader.showConsole());
}

TEST_F(StartTest, AnInviteNamesCampaignAndSponsor) {
    std::vector<std::string> posts;
    // Collects the body of each call and answers with success, so the reports to the sponsor can
    // be counted.
    Web::Instance().answer = [&](const WebCall& call) {
        posts.push_back(call.body);
        return WebResponse{.status = 200};
    };
    Device::Instance().platform = Platform::Linux;
    globals.Set("env.direct_sales_report_url", "https://example.com/sponsors");
    loader.ParseInviteLink("https://example.com/invite");
    // The first link has no parameters and leaves nothing behind. Of the second, utm_source is
    // kept and aff_id becomes the sponsor. The double ampersand and the empty value do no harm,
    // UTM in capitals isn't taken, and nothing after the # counts, so one analytics entry remains.
    loader.ParseInviteLink("https://example.com/?utm_source=mail&&aff_id=42&empty=&UTM=1#part?utm_x=2");
    app.Run(0.1);
    EXPECT_EQ(globals.Get<std::string>("env.analytics.utm_source"), "mail");
    EXPECT_EQ(globals.Get<std::string>("prefs.direct.sponsor"), "42");
    EXPECT_EQ(globals.ListFrom("env.analytics.").size(), 1u);
    EXPECT_EQ(PersistenceModel::main().getString("prefs.direct.sponsor"), "42");
    EXPECT_THAT(posts, ElementsAre(AllOf(HasSubstr("sponsor=42"), HasSubstr("event=install"))));
    TakeReports();
    loader.HandleFacebookDeepLink();
    // The campaign was missing from the link and is reported with an empty value.
    EXPECT_THAT(TakeReports(), ElementsAre("utm_source=mail", "utm_campaign="));
}

TEST_F(StartTest, TheSplashFadesAndThenTheLoaderTakesItsPlace) {
    World::Instance().LoadSingle("Splash").Drop();
    const auto pictures = [] { return ScreenPicture::All(); };
    app.Step(0.1);
    ASSERT_EQ(pictures().size(), 1u) << "what lies below is not drawn yet";
    app.Step(0.1);
    ASSERT_EQ(pictures().size(), 2u);
    // A tenth of a second into the fade two thirds are left, so the whole takes 0.3 s. The next
    // step of 0.25 s goes past the end, and the alpha must stop at 0 and not fall below.
    EXPECT_NEAR(pictures()[1]->color.a, 2 / 3.0f, 0.01f);
    app.Step(0.25);
    EXPECT_EQ(pictures()[1]->color.a, 0);
    // Two short frames are enough for the splash to go and for the loader to be there in its
    // place.
    app.Step(0.02);
    app.Step(0.02);
    EXPECT_THAT(pictures(), IsEmpty());
    EXPECT_NE(Find("_Loader_Root"), nullptr);
}

TEST_F(StartTest, FromQuestionToQuestionTheDarkStaysAndThePageKeepsItsLanguage) {
    Start();
    Object* page = Find("LanguageSelectPopup");
    ASSERT_NE(page, nullptr);
    Label* title = page->Child("Out/In/Page/Content/Words/Texts/Message")->Get<Label>();
    const Vec3 ribbon = page->Child("Out/In/Page/Ribbon")->Position();
    Find("ar")->Get<Button>()->Click();
    app.Step();
    // Read after the click and one frame, so it is the title in Arabic that must not change again
    // while the page leaves.
    const std::string text = title->Text();
    page->Child("Out/In/Page/Content/Buttons/Frame/Go/Ticket")->Get<Button>()->Click();
    EXPECT_EQ(globals.Get<std::string>("prefs.nativeLanguage"), "Arabic");
    // A Ref becomes empty when its object is destroyed, which ends the loop. The plain pointers
    // page and title may be used only as long as it holds.
    const Ref<Object> leaving = page;
    int frames = 0;
    for (; leaving; ++frames) {
        EXPECT_EQ(title->Text(), text);
        EXPECT_EQ(page->Child("Out/In/Page/Ribbon")->Position().x, ribbon.x);
        // The scrim must neither brighten nor darken between the two pages, which would show as a
        // flicker.
        EXPECT_NEAR(Find("Scrim")->Get<Widget>()->Alpha(), 0.5f, 0.01f);
        // Keeps a page that never goes away from running the test forever.
        ASSERT_LT(frames, 60);
        app.Step();
    }
    EXPECT_GT(frames, 5) << "it fades";
    // The page is gone by now. Ten more frames show that the dark stays at the same strength under
    // the next question.
    for (int i = 0; i < 10; ++i, app.Step()) EXPECT_NEAR(Find("Scrim")->Get<Widget>()->Alpha(), 0.5f, 0.01f);
    EXPECT_NE(Find("Permissions_AnonymizedData"), nullptr);
}

TEST_F(StartTest, NoPageShowsOnTheLoadingScreenBeforeSomethingLoads) {
    // Not through Start, whose second would be past the moment to be looked at.
    World::Instance().LoadSingle("Loader").Drop();
    app.Step();
    app.Step();
    const Object* screen = Find("_Loader_Root")->Child("Screen/Loading/Shown");
    EXPECT_TRUE(screen->IsActive()) << "its picture follows that of the splash";
    // The screen itself is on, but its page is fully transparent until a load asks for it.
    EXPECT_EQ(screen->Child("Page")->Get<Widget>()->Alpha(), 0);
    app.Run(1);
    loading.Show();
    app.Run(0.5);
    EXPECT_EQ(screen->Child("Page")->Get<Widget>()->Alpha(), 1);
}

TEST_F(StartTest, TheMusicRisesFromSilenceAndStaysSilentForWhoWantsNone) {
    // Taking the mix also empties it, so each call measures what was played since the last one.
    const auto loudest = [&] {
        float most = 0;
        for (const float sample : Audio::Instance().TakeMix()) most = std::max(most, std::abs(sample));
        return most;
    };
    // Without questions, whose pages have sounds of their own, and in a language without an introduction film.
    SaveAnswers("french");
    // Must come before the scene is loaded, or the quiet beginning would be missing from the mix.
    Audio::Instance().KeepMix();
    World::Instance().LoadSingle("Loader").Drop();
    app.Run(0.05);
    // The loudest sample of the first 0.05 s is the measure. Three seconds later the music must be
    // more than five times as loud.
    const float first = loudest();
    app.Run(3);
    EXPECT_GT(loudest(), 5 * first);
    globals.Set("prefs.sfxEnabled", false);
    app.Run(2);
    // Throws away the two seconds in which the music may still be fading. What comes after must be
    // exactly silent.
    loudest();
    app.Run(2);
    EXPECT_EQ(loudest(), 0);
}

TEST_F(StartTest, WhatIsClickedSoundsUnlessThePlayerWantsNoEffects) {
    // The first call makes the object that answers clicks with sounds, so it has to come before
    // the first press.
    EffectSounds::Instance();
    Object& ticket = Object::New("Ticket");
    ticket.Add<Sprite>().SetSprite("ticket");
    ticket.Add<Button>();
    Audio::Instance().KeepMix();
    // The second before the press lets earlier sounds end, and their mix is dropped. What is heard
    // then comes from this one press and release.
    const auto isHeard = [&](bool wanted) {
        globals.Set("prefs.sfxEnabled", wanted);
        app.Run(1);
        Audio::Instance().TakeMix();
        TouchEvents::Instance().PressByKey(ticket, true);
        TouchEvents::Instance().PressByKey(ticket, false);
        app.Run(0.2);
        return std::ranges::any_of(Audio::Instance().TakeMix(), [](float sample) { return sample != 0; });
    };
    EXPECT_TRUE(isHeard(true));
    EXPECT_FALSE(isHeard(false));
    // Effects are wanted in this round, so the silence comes from the button being off.
    ticket.Get<Button>()->SetEnabled(false);
    EXPECT_FALSE(isHeard(true)) << "it is off";
}

}  // namespace
