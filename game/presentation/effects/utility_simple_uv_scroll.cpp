/*
 * Adds rate times frame time to two texture offsets in each late frame, and writes them into one
 * material of the object's mesh renderer.
 */
#include "game/presentation/effects/utility_simple_uv_scroll.h"

#include "engine/core/clock.h"

namespace game {

void UtilitySimpleUVScroll::Start() {
    auto* renderer = Get<engine::MeshRenderer>();
    // An index outside the materials leaves renderer_ unset, and LateFrame then does nothing.
    if (renderer && materialIndex >= 0 && size_t(materialIndex) < renderer->materials.size()) renderer_ = renderer;
}

void UtilitySimpleUVScroll::LateFrame() {
    if (!renderer_) return;
    const float frame = engine::Clock::Instance().Frame();
    uvOffsetMain += mainScrollRate * frame;
    uvOffsetBump += bumpScrollRate * frame;
    // The offsets have moved on by now, so a renderer that is enabled again doesn't resume at an
    // old place.
    if (!renderer_->IsEnabled()) return;
    engine::Material& material = renderer_->OwnMaterial(size_t(materialIndex));
    const std::string main = mainName.empty() ? material.GetSurface().texture : mainName;
    for (const auto& [name, offset] : {std::pair(main, uvOffsetMain), std::pair(bumpName, uvOffsetBump)}) {
        engine::Material::Placement placement = material.GetPlacement(name);
        placement.offset = offset;
        material.SetPlacement(name, placement);
    }
}

}  // namespace game
