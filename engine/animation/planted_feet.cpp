#include "engine/animation/planted_feet.h"

#include "engine/animation/body_parts.h"
#include "engine/core/clock.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"

namespace engine {

namespace {

/// In metres: up to here a foot stands, and from there on it is in the air.
constexpr float kStands = 0.012f, kLifted = 0.025f;
/// How far off a foot may stand before it takes a step, and from where on the body was put elsewhere.
constexpr float kFarthest = 0.14f, kElsewhere = 0.6f;
constexpr float kStepTime = 0.26f, kStepHeight = 0.05f;
/// In seconds: how soon a foot that the animation has lifted is where the animation has it.
constexpr float kSwing = 0.2f;

/// Ground that is higher or lower than this is none for the feet.
constexpr float kHighest = 0.4f;
/// The thickness of a sole makes no step.
constexpr float kFlat = 0.01f;
/// A foot in the air rises before it comes to a step.
constexpr float kAhead = 0.2f;
/// In seconds: how quickly a foot and the hips go over to another height.
constexpr float kFootRises = 0.04f, kHipsRise = 0.08f;
/// How much lower than the body a foot reaches by itself in a stride.
constexpr float kStretch = 0.05f;

float Share(float seconds, float time) { return 1 - std::exp(-seconds / time); }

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
    std::array<Vec3, 2> ankles;
    for (size_t i = 0; i < legs_.size(); ++i)
        ankles[i] = legs_[i].foot->Position() + Move(legs_[i], legs_[1 - i], seconds);
    // Whoever has no ground below either foot is in the air.
    const auto [lower, higher] = std::minmax(legs_[0].rise, legs_[1].rise);
    const float air = std::min(0.0f, higher + kStretch);
    for (size_t i = 0; i < legs_.size(); ++i) ankles[i].y += legs_[i].rise - air;
    MoveHips(lower - air, seconds);
    for (size_t i = 0; i < legs_.size(); ++i)
        if ((ankles[i] - legs_[i].foot->Position()).SquaredLength() > 1e-6f) Reach(legs_[i], ankles[i]);
}

Vec3 PlantedFeet::Move(Leg& leg, const Leg& other, float seconds) {
    const Vec3 ball = leg.toes->Position();
    const float height = ball.y - object().Position().y - soleHeight;
    const auto lift = [&](float lasts, bool steps) {
        leg.down.reset();
        leg.from = leg.away;
        leg.left = leg.lasts = lasts;
        leg.steps = steps;
    };
    const auto swing = [&] {
        leg.left = std::max(0.0f, leg.left - seconds);
        const float part = leg.left / leg.lasts;
        leg.away = leg.from * (part * part * (3 - 2 * part));
    };

    if (leg.IsStepping()) {
        swing();
    } else if (leg.down && height < kLifted) {
        leg.away = {leg.down->x - ball.x, 0, leg.down->z - ball.z};
        const float far = leg.away.Length();
        const auto side = [&](Vec3 point) { return Dot(point - object().Position(), object().Right()); };
        const bool isCrossed = far > kFarthest / 3 && side(ball) * side(*leg.down) < 0;
        if (far > kElsewhere) {
            leg.away = {};
            leg.down.reset();
        } else if (isCrossed || far > (other.IsStepping() ? 2 * kFarthest : kFarthest)) {
            lift(kStepTime, true);
        }
    } else if (height < kStands) {
        leg.down = ball + leg.away;
    } else {
        if (leg.down) lift(kSwing, false);
        swing();
    }

    FindGround(leg, ball, seconds);
    // An animation that goes over into another may have it below the ground.
    float up = std::max(0.0f, -height);
    if (leg.IsStepping()) up += kStepHeight * std::sin(leg.left / kStepTime * std::numbers::pi_v<float>);
    return leg.away + Vec3::Up() * up;
}

void PlantedFeet::FindGround(Leg& leg, Vec3 ball, float seconds) const {
    const auto below = [&](Vec3 point) {
        const float base = object().Position().y;
        const auto hit = Physics::Instance().Raycast({{point.x, base + kHighest, point.z}, -Vec3::Up()}, 2 * kHighest,
                                                     Physics::kDefaultMask, Physics::Triggers::Ignore);
        // Other people are no ground.
        if (const RigidBody* body = hit ? hit->collider->Body() : nullptr; !hit || (body && !body->isKinematic))
            return 0.0f;
        const float rise = hit->point.y - base;
        return std::abs(rise) > kFlat ? rise : 0;
    };
    if (leg.down) {
        // Whoever stands doesn't look again.
        const Vec3 place(leg.down->x, object().Position().y, leg.down->z);
        if (leg.looked && Distance(*leg.looked, place) < 1e-3f) return;
        leg.looked = place;
        leg.rise = below(place);
        return;
    }
    leg.looked.reset();
    const float here = below(ball + leg.away);
    const float next = std::max(here, below(ball + leg.away + object().Forward() * kAhead));
    leg.rise = std::max(here, Lerp(leg.rise, next, Share(seconds, kFootRises)));
}

void PlantedFeet::MoveHips(float lower, float seconds) {
    const float base = object().Position().y;
    const bool stands = legs_[0].down && legs_[1].down;
    const float wanted = base + std::min(0.0f, lower + (stands ? 0 : kStretch));
    const bool goesOn = height_ && std::abs(*height_ - base) < kHighest;
    height_ = goesOn ? Lerp(*height_, wanted, Share(seconds, kHipsRise)) : wanted;

    Object& hips = *legs_[0].thigh->Parent();
    // No animation may have put them back since.
    if (hips.LocalPosition() != movedHips_) hips_ = hips.LocalPosition();
    hips.SetLocalPosition(hips_);
    const float move = *height_ - base;
    if (std::abs(move) > 1e-3f) hips.SetPosition(hips.Position() + Vec3(0, move, 0));
    movedHips_ = hips.LocalPosition();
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
