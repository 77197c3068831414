/*
 * Loads a lesson in a chain of coroutine steps and starts a line's lip movement. `Load` reads the
 * sheet into the globals, opens the level named there, creates and places the actors, then
 * registers the lip animations by audio name. Later steps read what earlier ones left in the
 * globals, so their order matters. Each launch has a number, and after a wait a step compares it
 * with `launch_` to see whether the lesson was left or started anew. `AnimationRequest` later uses
 * the registered lips and the stored bodies.
 */
#include "game/speech/lessons/asset_loader.h"

#include <filesystem>

#include "engine/animation/lip_sync_player.h"
#include "engine/audio/audio_listener.h"
#include "engine/scene/world.h"
#include "game/characters/avatar/open_avatars.h"
#include "game/characters/movement/actor_movement.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/bundles/place_bundle.h"
#include "game/content/variations/patches_service.h"
#include "game/content/variations/variation_service.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/level_utilities.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/text_ids.h"
#include "game/learning/prefs.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_analytics.h"
#include "game/speech/lessons/pronunciation_camera.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/ui/pictures/transform_x.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game::pronunciation {

using engine::Log;
using engine::Object;
using Vars = PronunciationVars;

namespace {

constexpr double kAudioWait = 2000;
constexpr const char* kAnimations = "assets/media/animation/en/adventure/";
/// From the head's bone, in metres.
constexpr float kEarsUp = 0.12f, kEarsAside = 0.13f;

// Reads one cell by its path in the globals, so it has a value only after `LoadSheet` has stored
// the sheet under `SHEET_DATA`.
std::string Cell(std::string_view page, std::string_view row, std::string_view column) {
    return Globals::Instance().Get<std::string>(engine::Format("{}.{}.{}.{}", Vars::SHEET_DATA, page, row, column));
}
/// A copy: the sheet may go while somebody goes through them.
Set<std::string> RowsOf(std::string_view page) {
    return *Globals::Instance().Get<Set<std::string>>(engine::Format("{}.{}", Vars::SHEET_DATA, page));
}

Object* BodyOf(const std::string& actor) {
    return Globals::Instance().Get(std::string(Vars::ACTORS) + actor).Scene<Object>();
}

/// What the lesson's camera looks at.
void GiveEars(Object& body) {
    Object* head = TransformX::FindChildRecursively(body, "Head", true);
    // Without a head there is nothing to hang the ears on, and a body that has "EarLeft" already
    // is left as it is, so a second call adds no second pair.
    if (!head || TransformX::FindChildRecursively(body, "EarLeft", true)) return;
    // The ears are children of the head and move with it, but the offsets follow the body's axes,
    // so it doesn't matter how the head bone itself is turned. They end up 0.26 apart, 0.12 above
    // the bone.
    for (const auto& [name, aside] : {std::pair("EarLeft", -kEarsAside), std::pair("EarRight", kEarsAside)})
        Object::New(name, head).SetPosition(head->Position() + body.Up() * kEarsUp + body.Right() * aside);
}

}  // namespace

void AssetLoader::LoadData() {
    isLoading_ = true;
    // A full run calls this four times: here, at the end of `LoadSheet`, at the start of
    // `LoadLevelAsync` and once the level is there. A step added or dropped changes that sum.
    LoadingService::FreeTokenS(1);
    // The new number also outdates a load that is still under way. Nobody awaits this task, so
    // `Load` has to deal with the exceptions of its steps itself.
    Load(++launch_).Drop();
}

void AssetLoader::Cancel() {
    // The running coroutine isn't stopped here. It finds the changed number after its next wait
    // and returns.
    ++launch_;
    // Once loading has ended the flag is false, and a loading screen shown by then is left alone.
    if (std::exchange(isLoading_, false)) LoadingService::Instance().Hide();
}

