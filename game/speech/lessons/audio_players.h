#pragma once

#include "engine/audio/audio_source.h"
#include "game/core/audio_clip_container.h"

namespace game::pronunciation {

/// From where to where a recording plays, in seconds.
struct AudioPlayParams {
    float start = 0, stop = 0;
};

/// Each plays through the source beside it.

/// The line as it should sound: each new one at once, and again with "PLAY_PROMPT_AUDIO", until the player speaks.
/// Tells the time of what it plays.
class AudioFilePlayer : public engine::Component {
public:
    void OnClipChanged(const std::string& filename);
    void OnPlayAudio();

protected:
    void Start() override;
    void Frame() override;

private:
    void LoadAudioClip(const std::string& filename);
    void Clean();
    void OnAnimationSaysPlay();
    void OnStopAudio();

    engine::Ref<engine::AudioSource> audioSource_;
};

/// The player's last recording.
class AudioRepeat : public engine::Component {
public:
    void OnPlayAudio(const std::shared_ptr<AudioPlayParams>& params);
    /// The worst word. What comes behind it stays silent from then on.
    void OnPlayWord();

protected:
    void Start() override;

private:
    void OnClipChanged(const std::shared_ptr<AudioClipContainer>& clip);
    void OnStopAudio() { audioSource_->Stop(); }

    engine::Ref<engine::AudioSource> audioSource_;
};

/// A single sound, by its ARPAbet symbol.
class PhonemeAudioPlayer : public engine::Component {
public:
    void OnPlayAudio(const std::string& phoneme);

protected:
    void Start() override;

private:
    engine::Task<> Play(std::string phoneme, int request);
    void OnStopAudio();

    engine::Ref<engine::AudioSource> audioSource_;
    /// Only the last one that was asked for is heard.
    int request_ = 0;
};

}  // namespace game::pronunciation
