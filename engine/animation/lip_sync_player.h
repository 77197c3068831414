#pragma once

#include "engine/audio/audio_source.h"
#include "engine/render/mesh.h"

namespace engine {

class Animator;

/// Says a line: sounds its clip, and moves the mouths of the faces below its object by a text with a sound of speech a
/// row: when it starts and ends, in seconds, and its ARPAbet symbol, or `SIL`. Faces are meshes with the morphs
/// `say_ah`, `say_m` and so on.
///
///     0.210 0.290 HH
///     0.290 0.345 AH
///
/// The animators below have their parameter `Talking` set meanwhile, if they have one.
class LipSyncPlayer : public Component {
public:
    float volume = 1;

    /// From the start, in the place of what it says now. Throws `std::invalid_argument` for a text that is none of the
    /// kind, and then goes on as before. Without a clip the mouth moves alone.
    void Play(std::string_view phonemes, std::shared_ptr<AudioClip> clip);
    /// The sound ends and the mouth closes.
    void Stop();
    /// The same, with the mouth closed at once.
    void Reset();
    bool IsPlaying() const { return isPlaying_; }
    /// Seconds of the line.
    float Time() const { return time_; }

    static constexpr auto Fields() { return ListFields(Field("volume", &LipSyncPlayer::volume)); }

protected:
    void LateFrame() override;
    void Disabled() override { Reset(); }

private:
    static constexpr size_t kShapes = 12;
    /// From its time on the mouth goes there.
    struct Key {
        float time = 0;
        /// Of the mouth's shapes, from 1; 0 closes it.
        size_t shape = 0;
        float weight = 0;
    };
    struct Face {
        Ref<MeshRenderer> mesh;
        /// The shapes' places among its morphs, -1 for one that it hasn't.
        std::array<int, kShapes> morphs;
    };

    static std::vector<Key> Read(std::string_view phonemes, float& length);
    void FindFaces();
    void SetTalking(bool talking);
    void ShowMouth();

    std::vector<Key> keys_;
    std::vector<Face> faces_;
    std::vector<Ref<Animator>> animators_;
    Ref<AudioSource> source_;
    bool isPlaying_ = false;
    float time_ = 0, length_ = 0;
    /// How much of each shape shows.
    std::array<float, kShapes> mouth_{};
};

}  // namespace engine
