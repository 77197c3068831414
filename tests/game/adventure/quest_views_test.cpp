/*
 * Drives the quest icon and the list of steps through taps, idle events and the quest model, and
 * checks what the player sees. The fixture loads an adventure with four goals and then the quest
 * screen, and its helpers read badges, highlights and list items from the live objects. Both views
 * follow the shared quest model, so a test can open the list by finishing a step, by tapping the
 * icon, through the menu or by setting the flag directly. Items are replaced when the list is
 * refreshed, so the helpers pass over those already marked for removal.
 */
#include "engine/widgets/button.h"
#include "engine/widgets/layout/scroll_view.h"
#include "game/core/store/vars.h"
#include "game/learning/game_config_model.h"
#include "game/adventure/quest/quest_icon.h"
#include "game/adventure/quest/quest_model.h"
#include "game/adventure/quest/quest_status_view.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// The quest of an adventure with four goals, on its own screen.
class QuestViewsTest : public ScriptTest {
public:
    // The quest is loaded before its screen, and the short run gives the views time to appear.
    QuestViewsTest() {
        LoadSteps({"Order", "Ask", "Find", "Pay"});
        World::Instance().LoadAdditive("QuestUI").Drop();
        app.Run(0.1);
    }
    // Each name serves as both id and label. A test may call this again to swap the quest for a
    // longer one.
    void LoadSteps(const std::vector<std::string>& names) {
        Json sheet = Sheet("adv_breakfast");
        Json::Array goals, elements;
        for (const std::string& goal : names) {
            goals.emplace_back(Row{{"id", goal}, {"name_native", goal}});
            elements.emplace_back(
                Row{{"id", goal}, {"goal@Goals", goal}, {"action_name", "delay"}, {"param1", "1000"}});
        }
        sheet.At("Goals") = std::move(goals);
        sheet.At("ScriptElements") = std::move(elements);
        Load("adv", sheet);
    }

    // Gives null when there is no living icon. Badge() doesn't check for that, so it may be called
    // only while the icon is up.
    Object* Icon() {
        for (QuestIcon* icon : World::Instance().FindAll<QuestIcon>())
            if (!icon->IsDoomed()) return &icon->object();
        return nullptr;
    }
    /// Which badge the icon has; empty for none.
    std::string Badge() {
        for (const char* badge : {"New", "Updated", "Finished"})
            if (Icon()->Child(Format("Badges/{}", badge))->IsActiveSelf()) return badge;
        return "";
    }
    size_t Highlights() const { return TutorialService::Instance().highlights(HighlightStyle::ARROW).size(); }
    QuestStatusView& List() { return *World::Instance().FindByName("Quest_Root")->GetBelow<QuestStatusView>(true); }
    /// What the list shows: a mark for how far each step is, and its name.
    std::vector<std::string> Steps() {
        // The state is the part of the item's name before a question mark, or the whole name if
        // there is none. Together with the label this gives, for example, "Current Order".
        std::vector<std::string> steps;
        for (const Object* item : List().stepListGrid->object().Children())
            if (!item->IsDoomed())
                steps.push_back(item->Name().substr(0, item->Name().find('?')) + " " + item->GetBelow<Label>()->Text());
        return steps;
    }
    void TapOn(const Object& object) {
        // Corners 0 and 2 lie opposite each other, so the middle is half their sum. The factor
        // holds both this halving and the change to the units of Tap.
        const auto corners = object.Get<Widget>()->Corners();
        const Vec3 middle = (corners[0] + corners[2]) * 180;
        Tap({middle.x, middle.y});
        // Lets whatever the tap set off play out before the test looks at it.
        app.Run(0.5);
    }
    // Counts living items only, so the index agrees with Steps(). An index past the end throws.
    Object& Step(size_t index) {
        std::vector<Object*> items;
        for (Object* item : List().stepListGrid->object().Children())
            if (!item->IsDoomed()) items.push_back(item);
        return *items.at(index);
    }

    QuestModel& quests = QuestModel::Instance();
};

