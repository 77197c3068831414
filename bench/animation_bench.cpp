// Twelve people who stand, talk and walk, beside the bare work: the same clips sampled and the bones written.
#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/app/application.h"
#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "engine/scene/world.h"
#include "game/characters/animation/character_animation_types.h"

using namespace engine;

namespace {

// The application stands first among the members, so it is there before the people are made and
// goes after the list of them. The animators are plain pointers to components that were added to
// the scene's objects; the list doesn't own them.
struct People {
    Application app;
    std::vector<Animator*> animators;

    People() {
        Resources::Instance();
        game::RegisterCharacterAnimationTypes();
        for (int i = 0; i < 12; ++i) {
            // Odd numbers are male and even ones female, six of each. The same word picks both the
            // body and the clips that fit it.
            const std::string body = i % 2 ? "male" : "female";
            Object& person = Resources::Instance().LoadModel("world/people/" + body)->Instantiate();
            Animator& animator = person.Add<Animator>();
            animator.clips = Resources::Instance().LoadModel("world/clips/" + body)->Clips();
            std::shared_ptr<const AnimatorController> controller;
            ReadJson(Json("characters/Person"), controller);
            animator.SetController(controller);
            animators.push_back(&animator);
        }
    }
};

void TwelvePeople(benchmark::State& state) {
    People people;
    for (size_t i = 0; i < 12; ++i) {
        // Four stand, four talk, and four walk between two paces.
        if (i % 3 == 1) people.animators[i]->SetBool(NameHash("Talking"), true);
        // People 2, 5, 8 and 11 walk. Those with a remainder of 0 keep the controller's parameters
        // as they were and so stand.
        if (i % 3 == 2) people.animators[i]->SetFloat(NameHash("MoveY"), 0.85f);
    }
    // A second of frames goes by unmeasured, so that the timing doesn't begin with the first
    // frames after the parameters were set.
    for (int i = 0; i < 60; ++i)
        for (Animator* animator : people.animators) animator->Update(1 / 60.0f);
    for (auto _ : state)
        for (Animator* animator : people.animators) animator->Update(1 / 60.0f);
}
BENCHMARK(TwelvePeople)->Unit(benchmark::kMicrosecond);

// Makes the same people but never updates their animators: these only lend their objects and
// clips. The loop then does by hand what can't be avoided, sampling tracks and writing bones,
// without a controller or any mixing.
void TwelvePeople_Bare(benchmark::State& state) {
    struct Bone {
        Object* object;
        const AnimationClip::Track* track;
    };
    struct Playing {
        const AnimationClip* clip;
        std::vector<Bone> bones;
        float time = 0;
    };
    People people;
    std::vector<Playing> playing;
    for (size_t i = 0; i < 12; ++i) {
        const Object& person = people.animators[i]->object();
        // Person 1 gets "idle" and "talk", person 2 "walk" and "walk_fast", so that the clips
        // match the states set in TwelvePeople.
        for (const char* name : {i % 3 == 2 ? "walk" : "idle", i % 3 == 2 ? "walk_fast" : i % 3 == 1 ? "talk" : ""}) {
            const AnimationClip* clip = people.animators[i]->clips->Find(name);
            // A name that the clips don't have is passed over, so a person may have fewer than two
            // clips playing.
            if (!clip) continue;
            // The reference holds only until the next emplace_back, which may move the vector's
            // contents, so it is used within this round alone.
            Playing& made = playing.emplace_back(Playing{clip, {}});
            // The first part of a track's path is cut off, as the search starts at the person:
            // "a/b/c" looks for "b/c". Without a slash, npos + 1 wraps to 0 and the whole path
            // stays. Tracks whose bone isn't found are left out.
            for (const AnimationClip::Track& track : clip->tracks)
                if (Object* bone = person.Child(std::string_view(track.path).substr(track.path.find('/') + 1)))
                    made.bones.push_back({bone, &track});
        }
    }
    for (auto _ : state)
        for (Playing& one : playing) {
            // Goes round at the clip's end: with a length of 1, a time of 0.99 becomes about
            // 0.007.
            one.time = std::fmod(one.time + 1 / 60.0f, one.clip->length);
            for (const Bone& bone : one.bones) {
                std::array<float, 4> value;
                // The array has room for the four numbers of a rotation; the span is cut to the
                // track's own width, so a position fills three.
                bone.track->Sample(one.time, std::span(value).first(bone.track->width));
                // A bone that is in both of a person's clips is written twice, and the later
                // clip's value stays.
                if (bone.track->channel == AnimationClip::Channel::Rotation)
                    bone.object->SetLocalRotation({value[0], value[1], value[2], value[3]});
                else
                    bone.object->SetLocalPosition({value[0], value[1], value[2]});
            }
        }
}
BENCHMARK(TwelvePeople_Bare)->Unit(benchmark::kMicrosecond);

}  // namespace
