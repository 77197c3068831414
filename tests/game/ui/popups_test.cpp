/*
 * Drives popups through PopupFactoryService, which makes them, and PopupManagerService, which
 * closes the shown one and asks for retries, and checks the queue, the dialogs' answers, their
 * texts and their layout. The fixture gathers events, button presses and callbacks in one list, in
 * the order in which they come, while reported screens and failures go to a list of their own. A
 * typical test opens a popup, runs the app, acts on the view and then takes the notes. Where a
 * popup has closed, the root's children are counted after the app has run.
 */
#include "engine/core/instances.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/widget_types.h"
#include "game/core/store/provided.h"
#include "game/ui/popups/choice_window_view.h"
#include "game/ui/popups/confirm_cancel_view.h"
#include "game/ui/popups/popup_events.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/popups/popup_manager_service.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"
#include "tests/support/silent_analytics.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Notes the screens and failures that are reported.
class Reports : public SilentAnalytics {
public:
    static Reports& Instance() { return Single<Reports>(); }
    void LogScreen(const std::string& title, const Parameters&) override { all.push_back(title); }
    void LogException(const std::string& text, bool, const Parameters&) override { all.push_back(text); }

    std::vector<std::string> all;
};

// Sets up the types, the analytics and the listeners that the tests below share. YES and NO are
// heard as plain events and ConfirmView::PRESSED as a press, so a test can tell by which way an
// answer came.
class PopupsTest : public ViewsTest {
public:
    PopupsTest() {
        RegisterWidgetTypes();
        RegisterUiTypes();
        // From here on the popups report to Reports, whose list the tests see as reports.
        Provided<IAnalyticsService>::By<Reports>();
        // The smallest popup that the queue can handle: a MenuView and nothing to look at. It is a
        // prefab, which is why Open registers no resource for this name.
        factory.RegisterPrefab("Plain",
                               Template::Read(R"({"name": "Plain", "components": [{"type": "MenuView"}]})", ""));
        for (std::string_view event : {"YES", "NO"}) Listen(event);
        dispatcher.AddListener(ConfirmView::PRESSED, Bind<&PopupsTest::OnPressed>(this));
    }

    // The listener keeps the string_view and not a copy of its characters, so the event's text
    // must outlive the listener, as a literal does.
    void Listen(std::string_view event) {
        dispatcher.AddListener(
            event, Globals::OnChange::Of([this, event](const Value& data) {
                // YES with the text "a1" becomes "YES a1"; data of another type, or none, leaves
                // the bare name.
                notes.push_back(std::string(event) + (data.Is<std::string>() ? " " + *data.If<std::string>() : ""));
            }));
    }
    // Notes "pressed NO b2" for an event with data, or "pressed NO" when the data is null.
    void OnPressed(const std::shared_ptr<ConfirmView::EventInfo>& info) {
        notes.push_back("pressed " + Convert<std::string>(info->eventType) +
                        (info->eventData.IsNull() ? "" : " " + Convert<std::string>(info->eventData)));
    }
    PopupFactoryService::Callback Noting(std::string text) {
        return PopupFactoryService::Callback::Of([this, text] { notes.push_back(text); });
    }
    // Leaves the list empty, so the next check sees just what has happened since this one.
    std::vector<std::string> Take() { return std::exchange(notes, {}); }

    // For popups that must succeed: the result is used without a check for null, so tests that
    // expect no popup, or one without a view, call the factory themselves.
    template <class View = BaseMenuView>
    View& Open(const std::string& name, const Value& parameters = nullptr) {
        if (name != "Plain") factory.RegisterResource(name);
        Object* popup = factory.createAndAddPopup(name, parameters, false);
        return *popup->Get<View>();
    }
    // A new object at each call, so a test may change single fields before it opens a dialog. YES
    // carries a1 and NO carries b2, which shows in the notes if the two answers were mixed up.
    static std::shared_ptr<ConfirmCancelParameters> Question() {
        auto parameters = std::make_shared<ConfirmCancelParameters>();
        parameters->message = "Really?";
        parameters->buttonLabel = "Yes";
        parameters->buttonCancelLabel = "No";
        parameters->confirmEventType = "YES";
        parameters->confirmEventData = "a1";
        parameters->exitEventType = "NO";
        parameters->exitEventData = "b2";
        return parameters;
    }

