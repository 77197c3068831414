#pragma once

#include "engine/assets/bundle.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/callback.h"
#include "engine/core/task.h"
#include "game/core/store/collections.h"

namespace game {

/// The recorded lines of the activity that is played, one bundle an activity, and the lips' movements to them.
class AudioManager {
public:
    using ClipPtr = std::shared_ptr<engine::AudioClip>;

    static AudioManager& Instance();

    /// Gets an activity's lines ready and lets go of the last one's.
    engine::Task<> LoadAsync(std::string activityId);
    /// With the activity's id; not when its lines can't be had.
    engine::CallbackList<void(const std::string&)> OnAudioReady;
    /// Whether the lines are those of the running lesson or adventure.
    bool IsAudioReady() const;

    /// None when there is no such line.
    ClipPtr LoadAudioClipAsync(const std::string& path);
    /// Frees its samples. The clip can be played again all the same.
    static void UnloadAudioClip(const std::string& bundleName, const ClipPtr& clip);
    /// Empty when there is none. Throws `std::runtime_error` when the bundle can't be had.
    static std::string LoadLipSyncAnimationAsync(const std::string& bundleName, const std::string& path);

    /// Further bundles, which stay open until `Clean`.
    void LoadBundle(const std::string& name);
    void UnloadBundle(const std::string& name);
    void Clean();

private:
    bool HasLines() const { return currentAudioBundle_ && currentAudioBundle_->IsOpen(); }
    void Hold(const std::string& activityId, std::shared_ptr<engine::Bundle> bundle);

    std::shared_ptr<engine::Bundle> currentAudioBundle_;
    std::string currentLoadedAdventureId_;
    /// Whose lines were asked for last: those of another activity come too late.
    std::string wantedActivityId_;
    /// Whose lines were there last.
    std::string lastAdventureId_;
    Set<std::string> audioBundles_;
};

}  // namespace game
