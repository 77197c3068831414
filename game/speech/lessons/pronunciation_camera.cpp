/*
 * Places the camera before the face of the actor last named by an event. Each late frame finds the
 * actor's body in the globals and derives the pose from its ears and the face's place on the
 * screen.
 */
#include "game/speech/lessons/pronunciation_camera.h"

#include "game/core/events/dispatcher.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/ui/pictures/transform_x.h"

namespace game::pronunciation {

using engine::Object;
using engine::Quat;
using engine::Vec3;
using Vars = PronunciationVars;

void PronunciationCamera::Created() {
    cam_ = Get<engine::Camera>();
    Dispatcher::Instance().AddListener("FOCUS_ACTOR", engine::Bind<&PronunciationCamera::OnFocus>(this));
}

void PronunciationCamera::LateFrame() {
    if (target_.empty()) return;
    Globals& globals = Globals::Instance();
    const std::string key = std::string(Vars::ACTORS) + target_;
    // A speaker without a body is no mistake; one whose body was destroyed is.
    const engine::Value held = globals.Get(key);
    if (Object* body = held.Scene<Object>()) return Show(*body);
    // The order matters: a value without a reference leaves the flag alone, while the first lost
    // body sets it, so the error is logged once and not at each frame.
    if (!held.If<engine::Ref<engine::Thing>>() || std::exchange(threwException_, true)) return;
    engine::Log::Error("Trying to focus camera, but failed. Target: {} activity {} index {}", key,
                       globals.Get<std::string>(Vars::ACTIVITY_ID), globals.Get<int>(Vars::CURRENT));
}

void PronunciationCamera::Show(Object& body) {
    const Object* left = TransformX::FindChildRecursively(body, "EarLeft", true);
    const Object* right = TransformX::FindChildRecursively(body, "EarRight", true);
    const Vec3 place = Globals::Instance().Get<Vec3>(Vars::FACE_POSITION);
    const float share = Globals::Instance().Get<Vec3>(Vars::FACE_SIZE).x;
    if (!left || !right || share <= 0) return;
    const float near = cam_->near;
    const auto corners = cam_->Corners(near);
    const float height = Distance(corners[0], corners[1]);
    const float width = Distance(corners[1], corners[2]);
    const Vec3 middle = (left->Position() + right->Position()) * 0.5f;
    // With near 0.1, width 0.2, ears 0.15 apart and share 0.25 this is 0.015 / 0.05 = 0.3. There
    // the view is 0.6 wide, and the ears span a quarter of it.
    const float distance = near * Distance(left->Position(), right->Position()) / (share * width);
    // Turns the direction of the face's place to straight ahead, so that the head appears at that
    // place; (0, 0) is the middle and turns nothing.
    const Quat aside = Quat::FromTo({place.x * width, place.y * height, near}, {0, 0, near});
    object().SetPosition(middle + body.Forward() * distance);
    object().SetRotation(Quat::Look(-body.Forward()) * aside);
    if (light_) light_->Show(&body);
}

}  // namespace game::pronunciation
