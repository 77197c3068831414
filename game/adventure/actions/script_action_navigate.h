#pragma once

#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/actions/script_action_param.h"

namespace game {

class ArtCodeContract;

/// "navigate": the actor walks to a spot. The script waits for so many seconds, or until so many percent of the way are
/// done or the actor no longer goes there, whichever comes first; with neither it goes on at once, and the actor walks
/// on.
class ScriptActionNavigate : public ScriptActionBase {
public:
    static constexpr std::string_view ActionKey = "navigate";

    explicit ScriptActionNavigate(const ScriptActionArguments& arguments);

    bool ValidateParams() override;
    bool Execute() override;
    void Abort() override;
    void Finish() override;

private:
    /// In percent: so near counts as there.
    static constexpr int threshold = 2;

    void OnProgress(const std::shared_ptr<NavigateParams>& progress);
    /// Somebody has been sent elsewhere, or stopped.
    void OnSent(const std::shared_ptr<ActorVO>& actor);

    std::shared_ptr<ActorVO> theActor;
    std::string destinationLocationStr;
    engine::Ref<ArtCodeContract> destinationLocation;
    int followTime;
    int followDistancePercentage;
    bool focusOnActor;
};

}  // namespace game
