/*
 * Puts the adventure's sky into the scene as one object with six faces. `Start` tries at once and
 * also listens for two events, so a sky that isn't ready yet can still go up on a later one.
 */
#include "game/presentation/displays/place/skybox_view.h"

#include "engine/render/skybox.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"

namespace game {

void SkyboxView::Start() {
    for (std::string_view event : {AdvEvent::LOAD_COMPLETE_CHECK_RULES, AdvEvent::MODEL_SKYBOX_CHANGED})
        Dispatcher::Instance().AddListener(event, engine::Bind<&SkyboxView::SetSkybox>(this));
    SetSkybox();
}

void SkyboxView::SetSkybox() {
    const auto& skybox = AdvModel::Instance().skybox();
    // Without a ready sky the present one stays.
    if (skybox && skybox->Ready()) Show(*skybox);
}

void SkyboxView::Show(const SkyboxVO& faces) {
    engine::Log::Info("Loading new skybox");
    engine::Object* root = AdvModel::Instance().context();
    // The fixed name is how a later call finds the sky that it replaces.
    if (root) engine::Destroy(root->Child("Sky"));
    // Inactive until all six faces are set, so that it isn't switched on half filled.
    engine::Object& sky = engine::Object::NewInactive("Sky", root);
    auto& skybox = sky.Add<engine::Skybox>();
    skybox.front = faces.GetFace(SkyboxVO::POSZ);
    skybox.back = faces.GetFace(SkyboxVO::NEGZ);
    skybox.right = faces.GetFace(SkyboxVO::POSX);
    skybox.left = faces.GetFace(SkyboxVO::NEGX);
    skybox.up = faces.GetFace(SkyboxVO::POSY);
    skybox.down = faces.GetFace(SkyboxVO::NEGY);
    sky.SetActive(true);
}

}  // namespace game
