/*
 * Checks the loader's views from outside: the loading screen, the music and the view that reacts
 * to a pause. The loading view is built by hand from bare widgets and driven through
 * LoadingService, whose state it has to follow as frames run. Most checks are about time, so the
 * durations passed to app.Run are chosen to fall before or after the end of a fade. The music and
 * pause tests need no loading view and use the plain fixture.
 */
#include "engine/audio/audio_source.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/text/text.h"
#include "game/content/language_service.h"
#include "game/core/modules/loading_service.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/mini_game_data_model.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/loader/loading_view.h"
#include "game/loader/music_view.h"
#include "game/loader/resume_view.h"
#include "tests/game/loader/loader_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::SizeIs;
using testing::StartsWith;

namespace {

class LoadingViewTest : public LoaderTest {
public:
    LoadingViewTest() {
        Object& screen = Object::New("Screen");
        view = screen.Add<LoadingView>();
        view->fadeout = Make<TweenAlpha>("fade", &screen);
        view->fadeout->from = 1;
        view->fadeout->to = 0;
        view->fadeout->duration = 0.2f;
        // The fade starts disabled, so that it is the view that sets it going and not the first
        // frame.
        view->fadeout->SetEnabled(false);
        view->progressBar = Make<ProgressBar>("bar", &screen);
        view->label = Make<Label>("label", &screen);
        view->texture16x9 = Make<TextureView>("wide", &screen);
        // A known picture from the start lets a test see whether it is put back after another was
        // shown.
        view->texture16x9->SetTexture(own);
        view->textureFit = Make<TextureView>("fit", &screen);
        view->loadingHint = Make<Label>("hint", &screen);
        view->learnEnglishLabel = Make<Label>("caption", &screen);
    }
    template <class T>
    static T* Make(const char* name, Object* parent) {
        return &Object::New(name, parent).Add<T>();
    }
    // A faded screen is switched off as an object, so being active is what counts here, not its
    // alpha.
    bool IsShown() const { return view->fadeout->object().IsActive(); }

    Ref<LoadingView> view;
    LoadingService& service = LoadingService::Instance();
    // Both pictures are a single pixel of four zero bytes and look the same. The tests tell them
    // apart by pointer.
    std::shared_ptr<Texture> own = Texture::FromPixels(1, 1, std::vector<uint8_t>(4));
    std::shared_ptr<Texture> other = Texture::FromPixels(1, 1, std::vector<uint8_t>(4));
};

TEST_F(LoadingViewTest, AScreenThatWasShownBeforeIsDrawnAndFadesOut) {
    // All this happens before the view's first frame, so it must catch up with a service that is
    // already showing. One token of three is free, and the bar stands at 0.25, not at a third.
    service.Show();
    service.AllocateTokens(3);
    service.FreeToken(1);
    app.Step();
    app.Step();
    EXPECT_TRUE(IsShown());
    EXPECT_FLOAT_EQ(view->progressBar->Value(), 0.25f);
    service.Hide();
    // No frame runs between hiding and showing, and still nothing of the token freed earlier
    // counts for the new load.
    service.AllocateTokens(9);
    service.Show();
    EXPECT_FLOAT_EQ(service.Progress(), 0) << "the tokens went at once";
    service.SetBackground(other);
    EXPECT_EQ(view->texture16x9->GetTexture(), other);
    service.Hide();
    // Half of the 0.2 s fade is over. The picture must stay until the end, or it would change
    // before the player's eyes.
    app.Run(0.1);
    EXPECT_TRUE(IsShown());
    EXPECT_EQ(view->texture16x9->GetTexture(), other);
    app.Run(0.3);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(view->texture16x9->GetTexture(), own) << "the pictures went with the screen";
}

TEST_F(LoadingViewTest, AScreenShownWhileItFadesStays) {
    service.Show();
    app.Step();
    service.Hide();
    app.Run(0.1);
    // Shown again 0.1 s into a fade of 0.2 s. The half second that follows would be ample for the
    // rest of it, so the fade must have been stopped.
    service.Show();
    app.Run(0.5);
    EXPECT_TRUE(IsShown());
    EXPECT_FALSE(view->fadeout->IsEnabled());
}

TEST_F(LoadingViewTest, HintAndCaptionAreThoseOfTheService) {
    view->learnEnglishLabel->SetText("the scene's");
    app.Step();
    // The caption isn't touched by this call and keeps the scene's text until learnEnglish names a
    // language.
    service.SetDataAndShow("Map", "Tap a word", "");
    EXPECT_EQ(view->loadingHint->Text(), "Tap a word");
    EXPECT_EQ(view->learnEnglishLabel->Text(), "the scene's");
    service.learnEnglish("French");
    EXPECT_EQ(view->learnEnglishLabel->Text(), "Apprendre l’anglais");
    service.SetHint("صيف");
    // Arabic is handed to the label already in display order, so the label's text isn't the string
    // that was set.
    EXPECT_EQ(view->loadingHint->Text(), text::ToDisplayOrder("صيف"));
}

TEST_F(LoadingViewTest, ATipCanBeReadHoweverShortTheLoad) {
    app.Step();
    // The screen is hidden after 0.5 s, yet stays for another second and more because of the tip.
    // Untouched it is still there 1.3 s after hiding and gone at 2.3 s. A tap ends the wait, and
    // 0.3 s are enough for the fade.
    for (const bool isTapped : {false, true}) {
        service.SetDataAndShow("Adventure", "Tap a word", "");
        app.Run(0.5);
        service.Hide();
        app.Run(1);
        EXPECT_TRUE(IsShown());
        if (isTapped) Input::Instance().FeedTouch({});
        app.Run(0.3);
        EXPECT_EQ(IsShown(), !isTapped);
        app.Run(1);
        EXPECT_FALSE(IsShown());
    }
    // The way back brings no tip of its own.
    service.Show();
    app.Run(0.1);
    service.Hide();
    app.Run(0.3);
    EXPECT_FALSE(IsShown());
}

TEST_F(LoadingViewTest, NoTipTakesTimeFromARoundAgainstTheClock) {
    app.Step();
    const auto& activity = ObjectivesModel::Instance().activities["adv"] = std::make_shared<ActivityVO>("adv");
    // The mode is stored with an activity, so the current one must carry the same name as the
    // activity in the model.
    MiniGameDataModel::Instance().activity = "adv";
    // The mode that waits comes last, since it leaves the screen up and would disturb a round
    // after it.
    for (const auto& [mode, isWaiting] :
         {std::pair("SPEED", false), std::pair("DUAL", false), std::pair("ACCURACY", true)}) {
        ActivityState(activity).SetActiveMod(mode);
        service.SetDataAndShow("Adventure", "Tap a word", "");
        app.Run(0.5);
        service.Hide();
        // Longer than the 0.2 s fade, so a screen that is still there is waiting for its tip.
        app.Run(0.3);
        EXPECT_EQ(IsShown(), isWaiting) << mode;
    }
}

TEST_F(LoadingViewTest, TheBarFollowsTheDirectionOfReading) {
    LanguageService::Instance().Init();
    for (const auto& [language, direction] :
         {std::pair{"arabic", BarDirection::RightToLeft}, std::pair{"spanish", BarDirection::LeftToRight}}) {
        globals.Set("prefs.nativeLanguage", language);
        // The language is set first and PopIn called directly, so the direction is checked without
        // a load.
        view->PopIn();
        EXPECT_EQ(view->progressBar->Direction(), direction) << language;
    }
}

TEST_F(LoadingViewTest, ALongLoadIsLoggedAgainAndAgain) {
    // Two warnings fit into 310 s, after about 150 and 300, while a third would need 450. The
    // threshold lies between two frames of 0.25 s, so rounding doesn't decide the count.
    service.LongLoadThreshold = 150.05f;
    service.Show();
    app.Run(310, 0.25);
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(StartsWith("LONG LOAD\r\n"), StartsWith("LONG LOAD\r\n")));
    EXPECT_TRUE(globals.Get<bool>("runtime.load.long"));
    service.Hide();
    // A threshold of zero turns the warning off, and the new showing clears the flag that the long
    // load has left.
    service.LongLoadThreshold = 0;
    service.Show();
    EXPECT_FALSE(globals.Get<bool>("runtime.load.long"));
    app.Run(310, 0.25);
    EXPECT_THAT(TakeLog(LogLevel::Warning), SizeIs(0));
}

