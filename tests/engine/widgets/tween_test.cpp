/*
 * Plays tweens in frames of a chosen length and checks where their objects stand and when the end
 * is reported. Many tests take an object from Mover, start it, let app.Run pass time and then read
 * X and ends. It covers 100 units in a second, so a tenth of a second is worth 10 units. Others
 * call Sample, which sets a place without time passing.
 */
#include "engine/widgets/tween.h"

#include "engine/core/clock.h"
#include "engine/device/screen.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/widget_types.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

class TweenTest : public WidgetsTest {
public:
    /// Moves its object from x = 0 to 100 in a second; off at first.
    TweenPosition& Mover(std::string_view name = "mover") {
        // The object stays inactive until its fields are set and the tween is off, so it can't
        // start with half of its settings.
        Object& object = Object::NewInactive(name, &root);
        TweenPosition& tween = object.Add<TweenPosition>();
        tween.to = {100, 0, 0};
        tween.SetEnabled(false);
        tween.onFinished.Add(Callback<void()>::Of([this] { ends.push_back(Tween::Current()->Name()); }));
        object.SetActive(true);
        app.Step();
        return tween;
    }
    static float X(const Tween& tween) { return tween.object().LocalPosition().x; }
    std::vector<std::string> ends;
};

TEST_F(TweenTest, PlaysWhileItIsEnabledAndEndsOnce) {
    TweenPosition& tween = Mover();
    app.Run(1, 0.25);
    EXPECT_EQ(X(tween), 0);
    tween.SetEnabled(true);
    app.Run(0.5, 0.25);
    EXPECT_FLOAT_EQ(X(tween), 50);
    tween.SetEnabled(false);
    app.Run(1, 0.25);
    EXPECT_FLOAT_EQ(X(tween), 50);
    // It goes on from 50 rather than from the start: a quarter of a second brings it to 75,
    // another one to the end.
    tween.PlayForward();
    app.Run(0.25, 0.25);
    EXPECT_TRUE(ends.empty());
    app.Run(0.25, 0.25);
    EXPECT_EQ(X(tween), 100);
    EXPECT_FALSE(tween.IsEnabled());
    EXPECT_THAT(ends, testing::ElementsAre("mover"));
    EXPECT_EQ(Tween::Current(), nullptr);

    // The list stays, the other one is used up.
    int once = 0;
    tween.onFinishedOnce.Add(Callback<void()>::Of([&] { ++once; }));
    // The way back and the way forth each report an end, which makes three with the first, while
    // the single-use notice is gone after the way back.
    tween.PlayBack();
    app.Run(1, 0.25);
    EXPECT_EQ(X(tween), 0);
    tween.Toggle();
    app.Run(1, 0.25);
    EXPECT_EQ(X(tween), 100);
    EXPECT_EQ(ends.size(), 3u);
    EXPECT_EQ(once, 1);
}

TEST_F(TweenTest, NeverEndsInsideTheCallThatStartsIt) {
    TweenPosition& tween = Mover();
    tween.duration = 0;
    tween.PlayForward();
    EXPECT_TRUE(ends.empty());
    // Even without a duration the end waits for the next frame, so nobody is called back before
    // PlayForward has returned.
    app.Step();
    EXPECT_EQ(ends.size(), 1u);
    EXPECT_EQ(X(tween), 100);

    tween.duration = 1;
    tween.ResetToBeginning();
    EXPECT_EQ(X(tween), 0);
    // FinishNow acts on a tween that plays; this one has been off since its end and stays at 0.
    // Once started, it ends within the call, without a frame.
    tween.FinishNow();
    EXPECT_EQ(X(tween), 0) << "it doesn't play";
    tween.PlayForward();
    tween.FinishNow();
    EXPECT_EQ(X(tween), 100);
    EXPECT_EQ(ends.size(), 2u);
}

TEST_F(TweenTest, ItsNoticesMayStartItAgainOrDestroyIt) {
    TweenPosition& tween = Mover();
    Object& object = tween.object();
    tween.onFinished.Add(Callback<void()>::Of([&] {
        // Mover's own notice was added first and has already counted the current end. The first
        // end starts the tween anew, the second destroys it from within its own list. After that,
        // tween and object refer to nothing, so the checks at the end read ends and root instead.
        if (ends.size() == 2) return DestroyNow(&object);
        tween.ResetToBeginning();
        tween.PlayForward();
    }));
    tween.PlayForward();
    app.Run(1.1, 0.1);
    EXPECT_TRUE(tween.IsEnabled());
    app.Run(1.1, 0.1);
    EXPECT_EQ(ends.size(), 2u);
    EXPECT_EQ(root.Child("mover"), nullptr);
}

