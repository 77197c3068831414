/*
 * Runs the simulation step by step and checks how bodies fall, touch, slide, pass through triggers
 * and react to switches. MakeBody gives an object a collider, a RigidBody and an Ear, which writes
 * down each call it gets about contacts and triggers; a Driver sets the velocity anew before each
 * simulation step. Tests change the world, let the application run for some time and then compare
 * positions and the Ear's notes with values worked out by hand. A body's own Position() is where
 * the simulation has it, while its object's Position() is where it is drawn, which can lie between
 * two steps.
 */
#include "engine/physics/rigid_body.h"

#include "engine/models/space_types.h"
#include "engine/physics/contact_target.h"
#include "engine/physics/physics.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Notes what its object hears.
class Ear : public Component, public ContactTarget {
public:
    // Entries are "+name" and "-name" for contacts, "in name" and "out name" for triggers, in the
    // order of the calls.
    std::vector<std::string> heard;
    // Counts the steps of contacts and of triggers together, so a test that reads it should have
    // only one kind going on.
    int lasting = 0;
    // Overwritten by each call, so it holds the points of the latest contact only.
    std::vector<Contact> contacts;
    // Does nothing unless a test replaces it, so it can be called without a check.
    std::function<void(Collider& other)> onStart = [](Collider&) {};

    void OnContactStart(const Collision& collision) override {
        heard.push_back("+" + collision.other.Name());
        // The first step of a contact is told by OnContactStart, so it is passed on here to be
        // counted and to have its points kept.
        OnContact(collision);
        // Comes last because a test may destroy this very component in it; no member may be used
        // afterwards.
        onStart(collision.other);
    }
    void OnContact(const Collision& collision) override {
        ++lasting;
        contacts.assign(collision.contacts.begin(), collision.contacts.end());
    }
    void OnContactEnd(const Collision& collision) override { heard.push_back("-" + collision.other.Name()); }
    void OnEnter(Collider& other) override { heard.push_back("in " + other.Name()); }
    void OnInside(Collider&) override { ++lasting; }
    void OnLeave(Collider& other) override { heard.push_back("out " + other.Name()); }
};

/// Sets its body's velocity before each simulation.
class Driver : public Component {
public:
    Vec3 velocity;
    // Lets a test work out the way travelled from the steps that really ran, rather than from the
    // time that passed.
    int steps = 0;

protected:
    void PhysicsStep() override {
        ++steps;
        // Set in each step, so that neither contacts nor gravity wear the speed down over time.
        Get<RigidBody>()->SetVelocity(velocity);
    }
};

class RigidBodyTest : public EngineTest {
public:
    template <class T = BoxCollider>
    T& Make(const char* name, Vec3 position) {
        Object& object = Object::New(name);
        object.SetLocalPosition(position);
        return object.Add<T>();
    }
    /// Its top lies at 0.
    BoxCollider& MakeFloor() {
        // One metre thick with its middle at -0.5, which puts the upper side at 0.
        auto& floor = Make("floor", {0, -0.5f, 0});
        floor.size = {100, 1, 100};
        return floor;
    }
    template <class T = BoxCollider>
    RigidBody& MakeBody(const char* name, Vec3 position) {
        // The collider is there before the body is added. The word template is needed since the
        // type of the object expression depends on T.
        auto& body = Make<T>(name, position).object().template Add<RigidBody>();
        body.object().template Add<Ear>();
        return body;
    }
    // The object must have an Ear, as there is no check for a missing one.
    static Ear& EarOf(const Component& component) { return *component.Get<Ear>(); }
    // As long as one step of the simulation, so a frame of this length brings one step.
    static constexpr float kStep = 0.02f;
};