    std::vector<std::string> notes;
    // A reference to the shared list, so it shows what is reported after the fixture was made.
    std::vector<std::string>& reports = Reports::Instance().all;
    PopupFactoryService& factory = PopupFactoryService::Instance();
    PopupManagerService& queue = PopupManagerService::Instance();
};

// The queue

TEST_F(PopupsTest, WhatIsToldFollowsThePlayersLanguage) {
    factory.RegisterPrefab("Told", Template::Read(R"({"components": [{"type": "ConfirmView"}]})", ""));
    globals.Set("sheet.strings.disk_full.text", std::string("The disk is full."));
    const auto& told = *factory.Tell("Told", "disk_full")->Get<ConfirmView>();
    EXPECT_EQ(told.GivenMessage(), "The disk is full.");
    // No step follows, so the message has to be looked up by its key again and not kept from when
    // the popup was made.
    globals.Set("sheet.strings.disk_full.text", std::string("El disco está lleno."));
    EXPECT_EQ(told.GivenMessage(), "El disco está lleno.");
}

TEST_F(PopupsTest, OnePopupIsShownAtATimeInTheirOrder) {
    auto& first = Open("Plain");
    auto& second = Open("Plain");
    // Looks at the second popup from within the first one's close callback. This pins down the
    // order: the next popup is already shown when the caller hears that the first has closed.
    first.AddCloseCallback(PopupFactoryService::Callback::Of(
        [&] { notes.push_back(second.object().IsActive() ? "the next one is shown" : "nothing is shown"); }));
    app.Step();
    EXPECT_TRUE(first.object().IsActive());
    EXPECT_FALSE(second.object().IsActive());
    first.Close();
    EXPECT_THAT(Take(), ElementsAre("the next one is shown"));
    app.Step();
    EXPECT_EQ(root.ChildCount(), 1);
}

TEST_F(PopupsTest, ALineBelowTheMenusHoldsUpNoDialogAboveThem) {
    factory.RegisterPrefab("Line", Template::Read(R"({"name": "Line", "components": [
        {"type": "Panel", "band": "Hud"}, {"type": "MenuView"}]})",
                                                  ""));
    auto& line = Open("Line");
    auto& nextLine = Open("Line");
    auto& dialog = Open("Plain");
    auto& nextDialog = Open("Plain");
    // One character for each popup, in the order line, nextLine, dialog, nextDialog: 1 is shown, 0
    // waits, - has closed. No step is run in this test, so the closed ones can still be asked.
    const auto shown = [&] {
        std::string all;
        for (const auto* popup : {&line, &nextLine, &dialog, &nextDialog})
            all += popup->object().IsDoomed() ? '-' : popup->object().IsActive() ? '1' : '0';
        return all;
    };
    // The first of each kind is shown at the same time, so the two bands wait separately.
    EXPECT_EQ(shown(), "1010");
    dialog.Close();
    // The free place goes to the next dialog, while the second line still waits for the first
    // line.
    EXPECT_EQ(shown(), "10-1");
    nextDialog.Close();
    EXPECT_EQ(shown(), "10--");
    line.Close();
    EXPECT_EQ(shown(), "-1--");
}

TEST_F(PopupsTest, APopupThatWaitsCanCloseWithoutTheShownOneGoing) {
    auto& first = Open("Plain");
    auto& second = Open("Plain");
    auto& third = Open("Plain");
    app.Step();
    // The second popup is not shown yet. It has to drop out of the queue without freeing the place
    // that the first one holds.
    second.Close();
    app.Step();
    EXPECT_TRUE(first.object().IsActive());
    EXPECT_FALSE(third.object().IsActive());
    first.Close();
    // The third is next, as the closed one must not take a turn.
    EXPECT_TRUE(third.object().IsActive());
}

