/*
 * A changed view number makes Enabled begin a view, and the first MoveTo after it weighs whether
 * the way can be flown. Its answer in `isCut_` and the time in `since_` then steer TurnTo and
 * ZoomTo.
 */
#include "game/presentation/cameras/rigs/spring_rig.h"

#include "engine/core/clock.h"
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/look_point.h"

namespace game {

using engine::Vec3;

void SpringRig::Start() {
    camControl_ = Get<CamControl>();
    cam_ = object().GetBelow<engine::Camera>();
}

void SpringRig::Enabled() {
    // The view number is needed here already, so this doesn't wait for Start.
    if (!camControl_) Start();
    // Every line of a talk switches the rigs; only another view begins anew.
    const uint32_t view = camControl_ ? camControl_->ViewNumber() : 0;
    if (std::exchange(view_, view) != view) BeginView();
}

void SpringRig::BeginView() {
    isNewView_ = true;
    since_ = 0;
    wasNarrow_ = IsNarrow();
}

bool SpringRig::IsNarrow() const { return cam_ && camControl_ && cam_->Aspect() < camControl_->leastAspect; }

void SpringRig::MoveTo(Vec3 position, float rate, std::optional<Vec3> shown) {
    if (IsWaiting()) return;
    const Vec3 from = object().Position();
    const bool whirls = easeIn > 0 && shown && CameraWay::Whirls(object().Forward(), *shown - position);
    const engine::Object* target = easeIn > 0 && isNewView_ && camControl_ ? camControl_->target() : nullptr;
    const bool isHidden = target && CameraWay::LosesSight(from, position, LookPoint(*target));
    // Compared with the last place wanted, not with the camera's, so lagging behind isn't taken
    // for a jump.
    const bool isPutElsewhere = CameraWay::IsJump(std::exchange(wanted_, position), position);
    isCut_ =
        std::exchange(isNewView_, false) ? whirls || isHidden || !CameraWay::CanFly(from, position) : isPutElsewhere;
    // After a cut the easing counts as over, and the next frames pull with full strength.
    since_ = isCut_ ? easeIn : since_ + engine::Clock::Instance().Frame();
    object().SetPosition(isCut_ ? position : Lerp(from, position, Part(rate)));
}

void SpringRig::TurnTo(const engine::Quat& rotation, float rate) {
    if (IsWaiting()) return;
    object().SetRotation(isCut_ ? rotation : Slerp(object().Rotation(), rotation, Part(rate)));
}

void SpringRig::ZoomTo(float fieldOfView, float rate) {
    if (!cam_ || IsWaiting()) return;
    cam_->fieldOfView = isCut_ ? fieldOfView : engine::Lerp(cam_->fieldOfView, fieldOfView, Part(rate));
}

void SpringRig::KeepZoom(float rate) {
    // The window may have been made wider since.
    wasNarrow_ = wasNarrow_ || IsNarrow();
    if (wasNarrow_ && camControl_->ofFace > 0) ZoomTo(camControl_->ofFace, rate);
}

float SpringRig::Part(float rate) const {
    // Squared for a soft start: 1 second into an `easeIn` of 2, half becomes a quarter of the
    // strength.
    const float gained = easeIn > 0 ? engine::Clamp01(since_ / easeIn) : 1;
    return rate * engine::Clock::Instance().Frame() * gained * gained;
}

}  // namespace game
