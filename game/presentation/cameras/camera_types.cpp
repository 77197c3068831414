/*
 * Enters the camera components in the engine's table of component types, each under a text equal
 * to its class's name, and adds the surface for the backdrop's image shader.
 */
#include "game/presentation/cameras/camera_types.h"

#include "engine/render/surface.h"
#include "game/presentation/cameras/backdrop/background_camera.h"
#include "game/presentation/cameras/backdrop/background_camera_view.h"
#include "game/presentation/cameras/backdrop/background_scene_view.h"
#include "game/presentation/cameras/backdrop/dynamic_skybox_camera.h"
#include "game/presentation/cameras/cam_control.h"
#include "game/presentation/cameras/cam_view.h"
#include "game/presentation/cameras/clear_view.h"
#include "game/presentation/cameras/collision_prevention.h"
#include "game/presentation/cameras/face_light.h"
#include "game/presentation/cameras/over_scene.h"
#include "game/presentation/cameras/place_parts.h"
#include "game/presentation/cameras/rigs/bezier_cam.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/first_person_cam.h"
#include "game/presentation/cameras/rigs/follow_cam.h"
#include "game/presentation/cameras/rigs/object_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/rigs/simple_cam.h"
#include "game/presentation/cameras/rigs/stationary_cam.h"
#include "game/presentation/cameras/rigs/third_cam_target.h"
#include "game/presentation/cameras/rigs/third_person_cam.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"

namespace game {

// The text is written apart from the class, and nothing here compares the two. Who renames a class
// must decide whether its text may change too: whatever looks the type up by the old text would
// miss it.
void RegisterCameraTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<BackgroundCamera>("BackgroundCamera");
    ComponentTypes::Register<BackgroundCameraView>("BackgroundCameraView");
    ComponentTypes::Register<BackgroundSceneView>("BackgroundSceneView");
    ComponentTypes::Register<BezierCam>("BezierCam");
    ComponentTypes::Register<CamControl>("CamControl");
    // Of its public members, `Fields()` lists `idleTime` alone.
    ComponentTypes::Register<CamView>("CamView");
    // With its fields at their defaults it hides nothing: the distances are 0 and `many` is
    // infinite.
    ComponentTypes::Register<ClearView>("ClearView");
    // It takes `CamControl` and `OrbitalCam` from its own object, so it belongs on the same rig as
    // they do.
    ComponentTypes::Register<CollisionPrevention>("CollisionPrevention");
    ComponentTypes::Register<DrawnShape>("DrawnShape");
    ComponentTypes::Register<DynamicSkyboxCamera>("DynamicSkyboxCamera");
    ComponentTypes::Register<FaceCam>("FaceCam");
    ComponentTypes::Register<FaceCamTarget>("FaceCamTarget");
    ComponentTypes::Register<FaceLight>("FaceLight");
    ComponentTypes::Register<FirstPersonCam>("FirstPersonCam");
    ComponentTypes::Register<FollowCam>("FollowCam");
    ComponentTypes::Register<ObjectCam>("ObjectCam");
    ComponentTypes::Register<OrbitalCam>("OrbitalCam");
    ComponentTypes::Register<OverScene>("OverScene");
    ComponentTypes::Register<PlaceParts>("PlaceParts");
    // `CameraStop` also adds these from code, and fills in `isHouse` and `solid` itself.
    ComponentTypes::Register<SeeThrough>("SeeThrough");
    ComponentTypes::Register<SimpleCam>("SimpleCam");
    ComponentTypes::Register<StationaryCam>("StationaryCam");
    ComponentTypes::Register<ThirdCamTarget>("ThirdCamTarget");
    ComponentTypes::Register<ThirdPersonCam>("ThirdPersonCam");
    // Double-sided, so that the image is drawn from behind as well.
    engine::Surface::Add(BackgroundCameraView::kImageShader, {.isDoubleSided = true});
}

}  // namespace game