TEST_F(PopupsTest, ClosingFromOutsideTellsWhoWaitsForThePopup) {
    factory.ShowPopup("ConfirmWindow", Noting("closed"));
    auto& next = Open("Plain");
    app.Step();
    queue.closePopup();
    EXPECT_THAT(Take(), ElementsAre("closed"));
    EXPECT_TRUE(next.object().IsActive());
    // This closes the Plain popup that moved up. The call after it finds none left and must throw.
    queue.closePopup();
    EXPECT_THROW(queue.closePopup(), std::logic_error);
    app.Step();
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(PopupsTest, PopupsGoOnInTheNextScreenWhenTheirsHasGone) {
    Open("Plain");
    // The screen goes with its popup still open. The queue must not go on waiting for that one, or
    // the popup in the new screen would stay hidden.
    DestroyNow(&root);
    Object& next = UiRoot::New("next");
    auto& popup = Open("Plain");
    EXPECT_EQ(popup.object().Parent(), &next);
    EXPECT_TRUE(popup.object().IsActive());
    DestroyNow(&next);
    // With both roots destroyed there is no place to put a popup, so the factory logs an error and
    // returns null.
    EXPECT_EQ(factory.createAndAddPopup("Plain", nullptr, false), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("No UIRoots exits for the popup factory"));
}

TEST_F(PopupsTest, APopupThatIsDestroyedOrHiddenMakesRoomAndWhoWaitsGoesOn) {
    // Three ways to go that don't pass through Close(). The caller's callback must still come, and
    // exactly once.
    const struct {
        const char* name;
        void (*go)(BaseMenuView&);
    } cases[]{{"destroyed", [](BaseMenuView& view) { DestroyNow(&view.object()); }},
              {"hidden", [](BaseMenuView& view) { view.Hide(); }},
              {"switched off", [](BaseMenuView& view) { view.object().SetActive(false); }}};
    for (const auto& [name, go] : cases) {
        SCOPED_TRACE(name);
        auto& first = Open("Plain");
        first.AddCloseCallback(Noting("closed"));
        auto& next = Open("Plain");
        app.Step();
        go(first);
        app.Step();
        app.Step();
        EXPECT_THAT(Take(), ElementsAre("closed"));
        EXPECT_TRUE(next.object().IsActive());
        next.Close();
        app.Step();
        EXPECT_EQ(root.ChildCount(), 0);
    }
}

// The factory

TEST_F(PopupsTest, WhatCantBeShownIsToldAndTheCallerGoesOn) {
    factory.ShowPopup("Nothing", Noting("on"));
    // The resource is looked for first, then the registered prefabs, and the caller's callback
    // runs in spite of both failures.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Popup: Nothing NOT FOUND in Resources",
                                                      "Popup: Nothing NOT REGISTERED", "Error in popup bmv stuff"));
    factory.ShowPopupWithDataProvider("ComingSoon", "a", Noting("on"));
    // One message fewer than above: this way of showing asks for registered popups and doesn't
    // report a search in the resources.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Popup: ComingSoon NOT REGISTERED", "Error in popup bmv stuff"));
    factory.RegisterPrefab("Bare", Template::Read(R"({"name": "Bare"})", ""));
    factory.ShowPopup("../Popups/ConfirmWindow", Noting("on"));
    // Emptied without a look, so that the check after the next call sees the message about Bare
    // alone.
    TakeLog(LogLevel::Error);
    // The object is made and returned, but it stays inactive because it has no view that the queue
    // could follow.
    EXPECT_FALSE(factory.createAndAddPopup("Bare", nullptr, true)->IsActive());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Popup Bare does not have BaseMenuView."));
    // One for each of the three calls with a callback.
    EXPECT_THAT(Take(), ElementsAre("on", "on", "on"));
    // A popup that couldn't be shown must not be reported as a screen.
    EXPECT_THAT(reports, IsEmpty());

    // Four calls and four messages, in the same order. The second call has an empty name and a
    // null template, and the complaint is about the name, so that is checked first. The last shows
    // that a registered name is refused and not replaced.
    factory.RegisterResource("");
    factory.RegisterPrefab("", nullptr);
    factory.RegisterPrefab("x", nullptr);
    factory.RegisterPrefab("Bare", Template::Read("{}", ""));
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Can't load null/empty named popup resource", "Name cannot be null",
                            "trying to add null popup prefab", "Popups already contain key for: Bare"));
}

