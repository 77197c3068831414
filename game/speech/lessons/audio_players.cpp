/*
 * Three components that play speech, each driven by events and globals. `AudioFilePlayer` loads a
 * clip when `TEXT_AUDIO` changes and offers it to the speaker's face through `AnimationRequest`.
 * If there are no lips, an event comes back to play it from the source, and if the request throws,
 * the source plays it directly. `AudioRepeat` replays the recording, whole or up to the worst
 * word, and `PhonemeAudioPlayer` fetches single sounds and drops late ones.
 */
#include "game/speech/lessons/audio_players.h"

#include <cmath>

#include "engine/animation/lip_sync_player.h"
#include "game/content/bundles/audio_manager.h"
#include "game/core/events/dispatcher.h"
#include "game/speech/lessons/asset_loader.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

using engine::Bind;
using Vars = PronunciationVars;

void AudioFilePlayer::Start() {
    audioSource_ = Get<engine::AudioSource>();
    audioSource_->isSpeech = true;
    Globals& globals = Globals::Instance();
    // -1 stands for "nothing is playing", since 0 is a real position at the start of a clip.
    globals.Set(Vars::AUDIO_TIME, -1.0f);
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("PLAY_PROMPT_AUDIO", Bind<&AudioFilePlayer::OnPlayAudio>(this));
    dispatcher.AddListener("PLAY_AUDIO_FOR_ANIMATION", Bind<&AudioFilePlayer::OnAnimationSaysPlay>(this));
    for (const char* end : {"STOP_PROMPT_AUDIO", "START_RECORDING"})
        dispatcher.AddListener(end, Bind<&AudioFilePlayer::OnStopAudio>(this));
    globals.AddListener(Vars::TEXT_AUDIO, Bind<&AudioFilePlayer::OnClipChanged>(this));
}

void AudioFilePlayer::OnClipChanged(const std::string& filename) {
    try {
        LoadAudioClip(filename);
    } catch (...) {
        Globals& globals = Globals::Instance();
        engine::Log::Exception(std::current_exception(),
                               engine::Format("Caught: audio didn't load. url: {} activity: {} index: {}", filename,
                                              globals.Get<std::string>(Vars::ACTIVITY_ID),
                                              globals.Get<int>(Vars::CURRENT)));
    }
}

void AudioFilePlayer::LoadAudioClip(const std::string& filename) {
    // Returns before `Clean`, so an empty name leaves the last clip in place, and it can still be
    // replayed.
    if (filename.empty()) return;
    // The old clip goes before the new one is loaded. If loading throws, the source is left
    // without a clip, and `OnPlayAudio` then does nothing.
    Clean();
    audioSource_->SetClip(AudioManager::Instance().LoadAudioClipAsync(filename));
    OnPlayAudio();
}

void AudioFilePlayer::Clean() {
    if (!audioSource_->Clip()) return;
    // Has to come before the source lets go of the clip, as the clip is taken from there.
    AudioManager::UnloadAudioClip("voice", audioSource_->Clip());
    audioSource_->SetClip(nullptr);
}

void AudioFilePlayer::OnPlayAudio() {
    if (!audioSource_->Clip()) return;
    // Whoever has no face is heard all the same.
    if (!engine::Guarded("a face that says the line", [&] { AnimationRequest request(audioSource_->Clip()); }))
        audioSource_->Play();
}

void AudioFilePlayer::OnAnimationSaysPlay() { audioSource_->Play(); }

void AudioFilePlayer::OnStopAudio() {
    audioSource_->Stop();
    // The line may sound from the source or from the face, so both are stopped.
    if (engine::LipSyncPlayer* face = AnimationRequest::GetFacePlayer(Data::Actor())) face->Stop();
}

