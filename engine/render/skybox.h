#pragma once

#include "engine/render/texture.h"
#include "engine/scene/object.h"

namespace engine {

/// The sky behind everything, for cameras that clear with `Camera::Clear::Skybox`: six pictures seen from inside.
class Skybox : public Component {
public:
    /// x is right, y up and z forward.
    std::shared_ptr<Texture> right, left, up, down, front, back;
    Color tint;

    /// The one that was switched on last and is still on; may be none.
    static Skybox* Current();

    static constexpr auto Fields() {
        return ListFields(Field("right", &Skybox::right), Field("left", &Skybox::left), Field("up", &Skybox::up),
                          Field("down", &Skybox::down), Field("front", &Skybox::front), Field("back", &Skybox::back),
                          Field("tint", &Skybox::tint));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
