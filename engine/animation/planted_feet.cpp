#include "engine/animation/planted_feet.h"

#include "engine/animation/body_parts.h"
#include "engine/core/clock.h"

namespace engine {

namespace {
/// In metres: up to here a foot stands, and from there on it is in the air.
constexpr float kStands = 0.012f, kLifted = 0.025f;
/// How far off a foot may stand before it takes a step, and from where on the body was put elsewhere.
constexpr float kFarthest = 0.14f, kElsewhere = 0.6f;
constexpr float kStepTime = 0.26f, kStepHeight = 0.05f;
/// In seconds: how quickly a foot in the air goes over to where the animation has it.
constexpr float kSwing = 0.07f;
}  // namespace

bool PlantedFeet::FindLegs() {
    if (legs_[0].thigh && legs_[0].thigh->IsActive()) return true;
    for (size_t i = 0; i < legs_.size(); ++i) {
        const std::string side = i == 0 ? "Left" : "Right";
        Leg leg;
        leg.thigh = FindPart(object(), side + "UpLeg");
        if (leg.thigh) leg.shin = leg.thigh->Child(side + "Leg");
        if (leg.shin) leg.foot = leg.shin->Child(side + "Foot");
        if (leg.foot) leg.toes = leg.foot->Child(side + "ToeBase");
        if (!leg.toes) return false;
        legs_[i] = leg;
    }
    return true;
}

void PlantedFeet::LateFrame() {
    if (!FindLegs()) return;
    const float seconds = Clock::Instance().Frame();
    Move(legs_[0], legs_[1], seconds);
    Move(legs_[1], legs_[0], seconds);
}

void PlantedFeet::Move(Leg& leg, const Leg& other, float seconds) {
    const Vec3 ball = leg.toes->Position();
    const float ground = object().Position().y + soleHeight;
    const float height = ball.y - ground;

    if (leg.step > 0) {
        leg.step = std::max(0.0f, leg.step - seconds);
        leg.away = leg.away * std::exp(-seconds / kSwing);
    } else if (leg.down && height < kLifted) {
        leg.away = {leg.down->x - ball.x, 0, leg.down->z - ball.z};
        const float far = leg.away.Length();
        const auto side = [&](Vec3 point) { return Dot(point - object().Position(), object().Right()); };
        const bool isCrossed = far > kFarthest / 3 && side(ball) * side(*leg.down) < 0;
        if (far > kElsewhere) {
            leg.away = {};
            leg.down.reset();
        } else if (isCrossed || far > (other.step > 0 ? 2 * kFarthest : kFarthest)) {
            leg.step = kStepTime;
            leg.down.reset();
        }
    } else if (height < kStands) {
        leg.down = ball + leg.away;
    } else {
        leg.down.reset();
        leg.away = leg.away * std::exp(-seconds / kSwing);
    }

    Vec3 move = leg.away;
    if (leg.step > 0) move.y = kStepHeight * std::sin(leg.step / kStepTime * std::numbers::pi_v<float>);
    move.y = std::max(move.y, -height);
    if (move.SquaredLength() > 1e-6f) Reach(leg, leg.foot->Position() + move);
}

void PlantedFeet::Reach(Leg& leg, Vec3 ankle) {
    const Quat foot = leg.foot->Rotation();
    const Vec3 hip = leg.thigh->Position(), knee = leg.shin->Position(), from = leg.foot->Position();
    const Vec3 upper = knee - hip, lower = from - knee;
    const float a = upper.Length(), b = lower.Length();
    const float reach = std::clamp((ankle - hip).Length(), std::abs(a - b) + 0.01f, (a + b) * 0.998f);
    const float bend = std::acos(std::clamp((reach * reach - a * a - b * b) / (2 * a * b), -1.0f, 1.0f));
    // The knee goes on bending its way; one that is straight bends forward.
    Vec3 axis = Cross(upper, lower).Normalized();
    if (axis == Vec3()) axis = leg.thigh->Rotation() * Vec3::Right();
    const float more = bend * kRadiansToDegrees - AngleBetween(upper, lower);
    leg.shin->SetRotation(Quat::AroundAxis(axis, more) * leg.shin->Rotation());
    leg.thigh->SetRotation(Quat::FromTo(leg.foot->Position() - hip, ankle - hip) * leg.thigh->Rotation());
    leg.foot->SetRotation(foot);
}

}  // namespace engine
