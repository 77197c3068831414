/*
 * Makes the components for models, animation, navigation, particles and physics known to
 * `ComponentTypes`, each under a string of its own. Scene data goes by that string, not by the C++
 * class, so a class can change its name as long as the string stays. A new component of these
 * kinds needs its header above and a line here.
 */
#include "engine/models/space_types.h"

#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/eye_controller.h"
#include "engine/animation/lip_sync_player.h"
#include "engine/animation/planted_feet.h"
#include "engine/models/model_view.h"
#include "engine/models/piece_selection.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/particles/particles.h"
#include "engine/physics/rigid_body.h"

namespace engine {

void RegisterSpaceTypes() {
    ComponentTypes::Register<ModelView>("ModelView");
    ComponentTypes::Register<PieceSelection>("PieceSelection");
    ComponentTypes::Register<ClipPlayer>("ClipPlayer");
    ComponentTypes::Register<Animator>("Animator");
    ComponentTypes::Register<LipSyncPlayer>("LipSyncPlayer");
    ComponentTypes::Register<EyeController>("EyeController");
    ComponentTypes::Register<PlantedFeet>("PlantedFeet");
    ComponentTypes::Register<ParticleSystem>("ParticleSystem");
    ComponentTypes::Register<NavigationSurface>("NavigationSurface");
    ComponentTypes::Register<NavAgent>("NavAgent");
    ComponentTypes::Register<NavObstacle>("NavObstacle");
    ComponentTypes::Register<RigidBody>("RigidBody");
    ComponentTypes::Register<BoxCollider>("BoxCollider");
    ComponentTypes::Register<SphereCollider>("SphereCollider");
    ComponentTypes::Register<CapsuleCollider>("CapsuleCollider");
    // Models also add this one by themselves, to nodes whose names ask for a collider.
    ComponentTypes::Register<MeshCollider>("MeshCollider");
}

}  // namespace engine
