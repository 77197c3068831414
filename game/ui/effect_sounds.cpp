/*
 * Plays the interface's sounds on one shared source. Begin loads the list that maps things to
 * sound names and subscribes to clicks; OnClick then turns a click into a thing, and Play looks up
 * its clip. The time of the latest Play is kept in last_, by which PlayAlone decides whether to
 * stay silent.
 */
#include "game/ui/effect_sounds.h"

#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/main_queue.h"
#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/store/globals.h"

namespace game {

namespace {
/// Seconds in which a click has its sound for itself.
constexpr double kAlone = 0.12;

bool AreWanted() { return Globals::Instance().Get<bool>("prefs.sfxEnabled"); }
}  // namespace

EffectSounds& EffectSounds::Instance() { return engine::Single<EffectSounds>(); }

void EffectSounds::Begin() {
    const auto text = engine::Resources::Instance().LoadText("sound/interface");
    // Without the list clicks aren't subscribed to either, so they make no sound.
    if (!text) return engine::Log::Error("There is no list of the interface's sounds");
    const engine::Json list = engine::Json::Parse(*text);
    for (const auto& [thing, sound] : list.Members()) sounds_[thing] = sound.Text();
    engine::TouchEvents::Instance().onClick.Add(engine::Bind<&EffectSounds::OnClick>(this));
}

std::shared_ptr<engine::AudioClip> EffectSounds::ClipOf(const std::string& thing) const {
    const auto found = sounds_.find(thing);
    // A thing that isn't listed serves as the sound's name itself.
    return engine::Resources::Instance().LoadClip("sound/effects/" + (found == sounds_.end() ? thing : found->second));
}

void EffectSounds::Play(const std::string& thing) {
    // Noted even while effects are switched off. PlayBeside skips this, so its sounds don't hold
    // back PlayAlone.
    if (!thing.empty()) last_ = engine::Clock::Instance().SinceStart();
    PlayBeside(thing);
}

void EffectSounds::PlayBeside(const std::string& thing) {
    if (thing.empty() || !AreWanted()) return;
    // Made at the first sound and kept across scenes, so a sound needn't end with its scene.
    if (!source_) {
        engine::Object& object = engine::Object::New("Effect sounds");
        object.KeepAcrossScenes();
        source_ = object.Add<engine::AudioSource>();
    }
    source_->PlayOnce(ClipOf(thing));
}

void EffectSounds::PlayAlone(const std::string& thing) {
    // After a click at 5.00, a call at 5.08 is silent and one at 5.20 plays. A negative last_
    // never holds it back.
    if (last_ < 0 || engine::Clock::Instance().SinceStart() - last_ >= kAlone) Play(thing);
}

void EffectSounds::OnClick(engine::Object* object) {
    if (const auto* toggle = object->Get<engine::Toggle>()) {
        if (toggle->CanTurn()) PlaySwitch(toggle->IsSet());
        // A toggle that can't turn ends here too, and isn't tried as a button.
        return;
    }
    const auto* button = object->Get<engine::Button>();
    if (!button || !button->IsEnabled()) return;
    const auto* shown = object->Get<ISwitch>();
    shown ? PlaySwitch(shown->IsOn()) : Play(SoundOf(*object));
}

void EffectSounds::PlaySwitch(bool wasOn) {
    const std::string thing = wasOn ? "switch off" : "switch on";
    // With effects on, the sound plays now, before a switch for them could silence it. Otherwise
    // it is posted, and the setting is asked again when it runs.
    if (AreWanted()) return Play(thing);
    // It may be the switch of the effects themselves, which turns only now.
    engine::MainQueue::Post([this, thing] { Play(thing); });
}

std::string EffectSounds::SoundOf(const engine::Object& button) const {
    std::string known;
    // The sign lies on the face, so it comes later and counts more.
    for (const engine::Sprite* sprite : button.GetAllBelow<engine::Sprite>())
        if (const auto found = sounds_.find(sprite->SpriteName()); found != sounds_.end()) known = found->first;
    // Empty when no sprite's name is listed, and Play then does nothing.
    return known;
}

}  // namespace game
