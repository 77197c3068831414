#include "game/content/language_service.h"

#include "engine/text/text.h"
#include "engine/widgets/label.h"
#include "engine/widgets/ui_root.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

class LanguageServiceTest : public GameTest {
public:
    LanguageService& service = LanguageService::Instance();
};

TEST_F(LanguageServiceTest, TheTableIsInTheStoreAndTellsAboutThePlayersLanguage) {
    EXPECT_EQ(service.GetAlignment("arabic"), 1);
    service.Init();
    service.Init();
    EXPECT_EQ(globals.Get<std::string>("languages.ar.id"), "arabic");
    EXPECT_TRUE(globals.Get<bool>("languages.ar.isRightToLeft"));
    EXPECT_EQ(service.GetCurrentLanguageCode(), "");
    globals.Set("prefs.nativeLanguage", "Arabic");
    EXPECT_EQ(service.GetCurrentLanguageCode(), "ar");
    EXPECT_EQ(globals.Get<std::string>("language.native.code"), "ar");
    EXPECT_NE(service.GetFontForCurrentLanguage(), nullptr);
    EXPECT_EQ(service.GetAlignment("arabic"), 3);
    EXPECT_EQ(service.GetAlignment("Arabic"), 1);
    globals.Set("prefs.nativeLanguage", "klingon");
    EXPECT_EQ(service.GetCurrentLanguageCode(), "");
    EXPECT_EQ(service.GetFontForCurrentLanguage(), nullptr);
}

TEST_F(LanguageServiceTest, ResettingAsksForTheLanguageAgainTwoSecondsLater) {
    Clock::Instance().SetWallClock(DateTime::From({.year = 2026}));
    globals.Set("prefs.nativeLanguage", "spanish");
    app.Step();
    service.ResetLanguage();
    EXPECT_EQ(service.language(), "");
    app.Run(1.8);
    EXPECT_EQ(globals.Get<std::string>("runtime.reset_language.state"), "WAITING");
    app.Run(0.4);
    EXPECT_EQ(globals.Get<std::string>("runtime.reset_language.state"), "READY");
}

TEST_F(LanguageServiceTest, ArabicIsToldByItsLetters) {
    for (const char* text : {"مرحبا", "OK مرحبا", "ﻲ", "ݐ"}) EXPECT_TRUE(service.HasArabicCharacters(text)) << text;
    for (const char* text : {"", "Hello", "Grüße", "안녕하세요", "שלום", "…", "\xD8"})
        EXPECT_FALSE(service.HasArabicCharacters(text)) << text;
}

TEST_F(LanguageServiceTest, LinesAreWrappedAsTheyAreReadAndThenShaped) {
    const auto shaped = [](const char* line) { return text::ToDisplayOrder(line); };
    const std::string three = "ابتثجحخدذر سشصضطظعغفق كلمنهويابت";
    EXPECT_EQ(service.ApplyRTLfix(three, 10),
              shaped("ابتثجحخدذر ") + "\n" + shaped("سشصضطظعغفق ") + "\n" + shaped("كلمنهويابت"));
    EXPECT_EQ(service.ApplyRTLfix(three, 0), text::ToDisplayOrder(three));
    EXPECT_EQ(service.ApplyRTLfix("مرحبا\n\nشكرا", 20), shaped("مرحبا") + "\n\n" + shaped("شكرا"));
}

TEST_F(LanguageServiceTest, ALabelGetsAsManyLettersALineAsItsWidthTakes) {
    auto& label = Object::New("label", &UiRoot::New("UI")).Add<Label>();
    label.SetSize(600, 400);
    label.SetAlignment(TextAlignment::Left);
    EXPECT_EQ(service.HandleText("Hello", label, -1, 1), "Hello");
    EXPECT_EQ(label.Alignment(), TextAlignment::Left);

    const std::string text = "أهلا وسهلا بكم في المدينة الصغيرة على شاطئ البحر";
    const auto lines = [&](int most, float multiplier) {
        return text::Split(service.HandleText(text, label, most, multiplier), "\n").size();
    };
    const size_t natural = lines(-1, 0);
    EXPECT_EQ(label.Alignment(), TextAlignment::Right);
    EXPECT_EQ(lines(0, 1), natural);
    EXPECT_GT(lines(-1, 0.5f), natural);
    EXPECT_EQ(lines(60, 1), natural);
    EXPECT_GT(lines(12, 1), natural);
    label.SetOverflow(TextOverflow::Resize);
    EXPECT_EQ(lines(-1, 1), 1u);
}

}  // namespace
