/*
 * Plays through the HUD, the game menu, the journal and the bag, and reads the results from the
 * scene's widgets. A test usually opens the menus, changes a resource or toggles a page, and runs
 * the app for a set time so that an animation reaches a known point. ResourceModel is the shared
 * source: bars, running counts, the badge, the flying things and the bag's cards follow from its
 * counts. The bag opens in two ways, OPEN for a look inside and OPEN_LOCK when somebody waits for
 * a thing, and several tests set the two against each other. The word cloud at the end is laid out
 * without any menus.
 */
#include "engine/audio/audio.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/tween.h"
#include "game/content/language_service.h"
#include "game/core/store/string_table.h"
#include "game/map/places/adventure_button_view.h"
#include "game/menus/hud/inventory_views.h"
#include "game/menus/hud/popup_resource_view.h"
#include "game/menus/hud/resources_view.h"
#include "game/ui/ui_click_index.h"
#include "game/menus/words/vocabulary_word_cloud.h"
#include "tests/game/menus/menus_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;

namespace {

TEST_F(MenusTest, ProgressGoesFromOneMilestoneToTheNext) {
    Open();
    menus.ToggleGameMenu(true);
    app.Run(0.1);
    const auto source = ResourceModel::Instance().getResourceByID("ACCRUE");
    const Object& levels = Part("GameMenu", "Wallet/Both/Levels");
    // Stops the test here if the list is empty, since the next line takes the first child.
    ASSERT_EQ(levels.ChildCount(), 1u);
    const Object& entry = *levels.Children()[0];
    // The bar measures the stretch since the last milestone, not the whole way from zero: a count
    // of 1 still gives an empty bar, 2 is halfway along the next stretch, and 1000, beyond the
    // last one, stays at full.
    for (const auto& [count, value] : {std::pair{0, 0.0f}, {1, 0.0f}, {2, 0.5f}, {1000, 1.0f}}) {
        source->SetCurrentCount(count);
        EXPECT_FLOAT_EQ(entry.GetBelow<ProgressBar>(true)->Value(), value) << count;
    }
    EXPECT_EQ(Part("GameMenu", "Wallet/Both/Counts").ChildCount(), 1u) << "nor are gems, which nobody gives";
}

TEST_F(MenusTest, ResourcesKeepTheirPlacesWhenTheSheetIsReplacedBehindTheirClosedPage) {
    Open();
    // Opens the page, notes the height of each entry, levels first, and closes it again. The
    // second run lets the closing finish, so that the sheet is replaced behind a page that is
    // really closed.
    const auto places = [&] {
        menus.ToggleGameMenu(true);
        app.Run(0.5);
        std::vector<float> heights;
        for (const char* grid : {"Levels", "Counts"})
            for (const Object* entry : Part("GameMenu", "Wallet/Both/" + std::string(grid)).Children())
                heights.push_back(entry->Position().y);
        menus.ToggleGameMenu(false);
        app.Run(0.5);
        return heights;
    };
    const auto before = places();
    LoadCourse();
    // Comparing the whole lists also catches an entry that was lost or doubled, not only one that
    // moved.
    EXPECT_EQ(places(), before);
}

TEST_F(MenusTest, ACountRunsToItsNewValueAndGoesAgain) {
    Open();
    EXPECT_FALSE(Menu("Hud/Purse/Coins").IsActive()) << "the map has its own";
    EXPECT_FALSE(Menu("Hud/Earned/Coins").IsActive());
    // In a conversation the earned coins have a view of their own, which was inactive until now.
    globals.Set("runtime.adv.ui.show_conversation", true);
    app.Step();
    const auto& view = *Menu("Hud/Earned/Coins").Get<PopupResourceView>();
    const auto coins = ResourceModel::Instance().getResourceByID("SOFT");
    EXPECT_FALSE(view.Showing());
    coins->SetCurrentCount(3);
    EXPECT_TRUE(view.Showing());
    // The count passes through the numbers between: 1 after 0.15 s, and the full 3 by 0.4 s.
    app.Run(0.15);
    EXPECT_EQ(view.Count(), 1);
    app.Run(0.25);
    EXPECT_EQ(view.Count(), 3);
    coins->SetCurrentCount(1003);
    app.Run(0.5);
    // Halfway from 3 to 1003 is 3 + 500 = 503. The run takes about a second even for a thousand
    // coins, and the margin of 40 is 4 percent of the distance, for the length of a frame.
    EXPECT_NEAR(view.Count(), 503, 40);
    app.Run(4);
    EXPECT_EQ(view.Count(), 1003);
    // Once the count has arrived and some time has passed, the view hides by itself.
    EXPECT_FALSE(view.Showing());
}

TEST_F(MenusTest, CoinsAreHeardWhenTheyComeNotWhenTheyGo) {
    Open();
    globals.Set("runtime.adv.ui.show_conversation", true);
    globals.Set("prefs.sfxEnabled", true);
    app.Run(2);
    Audio::Instance().KeepMix();
    const auto coins = ResourceModel::Instance().getResourceByID("SOFT");
    // The count first rises to 5, which must sound, then falls from 5 to 3, which must stay
    // silent.
    for (const auto& [count, isHeard] : {std::pair(5, true), {3, false}}) {
        // Drops what was mixed before the change, so that only the next 0.1 s is judged.
        Audio::Instance().TakeMix();
        coins->SetCurrentCount(count);
        app.Run(0.1);
        EXPECT_EQ(std::ranges::any_of(Audio::Instance().TakeMix(), [](float sample) { return sample != 0; }), isHeard);
        // Lets the coins of this round fade out; otherwise their tail could be heard in the silent
        // round.
        app.Run(3);
    }
}

TEST_F(MenusTest, TheJournalHasAStampForEachPlaceAndTheLearnedWords) {
    Open();
    const auto saysWhyEmpty = [&] { return Part("Profile", "Words/List/Nothing").Get<Label>()->IsEnabled(); };
    menus.showProfileMenu = true;
    app.Run(0.3);
    EXPECT_TRUE(saysWhyEmpty());
    // The page is closed while the words change and opened again afterwards, so this covers what
    // it reads on opening.
    menus.showProfileMenu = false;
    app.Run(0.3);
    globals.Set(Progress::Words::dict, Share(Dictionary<std::string, int>{{"bed", 2}, {"apple", 1}}));
    menus.showProfileMenu = true;
    app.Run(0.3);
    EXPECT_FALSE(saysWhyEmpty());
    const Object& stamps = Part("Profile", "Level/Places/View/Stamps");
    ASSERT_EQ(stamps.ChildCount(), 6u);
    const Label& count = *Part("Profile", "Level/PlacesCount").Get<Label>();
    EXPECT_EQ(count.Text(), "0/6");
    Complete("adv_breakfast");
    // The label was fetched before the adventure was completed, so the open page updates it in
    // place.
    EXPECT_EQ(count.Text(), "1/6");
    const auto places = stamps.GetAllBelow<AdventureButtonView>();
    EXPECT_EQ(places[1]->adventure(), "adv_breakfast");
    EXPECT_TRUE(places[1]->elements->AchievementDisplay->IsActive());
    // The neighbour is checked too, as a stamp on every place would satisfy the line above.
    EXPECT_FALSE(places[2]->elements->AchievementDisplay->IsActive());
    EXPECT_EQ(Part("Profile", "Words/List/Words/View/Tags").ChildCount(), 2u);
    // The sheet comes again, as with a patch.
    dispatcher.Dispatch(ObjectivesModelEvents::READY);
    app.Run(0.1);
    // Still six and not twelve: the new stamps replace the old ones.
    EXPECT_EQ(stamps.ChildCount(), 6u);
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::IsEmpty());
}

