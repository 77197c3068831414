/*
 * Leads the player's body by keys as a walk known to the adventure. Each frame decides whether to
 * begin, go on or end; while it goes on, the walk's target follows the body, the motion is kept on
 * the navigable ground, the body turns to the camera's heading, and callers ahead are met.
 * Requests are made in the name of the KeyboardHybrid, whose own request for the ground they
 * replace, so this has to run after it.
 */
#include "game/characters/movement/keyboard_walk.h"

#include "engine/core/clock.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/key_focus.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_view.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/core/store/text_ids.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/place/goal_indicator_view.h"

namespace game {

using engine::Key;
using engine::Vec3;

namespace {

/// Degrees a second.
constexpr float kTurn = 540;
/// So near to somebody, in metres, and so straight at them, in degrees, one comes to talk.
constexpr float kThere = 2, kStraight = 40;
/// Who stands higher or lower than this, in metres, is on another floor.
constexpr float kStep = 1;
/// One walks into what is so near ahead, in metres, at this height.
constexpr float kTouching = 0.6f, kChest = 1;

/// Seconds, and metres from the ground for ways.
constexpr float kForesight = 0.15f, kBeside = 0.05f, kOffGround = 1.5f;

/// Seen from above.
Vec3 Across(Vec3 way) { return {way.x, 0, way.z}; }

bool IsPressedAnew() {
    const auto& input = engine::Input::Instance();
    return std::ranges::any_of(std::array{Key::W, Key::A, Key::S, Key::D},
                               [&](Key key) { return input.WentDownAt(key); });
}

}  // namespace

void KeyboardWalk::Start() {
    view_ = Get<ActorView>();
    crossbar_ = Get<ActorControllerCrossbar>();
    keys_ = Get<KeyboardHybrid>();
}

void KeyboardWalk::Frame() {
    const bool isLed = view_->moveCMD() == ActorView::MoveCMD::LED, isAsked = KeyboardController::IsGoing();
    // Needs last frame's wasLed_, so it comes before the update below. Once the lead is lost, it
    // stays lost while any going key is held; only a frame with none of them clears it.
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
    if (Globals::Instance().Get<bool>("runtime.touchtag.enabled")) {
        // Begin comes back every frame while a key is held, so the hint is tied to a new press.
        if (IsPressedAnew()) HintView::Show(TextIds::tagsEnd);
        return;
    }
    AdvModel::Instance().MoveTo({.actorID = view_->actorID, .position = object().Position(), .ignoreDirection = true});
    // Where the walk isn't granted nothing is led, and the next frame asks again while the keys
    // are held.
    if (view_->moveCMD() != ActorView::MoveCMD::MOVE) return;
    view_->Lead(*keys_);
    GoOn();
}

void KeyboardWalk::GoOn() {
    if (const auto actor = AdvModel::Instance().getActorByID(view_->actorID)) actor->moveTarget = Target();
    StayOnWays();
    FaceAhead();
    MeetCaller();
}

Vec3 KeyboardWalk::Target() const {
    const Vec3 place = object().Position();
    // The ray follows the keys, not the face, so walking sideways or backwards into something
    // counts too.
    const auto met =
        engine::Physics::Instance().Raycast({place + Vec3::Up() * kChest, keys_->Velocity()}, kTouching,
                                            engine::Physics::kDefaultMask, engine::Physics::Triggers::Ignore);
    return met ? met->point : place;
}

void KeyboardWalk::StayOnWays() {
    auto& navigation = engine::Navigation::Instance();
    const Vec3 place = object().Position(), velocity = keys_->Velocity(), ahead = place + velocity * kForesight;
    // A place whose ground isn't known can't tell.
    if (!navigation.Nearest(place, kOffGround)) return;
    // With no ground near the place ahead, the body's own place stands in; the way is then zero
    // and the body stops.
    const Vec3 ground = navigation.Nearest(ahead, kOffGround).value_or(place);
    if (Across(ground - ahead).Length() < kBeside) return;
    // Along its edge.
    const Vec3 way = Across(ground - place);
    // The velocity is projected onto the way to the nearest ground. At 2 along x, with a way of
    // (0.15, 0, 0.15), the factor is 0.3 / 0.045 and the result (1, 0, 1). A negative share
    // becomes 0, so the body isn't sent against the keys, and a very short way isn't divided by.
    const float length = way.Length();
    crossbar_->MoveAlongGround(
        keys_.Get(), length < kBeside ? Vec3() : way * (std::max(Dot(way, velocity), 0.0f) / (length * length)));
}

void KeyboardWalk::FaceAhead() {
    const auto* camera = engine::World::Instance().FindFirst<OrbitalCam>();
    // Frame has already updated wasLed_, so it is false here only in the frame in which the lead
    // begins.
    if (camera && (!wasLed_ || IsPressedAnew() || camera->userInputActive)) heading_ = camera->Heading();
    if (!heading_) return;
    const Vec3 ahead = object().Forward();
    const float now = std::atan2(ahead.x, ahead.z) * engine::kRadiansToDegrees;
    // The remainder picks the shorter turn: from 10 to 350 degrees it is -20, not 340. At 60
    // frames a second a step is 9 degrees, so that takes three frames.
    const float left = std::remainder(*heading_ - now, 360.0f), step = kTurn * engine::Clock::Instance().Frame();
    crossbar_->SetRotation(keys_.Get(), engine::Quat::FromEuler({0, now + std::clamp(left, -step, step), 0}));
    if (std::abs(left) <= step) heading_.reset();
}

void KeyboardWalk::MeetCaller() {
    // Waits until the turn is done, because the angle below is measured from where the body faces.
    if (!engine::Input::Instance().IsHeldAt(Key::W) || heading_) return;
    for (const ActorView* person : engine::World::Instance().FindAll<ActorView>()) {
        const Vec3 place = person->object().Position(), way = place - object().Position();
        if (person == view_.Get() || std::abs(way.y) > kStep || Across(way).Length() > kThere ||
            AngleBetween(Across(way), object().Forward()) > kStraight)
            continue;
        GoalIndicatorView* mark = GoalIndicatorView::Of(*person);
        // Ends the search, so at most one person is met in a frame.
        if (mark && mark->IsPresent() && mark->StandsOver(place)) return mark->onClick();
    }
}

}  // namespace game
