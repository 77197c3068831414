#pragma once

#include <string>

#include "engine/core/math.h"

namespace game {

/// What is kept of an actor between two plays of an adventure: where it stands, if it has left its start, and whom it
/// follows. It all lies in the player's save.
class ActorSaveState {
public:
    ActorSaveState(const std::string& advId, const std::string& actorId);

    /// The key of the position; the other keys begin with it.
    const std::string id;
    /// What was restored last.
    engine::Vec3 pos;
    engine::Quat quat;

    void saveState(engine::Vec3 position, const engine::Quat& rotation);
    /// The defaults where nothing sound is saved: the save may come from elsewhere.
    void restoreState(engine::Vec3 defaultPosition, const engine::Quat& defaultRotation);

    bool hasModifiedPosition() const;
    /// False forgets the position too.
    void SetHasModifiedPosition(bool has);
    /// An actor's id, or empty.
    std::string followTarget() const;
    void SetFollowTarget(const std::string& actorId);
    bool hasFollowTarget() const;
    void SetHasFollowTarget(bool has);
    void Clear();
};

}  // namespace game
