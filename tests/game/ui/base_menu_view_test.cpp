/*
 * Checks menus from start to end: how the names of objects below a menu wire labels, buttons and
 * widgets, how showing, hiding and closing work with tweens and callbacks, how late pictures are
 * treated, and how command buttons run scripts and end their menu. Most tests build objects below
 * root, add a menu and let the app step once, so that the menu sets itself up. After that they
 * call the menu or click, and read an ordered list of notes. Tweens last 0.1 seconds, so runs of
 * 0.2 seconds or more outlast them.
 */
#include "engine/audio/audio.h"
#include "engine/core/instances.h"
#include "engine/widgets/button.h"
#include "engine/widgets/widget_types.h"
#include "game/core/console/console_register_service.h"
#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/learning/config_data_service.h"
#include "game/ui/data/temp_global_model.h"
#include "game/ui/input/command_view.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/menus/menu_view.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/ui_types.h"
#include "game/ui/widget_service.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Answers the values that names ask for as "this.something". Ids that it doesn't know go on to
// MenuView. It compares in lower case, which is enough for "this.Score" below.
class ScoreMenu : public MenuView {
public:
    std::string GetValue(const std::string& id) override {
        return id == "score" ? "12" : id == "open" ? "1" : id == "shut" ? "true" : MenuView::GetValue(id);
    }
};

class MenuTest : public ViewsTest {
public:
    void Note(const std::string& text) { notes.push_back(text); }
    // The text is copied into the callback, but the callback also holds the fixture and must not
    // outlive it.
    BaseMenuView::Callback Noting(std::string text) {
        return BaseMenuView::Callback::Of([this, text] { Note(text); });
    }
    void OnEvent() { Note("event"); }

    /// A tween of 0.1 seconds on an object below the menu.
    Tween& AddTween(Object& menu, std::string_view name) {
        // Made disabled, so that it doesn't run until the menu starts it. As a child of the menu
        // it is also destroyed with it.
        Tween& tween = Object::New(name, &menu).Add<TweenScale>();
        tween.duration = 0.1f;
        tween.SetEnabled(false);
        return tween;
    }
    /// A menu that goes in 0.1 seconds.
    MenuView& MakeLeaving() {
        Object& object = Object::New("menu", &root);
        MenuView& menu = object.Add<MenuView>();
        auto& container = object.Add<TweenContainer>();
        container.tweensOut = {&AddTween(object, "out")};
        // Tweens are set before the first step, in which the menu sets itself up. What a test adds
        // to the returned menu later is wired only by another init().
        menu.tweens = {&container};
        app.Step(0.01);
        return menu;
    }

    std::vector<std::string> notes;
};

TEST_F(MenuTest, ArabicValuesStandAtTheRight) {
    // The alignment is kept in the global as an int.
    globals.Set("prefs.nativeTextAlignment", int(TextAlignment::Right));
    ConfigDataService::Instance().Add("greeting", "أهلا");
    TempGlobalModel::main().addMember("word", TempGlobalModel::MemberDelegate::Of([] { return std::string("أهلا"); }));
    Object& menu = Object::New("menu", &root);
    // The same word from two sources: the config and a registered member. Both ways must notice
    // that it is Arabic.
    Label* const labels[] = {&Make<Label>("a?var=config.greeting", &menu), &Make<Label>("b?var=word", &menu)};
    for (Label* label : labels) label->SetAlignment(TextAlignment::Left);
    menu.Add<MenuView>();
    app.Step(0.01);
    for (const Label* label : labels) {
        EXPECT_EQ(label->Alignment(), TextAlignment::Right);
        EXPECT_NE(label->Text(), "أهلا") << "it comes in display order";
    }
}

TEST_F(MenuTest, ALabelHasItsOwnSideAgainAfterAnArabicValue) {
    globals.Set("prefs.nativeTextAlignment", int(TextAlignment::Right));
    std::string word = "أهلا";
    // Reads the variable by reference, so that a later change shows at the next reading.
    TempGlobalModel::main().addMember("word", TempGlobalModel::MemberDelegate::Of([&] { return word; }));
    Object& menu = Object::New("menu", &root);
    Label& label = Make<Label>("a?var=word", &menu);
    label.SetAlignment(TextAlignment::Left);
    MenuView& view = menu.Add<MenuView>();
    app.Step(0.01);
    EXPECT_EQ(label.Alignment(), TextAlignment::Right);
    word = "hello";
    // Show reads the values again. The label must get back the Left it had before the menu touched
    // it, not keep the side of the Arabic word.
    view.Show();
    EXPECT_EQ(label.Alignment(), TextAlignment::Left);
}

