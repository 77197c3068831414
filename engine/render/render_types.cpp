/*
 * Ties each render component to the name by which scene data asks for it, so a changed name no
 * longer fits scenes that use the old one.
 */
#include "engine/render/render_types.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/screen_picture.h"
#include "engine/render/skybox.h"

namespace engine {

void RegisterRenderTypes() {
    ComponentTypes::Register<Camera>("Camera");
    ComponentTypes::Register<MeshRenderer>("MeshRenderer");
    ComponentTypes::Register<Light>("Light");
    ComponentTypes::Register<Skybox>("Skybox");
    ComponentTypes::Register<ScreenPicture>("ScreenPicture");
}

}  // namespace engine
