/*
 * Stands in where there is no remote save: pushes and pulls do nothing, and PersistenceModel is
 * never told of a result.
 */
#pragma once

#include "game/core/persistence/i_persistence_strategy.h"

namespace game {

/// Keeps nothing remotely.
class MockPersistenceStrategy : public IPersistenceStrategy {
public:
    bool KeepsCopies() const override { return false; }
    void Push(SaveStateObject) override {}
    void Pull() override {}
    void Start() override {}
    std::string GetStatus() const override { return "Remote save not enabled."; }
};

}  // namespace game