TEST_F(MenusTest, TheBagsButtonTellsHowManyThingsAreInIt) {
    Open();
    auto& badge = Make<Sprite>("badge");
    auto& number = Make<Label>("number");
    // The view is tried on a button made by hand, with its badge and label handed to it.
    With<BagCountView>(Object::New("button", &root), [&](auto& view) {
        view.badge = &badge.object();
        view.label = &number;
    });
    app.Step();
    EXPECT_FALSE(badge.object().IsActive());
    ResourceModel& resources = ResourceModel::Instance();
    resources.modifyResource("key", 1, false);
    resources.modifyResource("wallet", 2, false);
    resources.getResourceByID("SOFT")->SetCurrentCount(40);
    EXPECT_TRUE(badge.object().IsActive());
    // Pieces are counted, not kinds: 1 key and 2 wallets make 3. The 40 coins are a resource too,
    // but they don't lie in the bag.
    EXPECT_EQ(number.Text(), "3");
    resources.modifyResource("key", -1, false);
    EXPECT_EQ(number.Text(), "2");
}

TEST_F(MenusTest, ThingsFlyIntoTheBagOneAfterAnother) {
    Open();
    for (const char* id : {"key", "wallet", "map"}) ResourceModel::Instance().modifyResource(id, 1, false);
    const Object& flying = Menu("Hud/Bag/Flying");
    const auto& button = *Menu("Hud/Bag").Get<BramUIInventoryButtonView>();
    for (int i = 0; i < 3; ++i) {
        // With three things waiting there is still just one in the air beside the template, so
        // they go in turn.
        EXPECT_EQ(flying.ChildCount(), 2u) << "the template, and thing " << i;
        menus.CloseMenus();
        // Closing the menus must not take the button away while things are still flying to it.
        EXPECT_TRUE(button.Showing());
        menus.ToggleInventory(InventoryUIState::OPEN);
        // One flight fits into each round. Three rounds make 2.91 s, and the half second after the
        // loop sees the last thing land, which leaves only the template.
        app.Run(0.97);
    }
    app.Run(0.5);
    EXPECT_EQ(flying.ChildCount(), 1u);
    EXPECT_FALSE(button.Showing()) << "its flag is off";
    EXPECT_TRUE(menus.showInventoryPanel()) << "whoever looks into the bag goes on looking";
    menus.CloseMenus();
    globals.Set("runtime.adv.in_adventure", true);
    EXPECT_FALSE(button.invButton->object().IsActive()) << "an adventure that begins doesn't bring it back";

    menus.ToggleInventory(InventoryUIState::OPEN);
    app.Run(0.5);
    EXPECT_FALSE(Part("Bag", "Nothing").IsActive());
    const auto things = Part("Bag", "Things/View/Cards").Children();
    ASSERT_EQ(things.size(), 3u);
    things[1]->Get<UIClickIndex>()->OnClick();
    // The key was the first to be added but has the second card, so the cards don't follow the
    // order of arrival.
    EXPECT_EQ(globals.Get<std::string>(Vars::Inventory::ADDED_ITEM), "key") << "in the sheet's order";
}

