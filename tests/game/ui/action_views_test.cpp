/*
 * Checks views that tie a widget to globals and events: text fields, held buttons, pictures,
 * tweens and widgets that are found by an id. A test sets up a view through With, lets the app
 * step once, then changes a global, dispatches an event or plays a key or touch, and looks at the
 * widget. Events that views raise are gathered in order in the fixture's list. For pictures, a
 * pool that the test controls takes the real one's place and counts what is handed out and given
 * back.
 */
#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/ui/input/click_and_hold_view.h"
#include "game/ui/input/input_view.h"
#include "game/ui/menus/tween_view.h"
#include "game/ui/pictures/local_image_view.h"
#include "game/ui/pictures/remote_image_view.h"
#include "game/ui/widget_tool_view.h"
#include "game/ui/widgets.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ActionViewsTest : public ViewsTest {
public:
    // The lambda keeps its own copy of the name, since the listener outlives this call.
    void Hear(const std::string& event) {
        dispatcher.AddListener(event, Callback<void()>::Of([this, event] { events.push_back(event); }));
    }
    // A field needs a label on the same object to show its text. The view writes what is typed to
    // the global named by target.
    InputField& MakeField(const std::string& target) {
        Object& object = Make<Label>(target).object();
        auto& field = object.Add<InputField>();
        With<InputView>(object, [&](InputView& v) { v.target = target; });
        return field;
    }
    std::vector<std::string> events;
};

TEST_F(ActionViewsTest, TypedTextGoesToItsKeyUntilAnEventEmptiesTheField) {
    InputField& name = MakeField("runtime.name");
    InputField& city = MakeField("runtime.city");
    app.Step();
    name.SetText("Mira");
    city.SetText("Porto");
    EXPECT_EQ(globals.Get<std::string>("runtime.name"), "Mira");
    // An event with the key's own name empties the field, but only if it carries true.
    dispatcher.Dispatch("runtime.name", false);
    EXPECT_EQ(name.Text(), "Mira");
    dispatcher.Dispatch("runtime.name", true);
    EXPECT_EQ(name.Text(), "");
    // The global is emptied along with the field, so the two don't drift apart.
    EXPECT_EQ(globals.Get<std::string>("runtime.name"), "");
    EXPECT_EQ(city.Text(), "Porto");
    dispatcher.Dispatch("RESET_INPUT");
    EXPECT_EQ(city.Text(), "");
}

TEST_F(ActionViewsTest, TabGoesOneFieldOn) {
    std::vector<InputField*> fields;
    for (const char* target : {"runtime.a", "runtime.b", "runtime.c"}) fields.push_back(&MakeField(target));
    // Field 0 leads to 1 and 1 to 2. The last leads nowhere, which is why the third Tab below
    // leaves the focus where it is.
    for (size_t i = 0; i + 1 < fields.size(); ++i) fields[i]->Get<InputView>()->nextInput = fields[i + 1];
    fields[0]->SetFocused(true);
    app.Step();
    Key(Key::Tab);
    EXPECT_TRUE(fields[1]->IsFocused());
    Key(Key::Tab);
    EXPECT_TRUE(fields[2]->IsFocused());
    Key(Key::Tab);
    EXPECT_TRUE(fields[2]->IsFocused());
}

TEST_F(ActionViewsTest, SubmittingClicksTheButtonOrElseGoesOn) {
    InputField& name = MakeField("runtime.name");
    InputField& city = MakeField("runtime.city");
    auto& button = Make("Send").object().Add<Button>();
    button.onClick.Add(Callback<void()>::Of([this] { events.push_back("sent"); }));
    // Name has a next field and no button, city a button and no next field, so that Enter has one
    // way to go in each.
    name.Get<InputView>()->nextInput = city;
    city.Get<InputView>()->SubmitButton = button;
    name.SetFocused(true);
    app.Step();
    Key(Key::Enter);
    EXPECT_TRUE(city.IsFocused());
    EXPECT_THAT(events, IsEmpty());
    Key(Key::Enter);
    // Clicking the button also ends the typing.
    EXPECT_FALSE(city.IsFocused());
    EXPECT_THAT(events, ElementsAre("sent"));
}

