/*
 * Plays through the popups that ask the player for something: a rating, a letter, an address for
 * the mailing list, or a challenge. The tests open a popup by name, work its widgets as a player
 * would, let time run and then look at the page shown, the requests sent and the links opened. The
 * fixture's reply decides how the server answers, so it is set ahead of the click or the wait it
 * is meant for. Since popups close themselves when they are done, a lookup by name that finds
 * nothing is often the proof of success.
 */
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/render/render_types.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "game/core/console/console_service.h"
#include "game/learning/activities/objectives_model.h"
#include "game/services/customer_engagement.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/ui_types.h"
#include "tests/game/services/services_support.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class EngagementTest : public ServicesTest {
public:
    // The types are registered before the screen and the popups are built. The list's address is a
    // setting like those of the sheet, and the sign-up is made available as a console command.
    EngagementTest() {
        RegisterRenderTypes();
        RegisterWidgetTypes();
        RegisterUiTypes();
        UiRoot::New("Screen");
        globals.Set("sheet.config.mailing_list_url.value", std::string("http://localhost/mail"));
        ConsoleService::Instance().Register(
            "mail_list", Callback<void()>::Of([] { CustomerEngagement::Instance().SubscribeToMailingList(); }));
    }
    // Gives null if the popup isn't there after half a second, which one test below expects. The
    // others check for it before they go on, as At needs a real popup. An error logged while
    // opening fails the test here.
    Object* Open(const std::string& name) {
        PopupFactoryService::Instance().ShowPopup(name);
        app.Run(0.5);
        EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
        return World::Instance().FindByName(name);
    }
    // Paths start below the page that the popups share. The child has to exist, as the pointer is
    // followed without a look.
    static Object& At(const Object& popup, const std::string& path) { return *popup.Child("Out/In/Page/" + path); }
    /// Gives stars on the first page of "ReviewPopup" and goes on.
    void Rate(const Object& popup, float stars) {
        // The bar counts from 0 to 1, so 4 stars are 0.8. The step after the click gives the popup
        // time to change its page.
        At(popup, "Review/Well/Stars").Get<ProgressBar>()->SetValue(stars / 5);
        At(popup, "Review/Buttons/Confirm/Ticket").Get<Button>()->Click();
        app.Step(0.02);
    }
};

TEST_F(EngagementTest, SomeStarsAskForALetterAndAllOfThemForAReview) {
    Object* popup = Open("ReviewPopup");
    ASSERT_TRUE(popup);
    // No stars is no rating: the button stays disabled and the click leads nowhere.
    Rate(*popup, 0);
    EXPECT_TRUE(At(*popup, "Review").IsActive());
    EXPECT_FALSE(At(*popup, "Review/Buttons/Confirm/Ticket").Get<Button>()->IsEnabled());
    // By keys, as they are seen.
    for (int star = 0; star < 4; ++star) At(*popup, "Review/Well/Stars").Get<TouchTarget>()->OnKey(Key::Right);
    // No Enter is pressed before this: the four stars reached with the arrow keys are what the
    // button takes, as the rating in the request shows.
    At(*popup, "Review/Buttons/Confirm/Ticket").Get<Button>()->Click();
    app.Step(0.02);
    ASSERT_FALSE(At(*popup, "Review").IsActive());
    ASSERT_TRUE(At(*popup, "Feedback").IsActive());
    At(*popup, "Feedback/Letter").Get<InputField>()->SetText("More ponds");
    At(*popup, "Feedback/Buttons/Confirm/Ticket").Get<Button>()->Click();
    app.Run(1);
    ASSERT_THAT(requests, SizeIs(1));
    // The two words are looked for apart, so the test doesn't depend on how the space between them
    // is encoded.
    EXPECT_THAT(requests[0].body, AllOf(HasSubstr("&rating=4&"), HasSubstr("More"), HasSubstr("ponds")));
    EXPECT_FALSE(World::Instance().FindByName("ReviewPopup"));
    EXPECT_THAT(Device::Instance().OpenedLinks(), IsEmpty());

    popup = Open("ReviewPopup");
    ASSERT_TRUE(popup);
    Rate(*popup, 5);
    app.Run(1);
    // Five stars open a link and send no letter: the one request is still that of the first popup.
    EXPECT_THAT(Device::Instance().OpenedLinks(), SizeIs(1));
    EXPECT_THAT(requests, SizeIs(1));
    EXPECT_FALSE(World::Instance().FindByName("ReviewPopup"));
}

TEST_F(EngagementTest, WithoutAStoreAllStarsLeadToTheLetterToo) {
    // The address of the review is what makes five stars special. Without it they lead to the
    // letter, which can also be sent empty.
    EnvModel::Instance().reviewURL.clear();
    Object* popup = Open("ReviewPopup");
    ASSERT_TRUE(popup);
    Rate(*popup, 5);
    EXPECT_TRUE(At(*popup, "Feedback").IsActive());
    At(*popup, "Feedback/Buttons/Confirm/Ticket").Get<Button>()->Click();
    app.Run(1);
    ASSERT_THAT(requests, SizeIs(1));
    EXPECT_THAT(requests[0].body, HasSubstr("&rating=5&"));
    EXPECT_THAT(Device::Instance().OpenedLinks(), IsEmpty());
}

