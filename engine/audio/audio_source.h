#pragma once

#include "engine/audio/audio_clip.h"
#include "engine/scene/object.h"

namespace engine {

class Voice;

/// Plays clips while it is on: one that can be stopped and asked for its time, and any number beside it to the end.
///
///     source->SetClip(Resources::Instance().LoadClip("sound/music/menu"));
///     source->Play();
class AudioSource : public Component {
public:
    AudioSource();
    ~AudioSource() override;

    // Heard from the next frame on.
    float volume = 1;
    /// Also its speed.
    float pitch = 1;
    bool loop = false;
    /// Begins whenever the source is switched on.
    bool playOnLoad = false;
    /// Heard from the object's place; else the same everywhere. Counts from the next `Play`.
    bool in3D = false;
    /// Metres from the listener up to which it is at its loudest, and from which on it is silent.
    float nearDistance = 1, farDistance = 25;
    /// Somebody speaks here: whatever else sounds once is much quieter while it plays, so that each word is understood.
    /// What loops, such as music, stays as it is.
    bool isSpeech = false;

    const std::shared_ptr<AudioClip>& Clip() const { return clip_; }
    /// Another one ends what plays.
    void SetClip(std::shared_ptr<AudioClip> clip);

    /// From the time that was set while it was stopped, else from the start, also when it plays already. Without a
    /// clip, or switched off, it does nothing.
    void Play();
    void Stop();
    /// True from `Play` until the clip has ended.
    bool Playing() const;
    /// Seconds of the clip; 0 once it has ended.
    double Time() const;
    void SetTime(double seconds);

    /// Beside all else, to its end, as long as the source is on.
    void PlayOnce(std::shared_ptr<AudioClip> clip, float clipVolume = 1);

    static constexpr auto Fields() {
        using S = AudioSource;
        return ListFields(Field("clip", &S::clip_), Field("volume", &S::volume), Field("pitch", &S::pitch),
                          Field("loop", &S::loop), Field("playOnLoad", &S::playOnLoad), Field("in3D", &S::in3D),
                          Field("nearDistance", &S::nearDistance), Field("farDistance", &S::farDistance));
    }

protected:
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

private:
    class ClipSound;
    struct Once {
        std::unique_ptr<Voice> voice;
        float volume;
    };
    void Apply(Voice& voice, float factor) const;

    std::shared_ptr<AudioClip> clip_;
    std::shared_ptr<ClipSound> sound_;
    std::unique_ptr<Voice> voice_;
    std::vector<Once> once_;
    double start_ = 0;
    /// Asked to play before its object was ready.
    bool isAsked_ = false;
};

}  // namespace engine
