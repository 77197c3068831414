/*
 * Holds the recorded lines of one activity at a time and loads clips from them. LoadAsync fetches
 * an activity's bundle ahead of time and announces it, while LoadAudioClipAsync gets the running
 * activity's bundle itself when no lines are open. Both pass through Hold, which lets go of the
 * previous activity's bundle. Further bundles are tracked by name in a set of their own, until
 * UnloadBundle or Clean gives them back.
 */
#include "game/content/bundles/audio_manager.h"

#include <stdexcept>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/content/i_running_adventure.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"

namespace game {

using engine::Log;

namespace {

/// The lesson's while there is one, else the adventure's.
std::string CurrentActivity() {
    const std::string lesson = Globals::Instance().Get<std::string>("runtime.pronunciation.activity");
    return lesson.empty() ? Provided<IRunningAdventure>::Instance().Activity() : lesson;
}

}  // namespace

AudioManager& AudioManager::Instance() { return engine::Single<AudioManager>(); }

engine::Task<> AudioManager::LoadAsync(std::string activityId) {
    BundleManager& bundles = BundleManager::Instance();
    wantedActivityId_ = activityId;
    const BundleManager::BundlePtr bundle = co_await bundles.GetBundleAsync(activityId);
    // Another call may have changed the wanted id during the wait. If A was asked for and then B,
    // A's late bundle is given back here, unless A's lines are the ones held.
    if (wantedActivityId_ != activityId) {
        if (bundle && lastAdventureId_ != activityId) bundles.UnloadAssetBundle(activityId);
        co_return;
    }
    // Set even without a bundle; IsAudioReady therefore asks for open lines as well.
    currentLoadedAdventureId_ = activityId;
    Hold(activityId, bundle);
    if (bundle) OnAudioReady(activityId);
}

void AudioManager::Hold(const std::string& activityId, BundleManager::BundlePtr bundle) {
    // The previous activity's bundle is given up by force, whatever its count, and even when the
    // new one is none. The old pointer then remains, so HasLines has to ask whether it is still
    // open.
    if (!lastAdventureId_.empty() && lastAdventureId_ != activityId)
        BundleManager::Instance().UnloadAssetBundle(lastAdventureId_, true);
    if (!bundle) return;
    currentAudioBundle_ = std::move(bundle);
    lastAdventureId_ = activityId;
}

bool AudioManager::IsAudioReady() const {
    const bool isReady = HasLines() && currentLoadedAdventureId_ == CurrentActivity();
    if (isReady) Log::Info("audio is ready");
    return isReady;
}

AudioManager::ClipPtr AudioManager::LoadAudioClipAsync(const std::string& path) {
    if (path.empty()) return nullptr;
    // When the bundle isn't on the device, GetBundle only starts its download; a later call for
    // the same line can then succeed.
    if (!HasLines()) {
        const std::string activity = CurrentActivity();
        Log::Info("AudioManager GetAudioClip: {} For adventure: {}", path, activity);
        Hold(activity, BundleManager::Instance().GetBundle(activity));
    }
    return currentAudioBundle_ ? currentAudioBundle_->Load<engine::AudioClip>(path) : nullptr;
}

void AudioManager::UnloadAudioClip(const std::string&, const ClipPtr& clip) {
    if (clip) clip->Release();
}

std::string AudioManager::LoadLipSyncAnimationAsync(const std::string& bundleName, const std::string& path) {
    if (path.empty()) return {};
    const auto bundle = BundleManager::Instance().GetBundle(bundleName);
    if (!bundle) throw std::runtime_error("the bundle " + bundleName + " is not on the device");
    return bundle->Load<std::string>(path).value_or(std::string());
}

void AudioManager::LoadBundle(const std::string& name) {
    if (audioBundles_.Has(name)) return Log::Warning("AudioManager: {} bundle is already loaded", name);
    // Only a bundle that was obtained is noted, so UnloadBundle doesn't give back one that was
    // never there.
    if (BundleManager::Instance().GetBundle(name)) audioBundles_.Add(name);
}

void AudioManager::UnloadBundle(const std::string& name) {
    if (!audioBundles_.Remove(name)) return Log::Warning("AudioManager: {} bundle reference doesn't exist", name);
    BundleManager::Instance().UnloadAssetBundle(name);
}

void AudioManager::Clean() {
    // Walks a copy, since UnloadBundle removes each name from the set.
    for (const std::string& name : Set(audioBundles_)) UnloadBundle(name);
}

}  // namespace game