TEST_F(RigidBodyTest, ABodyFallsAndLiesStillAndGoesOnTouchingTheFloor) {
    MakeFloor();
    auto& box = MakeBody("box", {0, 2, 0});
    app.Step(kStep);
    // One step of gravity gives 9.81 * 0.02 = 0.196 m/s.
    EXPECT_NEAR(box.Velocity().y, -9.81f * kStep, 1e-5);
    app.Run(2, kStep);
    EXPECT_NEAR(Distance(box.object().Position(), {0, 0.5f, 0}), 0, 2e-3);
    EXPECT_THAT(EarOf(box).heard, ElementsAre("+floor"));
    const int before = EarOf(box).lasting;
    app.Run(60, kStep);
    // A minute has 60 / 0.02 = 3000 steps, and each has to be told, even though the box has long
    // been lying still. A body that went quiet at rest would fail here.
    EXPECT_NEAR(EarOf(box).lasting, before + 3000, 1);
    EXPECT_THAT(EarOf(box).heard, ElementsAre("+floor"));
    ASSERT_FALSE(EarOf(box).contacts.empty());
    for (const Contact& contact : EarOf(box).contacts) {
        // The normal points from the floor to the box, which is the one being told.
        EXPECT_NEAR(Distance(contact.normal, Vec3::Up()), 0, 1e-3);
        EXPECT_NEAR(contact.point.y, 0, 1e-3);
    }
}

TEST_F(RigidBodyTest, ContactsPointTowardsWhomTheyAreTold) {
    auto& left = MakeBody("left", {-0.6f, 0, 0});
    auto& right = MakeBody("right", {0.6f, 0, 0});
    left.useGravity = right.useGravity = false;
    // The gap is 1.2 - 1 = 0.2 m and closes at 2 m/s, so they meet after 0.1 s, halfway through
    // the run.
    left.SetVelocity({1, 0, 0});
    right.SetVelocity({-1, 0, 0});
    app.Run(0.2, kStep);
    ASSERT_FALSE(EarOf(left).contacts.empty());
    EXPECT_NEAR(EarOf(left).contacts[0].normal.x, -1, 1e-3);
    EXPECT_NEAR(EarOf(right).contacts[0].normal.x, 1, 1e-3);
}

TEST_F(RigidBodyTest, WhatAPhysicsStepSetsIsWhatTheSimulationUses) {
    auto& box = MakeBody("box", {});
    auto& driver = box.object().Add<Driver>();
    driver.velocity = {2, 0, 1};
    box.useGravity = false;
    // Frames as long as a step, a quarter of one and five of them: one second has to bring about
    // 50 steps each time.
    for (const double frame : {0.02, 0.005, 0.1}) {
        const Vec3 from = box.Position();
        const int steps = driver.steps;
        app.Run(1, frame);
        EXPECT_NEAR(driver.steps - steps, 50, 1);
        // In the first round the box starts at rest. If the simulation used a velocity one step
        // late, it would end 0.045 m short, far more than is allowed here.
        EXPECT_NEAR(Distance(box.Position(), from + driver.velocity * (float(driver.steps - steps) * kStep)), 0, 1e-3);
    }
}

TEST_F(RigidBodyTest, BetweenStepsItIsDrawnOnItsWay) {
    auto& box = MakeBody("box", {});
    box.useGravity = false;
    box.object().Add<Driver>().velocity = {3, 0, 0};
    // Gets past the start, so that there are steps to draw between.
    app.Run(0.1);
    float last = box.object().Position().x;
    for (int frame = 0; frame < 100; ++frame) {
        app.Step(1.0 / 144);
        const float now = box.object().Position().x;
        // The body itself jumps 3 * 0.02 = 0.06 m in some frames and stays put in others. What is
        // drawn has to move the same 0.021 m in each.
        ASSERT_NEAR(now - last, 3.0f / 144, 1e-4) << frame;
        last = now;
    }
}

