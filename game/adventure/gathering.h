#pragma once

#include "game/adventure/records/goal_vo.h"
#include "game/adventure/records/payloads.h"

namespace game {

class AdvModel;

/// Brings a goal's cast to its spots, on foot or while the screen is dark, and then has the goal played.
class Gathering {
public:
    explicit Gathering(AdvModel& model) : model_(model) {}

    /// Whose cast gathers; none once it is played.
    const std::shared_ptr<GoalVO>& goal() const { return goal_; }
    void Begin(std::shared_ptr<GoalVO> goal);
    /// It begins where everybody is once the screen was dark.
    void BeginSearch(std::shared_ptr<GoalVO> goal) { goal_ = std::move(goal); }
    /// Gives up the goal that is about to be played. False when there is none.
    bool End();

    /// Behind a fade of the screen.
    void Teleport(const List<TeleportParams>& list);
    /// For who quits: nobody is put anywhere any more.
    void ForgetTeleport();

    /// None for an empty id, and when there is no such spot.
    static const engine::Object* FindSpot(const std::string& id);
    /// False when no way leads there, to another floor for example or behind a door that is still shut.
    static bool CanWalk(const ActorVO& actor, const std::string& spotId);
    /// The goal's cast is free again.
    static void LetGo(const GoalVO& goal);

private:
    /// Somebody who is to stand at a spot before the goal begins.
    struct Member {
        std::shared_ptr<ActorVO> actor;
        engine::Vec3 position;
        engine::Quat direction;
        std::string positionName;
    };
    void GetActors();
    void IssueNavigate();
    /// Looks every second whether the goal can begin.
    void Watchdog();
    void WatchDogEvent();
    /// Throws `std::runtime_error` when somebody has no body.
    bool ActorsTooFarOut() const;
    void OnNavigationComplete(const std::string& actorId);
    void TeleportToGoal();
    void OnTeleportFadeoutComplete();
    void OnTeleportComplete();
    void Proceed();
    void Release();

    AdvModel& model_;
    std::shared_ptr<GoalVO> goal_;
    List<Member> members_;
    Set<std::string> missing_;
    /// Seconds until the cast is put in its place.
    float timeRemaining_ = 0;
    /// The timer will look again.
    bool isWatched_ = false;
    /// They wait for the screen to be dark.
    List<TeleportParams> teleportList_;
};

}  // namespace game
