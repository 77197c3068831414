/*
 * Builds the scenery and the actors for tests of movement. MakeBox gives floors, steps and walls,
 * AddCapsule gives a body its shape, and ActorBodyTest joins both and runs time in steps of 0.02
 * s. The floor's top lies at y = 0, so an actor made at height 0 stands on it.
 */
#pragma once

#include "engine/physics/physics.h"
#include "game/characters/movement/actor_controller_crossbar.h"
#include "tests/support/engine_test.h"

/// A piece of scenery, by its lowest and highest corner.
inline engine::Object& MakeBox(std::string_view name, engine::Vec3 from, engine::Vec3 to) {
    engine::Object& box = engine::Object::New(name);
    // A collider lies around its object's position, so the floor from y = -1 to 0 sits at -0.5
    // with a height of 1.
    box.SetPosition((from + to) * 0.5f);
    box.Add<engine::BoxCollider>().size = to - from;
    return box;
}

/// As every actor has one.
inline void AddCapsule(engine::Object& body) {
    auto& capsule = body.Add<engine::CapsuleCollider>();
    capsule.radius = 0.25f;
    capsule.height = 1.85f;
    // Half of the height, which puts the capsule's lower end at the object's position.
    capsule.center = {0, 0.925f, 0};
    using Combine = engine::PhysicsMaterial::Combine;
    capsule.material = {"Frictionless", 0, 0, 0, Combine::Minimum, Combine::Minimum};
}

/// A test with bodies that nobody steers yet.
class ActorBodyTest : public EngineTest {
public:
    static constexpr float kStep = 0.02f;

    game::ActorMovement& MakeActor(const char* name, engine::Vec3 position) {
        engine::Object& body = engine::Object::New(name);
        body.SetPosition(position);
        AddCapsule(body);
        body.Add<engine::RigidBody>();
        // Nothing here adds an ActorMovement, yet it is fetched below: it comes with the crossbar.
        body.Add<game::ActorControllerCrossbar>();
        return *body.Get<game::ActorMovement>();
    }
    engine::Object& MakeFloor() { return MakeBox("floor", {-100, -1, -100}, {100, 0, 100}); }
    void Run(double seconds) { app.Run(seconds, kStep); }
};
