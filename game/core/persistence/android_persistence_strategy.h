#pragma once

#include "game/core/persistence/platform_persistence_strategy.h"

namespace game {

/// Knows whether the player is signed in to the platform's game services, and moves no data.
class AndroidPersistenceStrategy : public PlatformPersistenceStrategy {
public:
    bool connected = false;
    bool authPending = true;

    bool KeepsCopies() const override { return false; }
    void Push(SaveStateObject) override {}
    void Pull() override {}
    void Start() override {}
    std::string GetStatus() const override { return StatusOf("GPSG", connected); }

    /// The result of a sign-in.
    void OnAuth(bool success);
};

}  // namespace game