TEST_F(RigidBodyTest, PlacingItsObjectPlacesItAtOnce) {
    auto& box = MakeBody("box", {});
    box.useGravity = false;
    box.object().Add<Driver>().velocity = {1, 0, 0};
    // Frames of 11 ms don't add up to whole steps of 20 ms, so the run ends between two steps,
    // where the drawn place and the body's place differ.
    app.Run(0.1, 0.011);
    const float x = box.Position().x;
    box.object().SetRotation(Quat::AroundAxis(Vec3::Up(), 90));
    EXPECT_EQ(box.Position().x, x);  // where it is, not where it is drawn
    box.object().SetPosition({10, 20, 30});
    EXPECT_EQ(box.Position(), Vec3(10, 20, 30));
    app.Step(0.001);
    // The drawn place must not be blended with the one from before the jump.
    EXPECT_EQ(box.object().Position(), Vec3(10, 20, 30));
    app.Step(kStep);
    // The new place and turn are kept, and one step at 1 m/s adds 0.02 m.
    EXPECT_NEAR(Distance(box.Position(), {10.02f, 20, 30}), 0, 1e-4);
    EXPECT_NEAR(AngleBetween(box.Rotation(), Quat::AroundAxis(Vec3::Up(), 90)), 0, 1e-2);

    // Unlike SetPosition, Move waits for the next step: right after the call the body isn't there
    // yet. That step then also adds the driver's 0.02 m.
    box.Move({0, 0, 0});
    EXPECT_NE(box.Position(), Vec3());
    app.Step(kStep);
    EXPECT_NEAR(Distance(box.Position(), {0.02f, 0, 0}), 0, 1e-4);
}

TEST_F(RigidBodyTest, TriggersTellWhoGoesThroughThem) {
    Make("a box", {0, 0, 0}).size = {2, 2, 2};
    Make<SphereCollider>("a ball", {10, 0, 0}).radius = 1;
    Make<CapsuleCollider>("a post", {20, 0, 0}).radius = 1;
    Make<MeshCollider>("a mesh", {30, 0, 0}).mesh = Mesh::Box({2, 2, 2});
    // Runs before the walker is made, so only the four shapes become triggers.
    for (Collider* trigger : World::Instance().FindAll<Collider>()) {
        trigger->isTrigger = true;
        trigger->object().Add<Ear>();
    }
    // Slightly off the axis in height and depth, so that it doesn't pass exactly through the
    // middle of the shapes.
    auto& walker = MakeBody<CapsuleCollider>("walker", {-5, 0.3f, 0.1f});
    walker.Get<CapsuleCollider>()->radius = 0.25f;
    walker.useGravity = false;
    walker.object().Add<Driver>().velocity = {2, 0, 0};
    // At 2 m/s it gets from -5 to 35, past the last shape, which ends at 31.
    app.Run(20, kStep);
    EXPECT_THAT(EarOf(walker).heard, ElementsAre("in a box", "out a box", "in a ball", "out a ball", "in a post",
                                                 "out a post", "in a mesh", "out a mesh"));
    // 2 and a little at 4 cm a step.
    EXPECT_NEAR(EarOf(walker).lasting, 4 * 62, 12);
    // Both sides are told: the triggers, which have no body of their own, hear of the walker too.
    for (const char* name : {"a box", "a ball", "a post", "a mesh"})
        EXPECT_THAT(World::Instance().FindByName(name)->Get<Ear>()->heard, ElementsAre("in walker", "out walker"));
}

