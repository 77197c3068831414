#pragma once

#include <optional>

#include "engine/animation/animators.h"
#include "engine/animation/pose.h"

namespace engine {

/// Plays clips on the body below its object, one at a time, in game time. A body and its clips may come from different
/// files as long as their objects have the same names.
class ClipPlayer : public Component, public Animating {
public:
    std::shared_ptr<const ClipSet> clips;
    /// Played by itself once the object starts, from so many seconds on; none when it is empty.
    std::string clip;
    float startTime = 0;
    /// Else it stays at the clip's end.
    bool loop = true;
    /// Below 0 it plays backwards.
    float speed = 1;
    /// The clip came to its end and begins again.
    CallbackList<void()> looped;

    /// From its beginning. Over so many seconds the pose goes over from what was played before. An unknown name is
    /// logged and changes nothing.
    bool Play(std::string_view name, float fade = 0);
    /// The body stays as it is.
    void Stop();
    /// False once a clip that doesn't loop has ended.
    bool IsPlaying() const { return playing_; }
    /// The clip that plays or was played last; empty for none.
    std::string_view Current() const;
    /// Its length in seconds, 0 for none.
    float Length() const;
    /// In seconds from the clip's beginning. It shows at the next step for animators, or with `Show`.
    float Time() const;
    void SetTime(float seconds);
    /// Poses the body now.
    void Show();

    void Animate(float seconds) override;

    static constexpr auto Fields() {
        return ListFields(Field("clips", &ClipPlayer::clips), Field("clip", &ClipPlayer::clip),
                          Field("startTime", &ClipPlayer::startTime), Field("loop", &ClipPlayer::loop),
                          Field("speed", &ClipPlayer::speed));
    }

protected:
    void Enabled() override { Animators::Instance().Add(*this); }
    void Start() override;
    void Disabled() override { Animators::Instance().Remove(*this); }

private:
    struct Layer {
        std::shared_ptr<const AnimationClip> clip;
        /// Its number in the pose.
        size_t bound = 0;
        float time = 0;
        /// How much of it shows, and how much more each second.
        float weight = 1, rise = 0;
    };

    /// How often it passed an end.
    int Advance(Layer& layer, float seconds) const;

    /// The last one is what plays; those before it are what it goes over from.
    std::vector<Layer> layers_;
    std::optional<Pose> pose_;
    bool playing_ = false;
};

}  // namespace engine
