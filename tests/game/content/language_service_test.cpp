#include "game/content/language_service.h"

#include "engine/text/text.h"
#include "engine/widgets/label.h"
#include "engine/widgets/ui_root.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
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
    EXPECT_EQ(service.GetAlignment("arabic"), 3);
    EXPECT_EQ(service.GetAlignment("Arabic"), 1);
    globals.Set("prefs.nativeLanguage", "klingon");
    EXPECT_EQ(service.GetCurrentLanguageCode(), "");
}

TEST_F(LanguageServiceTest, ALanguageMayHaveAFontOfItsOwn) {
    ShippedSheets shipped;
    shipped.AddFile("Fonts/Kufi.ttf", SOURCE_DIR "/assets/Fonts/NotoSansArabic-Regular.ttf");
    shipped.AddText("language_data", R"([{"id": "arabic", "code": "ar", "customFont": "Kufi", "fontType": "ttf"},
                                         {"id": "arabic", "code": "arz"}, {"id": "english", "code": "en"}])");
    service.Init();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("language_data has two languages arabic or arz"));
    globals.Set("prefs.nativeLanguage", "Arabic");
    EXPECT_NE(service.GetFontForCurrentLanguage(), nullptr);
    globals.Set("prefs.nativeLanguage", "English");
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
    EXPECT_EQ(service.ApplyRTLfix("ابتث «Go».\nGo on", 5), shaped("ابتث ") + "\n.«Go»\nGo on")
        << "an Arabic sentence ends at the left, whatever its words";
    EXPECT_EQ(service.ApplyRTLfix("قل «Yes, please. Thanks».", 17), " Yes, please.» " + shaped("قل") + "\n.«Thanks")
        << "an English one within it at the right";
    // Each of these counts for two.
    EXPECT_EQ(service.ApplyRTLfix("😀😀😀 ابت", 7), " 😀😀😀\n" + shaped("ابت"));
    EXPECT_EQ(service.ApplyRTLfix("😀😀😀 ابت", 10), shaped("😀😀😀 ابت"));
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
    for (const int width : {180, 200, 220, 240}) {
        label.SetSize(width, 400);
        EXPECT_EQ(lines(25, 1), lines(0, 1)) << "what has no room begins the next line, at width " << width;
    }
    label.SetOverflow(TextOverflow::Resize);
    EXPECT_EQ(lines(-1, 1), 1u);
}

TEST_F(LanguageServiceTest, LettersAreFoundInSyllablesAndBelowTheirMarks) {
    const std::pair<const char*, const char*> syllables[] = {
        {"한", "ㅎㅏㄴ"}, {"가", "ㄱㅏ"}, {"힣", "ㅎㅣㅎ"}, {"값 ok 7é", "ㄱㅏㅄ ok 7é"}, {"", ""}};
    for (const auto& [text, letters] : syllables) EXPECT_EQ(LanguageService::DecomposeSyllables(text), letters);
    const std::pair<const char*, const char*> marked[] = {
        {"Él está aquí, señor", "El esta aqui, senor"}, {"e\u0301", "e"}, {"한", "한"}, {"", ""}};
    for (const auto& [text, bare] : marked) EXPECT_EQ(LanguageService::RemoveDiacritics(text), bare);
}

class LanguageChoiceTest : public LanguageServiceTest {
public:
    LanguageChoiceTest() {
        shipped.AddText("language_data", R"([{"id": "english", "code": "en"}, {"id": "spanish", "code": "ES"}])");
        shipped.AddText("variations", R"({"mainPatches": ["m"], "variations": {"Localization": {
            "english": [{"patch": "en_adv", "sheetIDs": ["adv"]}], "spanish": [{"patch": "es_m", "sheetIDs": ["m"]}]}}})");
        shipped.AddSheets({{"es_m", R"({"strings": [{"id": "bye", "ES": "Adiós"}]})"}});
        service.Init();
        globals.Set("sheet.strings", Share(List<std::string>{"hi", "bye"}));
        globals.Set("sheet.strings.hi.en", "Hello");
        globals.Set("sheet.strings.hi.ES", "Hola");
        LoadingService::Instance().Show();
        LoadingService::Instance().Show();
    }
    std::string Text(const std::string& id) { return globals.Get<std::string>("sheet.strings." + id + ".text"); }
    Callback<void()> Noting(const std::string& what) {
        return Callback<void()>::Of([this, what] { notes.push_back(what); });
    }
    /// How often the loading screen is still shown.
    static int Shows() {
        int shows = 0;
        for (; LoadingService::Instance().visible(); ++shows) LoadingService::Instance().Hide();
        return shows;
    }

    ShippedSheets shipped;
    std::vector<std::string> notes;
};

