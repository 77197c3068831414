#pragma once

#include "engine/render/texture.h"
#include "engine/scene/object.h"

namespace engine {

/// A picture in a rectangle of the screen, over all that the cameras draw.
class ScreenPicture : public Component {
public:
    enum class Fit {
        /// Fills the rectangle, whatever its shape.
        Stretch,
        /// Fills it in its own shape; what stands out is cut off.
        Cover,
        /// All of it shows, in its own shape.
        Contain,
    };
    friend constexpr auto EnumMembers(Fit) {
        return std::array{EnumMember{"Stretch", 0}, EnumMember{"Cover", 1}, EnumMember{"Contain", 2}};
    }

    /// None draws nothing.
    std::shared_ptr<Texture> picture;
    /// Part of the screen, 0..1 from its lower left corner.
    Rect area{0, 0, 1, 1};
    Fit fit = Fit::Cover;
    /// Width by height that it is drawn in; 0 takes the picture's.
    float aspect = 0;
    Color color;
    /// Higher ones are drawn over lower ones.
    int order = 0;

    /// Where it is drawn, in whole pixels from the screen's lower left corner. It may reach beyond `area`, which cuts
    /// it off.
    Rect PixelRect() const;

    /// All that are on, lowest order first.
    static std::vector<ScreenPicture*> All();

    static constexpr auto Fields() {
        return ListFields(Field("picture", &ScreenPicture::picture), Field("area", &ScreenPicture::area),
                          Field("fit", &ScreenPicture::fit), Field("aspect", &ScreenPicture::aspect),
                          Field("color", &ScreenPicture::color), Field("order", &ScreenPicture::order));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

}  // namespace engine
