/*
 * Whenever the speaker in the global store changes, turns this body's eyes to whoever speaks, or
 * to the main camera if nobody does or the body itself is speaking, and tells its animators
 * whether it is listening.
 */
#include "game/characters/animation/eye_focus_view.h"

#include "engine/animation/animator.h"
#include "engine/animation/eye_controller.h"
#include "engine/render/camera.h"
#include "game/adventure/records/actor_vo.h"
#include "game/core/store/globals.h"

namespace game {

namespace {
/// In metres: whoever stands nearer to a speaker is spoken to.
constexpr float kEarshot = 3;
}  // namespace

void EyeFocusView::Start() {
    Globals::Instance().AddListener("runtime.adv.speaker", engine::Bind<&EyeFocusView::OnSpeaker>(this));
}

void EyeFocusView::OnSpeaker(const engine::Value& speaker) {
    const auto actor = speaker.Object<ActorVO>();
    engine::Object* target = actor ? actor->sceneObject.Get() : nullptr;
    // A speaker 2.9 metres away is listened to, one at exactly 3 is not. The distance matters only
    // for this flag; the eyes turn to a speaker however far away.
    const bool isListening =
        target && target != &object() && Distance(target->Position(), object().Position()) < kEarshot;
    for (engine::Animator* animator : object().GetAllBelow<engine::Animator>())
        animator->SetBool(engine::NameHash("Listening"), isListening);

    if (!target || target == &object()) {
        const engine::Camera* camera = engine::Camera::Main();
        target = camera ? &camera->object() : nullptr;
    }
    for (engine::EyeController* eyes : object().GetAllBelow<engine::EyeController>(true)) {
        eyes->lookAtAmount = 0.8f;
        eyes->looksAtTarget = true;
        // With neither a speaker nor a camera, the eyes keep their previous target.
        if (target) eyes->target = target;
        eyes->minimumGap = 1;
        eyes->maximumGap = 2;
    }
}

}  // namespace game
