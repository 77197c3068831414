/*
 * Checks where people look: at the speaker if one is near, otherwise at the main camera, which is
 * also where the speaker looks. The view reacts as soon as the global "runtime.adv.speaker" is
 * set, so after the first frame the test needs no further ones.
 */
#include "game/characters/animation/eye_focus_view.h"

#include "engine/animation/animator.h"
#include "engine/animation/eye_controller.h"
#include "engine/render/camera.h"
#include "game/adventure/records/actor_vo.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

TEST_F(GameTest, EyesGoToTheSpeakerAndTheSpeakersToTheCamera) {
    Object& camera = Object::New("camera");
    camera.SetTag("MainCamera");
    camera.Add<Camera>();
    const auto add = [](const char* name) -> Object& {
        Object& person = Object::New(name);
        // The eyes hang on an inactive child, so both the view and `target` below have to search
        // inactive objects too.
        Object::NewInactive("body", &person).Add<EyeController>();
        std::shared_ptr<const AnimatorController> controller;
        ReadJson(Json::Parse(R"({"parameters": [{"name": "Listening", "kind": "Bool"}]})"), controller);
        person.Add<Animator>().SetController(controller);
        person.Add<EyeFocusView>();
        return person;
    };
    Object &tom = add("tom"), &grace = add("grace"), &kenji = add("kenji");
    // Five units from the speaker is too far away to listen.
    kenji.SetPosition({5, 0, 0});
    const auto listens = [](const Object& person) { return person.Get<Animator>()->GetBool(NameHash("Listening")); };
    // Each look at a target also checks that the eyes are following it, at 0.8 of the full amount.
    const auto target = [](const Object& person) {
        const auto& eyes = *person.GetBelow<EyeController>(true);
        EXPECT_TRUE(eyes.looksAtTarget);
        EXPECT_EQ(eyes.lookAtAmount, 0.8f);
        return eyes.target.Get();
    };
    app.Step();
    EXPECT_EQ(target(tom), &camera);

    auto speaker = std::make_shared<ActorVO>();
    speaker->sceneObject = tom;
    globals.Set("runtime.adv.speaker", speaker);
    EXPECT_EQ(target(tom), &camera);
    EXPECT_EQ(target(grace), &tom);
    EXPECT_TRUE(listens(grace));
    EXPECT_FALSE(listens(tom) || listens(kenji));

    // A speaker without a scene object can't be looked at, so everybody goes back to the camera
    // and stops listening.
    globals.Set("runtime.adv.speaker", std::make_shared<ActorVO>());
    EXPECT_EQ(target(grace), &camera);
    EXPECT_FALSE(listens(grace));
    // With the camera gone the speaker's target reads as null, while a listener still finds the
    // speaker.
    DestroyNow(&camera);
    globals.Set("runtime.adv.speaker", speaker);
    EXPECT_EQ(target(tom), nullptr);  // it stays with what there was
    EXPECT_EQ(target(grace), &tom);
}

}  // namespace
