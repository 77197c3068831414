/*
 * Loads what an adventure needs to be seen, one item after another: the level, a skybox if there
 * is one, and the avatars; then it has the rules checked and starts on the recordings.
 * ProcessLoadQueue drives it, Load picks the loader, and tokens freed along the way move the
 * loading screen on. The adventure may end during a wait, so ProcessLoadQueue notes launch_ at its
 * start and compares it after each one, and a task of an earlier launch stops.
 */
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/avatar/open_avatars.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/bundles/place_bundle.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/modules/level_utilities.h"
#include "game/core/modules/loading_service.h"
#include "game/learning/game_config_model.h"

namespace game {

using engine::Log;

namespace {

/// The loading screen's tokens go with the time that the steps take. Each item frees one more.
constexpr int kTokensOfReading = 4, kTokensOfLevel = 4, kTokensOfPeople = 8;

/// What follows runs in the next frame.
engine::Task<> NextFrame() { return engine::Delay(0); }

}  // namespace

void AdvModel::QueueLoadItems() {
    TimingService::Instance().Restart("Adventure Full Load");
    audioLoad_ = {};
    Queue<LoadVO> items;
    if (!configValues.level_url.empty()) items.push_back({configValues.level_url, LoadResource::LEVEL_FIRST, "WORLD"});
    if (!configValues.skybox_dynamic_url.empty())
        items.push_back({configValues.skybox_dynamic_url, LoadResource::LEVEL_ADD, "DYNAMIC SKYBOX"});
    // Unlike the level and the skybox, the avatars are queued even when their url is empty:
    // LoadAvatars doesn't read it.
    items.push_back({configValues.avatar_url, LoadResource::AVATAR, "AVATARS"});
    ProcessLoadQueue(std::move(items)).Drop();
}

// The items come by value, because the caller doesn't wait for the task, which outlives the queue
// that was built there.
engine::Task<> AdvModel::ProcessLoadQueue(Queue<LoadVO> items) {
    const int launch = launch_;
    for (const LoadVO& item : items) {
        co_await NextFrame();
        if (!IsRunning(launch)) co_return;
        bool isLoaded = false;
        try {
            // A throw leaves isLoaded false, so it ends the adventure in the same way as a loader
            // that answers false.
            isLoaded = co_await Load(item);
        } catch (...) {
            Log::Exception(std::current_exception(), item.loadingProgressKey);
        }
        if (!IsRunning(launch)) co_return;
        LoadingService::FreeTokenS(1);
        if (!isLoaded) co_return KillAdventureOnLoadingFailed();
    }
    co_await NextFrame();
    if (!IsRunning(launch)) co_return;
    try {
        Dispatcher::Instance().Dispatch(AdvEvent::LOAD_COMPLETE_CHECK_RULES);
    } catch (...) {
        co_return FailLoading(std::current_exception(), "the level");
    }
    co_await NextFrame();
    // The adventure can be played without its recordings.
    if (IsRunning(launch)) audioLoad_ = AudioManager::Instance().LoadAsync(id);
}

engine::Task<bool> AdvModel::Load(LoadVO item) {
    switch (item.resource) {
        case LoadResource::LEVEL_FIRST:
        case LoadResource::LEVEL_ADD:
            co_return co_await LoadLevel(item.url);
        case LoadResource::AVATAR:
            co_await LoadAvatars();
            co_return true;
        // An unknown kind counts as loaded, so that it is logged but doesn't end the adventure.
        default:
            Log::Error("Unhandled load event type; {}", engine::EnumInfoOf<LoadResource>().NameOf(int(item.resource)));
            co_return true;
    }
}

engine::Task<bool> AdvModel::LoadLevel(std::string address) {
    const int launch = launch_;
    const std::string name = PlaceBundle::NameOf(address);
    BundleManager& bundles = BundleManager::Instance();
    if (!currentLevelLoaded_.empty() && currentLevelLoaded_ != name)
        bundles.UnloadAssetBundle(currentLevelLoaded_, true);
    currentLevelLoaded_ = name;
    const BundleManager::BundlePtr bundle = co_await PlaceBundle::Open(name);
    if (!bundle) {
        Log::Error("World url did not point to AssetBundle Url: {}", name);
        co_return false;
    }

    const std::vector<std::string> paths = bundle->ScenePaths();
    if (paths.empty()) {
        Log::Error("AssetBundle doesn't contain scene: {}", address);
        bundles.UnloadAssetBundle(name);
        co_return true;
    }
    if (paths.size() > 1) {
        Log::Error("AssetBundle contains more than one scene, we'll just load the first: {}", address);
        for (const std::string& path : paths) Log::Error("MULTIPLE SCENES: {}", path);
    }
    const std::string scene = PlaceBundle::SceneOf(paths.front());
    // Nothing reads this local again; it merely lives until the task ends, past the loading of the
    // scene.
    const auto ahead = co_await PlaceBundle::ReadAhead(bundle, paths.front());
    LoadingService::FreeTokenS(kTokensOfReading);
    const bool isLoaded = co_await engine::World::Instance().LoadSingle(scene) != nullptr;
    // Behind the loading screen nobody sees it.
    if (engine::Camera* camera = engine::Camera::Main()) camera->SetEnabled(false);
    LoadingService::FreeTokenS(kTokensOfLevel);
    if (isLoaded) co_await PlaceBundle::Settle();
    // The scene may arrive after the adventure has been left. Then it isn't gathered into the
    // context, but the bundle below is unloaded all the same.
    if (isLoaded && IsRunning(launch)) {
        // The next scene would take its place otherwise.
        LevelUtilities::GatherGameObjects(context(), scene);
        SetAmbientAudioLevels();
        IsCurrentLevelLoaded = true;
    }
    bundles.UnloadAssetBundle(name);
    co_return isLoaded;
}

engine::Task<> AdvModel::LoadAvatars() {
    const int launch = launch_;
    const auto open = co_await OpenAvatars::Open();
    // One a frame: dressing takes its time.
    const List<std::shared_ptr<ActorVO>> people = actors;
    // The loop runs over a copy, so that actors may change between frames; an empty list skips it,
    // and with it the division by the number of people.
    for (int i = 0, tokens = 0; i < int(people.size()); ++i) {
        SetupActor(*people[size_t(i)]);
        // The share is worked out from the running total, so that rounding loses nothing: with 3
        // people the totals are 2, 5 and 8, and 2, 3 and 3 tokens are freed.
        const int before = std::exchange(tokens, kTokensOfPeople * (i + 1) / int(people.size()));
        LoadingService::FreeTokenS(tokens - before);
        co_await NextFrame();
        if (!IsRunning(launch)) co_return;
    }
}

void AdvModel::SetupActor(ActorVO& actor) {
    if (actor.appearance.empty()) {
        actor.appearance = actor.isMale() ? "caucasian_male1" : "caucasian_female1";
        Log::Error("Could not find appearance for ACTOR: {} NAME: {} defaulting to {}", actor.id(), actor.name,
                   actor.appearance);
    }
    actor.maleObject = &OpenAvatars::CreateBody(actor.appearance, context());
    // Without an alternative appearance both pointers lead to the same body, so only one is
    // created.
    actor.femaleObject = actor.appearanceAlternative.empty()
                             ? actor.maleObject
                             : &OpenAvatars::CreateBody(actor.appearanceAlternative, context());
    // Which body is shown follows the setting in GameConfigModel, not the actor's own isMale.
    actor.sceneObject = GameConfigModel::Instance().isMale() ? actor.maleObject : actor.femaleObject;
}

}  // namespace game
