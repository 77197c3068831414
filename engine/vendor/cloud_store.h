#pragma once

#include <map>
#include <string>

#include "engine/core/callback.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// A few texts by key that the platform keeps for the player and brings to all their devices.
class CloudStore : public Vendor<CloudStore, class CloudStoreStandIn> {
public:
    struct Entry {
        std::string key;
        bool isEmpty = true;
        std::string text;
    };

    /// Can the store be used? Once, after `Initialize`.
    CallbackList<void(bool)> onInitialized;
    CallbackList<void(const Entry&)> onReceived;

    // What fails at once throws.
    virtual void Initialize() = 0;
    /// The value comes through `onReceived`.
    virtual void Request(const std::string& key) = 0;
    virtual void Store(const std::string& key, const std::string& text) = 0;
};

class CloudStoreStandIn : public CloudStore {
public:
    std::map<std::string, std::string> texts;
    /// What `Initialize` finds.
    bool isUsable = true;
    /// Every call throws while it is set.
    bool isBroken = false;

    void Initialize() override;
    void Request(const std::string& key) override;
    void Store(const std::string& key, const std::string& text) override;

private:
    void Check() const;
};

}  // namespace engine