TEST_F(ActionViewsTest, AHoldRaisesItsEventOnceAndCanBeTakenUpAgain) {
    auto& sprite = Make<Sprite>();
    sprite.SetMode(Sprite::Mode::Filled);
    sprite.SetFillAmount(0);
    Object& object = sprite.object();
    object.Add<TouchArea>();
    auto& back = object.Add<TweenFill>();
    // Off at first, so that the sprite doesn't begin to empty before a hold has been broken off.
    back.SetEnabled(false);
    back.to = 0;
    back.duration = 2;
    With<ClickAndHoldView>(object, [&](ClickAndHoldView& v) {
        v.eventName = "HELD";
        v.timeToHold = 1;
        v.spriteToFill = sprite;
        v.tween = back;
    });
    Hear("HELD");
    app.Step();

    Press({0, 0});
    app.Run(0.5);
    // Half of the one second that a hold takes fills half of the sprite.
    EXPECT_NEAR(sprite.FillAmount(), 0.5f, 0.06f);
    Release({0, 0});
    app.Run(0.4);
    // The way back starts at the fill that was reached: 0.4 of its 2 seconds take a fifth of 0.5,
    // which leaves 0.4.
    EXPECT_NEAR(sprite.FillAmount(), 0.4f, 0.08f);
    EXPECT_THAT(events, IsEmpty());

    // The next hold goes on from where the sprite is.
    Press({0, 0});
    // From 0.4, a hold of one second still needs 0.6 seconds. After 0.5 the sprite is at about 0.9
    // and nothing has been raised; 0.2 more bring it over the end.
    app.Run(0.5);
    EXPECT_THAT(events, IsEmpty());
    app.Run(0.2);
    EXPECT_THAT(events, ElementsAre("HELD"));
    // Holding on past the end raises nothing more. It takes a release and a new press.
    app.Run(1.5);
    EXPECT_THAT(events, ElementsAre("HELD"));
    Release({0, 0});
    Press({0, 0});
    app.Run(1.2);
    EXPECT_THAT(events, ElementsAre("HELD", "HELD"));
}

TEST_F(ActionViewsTest, WithoutATimeAPressIsEnough) {
    Object& object = Make().object();
    object.Add<TouchArea>();
    With<ClickAndHoldView>(object, [](ClickAndHoldView& v) {
        v.eventName = "HELD";
        v.eventToFireWhilePressed = "PRESSED";
    });
    Hear("HELD");
    Hear("PRESSED");
    app.Step();
    Press({0, 0});
    // Both are there right after the press, the one for pressing first. Holding on for 0.2 seconds
    // adds none.
    EXPECT_THAT(events, ElementsAre("PRESSED", "HELD"));
    app.Run(0.2);
    EXPECT_THAT(events, ElementsAre("PRESSED", "HELD"));
}

/// Hands out pictures when the test says so, and counts who has them.
class SlowPool : public ITexturePool {
public:
    static SlowPool& Instance() { return Single<SlowPool>(); }

    // Keeps the request and returns a task that stays open until Finish. Requests are numbered
    // from 0 in the order of asking and stay in the list, so a number remains good for the whole
    // test.
    Task<TexturePtr> GetTexture(std::string path) override {
        auto& request = requests.emplace_back(std::move(path), TaskSource<TexturePtr>());
        return request.second.Task();
    }
    // A local picture is there at once and counts as handed out. An empty path gives none.
    TexturePtr GetLocalTexture(const std::string& path) override { return path.empty() ? nullptr : Give(path); }
    void Release(const std::string&) override {}
    // Counts by the texture's name, which Give has set to its path. A count of 0 means that
    // everything handed out for that path has come back.
    void Release(const TexturePtr& texture) override { --uses[texture->name]; }

    TexturePtr Give(const std::string& path) {
        const TexturePtr texture = Texture::FromPixels(1, 1, {255, 255, 255, 255});
        texture->name = path;
        ++uses[path];
        return texture;
    }
    // Counts the picture as handed out even if nobody wants it any more, so whoever asked for it
    // has to give it back.
    void Finish(size_t request) { requests[request].second.Finish(Give(requests[request].first)); }

    std::vector<std::pair<std::string, TaskSource<TexturePtr>>> requests;
    std::map<std::string, int> uses;
};

TEST_F(ActionViewsTest, ALocalPictureFollowsItsKeyAndIsGivenBack) {
    // Must come before the view asks for a pool, or it would get another one.
    Provided<ITexturePool>::By<SlowPool>();
    auto& uses = SlowPool::Instance().uses;
    auto& picture = Make<TextureView>();
    With<LocalImageView>(picture.object(), [](LocalImageView& v) { v.variable = "runtime.picture"; });
    globals.Set("runtime.picture", "park");
    app.Step();
    EXPECT_EQ(picture.GetTexture()->name, "park");
    globals.Set("runtime.picture", "pond");
    // The old picture goes back within Set, without a step of the app.
    EXPECT_EQ(uses["park"], 0);
    globals.Set("runtime.picture", "");
    EXPECT_EQ(picture.GetTexture(), nullptr);
    globals.Set("runtime.picture", "pond");
    EXPECT_EQ(uses["pond"], 1);
    DestroyNow(&picture.object());
    // A view that is destroyed gives back what it still shows.
    EXPECT_EQ(uses["pond"], 0);
}