TEST_F(MenusTest, WhatIsFoundFliesFromTheMiddleIntoTheBag) {
    Open();
    globals.Set("runtime.adv.in_adventure", true);
    ResourceModel::Instance().modifyResource("key", 1, false);
    const Object& flying = Menu("Hud/Bag/Flying");
    // Both the button and the picture are converted to the local space of the flying things, or
    // their distance would mean nothing.
    const Vec3 bag = flying.ToLocal(Menu("Hud/Bag").Get<BramUIInventoryButtonView>()->invButton->Get<Widget>()->WorldCenter());
    EXPECT_GT(bag.x, 500) << "at the screen's side";
    // Child 0 is the template, so the thing in flight is child 1.
    const Object& picture = *flying.Children()[1]->Child("Up/Icon");
    const auto place = [&] { return flying.ToLocal(picture.Position()); };
    app.Run(0.1);
    EXPECT_LT(std::abs(place().x), 560);
    EXPECT_LT(std::abs(place().y), 320);
    // This makes 0.88 s in all, less than the 0.97 s that the test above gives to one thing, so
    // the picture still exists and can be measured close to its goal.
    app.Run(0.78);
    EXPECT_LT((place() - bag).Length(), 150) << "almost there";
}

TEST_F(MenusTest, WhatIsGivenAwayLeavesTheOpenBag) {
    Open();
    ResourceModel& resources = ResourceModel::Instance();
    for (const char* id : {"key", "wallet"}) resources.modifyResource(id, 1, false);
    menus.ToggleInventory(InventoryUIState::OPEN_LOCK);
    app.Run(0.5);
    EXPECT_FALSE(Part("Bag", "Close").IsActive()) << "somebody waits for a thing";
    EXPECT_EQ(Part("Bag", "Things/View/Cards").ChildCount(), 2u);
    // The key goes while the bag is open, and its card has to follow within one step, without the
    // page being opened again.
    resources.getResourceByID("key")->SetCurrentCount(0);
    app.Step();
    EXPECT_EQ(Part("Bag", "Things/View/Cards").ChildCount(), 1u);
    // The lock ends with CLOSE_UNLOCK. The bag opened after it is an ordinary one and has its
    // close button back.
    menus.ToggleInventory(InventoryUIState::CLOSE_UNLOCK);
    menus.ToggleInventory(InventoryUIState::OPEN);
    app.Run(0.5);
    EXPECT_TRUE(Part("Bag", "Close").IsActive());
}

