#pragma once

#include "engine/scene/object.h"

namespace game {

/// Starts the bundles: its scene holds one, before anything there asks for a bundle. Opens those that nearly every
/// screen needs and has the first places downloaded before all else.
class BundleInit : public engine::Component {
protected:
    void Created() override;
    void Start() override;

private:
    void BundleManager_OnBundleManagerInitialized();
};

}  // namespace game