TEST_F(LoadingViewTest, WhatTheSceneLacksIsLogged) {
    // A view without its parts logs what it lacks when it starts, and must then get through
    // showing and hiding without an exception.
    Object::New("Bare").Add<LoadingView>();
    app.Step();
    EXPECT_THAT(
        TakeLog(LogLevel::Error),
        ElementsAre(StartsWith("Must specify a "), "Must specify a progress bar to: LoadingView",
                    "Must specify a label to: LoadingView", "Must specify a label \"learnEnglish\" to: LoadingView"));
    service.Show();
    service.Hide();
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Exception), SizeIs(0));
}

TEST_F(LoaderTest, TheMusicFadesToThePlayersVolume) {
    Object& object = Object::New("Music");
    AudioSource& source = object.Add<AudioSource>();
    source.volume = 0.5f;
    globals.Set("prefs.sfxEnabled", true);
    MusicView& music = object.Add<MusicView>();
    // A frame of no length starts the view, which silences the source before anything is heard.
    app.Step(0);
    EXPECT_EQ(source.volume, 0);
    app.Step(0.25);
    // A quarter of a second brings a quarter of the source's own 0.5, which is 0.125. The full 0.5
    // is reached within the next second.
    EXPECT_FLOAT_EQ(source.volume, 0.125f);
    app.Run(1, 0.25);
    EXPECT_FLOAT_EQ(source.volume, 0.5f);

    GameConfigModel::Instance().SetMusicVolume(-1);
    app.Run(0.5, 0.25);
    EXPECT_FLOAT_EQ(music.currentVolume(), 0.5f);
    // A setting above the range ends at 1.
    GameConfigModel::Instance().SetMusicVolume(1.5f);
    app.Run(1, 0.25);
    EXPECT_FLOAT_EQ(music.currentVolume(), 1);

    // Switching the menu music off takes effect within one frame. Switching it on again starts a
    // new rise from zero.
    globals.Set("env.menu_music", false);
    app.Step(0.25);
    EXPECT_EQ(music.currentVolume(), 0) << "at once";
    globals.Set("env.menu_music", true);
    app.Step(0.25);
    EXPECT_FLOAT_EQ(music.currentVolume(), 0.25f);
    globals.Set("prefs.sfxEnabled", false);
    app.Run(1, 0.25);
    EXPECT_EQ(music.currentVolume(), 0);
}

TEST_F(LoaderTest, TheApplicationDrawsBreathAfterAPause) {
    Object::New("Resume").Add<ResumeView>();
    // The view needs a frame to start before the pause.
    app.Step();
    app.Pause(true);
    app.Run(5);
    app.Pause(false);
    app.Run(1.5);
    // After the pause the rate is still at 30 when 1.5 s have passed, and at 60 again by 2.5 s.
    EXPECT_EQ(Screen::Instance().targetFrameRate, 30);
    app.Run(1);
    EXPECT_EQ(Screen::Instance().targetFrameRate, 60);
}

}  // namespace