TEST_F(MenusTest, ThingsInTheOpenBagAreNamedInTheNextLanguage) {
    Open();
    ResourceModel::Instance().modifyResource("key", 1, false);
    menus.ToggleInventory(InventoryUIState::OPEN_LOCK);
    app.Run(0.5);
    // A thing's name is a key into the globals. Changing the text there is not enough for cards
    // that are already laid out; the event tells them to read it again.
    globals.Set(StringTable::KeyOf(ResourceModel::Instance().getResourceByID("key")->nameStr), std::string("llave"));
    dispatcher.Dispatch(LanguageEvent::APPLIED);
    EXPECT_TRUE(IsSaid("llave"));
}

TEST_F(MenusTest, KeysBeginWithTheThingsOnceSomebodyAsksForOne) {
    Open();
    ResourceModel::Instance().modifyResource("key", 1, false);
    menus.ToggleInventory(InventoryUIState::OPEN_LOCK);
    app.Run(0.5);
    // The focus is added when the bag is already open, so the first Tab has to choose a starting
    // point by itself, and it must be the first card.
    Object::New("Keys").Add<KeyFocus>();
    Input::Instance().FeedKey(Key::Tab, true);
    app.Step();
    EXPECT_EQ(TouchEvents::Instance().Selected(), Part("Bag", "Things/View/Cards").Children()[0]);
}

TEST_F(MenusTest, TheOpenBagLeavesTheMapsButtonsFree) {
    LoadCourse();
    World::Instance().LoadAdditive("Map").Drop();
    Open();
    menus.ToggleInventory(InventoryUIState::OPEN);
    app.Run(0.5);
    const Object& page = Menu("Bag/Out/In/Page");
    const Object* stand = Find("Stand");
    ASSERT_TRUE(stand);
    // The stand's bounds are taken in the page's own space. Starting no lower than the page's top
    // edge, it isn't covered by the page.
    EXPECT_GE(WidgetBounds(*stand, page)->y, page.Get<Widget>()->LocalRect().Top());
}

TEST_F(MenusTest, TheMapsBagClosesWithItsButtonAndWhereTheMenuOpens) {
    LoadCourse();
    World::Instance().LoadAdditive("Map").Drop();
    Open();
    // Clicks, waits for the page to move, and tells whether the bag is open now.
    const auto isOpenAfter = [&](Object& button) {
        Click(button);
        app.Run(0.5);
        return menus.showInventoryPanel();
    };
    Object* bag = Find("OpenBag");
    ASSERT_TRUE(bag);
    EXPECT_TRUE(isOpenAfter(*bag));
    // The same button closes what it opened, so the bag has to be opened once more before the
    // menu's button can be tried on it.
    EXPECT_FALSE(isOpenAfter(*bag));
    EXPECT_TRUE(isOpenAfter(*bag));
    EXPECT_FALSE(isOpenAfter(Menu("Hud/Menu/Button")));
    EXPECT_TRUE(Part("GameMenu", "Wallet").IsActive());
}

TEST_F(MenusTest, AnOpenBagStaysWhereItWasOpened) {
    Open();
    // The plain bag is closed by the first round, so the second one starts from a closed bag
    // again.
    for (const auto& [bag, stays] : {std::pair(InventoryUIState::OPEN, false), {InventoryUIState::OPEN_LOCK, true}}) {
        menus.ToggleInventory(bag);
        Dispatcher::Instance().Dispatch(ModuleEvents::MODULE_CHANGING);
        EXPECT_EQ(menus.showInventoryPanel(), stays) << "one that somebody asks for belongs to the place";
    }
}

