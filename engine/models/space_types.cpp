#include "engine/models/space_types.h"

#include "engine/animation/clip_player.h"
#include "engine/models/model_view.h"
#include "engine/models/piece_selection.h"
#include "engine/particles/particles.h"
#include "engine/physics/collider.h"

namespace engine {

void RegisterSpaceTypes() {
    ComponentTypes::Register<ModelView>("ModelView");
    ComponentTypes::Register<PieceSelection>("PieceSelection");
    ComponentTypes::Register<ClipPlayer>("ClipPlayer");
    ComponentTypes::Register<ParticleSystem>("ParticleSystem");
    ComponentTypes::Register<BoxCollider>("BoxCollider");
    ComponentTypes::Register<SphereCollider>("SphereCollider");
    ComponentTypes::Register<CapsuleCollider>("CapsuleCollider");
    ComponentTypes::Register<MeshCollider>("MeshCollider");
}

}  // namespace engine
