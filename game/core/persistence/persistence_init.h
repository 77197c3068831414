#pragma once

#include "engine/scene/component.h"
#include "game/core/persistence/i_persistence_strategy.h"

namespace game {

/// Chooses the save's remote strategy, and starts it when the player asked for that. Its scene must come after the save
/// is loaded, which holds the player's choice.
class PersistenceInit : public engine::Component {
public:
    static std::shared_ptr<IPersistenceStrategy> GetStrategy();

protected:
    void Created() override;
};

}  // namespace game
