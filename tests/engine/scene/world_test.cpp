/*
 * Loads scenes and switches, moves and destroys objects through the world singleton, then checks
 * the order in which components are called. Components write a line to one shared list from their
 * callbacks; a test changes the world, lets the app take a step where loading or destroying is put
 * off, then takes the list and compares it. Taking empties the list, so a check covers what came
 * after the last one. Scene texts come from a map in the fixture, which the world reads by name.
 */
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> calls;

class Looker : public Component {
public:
    std::string looksFor;
    static constexpr auto Fields() { return ListFields(Field("looksFor", &Looker::looksFor)); }

protected:
    void Created() override {
        calls.push_back(Name() + " Created");
        // Looks while other objects may still wait for their own Created: "found b" ahead of "b
        // Created" shows that b was already there.
        if (!looksFor.empty() && World::Instance().FindByName(looksFor)) calls.push_back("found " + looksFor);
    }
    void Start() override { calls.push_back(Name() + " Start"); }
    void Destroyed() override { calls.push_back(Name() + " Destroyed"); }
};

class WorldTest : public EngineTest {
public:
    WorldTest() {
        calls.clear();
        ComponentTypes::Register<Looker>("Looker");
        world.AddSource(Bind<&WorldTest::TextOf>(this));
    }
    std::optional<std::string> TextOf(const std::string& name) const {
        const auto found = scenes.find(name);
        return found == scenes.end() ? std::nullopt : std::optional(found->second);
    }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }

    World& world = World::Instance();
    // The million open brackets of "deep" would exhaust the stack of a parser that recursed
    // without a limit.
    std::map<std::string, std::string> scenes{
        {"one", R"({"objects": [{"name": "a", "components": [{"type": "Looker", "looksFor": "b"}]},
                                {"name": "b", "components": [{"type": "Looker"}]}]})"},
        {"two",
         R"({"objects": [{"name": "kept", "keep": true, "components": [{"type": "Looker"}]}, {"name": "goes"}]})"},
        {"odd", R"({"objects": [{"name": "odd", "layer": "nowhere", "components": [{"type": "NoSuchThing"},
                    {"type": "Looker", "looksFor": [1], "nothing": 2}]}]})"},
        {"broken", R"({"objects": [)"},
        {"deep", std::string(1'000'000, '[')},
    };
};

TEST_F(WorldTest, AllObjectsOfASceneAreThereBeforeTheFirstCall) {
    const Task<Scene*> load = world.LoadAdditive("one");
    EXPECT_FALSE(load.IsDone());
    app.Step();
    ASSERT_TRUE(load.IsDone());
    EXPECT_THAT(Take(), ElementsAre("a Created", "found b", "b Created", "a Start", "b Start"));
    EXPECT_EQ(load.Get()->Roots().size(), 2u);
}

TEST_F(WorldTest, ASingleLoadSparesOnlyWhatIsKept) {
    (void)world.LoadAdditive("two");
    app.Step();
    Take();
    const Task<Scene*> load = world.LoadSingle("one");
    // Asked for twice before a step: both tasks end with the same scene, and its objects are
    // created once.
    const Task<Scene*> again = world.LoadSingle("one");
    app.Step();
    EXPECT_EQ(load.Get(), again.Get());
    EXPECT_THAT(Take(), ElementsAre("a Created", "found b", "b Created", "a Start", "b Start"));
    EXPECT_EQ(world.FindByName("goes"), nullptr);
    EXPECT_NE(world.FindByName("kept"), nullptr);
    EXPECT_EQ(world.Scenes().size(), 1u);
}

TEST_F(WorldTest, OfSeveralSingleLoadsTheLastOneStays) {
    (void)world.LoadSingle("one");
    (void)world.LoadSingle("two");
    (void)world.LoadSingle("one");
    app.Step();
    ASSERT_EQ(world.Scenes().size(), 1u);
    EXPECT_EQ(world.Scenes()[0]->Name(), "one");
}

/// Puts another object in place of its own, or takes its whole scene away.
class Changer : public Component {
public:
    bool unloads = false;
    static constexpr auto Fields() { return ListFields(Field("unloads", &Changer::unloads)); }

protected:
    void Created() override {
        if (unloads) return;
        Object::New("in its place", object().Parent()).Add<Looker>();
        DestroyNow(&object());
    }
    void Destroyed() override {
        if (unloads) World::Instance().Unload(*object().GetScene());
    }
};

TEST_F(WorldTest, WhoIsReplacedWhileItIsCreatedHidesNobody) {
    // Inactive at first, so that nobody is created before the children stand side by side.
    // Activation then walks them while the first removes itself: a walk by plain index would go on
    // to slot 1 after "next" had moved up to slot 0, and miss it.
    Object& parent = Object::NewInactive("parent");
    Object::New("replaced", &parent).Add<Changer>();
    Object::New("next", &parent).Add<Looker>();
    parent.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("in its place Created", "next Created"));
}

