#pragma once

#include "game/core/persistence/i_persistence_strategy.h"

namespace game {

/// What the strategies of the platforms share.
class PlatformPersistenceStrategy : public IPersistenceStrategy {
public:
    /// The last failure. The status shows it until another strategy takes over.
    std::string failureMessage;

    void SetFailureMessageAndLogError(std::string message);

protected:
    std::string StatusOf(std::string_view store, bool isConnected) const;
};

}  // namespace game
