#pragma once

#include "game/learning/activities/skill_level_vo.h"
#include "game/map/map_elements.h"

namespace game {

/// Turn the map to the next objective of the player's skill level, and back. Each is hidden where there is none.
class MapNextView : public engine::Component {
public:
    void OnPressed();
    void CheckVisible();

protected:
    void Start() override;
};

class MapPrevView : public engine::Component {
public:
    void OnPressed();
    void CheckVisible();

protected:
    void Start() override;
};

/// Turns to the page behind a skill level's last one, or before its first one: in the next level, or the one before.
/// It is for maps that count their pages through all levels, and hidden elsewhere in a level and where there is none.
class MapLevelTurnView : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    bool isBack = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("button", &MapLevelTurnView::button),
                          engine::Field("isBack", &MapLevelTurnView::isBack));
    }

    void OnPressed();
    void CheckVisible();

protected:
    void Start() override;

private:
    /// None where this one has more pages that way.
    std::shared_ptr<SkillLevelVO> Neighbour() const;
};

/// Goes back to the first page when the player's skill level changes.
class MapSkillRelayView : public engine::Component {
public:
    void OnSkillChanged();

protected:
    void Start() override;
};

}  // namespace game
