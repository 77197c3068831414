// A physics step of the game's people among a place's things, beside the same bodies in the bare library.
#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include "engine/app/application.h"
#include "engine/assets/resources.h"
#include "engine/core/frame.h"
#include "engine/models/model.h"
#include "engine/scene/world.h"
#include "game/characters/movement/actor_movement.h"

using namespace engine;

namespace {

// Twenty make four rows of five in PlaceOf: x runs from -2.4 to 2.4 and z from -9 to -5.4.
constexpr int kActors = 20;
constexpr float kRadius = 0.25f, kHeight = 1.85f;

/// They stand about the middle of the park and walk in circles.
Vec3 PlaceOf(int actor) { return {float(actor % 5) * 1.2f - 2.4f, 0.05f, float(actor / 5) * 1.2f - 9}; }
// A turned unit vector, so the speed asked for stays 1 while the direction changes. Actor 3 at
// step 10 has the angle 3 * 70 + 10 * 2 = 230.
Vec3 WayAt(int actor, int step) { return Quat::AroundAxis(Vec3::Up(), float(actor * 70 + step * 2)) * Vec3(0, 0, 1); }

/// Only what is solid: the bare library has no notices for triggers.
std::vector<MeshCollider*> MakePark() {
    // Goes into the current world, so the caller must have made an Application first. The pointers
    // returned are borrowed from that world's objects.
    Resources::Instance().LoadModel("world/places/park")->Instantiate();
    std::vector<MeshCollider*> things;
    for (MeshCollider* collider : World::Instance().FindAll<MeshCollider>())
        if (collider->isTrigger)
            collider->SetEnabled(false);
        else
            things.push_back(collider);
    return things;
}

// A round steers each actor, then runs one physics step with the frame phases on either side of
// it, in the order a change here must keep: before, step, after.
void StepOf20Actors(benchmark::State& state) {
    Application app;
    MakePark();
    std::vector<game::ActorMovement*> actors;
    for (int i = 0; i < kActors; ++i) {
        Object& body = Object::New("actor");
        body.SetPosition(PlaceOf(i));
        auto& capsule = body.Add<CapsuleCollider>();
        capsule.radius = kRadius;
        capsule.height = kHeight;
        // Lifted by half the height, 0.925, so that the feet are at the object's origin. The bare
        // version lifts its bodies by as much.
        capsule.center = {0, kHeight / 2, 0};
        using Combine = PhysicsMaterial::Combine;
        // Minimum lets the lower of two values win, so the 0 holds whatever the ground is made of.
        capsule.material = {"Frictionless", 0, 0, 0, Combine::Minimum, Combine::Minimum};
        body.Add<RigidBody>();
        actors.push_back(&body.Add<game::ActorMovement>());
    }
    // A first step outside the loop keeps the work of starting out of the rounds.
    app.Step(0.02);
    int step = 0;
    for (auto _ : state) {
        ++step;
        for (int i = 0; i < kActors; ++i) actors[size_t(i)]->MoveAlongGround(WayAt(i, step));
        FrameSteps::Run(FramePhase::BeforePhysics);
        World::Instance().RunPhysicsSteps();
        FrameSteps::Run(FramePhase::Physics);
    }
}
BENCHMARK(StepOf20Actors);

// Builds the same actors and solid meshes straight in Bullet and steers them with the same WayAt,
// so the difference is what the engine adds.
void StepOf20Actors_Bare(benchmark::State& state) {
    Application app;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world(&dispatcher, &broadphase, &solver, &configuration);
    world.setGravity({0, -9.81f, 0});

    // Bullet keeps plain pointers to meshes, shapes and bodies; these vectors own them. They go in
    // reverse order: bodies, then their shapes, then the meshes the shapes read.
    std::vector<std::unique_ptr<btTriangleMesh>> meshes;
    std::vector<std::unique_ptr<btCollisionShape>> shapes;
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    const auto add = [&](std::unique_ptr<btCollisionShape> shape, float mass, Vec3 place) {
        btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, shape.get());
        // Mass 0 makes a body static in Bullet, and a static body has no inertia to work out.
        if (mass > 0) shape->calculateLocalInertia(mass, info.m_localInertia);
        info.m_startWorldTransform.setOrigin({place.x, place.y, place.z});
        info.m_friction = 0;
        shapes.push_back(std::move(shape));
        bodies.push_back(std::make_unique<btRigidBody>(info));
        world.addRigidBody(bodies.back().get());
        return bodies.back().get();
    };
    for (const MeshCollider* thing : MakePark()) {
        auto& mesh = *meshes.emplace_back(std::make_unique<btTriangleMesh>());
        // Corners are taken to world space here, which is why the body for each mesh can stand at
        // the origin.
        const auto corner = [&](size_t i) {
            const Vec3 point = thing->object().ToWorld(thing->mesh->positions[thing->mesh->indices[i]]);
            return btVector3(point.x, point.y, point.z);
        };
        // Three indices make a triangle. The test on i + 2 also covers an empty list and leaves
        // out an incomplete last triangle.
        for (size_t i = 0; i + 2 < thing->mesh->indices.size(); i += 3)
            mesh.addTriangle(corner(i), corner(i + 1), corner(i + 2));
        add(std::make_unique<btBvhTriangleMeshShape>(&mesh, true), 0, {});
    }
    std::vector<btRigidBody*> actors;
    for (int i = 0; i < kActors; ++i) {
        // Bullet's capsule height is the cylinder without its round ends: 1.85 - 2 * 0.25 = 1.35.
        actors.push_back(add(std::make_unique<btCapsuleShape>(kRadius, kHeight - 2 * kRadius), 1,
                             PlaceOf(i) + Vec3(0, kHeight / 2, 0)));
        // A body that fell asleep would cost next to nothing and spoil the comparison.
        actors.back()->setActivationState(DISABLE_DEACTIVATION);
        // No turning by contacts, so the capsules stay upright.
        actors.back()->setAngularFactor(0);
    }
    int step = 0;
    for (auto _ : state) {
        ++step;
        for (int i = 0; i < kActors; ++i) {
            const Vec3 way = WayAt(i, step);
            // The vertical speed is kept, or gravity would be undone at each step.
            actors[size_t(i)]->setLinearVelocity({way.x, actors[size_t(i)]->getLinearVelocity().y(), way.z});
        }
        // With 0 substeps Bullet makes one step of just the time given, instead of dividing it
        // into its own fixed steps.
        world.stepSimulation(0.02f, 0);
    }
    // The bodies are destroyed before the world, being declared after it, so it must let go of
    // them first.
    for (const auto& body : bodies) world.removeRigidBody(body.get());
}
BENCHMARK(StepOf20Actors_Bare);

}  // namespace