engine::Task<> AssetLoader::Load(int launch) {
    // The module finishes its start first.
    co_await engine::Delay(0);
    if (!IsRunning(launch)) co_return;
    try {
        co_await LoadSheet(launch);
        // The level's name is a cell of the sheet, so this can't run beside `LoadSheet`. Both
        // steps return quietly when the lesson is left, which is why the number is looked at again
        // after them.
        if (IsRunning(launch)) co_await LoadLevelAsync(launch);
        if (!IsRunning(launch)) co_return;
        LoadingService::FreeTokenS(1);
        DestroyExistingCameras();
        Log::Info("Create avatar hit");
        co_await CreateAvatarsAsync(launch);
        if (!IsRunning(launch)) co_return;
        // Needs the level's spots and the bodies that `CreateAvatarsAsync` stored, so it comes
        // after both.
        PositionActors();
        Log::Info("Create avatar hit choose content");
        Log::Info("hit onloadcomplete {}", currentLevelLoaded_);
        ChooseContent();
        AmbientAudioShutoff();
        AudioManager& audio = AudioManager::Instance();
        // Waits once and doesn't poll. If the audio still isn't ready after that, the error is
        // logged and the lesson begins all the same.
        if (!audio.IsAudioReady()) co_await engine::Delay(kAudioWait);
        co_await PlaceBundle::Settle();
        if (!IsRunning(launch)) co_return;
        if (!audio.IsAudioReady()) Log::Error("There was an issue preparing data for pronunciation.");
        Dispatcher::Instance().Dispatch("FOCUS_ACTOR", "COMPANION");
        isLoading_ = false;
        LoadingService::Instance().Hide();
        PronunciationAnalytics::Instance().LoadComplete();
    } catch (...) {
        Log::Exception(std::current_exception(),
                       "\nid: " + Globals::Instance().Get<std::string>(Vars::SHEET_ID));
        // A lesson that was left meanwhile is only logged: quitting or showing the popup now would
        // hit whatever runs in its place.
        if (!IsRunning(launch)) co_return;
        Pronunciation::Instance().Quit();
        PopupFactoryService::Instance().Tell("AdvConfirmWindow", TextIds::loadFailed);
    }
}

engine::Task<> AssetLoader::LoadSheet(int launch) {
    const std::string id = Globals::Instance().Get<std::string>(Vars::SHEET_ID);
    const auto sheet = co_await PatchesService::Instance().GenerateSheetFromBlobsAsync(
        VariationService::Instance().getPatches(id));
    // Looked at before the sheet is judged, so a lesson that was left doesn't end in an error
    // about its sheet.
    if (!IsRunning(launch)) co_return;
    if (!sheet) throw std::runtime_error("the lesson's sheet can't be read");
    LoadingService::FreeTokenS(1);
    GlobalsJSONX::LoadJSON(Vars::SHEET_DATA, *sheet);
}

engine::Task<> AssetLoader::LoadLevelAsync(int launch) {
    const std::string level = PlaceBundle::NameOf(Cell("Config", "level_url", "value"));
    LoadingService::FreeTokenS(1);
    if (!level.empty()) Log::Warning("LOADING ASSET BUNDLE ASSETLOADER");
    const BundleManager::BundlePtr bundle = co_await PlaceBundle::Open(level);
    if (!IsRunning(launch)) co_return;
    const std::vector<std::string> paths = bundle ? bundle->ScenePaths() : std::vector<std::string>();
    // Covers both a bundle that didn't open and one without scenes, as `paths` is empty in either
    // case. The exception ends the lesson in the catch of `Load`.
    if (paths.empty()) throw std::runtime_error("there is no place " + level);
    scene_ = PlaceBundle::SceneOf(paths.front());
    currentLevelLoaded_ = level;
    // The result isn't read, but the local keeps it alive until this coroutine ends, and so
    // through `LoadSingle`.
    const auto ahead = co_await PlaceBundle::ReadAhead(bundle, paths.front());
    if (!IsRunning(launch)) co_return;
    const bool isLoaded = co_await engine::World::Instance().LoadSingle(scene_) != nullptr;
    // Comes before both checks, so the bundle is also given back when the scene failed or the
    // lesson was left during `LoadSingle`.
    BundleManager::Instance().UnloadAssetBundle(level, true);
    if (!IsRunning(launch)) co_return;
    if (!isLoaded) throw std::runtime_error("the place " + level + " can't be loaded");
    // It goes with the lesson.
    LevelUtilities::GatherGameObjects(Pronunciation::Instance().context(), scene_);
}

// Clears away the cameras and listeners that came with the level, so it runs after
// `LoadLevelAsync` has gathered the scene under the lesson's context. Whatever has a
// `PronunciationCamera` is spared.
void AssetLoader::DestroyExistingCameras() const {
    const Object* root = Pronunciation::Instance().context();
    const auto isOwn = [](const Object& object) { return object.Get<PronunciationCamera>() != nullptr; };
    // The search by tag covers the whole world, hence the test that the camera lies below the
    // lesson's root. The listeners below are searched from that root and need no such test.
    for (Object* camera : engine::World::Instance().FindAllWithTag(CommonTags::MainCamera))
        if (!isOwn(*camera) && camera->IsBelow(*root)) engine::Destroy(camera);
    for (const engine::AudioListener* listener : root->GetAllBelow<engine::AudioListener>())
        if (!isOwn(listener->object())) listener->object().SetActive(false);
}

