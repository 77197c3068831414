/*
 * Checks what the first-time menu model does when content is bad or absent, which questions it
 * asks, and what it waits for at sign-in. Each test writes what is already known into the globals,
 * calls one entry point of the model, then reads the log, the open pages or the speech address.
 * Questions gives the model bare pages to open and closes them one by one, so that a whole chain
 * of questions runs inside one call of Answer.
 */
#include "game/menus/ftm_model.h"

#include "engine/vendor/social_network.h"
#include "engine/video/full_screen_video.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/modules/loading_service.h"
#include "game/core/persistence/persist.h"
#include "game/learning/config_data_service.h"
#include "game/learning/prefs.h"
#include "game/services/permissions.h"
#include "game/speech/cobalt.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/popups/popup_manager_service.h"
#include "game/ui/ui_types.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST_F(GameTest, ABadActionInTheContentDoesNotKeepTheMenusFromLoading) {
    ConfigDataService::Instance().Add("newGameInitAction", "hello");
    FTMModel::Instance().Quit();
    // ElementsAre wants exactly these errors in this order. The last three come after the failed
    // action, so Quit went on to the scenes instead of stopping at it.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("\"hello\" can't be evaluated"), HasSubstr("Manager"),
                                                      HasSubstr("Map"), HasSubstr("FirstTimeMenu")));
}

TEST_F(GameTest, WithoutAnObjectivesSheetThePlayerIsToldInsteadOfWaiting) {
    ShippedSheets shipped;
    shipped.AddText("env", "");
    shipped.AddText("build_settings", "{}");
    shipped.AddText("language_data", "[]");
    // The patch list names a sheet that is not among those added above, so the start cannot get
    // everything it needs.
    shipped.AddText("variations", R"({"mainPatches": ["objectives"]})");
    // Shown twice, so that a single hide that only balances one Show would not satisfy the check
    // below.
    LoadingService::Instance().Show();
    LoadingService::Instance().Show();
    FTMModel::Instance().Start(Object::New("FirstTimeMenu_Root"));
    EXPECT_FALSE(LoadingService::Instance().visible());
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Fatal message!")));
}

TEST_F(GameTest, TheRecognizerThatAnswersFirstIsTakenWhileTheGameLoads) {
    HttpServer server;
    globals.Set("env.voiceServer", "http://127.0.0.1:1 " + server.Address(""));
    // Without this the test could pass with no switch at all: the first address in the list has to
    // be the one in use before anything answers.
    ASSERT_EQ(Cobalt::Instance().BaseUrl(), "http://127.0.0.1:1");
    FTMModel::Instance().Start(Object::New("FirstTimeMenu_Root"));
    StepUntil(app, [&] { return Cobalt::Instance().BaseUrl() == server.Address(""); });
    EXPECT_EQ(Cobalt::Instance().BaseUrl(), server.Address(""));
}

/// The pages that it asks for, in their order; each is answered at once.
struct Questions {
    // Doubled braces come out of Format as single ones. The name goes into the JSON as well,
    // because Answer finds a page by its object's name.
    Questions() {
        for (const char* name : {"LanguageSelectPopup", "Welcome", "GenderSelectPopup", "Permissions_AnonymizedData"})
            PopupFactoryService::Instance().RegisterPrefab(
                name,
                Template::Read(Format(R"({{"name": "{}", "components": [{{"type": "MenuView"}}]}})", name), name));
        UiRoot::New("Screen");
    }
    // Walks the names once, and closing a page lets the model open the next. A page that opened
    // ahead of its turn would be passed over, so the returned list proves the order as well as the
    // set.
    std::vector<std::string> Answer() {
        std::vector<std::string> asked;
        for (const char* name : {"LanguageSelectPopup", "Welcome", "GenderSelectPopup", "Permissions_AnonymizedData"})
            if (World::Instance().FindByName(name)) {
                asked.emplace_back(name);
                PopupManagerService::Instance().closePopup();
            }
        return asked;
    }
};

TEST_F(GameTest, OnlyWhatIsNotKnownIsAsked) {
    RegisterWidgetTypes();
    RegisterUiTypes();
    Questions questions;
    FTMModel& menu = FTMModel::Instance();
    // This value is the name of the page to open as the welcome screen, here one of those that
    // Questions registered.
    globals.Set("sheet.config.ftm_welcome_screen.value", std::string("Welcome"));
    menu.Step1();
    EXPECT_THAT(questions.Answer(), ElementsAre("LanguageSelectPopup", "Welcome", "GenderSelectPopup",
                                                "Permissions_AnonymizedData"));

    app.Step();
    SocialNetwork::StandIn().isLoggedIn = true;
    menu.Step1();
    EXPECT_THAT(questions.Answer(), testing::Not(Contains("Welcome")));
    // Signed out again, so that the missing welcome page in the next round is due to the emptied
    // sheet value and not to the login.
    SocialNetwork::StandIn().isLoggedIn = false;

    globals.Set("sheet.config.ftm_welcome_screen.value", std::string());
    for (const auto key : {Prefs::nativeLanguage, Prefs::gender, Prefs::skillLevel})
        globals.Set(key, std::string("known"));
    // A refusal counts as an answer too: the permission page must not come back after it.
    Permissions::PermissionDeclined(Permissions::PermissionTypes::ANONYMIZED_DATA);
    app.Step();
    menu.Step1();
    EXPECT_THAT(questions.Answer(), IsEmpty());
    // The flag overrides the known native language, but brings back that one page only.
    globals.Set("env.always_show_languages", true);
    menu.Step1();
    EXPECT_THAT(questions.Answer(), ElementsAre("LanguageSelectPopup"));
}

TEST_F(GameTest, TheFilmIsShownOnce) {
    globals.Set("env.playIntro", true);
    globals.Set(Prefs::nativeLanguage, std::string("Spanish"));
    for (const bool isFirst : {true, false}) {
        FTMModel::Instance().Quit();
        FullScreenVideo* film = World::Instance().FindFirst<FullScreenVideo>();
        EXPECT_EQ(film != nullptr, isFirst);
        // The first film must be gone before the second round, or FindFirst would find it again
        // and the test would fail for the wrong reason.
        if (film) DestroyNow(&film->object());
    }
}

TEST_F(GameTest, ARejectedSignInDoesNotPassTheRequiredOne) {
    RegisterWidgetTypes();
    RegisterUiTypes();
    Questions questions;
    globals.Set("env.requireLogin", true);
    FTMModel::Instance().Step2();
    // Writing the token is a change that the waiting step can notice, so this shows that it looks
    // at the value and not just at the change.
    globals.Set(Persist::ACCOUNT_TOKEN, std::string());
    EXPECT_THAT(questions.Answer(), IsEmpty());
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("token"));
    EXPECT_THAT(questions.Answer(), ElementsAre("GenderSelectPopup", "Permissions_AnonymizedData"));
    app.Step();
    // A listener left over from Step2 would ask the same questions a second time here.
    globals.Set(Persist::ACCOUNT_TOKEN, std::string("another"));
    EXPECT_THAT(questions.Answer(), IsEmpty()) << "nobody waits for it any more";
}

}  // namespace
