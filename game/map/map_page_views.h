#pragma once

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

/// Goes back to the first page when the player's skill level changes.
class MapSkillRelayView : public engine::Component {
public:
    void OnSkillChanged();

protected:
    void Start() override;
};

}  // namespace game
