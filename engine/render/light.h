#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Lights what the "lit" shader draws: surface colour × (suns + skies + ambient), in linear light. A scene without any
/// light shows plain surface colours.
class Light : public Component {
public:
    /// A sun shines along its object's forward, wherever that stands. A sky fills from above: all of it on what faces
    /// up, less on what faces down. Ambient light is everywhere alike.
    enum class Kind { Sun, Sky, Ambient };
    friend constexpr auto EnumMembers(Kind) {
        return std::array{EnumMember{"Sun", 0}, EnumMember{"Sky", 1}, EnumMember{"Ambient", 2}};
    }

    Kind kind = Kind::Sun;
    Color color = Color::White();
    float strength = 1;
    /// Bit n set: it shines on layer n. Where several suns shine on a layer, the strongest one does.
    uint32_t mask = Layers::kAll;
    /// For a sun: things cast soft shadows.
    bool shadows = true;
    /// How far from the camera shadows are drawn, in metres, where the camera wants them so far. Less makes them
    /// sharper.
    float shadowDistance = 40;

    /// All that are on.
    static const std::vector<Light*>& All();

    static constexpr auto Fields() {
        return ListFields(Field("kind", &Light::kind), Field("color", &Light::color),
                          Field("strength", &Light::strength), Field("mask", &Light::mask, {}, &Layers::ReadMask),
                          Field("shadows", &Light::shadows), Field("shadowDistance", &Light::shadowDistance));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
