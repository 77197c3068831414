/*
 * Draws a texture as a single quad. Fill works on copies of the widget's rectangle and of the
 * texture coordinates, and changes one of them to suit the fit. Then it appends the shape and,
 * last of all, cuts it to the fill amount.
 */
#include "engine/widgets/texture_view.h"

namespace engine {

void TextureView::SetTexture(std::shared_ptr<Texture> texture) {
    if (texture == texture_) return;
    texture_ = std::move(texture);
    MarkChanged();
}
void TextureView::SetFillAmount(float amount) {
    if (std::exchange(fillAmount_, Clamp01(amount)) != fillAmount_) MarkChanged();
}
void TextureView::SetFit(Fit fit) {
    if (std::exchange(fit_, fit) != fit) MarkChanged();
}

void TextureView::Fill(std::vector<Shape>& shapes, const Color& color) const {
    if (!texture_) return;
    Rect at = LocalRect(), uv = uvRect_;
    const float width = float(texture_->Width()) * std::abs(uv.width),
                height = float(texture_->Height()) * std::abs(uv.height);
    if (fit_ != Fit::Stretch && width > 0 && height > 0) {
        // Above 1 the texture is the wider shape. 200 by 100 in a square of 100 gives 2: Cover
        // shows the middle half, uv {0.25, 0, 0.5, 1}, Contain a centred quad of 100 by 50.
        const float wider = (width / height) / (at.width / at.height);
        if (fit_ == Fit::Cover) {
            const Vec2 part = wider > 1 ? Vec2{1 / wider, 1} : Vec2{1, wider};
            uv = {uv.x + uv.width * (1 - part.x) * 0.5f, uv.y + uv.height * (1 - part.y) * 0.5f, uv.width * part.x,
                  uv.height * part.y};
        } else {
            const Vec2 size = wider > 1 ? Vec2{at.width, at.height / wider} : Vec2{at.width * wider, at.height};
            const Vec2 middle = at.Center();
            at = {middle.x - size.x * 0.5f, middle.y - size.y * 0.5f, size.x, size.y};
        }
    }
    // A large photo in a small frame would look grainy.
    constexpr float kGrainyFrom = 1.5f;
    // Counts only the texels that Cover has left. The flag stays on the texture, for its other
    // users too.
    if (float(texture_->Width()) * std::abs(uv.width) > at.width * kGrainyFrom ||
        float(texture_->Height()) * std::abs(uv.height) > at.height * kGrainyFrom)
        texture_->mipmaps = true;
    Shape& shape = shapes.emplace_back();
    shape.texture = texture_;
    shape.material = material_;
    shape.AddQuad(at, uv, color);
    // A fill below 1 rules this out, since `at` is the quad before the cut.
    if (texture_->IsOpaque() && !material_ && fillAmount_ >= 1 && color.a >= 1) shape.opaque = at;
    CutToFill(shape, at, fillDirection_, fillAmount_, false);
}

}  // namespace engine
