/*
 * Speaks the adventure's subtitles: loads the recording and the mouth animation of a line, gives
 * them to the speaker's face or announces the recording by an event, and lets go of the line
 * before. SetSubtitleVoice takes a whole line, PlayAudio a recording without a face. Both work on
 * the same state, the last recording and the last face with its animation, so a speaker has to be
 * stopped before that state is overwritten. The remaining methods write the history of the talk,
 * mute ambient sources after noting their volume, and derive an animation folder from an audio
 * path.
 */
#include <algorithm>

#include "engine/animation/lip_sync_player.h"
#include "engine/text/text.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/content/bundles/audio_manager.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/vars.h"
#include "game/learning/prefs.h"
#include "game/presentation/displays/sound/ambient_audio_initial_ramp.h"
#include "game/presentation/displays/sound/sound_properties.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::LipSyncPlayer;
using engine::Log;

namespace {

constexpr const char* kPool = "voice";
constexpr const char* kFaceAnimations = "face_animations.bundle";

// Null for a missing actor, for one without a scene object and for one with no such player below
// it, so callers need a single check.
LipSyncPlayer* FaceOf(const std::shared_ptr<ActorVO>& actor) {
    return actor && actor->sceneObject ? actor->sceneObject->GetBelow<LipSyncPlayer>() : nullptr;
}

bool IsAmbientAudio(const ArtCodeContract* spot) {
    return engine::text::EqualsIgnoringCase(spot->label, ArtLabels::AmbientAudio);
}

void Raise(std::string_view event) { Dispatcher::Instance().DispatchWhenFree(std::string(event)); }

}  // namespace

void AdvModel::SetSubtitleVoice(const std::optional<SubtitleVO>& line) {
    if (!line) return ClearSubtitle();
    Globals::Instance().Set(Vars::Adventure::Current::TRANSLATION, line->translation);
    SetSubtitle(line->text);
    OfferVoice(*line);
    if (!lastAudio) return;
    // OfferVoice leaves lastFaceAnimURL empty when the line has no mouth animation. Then, or when
    // the actor has no face, the recording is announced by the event instead.
    LipSyncPlayer* face = lastFaceAnimURL.empty() ? nullptr : FaceOf(lastFaceAnimActor);
    if (!face) return Raise(AdvEvent::PLAY_AUDIO_FOR_SUBTITLE);
    // The mouth moves alone for who wants no voices.
    const bool isHeard = Globals::Instance().Get<bool>(Prefs::voiceEnabled);
    engine::Guarded(line->faceAnimURL, [&] { face->Play(lastFaceAnimation, isHeard ? lastAudio : nullptr); });
}

void AdvModel::OfferVoice(const SubtitleVO& line) {
    const auto& speaker = line.faceAnimActor;
    const auto clip = AudioManager::Instance().LoadAudioClipAsync(line.url);
    // Stays empty when there is no mouth animation; below, that decides between resetting the face
    // and remembering the new one.
    std::string animation;
    engine::Guarded(line.faceAnimURL, [&] {
        animation = AudioManager::LoadLipSyncAnimationAsync(kFaceAnimations, line.faceAnimURL);
    });

    // The line before is over. When it is this very one, its samples are needed again.
    StopSpeaking();
    if (lastAudio != clip) AudioManager::UnloadAudioClip(kPool, lastAudio);
    lastAudio = clip;
    SetShowReplay(clip != nullptr);
    if (animation.empty()) {
        ResetFaceAnimation(speaker);
    } else {
        lastFaceAnimActor = speaker;
        lastFaceAnimURL = line.faceAnimURL;
        lastFaceAnimation = animation;
    }
}

// The audio goes before the face: StopSpeaking finds the player through lastFaceAnimActor, which
// the reset then forgets.
void AdvModel::ClearSubtitle() {
    SetSubtitleText({});
    ClearAudio();
    ResetFaceAnimation(nullptr);
}

