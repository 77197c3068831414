#pragma once

#include "engine/vendor/cloud_store.h"
#include "game/core/persistence/platform_persistence_strategy.h"

namespace game {

/// Keeps the whole save as one text of the platform's cloud store. Made with `std::make_shared`: the cloud store's
/// notices keep it alive once it has started.
class IosPersistenceStrategy : public PlatformPersistenceStrategy,
                               public std::enable_shared_from_this<IosPersistenceStrategy> {
public:
    static constexpr const char* SAVE_KEY = "SAVE_KEY";

    bool isConnected = false;
    bool isReadComplete = false;

    /// Only the first call does anything.
    void Start() override;
    void Pull() override;
    /// Sends nothing, and tells nobody, until the remote copy has been read.
    void Push(SaveStateObject state) override;
    std::string GetStatus() const override { return StatusOf("iCloud", isConnected); }

    void OnCloudInitAction(bool success);
    void OnCloudDataReceivedAction(const engine::CloudStore::Entry& entry);

private:
    /// Then its notices change nothing any more.
    bool IsReplaced() const;

    bool started_ = false;
};

}  // namespace game