TEST_F(MenuTest, NamesWireWhatLiesBelowAMenu) {
    ConfigDataService::Instance().Add("price", "7");
    TempGlobalModel::main().addMember("Title", TempGlobalModel::MemberDelegate::Of([] { return std::string("Sea"); }));
    // What follows the question mark in a name is a list of key=value pairs joined by '&', and
    // this one registers the menu as "main".
    Object& menu = Object::New("menu?menu=main", &root);
    auto& own = Make<Label>("a?var=this.Score", &menu);
    // The pair x=1 stands first to show that var is found at a later place too.
    auto& configured = Make<Label>("b?x=1&var=config.price", &menu);
    // The member was added as "Title", so its name is matched in any case.
    auto& registered = Make<Label>("c?var=TITLE", &menu);
    auto& unknown = Make<Label>("d?var=this.nothing", &menu);
    // A value that nobody knows must leave the text that the label has.
    unknown.SetText("stays");
    auto& text = Make<Label>("e?subtext=hello", &menu);
    // A second registry: mytool makes a widget known to WidgetService under the given id.
    auto& tool = Make("f?x=1&mytool=first_card", &menu);
    auto& open = Make("g?visible=this.open", &menu);
    auto& shut = Make("h?visible=this.shut", &menu);
    // Two keys that each concern a click must not leave two command views on the button.
    auto& button = Make("i?exec=go&event=GO", &menu).object().Add<Button>();
    menu.Add<ScoreMenu>();
    app.Step(0.01);

    EXPECT_EQ(own.Text(), "12");
    EXPECT_EQ(configured.Text(), "7");
    EXPECT_EQ(registered.Text(), "Sea");
    EXPECT_EQ(unknown.Text(), "stays");
    EXPECT_NE(text.Get<StringView>(), nullptr);
    EXPECT_EQ(WidgetService::Instance().Get("first_card"), &tool);
    EXPECT_TRUE(open.object().IsActive());
    EXPECT_FALSE(shut.object().IsActive()) << "only \"1\" shows";
    EXPECT_EQ(button.object().GetAll<CommandView>().size(), 1);
    EXPECT_EQ(MenuService::Instance().Get("main"), menu.Get<BaseMenuView>());

    // Both ids must go with the menu, or the services would hand out destroyed objects.
    DestroyNow(&menu);
    EXPECT_FALSE(MenuService::Instance().Contains("main"));
    EXPECT_FALSE(WidgetService::Instance().Contains("first_card"));
}

TEST_F(MenuTest, AnEventTakesThePlaceOfAButtonsClicks) {
    Object& menu = Object::New("menu", &root);
    auto& button = Make("go?event=GO&x=1", &menu).object().Add<Button>();
    // The same pairs in the other order: an event that doesn't come first isn't wired, and the
    // button keeps its own click.
    auto& late = Make("go?x=1&event=GO", &menu).object().Add<Button>();
    for (Button* each : {&button, &late}) each->onClick.Add(Noting("own"));
    dispatcher.AddListener("GO", Bind<&MenuTest::OnEvent>(this));
    MenuView& view = menu.Add<MenuView>();
    app.Step(0.01);
    // The menu has set itself up in the step already. A second init must not wire the event again,
    // which would note "event" twice.
    view.init();
    button.Click();
    late.Click();
    EXPECT_THAT(notes, ElementsAre("event", "own"));
}

TEST_F(MenuTest, ShowingActivatesEveryDirectChild) {
    Object& object = Object::New("menu", &root);
    Object& child = Object::New("child", &object);
    Object& deeper = Object::New("deeper", &child);
    MenuView& menu = object.Add<MenuView>();
    auto& area = object.Add<TouchArea>();
    // Hiding switches off the direct children and the touch area but leaves the menu's own object
    // active, so the menu can still be shown again.
    menu.SetVisible(false);
    EXPECT_FALSE(child.IsActive());
    EXPECT_FALSE(area.IsEnabled());
    EXPECT_TRUE(object.IsActive());
    deeper.SetActive(false);
    menu.Show();
    EXPECT_TRUE(child.IsActive());
    // Show reaches one level down. What has been switched off further below stays as it was.
    EXPECT_FALSE(deeper.IsActive());
    EXPECT_TRUE(area.IsEnabled());
}