TEST_F(ActionViewsTest, APictureThatComesTooLateIsGivenBackAndNeverShown) {
    Provided<ITexturePool>::By<SlowPool>();
    SlowPool& pool = SlowPool::Instance();
    auto& picture = Make<TextureView>();
    With<RemoteImageView>(picture.object(), [](RemoteImageView& v) { v.variable = "runtime.picture"; });
    globals.Set("runtime.picture", "park");
    app.Step();
    globals.Set("runtime.picture", "pond");
    globals.Set("runtime.picture", "bench");
    // Setting the key twice while the first picture is under way makes requests 0 for park, 1 for
    // pond and 2 for bench.
    ASSERT_EQ(pool.requests.size(), 3u);
    pool.Finish(2);
    // Park was asked for first but comes after bench. It must neither replace bench nor stay
    // counted.
    pool.Finish(0);
    EXPECT_EQ(picture.GetTexture()->name, "bench");
    EXPECT_EQ(pool.uses["park"], 0);

    globals.Set("runtime.picture", "park");
    EXPECT_EQ(pool.uses["bench"], 0);
    // Request 3 is open now. The widget shows nothing until then, because bench has already been
    // given back.
    EXPECT_EQ(picture.GetTexture(), nullptr);
    DestroyNow(&picture.object());
    // Two pictures come after their view is gone. Both must be given back without touching the
    // destroyed widget.
    pool.Finish(1);
    pool.Finish(3);
    EXPECT_EQ(pool.uses["pond"], 0);
    EXPECT_EQ(pool.uses["park"], 0);
}

TEST_F(ActionViewsTest, AnEventPlaysATweenThatHidesItsObjectAtTheEnd) {
    Object& object = Make<Sprite>().object();
    auto& tween = object.Add<TweenAlpha>();
    tween.duration = 0.5f;
    tween.from = 0;
    // Four steps for the end: an event, an event without a name, an option that doesn't exist, and
    // hiding. The two wrong ones are there to show that they are told and don't keep the last from
    // running.
    With<TweenView>(object, [](TweenView& v) {
        v.eventName = "STAMP";
        v.onTweenFinish = {{TweenView::AfterTweenOptions::FIRE_EVENT, "STAMPED"},
                           {TweenView::AfterTweenOptions::FIRE_EVENT, ""},
                           {TweenView::AfterTweenOptions(9), ""},
                           {TweenView::AfterTweenOptions::CHANGE_VISIBILITY, ""}};
    });
    Hear("STAMPED");
    app.Step();
    // The view hides its object at the start, until the event shows it.
    EXPECT_FALSE(object.IsActive());

    dispatcher.Dispatch("STAMP");
    EXPECT_TRUE(object.IsActive());
    app.Run(0.3);
    // Starts the tween of 0.5 seconds anew after 0.3. So it still runs at 0.6, when the first run
    // would have ended, and ends in the next 0.3 seconds.
    dispatcher.Dispatch("STAMP");
    app.Run(0.3);
    EXPECT_TRUE(object.IsActive());
    EXPECT_THAT(events, IsEmpty());
    app.Run(0.3);
    EXPECT_FALSE(object.IsActive());
    EXPECT_THAT(events, ElementsAre("STAMPED"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("No event to fire", "Invalid option for tween finished: 9"));
}

TEST_F(ActionViewsTest, WidgetsThatSwapTheirIdsAreBothFound) {
    globals.Set("runtime.first", "a");
    globals.Set("runtime.second", "b");
    auto& first = Make("first");
    auto& second = Make("second");
    // With "a" in runtime.first, the id becomes "button_a".
    With<WidgetToolView>(first.object(), [](WidgetToolView& v) { v.expression = "button_#[runtime.first]#"; });
    With<WidgetToolView>(second.object(), [](WidgetToolView& v) { v.expression = "button_#[runtime.second]#"; });
    app.Step();
    EXPECT_EQ(Widgets::Instance().Get("button_a"), &first);
    globals.Set("runtime.first", "b");
    // Between the two sets both widgets go by "button_b". When second leaves that id, the entry
    // must stay, because first has it now.
    globals.Set("runtime.second", "a");
    EXPECT_EQ(Widgets::Instance().Get("button_a"), &second);
    EXPECT_EQ(Widgets::Instance().Get("button_b"), &first);
    globals.Set("runtime.first", "c");
    EXPECT_FALSE(Widgets::Instance().Contains("button_b"));
    DestroyNow(&first.object());
    EXPECT_FALSE(Widgets::Instance().Contains("button_c"));
}

TEST_F(ActionViewsTest, AnIdThatCantBeToldLeavesItsWidgetWithoutOne) {
    globals.Set("runtime.ready", true);
    auto& widget = Make();
    // The inner placeholder is filled first, and its value then chooses: true gives "go", false
    // gives "wait".
    With<WidgetToolView>(widget.object(),
                         [](WidgetToolView& v) { v.expression = "#[#[runtime.ready]#$?$go$:$wait]#"; });
    app.Step();
    EXPECT_EQ(Widgets::Instance().Get("go"), &widget);
    // "perhaps" is neither true nor false, so no id can be worked out. That is logged and not
    // thrown at whoever sets the global, and the old id is dropped.
    EXPECT_NO_THROW(globals.Set("runtime.ready", "perhaps"));
    EXPECT_FALSE(Widgets::Instance().Contains("go"));
    EXPECT_THAT(TakeLog(LogLevel::Exception), testing::SizeIs(1));
    // A failure isn't final: the next good value gives the widget an id again.
    globals.Set("runtime.ready", false);
    EXPECT_EQ(Widgets::Instance().Get("wait"), &widget);
}

}  // namespace