TEST_F(RigidBodyTest, SurfacesRubAndBounceAsTheirMaterialsSay) {
    using Combine = PhysicsMaterial::Combine;
    auto& floor = MakeFloor();
    // With the highest bounce on the floor's side, each way of combining gives another result. For
    // example 0.5 and 1 average to 0.75, and 0.75² = 0.56 m, while the minimum of 0.7 and 1 gives
    // 0.49 m.
    floor.material.bounciness = 1;
    struct Case {
        float friction, bounciness;
        Combine frictionCombine, bounceCombine;
        // The way slid in 0.9 s and the height of the first jump. With 0.2 averaged against the
        // floor's 0.6 the friction is 0.4, and 2² / (2 * 0.4 * 9.81) = 0.51 m. Without friction it
        // is 2 * 0.9 = 1.8 m.
        float slides, jumps;
    };
    // In 0.9 s it slides v² / 2µg at most, and it comes back from 1 m to e² m.
    const std::vector<Case> cases{
        {0.6f, 0, Combine::Average, Combine::Minimum, 0.34f, 0},
        {0, 0, Combine::Minimum, Combine::Minimum, 1.8f, 0},
        {0.2f, 0, Combine::Average, Combine::Multiply, 0.51f, 0},
        {0.2f, 0.5f, Combine::Multiply, Combine::Average, 1.32f, 0.56f},
        {0, 0.7f, Combine::Maximum, Combine::Minimum, 0.34f, 0.49f},
    };
    for (const Case& c : cases) {
        auto& box = MakeBody("slider", {0, 0.5f, 0});
        auto& ball = MakeBody<SphereCollider>("ball", {5, 1.5f, 0});
        for (RigidBody* body : {&box, &ball})
            body->Get<Collider>()->material = {"",           c.friction,        c.friction,
                                               c.bounciness, c.frictionCombine, c.bounceCombine};
        // Keeps the box from tipping over, which would spoil the measured way.
        box.keepsRotation = true;
        // The box is only there to slide, so whatever bounce the case names is taken away from it
        // again.
        box.Get<Collider>()->material.bounceCombine = Combine::Minimum;
        box.Get<Collider>()->material.bounciness = 0;
        app.Run(0.1, kStep);
        const float from = box.Position().x;
        box.SetVelocity({2, 0, 0});
        float top = 0;
        // 45 steps are the 0.9 s the table is made for. The ball needs about 0.45 s to fall 1 m,
        // so the top of its first jump lies within them.
        for (int i = 0; i < 45; ++i) {
            app.Step(kStep);
            // Counts only while it rises, or the height it was dropped from could win. The 0.5
            // taken off is its radius.
            if (ball.Velocity().y > 0) top = std::max(top, ball.Position().y - 0.5f);
        }
        EXPECT_NEAR(box.Position().x - from, c.slides, 0.06f);
        EXPECT_NEAR(top, c.jumps, 0.07f);
        // Clears the place for the next pair, which starts in the same spot.
        DestroyNow(&box.object());
        DestroyNow(&ball.object());
    }
}

TEST_F(RigidBodyTest, ABodyIsAllCollidersBelowIt) {
    MakeFloor();
    // A table, and a trigger that doesn't hold it up.
    Object& table = Object::New("table");
    table.SetPosition({0, 2, 0});
    const auto add = [&](const char* name, Vec3 position, Vec3 size) {
        Object& part = Object::New(name, &table);
        part.SetLocalPosition(position);
        part.Add<BoxCollider>().size = size;
        // A Ref rather than a plain reference, as one of the parts is destroyed later.
        return Ref<Object>(part);
    };
    add("top", {}, {3, 0.2f, 1});
    const Ref<Object> left = add("left", {-1, -0.5f, 0}, {0.2f, 1, 1});
    const Ref<Object> right = add("right", {1, -0.5f, 0}, {0.2f, 1, 1});
    // Reaches down to -1.4, below the legs, which end at -1. If it were solid, the table would
    // rest at 1.4 and not at 1.
    const Ref<Object> below = add("below", {0, -0.9f, 0}, {1, 1, 1});
    below->Get<Collider>()->isTrigger = true;
    below->Add<Ear>();
    auto& body = table.Add<RigidBody>();
    table.Add<Ear>();
    app.Run(2, kStep);
    EXPECT_NEAR(table.Position().y, 1, 5e-3);
    // Each leg tells of the floor by itself, hence two equal entries. Their order isn't fixed, so
    // it isn't compared.
    EXPECT_THAT(EarOf(body).heard, testing::UnorderedElementsAre("+floor", "+floor", "in floor"));
    EXPECT_THAT(below->Get<Ear>()->heard, ElementsAre("in floor"));
    EXPECT_EQ(right->Get<Collider>()->Body(), &body);

    DestroyNow(left.Get());
    // The remaining leg now spans 0.1 to 1.1 and stands on the board instead of under it. The
    // board, 0.2 thick, comes to lie on the floor with its middle at 0.1, so changes to the parts
    // count while the body lives.
    right->SetLocalPosition({1, 0.6f, 0});
    app.Run(2, kStep);
    EXPECT_NEAR(table.Position().y, 0.1f, 5e-3);
}

