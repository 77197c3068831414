#pragma once

#include "engine/widgets/sprite.h"

namespace engine {

/// Shows a texture, which may be none: then nothing is drawn.
class TextureView : public Widget {
public:
    /// `Cover` fills the widget and cuts what stands out; `Contain` shows all of the texture.
    enum class Fit { Stretch, Cover, Contain };
    friend constexpr auto EnumMembers(Fit) {
        return std::array{EnumMember{"Stretch", 0}, EnumMember{"Cover", 1}, EnumMember{"Contain", 2}};
    }

    const std::shared_ptr<Texture>& GetTexture() const { return texture_; }
    void SetTexture(std::shared_ptr<Texture> texture);
    /// Its own; none for the plain one.
    const std::shared_ptr<Material>& GetMaterial() const { return material_; }
    float FillAmount() const { return fillAmount_; }
    void SetFillAmount(float amount);
    void SetFit(Fit fit);

    void Fill(std::vector<Shape>& shapes, const Color& color) const override;

    static constexpr auto Fields() {
        return CombinedFields(
            Widget::Fields(),
            ListFields(Field("texture", &TextureView::texture_), Field("uvRect", &TextureView::uvRect_),
                       Field("fillAmount", &TextureView::fillAmount_),
                       Field("fillDirection", &TextureView::fillDirection_), Field("fit", &TextureView::fit_)));
    }

private:
    std::shared_ptr<Texture> texture_;
    std::shared_ptr<Material> material_;
    Rect uvRect_{0, 0, 1, 1};
    float fillAmount_ = 1;
    FillDirection fillDirection_ = FillDirection::Horizontal;
    Fit fit_ = Fit::Stretch;
};

}  // namespace engine