TEST_F(PopupsTest, ShownOnceMeansOncePerPlayer) {
    factory.ShowPopupOnce("ConfirmWindow", Noting("closed"));
    EXPECT_THAT(Take(), IsEmpty());
    // The mark is set when the popup is shown, while it is still open, and not when it closes.
    EXPECT_TRUE(globals.Get<bool>("progress.popups.ConfirmWindow"));
    factory.ShowPopupOnce("ConfirmWindow", Noting("at once"));
    // The second caller doesn't wait for the open window: its callback runs at once, and there is
    // neither a second popup nor a second report.
    EXPECT_THAT(Take(), ElementsAre("at once"));
    EXPECT_EQ(root.ChildCount(), 1);
    EXPECT_THAT(reports, ElementsAre("popup_ConfirmWindow"));
}

TEST_F(PopupsTest, APopupsViewsReadBelowItsPath) {
    // The popup gets just the path sheet.activities.a1; one of its labels has to find the name
    // below that.
    globals.Set("sheet.activities.a1.name", "By the sea");
    factory.RegisterResource("ComingSoon");
    factory.ShowPopupWithDataProvider("ComingSoon", "sheet.activities.a1");
    app.Step();
    std::vector<std::string> texts;
    for (const Label* label : root.GetAllBelow<Label>()) texts.push_back(label->Text());
    EXPECT_THAT(texts, testing::Contains("By the sea"));
}

TEST_F(PopupsTest, ARetryPopupTellsWhichOperationAndWhatWasChosen) {
    // The sheet has this text for the message, yet the dialog is expected to show the English
    // sentence checked below. The button's label does come from the sheet.
    globals.Set("sheet.strings.operation_failed_retry_popup_default_msg.text", "[TEST] text");
    globals.Set("sheet.strings.operation_failed_retry_popup_retry_msg.text", "Nochmal");
    dispatcher.AddListener(PopupEvents::ERROR_RETRY_POPUP_RESPONDED, Globals::OnChange::Of([&](const Value& data) {
                               const auto response = data.Object<RetryPopupResponse>();
                               notes.push_back(response->OperationKey + (response->IsRetry ? " again" : " no more"));
                           }));
    factory.RegisterResource("ErrorConfirmWindow");
    factory.RegisterResource("ErrorConfirmCancelWindow");
    for (const bool cancelable : {false, true}) {
        queue.ShowRetryPopup("load_map", cancelable);
        app.Step();
        auto& view = *root.GetBelow<ConfirmView>();
        EXPECT_EQ(view.message->Text(), "Sorry, there's been an error while trying to load data.");
        EXPECT_EQ(view.buttonLabel->Text(), "Nochmal");
        view.confirmButton->Click();
        EXPECT_THAT(Take(), ElementsAre("load_map again"));
        // Gives the answered dialog time to go, so that GetBelow finds the new one in the next
        // round.
        app.Run(0.5);
    }
    EXPECT_THAT(reports,
                testing::Contains("Failed loading NECESSARY resource with key: load_map, showing retry popup."));
}

// The dialogs

