/*
 * Makes the avatar components and the surfaces of people's materials known to the engine, each
 * under a text name. `RegisterAvatarTypes` first enters the component types, then adds three
 * surfaces that all come from one lit description. It creates no component itself, so it has to
 * run before anything looks up one of these names.
 */
#include "game/characters/avatar/avatar_types.h"

#include "engine/render/surface.h"
#include "game/characters/avatar/bones/blend_shape_simulator.h"
#include "game/characters/avatar/bones/bone_data.h"
#include "game/characters/avatar/bones/bone_morphs.h"
#include "game/characters/avatar/bones/default_bone_positions.h"
#include "game/characters/avatar/bones/orient_like_bones.h"
#include "game/characters/avatar/bones/shoe_alignment.h"
#include "game/characters/avatar/character_models.h"
#include "game/characters/avatar/fix_bounding_boxes.h"
#include "game/characters/avatar/hide_on_collide.h"
#include "game/characters/avatar/looks/appearance_json_dump.h"
#include "game/characters/avatar/looks/appearance_json_parser.h"
#include "game/characters/avatar/looks/avatar_shader_manifest.h"
#include "game/characters/avatar/looks/hide_skinned_meshes.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "game/characters/avatar/shadow_figure.h"

namespace game {

void RegisterAvatarTypes() {
    using engine::ComponentTypes;
    // The string is the key and is not derived from the class: renaming a class leaves it alone,
    // and changing it cuts off whatever refers to the type by the old text.
    ComponentTypes::Register<AppearanceJSONDump>("AppearanceJSONDump");
    ComponentTypes::Register<AppearanceJSONParser>("AppearanceJSONParser");
    ComponentTypes::Register<ApplyBoneMorphs>("ApplyBoneMorphs");
    ComponentTypes::Register<AvatarShaderManifest>("AvatarShaderManifest");
    ComponentTypes::Register<BlendShapeSimulator>("BlendShapeSimulator");
    ComponentTypes::Register<BoneData>("BoneData");
    ComponentTypes::Register<CharacterModels>("CharacterModels");
    ComponentTypes::Register<DebugDumpJSON>("DebugDumpJSON");
    ComponentTypes::Register<DefaultBonePositions>("DefaultBonePositions");
    ComponentTypes::Register<FixBoundingBoxes>("FixBoundingBoxes");
    ComponentTypes::Register<GetBoneMorphs>("GetBoneMorphs");
    ComponentTypes::Register<HideOnCollide>("HideOnCollide");
    ComponentTypes::Register<HideSkinnedMeshes>("HideSkinnedMeshes");
    ComponentTypes::Register<ManualJSONDump>("ManualJSONDump");
    ComponentTypes::Register<MeshAppearance>("MeshAppearance");
    ComponentTypes::Register<OrientLikeBones>("OrientLikeBones");
    ComponentTypes::Register<ShadowFigure>("ShadowFigure");
    ComponentTypes::Register<ShoeAlignment>("ShoeAlignment");

    // As people's materials name them. Hair is matte like all else in the world.
    const engine::Surface diffuse{.isLit = true, .color = "_Color", .texture = "_MainTex"};
    // A copy, so that the two-sided surface differs in one flag only. What is set in `diffuse`,
    // such as the property names `_Color` and `_MainTex`, thereby holds for all three surfaces.
    engine::Surface doubleSided = diffuse;
    doubleSided.isDoubleSided = true;
    engine::Surface::Add("TARN/Diffuse", diffuse);
    engine::Surface::Add("TARN/DoubleSidedDiffuse", doubleSided);
    // Gets the same description as the surface before it: hair is drawn from both sides and names
    // no property of its own for a highlight.
    engine::Surface::Add("TARN/Hair", doubleSided);
}

}  // namespace game
