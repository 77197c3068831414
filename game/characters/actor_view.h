#pragma once

#include "engine/scene/object.h"
#include "game/adventure/records/payloads.h"
#include "game/core/events/dispatcher.h"

namespace game {

class ActorControllerCrossbar;
class EngagedInPlace;
class MovementDisabled;
class NavFollow;
class NavHybrid;
class NavMoveToFinalPosition;

/// Makes a body do what the adventure asks of its actor: hears the actor's events, decides which controller drives the
/// body, and tells when it has arrived. Each body of an actor has one; `actorID` is set right after it was added.
class ActorView : public engine::Component {
public:
    enum class MoveCMD {
        NONE,
        /// To a spot, and there to its exact place and facing.
        NAVIGATE,
        FOLLOW,
        /// To any point.
        MOVE,
        /// Takes part in a talk.
        ENGAGED,
        /// Follows, but goes to its own spot of a goal that the player is near.
        FOLLOW_OVERRIDE,
        /// Wherever the player's keys lead them.
        LED,
        /// On the way, but says something first: stands still for it, turned to the player.
        SPEAK,
    };

    /// On the view's own dispatcher, with a `NavigateParams`: the way to a spot has been walked.
    static constexpr std::string_view NAVIGATE_PROGRESS_EVENT = "NAVIGATE_PROGRESS_EVENT";

    std::string actorID;
    bool isCompanion = false;

    Dispatcher& dispatcher() { return dispatcher_; }
    MoveCMD moveCMD() const { return moveCMD_; }

    void NavigateTo(engine::Vec3 position, const engine::Quat& rotation);
    /// Without a place to stand in exactly.
    void NavigateTo(engine::Vec3 position);
    void OverrideNavTarget(engine::Vec3 position, const engine::Quat& rotation);
    void StopNavigation() { NoInteraction(); }
    void NoInteraction();
    void GoalEngaged();
    /// One of the body's controllers has it until the actor is told something else, or `Arrive` ends that.
    void Lead(engine::Component& controller);
    void Arrive();
    void LookAt(const ActorVO& actor);
    /// Shows the body that fits the player's setting, in the place and state of the other one.
    void ChangeGender(ActorVO& actor);

protected:
    void Start() override;
    void PhysicsStep() override;
    void Frame() override;

private:
    // What it hears.
    void onLookAt(const std::shared_ptr<FollowParams>& params);
    void OnNewGenderChanged(const std::shared_ptr<ActorVO>& actor);
    void OnMoveParamsChanged(const std::shared_ptr<ActorVO>& actor);
    void OnTouchTagEnable(bool enabled);

    /// Brings the body in line with what the record says.
    void UpdateMovement(const ActorVO& actor);
    void startFollowing(std::shared_ptr<ActorVO> leader);
    void stopFollowing();
    void navigateToInternal(engine::Vec3 position, const engine::Quat& rotation);

    bool IsSpeaking() const;
    /// Whoever is on the way and has something to say stops for it at once: the camera finds them as they will stand.
    void StopToSpeak();

    // The steps of a frame.
    void BeginListening();
    /// Near the player's spot of a goal, a follower goes to its own.
    void LeaveLeader();
    void ReturnToLeader();
    /// Goes from the way to the last approach, and is true once that has ended.
    bool HasArrived();
    void TellProgress();
    void EnterGoalEarly();

    std::shared_ptr<NavigateParams> Progress(float percent) const;
    void SwitchToMoveToFinalPosition();
    /// Frozen where an ambient animation plays, else ready to be turned.
    void SwitchToMovementDisabled();
    void SwitchToEngagedInPlace();

    Dispatcher dispatcher_;
    MoveCMD moveCMD_ = MoveCMD::NONE;

    engine::Ref<ActorControllerCrossbar> crossbar_;
    engine::Ref<NavHybrid> nav_;
    engine::Ref<NavMoveToFinalPosition> engage_;
    engine::Ref<NavFollow> follow_;
    engine::Ref<EngagedInPlace> engagedInPlace_;
    engine::Ref<MovementDisabled> movementDisabled_;

    /// Walks to a spot, and hasn't begun the last approach.
    bool isOnTheWay_ = false;
    /// How long the way was when it was first known, and what percentage of it was told last.
    float wayLength_ = 0;
    int toldPercent_ = 0;
    bool sentGoalEarlyEngage_ = false;
    /// The player's spot that a follower left its leader for.
    engine::Vec3 navOverrideGoalPosition_;
    bool isListening_ = false;
};

}  // namespace game