TEST_F(RigidBodyTest, SceneDataDescribesBodies) {
    // Has to come before the reading, which finds the component types by their names.
    RegisterSpaceTypes();
    const Object& made = Template::Read(R"({"name": "puck", "components": [
        {"type": "SphereCollider", "radius": 2, "material": {"name": "Ice", "dynamicFriction": 0.1, "frictionCombine": "Minimum"}},
        {"type": "RigidBody", "mass": 3, "useGravity": false, "kinematic": true, "keepsRotation": true}]})",
                                        "puck")
                             ->Instantiate();
    // Taking the log shows that the text was read without an error.
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    const auto& body = *made.Get<RigidBody>();
    EXPECT_EQ(std::tuple(body.mass, body.useGravity, body.isKinematic, body.keepsRotation),
              std::tuple(3, false, true, true));
    const PhysicsMaterial& material = made.Get<Collider>()->material;
    EXPECT_EQ(std::tuple(material.name, material.dynamicFriction, material.frictionCombine),
              std::tuple("Ice", 0.1f, PhysicsMaterial::Combine::Minimum));
}

TEST_F(RigidBodyTest, AMeshCarriesWhatLiesOnIt) {
    Object& cart = Object::New("cart");
    for (const char* name : {"left", "right"}) {
        Object& part = Object::New(name, &cart);
        // The parts touch at x = 0, and the ball lies over the middle of the right one.
        part.SetLocalPosition({name[0] == 'l' ? -1.0f : 1.0f, 0, 0});
        part.Add<MeshCollider>().mesh = Mesh::Box({2, 1, 2});
    }
    auto& body = cart.Add<RigidBody>();
    body.isKinematic = true;
    auto& ball = MakeBody<SphereCollider>("ball", {1, 1.1f, 0});
    // High friction in both states, so that the moving surface takes the ball along.
    ball.Get<Collider>()->material.dynamicFriction = ball.Get<Collider>()->material.staticFriction = 5;
    app.Run(0.5, kStep);
    for (int i = 0; i < 50; ++i) {
        // 0.02 m in each step is 1 m/s, so the cart travels 1 m in the loop.
        body.Move(body.Position() + Vec3{0, 0, 0.02f});
        app.Step(kStep);
    }
    EXPECT_NEAR(ball.Position().y, 1, 0.01f);
    // The ball may roll and stay behind the cart, so only a small part of that metre is asked for.
    EXPECT_GT(ball.Position().z, 0.1f);
    // A single start and no end: the contact must not break off while the mesh moves below it.
    EXPECT_THAT(EarOf(ball).heard, ElementsAre("+right"));
}

