/*
 * Two angles from the resting place, `xPos` for the tilt and `yPos` for the side, and a radius say
 * where the camera hangs about the followed body; Frame updates them and Place turns them into a
 * pose. Drags and arrow keys add to the angles and set `userInputActive`, which holds off the
 * swing back until ProcessDragEnd. With a `turnTime`, the body's own turning is first taken out of
 * `yPos`, then ChooseSide looks for room and SwingBack eases towards what it found. After another
 * rig's view, Place blends from the pose that Enabled kept.
 */
#include "game/presentation/cameras/rigs/orbital_cam.h"

#include "engine/core/clock.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/adventure/adv_model.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/cameras/camera_way.h"
#include "game/presentation/cameras/clear_view.h"
#include "game/presentation/cameras/collision_prevention.h"
#include "game/presentation/cameras/rigs/sphere_place.h"
#include "game/presentation/cameras/rigs/third_cam_target.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hint_view.h"

namespace game {

using engine::Clock;
using engine::Vec3;

namespace {

constexpr int kRightButton = -2;
constexpr Vec3 kAboveBody{0, 1.6f, 0};
/// Nearer the camera would only show the back of a head. It looks for a place with more room, in steps of some degrees.
constexpr float kTight = 1.8f, kRoomy = 3, kStepAside = 20;
/// Where the player has turned the view, it stays until it would hardly show them.
constexpr float kTurnedTight = 1.4f;
/// From there it rather goes on as they turned it, past the wall, than back: that would have to be so much nearer.
constexpr float kBack = 130;
/// Seconds that they must stand, and metres a second that are a walk.
constexpr float kPause = 1, kSlow = 0.2f;
/// Degrees a second while an arrow key is held. To the sides the body turns as fast, see `KeyboardController`.
constexpr float kKeyTurn = 2 * engine::kRadiansToDegrees, kKeyTilt = 25;

// Clockwise from the world's z axis: facing along x gives atan2(1, 0), which is 90.
float HeadingOf(const engine::Object& body) {
    const Vec3 ahead = body.Forward();
    return std::atan2(ahead.x, ahead.z) * engine::kRadiansToDegrees;
}

/// Brings an angle to 0 in about so many seconds, and begins and ends gently.
void Calm(float& angle, float& speed, float seconds) {
    // A critically damped spring, where `left` comes close to e to the power of -`way` and stays
    // below 1 however long the frame is. From 10 degrees at rest, with 1 second and a frame of
    // 0.1, `push` is 2, `left` about 0.82 and the angle becomes about 9.8. `seconds` must be above
    // 0.
    const float frame = Clock::Instance().Frame();
    const float rate = 2 / seconds, way = rate * frame;
    const float left = 1 / (1 + way + 0.48f * way * way + 0.235f * way * way * way);
    const float push = (speed + rate * angle) * frame;
    speed = (speed - rate * push) * left;
    angle = (angle + push) * left;
}

}  // namespace

void OrbitalCam::Start() {
    camControl_ = Get<CamControl>();
    cam_ = object().GetBelow<engine::Camera>();
    isTouch = engine::Device::Instance().IsHandheld();
}

void OrbitalCam::Enabled() {
    if (!cam_) return;
    const uint32_t view = camControl_ ? camControl_->ViewNumber() : 0;
    const bool isNewView = std::exchange(view_, view) != view;
    if (arriveTime <= 0) {
        cam_->fieldOfView = FOV;
    } else if (isNewView) {
        // Place blends from this pose. It is taken here, before this rig moves the camera for the
        // new view.
        from_ = {object().Position(), object().Rotation(), cam_->fieldOfView};
        arriving_ = 0;
        // It comes where it would swing to, however they have turned in a talk.
        if (target_) heading_ = HeadingOf(*target_);
        if (target_ && Distance(target_->Position(), previousTargetPosition) > autoReturnDistance) {
            xPos = yPos = 0;
            last_ = Vec3::One() * INFINITY;
        }
    }
}

void OrbitalCam::Frame() {
    if (camControl_ && camControl_->IsWaiting()) return;
    engine::Object* target = camControl_ ? camControl_->target() : nullptr;
    // A new body starts with its own heading. Otherwise the difference from the former body's
    // would be taken off `yPos` as if somebody had turned.
    if (target && std::exchange(target_, target) != engine::Ref(target)) {
        heading_ = HeadingOf(*target);
        swing_ = {};
    }
    if (!target) return;
    const auto* marker = target->GetBelow<ThirdCamTarget>();
    marked_ = marker ? marker->cameraLookTarget : kAboveBody;
    radius = std::clamp(radius - engine::Input::Instance().Axis("Camera Zoom") * zoomSensitivity, minRadius, maxRadius);
    if (turnTime > 0) {
        // The turn comes out of `yPos` before a side is judged, since Room measures from the
        // body's new heading.
        StayWhereBodyTurns();
        ChooseSide();
    }
    TurnByKeys();
    if (!userInputActive) SwingBack();
    Place();
}

Vec3 OrbitalCam::LookPoint(float aside) const {
    // A point beside the body stays at its side of the picture while the view turns round the body.
    return turnTime > 0 ? engine::Quat::FromEuler({0, aside, 0}) * marked_ : marked_;
}

std::optional<Vec3> OrbitalCam::Center() const {
    if (!target_) return std::nullopt;
    return target_->ToWorld(LookPoint(yPos));
}

// Worked out in the body's space, so it needs a `target_`. With the default centre, 0 aside gives
// an azimuth of -90, straight behind; 90 aside gives -180, at the body's left, looking to its
// right.
OrbitalCam::Pose OrbitalCam::Wanted(float aside) const {
    const Vec3 look = LookPoint(aside);
    const Vec3 offset = OnSphere(radius, centerVerticalAngle + xPos, centerHorizontalAngle - aside);
    const Vec3 place = target_->ToWorld(look + offset);
    return {place, engine::Quat::Look(target_->ToWorld(look) - place), FOV};
}

void OrbitalCam::Place() {
    Pose pose = Wanted(yPos);
    if (from_) {
        // What isn't free is cut to.
        if (arriving_ == 0 && (CameraWay::Whirls(from_->rotation * Vec3::Forward(), pose.rotation * Vec3::Forward()) ||
                               !CameraWay::CanFly(from_->position, pose.position)))
            arriving_ = arriveTime;
        // A way that is cut has its whole time behind it already, so `part` is 1 and `from_` is
        // dropped in this same frame.
        arriving_ += Clock::Instance().Frame();
        const float part = engine::Clamp01(arriving_ / arriveTime), eased = part * part * (3 - 2 * part);
        // The goal is worked out anew each frame, so the blend ends on the body even if it walks
        // meanwhile.
        pose = {Lerp(from_->position, pose.position, eased), Slerp(from_->rotation, pose.rotation, eased),
                engine::Lerp(from_->fieldOfView, pose.fieldOfView, eased)};
        if (part >= 1) from_.reset();
    }
    if (cam_ && arriveTime > 0) cam_->fieldOfView = pose.fieldOfView;
    object().SetPosition(pose.position);
    object().SetRotation(pose.rotation);
}

void OrbitalCam::StayWhereBodyTurns() {
    const float heading = HeadingOf(*target_);
    // The remainder takes the short way round: from 170 to -170 is -340, which becomes a turn of
    // 20.
    const float turn = std::remainder(heading - std::exchange(heading_, heading), 360.0f);
    // Both angles count from the body's back, so taking the turn off keeps the view's direction in
    // the world.
    yPos -= turn;
    if (turned_) *turned_ -= turn;
    KeepInRange();
}

float OrbitalCam::Room(float aside) const {
    const auto* prevention = Get<CollisionPrevention>();
    // Measured from the head and not from the look point, which a marker may have put beside the
    // body.
    const Vec3 head = target_->ToWorld(kAboveBody), way = Wanted(aside).position - head;
    return prevention ? prevention->Room({head, way.Normalized()}, way.Length()) : way.Length();
}

void OrbitalCam::ChooseSide() {
    const float frame = Clock::Instance().Frame();
    const Vec3 now = target_->Position(), before = std::exchange(last_, now);
    const bool isPutElsewhere = CameraWay::IsJump(before, now);
    // Speed times frame time gives the way for this frame: at 0.02 seconds, more than 0.004 is
    // walking.
    if (!isPutElsewhere && Distance(before, now) > kSlow * frame) {
        standing_ = 0;
        // A side once chosen is kept while they walk, until there is room straight behind them
        // again.
        if (side_ != 0 && Room(0) > kTight) side_ = 0;
        return;
    }
    if (isPutElsewhere) yPos = side_ = 0;
    standing_ = userInputActive ? 0 : standing_ + frame;
    // Whoever was put elsewhere needn't stand for a second first, but a player who is turning the
    // view is left alone.
    if ((!isPutElsewhere && standing_ < kPause) || userInputActive) return;
    if (!isPutElsewhere && HasTurnedView()) {
        // Both where the camera is now and where `yPos` would put it count; the nearer one
        // decides.
        const float shown = Distance(object().Position(), target_->ToWorld(kAboveBody));
        // Whoever isn't drawn looks with their own eyes, and sees what they turned to.
        const bool isTight = std::min(shown, Room(yPos)) < kTurnedTight && !ClearView::LeavesOut(*target_);
        // Sought once: the angle found is kept until the player turns again or the body walks on.
        if (!turned_ && isTight) turned_ = Roomiest(yPos, kTight, dragged_, kBack);
        return;
    }
    if (Room(side_) > kTight) return;
    side_ = Roomiest(0, kRoomy);
    // Put elsewhere, they are seen from the new side at once, without a swing.
    if (isPutElsewhere) yPos = side_;
}

float OrbitalCam::Roomiest(float from, float enough, float onwards, float back) const {
    float most = 0, found = from;
    // Both sides are tried in turn, nearest first: 0, 20, -20, 40 and so on. With a `back` of 130
    // the other side joins in only at 140, with 10 degrees. The result may lie outside -180..180.
    for (float angle = 0; angle < 180 + back && most < enough; angle += kStepAside)
        for (const float aside : {from + onwards * angle, from - onwards * std::max(angle - back, 0.0f)}) {
            // What stands right beside the view would fill half the picture.
            const float room = std::min({Room(aside - kStepAside), Room(aside), Room(aside + kStepAside), enough});
            // Of equal places the one tried first wins, and if none has room `from` itself comes
            // back.
            if (room <= most) continue;
            most = room;
            found = aside;
        }
    return found;
}

bool OrbitalCam::HasTurnedView() const {
    // ProcessDragEnd noted where the body stood; at the default 0.5, a walk of 0.6 from there ends
    // the turned view.
    return Distance(target_->Position(), previousTargetPosition) <= autoReturnDistance;
}

void OrbitalCam::SwingBack() {
    const bool isTurned = HasTurnedView();
    if (!isTurned) turned_.reset();
    // A view that the player turned stays as it is, unless ChooseSide found a better angle for it.
    if (isTurned && !turned_) {
        swing_ = {};
        return;
    }
    if (turnTime > 0) {
        // While only a wall moves the view, the player's tilt is kept.
        if (!isTurned) Calm(xPos, swing_.x, turnTime);
        const float rest = turned_.value_or(side_);
        // From 170 to a rest at -170 the remainder of 340 is -20, so it swings 20 degrees across
        // the back and not 340 round.
        float left = std::remainder(yPos - rest, 360.0f);
        Calm(left, swing_.y, turnTime);
        yPos = std::remainder(rest + left, 360.0f);
        return;
    }
    const float part = Clock::Instance().Frame() * autoReturnSpring;
    xPos = engine::Lerp(xPos, 0, part);
    yPos = engine::Lerp(yPos, 0, part);
}

void OrbitalCam::ProcessDrag(engine::Vec2 delta) {
    const int touch = engine::TouchEvents::Instance().Current().id;
    // A finger is the proof.
    isTouch = isTouch || touch >= 0;
    if (!cam_) return;
    if (!isTouch && touch != kRightButton) {
        if (IsOn()) HintView::Show(TextIds::howToLook);
        return;
    }
    // Another rig may have placed the camera.
    if (!std::exchange(userInputActive, true) && !IsOn()) AnglesFromView();
    const engine::Screen& screen = engine::Screen::Instance();
    // Half the height at a seen angle of 60 and a sensitivity of 2 tilts by 60 degrees; half the
    // width at an aspect of 1.5 turns by 90.
    TurnBy({delta.x / float(screen.Width()) * cam_->SeenAngle() * cam_->Aspect() * sensitivity,
            delta.y / float(screen.Height()) * cam_->SeenAngle() * sensitivity});
}

void OrbitalCam::TurnBy(engine::Vec2 angles) {
    turned_.reset();
    // A plain tilt keeps the last sideways direction, in which Roomiest goes on.
    if (angles.x != 0) dragged_ = std::copysign(1.0f, angles.x);
    xPos += angles.y;
    yPos += angles.x;
    KeepInRange();
}

// Not wrapped: a body at 170 with the view 30 aside gives 200.
float OrbitalCam::Heading() const { return target_ ? HeadingOf(*target_) + yPos : 0; }

engine::TouchTarget::KeyUse OrbitalCam::UseOfKeys() const {
    const bool isFree = AdvModel::Instance().freeNavEnabled() && !LoadingService::Instance().visible() &&
                        !Globals::Instance().Get<bool>(ExploringView::CONVERSATION);
    return isFree ? KeyUse::Own : KeyUse::None;
}

void OrbitalCam::TurnByKeys() {
    using engine::Key;
    const auto& input = engine::Input::Instance();
    const auto way = [&](Key more, Key less) { return float(input.IsHeld(more)) - float(input.IsHeld(less)); };
    const engine::Vec2 turn{way(Key::Right, Key::Left) * kKeyTurn, way(Key::Up, Key::Down) * kKeyTilt};
    const bool turns = !(turn == engine::Vec2{}) && !engine::KeyFocus::HasFocus() && engine::KeyFocus::IsSceneOpen();
    // Ends only what the keys began, so a finger's drag goes on while no arrow key is held.
    if (std::exchange(isTurnedByKeys_, turns) && !turns) ProcessDragEnd();
    if (!turns) return;
    userInputActive = true;
    TurnBy(turn * Clock::Instance().Frame());
}

void OrbitalCam::ProcessDragEnd() {
    userInputActive = false;
    // The next swing starts from rest, not with the speed of one that was broken off.
    swing_ = {};
    if (const engine::Object* target = camControl_ ? camControl_->target() : nullptr)
        previousTargetPosition = target->Position();
}

// The way back from a place to the angles that Wanted would need; the radius isn't changed. Level
// with the look point and straight behind, acos(0) is 90, so `xPos` is 90 - 91 = -1 and `yPos` is
// 0.
void OrbitalCam::AnglesFromView() {
    if (!target_) return;
    const Vec3 place = target_->ToLocal(object().Position()) - marked_;
    const float distance = place.Length();
    // At the look point itself there is no direction, and the division below would fail.
    if (distance <= 0) return;
    xPos = std::acos(place.y / distance) * engine::kRadiansToDegrees - centerVerticalAngle;
    yPos = centerHorizontalAngle - std::atan2(place.z, place.x) * engine::kRadiansToDegrees;
    KeepInRange();
}

void OrbitalCam::KeepInRange() {
    xPos = LimitedAngle(xPos, rangeOfMotion / 2);
    yPos = WrappedAngle(yPos);
}

}  // namespace game
