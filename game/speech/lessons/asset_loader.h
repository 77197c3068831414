#pragma once

#include "engine/core/instances.h"
#include "engine/core/task.h"
#include "engine/scene/object.h"

namespace engine {
class AudioClip;
class LipSyncPlayer;
}  // namespace engine

namespace game::pronunciation {

/// Brings a lesson's content: its sheet, its place, those who talk in it, and how their lips move. The loading screen
/// goes when all is there. A lesson that can't be loaded is left again.
class AssetLoader {
public:
    static AssetLoader& Instance() { return engine::Single<AssetLoader>(); }

    void LoadData();
    /// The lesson is left: what still loads comes to nothing.
    void Cancel();
    const std::string& CurrentLevelLoaded() const { return currentLevelLoaded_; }

private:
    engine::Task<> Load(int launch);
    /// The steps of `Load`. They throw when the lesson can't go on.
    engine::Task<> LoadSheet(int launch);
    engine::Task<> LoadLevelAsync(int launch);
    engine::Task<> CreateAvatarsAsync(int launch);
    void DestroyExistingCameras() const;
    static void PositionActors();
    static void ChooseContent();
    static void AmbientAudioShutoff();
    bool IsRunning(int launch) const { return launch == launch_; }

    /// Another number for each lesson.
    int launch_ = 0;
    bool isLoading_ = false;
    std::string scene_;
    std::string currentLevelLoaded_;
};

/// Has the line said: by the one who says it, whose lips move, or else by whoever asked, who hears
/// "PLAY_AUDIO_FOR_ANIMATION".
class AnimationRequest {
public:
    explicit AnimationRequest(const std::shared_ptr<engine::AudioClip>& clip);
    /// None when they have no body or no face.
    static engine::LipSyncPlayer* GetFacePlayer(const std::string& target);
};

}  // namespace game::pronunciation
