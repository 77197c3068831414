/*
 * Holds what the backdrop shows and tells the dispatcher about changes, so that views can follow
 * without being called directly. Once a backdrop scene is loaded, `SetupScene()` drops its bundle,
 * registers the scene's spots and turns them into the camera's path and the effects by level.
 * `UnloadScene()` goes the other way: it empties both, has the objects destroyed and loads the
 * "Empty" scene.
 */
#include "game/presentation/cameras/backdrop/background_scene_model.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "game/core/common_layers.h"
#include "game/core/console/qrt_log.h"
#include "game/core/events/dispatcher.h"
#include "game/loader/loader_model.h"
#include "game/presentation/cameras/backdrop/background_camera_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_code_enforcer.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Log;

namespace {

constexpr float kBehindAll = -4;

void Tell(std::string_view event) { Dispatcher::Instance().Dispatch(event); }

/// 0 for what is no number.
int LevelOf(const std::string& id) {
    // The whole id must be a number: "12" gives 12 and "-3" gives -3, while "12a", an empty id and
    // one too large for an int give 0.
    int level = 0;
    const char* end = id.data() + id.size();
    const auto [read, error] = std::from_chars(id.data(), end, level);
    return error == std::errc() && read == end ? level : 0;
}

}  // namespace

// Like the setters below, it stores first and tells afterwards, so a listener that reads the model
// finds the new value. Setting the same value again tells again.
void BackgroundSceneModel::SetShowBackgroundColor(bool show) {
    showBackgroundColor_ = show;
    Tell(BackgroundSceneEvent::MODEL_BACKGOUND_COLOR_VISIBILITY_CHANGED);
}
void BackgroundSceneModel::SetShowBackgroundImage(bool show) {
    showBackgroundImage_ = show;
    Tell(BackgroundSceneEvent::MODEL_BACKGOUND_IMAGE_VISIBILITY_CHANGED);
}
void BackgroundSceneModel::SetBackgroundImage(std::shared_ptr<engine::Texture> image) {
    backgroundImage_ = std::move(image);
    Tell(BackgroundSceneEvent::MODEL_BACKGOUND_IMAGE_CHANGED);
}
void BackgroundSceneModel::SetBackgroundScene(std::shared_ptr<engine::Bundle> bundle) {
    backgroundScene_ = std::move(bundle);
    Tell(BackgroundSceneEvent::MODEL_BACKGOUND_SCENE_CHANGED);
}
void BackgroundSceneModel::SetPath(Path path) {
    path_ = std::move(path);
    Tell(BackgroundSceneEvent::MODEL_PATH_CHANGED);
}
void BackgroundSceneModel::SetEffects(Effects effects) {
    effects_ = std::move(effects);
    Tell(BackgroundSceneEvent::MODEL_EFFECTS_CHANGED);
}

void BackgroundSceneModel::SetupScene() {
    // Clearing the name and the bundle also keeps `BackgroundSceneView` from loading again when it
    // hears of the change made here.
    backgroundSceneName.clear();
    if (backgroundScene_) backgroundScene_->Unload(false);
    SetBackgroundScene(nullptr);
    SetShowBackgroundColor(false);
    SetShowBackgroundImage(false);
    backgroundSceneLoaded = true;
    if (backgroundSceneRules.empty())
        Log::Warning("Could not find rules. Assuming success");
    else
        ArtCodeEnforcer().CheckRules(backgroundSceneRules, &QRTLog::Instance());
    // Both searches below ask the library, so the new scene's spots must be registered first.
    ArtCodeContractLibrary::Instance().RegisterAll();
    FindCameraPath();
    FindEffects();
    Tell(BackgroundSceneEvent::MODEL_BACKGROUND_READY);
}

void BackgroundSceneModel::FindCameraPath() {
    List<ArtCodeContract*> waypoints = ArtCodeContractLibrary::Instance().FindAll(CommonArtLabels::Waypoint);
    // Ids are compared as text, so "02" comes before "10". Equal ids keep the order in which the
    // library gave them.
    std::ranges::stable_sort(waypoints, {}, &ArtCodeContract::id);
    Path path;
    for (size_t i = 0; i < waypoints.size(); ++i) {
        // Sorting has put equal ids side by side, so a look at the neighbour is enough. The second
        // waypoint is reported but stays in the path.
        if (i > 0 && waypoints[i]->id == waypoints[i - 1]->id)
            Log::Error("Found 2 waypoints with the id: {}", waypoints[i]->id);
        path.emplace_back(waypoints[i]->object());
    }
    SetPath(std::move(path));
}

void BackgroundSceneModel::FindEffects() {
    std::map<int, List<engine::Ref<engine::Object>>> byLevel;
    for (const ArtCodeContract* spot : ArtCodeContractLibrary::Instance().FindAll(CommonArtLabels::Effect))
        byLevel[LevelOf(spot->id)].emplace_back(spot->object());
    // The map is sorted, so its last key is the highest level. With negative levels alone, or no
    // effects, this is 0.
    int highest = byLevel.empty() ? 0 : std::max(byLevel.rbegin()->first, 0);
    if (highest > MAX_EFFECT_LEVEL) {
        Log::Error("Effects in background go to {} which exceeds MAX_EFFECT_LEVEL of {}", highest, MAX_EFFECT_LEVEL);
        highest = MAX_EFFECT_LEVEL;
    }
    // A level is an index here: levels 0 and 2 give three lists, the middle one empty. Objects
    // with a negative level, or one above the limit, are logged and left out.
    Effects effects(size_t(highest) + 1);
    for (auto& [level, objects] : byLevel) {
        if (level < 0 || level > highest)
            Log::Error("Effects are out of bounds with id :{}", level);
        else
            effects[size_t(level)] = std::move(objects);
    }
    SetEffects(std::move(effects));
}

void BackgroundSceneModel::CreateBackgroundCamera() {
    const CommonLayers& layers = CommonLayers::Instance();
    // The object stays inactive until its camera is set up and has its view.
    engine::Object& object = engine::Object::NewInactive("Background Camera", LoaderModel::Instance().context());
    object.SetLayer(layers.DynamicSkybox_int);
    auto& camera = object.Add<engine::Camera>();
    camera.cullingMask = uint32_t(layers.DynamicSkybox_mask);
    camera.depth = kBehindAll;
    camera.background = Instance().backgroundColor;
    object.Add<BackgroundCameraView>();
    object.SetActive(true);
}

void BackgroundSceneModel::UnloadImage() {
    if (backgroundImage_) SetBackgroundImage(nullptr);
}

void BackgroundSceneModel::UnloadScene() {
    SetPath({});
    SetEffects({});
    // Loading another scene doesn't remove objects that are kept across scenes, so their views
    // must destroy them on this event.
    Tell(BackgroundSceneEvent::VIEW_DESTORY_BACKGROUND_OBJECTS);
    if (!backgroundSceneLoaded) return;
    engine::World& world = engine::World::Instance();
    if (!world.CanLoad("Empty"))
        return Log::Error("Cannot find the Empty scene. Is it included in the build settings?");
    world.LoadSingle("Empty").Drop();
}

}  // namespace game
