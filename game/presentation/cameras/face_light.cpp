/*
 * Swings a light from the daylight on a speaker's face round to the camera's side. Show just notes
 * whom to light; LateFrame compares that with speaker_, has Take move the speaker's drawn parts to
 * a layer of their own, and blends rotation and colour by part_. When nobody is shown, the last
 * speaker stays lit until part_ has run down to 0, and Release then gives the parts their layers
 * back.
 */
#include "game/presentation/cameras/face_light.h"

#include "engine/core/clock.h"
#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/look_point.h"

namespace game {

using engine::Light;
using engine::Quat;
using engine::Vec3;

namespace {

/// From above, and from the side of the picture that stays free.
constexpr Vec3 kFromCamera{32, 38, 0};
constexpr float kShadeReach = 60;
/// No camera flies so far in a frame.
constexpr float kCut = 1.5f;

const Light* Sun(const Light* except) {
    const Light* sun = nullptr;
    for (const Light* light : Light::All())
        if (light != except && light->kind == Light::Kind::Sun && (!sun || light->strength > sun->strength))
            sun = light;
    return sun;
}

}  // namespace

void FaceLight::Start() {
    light_ = Get<Light>();
    if (!light_) return engine::Log::Error("{} needs a light", Name());
    color_ = light_->color;
    light_->mask = 1u << engine::Layers::Add("Speaker");
    light_->SetEnabled(false);
}

void FaceLight::LateFrame() {
    if (!light_) return;
    const Vec3 eye = object().Position();
    const bool isCut = Distance(std::exchange(eye_, eye), eye) > kCut;
    engine::Object* shown = shown_.Get();
    if (shown && speaker_ != shown_) {
        // The light passes from one speaker to the next.
        const float part = part_;
        Take(*shown);
        // Take goes through Release, which sets part_ to 0; putting it back keeps the light from
        // fading in anew.
        part_ = part;
    }
    if (!speaker_) return Release();

    // With a fadeTime of 0.6 a frame of 0.03 seconds moves part_ by 0.05. The lower bound keeps a
    // fadeTime of 0 from dividing by zero.
    const float step = engine::Clock::Instance().Frame() / std::max(fadeTime, 0.01f);
    part_ = isCut ? float(shown != nullptr) : engine::Clamp01(part_ + (shown ? step : -step));
    if (part_ <= 0 && !shown) return Release();
    const Vec3 face = LookPoint(*speaker_);
    if (shown) {
        const Vec3 way = face - object().Position();
        front_ = Quat::Look({way.x, 0, way.z}) * Quat::FromEuler({0, kFromCamera.y, 0}) *
                 Quat::FromEuler({kFromCamera.x, 0, 0});
    }
    const Daylight day = DaylightOn(face);
    // Slow at both ends: 0.25 gives about 0.16, 0.5 stays 0.5.
    const float eased = part_ * part_ * (3 - 2 * part_);
    object().SetRotation(Slerp(day.rotation, front_, eased));
    light_->color = Lerp(day.color, color_, eased);
}

FaceLight::Daylight FaceLight::DaylightOn(Vec3 face) const {
    const Light* sun = Sun(light_.Get());
    if (!sun) return {front_, engine::Color::Black()};
    // The strongest sun is the one that shines.
    light_->strength = std::max(light_->strength, sun->strength * 1.01f);
    const Vec3 towards = -sun->object().Forward();
    // In the shade there is no daylight to turn from, so the light keeps front_ and grows out of
    // black.
    if (CameraWay::CrossesWall(face, face + towards * kShadeReach)) return {front_, engine::Color::Black()};
    return {sun->object().Rotation(), sun->color};
}

void FaceLight::Take(engine::Object& speaker) {
    // Comes first, so that the last speaker's parts are back on their layers and drawn_ is empty
    // before new ones are noted.
    Release();
    speaker_ = speaker;
    const int layer = engine::Layers::Add("Speaker");
    for (const auto* renderer : speaker.GetAllBelow<engine::MeshRenderer>(true)) {
        // By its own layer a body takes taps.
        if (&renderer->object() == &speaker) continue;
        drawn_.emplace_back(renderer->object(), renderer->object().Layer());
        renderer->object().SetLayer(layer);
    }
    if (engine::Camera* camera = engine::Camera::Main()) camera->cullingMask |= 1u << layer;
    light_->SetEnabled(true);
}

void FaceLight::Release() {
    for (const auto& [object, layer] : drawn_)
        if (object) object->SetLayer(layer);
    drawn_.clear();
    speaker_ = nullptr;
    part_ = 0;
    if (light_) light_->SetEnabled(false);
}

}  // namespace game
