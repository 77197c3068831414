#include "game/characters/movement/keyboard_walk.h"

#include "engine/core/clock.h"
#include "engine/navigation/navigation.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_view.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/displays/place/goal_indicator_view.h"

namespace game {

using engine::Key;
using engine::Vec3;

namespace {

/// Degrees a second.
constexpr float kTurn = 540;
/// So near to below a mark, in metres, and so straight at it, in degrees, one comes to talk.
constexpr float kThere = 2, kStraight = 40;

/// Seconds, and metres from the ground for ways.
constexpr float kForesight = 0.15f, kBeside = 0.05f, kOffGround = 1.5f;

/// Seen from above.
Vec3 Across(Vec3 way) { return {way.x, 0, way.z}; }

bool IsPressedAnew() {
    const auto& input = engine::Input::Instance();
    return std::ranges::any_of(std::array{Key::W, Key::A, Key::S, Key::D},
                               [&](Key key) { return input.WentDown(key); });
}

/// The mark of the talk to do now; none while that is played, and in a search.
GoalIndicatorView* MarkToDo() {
    const AdvModel& model = AdvModel::Instance();
    const auto& goal = model.currentGoal;
    if (!goal || goal == model.activeGoal() || !model.showGoalIndicators()) return nullptr;
    for (GoalIndicatorView* mark : engine::World::Instance().FindAll<GoalIndicatorView>())
        if (mark->IsPresent() && mark->anchor) return mark;
    return nullptr;
}

}  // namespace

void KeyboardWalk::Start() {
    view_ = Get<ActorView>();
    crossbar_ = Get<ActorControllerCrossbar>();
    keys_ = Get<KeyboardHybrid>();
}

void KeyboardWalk::Frame() {
    const bool isLed = view_->moveCMD() == ActorView::MoveCMD::LED, isAsked = KeyboardController::IsGoing();
    isLost_ = isAsked && (isLost_ || (wasLed_ && !isLed));
    wasLed_ = isLed;
    const bool mayLead = isAsked && !isLost_ && engine::KeyFocus::IsSceneOpen();
    if (isLed)
        mayLead ? GoOn() : view_->Arrive();
    else if (mayLead)
        Begin();
}

void KeyboardWalk::Begin() {
    // Who looks for words stands still, as after a tap.
    if (Globals::Instance().Get<bool>("runtime.touchtag.enabled")) return;
    AdvModel::Instance().MoveTo({.actorID = view_->actorID, .position = object().Position(), .ignoreDirection = true});
    if (view_->moveCMD() != ActorView::MoveCMD::MOVE) return;
    view_->Lead(*keys_);
    GoOn();
}

void KeyboardWalk::GoOn() {
    if (const auto actor = AdvModel::Instance().getActorByID(view_->actorID)) actor->moveTarget = object().Position();
    StayOnWays();
    FaceAhead();
    MeetCaller();
}

void KeyboardWalk::StayOnWays() {
    auto& navigation = engine::Navigation::Instance();
    const Vec3 place = object().Position(), velocity = keys_->Velocity(), ahead = place + velocity * kForesight;
    // A place whose ground isn't known can't tell.
    if (!navigation.Nearest(place, kOffGround)) return;
    const Vec3 ground = navigation.Nearest(ahead, kOffGround).value_or(place);
    if (Across(ground - ahead).Length() < kBeside) return;
    // Along its edge.
    const Vec3 way = Across(ground - place);
    const float length = way.Length();
    crossbar_->MoveAlongGround(
        keys_.Get(), length < kBeside ? Vec3() : way * (std::max(Dot(way, velocity), 0.0f) / (length * length)));
}

void KeyboardWalk::FaceAhead() {
    const auto* camera = engine::World::Instance().FindFirst<OrbitalCam>();
    if (camera && (!wasLed_ || IsPressedAnew() || camera->userInputActive)) heading_ = camera->Heading();
    if (!heading_) return;
    const Vec3 ahead = object().Forward();
    const float now = std::atan2(ahead.x, ahead.z) * engine::kRadiansToDegrees;
    const float left = std::remainder(*heading_ - now, 360.0f), step = kTurn * engine::Clock::Instance().Frame();
    crossbar_->SetRotation(keys_.Get(), engine::Quat::FromEuler({0, now + std::clamp(left, -step, step), 0}));
    if (std::abs(left) <= step) heading_.reset();
}

void KeyboardWalk::MeetCaller() {
    const bool goesAhead = engine::Input::Instance().IsHeld(Key::W) && !heading_;
    GoalIndicatorView* mark = goesAhead ? MarkToDo() : nullptr;
    if (!mark) return;
    const Vec3 way = Across(mark->anchor->Position() - object().Position());
    if (way.Length() < kThere && AngleBetween(way, object().Forward()) < kStraight) mark->onClick();
}

}  // namespace game