TEST_F(MenuTest, TheFirstMenuKeepsAnIdUntilAnyOfThemGoes) {
    auto& first = Object::New("a?menu=x", &root).Add<MenuView>();
    auto& second = Object::New("b?menu=x", &root).Add<MenuView>();
    app.Step(0.01);
    EXPECT_EQ(MenuService::Instance().Get("x"), &first);
    DestroyNow(&second.object());
    // The entry is removed by its id, whoever holds it, so the first menu can't be found any more
    // although it still lives.
    EXPECT_EQ(MenuService::Instance().Get("x"), nullptr);
}

TEST_F(MenuTest, HidingWaitsForTheOutTweensAndShowingEndsThem) {
    MenuView& menu = MakeLeaving();
    Object& child = Object::New("child", &menu.object());
    menu.Hide(Noting("hidden"));
    // The menu counts as hidden from the call on, while its children stay until the out tween is
    // through.
    EXPECT_FALSE(menu.Showing());
    // Half of the tween's 0.1 seconds, so the next Show comes in the middle of it.
    app.Run(0.05, 0.01);
    EXPECT_TRUE(child.IsActive());
    menu.Show();
    app.Run(0.3, 0.01);
    EXPECT_TRUE(child.IsActive());
    // Showing again drops the callback of the hide that it broke off.
    EXPECT_THAT(notes, IsEmpty());

    menu.Hide(Noting("hidden"));
    app.Run(0.3, 0.01);
    EXPECT_FALSE(child.IsActive());
    EXPECT_THAT(notes, ElementsAre("hidden"));
    menu.Hide(Noting("again"));
    // The callback has run within Hide, without a step of the app.
    EXPECT_THAT(notes, ElementsAre("hidden", "again")) << "one that isn't shown doesn't wait";
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(MenuTest, APageThatNobodySawGoesWithoutASound) {
    globals.Set("prefs.sfxEnabled", true);
    MenuView& menu = MakeLeaving();
    Audio::Instance().KeepMix();
    const auto isHeardGoing = [&] {
        // Throws away what has sounded so far, so that only the sound of hiding is left to be
        // heard.
        Audio::Instance().TakeMix();
        menu.Hide();
        app.Run(0.3, 0.01);
        // A single sample other than 0 counts as a sound.
        return std::ranges::any_of(Audio::Instance().TakeMix(), [](float sample) { return sample != 0; });
    };
    EXPECT_FALSE(isHeardGoing()) << "it is hidden in its first frame";
    menu.Show();
    // Gives the menu frames in which it is seen, and lets other sounds of showing pass before the
    // mix is emptied.
    app.Run(0.2, 0.01);
    EXPECT_TRUE(isHeardGoing());
}

TEST_F(MenuTest, ClosingCallsBackOnceAndDestroys) {
    MenuView& menu = MakeLeaving();
    // A Ref turns false when its object is destroyed, where a plain reference would dangle.
    const Ref<Object> object = menu.object();
    menu.AddCloseCallback(Noting("first"));
    // Closing from within a close callback must neither start over nor run "first" again, nor keep
    // "second" from its turn.
    menu.AddCloseCallback(BaseMenuView::Callback::Of([&] { menu.Close(); }));
    menu.AddCloseCallback(Noting("second"));
    menu.Close();
    EXPECT_THAT(notes, IsEmpty());
    app.Run(0.3, 0.01);
    EXPECT_THAT(notes, ElementsAre("first", "second"));
    EXPECT_FALSE(object);
}

TEST_F(MenuTest, AnOutTweenOnAHiddenObjectIsNotWaitedFor) {
    MenuView& menu = MakeLeaving();
    // A tween on an inactive object doesn't advance, so a menu that waited for it would stay
    // forever.
    menu.object().Child("out")->SetActive(false);
    menu.Close();
    // The menu is marked for destruction within Close but can still be asked, as it goes later.
    EXPECT_TRUE(menu.IsDoomed());
}

TEST_F(MenuTest, WrongTweensAreToldAndTheRestWorks) {
    Object& object = Object::New("menu", &root);
    auto& container = object.Add<TweenContainer>();
    Tween& out = AddTween(object, "out");
    // Every kind of wrong entry: an empty tween in both lists, one tween listed twice, an empty
    // container, and below it a second menu that uses the first one's container.
    container.tweensIn = {nullptr};
    container.tweensOut = {&out, nullptr, &out};
    MenuView& first = object.Add<MenuView>();
    first.tweens = {&container, nullptr};
    MenuView& second = Object::New("other", &root).Add<MenuView>();
    second.tweens = {&container};
    app.Step(0.01);
    // Clears what the setup has logged, so that the next check sees the errors of closing alone.
    TakeLog(LogLevel::Error);
    first.Close();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("The same tween is reported twice in tweensOut"));
    app.Run(0.3, 0.01);
    // The out tween has still ended and the first menu has taken the shared container with it. The
    // error that is left names the other menu, which still refers to that container.
    const auto errors = TakeLog(LogLevel::Error);
    ASSERT_EQ(errors.size(), 1);
    EXPECT_THAT(errors[0], testing::EndsWith("This Menu is: other"));
}

