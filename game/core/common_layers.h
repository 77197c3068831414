#pragma once

#include "engine/core/instances.h"
#include "engine/scene/object.h"

namespace game {

/// One bit for a layer number. A layer that the engine doesn't know, -1, gives the highest bit.
constexpr int LayerMask(int layer) { return int(1u << (uint32_t(layer) % 32)); }

/// Numbers and masks of layers, asked from the engine at first use.
struct CommonLayers {
    static CommonLayers& Instance() { return engine::Single<CommonLayers>(); }

    int UI_int = engine::Layers::Number("UI");
    int IgnoreRaycast_int = engine::Layers::Number("Ignore Raycast");
    int DynamicSkybox_int = engine::Layers::Number("DynamicSkybox");
    int UI_mask = LayerMask(UI_int);
    int IgnoreRaycast_mask = LayerMask(IgnoreRaycast_int);
    int DynamicSkybox_mask = LayerMask(DynamicSkybox_int);
};

struct Layers {
    static Layers& Instance() { return engine::Single<Layers>(); }

    int UI3D_int = engine::Layers::Number("3DUI");
    int Actor_int = engine::Layers::Number("Actor");
    int UI3D_mask = LayerMask(UI3D_int);
    int Actor_mask = LayerMask(Actor_int);
};

}  // namespace game
