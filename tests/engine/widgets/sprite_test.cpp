/*
 * Checks the geometry that sprites and texture views give out for drawing. ShapeOf asks a widget
 * to fill its shapes, and BoundsOf and Area measure the vertices, so that borders, filled parts
 * and fits can be compared as plain numbers. One test takes the theme's pictures from the shared
 * atlas instead of a texture made on the spot.
 */
#include "engine/widgets/sprite.h"

#include "engine/widgets/texture_view.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;

namespace {

class SpriteTest : public WidgetsTest {
public:
    static std::shared_ptr<Texture> Plain(int width, int height) {
        return Texture::FromPixels(width, height, std::vector<uint8_t>(size_t(width * height * 4), 255));
    }
    static Widget::Shape ShapeOf(const Widget& widget) {
        std::vector<Widget::Shape> shapes;
        widget.Fill(shapes, widget.GetColor());
        // Only the first shape is looked at; a widget that draws nothing gives one without
        // vertices.
        return shapes.empty() ? Widget::Shape() : shapes.front();
    }
    static float Area(const Widget::Shape& shape) {
        float area = 0;
        const auto triangle = [&](size_t a, size_t b, size_t c) {
            const Vec3 normal = Cross(shape.vertices[b].position - shape.vertices[a].position,
                                      shape.vertices[c].position - shape.vertices[a].position);
            area += std::abs(normal.z) * 0.5f;
        };
        // Four vertices make a quad, split along the line from its first to its third corner, so
        // their count must be a multiple of four. The absolute value above keeps the winding from
        // mattering.
        for (size_t i = 0; i < shape.vertices.size(); i += 4) {
            triangle(i, i + 1, i + 2);
            triangle(i, i + 2, i + 3);
        }
        return area;
    }
    static Rect BoundsOf(const Widget::Shape& shape) {
        Bounds bounds;
        for (const FlatVertex& vertex : shape.vertices) bounds.Add(vertex.position);
        return {bounds.min.x, bounds.min.y, bounds.Size().x, bounds.Size().y};
    }
};

TEST_F(SpriteTest, BordersKeepTheirSizeAndShrinkTogetherWhereThereIsNoRoom) {
    Sprite& sprite = Make<Sprite>("s", {0, 0}, 200, 100);
    sprite.SetTexture(Plain(40, 40), {10, 12, 10, 8});
    const auto corner = [&] {
        const Widget::Shape shape = ShapeOf(sprite);
        EXPECT_EQ(BoundsOf(shape), sprite.LocalRect());
        // Vertices 0 and 2 are opposite corners of the first quad, so their difference is the size
        // of the lower left border piece.
        return shape.vertices.at(2).position.XY() - shape.vertices.at(0).position.XY();
    };
    EXPECT_EQ(corner(), Vec2(10, 8));
    EXPECT_EQ(ShapeOf(sprite).vertices.size(), 36u);
    EXPECT_EQ(ShapeOf(sprite).vertices.at(2).uv, Vec2(0.25f, 0.2f));
    sprite.SetHeight(10);
    // The upper and lower borders need 12 + 8 = 20 units but have 10, so the borders shrink by
    // half in both directions: 10 x 8 becomes 5 x 4.
    EXPECT_EQ(corner(), Vec2(5, 4));
}

TEST_F(SpriteTest, ShowsThePartThatIsFilled) {
    Sprite& sprite = Make<Sprite>("s", {0, 0}, 200, 100);
    sprite.SetTexture(Plain(40, 40), {10, 10, 10, 10});
    sprite.SetMode(Sprite::Mode::Filled);
    sprite.SetFillAmount(0.25f);
    EXPECT_EQ(BoundsOf(ShapeOf(sprite)), (Rect{-100, -50, 50, 100}));
    sprite.SetFillAmount(7);
    EXPECT_EQ(sprite.FillAmount(), 1);
    sprite.SetFillAmount(0);
    EXPECT_TRUE(ShapeOf(sprite).vertices.empty());

    const Widget::Shape whole = [&] {
        // Full and square: each case below cuts its own copy of this shape.
        sprite.SetFillAmount(1);
        sprite.SetSize(100, 100);
        return ShapeOf(sprite);
    }();
    struct Case {
        FillDirection direction;
        float amount;
        bool fromOtherEnd;
        float area;
        Rect bounds;
    };
    // Radial filling starts at the top and runs clockwise, or the other way round from the other
    // end. An eighth of the turn cuts the upper right quarter of 50 x 50 along its diagonal, which
    // halves its area to 1250 but leaves its bounds as they were.
    for (const Case& test : {Case{FillDirection::Vertical, 0.3f, false, 3000, {-50, -50, 100, 30}},
                             Case{FillDirection::Vertical, 0.3f, true, 3000, {-50, 20, 100, 30}},
                             Case{FillDirection::Horizontal, 0.3f, true, 3000, {20, -50, 30, 100}},
                             Case{FillDirection::Radial, 0.25f, false, 2500, {0, 0, 50, 50}},
                             Case{FillDirection::Radial, 0.5f, false, 5000, {0, -50, 50, 100}},
                             Case{FillDirection::Radial, 0.75f, false, 7500, {-50, -50, 100, 100}},
                             Case{FillDirection::Radial, 0.25f, true, 2500, {-50, 0, 50, 50}},
                             Case{FillDirection::Radial, 0.125f, false, 1250, {0, 0, 50, 50}}}) {
        SCOPED_TRACE(Format("{} {} {}", int(test.direction), test.amount, test.fromOtherEnd));
        Widget::Shape shape = whole;
        CutToFill(shape, {-50, -50, 100, 100}, test.direction, test.amount, test.fromOtherEnd);
        EXPECT_NEAR(Area(shape), test.area, 1);
        const Rect bounds = BoundsOf(shape);
        EXPECT_NEAR(bounds.x, test.bounds.x, 0.01);
        EXPECT_NEAR(bounds.y, test.bounds.y, 0.01);
        EXPECT_NEAR(bounds.width, test.bounds.width, 0.01);
        EXPECT_NEAR(bounds.height, test.bounds.height, 0.01);
    }
}

TEST_F(SpriteTest, TheThemeSaysHowItsPicturesStretch) {
    const Picture* card = Atlas::Instance().Find("card");
    const Picture* ticket = Atlas::Instance().Find("ticket");
    const Picture* bag = Atlas::Instance().Find("icons/bag");
    ASSERT_TRUE(card && ticket && bag);
    EXPECT_EQ(card->borders, (Borders{18, 18, 18, 22}));
    EXPECT_EQ(card->texture, bag->texture);
    EXPECT_EQ(bag->size, Vec2(48, 48));
    // The pixels arrived in the shared texture.
    const Rect& uv = bag->uv;
    const int x = int((uv.x + uv.width * 0.5f) * float(bag->texture->Width()));
    // Texture coordinates count up from the bottom and rows of pixels down from the top, hence the
    // 1 - uv.y. The loop then looks for alpha, the last of four bytes, in a column of 20 pixels.
    const int y = int((1 - uv.y - uv.height * 0.4f) * float(bag->texture->Height()));
    int opaque = 0;
    for (int i = -10; i < 10; ++i)
        opaque += bag->texture->Pixels()[size_t((y + i) * bag->texture->Width() + x) * 4 + 3] > 0;
    EXPECT_GT(opaque, 0);

    Sprite& sprite = Make<Sprite>("s", {0, 0}, 300, 100);
    sprite.SetSprite("ticket");
    // This picture keeps a height of 88 and is centred; the next one reaches 24 units past the
    // widget on each side.
    EXPECT_EQ(BoundsOf(ShapeOf(sprite)), (Rect{-150, -44, 300, 88}));
    sprite.SetSprite("shadow");
    EXPECT_EQ(BoundsOf(ShapeOf(sprite)), (Rect{-174, -74, 348, 148}));
    sprite.SetSprite("dash");
    EXPECT_EQ(ShapeOf(sprite).vertices.size(), 40u);

    EXPECT_EQ(Atlas::Instance().Find("../../secret"), nullptr);
    // The second search finds nothing either, but the failure is logged once.
    EXPECT_EQ(Atlas::Instance().Find("../../secret"), nullptr);
    EXPECT_EQ(TakeLog(LogLevel::Error).size(), 1u);
}

TEST_F(SpriteTest, ATextureFitsItsWidget) {
    TextureView& view = Make<TextureView>("t", {0, 0}, 200, 100);
    EXPECT_TRUE(ShapeOf(view).vertices.empty());
    view.SetTexture(Plain(10, 10));
    view.SetFit(TextureView::Fit::Contain);
    EXPECT_EQ(BoundsOf(ShapeOf(view)), (Rect{-50, -50, 100, 100}));
    view.SetFit(TextureView::Fit::Cover);
    // To cover 200 x 100 the square picture is scaled to 200 x 200, so the middle half of its
    // height is seen, from 0.25 to 0.75.
    const Widget::Shape shape = ShapeOf(view);
    EXPECT_EQ(BoundsOf(shape), view.LocalRect());
    EXPECT_EQ(shape.vertices[0].uv, Vec2(0, 0.25f));
    EXPECT_EQ(shape.vertices[2].uv, Vec2(1, 0.75f));
}

}  // namespace
