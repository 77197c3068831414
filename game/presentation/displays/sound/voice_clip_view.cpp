/*
 * Plays the model's lastAudio and reports its end with RESPONSE_AUDIO_COMPLETE. PlayClip starts
 * the clip and sets playing_; Frame watches the source and reports once it falls silent. A replay
 * goes through the last speaker's lip sync player when there is a face animation, and otherwise
 * through PlayClip.
 */
#include "game/presentation/displays/sound/voice_clip_view.h"

#include "engine/animation/lip_sync_player.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/prefs.h"
#include "game/speech/spoken_answers.h"

namespace game {

using engine::Bind;

namespace {

bool IsVoiceEnabled() { return Globals::Instance().Get<bool>(Prefs::voiceEnabled); }

/// Of who spoke last; may be none.
engine::LipSyncPlayer* LastSpeaker() {
    const auto& actor = AdvModel::Instance().lastFaceAnimActor;
    return actor && actor->sceneObject ? actor->sceneObject->GetBelow<engine::LipSyncPlayer>() : nullptr;
}

}  // namespace

void VoiceClipView::Start() {
    asrc_ = Get<engine::AudioSource>();
    // Added when missing, so the other methods can use asrc_ unchecked once Start has run.
    if (!asrc_) asrc_ = &object().Add<engine::AudioSource>();
    asrc_->isSpeech = true;
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener("PLAY_AUDIO_FOR_ANIMATION", Bind<&VoiceClipView::PlayClip>(this));
    events.AddListener(AdvEvent::PLAY_AUDIO_FOR_SUBTITLE, Bind<&VoiceClipView::PlayClip>(this));
    events.AddListener(AdvEvent::PLAY_LAST_AUDIO, Bind<&VoiceClipView::onReplay>(this));
    events.AddListener(SpokenAnswers::START, Bind<&VoiceClipView::StopPlaying>(this));
}

void VoiceClipView::PlayClip() {
    const auto& clip = AdvModel::Instance().lastAudio;
    // With the voice off or no clip the end is reported straight away, so whoever waits for it
    // still goes on.
    if (!IsVoiceEnabled() || !clip) return Complete();
    playing_ = true;
    asrc_->Stop();
    asrc_->SetClip(clip);
    asrc_->Play();
}

void VoiceClipView::Frame() {
    if (!playing_) return;
    // A line that was cleared isn't heard to its end.
    if (asrc_->Clip() != AdvModel::Instance().lastAudio) asrc_->Stop();
    // A clip stopped just above counts as ended in the same frame.
    if (asrc_->Playing()) return;
    // Cleared first, so that one clip is reported once and not again in the next frame.
    playing_ = false;
    Complete();
}

void VoiceClipView::onReplay() {
    if (!IsVoiceEnabled()) return Complete();
    const AdvModel& model = AdvModel::Instance();
    // An empty lastFaceAnimURL means no face animation to repeat, so the speaker isn't even looked
    // for.
    engine::LipSyncPlayer* speaker = model.lastFaceAnimURL.empty() ? nullptr : LastSpeaker();
    if (!speaker) return PlayClip();
    speaker->Stop();
    speaker->Play(model.lastFaceAnimation, model.lastAudio);
}

void VoiceClipView::StopPlaying() {
    if (engine::LipSyncPlayer* speaker = LastSpeaker()) speaker->Stop();
}

void VoiceClipView::Complete() {
    Dispatcher::Instance().DispatchWhenFree(std::string(AdvEvent::RESPONSE_AUDIO_COMPLETE));
}

}  // namespace game