TEST_F(PopupsTest, EveryDialogRaisesItsAnswersOnce) {
    // For each dialog, the notes expected when it is declined; an empty list means that there is
    // no button to decline with. ChoiceWindow differs from the rest: its refusal comes both as a
    // press and as the event NO, and without the data b2.
    const struct {
        const char* name;
        std::vector<std::string> no;
    } cases[]{
        {"ConfirmWindow", {}},
        {"AdvConfirmWindow", {}},
        {"ErrorConfirmWindow", {}},
        {"ConfirmCancelWindow", {"pressed NO b2"}},
        {"AdvConfirmCancelWindow", {"pressed NO b2"}},
        {"ErrorConfirmCancelWindow", {"pressed NO b2"}},
        {"ChoiceWindow", {"pressed NO", "NO"}},
    };
    for (const auto& [name, no] : cases) {
        SCOPED_TRACE(name);
        for (const bool yes : {true, false}) {
            if (!yes && no.empty()) continue;
            auto& view = Open<ConfirmView>(name, Question());
            app.Step();
            EXPECT_EQ(view.message->Text(), "Really?");
            EXPECT_EQ(view.buttonLabel->Text(), "Yes");
            std::vector<Button*> exits;
            if (auto* cancel = dynamic_cast<ConfirmCancelView*>(&view)) exits = {cancel->exitButton.Get()};
            // Two buttons decline here. Both get pressed, and together they must still give one
            // refusal.
            if (auto* choice = dynamic_cast<ChoiceWindowView*>(&view))
                exits = {choice->exitButton.Get(), choice->cancelButton.Get()};
            // An extra call on a dialog that is already open. It must not make the buttons answer
            // twice.
            view.init();

            // They stay in sight while the dialog goes, and a finger taps twice.
            std::vector<Button*> order = exits;
            // The button under test goes first and the opposite answer follows. For ChoiceWindow,
            // yes gives confirm, exit, cancel and no gives exit, cancel, confirm; just the first
            // press may count.
            order.insert(yes ? order.begin() : order.end(), view.confirmButton.Get());
            for (Button* button : order) button->Click();
            for (Button* button : order) button->Click();
            EXPECT_EQ(Take(), yes ? std::vector<std::string>{"YES a1"} : no);
            // The dialog is still there right after the clicks, so the later presses did reach
            // live buttons. It goes within the next half second.
            EXPECT_TRUE(view.object().IsActive());
            app.Run(0.5);
            EXPECT_EQ(root.ChildCount(), 0);
        }
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(PopupsTest, EscapeAgreesToNoLineThatSomebodySpeaks) {
    for (const auto& [name, agrees] : {std::pair("ConfirmWindow", true), std::pair("SubtitlePromptPopup", false)}) {
        const auto& view = Open<ConfirmView>(name, Question());
        app.Step();
        // A BackKey on the confirm button is what lets Escape agree, so a spoken line must not
        // have one there.
        EXPECT_EQ(view.confirmButton->Get<BackKey>() != nullptr, agrees) << name;
        queue.closePopup();
        app.Step();
    }
}

TEST_F(PopupsTest, WhoeverOnlyPressesEnterAgreesToNothing) {
    Object::New("Keys").Add<KeyFocus>();
    Open<ConfirmView>("ConfirmCancelWindow", Question());
    app.Run(0.5);
    for (int press = 0; press < 2; ++press) {
        Key(Key::Enter);
        app.Run(0.3);
    }
    // Two presses and a single note: Enter may decline the question, but no YES may come of it,
    // and the second press adds nothing.
    EXPECT_THAT(Take(), ElementsAre("pressed NO b2"));
}

TEST_F(PopupsTest, AnAnswerWhoseListenerFailsStillClosesTheDialog) {
    // Comes on top of the fixture's own listener for YES. The exception must neither leave Click()
    // nor keep the dialog from closing.
    dispatcher.AddListener("YES", Globals::BlindOnChange::Of([] { throw std::runtime_error("no"); }));
    auto& view = Open<ConfirmView>("ConfirmWindow", Question());
    app.Step();
    view.confirmButton->Click();
    app.Run(0.5);
    EXPECT_EQ(root.ChildCount(), 0);
}

TEST_F(PopupsTest, WithoutParametersTheTemplatesTextsStay) {
    globals.Set("sheet.strings.ok_button.text", "Gut");
    globals.Set("sheet.strings.cancel_button.text", "Nein");
    // A string where the dialog expects its parameters. It must be passed over, and the labels
    // then come from the sheet.
    auto& view = Open<ConfirmCancelView>("ConfirmCancelWindow", std::string("no parameters"));
    app.Step();
    EXPECT_EQ(view.buttonLabel->Text(), "Gut");
    EXPECT_EQ(view.cancelLabel->Text(), "Nein");
    auto plain = std::make_shared<ConfirmParameters>();
    plain->buttonLabel = "Los";
    // These parameters know of no cancel button, so that label keeps its text from the sheet.
    view.SetParams(plain);
    app.Step();
    // A label that was given by the caller is no longer tied to the sheet, so this change must not
    // show.
    globals.Set("sheet.strings.ok_button.text", "Later");
    EXPECT_EQ(view.buttonLabel->Text(), "Los");
    EXPECT_EQ(view.cancelLabel->Text(), "Nein");

    queue.closePopup();
    // Without parameters the error dialog takes its confirm label from retry_button instead of
    // ok_button; the cancel label has the same source in both.
    globals.Set("sheet.strings.retry_button.text", "Nochmal");
    auto& retry = Open<ConfirmCancelView>("ErrorConfirmCancelWindow");
    app.Step();
    EXPECT_EQ(retry.buttonLabel->Text(), "Nochmal");
    EXPECT_EQ(retry.cancelLabel->Text(), "Nein");
}

TEST_F(PopupsTest, AButtonThatSaysOkGoesOnInAnotherLanguage) {
    for (const char* name : {"ConfirmWindow", "SubtitlePromptPopup"}) {
        globals.Set("sheet.strings.ok_button.text", "OK");
        const auto parameters = std::make_shared<ConfirmParameters>();
        // Given by the caller like "Los" above, but the same as the sheet's text for ok_button.
        // Such a label must follow the sheet when the language changes.
        parameters->buttonLabel = "OK";
        const auto& view = Open<ConfirmView>(name, parameters);
        app.Step();
        EXPECT_EQ(view.buttonLabel->Text(), "OK");
        globals.Set("sheet.strings.ok_button.text", "Vale");
        EXPECT_EQ(view.buttonLabel->Text(), "Vale") << name;
        queue.closePopup();
        app.Step();
    }
}

TEST_F(PopupsTest, TheButtonCanBeHiddenAndTheMessageKeptToTheLeft) {
    const auto parameters = std::make_shared<ConfirmParameters>();
    parameters->message = "Look";
    parameters->hideButton = parameters->alignLeft = true;
    auto& view = Open<ConfirmView>("ConfirmWindow", parameters);
    app.Step();
    EXPECT_FALSE(view.confirmButton->object().IsActive());
    // Corner 2 is on the right, so the message's area has to end at the dialog's own x and lie
    // wholly to the left of it.
    EXPECT_NEAR(view.alignment->Corners()[2].x, view.object().Position().x, 0.01);
}

// Their look

/// Of a widget, in units from the screen's middle.
Rect On(const Object& screen, const Widget& widget) {
    const auto corners = widget.Corners();
    // Corners 0 and 2 lie opposite each other, low left and high right. From (-100, -50) and (100,
    // 50) comes a rectangle at -100, -50 that is 200 wide and 100 high.
    const Vec3 low = screen.ToLocal(corners[0]), high = screen.ToLocal(corners[2]);
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

TEST_F(PopupsTest, DialogsGrowWithTheirTextsAndStayOnEveryScreen) {
    std::string text;
    // Ten characters at a time make 2000, far more than a page can hold at its usual size.
    for (int i = 0; i < 200; ++i) text += "wonderful ";
    const struct {
        const char *message, *yes, *no;
        bool isStacked;
    } cases[]{
        {"Short?", "Yes", "No", false},
        {"A message that is a little longer than the page is wide?", "Yes, please", "Certainly not", false},
        {text.c_str(), "A translation that goes on and on", "Another one that does so too", true},
        {text.c_str(), text.c_str(), text.c_str(), true},
    };
    for (const auto& [message, yes, no, isStacked] : cases)
        for (const int width : {960, 1600}) {
            Screen::Instance().Resize(width, 720);
            const auto parameters = Question();
            parameters->message = message;
            parameters->buttonLabel = yes;
            parameters->buttonCancelLabel = no;
            auto& view = Open<ChoiceWindowView>("ChoiceWindow", parameters);
            app.Run(0.5, 0.1);
            const Rect page = On(root, *view.object().Child("Out/In/Page")->Get<Widget>());
            const Rect words = On(root, *view.message), ticket = On(root, *view.confirmButton->Get<Widget>());
            const Rect card = On(root, *view.cancelButton->Get<Widget>());
            // The root's origin is in the middle of the screen, so at a width of 960 the left
            // border lies at -480.
            EXPECT_GE(page.x, -width / 2);
            EXPECT_GE(page.height, 300);
            // 720 less 28 above and below leaves 664, which even the longest texts must not
            // exceed.
            EXPECT_LE(page.height, 720 - 2 * 28);
            // The message and both buttons keep to the page's inner area: a page from -300 to 300
            // leaves them -261 to 261. The same margins hold for texts of any length in the table.
            for (const Rect& inside : {words, ticket, card}) {
                EXPECT_GE(inside.x, page.x + 39);
                EXPECT_LE(inside.Right(), page.Right() - 39);
                EXPECT_LE(inside.Top(), page.Top() - 35);
                EXPECT_GE(inside.y, page.y + 35);
            }
            // Values of y grow upwards, so the message's lower edge must be above the top of the
            // higher button.
            EXPECT_GT(words.y, std::max(ticket.Top(), card.Top()));
            // Side by side the two buttons have about the same y, and the one unit allows for
            // rounding. Stacked, the cancel card lies above the ticket.
            EXPECT_EQ(card.y > ticket.y + 1, isStacked) << "the ticket lies lowest";
            queue.closePopup();
            app.Step();
        }
}

TEST_F(PopupsTest, AnOpenDialogFollowsItsWindow) {
    const auto parameters = Question();
    parameters->message = "Would you like to come along to the pond this afternoon?";
    parameters->buttonLabel = "With pleasure";
    parameters->buttonCancelLabel = "Another time";
    auto& view = Open<ChoiceWindowView>("ChoiceWindow", parameters);
    // One dialog stays open through all the sizes. The last size repeats the first, so the buttons
    // must also come back from the stack to lying side by side.
    for (const auto& [width, height, isStacked] :
         {std::tuple{1280, 720, false}, {420, 860, true}, {640, 1100, true}, {1280, 720, false}}) {
        Screen::Instance().Resize(width, height);
        app.Run(0.5, 0.1);
        // Asked for anew at each size and in the root's own units, which needn't be the window's
        // pixels.
        const Rect screen = root.Get<UiRoot>()->LocalRect();
        const Rect page = On(root, *view.object().Child("Out/In/Page")->Get<Widget>());
        const Rect words = On(root, *view.message), ticket = On(root, *view.confirmButton->Get<Widget>());
        const Rect card = On(root, *view.cancelButton->Get<Widget>());
        EXPECT_GT(page.x, screen.x) << width;
        for (const Rect& inside : {words, ticket, card}) {
            EXPECT_GE(inside.x, page.x + 39) << width;
            EXPECT_LE(inside.Right(), page.Right() - 39) << width;
            EXPECT_GE(inside.y, page.y + 35) << width;
        }
        EXPECT_EQ(card.y > ticket.y + 1, isStacked) << width;
    }
}

TEST_F(PopupsTest, APageIsTurnedRoundForRightToLeftLanguages) {
    auto& view = Open<ChoiceWindowView>("ChoiceWindow", Question());
    app.Run(0.5);
    // Measures parts at different depths of the page, down to the sign on the ticket, as nested
    // parts could be turned twice or not at all.
    const auto places = [&] {
        std::vector<Rect> rects;
        for (const char* name : {"Ribbon", "Close", "Content/Buttons/Cancel", "Content/Buttons/Confirm/Ticket/Sign"})
            rects.push_back(On(root, *view.object().Child(std::string("Out/In/Page/") + name)->Get<Widget>()));
        return rects;
    };
    const std::vector<Rect> before = places();
    globals.Set("prefs.nativeTextAlignment", 3);
    app.Step();
    const std::vector<Rect> mirrored = places();
    for (size_t i = 0; i < before.size(); ++i) {
        // The new left edge is the old right one negated: a part from 100 to 140 moves to -140.
        // Heights must stay as they were.
        EXPECT_NEAR(mirrored[i].x, -before[i].Right(), 1.1) << i;
        EXPECT_NEAR(mirrored[i].y, before[i].y, 0.1) << i;
    }
    globals.Set("prefs.nativeTextAlignment", 1);
    app.Step();
    // Turned back, the parts must be where they began, without the wider tolerance that the
    // mirrored places are allowed.
    for (size_t i = 0; i < before.size(); ++i) EXPECT_NEAR(places()[i].x, before[i].x, 0.1) << i;
}

}  // namespace
