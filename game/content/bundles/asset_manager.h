#pragma once

#include "engine/assets/bundle.h"
#include "game/core/store/collections.h"

namespace game {

/// The bundles of the content folder, by their ids in the manifest. Each is open for as long as somebody uses it, and
/// is never closed in the frame in which it was last asked for: one released and asked for again isn't read twice.
class AssetManager {
public:
    using BundlePtr = std::shared_ptr<engine::Bundle>;

    static AssetManager& Instance();
    void Begin();

    /// None when it can't be opened; a damaged one is being fetched anew then. Whoever gets one releases it, by itself or
    /// by its id.
    BundlePtr GetBundle(const std::string& id);
    /// With `forceClean` all that was loaded from it goes with the bundle, when that goes.
    void ReleaseBundle(const std::string& id, bool forceClean = false);
    /// One that isn't from here is ignored.
    void ReleaseBundle(const BundlePtr& bundle, bool forceClean = false);
    /// Throws `std::out_of_range` for an id that the manifest lacks.
    static std::string GetBundlePath(const std::string& id);

private:
    struct BundleInfo {
        BundlePtr bundle;
        bool force = false;
        int count = 0;
        uint64_t frameOpened = 0;

        bool CanUnload() const;
    };
    static BundlePtr Open(const std::string& id);
    void CleanupBundlesOnUpdate();
    void Unload(const std::string& id);

    Dictionary<std::string, BundleInfo> bundles_;
};

}  // namespace game