engine::Task<> AssetLoader::CreateAvatarsAsync(int launch) {
    const auto open = co_await OpenAvatars::Open();
    const bool isFemale = Globals::Instance().Get<std::string>(Prefs::gender) == "female";
    for (const std::string& actor : RowsOf("Actors")) {
        if (!IsRunning(launch)) co_return;
        const std::string alternative = isFemale ? Cell("Actors", actor, "appearance_alternative") : "";
        // The alternative counts only for a female player and only where its cell is filled. With
        // an empty "appearance_alternative" she gets the same look as everybody else.
        const std::string look = alternative.empty() ? Cell("Actors", actor, "appearance") : alternative;
        Object& body = OpenAvatars::CreateBody(look, Pronunciation::Instance().context());
        body.SetName(actor);
        GiveEars(body);
        // `BodyOf` finds the body under this same key, for placing it here and for its face during
        // the lesson.
        Globals::Instance().Set(std::string(Vars::ACTORS) + actor, &body);
        // One a frame: dressing takes its time.
        co_await engine::Delay(0);
    }
}

void AssetLoader::PositionActors() {
    ArtCodeContractLibrary& spots = ArtCodeContractLibrary::Instance();
    spots.RegisterAll();
    for (const std::string& actor : RowsOf("Actors")) {
        const std::string position = Cell("Actors", actor, "position");
        ArtCodeContract* spot = spots.FindOne(ArtLabels::ActorPosition, position);
        Object* body = BodyOf(actor);
        auto* movement = body ? body->Get<ActorMovement>() : nullptr;
        // One actor without a spot or without an `ActorMovement` is enough to end the loading: the
        // exception goes up to `Load`, which quits the lesson.
        if (!spot || !movement) throw std::runtime_error(actor + " can't stand at " + position);
        spot->HideGizmos();
        movement->Place(spot->object().Position(), ActorMovement::FacingOf(spot->object()));
    }
}

void AssetLoader::ChooseContent() {
    for (const std::string& step : RowsOf("Pronunciation")) {
        const std::string content = Cell("Pronunciation", step, "content_id");
        // Goes over two pages: the step names its content, and the content's row holds the audio
        // name in the column that `AudioContentID` returns. An empty name means there are no lips
        // to load.
        const std::string name = Cell("ScriptContent", content, Data::AudioContentID(content));
        if (name.empty()) continue;
        // A line can be heard without its lips.
        engine::Guarded("the lips of a line", [&] {
            // Stored under the bare audio name, which `AnimationRequest` has to arrive at again
            // from the file's path.
            Data::AddAnimation(name, AudioManager::LoadLipSyncAnimationAsync("face_animations", kAnimations + name));
        });
    }
    // The first line is chosen after the loop, when the lips are registered.
    Data::Set(0);
}

void AssetLoader::AmbientAudioShutoff() {
    // Doesn't call `RegisterAll` itself: `PositionActors` has done that earlier in `Load`.
    for (const ArtCodeContract* spot : ArtCodeContractLibrary::Instance().FindAll(ArtLabels::AmbientAudio)) {
        auto* source = spot->Get<engine::AudioSource>();
        if (!source) continue;
        source->playOnLoad = false;
        source->Stop();
    }
}

// The constructor does the whole work and ends in one of three ways. Without lips it raises the
// event that has the plain audio played, with lips but no face it throws, and otherwise the face
// plays lips and clip together.
AnimationRequest::AnimationRequest(const std::shared_ptr<engine::AudioClip>& clip) {
    Globals& globals = Globals::Instance();
    // Folder and extension are dropped to get the key used in `ChooseContent`: "voice/hello.ogg"
    // gives "hello".
    const std::string name = std::filesystem::path(globals.Get<std::string>(Vars::TEXT_AUDIO)).stem().string();
    // Lips that were not registered and lips with an empty name are treated alike.
    const std::string lips = Data::GetAnimation(name).value_or("");
    if (lips.empty()) {
        Dispatcher::Instance().Dispatch("PLAY_AUDIO_FOR_ANIMATION");
        return;
    }
    const std::string speaker = globals.Get<std::string>(Vars::ACTOR);
    engine::LipSyncPlayer* face = GetFacePlayer(speaker);
    if (!face) throw std::runtime_error(speaker + " has no face to say the line with");
    face->Play(lips, clip);
}

engine::LipSyncPlayer* AnimationRequest::GetFacePlayer(const std::string& target) {
    const Object* body = BodyOf(target);
    return body ? body->GetBelow<engine::LipSyncPlayer>() : nullptr;
}

}  // namespace game::pronunciation
