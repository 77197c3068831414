#pragma once

#include "game/map/map_model.h"

namespace game {

/// At the root of the scene "Map": starts the module.
class MapRoot : public engine::Component {
protected:
    void Created() override { MapModel::Instance().Start(object()); }
};

}  // namespace game
