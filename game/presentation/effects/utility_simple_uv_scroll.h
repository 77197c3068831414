#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Moves a material's textures across the surface.
class UtilitySimpleUVScroll : public engine::Component {
public:
    int materialIndex = 0;
    // Of a texture's size, a second.
    engine::Vec2 mainScrollRate, bumpScrollRate;
    /// Empty is the one that the surface shows.
    std::string mainName;
    std::string bumpName = "_BumpMap";
    engine::Vec2 uvOffsetMain, uvOffsetBump;

    static constexpr auto Fields() {
        using engine::Field;
        using Fx = UtilitySimpleUVScroll;
        return ListFields(Field("materialIndex", &Fx::materialIndex), Field("mainScrollRate", &Fx::mainScrollRate),
                          Field("bumpScrollRate", &Fx::bumpScrollRate), Field("mainName", &Fx::mainName),
                          Field("bumpName", &Fx::bumpName));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    engine::Ref<engine::MeshRenderer> renderer_;
};

}  // namespace game