// Gives the same open request for any path, so a test has to put in a new one before it asks for a
// second picture.
class PoolOfOne : public ITexturePool {
public:
    static PoolOfOne& Instance() { return Single<PoolOfOne>(); }
    Task<TexturePtr> GetTexture(std::string) override { return request.Task(); }
    TexturePtr GetLocalTexture(const std::string&) override { return nullptr; }
    void Release(const std::string&) override {}
    void Release(const TexturePtr&) override { ++released; }

    TaskSource<TexturePtr> request;
    int released = 0;
};

TEST_F(MenuTest, PicturesComeLateAndGoWithTheMenu) {
    Provided<ITexturePool>::By<PoolOfOne>();
    PoolOfOne& pool = PoolOfOne::Instance();
    const auto texture = Texture::FromPixels(1, 1, {0, 0, 0, 0});
    Object& object = Object::New("menu", &root);
    MenuView& menu = object.Add<MenuView>();
    auto& picture = Make<TextureView>("picture", &object);
    // Set by hand here. It goes back to false when the last picture has arrived.
    menu.downloadingIcons = true;
    menu.DownloadImage("", &picture);
    menu.DownloadImage("a.png", nullptr);
    // Without an address or a widget nothing is asked for, and each is told in the log.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("No url provided", "No texture provided"));
    menu.DownloadImage("a.png", &picture);
    EXPECT_TRUE(menu.downloadingIcons);
    pool.request.Finish(texture);
    app.Step(0.01);
    EXPECT_EQ(picture.GetTexture(), texture);
    EXPECT_FALSE(menu.downloadingIcons);

    // The first request is finished and would answer at once. The second picture needs one that is
    // still open.
    pool.request = {};
    menu.DownloadImage("b.png", &picture);
    Destroy(&object);
    app.Step(0.01);
    // The picture that was shown goes back with the menu, while the second one is still under way.
    EXPECT_EQ(pool.released, 1);
    pool.request.Finish(texture);
    app.Step(0.01);
    EXPECT_EQ(pool.released, 2) << "one that comes too late is given back";
}

/// Answers in the order that a test wants.
class PoolOfMany : public ITexturePool {
public:
    static PoolOfMany& Instance() { return Single<PoolOfMany>(); }
    // Asking for a path makes its source, so a test can finish each path by its name and in its
    // own order.
    Task<TexturePtr> GetTexture(std::string path) override { return requests[path].Task(); }
    TexturePtr GetLocalTexture(const std::string&) override { return nullptr; }
    void Release(const std::string&) override {}
    void Release(const TexturePtr&) override {}

    std::map<std::string, TaskSource<TexturePtr>> requests;
};

TEST_F(MenuTest, OfTwoPicturesForOneWidgetTheOneAskedForLastStays) {
    Provided<ITexturePool>::By<PoolOfMany>();
    auto& requests = PoolOfMany::Instance().requests;
    const auto first = Texture::FromPixels(1, 1, {0, 0, 0, 0}), last = Texture::FromPixels(1, 1, {1, 1, 1, 1});
    Object& object = Object::New("menu", &root);
    MenuView& menu = object.Add<MenuView>();
    auto& picture = Make<TextureView>("picture", &object);
    menu.DownloadImage("first", &picture);
    menu.DownloadImage("last", &picture);
    requests["last"].Finish(last);
    app.Step(0.01);
    // The earlier request ends after the later one. Order of asking decides, not order of arrival.
    requests["first"].Finish(first);
    app.Step(0.01);
    EXPECT_EQ(picture.GetTexture(), last);
}

