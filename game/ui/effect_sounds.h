#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/audio/audio_source.h"

namespace game {

/// A component that makes a switch of the button beside it.
class ISwitch {
public:
    virtual ~ISwitch() = default;
    virtual bool IsOn() const = 0;
};

/// The interface's short sounds. They go on when the page that made them closes, and are silent when the player wants
/// no effects.
///
/// `assets/sound/interface.json` says which sound belongs to what. What is clicked sounds by itself: a switch by how it
/// turns, a button by the picture of its sign, else by that of its face. Screens name other things with `EffectView`
/// and `EffectClip`.
class EffectSounds {
public:
    static EffectSounds& Instance();
    void Begin();

    /// Of a thing in that list, else one of `assets/sound/effects` itself.
    void Play(const std::string& thing);
    /// The same for what happens by itself, such as a page that comes: not right after another sound, which set it off.
    void PlayAlone(const std::string& thing);
    /// The same for what belongs to a place, such as steps: the interface's sounds come whether it is heard or not.
    void PlayBeside(const std::string& thing);
    /// None when there is no such sound, which is logged.
    std::shared_ptr<engine::AudioClip> ClipOf(const std::string& thing) const;

private:
    void OnClick(engine::Object* object);
    void PlaySwitch(bool wasOn);
    std::string SoundOf(const engine::Object& button) const;

    std::map<std::string, std::string, std::less<>> sounds_;
    engine::Ref<engine::AudioSource> source_;
    double last_ = -1;
};

}  // namespace game