void AdvModel::SetSubtitle(const std::string& message) {
    SetSubtitleText(message);
    SetFaceCamPosition(-0.18f, 0);
}

// An empty URL leaves the current recording as it is. One that can't be loaded is reported as
// complete at once, so that whoever waits for its end can go on.
void AdvModel::PlayAudio(const std::string& audioURL) {
    if (audioURL.empty()) return Log::Error("Url cannot be empty");
    ClearAudio();
    lastAudio = AudioManager::Instance().LoadAudioClipAsync(audioURL);
    Raise(lastAudio ? AdvEvent::PLAY_AUDIO_FOR_SUBTITLE : AdvEvent::RESPONSE_AUDIO_COMPLETE);
}

void AdvModel::ClearAudio() {
    StopSpeaking();
    AudioManager::UnloadAudioClip(kPool, std::exchange(lastAudio, nullptr));
    SetShowReplay(false);
}

void AdvModel::StopSpeaking() {
    if (LipSyncPlayer* face = FaceOf(lastFaceAnimActor)) face->Stop();
}

void AdvModel::ResetFaceAnimation(const std::shared_ptr<ActorVO>& actor) {
    // May refer to lastFaceAnimActor itself, which is why that field is cleared only after the
    // last use of the speaker.
    const auto& speaker = actor ? actor : lastFaceAnimActor;
    if (LipSyncPlayer* face = FaceOf(speaker))
        face->Reset();
    else if (speaker && speaker->sceneObject)
        Log::Warning("{} has no face that could speak", speaker->id());
    lastFaceAnimURL.clear();
    lastFaceAnimActor = nullptr;
}

// Colour codes stand in brackets and "[-]" ends them: "Guide" and "Hello" give "[1188d5]Guide[-]:
// Hello". Without a person, the colon is left out too.
void AdvModel::AddToHistory(const std::string& person, const std::string& message) {
    const std::string colour = person == "You" ? "[e54b00]" : "[1188d5]";
    const std::string line = person.empty() ? colour + "[-]" + message : colour + person + "[-]: " + message;
    Dispatcher::Instance().Dispatch(AdvEvent::ADD_MESSAGE_TO_HISTORY_UI, line);
}

void AdvModel::SetAmbientAudioLevels() {
    const engine::Object* root = context();
    if (!root) return;
    const auto get = []<class T>(engine::Object& object, std::type_identity<T>) -> T& {
        T* found = object.Get<T>();
        return found ? *found : object.Add<T>();
    };
    for (engine::AudioSource* source : root->GetAllBelow<engine::AudioSource>(true)) {
        engine::Object& object = source->object();
        const auto spots = object.GetAllBelow<ArtCodeContract>(true);
        if (std::ranges::none_of(spots, IsAmbientAudio)) continue;
        auto& properties = get(object, std::type_identity<SoundProperties>());
        // Noted before the source is muted below; the other way round, zero would be kept as the
        // original volume.
        properties.originalVolume = source->volume;
        properties.loadingVolume = configValues.loading_ambient_volume;
        get(object, std::type_identity<AmbientAudioInitialRamp>());
        source->volume = 0;
    }
}

// Takes the folder just before the last "/adventure": "media/audio/paris/adventure/x.mp3" gives
// "assets/media/animation/paris/adventure/". Without such a folder, or without a slash before it,
// the configured prefix is used.
std::string AdvModel::NativeAnimPath(const std::string& nativeAudioPath) {
    const size_t end = nativeAudioPath.rfind("/adventure");
    // Zero is ruled out first, since end - 1 would wrap around and search the whole string.
    const size_t begin = end == std::string::npos || end == 0 ? std::string::npos : nativeAudioPath.rfind('/', end - 1);
    if (begin == std::string::npos) return Configs().face_anim_url_prefix_native;
    return engine::Format("assets/media/animation/{}/adventure/",
                          std::string_view(nativeAudioPath).substr(begin + 1, end - begin - 1));
}

}  // namespace game
