/*
 * Initializes the bundles when its scene starts, and reacts once those on the device are known.
 * The callback opens shipped bundles and, unless the whole course is expected, starts the
 * downloads of the first places without waiting for them.
 */
#include "game/content/bundles/bundle_init.h"

#include "game/content/bundles/bundle_manager.h"

namespace game {

void BundleInit::Created() { object().KeepAcrossScenes(); }

void BundleInit::Start() {
    BundleManager& bundles = BundleManager::Instance();
    // Initialize raises the event before it returns, and only in its first call, so the handler
    // has to be added beforehand.
    bundles.OnBundleManagerInitialized.Add(engine::Bind<&BundleInit::BundleManager_OnBundleManagerInitialized>(this));
    bundles.Initialize();
}

void BundleInit::BundleManager_OnBundleManagerInitialized() {
    BundleManager& bundles = BundleManager::Instance();
    for (const char* name : {"images.bundle", "face_animations.bundle"}) bundles.LoadAssetBundle(name);
    // The whole course brings them too.
    if (!bundles.IsCourseExpected())
        for (const char* place : {"new_user_adv.bundle", "mini_level_1.bundle", "mini_level_2.bundle",
                                  "conference_room.bundle", "nyc_park.bundle", "govOffice.bundle"})
            bundles.DownloadBundleAsync(place).Drop();
    for (const char* name : {"sheets.bundle", "avatars.bundle"}) bundles.LoadAssetBundle(name);
}

}  // namespace game