// Follows the icon through one round: it appears as "New" with an arrow, a tap swaps it for the
// list and counts as having seen the progress, and closing the list brings it back without a
// badge.
TEST_F(QuestViewsTest, TheIconTellsNewsAndOpensTheList) {
    EXPECT_FALSE(Icon());
    quests.SetQuestIconVisible(true);
    ASSERT_TRUE(Icon());
    EXPECT_EQ(Badge(), "New");
    EXPECT_EQ(Highlights(), 1u);
    app.Run(0.5);

    TapOn(*Icon());
    EXPECT_TRUE(quests.questStatusVisible() && List().Showing());
    EXPECT_FALSE(quests.questIconVisible());
    EXPECT_EQ(Highlights(), 0u);
    EXPECT_TRUE(globals.Get<bool>(Vars::Quest::CURRENT_PROGRESS_VIEWED));
    EXPECT_THAT(Steps(), ElementsAre("Current Order", "NotStarted Ask", "NotStarted Find", "NotStarted Pay"));

    TapOn(List().closeButton->object());
    EXPECT_FALSE(List().Showing());
    ASSERT_TRUE(Icon());
    EXPECT_EQ(Badge(), "") << "the player has seen it";
    // Kept to show that idling changes the icon in place. The second round does the same to an
    // icon that already says "Updated".
    const Object* icon = Icon();
    for (int i = 0; i < 2; ++i) {
        dispatcher.Dispatch(BramblewickEvent::UI_IDLE);
        EXPECT_EQ(Badge(), "Updated") << "who does nothing is shown it again";
        EXPECT_EQ(Highlights(), 1u);
        EXPECT_EQ(Icon(), icon) << "and may have the focus there";
        app.Run(0.1);
    }

    // Once hidden, nothing calls for a look.
    quests.SetQuestIconVisible(false);
    // The same event that brought the arrow back above must do nothing for a hidden icon.
    dispatcher.Dispatch(BramblewickEvent::UI_IDLE);
    EXPECT_EQ(Highlights(), 0u);
}

TEST_F(QuestViewsTest, WhileThePlayerLearnsSomethingElseThereIsOnlyTheBadge) {
    // Set before the icon appears, so that the arrow never comes up beside the other tutorial.
    globals.Set("runtime.touchtag.enabled", "Tutorial");
    quests.SetQuestIconVisible(true);
    EXPECT_EQ(Badge(), "New");
    EXPECT_EQ(Highlights(), 0u);
}

// Completing "Order" opens the list by itself with "Ask" as the current step. A tap on "Find",
// whose turn hasn't come, neither starts it nor closes the list.
TEST_F(QuestViewsTest, AStepThatIsOpenIsPlayed) {
    quests.getActiveQuestStep("Order")->completeAndAdvance();
    app.Run(0.5);
    EXPECT_THAT(Steps(), ElementsAre("Completed Order", "Current Ask", "NotStarted Find", "NotStarted Pay"));
    TapOn(Step(2));
    EXPECT_TRUE(List().Showing()) << "it isn't the turn of this one";

    // Both items are fetched while the list is open. The later tap on "Order" hits its old place,
    // where a closed list must no longer react.
    const Object& ask = Step(1);
    const Object& order = Step(0);
    TapOn(ask);
    EXPECT_FALSE(List().Showing());
    EXPECT_EQ(model.activeGoal()->id(), "Ask");
    TapOn(order);
    EXPECT_EQ(model.activeGoal()->id(), "Ask");
}

// The list is opened during a talk and stays open when the talk ends, so its steps have to change
// under the player's eyes. Closing it must leave the icon's flag as the talk or its end has set
// it: on after the end of the first talk, off during the second.
TEST_F(QuestViewsTest, AListThatATalkHasOpenedFollowsItsEndAndGivesTheFlagBack) {
    model.SetActiveGoal(model.getGoalByID("Order"));
    MenuService::Instance().Show("goals");
    app.Run(0.5);
    ASSERT_TRUE(List().Showing());
    EXPECT_THAT(Steps(), Contains("Current Order"));
    model.CompleteScriptElement(false);
    app.Run(0.5);
    ASSERT_TRUE(List().Showing() && !model.activeGoal());
    EXPECT_TRUE(quests.questIconVisible());
    EXPECT_EQ(Highlights(), 0u) << "nobody needs to be shown the way to an open list";
    EXPECT_THAT(Steps(), ElementsAre("Completed Order", "Current Ask", "NotStarted Find", "NotStarted Pay"));
    TapOn(List().closeButton->object());
    EXPECT_FALSE(List().Showing());
    EXPECT_TRUE(quests.questIconVisible());

    model.SetActiveGoal(model.getGoalByID("Ask"));
    // A talk runs without the icon, so the flag is off before the list opens and has to be off
    // again after it closes.
    quests.SetQuestIconVisible(false);
    MenuService::Instance().Show("goals");
    app.Run(0.5);
    TapOn(List().closeButton->object());
    EXPECT_FALSE(quests.questIconVisible()) << "a talk has none";
}