TEST_F(EngagementTest, AStarIsGivenByAFingerAnywhereOnItAndByKeys) {
    Screen::Instance().Resize(1280, 720);
    Object* popup = Open("ReviewPopup");
    ASSERT_TRUE(popup);
    Object& stars = At(*popup, "Review/Well/Stars");
    Slider& rating = *stars.Get<Slider>();
    const Rect bar = stars.Get<Widget>()->LocalRect();
    // A star is a fifth of the bar and counts from its left edge on. 0.63 of the bar is 3.15 stars
    // and gives 4, where rounding to the nearest would give 3.
    for (const auto& [along, count] : {std::pair{0.03f, 1}, {0.63f, 4}, {0.7f, 4}, {0.77f, 4}, {0.97f, 5}}) {
        const Vec3 at = stars.ToWorld({bar.x + along * bar.width, bar.Center().y, 0});
        // Touches come in pixels from a corner, while the screen's own coordinates start in its
        // middle, hence half of 1280 by 720 is added.
        const Vec2 pixel = World::Instance().FindByName("Screen")->ToLocal(at).XY() + Vec2{640, 360};
        for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
            Input::Instance().FeedTouch({0, phase, pixel});
            app.Step(0.02);
        }
        EXPECT_NEAR(rating.Value() * 5, count, 0.01f) << along;
    }
    const auto isLit = [&](const char* star) { return stars.Child(star)->Child("Full")->Get<Widget>()->IsEnabled(); };
    // The last touch left five stars, so two steps to the left make three. The stars' names count
    // from one: Star3 is the last one lit.
    for (const Key key : {Key::Left, Key::Left}) rating.OnKey(key);
    app.Step();
    EXPECT_TRUE(isLit("Star3") && !isLit("Star4")) << "what Enter would give";
    rating.OnKey(Key::Enter);
    EXPECT_NEAR(rating.Value() * 5, 3, 0.01f);
}

TEST_F(EngagementTest, WordsThatTakeTwoLinesLieOnNothing) {
    // The texts are set before the popup opens, and the narrow screen below makes the long ones
    // wrap.
    for (const auto& [id, text] : {std::pair{"feedback_title", "Are you having a good time on your journey?"},
                                   {"skip_button", "Pas maintenant"}, {"send_button", "Envoyer"}})
        globals.Set("sheet.strings." + std::string(id) + ".text", std::string(text));
    Screen::Instance().Resize(420, 860);
    Object* popup = Open("ReviewPopup");
    ASSERT_TRUE(popup);
    // Takes the parts from top to bottom. The lower edge of one (corner 0) may not lie below the
    // upper edge of the next (corner 1), with a little room for rounding. It compares neighbours,
    // so a part left out of the list goes unnoticed. The wait lets the layout settle after a
    // change of page.
    const auto expectInOrder = [&](std::vector<std::string> parts) {
        app.Run(0.2);
        for (size_t i = 1; i < parts.size(); ++i)
            EXPECT_GE(At(*popup, parts[i - 1]).Get<Widget>()->Corners()[0].y + 0.001f,
                      At(*popup, parts[i]).Get<Widget>()->Corners()[1].y)
                << parts[i];
    };
    const std::string title = "Content/Words/Texts/Message";
    expectInOrder({title, "Review/Well", "Review/Buttons/Cancel", "Review/Buttons/Confirm"});
    Rate(*popup, 4);
    expectInOrder({title, "Feedback/Line", "Feedback/Well", "Feedback/Letter", "Feedback/Buttons/Cancel",
                   "Feedback/Buttons/Confirm"});
}

TEST_F(EngagementTest, TheMailingListsPageGoesWithTheSignUp) {
    Object* popup = Open("MailingListPopup");
    ASSERT_TRUE(popup);
    At(*popup, "Content/Address").Get<InputField>()->SetText("marisol@example.com");
    // A refusal with a reason shows that reason and leaves the popup open. The address outlives
    // closing it, so the second try needs no typing.
    reply = {.status = 400, .body = R"({"error": "Who is that?"})"};
    At(*popup, "Content/Buttons/Confirm/Ticket").Get<Button>()->Click();
    app.Run(0.5);
    EXPECT_EQ(At(*popup, "Content/Answer/error").Get<Label>()->Text(), "Who is that?");
    popup->Get<BaseMenuView>()->Close();
    app.Run(0.5);
    popup = Open("MailingListPopup");
    ASSERT_TRUE(popup);
    EXPECT_EQ(At(*popup, "Content/Address").Get<InputField>()->Text(), "marisol@example.com") << "to go on with";
    reply = {.status = 200};
    At(*popup, "Content/Buttons/Confirm/Ticket").Get<Button>()->Click();
    app.Run(0.5);
    EXPECT_FALSE(World::Instance().FindByName("MailingListPopup"));
    ASSERT_THAT(requests, SizeIs(2));
    EXPECT_THAT(requests[1].body, AllOf(HasSubstr("marisol"), HasSubstr("&list=cross_promo")));
    // Open gives null here because the earlier success is remembered.
    EXPECT_FALSE(Open("MailingListPopup")) << "who is on the list isn't asked again";
}