TEST_F(LanguageChoiceTest, TextsFollowTheLanguage) {
    service.SetLanguage("Spanish");
    EXPECT_EQ(globals.Get<std::string>("prefs.nativeLanguage"), "Spanish");
    EXPECT_EQ(Text("hi"), "Hola");
    service.SetLanguage("english");
    EXPECT_EQ(Text("hi"), "Hello");
    globals.Set("sheet.strings.hi.en", "Hi");
    EXPECT_EQ(Text("hi"), "Hi");
    service.SetLanguage("klingon");
    EXPECT_EQ(Text("hi"), "");

    service.language("English");
    EXPECT_EQ(service.language(), "english");
    service.language("klingon");
    EXPECT_EQ(service.language(), "english");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                Contains("LanguageService: Tried to set language to unsupported language - klingon"));
}

TEST_F(LanguageChoiceTest, TheTableSaysWhichLanguagesThereAre) {
    service.SetSupportedLanguages({"Spanish", "klingon", "English", "spanish"});
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("LanguageService: Language data not found for klingon",
                                                        "LanguageService: Duplicate language found - spanish"));
    EXPECT_EQ(service.GetLanguages(), (Set<std::string>{"english", "spanish"}));
    EXPECT_TRUE(service.NativeLanguageSupport("ENGLISH"));
    EXPECT_EQ(service.GetFontTypeForCurrentLanguage(), "ttf");
}

TEST_F(LanguageChoiceTest, ApplyingALanguageCompletesWithAndWithoutPatches) {
    // Before the variations are known, as in a language that has no patches for the main sheet.
    service.SetLanguage("english");
    service.ApplyLanguage("", Noting("early"));
    EXPECT_THAT(notes, ElementsAre("early"));
    EXPECT_EQ(Shows(), 1);

    VariationService::Instance().LoadVariationFile();
    notes.clear();
    LoadingService::Instance().Show();
    service.ApplyLanguage("", Noting("english"));
    EXPECT_THAT(notes, ElementsAre("early", "english"));
    EXPECT_EQ(Shows(), 0);

    notes.clear();
    service.SetLanguage("spanish");
    LoadingService::Instance().Show();
    LoadingService::Instance().Show();
    service.ApplyLanguage("", Noting("spanish"));
    for (int i = 0; i < 100 && notes.empty(); ++i) app.Step();
    EXPECT_THAT(notes, ElementsAre("early", "english", "spanish"));
    EXPECT_EQ(Shows(), 1);
    EXPECT_EQ(Text("bye"), "Adiós");
    EXPECT_THAT(VariationService::Instance().patches(), ElementsAre("m", "es_m"));
}

TEST_F(LanguageChoiceTest, AChosenLanguageReachesContentThatIsLoaded) {
    VariationService::Instance().LoadVariationFile();
    Dispatcher::Instance().AddListener(LanguageEvent::APPLIED, Noting("applied"));
    // In another letter case than content has it.
    service.SetLanguage("Spanish");
    StepUntil(app, [&] { return !notes.empty(); });
    EXPECT_EQ(Text("bye"), "Adiós");
    service.SetLanguage("Spanish");
    StepUntil(app, [&] { return notes.size() > 1; });
    app.Run(0.2);
    EXPECT_THAT(notes, ElementsAre("applied", "applied"));
    EXPECT_THAT(VariationService::Instance().patches(), ElementsAre("m", "es_m"));
    EXPECT_EQ(Shows(), 2) << "whoever shows the loading screen hides it";
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Not(Contains(testing::HasSubstr("applied"))));
}

}  // namespace
