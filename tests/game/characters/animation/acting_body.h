/*
 * Stands a female model under a body object, drives it with the person controller and gives
 * derived tests the means to load clips, let time run and read what the animator is doing. The
 * constructor adds the crossbar and two actor controllers, lets one frame pass and then makes the
 * in-place controller current. Tests act through `engaged` or `disabled` and read the result from
 * `animator`.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "game/characters/animation/actor_animation.h"
#include "game/characters/animation/actor_hash_ids.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/movement_disabled.h"
#include "tests/support/game_test.h"

/// A test with one of the course's bodies, which can stand at a spot and act.
class ActingBodyTest : public GameTest {
public:
    ActingBodyTest() {
        engine::Object& model = engine::Resources::Instance().LoadModel("world/people/female")->Instantiate(&body);
        animator = model.Add<engine::Animator>();
        animator->clips = Clips("female");
        animator->SetController(Person());
        body.Add<game::ActorControllerCrossbar>();
        engaged = body.Add<game::EngagedInPlace>();
        disabled = body.Add<game::MovementDisabled>();
        app.Step(kFrame);
        body.Get<game::ActorControllerCrossbar>()->SetController(engaged.Get());
    }

    static std::shared_ptr<const engine::ClipSet> Clips(const std::string& of) {
        std::shared_ptr<const engine::ClipSet> clips;
        ReadJson(engine::Json("world/clips/" + of), clips);
        return clips;
    }
    static std::shared_ptr<const engine::AnimationClip> Clip(std::string_view name, const std::string& of = "female") {
        const auto clips = Clips(of);
        // The pointer shares ownership of the whole set, so the clip stays valid after the local
        // `clips` is gone.
        return {clips, clips->Find(name)};
    }
    static std::shared_ptr<const engine::AnimatorController> Person() {
        std::shared_ptr<const engine::AnimatorController> controller;
        ReadJson(engine::Json("characters/Person"), controller);
        return controller;
    }
    void Run(double seconds) { app.Run(seconds, kFrame); }
    // False during a transition even if the state reported is the one asked for, so expecting it
    // also means expecting the blend to be over.
    bool IsIn(int32_t state) const { return animator->State().fullPath == state && !animator->IsInTransition(); }
    /// The clips in the two free slots.
    std::vector<std::string> Slots() const {
        std::vector<std::string> names;
        const auto& states = animator->Controller()->layers.front().states;
        // Index into the flat clip list, which follows the order of the first layer's states. A
        // plain state and then a blend of three put the next state's clip at index 4.
        size_t place = 0;
        const auto clips = animator->Clips();
        // Counts leaves: a motion without parts is one clip, a blend is only the sum of its parts.
        // The lambda gets itself as an argument so that it can recurse.
        const auto count = [&](auto& self, const engine::Motion& motion) -> size_t {
            size_t sum = motion.motions.empty() ? 1 : 0;
            for (const engine::Motion& part : motion.motions) sum += self(self, part);
            return sum;
        };
        for (const auto& state : states) {
            if (!state.slot.empty()) names.push_back(clips[place]->name);
            place += count(count, state);
        }
        return names;
    }

    static constexpr double kFrame = 1.0 / 60;
    engine::Object& body = engine::Object::New("body");
    engine::Ref<engine::Animator> animator;
    engine::Ref<game::EngagedInPlace> engaged;
    engine::Ref<game::MovementDisabled> disabled;
};