TEST_F(TweenTest, WaitsForItsDelayAtEachStart) {
    TweenPosition& tween = Mover();
    tween.from = {40, 0, 0};
    tween.delay = 0.5;
    tween.PlayForward();
    app.Run(0.4, 0.1);
    EXPECT_EQ(X(tween), 0) << "nothing is touched before";
    // Of 1 second in all, 0.5 is left after the delay: half of the way from 40 to 100 is 70.
    app.Run(0.6, 0.1);
    EXPECT_NEAR(X(tween), 70, 0.01);
    // A player who taps needn't wait: without a delay it runs from its beginning.
    tween.ResetToBeginning();
    app.Run(0.2, 0.1);
    tween.delay = 0;
    tween.PlayBack();
    // Neither the time already waited nor the backward direction may count in the new run: half a
    // second from 40 gives 70 again.
    tween.ResetToBeginning();
    tween.PlayForward();
    app.Run(0.5, 0.1);
    EXPECT_NEAR(X(tween), 70, 0.01);
}

TEST_F(TweenTest, LoopsAndComesBack) {
    struct Case {
        TweenStyle style;
        std::vector<float> places;
    };
    for (const Case& test :
         {Case{TweenStyle::Loop, {40, 80, 20, 60, 0, 40}}, Case{TweenStyle::PingPong, {40, 80, 80, 40, 0, 40}}}) {
        TweenPosition& tween = Mover();
        tween.style = test.style;
        tween.PlayForward();
        for (const float place : test.places) {
            app.Step(0.2);
            app.Step(0.2);
            // Each place is 0.4 seconds further on: after 1.2 a loop is at 20, and a ping-pong at
            // 80 on its way back. The remainder makes 100 and 0 the same place, and the added 0.01
            // does so for a value just short of 100.
            EXPECT_NEAR(std::fmod(X(tween) + 0.01f, 100.0f), place, 0.1f) << int(test.style);
        }
        EXPECT_TRUE(ends.empty());
        // A loop without duration must neither report an end nor keep the frame from returning.
        tween.duration = 0;
        app.Run(0.3, 0.1);
        EXPECT_TRUE(ends.empty());
        DestroyNow(&tween.object());
    }
}

TEST_F(TweenTest, ALoopMayRest) {
    TweenPosition& tween = Mover();
    tween.style = TweenStyle::Loop;
    tween.rest = 1.2f;
    tween.PlayForward();
    // A second of play and 1.2 of rest make a round of 2.2, so 2.5 seconds lie 0.3 into the second
    // round. A frame is worth 10 units, and the tolerance of 11 lets the start lag by one.
    for (const float place : {40.0f, 90.0f, 100.0f, 100.0f, 20.0f, 70.0f}) {
        app.Run(0.5, 0.1);
        EXPECT_NEAR(X(tween), place, 11);
    }
}

TEST_F(TweenTest, FollowsGameTimeUnlessToldOtherwise) {
    TweenPosition& slow = Mover("slow");
    TweenPosition& steady = Mover("steady");
    steady.ignoreTimeScale = true;
    Clock::Instance().timeScale = 0.5f;
    slow.PlayForward();
    steady.PlayForward();
    app.Run(0.8, 0.1);
    EXPECT_NEAR(X(slow), 40, 0.01);
    EXPECT_NEAR(X(steady), 80, 0.01);
}

TEST_F(TweenTest, IsHeldByAnInactiveObjectAndPlaysOnce) {
    TweenPosition& tween = Mover();
    tween.object().SetActive(false);
    tween.PlayForward();
    app.Run(2, 0.5);
    EXPECT_TRUE(ends.empty());
    tween.object().SetActive(true);
    app.Run(1, 0.1);
    EXPECT_EQ(ends.size(), 1u);
}

TEST_F(TweenTest, FadesThePanelElseTheWidgetElseWhatIsBelow) {
    Object& holder = Object::New("holder", &root);
    Widget& first = Make("first", {}, 10, 10, &holder);
    Widget& inner = Make("inner", {}, 10, 10, &first.object());
    Object& page = Object::New("page", &holder);
    Panel& panel = page.Add<Panel>();
    TweenAlpha& tween = holder.Add<TweenAlpha>();
    tween.to = 0;
    tween.Sample(0.5f);
    EXPECT_EQ(first.Alpha(), 0.5f);
    EXPECT_EQ(inner.Alpha(), 1) << "else it would fade twice";
    EXPECT_EQ(panel.Alpha(), 0.5f);
    // What to fade is looked up at each Sample: a component added later takes over, and what was
    // faded before keeps its last alpha.
    Widget& own = holder.Add<Widget>();
    tween.Sample(1);
    EXPECT_EQ(own.Alpha(), 0);
    EXPECT_EQ(first.Alpha(), 0.5f);
    holder.Add<Panel>();
    tween.Sample(0);
    EXPECT_EQ(holder.Get<Panel>()->Alpha(), 1);
    EXPECT_EQ(own.Alpha(), 0);
}