// Touches and ends

TEST_F(MenuTest, AMenuTakesTapsFromItsEntranceToItsExit) {
    Object& object = Object::New("menu", &root);
    auto& button = Make("answer", &object);
    button.object().Add<TouchArea>();
    button.object().Add<Button>().onClick.Add(Noting("answer"));
    MenuView& menu = object.Add<MenuView>();
    auto& container = object.Add<TweenContainer>();
    container.tweensIn = {&AddTween(object, "in")};
    container.tweensOut = {&AddTween(object, "out")};
    menu.tweens = {&container};
    // Makes the in tween run at the start, so there is an entrance to wait for.
    menu.ShowOnInit = true;
    app.Step(0.01);
    // One step of 0.01 seconds is too short for the entrance of 0.1, so the tap must go nowhere.
    Tap({0, 0});
    EXPECT_THAT(notes, IsEmpty()) << "nobody has seen it yet";
    app.Run(0.2, 0.02);
    Tap({0, 0});
    EXPECT_THAT(notes, ElementsAre("answer"));
    menu.Hide();
    // The button is still there while the menu goes, yet an answer must not count twice.
    Tap({0, 0});
    EXPECT_THAT(notes, ElementsAre("answer"));
}

TEST_F(MenuTest, ACloseCallbackThatFailsKeepsNeitherTheMenuNorTheOthers) {
    MenuView& menu = MakeLeaving();
    // Put before the other callback, so that its exception would stop it if the menu didn't catch
    // each one by itself.
    menu.AddCloseCallback(BaseMenuView::Callback::Of([] { throw std::runtime_error("no"); }));
    menu.AddCloseCallback(Noting("closed"));
    menu.Close();
    app.Run(0.3, 0.02);
    EXPECT_THAT(notes, ElementsAre("closed"));
    // The menu was root's only child, so a count of 0 means that it has been destroyed.
    EXPECT_EQ(root.ChildCount(), 0u);
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}

TEST_F(MenuTest, ButtonsOfTheSceneShowHideAndCloseAMenu) {
    // The template names its components by type, so the types must be known before it is read.
    RegisterWidgetTypes();
    RegisterUiTypes();
    // Paths start at the menu's object: "../Show" is its neighbour and "In/Hide" lies two levels
    // below it.
    const auto scene = Template::Read(R"({"name": "Scene", "children": [
        {"name": "Show", "components": [{"type": "Button"}]},
        {"name": "Menu", "components": [{"type": "MenuView", "showButtons": ["../Show"], "hideButtons": ["In/Hide"],
                                         "closeButtons": ["In/Close"]}],
         "children": [{"name": "In", "children": [{"name": "Hide", "components": [{"type": "Button"}]},
                                                  {"name": "Close", "components": [{"type": "Button"}]}]}]}]})",
                                      "a scene");
    Object& object = scene->Instantiate(&root);
    app.Step(0.01);
    const auto click = [&](const char* path) { object.Child(path)->Get<Button>()->Click(); };
    const Ref<MenuView> menu = object.Child("Menu")->Get<MenuView>();
    // A second setup. If it wired the buttons again, the click below would note "asked to show"
    // twice.
    menu->init();
    // Hides, shows and hides again, which leaves the menu hidden for the next step.
    for (const bool isShown : {false, true, false}) {
        click(isShown ? "Show" : "Menu/In/Hide");
        EXPECT_EQ(menu->Showing(), isShown);
    }
    // With this callback set, the button asks it and doesn't show the menu itself.
    menu->showMeCallback = Noting("asked to show");
    click("Show");
    EXPECT_FALSE(menu->Showing());
    EXPECT_THAT(notes, ElementsAre("asked to show"));
    click("Menu/In/Close");
    app.Step(0.01);
    EXPECT_FALSE(menu);
    // This button lies outside the menu and outlives it. Its click must not reach the destroyed
    // menu.
    click("Show");
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

// Commands

