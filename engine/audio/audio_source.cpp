/*
 * Connects a component in the scene to voices. `Play` wraps the clip in a `ClipSound`, which turns
 * an ever-growing position into places in the clip, and gives it to the one voice that can be
 * stopped and timed; `PlayOnce` adds independent voices to `once_`. `LateFrame` passes the public
 * fields on to all of them each frame and drops the single sounds that have ended. Switching the
 * source off ends everything.
 */
#include "engine/audio/audio_source.h"

#include <cmath>

#include "engine/audio/voice.h"

namespace engine {

class AudioSource::ClipSound : public Sound {
public:
    // `clip_` is declared before `reader_`, so it is copied before the argument is moved away.
    explicit ClipSound(std::shared_ptr<AudioClip> clip, bool isLoop = false)
        : loops(isLoop), clip_(clip), reader_(std::move(clip)) {}

    int Channels() const override { return clip_->Channels(); }
    int Rate() const override { return clip_->Rate(); }
    bool IsOver(int64_t from) const override { return !loops && from >= clip_->Count(); }
    uint32_t Version() const override { return clip_->Version(); }

    // `samples` has to hold whole samples of all channels. In a looping mono clip of 100, 80 from
    // 250 on are read as 50 from place 50 and then 30 from place 0. An empty clip must not get
    // here because of the division; `Play` and `PlayOnce` turn it away.
    size_t Read(int64_t from, std::span<float> samples) override {
        const auto channels = size_t(Channels());
        size_t done = 0;
        while (done * channels < samples.size() && !IsOver(from + int64_t(done))) {
            const int64_t place = (from + int64_t(done)) % clip_->Count();
            const auto rest = samples.subspan(done * channels);
            size_t count = reader_.Read(place, rest);
            if (count == 0) {
                // A damaged file holds less than it says; what is missing is silent.
                count = std::min(rest.size() / channels, size_t(clip_->Count() - place));
                std::ranges::fill(rest.first(count * channels), 0.0f);
            }
            done += count;
        }
        return done;
    }

    bool loops;

private:
    std::shared_ptr<AudioClip> clip_;
    ClipReader reader_;
};

// Both are here because the header only declares `Voice` and `ClipSound`.
AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::Apply(Voice& voice, float factor) const {
    voice.volume = volume * factor;
    voice.pitch = pitch;
    voice.nearDistance = nearDistance;
    voice.farDistance = farDistance;
    voice.isSpeech = isSpeech;
    // What goes on behind a talk was made for that, and would pump from line to line.
    voice.givesWay = !isSpeech && !(loop && &voice == voice_.get());
    if (in3D) voice.place = object().Position();
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip) {
    if (clip == clip_) return;
    Stop();
    clip_ = std::move(clip);
}

void AudioSource::Play() {
    if (!IsOn()) {
        // Its object is being switched on, and its turn is still to come.
        isAsked_ = IsAlive() && IsEnabled() && object().IsActive();
        return;
    }
    // Used up by this, so the next `Play` begins at the start again.
    const double from = std::exchange(start_, 0);
    if (!clip_ || clip_->Count() == 0) return;
    sound_ = std::make_shared<ClipSound>(clip_, loop);
    voice_ = std::make_unique<Voice>(sound_, in3D);
    // After `voice_` is set, by which `Apply` tells the looping sound from those played once.
    Apply(*voice_, 1);
    voice_->Play(from);
}

void AudioSource::Stop() {
    voice_.reset();
    start_ = 0;
    isAsked_ = false;
}

bool AudioSource::Playing() const { return isAsked_ || (voice_ && voice_->IsPlaying()); }

double AudioSource::Time() const {
    if (!voice_ || !voice_->IsPlaying()) return start_;
    const double time = voice_->Time(), length = clip_->Seconds();
    // The voice counts on through the loops: 25 seconds into a clip of 10 is 5.
    return sound_->loops ? std::fmod(time, length) : std::min(time, length);
}

void AudioSource::SetTime(double seconds) {
    if (voice_ && voice_->IsPlaying())
        voice_->Play(seconds);
    else
        start_ = seconds;
}

void AudioSource::PlayOnce(std::shared_ptr<AudioClip> clip, float clipVolume) {
    if (!clip || clip->Count() == 0 || !IsOn()) return;
    auto voice = std::make_unique<Voice>(std::make_shared<ClipSound>(std::move(clip)), in3D);
    Apply(*voice, clipVolume);
    voice->Play();
    once_.push_back({std::move(voice), clipVolume});
}

void AudioSource::Enabled() {
    // The exchange stands first so that the wish is cleared even with `playOnLoad`, and both
    // together play once.
    if (std::exchange(isAsked_, false) || playOnLoad) Play();
}

void AudioSource::LateFrame() {
    if (voice_) {
        if (sound_->loops != loop) {
            // Taken while the old setting still holds. A clip of 10 seconds that has looped for 25
            // goes on from 5; without this it would be over as soon as it stops looping.
            const double time = Time();
            sound_->loops = loop;
            SetTime(time);
        }
        Apply(*voice_, 1);
    }
    // Ended voices go first, so that only playing ones are brought up to date.
    std::erase_if(once_, [](const Once& once) { return !once.voice->IsPlaying(); });
    for (const Once& once : once_) Apply(*once.voice, once.volume);
}

void AudioSource::Disabled() {
    Stop();
    once_.clear();
}

}  // namespace engine
