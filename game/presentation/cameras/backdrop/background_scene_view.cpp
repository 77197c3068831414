/*
 * Loads the scene that the model names and moves its root objects below this one, where they stay
 * until the model asks for their destruction. A change of the model's bundle starts `Load()`,
 * which hands over to `SetupScene()` once the objects have moved. The name must be in the model
 * before the bundle, as only the bundle's change is told.
 */
#include "game/presentation/cameras/backdrop/background_scene_view.h"

#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/world.h"
#include "game/core/common_layers.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "game/loader/loader_model.h"
#include "game/presentation/cameras/backdrop/background_scene_model.h"

namespace game {

using engine::Bind;
using engine::Object;

void BackgroundSceneView::Start() {
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(BackgroundSceneEvent::VIEW_DESTORY_BACKGROUND_OBJECTS,
                       Bind<&BackgroundSceneView::OnDestroyObjects>(this));
    events.AddListener(BackgroundSceneEvent::MODEL_BACKGOUND_SCENE_CHANGED,
                       Bind<&BackgroundSceneView::OnSceneChanged>(this));
    // The bundle may have been set before this listened.
    OnSceneChanged();
}

void BackgroundSceneView::OnDestroyObjects() {
    for (Object* child : object().Children()) Destroy(child);
}

void BackgroundSceneView::OnSceneChanged() {
    const BackgroundSceneModel& model = BackgroundSceneModel::Instance();
    if (!model.backgroundScene() || model.backgroundSceneName.empty()) return;
    if (const Object* root = LoaderModel::Instance().context()) Destroy(root->Get<engine::RigidBody>());
    SetScene(model.backgroundSceneName);
}

void BackgroundSceneView::SetScene(const std::string& name) {
    if (!loading_.IsDone()) {
        // A load that isn't done is still waiting for its scene and won't reach its own
        // `FreeToken()`, so its token is given back here.
        loading_.Stop();
        LoadingService::Instance().FreeToken(1);
    }
    loading_ = Run(Load(name));
}

// The name is taken by value because `SetupScene()` clears the model's string while this runs.
engine::Routine BackgroundSceneView::Load(std::string name) {
    const engine::Scene* scene = co_await engine::World::Instance().LoadSingle(name);
    // Before the check, so that a failed load gives its token back, too.
    LoadingService::Instance().FreeToken(1);
    if (!scene) co_return;
    // Copied, since a new parent takes the objects out of the scene's roots.
    const std::vector<Object*> roots(scene->Roots().begin(), scene->Roots().end());
    for (Object* root : roots) root->SetParent(&object(), true);
    for (const auto* camera : object().GetAllBelow<engine::Camera>(true)) Destroy(&camera->object());
    BackgroundSceneModel::Instance().SetupScene();
    SetSkyboxObjectLayers();
}

void BackgroundSceneView::SetSkyboxObjectLayers() {
    const CommonLayers& layers = CommonLayers::Instance();
    object().SetLayer(layers.DynamicSkybox_int, true);
    for (engine::Light* light : object().GetAllBelow<engine::Light>(true))
        light->mask = uint32_t(layers.DynamicSkybox_mask);
}

}  // namespace game
