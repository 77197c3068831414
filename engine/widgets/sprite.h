#pragma once

#include "engine/widgets/atlas.h"
#include "engine/widgets/widget.h"

namespace engine {

/// How the filled part of a picture grows: from the left, from below, or round the middle, clockwise from the top.
enum class FillDirection { Horizontal, Vertical, Radial };
constexpr auto EnumMembers(FillDirection) {
    return std::array{EnumMember{"Horizontal", 0}, EnumMember{"Vertical", 1}, EnumMember{"Radial", 2}};
}
/// Cuts a shape that fills `whole` down to the filled part of it.
void CutToFill(Widget::Shape& shape, const Rect& whole, FillDirection direction, float amount, bool fromOtherEnd);

/// A picture of the theme, or a texture, that stretches to the widget's size. Its colour tints it.
class Sprite : public Widget {
public:
    /// `Sliced` keeps the borders' size, and is `Simple` for a picture that has none. `Filled` is sliced and shows the
    /// part that `fillAmount` says.
    enum class Mode { Simple, Sliced, Tiled, Filled };
    friend constexpr auto EnumMembers(Mode) {
        return std::array{EnumMember{"Simple", 0}, EnumMember{"Sliced", 1}, EnumMember{"Tiled", 2},
                          EnumMember{"Filled", 3}};
    }
    enum class Flip { None, Horizontal, Vertical, Both };
    friend constexpr auto EnumMembers(Flip) {
        return std::array{EnumMember{"None", 0}, EnumMember{"Horizontal", 1}, EnumMember{"Vertical", 2},
                          EnumMember{"Both", 3}};
    }

    /// By its name in the theme, see `Atlas`; an empty one shows nothing.
    const std::string& SpriteName() const { return sprite_; }
    void SetSprite(const std::string& name);
    /// In place of one of the theme's; its pixels count as units.
    void SetTexture(std::shared_ptr<Texture> texture, const Borders& borders = {});
    Mode GetMode() const { return mode_; }
    void SetMode(Mode mode);
    Flip GetFlip() const { return flip_; }
    void SetFlip(Flip flip);
    /// 0..1; only a `Filled` one follows it.
    float FillAmount() const { return fillAmount_; }
    void SetFillAmount(float amount);
    FillDirection GetFillDirection() const { return fillDirection_; }
    void SetFillDirection(FillDirection direction, bool fromOtherEnd = false);

    /// What it draws; without a texture when there is none.
    Picture GetPicture() const;

    void Fill(std::vector<Shape>& shapes, const Color& color) const override;

    static constexpr auto Fields() {
        return CombinedFields(Widget::Fields(),
                              ListFields(Field("sprite", &Sprite::sprite_), Field("texture", &Sprite::texture_),
                                         Field("borders", &Sprite::borders_), Field("mode", &Sprite::mode_),
                                         Field("flip", &Sprite::flip_), Field("fillAmount", &Sprite::fillAmount_),
                                         Field("fillDirection", &Sprite::fillDirection_),
                                         Field("fillFromOtherEnd", &Sprite::fillFromOtherEnd_)));
    }

private:
    std::string sprite_;
    std::shared_ptr<Texture> texture_;
    Borders borders_;
    Mode mode_ = Mode::Sliced;
    Flip flip_ = Flip::None;
    float fillAmount_ = 1;
    FillDirection fillDirection_ = FillDirection::Horizontal;
    bool fillFromOtherEnd_ = false;
};

}  // namespace engine
