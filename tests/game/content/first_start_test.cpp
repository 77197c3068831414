// The sample course as a player gets it: fetched at the first start, on the device from then on, in each language.
#include <algorithm>

#include "engine/assets/bundle.h"
#include "engine/assets/resources.h"
#include "game/content/downloads/content_manifest.h"
#include "game/content/language_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/env_model.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/globals_tsv.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// One start of the game as it ships, with the loading screen up until the content is there.
class Start : public GameTest {
public:
    void TestBody() override {}

    /// Without a host, as the settings have it.
    explicit Start(const std::string& data, const std::string& host = {}) {
        Files::Instance().SetPersistent(data);
        EnvModel::Instance();
        if (!host.empty()) globals.Set("env.assetHost", host);
        LoadingService::Instance().Show();
        const auto note = [this](const char* end) {
            return Callback<void()>::Of([this, end] { ends.emplace_back(end); });
        };
        manifest.OnContentReady.Add(note("ready"));
        manifest.OnContentReady.Add(Bind<&LoadingService::Hide>(&LoadingService::Instance()));
        manifest.OnContentError.Add(note("error"));
        globals.AddListener("content.progress",
                            Callback<void(float)>::Of([this](float value) { progress.push_back(value); }));
        manifest.Initialize();
    }
    void StepToEnd() {
        ends.clear();
        StepUntil([&] { return !ends.empty(); });
    }
    void StepUntil(const std::function<bool()>& isDone) { ::StepUntil(app, isDone, 60, 0.1); }

    ContentManifest& manifest = ContentManifest::Instance();
    std::vector<std::string> ends;
    std::vector<float> progress;
};

class FirstStartTest : public testing::Test {
public:
    FirstStartTest() { Open(); }
    void Open() {
        server = std::make_unique<HttpServer>();
        server->Serve(BINARY_DIR "/generated/downloads");
        host = server->Address("");
    }
    TemporaryFolder data;
    std::unique_ptr<HttpServer> server;
    std::string host;
};

TEST_F(FirstStartTest, TheCourseIsFetchedOnceAndThenOpensWithoutAServer) {
    {
        Start first(data.Path(), host);
        EXPECT_FALSE(first.manifest.Ready());
        EXPECT_TRUE(first.manifest.FirstTimeDownload());
        first.manifest.Load();
        EXPECT_TRUE(LoadingService::Instance().visible());
        first.StepToEnd();
        EXPECT_THAT(first.ends, ElementsAre("ready")) << first.manifest.ErrorMessage();
        EXPECT_FALSE(LoadingService::Instance().visible());
        EXPECT_TRUE(std::ranges::is_sorted(first.progress));
        EXPECT_FLOAT_EQ(first.progress.back(), 1);
        EXPECT_THAT(server->Requests(), SizeIs(1));
    }
    server.reset();
    Start second(data.Path(), host);
    EXPECT_TRUE(second.manifest.Ready());
    for (const auto& [id, record] : second.manifest.manifest()->bundles)
        EXPECT_THAT(Bundle::Open(second.manifest.GetAssetBundlePath(id))->Names(), testing::Not(IsEmpty())) << id;
    const auto sheets = Bundle::Open(BINARY_DIR "/generated/bundles/sheets.bundle");
    EXPECT_EQ(sheets->Load<std::string>("config/objectives"),
              Files::Read(SOURCE_DIR "/assets/course/config/objectives.json"));
}

TEST_F(FirstStartTest, AServerThatGoesAwayInTheMiddleIsToldAndTheNextStartBeginsAnew) {
    std::string path;
    {
        Start start(data.Path(), host);
        path = "/win/" + start.manifest.GetRequiredFile();
        const std::string course = *Files::Read(BINARY_DIR "/generated/downloads" + path);
        server->On(path, {.body = course, .hangs = true, .cut = course.size() / 2});
        start.manifest.Load();
        start.StepUntil([&] { return start.manifest.Progress() > 0.4; });
        server.reset();
        // While it goes, and when it isn't there at all.
        for (int attempt = 0; attempt < 2; ++attempt) {
            start.StepToEnd();
            EXPECT_THAT(start.ends, ElementsAre("error"));
            EXPECT_TRUE(start.manifest.NetworkError());
            EXPECT_NE(start.manifest.ErrorMessage(), "");
            EXPECT_TRUE(LoadingService::Instance().visible());
            start.manifest.Retry();
        }
    }
    Open();
    Start next(data.Path(), host);
    EXPECT_FALSE(next.manifest.Ready());
    next.manifest.Load();
    next.StepToEnd();
    EXPECT_THAT(next.ends, ElementsAre("ready"));
}

TEST_F(FirstStartTest, TheGameComesWithItsCourse) {
    Start start(data.Path());
    start.manifest.Load();
    start.StepToEnd();
    EXPECT_THAT(start.ends, ElementsAre("ready"));
    EXPECT_THAT(server->Requests(), IsEmpty());
}

class CourseLanguagesTest : public GameTest {
public:
    CourseLanguagesTest() {
        GlobalsTSV::LoadTSV("sheet.strings", *Resources::Instance().LoadText("mainStrings"));
        service.Init();
        service.RedirectStrings();
    }
    std::string Text(const std::string& id) { return globals.Get<std::string>("sheet.strings." + id + ".text"); }
    LanguageService& service = LanguageService::Instance();
};

struct LanguageTexts {
    const char* language;
    /// Of the interface, and of the course.
    const char* yes;
    const char* adventure;
};
constexpr LanguageTexts kTexts[] = {
    {"English", "Yes", "Hello, Longpond!"},   {"Spanish", "Sí", "¡Hola, Longpond!"},
    {"Portuguese", "Sim", "Olá, Longpond!"},  {"French", "Oui", "Salut, Longpond\u00A0!"},
    {"Arabic", "نعم", "مرحبًا يا لونغبوند!"}, {"Korean", "예", "안녕, 롱폰드!"},
    {"Japanese", "はい", "やあ、ロングポンド！"}};

TEST_F(CourseLanguagesTest, TheInterfaceSwitchesBetweenAllLanguagesAlsoOnceContentIsLoaded) {
    EXPECT_THAT(service.GetLanguages(), SizeIs(std::size(kTexts)));
    // Until somebody chose one.
    EXPECT_EQ(Text("yes_button"), "Yes");
    for (const bool withContent : {false, true}) {
        if (withContent)
            GlobalsJSONX::LoadJSON("sheet", *Files::Read(SOURCE_DIR "/assets/course/config/objectives.json"));
        for (const auto& [language, yes, adventure] : kTexts) {
            service.SetLanguage(language);
            EXPECT_EQ(Text("yes_button"), yes);
            EXPECT_EQ(globals.Get<int>("prefs.nativeTextAlignment") == 3, language == std::string("Arabic"));
            EXPECT_EQ(Text("name_new_user_adv"), withContent ? "Hello, Longpond!" : "");
        }
    }
}

TEST_F(CourseLanguagesTest, ContentIsBroughtIntoEachLanguage) {
    VariationService::Instance().LoadVariationFile();
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    int applied = 0;
    for (const auto& [language, yes, adventure] : kTexts) {
        service.SetLanguage(language);
        service.ApplyLanguage(language, Callback<void()>::Of([&] { ++applied; }));
        ::StepUntil(app, [&] { return applied > 0; });
        applied = 0;
        EXPECT_EQ(Text("name_new_user_adv"), adventure);
        EXPECT_EQ(Text("yes_button"), yes);
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

}  // namespace
