/*
 * Exercises the tester tools from the model up to their screens: passwords, the staging choice,
 * the unlocking of all content, the hidden menu and the overlay. The fixture puts a recorder in
 * place of web analytics and listens for the change event, so a test can compare the model's state
 * with what was announced and what was reported. The hidden menu hands typed text to the same
 * model, and the overlay follows that model's visibility switch.
 */
#include "engine/files/preferences.h"
#include "game/core/env_model.h"
#include "game/core/persistence/persistence_model.h"
#include "game/devtools/qa/active_adv_info_view.h"
#include "game/devtools/qa/secrect_qa_menu_view.h"
#include "game/services/qa_model.h"
#include "game/ui/menus/menu_service.h"
#include "tests/game/devtools/devtools_support.h"
#include "tests/support/silent_analytics.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

class QATest : public DevtoolsTest {
public:
    // Keeps user attributes only, as name=value in order of arrival; everything else is left to
    // the silent base.
    struct Reports : SilentAnalytics {
        void UpdateUser(const std::string& attribute, const std::string& value) override {
            all.push_back(attribute + "=" + value);
        }
        std::vector<std::string> all;
    };
    QATest() {
        // The environment model is made first, so that nothing it sets up at its start can replace
        // the flag set next.
        EnvModel::Instance();
        globals.Set("env.useAnalytics", true);
        AllAnalyticsServices::Instance().analyticsWeb = reports;
        dispatcher.AddListener(QAModelEvents::ALLOW_QA_TOOLS_CHANGED,
                               Callback<void(bool)>::Of([this](bool on) { allowed.push_back(on); }));
    }
    std::shared_ptr<Reports> reports = std::make_shared<Reports>();
    // Members are initialized before the constructor body, so the model exists before the listener
    // is added, and an event sent while it is created would not be in allowed.
    QAModel& model = QAModel::Instance();
    std::vector<bool> allowed;
};

TEST_F(QATest, EachPasswordOpensTheToolsAndNothingElseDoes) {
    // Nothing, a capital letter in front and a space behind are all refused: the comparison is
    // exact.
    for (const char* wrong : {"", "Quixoticpebbletune", "quixoticpebbletune "}) model.UnlockQA(wrong);
    EXPECT_FALSE(model.allowQATools);
    EXPECT_THAT(allowed, ElementsAre());
    // Each success is announced, even when the tools are already open, hence two entries.
    for (int i = 0; i < 2; ++i) model.UnlockQA("quixoticpebbletune");
    EXPECT_THAT(allowed, ElementsAre(true, true));
    EXPECT_THAT(reports->all, ElementsAre());
    model.UnlockQA("grovewhistlepoker");
    model.UnlockQA("wrong");
    EXPECT_TRUE(model.allowQATools);
    // Only the second password marks the user as internal. A wrong one afterwards neither closes
    // the tools nor adds a report.
    EXPECT_THAT(reports->all, ElementsAre("SOURCE=internal"));
}

TEST_F(QATest, AnEmptySettingIsNoPassword) {
    // With both settings empty, an empty entry would equal them, and it must still be refused. The
    // usual password fails as well, because passwords are taken from these settings.
    for (const char* setting : {"env.qaPassword", "env.qaInternalPassword"}) globals.Set(setting, "");
    model.UnlockQA("");
    model.UnlockQA("quixoticpebbletune");
    EXPECT_FALSE(model.allowQATools);
}

TEST_F(QATest, TheStagingChoiceWaitsForTheNextStart) {
    int told = 0;
    dispatcher.AddListener(QAModelEvents::FORCE_STAGING_CHANGED, Callback<void()>::Of([&] { ++told; }));
    model.SetStagingManifest(1);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(model.ForceStagingManifest);
    // A second model stands for the next start: the running one announces the choice but keeps its
    // old value, and the new one reads the stored choice in Begin.
    QAModel next;
    next.Begin();
    EXPECT_TRUE(next.ForceStagingManifest);
}

TEST_F(QATest, AllLocksGoAndComeBack) {
    // The first toggle opens everything and the second closes it; the global and the main save
    // must agree both times.
    for (const bool open : {true, false}) {
        model.ToggleUnlockAllLevelsAndGoals();
        EXPECT_EQ(globals.Get<bool>("progress.QA.unlock_all"), open);
        EXPECT_EQ(PersistenceModel::main().no_locks(), open);
    }
}

TEST_F(QATest, TheHiddenMenuClosesWhateverWasTyped) {
    Object& menu = Open("SecretQa");
    auto& view = *menu.Get<SecrectQaMenuView>();
    EXPECT_FALSE(view.Showing());
    // The refused entry has to come first, because the model stays unlocked after the right one.
    // The menu must close and empty its field in both cases.
    for (const auto& [typed, opens] : {std::pair("", false), {"quixoticpebbletune", true}}) {
        MenuService::Instance().Show("secret_qa");
        EXPECT_TRUE(view.Showing());
        view.input->SetText(typed);
        // The field takes the focus before Enter is pressed, so that the key reaches it.
        view.input->SetFocused(true);
        Key(engine::Key::Enter);
        app.Run(0.5);
        EXPECT_FALSE(view.Showing());
        EXPECT_EQ(view.input->Text(), "");
        EXPECT_EQ(model.allowQATools, opens);
    }
    MenuService::Instance().Show("secret_qa");
    // A click beside the menu closes it too, without any entry.
    Click(menu, "Out/In/Scrim");
    app.Run(0.5);
    EXPECT_FALSE(view.Showing());
}

TEST_F(QATest, TheOverlaySaysWhatIsPlayed) {
    // The overlay is part of a scene and not a template, so it is loaded into the world and found
    // by name.
    World::Instance().LoadAdditive("QA_UI").Drop();
    app.Step();
    const Object& view = *World::Instance().FindByName("ActiveAdventure");
    const Object& plate = At(view, "Plate");
    EXPECT_FALSE(plate.IsActive());
    auto& played = QAUIInterfaceModel::Instance();
    // An empty text and a missing one differ: the empty activity is shown as empty, while values
    // that are not set read (N/A).
    played.SetActivityID("");
    played.SetGoalID("find_sam");
    model.SetQaUIVisible(true);
    EXPECT_TRUE(plate.IsActive());
    const auto texts = [&] {
        return std::vector{TextOf(plate, "Activity"), TextOf(plate, "Mode"), TextOf(plate, "Goal")};
    };
    EXPECT_THAT(texts(), ElementsAre("", "(N/A)", "find_sam"));
    played.SetGoalID(std::nullopt);
    played.SetModType("NORMAL");
    // No frame runs between the changes and this check, so the overlay must follow its model at
    // once.
    EXPECT_THAT(texts(), ElementsAre("", "NORMAL", "(N/A)"));
    model.SetQaUIVisible(false);
    // Hiding takes a moment, unlike showing, which is checked without a wait.
    app.Run(0.5);
    EXPECT_FALSE(plate.IsActive());
}

}  // namespace