TEST_F(RigidBodyTest, SwitchesHoldFromTheNextStep) {
    auto& floor = MakeFloor();
    auto& box = MakeBody("box", {0, 0.5f, 0});
    // In 0.2 s a free fall covers about 0.2 m, so 0.1 m tells falling from resting.
    const auto fallen = [&] {
        const float from = box.Position().y;
        app.Run(0.2, kStep);
        return from - box.Position().y > 0.1f;
    };
    EXPECT_FALSE(fallen());
    floor.SetEnabled(false);
    EXPECT_TRUE(fallen());
    // A floor that is switched off counts as left, and the box is told so.
    EXPECT_THAT(EarOf(box).heard, ElementsAre("+floor", "-floor"));
    box.isKinematic = true;
    EXPECT_FALSE(fallen());
    box.isKinematic = false;
    // Without this the box would go on sinking at the speed it had gained, gravity or not.
    box.SetVelocity({});
    box.useGravity = false;
    EXPECT_FALSE(fallen());
    floor.SetEnabled(true);
    box.object().SetPosition({0, 0.5f, 0});
    box.useGravity = true;
    EXPECT_FALSE(fallen());
    box.detectsCollisions = false;
    EXPECT_TRUE(fallen());
    box.detectsCollisions = true;
    box.object().SetPosition({0, 0.5f, 0});
    // Takes away the speed of the fall, so that it starts at rest on the floor.
    box.SetVelocity({});
    EXPECT_FALSE(fallen());
    // Without its body it is scenery, which another one stands on.
    box.SetEnabled(false);
    // Stands on the box, whose top is at 1, so its middle is at 1.5.
    auto& other = MakeBody("other", {0, 1.5f, 0});
    app.Run(0.5, kStep);
    EXPECT_NEAR(other.Position().y, 1.5f, 5e-3);
    // Three metres thick around -0.5, the floor now reaches up to 1, just where the box ended. The
    // other body must stay at 1.5 though its support has been exchanged.
    floor.size = {100, 3, 100};
    DestroyNow(&box.object());
    app.Run(1, kStep);
    EXPECT_NEAR(other.Position().y, 1.5f, 5e-3);
}

TEST_F(RigidBodyTest, WhoeverIsToldMayDestroyAnything) {
    MakeFloor();
    // In turn the callback destroys whom it touched, destroys its own box, switches the other
    // collider off, and throws.
    for (const int victim : {0, 1, 2, 3}) {
        // The lower box reaches up to 0.1 and so into the upper one, which also stands on the
        // floor. Two contacts therefore start, and the second has to cope with what the first
        // callback did. The Refs are there to tell afterwards which box is left.
        const Ref<RigidBody> box = MakeBody("box", {0, 0.5f, 0}), below = MakeBody("below", {0, -0.4f, 0});
        below->isKinematic = true;
        EarOf(*box).onStart = [&](Collider& other) {
            if (victim == 0) DestroyNow(&other.object());
            if (victim == 1) DestroyNow(&box->object());
            if (victim == 2) other.SetEnabled(false);
            if (victim == 3) throw std::runtime_error("no");
        };
        app.Run(0.5, kStep);
        // Both callbacks throw and both errors are logged: the first must not keep the second
        // contact from being told.
        EXPECT_EQ(TakeLog(LogLevel::Exception).size(), victim == 3 ? 2u : 0u);
        for (const auto& body : {box, below})
            if (body) DestroyNow(&body->object());
        // Restores what a round may have destroyed or switched off, so that the next one begins
        // with a whole floor.
        if (!World::Instance().FindByName("floor")) MakeFloor();
        World::Instance().FindByName("floor")->Get<Collider>()->SetEnabled(true);
    }
}

TEST_F(RigidBodyTest, AFastOneStaysAboveAThinFloor) {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}};
    // A sheet without thickness, whose two triangles are wound so that they face up.
    mesh->indices = {0, 1, 2, 0, 2, 3};
    Make<MeshCollider>("floor", {}).mesh = mesh;
    // After 39 m of falling it does nearly 28 m/s, more than half a metre in a step, so a check at
    // the end of each step alone could find it beyond the sheet.
    auto& box = MakeBody<CapsuleCollider>("box", {3, 40, 7});
    app.Run(6, kStep);
    EXPECT_NEAR(box.Position().y, 1, 0.01f);
}

}  // namespace