TEST_F(QuestViewsTest, ANewPlayerSeesWhichStepIsUnderWay) {
    quests.showGoalStatusAsGreyUntilAGoalisComplete = true;
    quests.SetQuestStatusVisible(true);
    app.Run(0.5);
    // Fetches the item on each call, because showing the list may have replaced it.
    const auto colour = [&] { return *Step(0).Get<Button>()->normal; };
    const Color usual = colour();
    // Starts the first step, which also closes the list, so it has to be shown again to see the
    // new colour.
    TapOn(Step(0));
    quests.SetQuestStatusVisible(true);
    EXPECT_EQ(colour(), Color::Hex(0xDCECF0));
    EXPECT_EQ(List().closeButton->normal, Color::White()) << "it doesn't look as if it were off";
    // The flag is changed while the list is hidden, and the next showing must bring the usual
    // colour back.
    quests.SetQuestStatusVisible(false);
    quests.showGoalStatusAsGreyUntilAGoalisComplete = false;
    quests.SetQuestStatusVisible(true);
    EXPECT_EQ(colour(), usual);
}

TEST_F(QuestViewsTest, TheListOpensJustBeforeTheFirstOpenStepAndScrollsFromAnywhere) {
    const auto* scroll = List().stepListGrid->object().GetAbove<ScrollView>();
    // Hides the list first, so that showing it sets the position anew, and then waits until it has
    // settled.
    const auto open = [&] {
        quests.SetQuestStatusVisible(false);
        quests.SetQuestStatusVisible(true);
        app.Run(1);
    };
    // The window shows four.
    LoadSteps({"Order", "Ask", "Find", "Pay", "Eat", "Drink", "Leave"});
    // Done out of turn, the last step must not pull the list down: "Order" is still the first open
    // one and the offset stays 0.
    quests.getActiveQuestStep("Leave")->completeAndAdvance();
    open();
    EXPECT_NEAR(scroll->Offset().y, 0, 1) << "what is to be done is at the top";
    // Now "Find" at index 2 is the first open step. The list starts one row before it, at "Ask",
    // which is an offset of one cell height.
    for (const char* step : {"Order", "Ask"}) quests.getActiveQuestStep(step)->completeAndAdvance();
    open();
    const float height = List().stepListGrid->cellHeight;
    EXPECT_NEAR(scroll->Offset().y, height, 1) << "the one that was just done is seen too";

    // "Pay" isn't open yet.
    const auto corners = Step(3).Get<Widget>()->Corners();
    const Vec3 middle = (corners[0] + corners[2]) * 180;
    Press({middle.x, middle.y});
    // Drags by 100 in ten moves, starting on a step that can't be played. The list must still
    // follow by more than 50.
    for (int i = 1; i <= 10; ++i) Move({middle.x, middle.y - float(i) * 10});
    EXPECT_LT(scroll->Offset().y, height - 50);
    Release({middle.x, middle.y - 100});

    // With these all seven are done. As the window shows four, three rows are left to scroll, and
    // the list must be more than two rows down.
    for (const char* step : {"Find", "Pay", "Eat", "Drink"}) quests.getActiveQuestStep(step)->completeAndAdvance();
    open();
    EXPECT_GT(scroll->Offset().y, 2 * height) << "the last one was just done";
}

TEST_F(QuestViewsTest, AListWithoutItsPartsStaysAway) {
    // Added bare, without a close button or a grid. It has to report that once and then ignore the
    // flag, since trying to show itself would reach for parts that aren't there.
    auto& list = Object::New("List", &root).Add<QuestStatusView>();
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Error),
                testing::Contains("Must provide a close button reference to QuestStatusView"));
    quests.SetQuestStatusVisible(true);
    EXPECT_FALSE(list.Showing());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

}  // namespace