void AudioFilePlayer::Frame() {
    float time = audioSource_->Playing() ? float(audioSource_->Time()) : -1.0f;
    // Who has a face says the line with it.
    const engine::LipSyncPlayer* face = AnimationRequest::GetFacePlayer(Data::Actor());
    // The face's time wins: with the source idle and the face at 1.2, `AUDIO_TIME` is 1.2. When
    // neither plays it goes back to -1.
    if (face && face->IsPlaying()) time = face->Time();
    Globals::Instance().Set(Vars::AUDIO_TIME, time);
}

void AudioRepeat::Start() {
    audioSource_ = Get<engine::AudioSource>();
    audioSource_->isSpeech = true;
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener("PLAY_REPEAT_AUDIO", Bind<&AudioRepeat::OnPlayAudio>(this));
    dispatcher.AddListener("PLAY_REPEAT_WORD_AUDIO", Bind<&AudioRepeat::OnPlayWord>(this));
    dispatcher.AddListener("STOP_REPEAT_AUDIO", Bind<&AudioRepeat::OnStopAudio>(this));
    Globals::Instance().AddListener(Vars::RECORDED_AUDIO, Bind<&AudioRepeat::OnClipChanged>(this));
}

void AudioRepeat::OnClipChanged(const std::shared_ptr<AudioClipContainer>& clip) { audioSource_->SetClip(clip->clip); }

// Stops first, so a replay that is still running begins anew at `start`. It then runs until the
// clip ends or "STOP_REPEAT_AUDIO" comes.
void AudioRepeat::OnPlayAudio(const std::shared_ptr<AudioPlayParams>& params) {
    audioSource_->Stop();
    audioSource_->SetTime(double(params->start));
    audioSource_->Play();
}

// No timer ends the word. Instead the samples behind it are overwritten with zeros, and the source
// plays on through silence to the clip's end.
void AudioRepeat::OnPlayWord() {
    const auto& clip = audioSource_->Clip();
    if (!clip) return;
    Globals& globals = Globals::Instance();
    // Seconds become a sample index: 1.5 s at a rate of 16000 gives 24000. In a clip of 40000
    // samples the last 16000 are then cleared. An end at or beyond the clip's length clears
    // nothing.
    const auto end = int64_t(std::nearbyint(globals.Get<float>(Vars::REPLAY_STOP_TIME) * float(clip->Rate())));
    if (end < clip->Count()) clip->SetSamples(end, std::vector<float>(size_t(clip->Count() - end)));
    if (!audioSource_->Playing()) audioSource_->Play();
    // Set after `Play`, and also when the source was already playing, which then just jumps back
    // to the word.
    audioSource_->SetTime(double(globals.Get<float>(Vars::REPLAY_START_TIME)));
}

void PhonemeAudioPlayer::Start() {
    audioSource_ = Get<engine::AudioSource>();
    audioSource_->isSpeech = true;
    Dispatcher::Instance().AddListener("PLAY_PHONEME_AUDIO", Bind<&PhonemeAudioPlayer::OnPlayAudio>(this));
    Dispatcher::Instance().AddListener("STOP_PHONEME_AUDIO", Bind<&PhonemeAudioPlayer::OnStopAudio>(this));
}

void PhonemeAudioPlayer::OnPlayAudio(const std::string& phoneme) {
    audioSource_->Stop();
    // Loading takes a while, so the request carries its number along, to be compared when the clip
    // is there.
    Play(phoneme, ++request_).Drop();
}

void PhonemeAudioPlayer::OnStopAudio() {
    // Without a new number, a sound still being loaded would start after the stop.
    ++request_;
    audioSource_->Stop();
}

// Takes the symbol by value: the coroutine outlives the event that called it, and a reference
// could point to a string that is gone.
engine::Task<> PhonemeAudioPlayer::Play(std::string phoneme, int request) {
    const Data::ClipPtr clip = co_await Data::GetPhonemeAudioAsync(phoneme);
    if (request != request_ || !audioSource_) co_return;
    audioSource_->SetClip(clip);
    audioSource_->Play();
}

}  // namespace game::pronunciation
