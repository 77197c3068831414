#include "game/presentation/conversation/bubble_tail.h"

#include "engine/device/screen.h"
#include "engine/render/camera.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_model.h"

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

/// Of somebody who stands, over the feet.
constexpr float kFaceHeight = 1.5f;
/// So much of the tail lies on the bubble, and so far from a corner it stays.
constexpr float kOverlap = 12, kCorner = 46;
/// Below the upper edge, at the left side.
constexpr float kDrop = 37;

std::shared_ptr<ActorVO> Speaker() {
    // Others may be looked at while somebody speaks.
    const auto& said = AdvModel::Instance().lastFaceAnimActor;
    return said ? said : Globals::Instance().Get<std::shared_ptr<ActorVO>>("runtime.adv.speaker");
}

}  // namespace

std::optional<Vec2> BubbleTail::FaceInSight() const {
    const auto speaker = Speaker();
    const engine::Camera* camera = engine::Camera::Main();
    const auto* root = object().GetAbove<engine::UiRoot>();
    if (!speaker || !speaker->sceneObject || !speaker->sceneObject->IsActive() || !camera || !root) return {};
    const Vec3 seen = camera->WorldToScreen(speaker->sceneObject->Position() + Vec3{0, kFaceHeight, 0});
    if (seen.z <= 0 || seen.x < 0 || seen.x > float(engine::Screen::Instance().Width())) return {};
    return object().ToLocal(root->FromScreen(seen.XY())).XY();
}

void BubbleTail::LateFrame() {
    const auto* bubble = Get<engine::Widget>();
    if (!bubble || !tail) return;
    const std::optional<Vec2> face = FaceInSight();
    tail->object().SetActive(face.has_value());
    if (!face) return;
    const engine::Rect rect = bubble->LocalRect();
    const float out = float(tail->Width()) / 2 - kOverlap;
    const bool isBeside = face->x < rect.x;
    const float x = isBeside ? rect.x - out : std::clamp(face->x, rect.x + kCorner, rect.Right() - kCorner);
    tail->object().SetLocalPosition({x, isBeside ? rect.Top() - kDrop : rect.Top() + out, 0});
    // Turned upwards, its tip leans to the left; flipped, to the right.
    tail->object().SetLocalEuler({0, 0, isBeside ? 0.0f : -90.0f});
    tail->SetFlip(!isBeside && face->x > rect.Center().x ? engine::Sprite::Flip::Vertical : engine::Sprite::Flip::None);
}

}  // namespace game
