#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Gives the objects right below its own the activities of the player's skill level, in their order, and knows them by
/// the activities' ids from then on.
class MapAdventuresData : public engine::Component {
public:
    /// A pronunciation lesson's is the active object "Pronunciation" of its adventure's. One that isn't known gets a
    /// new empty object at the origin.
    static engine::Object& GetButton(const std::string& id);
    /// In the place of one that had this id. For pages that lay out their places themselves.
    static void SetButton(const std::string& id, engine::Object& button);

    /// In the order of the way; empty for a level that the content doesn't know.
    static std::shared_ptr<List<std::string>> ActivitiesOf(const std::string& skillLevel);

    void UpdateData(const List<std::string>& activities);

protected:
    void Start() override;

private:
    void OnSkillLevel(const std::string& level);
};

}  // namespace game