TEST_F(EngagementTest, WithoutAnAnswerTheMailingListsPageSaysSo) {
    globals.Set("sheet.strings.operation_failed_retry_popup_default_msg.text", std::string("That didn't work."));
    Object* popup = Open("MailingListPopup");
    ASSERT_TRUE(popup);
    const Object& ticket = At(*popup, "Content/Buttons/Confirm/Ticket");
    // One place for the answer with a child for each state: "default" while waiting, "True" once
    // the tries are used up.
    const Object& waiting = At(*popup, "Content/Answer/submitting");
    reply = {.error = "no connection"};
    ticket.Get<Button>()->Click();
    EXPECT_FALSE(waiting.IsActive()) << "there is no address yet";
    At(*popup, "Content/Address").Get<InputField>()->SetText("marisol@example.com");
    ticket.Get<Button>()->Click();
    app.Run(1);
    EXPECT_TRUE(waiting.Child("default")->IsActive());
    app.Run(1);
    // These are three tries for one address; the click without an address sent nothing. After one
    // second the tries were still going on, after two they had ended.
    EXPECT_THAT(TakeRequests(), SizeIs(3));
    EXPECT_FALSE(waiting.Child("default")->IsActive());
    ASSERT_TRUE(waiting.Child("True")->IsActive());
    EXPECT_EQ(waiting.Child("True")->Get<Label>()->Text(), "That didn't work.");
    ticket.Get<Button>()->Click();
    EXPECT_TRUE(waiting.Child("default")->IsActive());
    // The click before this is still under way, so this is a newer sign-up. Its answer holds no
    // reason that could be shown, and the general text takes its place.
    reply = {.status = 500, .body = "<html>"};
    ticket.Get<Button>()->Click();
    app.Run(0.5);
    EXPECT_EQ(At(*popup, "Content/Answer/error").Get<Label>()->Text(), "That didn't work.") << "nor a reason";
    reply = {.error = "no connection"};
    ticket.Get<Button>()->Click();
    // A second address while the first is still on its way: only the answer to that one counts.
    ticket.Get<Button>()->Click();
    reply = {.status = 200};
    app.Run(1);
    EXPECT_FALSE(World::Instance().FindByName("MailingListPopup"));
}

TEST_F(EngagementTest, AChallengeShowsItsTextsAndRunsItsCommandForEnoughStars) {
    globals.Set("sheet.config.challenge_popup.value", std::string("ChallengePopup"));
    globals.Set("sheet.strings.a.text", std::string("Three stars"));
    // The texts are passed as keys into the globals, not as words: the message shows what stands
    // under the first key.
    CustomerEngagement::IssueChallenge("sheet.strings.a.text", "sheet.strings.b.text", "label");
    app.Run(0.5);
    const Object* popup = World::Instance().FindByName("ChallengePopup");
    ASSERT_TRUE(popup);
    EXPECT_EQ(At(*popup, "Content/Words/Texts/Message").Get<Label>()->Text(), "Three stars");

    std::vector<std::string> ran;
    ConsoleService::Instance().Register("go", Callback<void(const std::vector<std::string>&)>::Of(
                                                  [&](const std::vector<std::string>& words) { ran = words; }));
    ObjectivesModel::Instance().activities["pond"] = std::make_shared<ActivityVO>();
    // The score needed lies between two whole stars, so 2 stars are too few and 3 are enough. The
    // command is split at the bar, and its first word names what to run.
    CustomerEngagement::ChallengeDetails details{
        {"adventure", "pond"}, {"requiredScore", 2.5}, {"command", "go|home"}};
    // Holds the details by reference, so the label added later counts for the next run.
    const auto run = [&] { CustomerEngagement::RunIfChallengeAchieved(ChallengeTypes::SCORE, details); };
    run();
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("Challenge details not properly configured"));
    details["label"] = "label";
    globals.Set("progress.activities.pond.stars", 2);
    run();
    // Covers both runs so far: the one without a label, which just warned, and the one with too
    // few stars.
    EXPECT_THAT(ran, IsEmpty());
    globals.Set("progress.activities.pond.stars", 3);
    run();
    EXPECT_THAT(ran, ElementsAre("go", "home"));
}

}  // namespace
