#pragma once

#include <string>

#include "game/core/persistence/save_state_object.h"

namespace game {

/// A way to keep the save remotely as well. It tells `PersistenceModel` what comes of it, on the main thread:
/// `SetRemoteReady` once it knows whether remote data can come, `SetRemoteData` with a pulled copy, `setSaveComplete`
/// after a push, `setRemoteFailure`.
class IPersistenceStrategy {
public:
    virtual ~IPersistenceStrategy() = default;

    /// Does a store stand behind it?
    virtual bool KeepsCopies() const { return true; }
    virtual void Push(SaveStateObject state) = 0;
    virtual void Pull() = 0;
    /// May begin a pull by itself.
    virtual void Start() = 0;
    /// One line for the player.
    virtual std::string GetStatus() const = 0;
};

}  // namespace game