TEST_F(WorldTest, ASceneCanGoWhileOneOfItsObjectsGoes) {
    ComponentTypes::Register<Changer>("Changer");
    scenes["goes"] = R"({"objects": [{"name": "a", "components": [{"type": "Changer", "unloads": true}]},
                                     {"name": "b", "components": [{"type": "Looker"}]}]})";
    (void)world.LoadAdditive("one");
    (void)world.LoadAdditive("goes");
    app.Step();
    Take();
    Destroy(world.Find("goes")->Roots()[0]);
    app.Step();
    EXPECT_EQ(world.Find("goes"), nullptr);
    // Scene "one" also has a Looker on an object named b; a single call shows that just the
    // unloaded scene lost its objects. The destroyed a carries no Looker and so leaves no line.
    EXPECT_THAT(Take(), ElementsAre("b Destroyed"));
    (void)world.LoadAdditive("goes");
    (void)world.LoadSingle("one");
    app.Step();
    EXPECT_EQ(world.Scenes().size(), 1u);
}

/// Takes its object with it.
class Last : public Component {
protected:
    void Destroyed() override { DestroyNow(&object()); }
};

TEST_F(WorldTest, AllComponentsHearThatTheirObjectGoesWithOneOfThem) {
    Object& object = Object::New("object");
    Last& last = object.Add<Last>();
    object.Add<Looker>();
    Take();
    // Only the component is destroyed here; its Destroyed then takes the object, and the Looker
    // must hear of it once, not twice or never.
    DestroyNow(&last);
    EXPECT_THAT(Take(), ElementsAre("object Destroyed"));
    EXPECT_EQ(world.FindByName("object"), nullptr);
}

TEST_F(WorldTest, WhatIsWrongInASceneIsLoggedAndTheRestWorks) {
    for (const char* name : {"broken", "deep", "missing"}) {
        const Task<Scene*> load = world.LoadAdditive(name);
        app.Step();
        EXPECT_EQ(load.Get(), nullptr);
        EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u) << name;
    }
    (void)world.LoadAdditive("odd");
    app.Step();
    // One error for each oddity: the unknown layer, the unknown type, a list where a string
    // belongs, and a field that Looker does not have. The object and its Looker are made all the
    // same.
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 4u);
    EXPECT_THAT(Take(), ElementsAre("odd Created", "odd Start"));
}

TEST_F(WorldTest, ActivationRunsTheWholeSubtreeBeforeItReturns) {
    Object& root = Object::NewInactive("root");
    Object& off = Object::NewInactive("off", &root);
    off.Add<Looker>();
    Object& leaf = Object::New("leaf", &root);
    leaf.Add<Looker>();
    EXPECT_THAT(Take(), IsEmpty());
    // No step is taken in this test, so Created comes from SetActive itself. "off" is switched off
    // in its own right and stays silent until its own call; FindByName passes over it while Child
    // still finds it.
    root.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("leaf Created"));
    EXPECT_EQ(world.FindByName("off"), nullptr);
    EXPECT_EQ(root.Child("off"), &off);
    off.SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("off Created"));
}

TEST_F(WorldTest, APlacementFollowsItsParents) {
    Object& parent = Object::New("parent");
    parent.SetLocalPosition({1, 2, 3});
    parent.SetLocalEuler({0, 90, 0});
    parent.SetLocalScale({2, 2, 2});
    Object& child = Object::New("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    // The child's (0, 0, 1) is scaled to (0, 0, 2), turned a quarter about y to (2, 0, 0), then
    // moved by (1, 2, 3) to (3, 2, 3).
    EXPECT_NEAR(Distance(child.Position(), {3, 2, 3}), 0, 1e-5);
    EXPECT_NEAR(Distance(child.Forward(), {1, 0, 0}), 0, 1e-5);
    child.SetParent(nullptr, true);
    EXPECT_NEAR(Distance(child.Position(), {3, 2, 3}), 0, 1e-5);
    EXPECT_NEAR(Distance(child.LocalScale(), {2, 2, 2}), 0, 1e-5);
    parent.SetParent(&child);
    child.SetParent(&parent);
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
}

TEST(MathTest, EulerAnglesGoRoundAsZThenXThenY) {
    const Quat turn = Quat::FromEuler({20, 130, 250});
    const Vec3 back = turn.Euler();
    EXPECT_NEAR(back.x, 20, 1e-3);
    EXPECT_NEAR(back.y, 130, 1e-3);
    EXPECT_NEAR(back.z, 250, 1e-3);
    // A product applies its rightmost factor first: 250 about z, then 20 about x, then 130 about
    // y.
    EXPECT_NEAR(
        AngleBetween(turn, Quat::FromEuler({0, 130, 0}) * Quat::FromEuler({20, 0, 0}) * Quat::FromEuler({0, 0, 250})),
        0, 0.1);
    EXPECT_NEAR(Distance(Quat::FromEuler({0, 90, 0}) * Vec3::Forward(), Vec3::Right()), 0, 1e-6);
    EXPECT_NEAR(Distance(Quat::Look({1, 1, 1}) * Vec3::Forward(), Vec3(1, 1, 1).Normalized()), 0, 1e-5);
    EXPECT_EQ(Vec3().Normalized(), Vec3());
}

}  // namespace
