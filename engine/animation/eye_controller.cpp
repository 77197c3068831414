/*
 * Each late frame it finds the bones, decides whether the target can be seen, and then turns the
 * head, the eyes and the lids in that order. The order matters: the eyes make up for what the
 * turned head leaves over, and the lids follow the eyes and take up a blink that their movement
 * asked for. Head, neck and eyeballs are turned on top of the animated pose, whereas lids are set
 * outright.
 */
#include "engine/animation/eye_controller.h"

#include "engine/animation/body_parts.h"
#include "engine/core/clock.h"

namespace engine {

namespace {

/// In metres: faces further off are no company.
constexpr float kFarthest = 9;
/// In degrees from straight ahead. Who is looked at already may go a little further.
constexpr float kWidest = 80, kWidestSeen = 95;
/// How far head and eyes can turn, to each side, up and down.
constexpr float kHeadRight = 55, kHeadUp = 22, kEyesRight = 30, kEyesUp = 20;
constexpr float kBlink = 0.20f;

// Degrees from the z axis, which is ahead; x is to the right and y up.
float Right(Vec3 way) { return std::atan2(way.x, way.z) * kRadiansToDegrees; }
float Up(Vec3 way) { return std::atan2(way.y, std::hypot(way.x, way.z)) * kRadiansToDegrees; }

/// Comes to rest at `to` without going past it.
void Follow(float& value, float& speed, float to, float seconds) {
    // A critically damped spring solved exactly for the time passed, so the movement hardly
    // depends on the frame rate. A greater haste arrives sooner.
    constexpr float kHaste = 8;
    const float away = value - to, way = speed + away * kHaste, fade = std::exp(-kHaste * seconds);
    value = to + (away + way * seconds) * fade;
    speed = (speed - way * kHaste * seconds) * fade;
}

}  // namespace

EyeController::EyeController() {
    // Each its own, and the same in every run.
    static uint32_t lastSeed = 1;
    random_.seed(lastSeed += 0x9E3779B9);
    untilBlink_ = Between(0.5f, 5);
}

float EyeController::Between(float least, float most) {
    return least + (most - least) * std::uniform_real_distribution(0.0f, 1.0f)(random_);
}

void EyeController::Turned::Begin() {
    // A rotation other than the one set last was written by someone else since, and is the new
    // pose. Otherwise the old pose is put back, or the turns would pile up frame by frame.
    if (!(bone->LocalRotation() == turned)) posed = bone->LocalRotation();
    bone->SetLocalRotation(posed);
}
void EyeController::Turned::Set(const Quat& turn) {
    turned = turn;
    bone->SetLocalRotation(turn);
}

bool EyeController::FindBones() {
    if (head_.bone && head_.bone->IsActive()) return true;
    head_ = {FindPart(object(), "Head"), {}, {}};
    if (!head_.bone) return false;
    neck_ = {head_.bone->Parent(), {}, {}};
    for (size_t i = 0; i < eyes_.size(); ++i) {
        const auto find = [&](std::string name) { return FindPart(*head_.bone, name + (i == 0 ? "Left" : "Right")); };
        eyes_[i] = {{find("Eye"), {}, {}}, find("UpperLid"), find("UpperLidOL"), find("LowerLid"), find("LowerLidOL")};
        // Lids may be missing, but both eyeballs are needed. Without them the head is forgotten,
        // so that the check at the top fails and the next frame searches again.
        if (eyes_[i].ball.bone) continue;
        head_ = {};
        return false;
    }
    return true;
}

std::optional<Vec3> EyeController::Seen(Vec3 from) {
    // Every early return below thus leaves it false.
    bool wasSeen = std::exchange(isSeen_, false);
    if (!looksAtTarget || !target || !target->IsActive() || target == &object()) return std::nullopt;
    // The wider limit holds only for the same target: at 90 degrees one already looked at is kept,
    // a new one is not taken up.
    if (faceOf_ != target) wasSeen = false;
    if (faceOf_ != target || !face_ || !face_->IsActive()) {
        faceOf_ = target;
        face_ = FindPart(*target, "Eyes");
        if (!face_) face_ = target;
    }
    const Vec3 place = face_->Position();
    // In the body's axes, so that the limit doesn't shift as the head turns.
    const Vec3 way = object().Rotation().Inverse() * (place - from);
    if (way.Length() > kFarthest || std::abs(Right(way)) > (wasSeen ? kWidestSeen : kWidest)) return std::nullopt;
    isSeen_ = true;
    // Somebody new is looked at first.
    if (!wasSeen) untilMove_ = 0, mayStray_ = false;
    return place;
}

void EyeController::TurnHead(const std::optional<Vec3>& seen, Vec3 from, float seconds) {
    // Both go back to their animated pose before `ahead` is measured; otherwise the turn of the
    // last frame would count as part of the animation.
    neck_.Begin();
    head_.Begin();
    const Quat body = object().Rotation();
    Gaze wanted;
    if (seen) {
        const Vec3 way = body.Inverse() * (*seen - from), ahead = body.Inverse() * head_.bone->Forward();
        // Only the difference from where the animation already points is added: a target at 60
        // degrees with the head at 10 gives 50 * 0.8 = 40, and 20 with a `lookAtAmount` of 0.5.
        wanted.right = std::clamp((Right(way) - Right(ahead)) * 0.8f, -kHeadRight, kHeadRight) * lookAtAmount;
        wanted.up = std::clamp((Up(way) - Up(ahead)) * 0.6f, -kHeadUp, kHeadUp) * lookAtAmount;
    }
    Follow(headTurn_.right, headSpeed_.right, wanted.right, seconds);
    Follow(headTurn_.up, headSpeed_.up, wanted.up, seconds);
    // The neck takes a third of it.
    const auto turn = [&](Turned& turned, float share) {
        // A turn about the body's axes, expressed in the world. The line after next brings it into
        // the parent's space, ahead of the pose.
        const Quat more = body * Quat::FromEuler({-headTurn_.up * share, headTurn_.right * share, 0}) * body.Inverse();
        const Quat above = turned.bone->Parent()->Rotation();
        turned.Set((above.Inverse() * more * above * turned.posed).Normalized());
    };
    // The neck goes first, because the head reads its parent's rotation, which must already hold
    // the neck's share.
    turn(neck_, 0.33f);
    turn(head_, 0.67f);
}

void EyeController::MoveEyes(const std::optional<Vec3>& seen, float seconds) {
    if ((untilMove_ -= seconds) <= 0) {
        untilMove_ = Between(minimumGap, std::max(minimumGap, maximumGap));
        // The first movement after somebody new is seen goes to the target for certain; later ones
        // do so with a chance of `lookAtAmount`.
        const bool atTarget = seen && (!std::exchange(mayStray_, true) || Between(0, 1) < lookAtAmount);
        aside_ = atTarget ? Gaze{Between(-1.5f, 1.5f), Between(-1, 1)} : Gaze{Between(-14, 14), Between(-6, 3)};
        // People blink when they look elsewhere.
        if (!atTarget && Between(0, 1) < 0.4f) untilBlink_ = 0;
    }
    Gaze wanted = aside_;
    if (seen) {
        const Vec3 between = (eyes_[0].ball.bone->Position() + eyes_[1].ball.bone->Position()) * 0.5f;
        // Measured from the head as it is turned by now, so the eyes cover only the rest of the
        // way.
        const Vec3 way = head_.bone->Rotation().Inverse() * (*seen - between);
        wanted.right += Right(way);
        wanted.up += Up(way);
    }
    // Nearly half of the remaining way in a frame of 1/60 second, whatever the distance.
    const float share = 1 - std::exp(-seconds / 0.025f);
    gaze_.right += (std::clamp(wanted.right, -kEyesRight, kEyesRight) - gaze_.right) * share;
    gaze_.up += (std::clamp(wanted.up, -kEyesUp, kEyesUp) - gaze_.up) * share;
    for (Eye& eye : eyes_) {
        eye.ball.Begin();
        eye.ball.Set(eye.ball.posed * Quat::FromEuler({-gaze_.up, gaze_.right, 0}));
    }
}

void EyeController::MoveLids(float seconds) {
    if ((untilBlink_ -= seconds) <= 0) {
        untilBlink_ = Between(2, 6);
        blink_ = kBlink;
    }
    blink_ = std::max(0.0f, blink_ - seconds);
    // Lids fall faster than they rise.
    const float done = 1 - blink_ / kBlink;
    // Shut after 0.35 * 0.20 = 0.07 seconds, and open again over the other 0.13.
    const float closed = blink_ <= 0 ? 0 : done < 0.35f ? done / 0.35f : 1 - (done - 0.35f) / 0.65f;
    // Open lids go along with the gaze: 10 degrees up gives -7 for the upper and -2.5 for the
    // lower. The more they are closed, the less the gaze counts.
    const float upper = std::min(40.0f, 40 * closed - gaze_.up * 0.7f * (1 - closed));
    const float lower = -8 * closed - gaze_.up * 0.25f * (1 - closed);
    const auto set = [](const Ref<Object>& lid, float degrees) {
        if (lid) lid->SetLocalRotation(Quat::FromEuler({degrees, 0, 0}));
    };
    for (const Eye& eye : eyes_) {
        set(eye.upperLid, upper);
        set(eye.upperFold, upper * 0.5f);
        set(eye.lowerLid, lower);
        set(eye.lowerFold, lower * 0.5f);
    }
}

void EyeController::LateFrame() {
    if (!FindBones()) return;
    const float seconds = Clock::Instance().Frame();
    const Vec3 from = head_.bone->Position();
    const auto seen = Seen(from);
    TurnHead(seen, from, seconds);
    MoveEyes(seen, seconds);
    MoveLids(seconds);
}

}  // namespace engine
