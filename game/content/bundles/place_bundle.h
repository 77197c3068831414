#pragma once

#include "engine/assets/resources.h"
#include "game/content/bundles/bundle_manager.h"

namespace game {

/// A place comes as a bundle with a scene. In these steps one is loaded behind the loading screen; between them, whoever
/// loads it asks whether the player still wants it.
struct PlaceBundle {
    /// The last part of an address. It becomes the name of a file: empty for one that would leave its folder.
    static std::string NameOf(const std::string& address);
    /// Waits for its download, which may be under way in the first minutes of a first run. None when it can't be had.
    static engine::Task<BundleManager::BundlePtr> Open(std::string name);
    /// By which the world loads a scene of the bundle: its path without folders and ending.
    static std::string SceneOf(const std::string& path);
    /// Keep what it gives until the scene is loaded.
    static engine::Task<engine::Resources::Kept> ReadAhead(BundleManager::BundlePtr bundle, std::string path);
    /// For the lights and the look of a loaded place to be there when the loading screen goes.
    static engine::Task<> Settle();
};

}  // namespace game