TEST_F(MenusTest, TheBagLiesOverTheMenuUnlessSomebodyAsksForAThing) {
    Open();
    menus.ToggleGameMenu(true);
    // The game menu stays switched on throughout; what changes is whether the bag hides it.
    const auto isMenuShown = [&](InventoryUIState bag) {
        menus.ToggleInventory(bag);
        app.Run(0.5);
        return Part("GameMenu", "Wallet").IsActive();
    };
    EXPECT_FALSE(isMenuShown(InventoryUIState::OPEN));
    EXPECT_TRUE(isMenuShown(InventoryUIState::OPEN_LOCK));
    // The bag is still locked open with the menu on top of it. The button therefore clears the
    // menu away instead of closing the bag, which it would do for a bag in plain sight.
    Click(Menu("Hud/Bag").Get<BramUIInventoryButtonView>()->invButton->object());
    EXPECT_FALSE(menus.showGameMenu) << "the bag below it is wanted";
    EXPECT_TRUE(menus.showInventoryPanel());
}

TEST_F(MenusTest, WhatWasLookedAtInTheBagIsNotOfferedLater) {
    Open();
    ResourceModel::Instance().modifyResource("key", 1, false);
    // Opens the bag, picks the first card, closes the bag and returns what is still noted as
    // picked. Reading after the close is the point: only a pick from the locked bag may outlast
    // it.
    const auto takeOut = [&](InventoryUIState open, InventoryUIState close) {
        menus.ToggleInventory(open);
        app.Run(0.5);
        Part("Bag", "Things/View/Cards").Children()[0]->Get<UIClickIndex>()->OnClick();
        menus.ToggleInventory(close);
        return globals.Get<std::string>(Vars::Inventory::ADDED_ITEM);
    };
    EXPECT_EQ(takeOut(InventoryUIState::OPEN, InventoryUIState::CLOSE), "");
    // Lets the first bag finish closing before it is opened the other way.
    app.Run(0.5);
    EXPECT_EQ(takeOut(InventoryUIState::OPEN_LOCK, InventoryUIState::CLOSE_UNLOCK), "key") << "for who asked for it";
}

TEST_F(MenusTest, ATalkThatBeginsClosesTheBag) {
    Open();
    // A talk shows as the exploring flag going from true to false. It is set to true first so that
    // the second call has a change to make as well.
    const auto beginTalk = [&] {
        for (const bool isExploring : {true, false}) globals.Set("runtime.adv.ui.exploring", isExploring);
    };
    menus.ToggleInventory(InventoryUIState::OPEN);
    beginTalk();
    EXPECT_FALSE(menus.showInventoryPanel());
    menus.ToggleInventory(InventoryUIState::OPEN_LOCK);
    beginTalk();
    EXPECT_TRUE(menus.showInventoryPanel()) << "somebody waits for a thing";
}

TEST_F(ViewsTest, AWordCloudCentresItsRows) {
    Widget& cloud = Make("cloud");
    const auto lay = [&](std::vector<int> widths) {
        while (cloud.object().ChildCount() > 0) DestroyNow(cloud.object().Children()[0]);
        for (const int width : widths) Make("word", &cloud.object()).SetSize(width, 40);
        // The layout is added on the first call and kept for the second, which so also tests
        // laying out again with other words.
        VocabularyWordCloud* layout = cloud.Get<VocabularyWordCloud>();
        if (!layout) layout = &With<VocabularyWordCloud>(cloud.object(), [](auto& l) { l.padding = {10, 5}; });
        layout->Reposition();
        std::vector<std::pair<float, float>> places;
        for (const Object* child : cloud.object().Children())
            places.emplace_back(child->LocalPosition().x, child->LocalPosition().y);
        return places;
    };
    using Place = std::pair<float, float>;
    // Padding counts on both sides: a word of 100 takes 120, hence the steps of 120, and the row
    // is centred on x = 200. A height of 40 takes 50, so the middle of the first row is at -25.
    EXPECT_THAT(lay({100, 100, 100}), ElementsAre(Place(80, -25), Place(200, -25), Place(320, -25)));
    // With padding the words need 320 + 120 = 440, more than fits in a row, though the 360 above
    // did. Each gets its own row, centred at 200, and the second lies 50 lower.
    EXPECT_THAT(lay({300, 100}), ElementsAre(Place(200, -25), Place(200, -75)));
}

}  // namespace
