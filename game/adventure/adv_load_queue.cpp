#include "engine/assets/resources.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/animation/eye_focus_view.h"
#include "game/characters/avatar/looks/avatar_data.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/modules/level_utilities.h"
#include "game/core/modules/loading_service.h"
#include "game/learning/game_config_model.h"

namespace game {

using engine::Log;

namespace {

/// For its lights and its look to be there when the loading screen goes.
constexpr int kFramesToSettle = 3;

/// The loading screen's tokens go with the time that the steps take. Each item frees one more.
constexpr int kTokensOfReading = 4, kTokensOfLevel = 4, kTokensOfPeople = 8;

/// What follows runs in the next frame.
engine::Task<> NextFrame() { return engine::Delay(0); }

/// The last part of an address. It becomes the name of a file: empty for one that would leave its folder.
std::string BundleNameOf(const std::string& address) {
    const std::string name = address.substr(address.find_last_of("/\\") + 1);
    return name == "." || name == ".." ? "" : name;
}

/// A scene's name without folders and ending.
std::string SceneNameOf(const std::string& path) {
    const std::string file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

/// The library of people is open for as long as this lives.
struct OpenAvatars {
    OpenAvatars() = default;
    OpenAvatars(const OpenAvatars&) = delete;
    ~OpenAvatars() { AvatarData::EndLoadingAvatars(); }
};

engine::Ref<engine::Object> CreateBody(const std::string& look, engine::Object* root) {
    engine::Object& body = AvatarData::CreateAvatar(look);
    body.SetParent(root);
    body.Add<EyeFocusView>();
    return &body;
}

}  // namespace

void AdvModel::QueueLoadItems() {
    TimingService::Instance().Restart("Adventure Full Load");
    audioLoad_ = {};
    Queue<LoadVO> items;
    if (!configValues.level_url.empty()) items.push_back({configValues.level_url, LoadResource::LEVEL_FIRST, "WORLD"});
    if (!configValues.skybox_dynamic_url.empty())
        items.push_back({configValues.skybox_dynamic_url, LoadResource::LEVEL_ADD, "DYNAMIC SKYBOX"});
    items.push_back({configValues.avatar_url, LoadResource::AVATAR, "AVATARS"});
    ProcessLoadQueue(std::move(items)).Drop();
}

engine::Task<> AdvModel::ProcessLoadQueue(Queue<LoadVO> items) {
    const int launch = launch_;
    for (const LoadVO& item : items) {
        co_await NextFrame();
        if (!IsRunning(launch)) co_return;
        bool isLoaded = false;
        try {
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
        default:
            Log::Error("Unhandled load event type; {}", engine::EnumInfoOf<LoadResource>().NameOf(int(item.resource)));
            co_return true;
    }
}

engine::Task<bool> AdvModel::LoadLevel(std::string address) {
    const int launch = launch_;
    const std::string name = BundleNameOf(address);
    BundleManager& bundles = BundleManager::Instance();
    if (!currentLevelLoaded_.empty() && currentLevelLoaded_ != name)
        bundles.UnloadAssetBundle(currentLevelLoaded_, true);
    currentLevelLoaded_ = name;
    BundleManager::BundlePtr bundle;
    if (!name.empty()) {
        // In the first minutes of a first run it may be on its way.
        co_await bundles.WaitForDownload(name);
        bundle = co_await bundles.GetBundleAsync(name);
    }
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
    const std::string scene = SceneNameOf(paths.front());
    const auto ahead =
        co_await engine::Resources::Instance().ReadAhead({bundle->Load<std::string>(paths.front()).value_or("{}")});
    LoadingService::FreeTokenS(kTokensOfReading);
    const bool isLoaded = co_await engine::World::Instance().LoadSingle(scene) != nullptr;
    // Behind the loading screen nobody sees it.
    if (engine::Camera* camera = engine::Camera::Main()) camera->SetEnabled(false);
    LoadingService::FreeTokenS(kTokensOfLevel);
    for (int i = 0; i < kFramesToSettle && isLoaded; ++i) co_await NextFrame();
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
    const auto ahead = co_await AvatarData::ReadBodiesAhead();
    co_await AvatarData::StartLoadingAvatarsAsync();
    const OpenAvatars open;
    // One a frame: dressing takes its time.
    const List<std::shared_ptr<ActorVO>> people = actors;
    for (int i = 0, tokens = 0; i < int(people.size()); ++i) {
        SetupActor(*people[size_t(i)]);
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
    actor.maleObject = CreateBody(actor.appearance, context());
    actor.femaleObject = actor.appearanceAlternative.empty() ? actor.maleObject
                                                             : CreateBody(actor.appearanceAlternative, context());
    actor.sceneObject = GameConfigModel::Instance().isMale() ? actor.maleObject : actor.femaleObject;
}

}  // namespace game