TEST_F(MenuTest, CommandButtonsCloseAPopupAndHideAMenu) {
    // The key decides what becomes of the menu: exec leaves it open, exech and execf end it, and
    // so does a button with no command in its name.
    const struct {
        const char* name;
        bool closes;
    } cases[]{{"a?exec=set_it", false}, {"a?exech=set_it", true}, {"a?execf=set_it", true}, {"a?x=1", true}};
    // Four names, each as a menu and as a popup. Both stop showing where closes is true, but the
    // popup is destroyed as well.
    for (const auto& [name, closes] : cases)
        for (const bool isPopup : {false, true}) {
            Object& object = Object::New("menu", &root);
            auto& button = Make(name, &object).object().Add<Button>();
            // Added by hand, so that the name without a command gets a view too.
            button.object().Add<CommandView>();
            MenuView& menu = object.Add<MenuView>();
            menu.CloseOnExit = isPopup;
            app.Step(0.01);
            button.Click();
            EXPECT_EQ(menu.Showing(), !closes) << name;
            EXPECT_EQ(menu.IsDoomed(), closes && isPopup) << name;
            DestroyNow(&object);
        }
}

// Lies outside the fixture because commands are made by their type alone and can't be handed a
// place to write to. Tests empty it before they use it.
std::vector<std::string> said;

class SayCommand : public ShellCommand {
    // args[0] is the command's own name, so "say hello" notes "hello". at() throws if there is no
    // word.
    void Exec(const std::vector<std::string>& args) override { said.push_back(args.at(1)); }
};

/// Goes on until a test lets it end.
class WaitCommand : public ShellCommand {
public:
    // Static, since the test never gets hold of the command that the console makes.
    static inline engine::Callback<void()> release;

private:
    void Exec(const std::vector<std::string>&) override {
        // Retain keeps the command going after Exec returns, and the callback from BindRelease
        // ends it. Without it "say end" would follow at once.
        Retain();
        release = BindRelease();
    }
};

TEST_F(MenuTest, AScriptIsFilledInAtEachClickAndMayEndBeforeTheMenuGoes) {
    ConsoleRegisterService::Instance().RegisterAll(
        {{"say", MakeCommand<SayCommand>}, {"wait", MakeCommand<WaitCommand>}});
    said.clear();
    Object& object = Object::New("menu", &root);
    auto& button = Make("button", &object).object().Add<Button>();
    auto& commands = button.object().Add<CommandView>();
    // The lines run one after another. The word has no value yet: it is set after the menu is up,
    // so it must be filled in at the click.
    commands.command = "say #[runtime.word]#\nwait\nsay end";
    // Together these close the menu on a click, but not before the whole script has ended.
    commands.closeOnClick = commands.waitForCommandBeforeClose = true;
    MenuView& menu = object.Add<MenuView>();
    app.Step(0.01);
    globals.Set("runtime.word", "hello");
    button.Click();
    app.Run(0.2, 0.01);
    EXPECT_THAT(said, ElementsAre("hello"));
    EXPECT_TRUE(menu.Showing());
    button.Click();
    app.Run(0.2, 0.01);
    EXPECT_THAT(said, ElementsAre("hello")) << "it is under way";
    // Empties the static before the call, so that nothing bound to this command is left for a
    // later test.
    std::exchange(WaitCommand::release, {})();
    app.Run(0.2, 0.01);
    EXPECT_THAT(said, ElementsAre("hello", "end"));
    EXPECT_FALSE(menu.Showing());
}

TEST_F(MenuTest, OnlyTheFirstAnswerToAMenuThatGoesRuns) {
    ConsoleRegisterService::Instance().RegisterAll({{"say", MakeCommand<SayCommand>}});
    said.clear();
    MenuView& menu = MakeLeaving();
    auto& no = Make("No?exech=say no", &menu.object()).object().Add<Button>();
    auto& yes = Make("Yes?exech=say yes", &menu.object()).object().Add<Button>();
    // The buttons came after the step in which the menu set itself up, so their names are read
    // only now.
    menu.init();
    app.Step(0.01);
    // Three clicks while the menu goes: the same answer again and another one must both be lost.
    for (Button* button : {&no, &no, &yes}) button->Click();
    EXPECT_THAT(said, ElementsAre("no"));
    app.Run(0.5, 0.05);
    // exech hides the menu and doesn't destroy it. Showing it opens it to one new answer.
    menu.Show();
    yes.Click();
    EXPECT_THAT(said, ElementsAre("no", "yes"));
}

}  // namespace