TEST_F(TweenTest, GoesBetweenTwoObjectsThatMove) {
    Object& from = Object::New("from", &root);
    Object& to = Object::New("to", &root);
    from.SetLocalPosition({100, 0, 0});
    to.SetLocalPosition({200, 100, 0});
    to.SetLocalEuler({0, 0, 90});
    TweenTransform& tween = Object::New("traveller", &root).Add<TweenTransform>();
    // Without its two objects it leaves its own where it is.
    tween.Sample(1);
    EXPECT_EQ(tween.object().LocalPosition(), Vec3());
    tween.from = from;
    tween.to = to;
    tween.Sample(0.5f);
    EXPECT_NEAR(tween.object().LocalPosition().x, 150, 0.01);
    EXPECT_NEAR(tween.object().LocalPosition().y, 50, 0.01);
    EXPECT_NEAR(tween.object().LocalEuler().z, 45, 0.01);
    // The ends are read at each Sample, so a target that has moved is met where it stands now.
    to.SetLocalPosition({300, 100, 0});
    tween.Sample(1);
    EXPECT_NEAR(tween.object().LocalPosition().x, 300, 0.01);
}

TEST_F(TweenTest, ReadsItsFieldsFromSceneData) {
    RegisterWidgetTypes();
    const auto made = Template::Read(R"({"name": "t", "components": [
        {"type": "Sprite", "mode": "Filled"},
        {"type": "TweenFill", "from": 0.2, "to": 0.8, "duration": 0.5, "curve": "leave", "style": "PingPong", "group": 3}]})",
                                     "t");
    Object& object = made->Instantiate(&root);
    const TweenFill& tween = *object.Get<TweenFill>();
    EXPECT_EQ(tween.from, 0.2f);
    EXPECT_EQ(tween.to, 0.8f);
    EXPECT_EQ(tween.style, TweenStyle::PingPong);
    EXPECT_EQ(tween.curve, Curve({0.5f, 0}, {0.9f, 0.4f}));
    // This curve rises late: a frame from the turn it is most of the way up.
    app.Run(0.51, 0.01);
    EXPECT_GT(object.Get<Sprite>()->FillAmount(), 0.6f);
}

TEST_F(TweenTest, StartsAWholeGroup) {
    TweenPosition& in = Mover("in");
    TweenPosition& out = Mover("out");
    in.group = 1;
    in.Sample(0.7f);
    Tween::PlayGroup(root, 1);
    EXPECT_TRUE(in.IsEnabled());
    EXPECT_EQ(in.Place(), 0);
    EXPECT_FALSE(out.IsEnabled());
}

TEST_F(TweenTest, CurvesKeepTheirEndsAndMayOvershoot) {
    const Curve ease = Curve::Named("ease_in_out").value();
    EXPECT_NEAR(ease(0.5f), 0.5f, 1e-4);
    EXPECT_LT(ease(0.2f), 0.15f);
    EXPECT_NEAR(Curve::Named("arrive").value()(0.5f), 0.946f, 0.001f);
    EXPECT_FALSE(Curve::Named("nowhere"));
    // The second control point lies above 1, which carries the curve past its end before it
    // settles at 1.
    const Curve back({0.3f, 0}, {0.4f, 1.8f});
    EXPECT_GT(back(0.8f), 1.02f);
    for (const Curve& curve : {ease, back, Curve()}) {
        EXPECT_EQ(curve(-1), 0);
        EXPECT_EQ(curve(0), 0);
        EXPECT_EQ(curve(1), 1);
        EXPECT_EQ(curve(7), 1);
    }
    EXPECT_THROW(FromJson<Curve>(Json("nowhere")), JsonError);
    EXPECT_THROW(FromJson<Curve>(Json::Parse(R"({"a": 0, "b": 0, "c": 1, "d": 1})")), JsonError);
    EXPECT_THROW(FromJson<Curve>(Json::Parse("[1, 2, 3]")), JsonError);
    EXPECT_EQ(FromJson<Curve>(Json::Parse("[0.1, 0.2, 0.3, 0.4]")), Curve({0.1f, 0.2f}, {0.3f, 0.4f}));
}

TEST_F(TweenTest, AFrameThatLoadsDoesntSwallowAMove) {
    Screen::Instance().longestMove = 0.05f;
    TweenPosition& tween = Mover();
    tween.PlayForward();
    app.Step(0.01);
    app.Step(0.7);
    // The frame of 0.7 seconds counts as 0.05 and adds 5 units to the 1 of the frame before.
    EXPECT_NEAR(X(tween), 1 + 5, 0.01f);
    app.Run(1);
    EXPECT_EQ(X(tween), 100);
}

}  // namespace
