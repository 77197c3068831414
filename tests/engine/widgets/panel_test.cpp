/*
 * Checks how panels turn their widgets into batches of quads: the order of drawing, what may share
 * a batch, how windows clip, and how changes reach a picture that was already drawn. Pictures hang
 * under the root unless a test names a parent, and are mostly read back through Drawn, which steps
 * the app first so that changes are taken up. Neighbours with one texture can share a batch, so
 * tests that need separate batches use separate textures. Other tests ask a panel or widget
 * directly for its rectangle, its queue or what it shows.
 */
#include "engine/widgets/texture_view.h"
#include "tests/engine/widgets/widgets_support.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class PanelTest : public WidgetsTest {
public:
    // 4 by 4 pixels of four bytes each make the 64 bytes. Each call makes a new texture, so
    // pictures from two calls don't end up in one batch.
    static std::shared_ptr<Texture> Plain() { return Texture::FromPixels(4, 4, std::vector<uint8_t>(64, 255)); }
    TextureView& Picture(const std::shared_ptr<Texture>& texture, Vec2 place, int depth = 0, Object* parent = nullptr) {
        TextureView& view = Make<TextureView>("picture", place, 100, 100, parent);
        view.SetTexture(texture);
        view.SetDepth(depth);
        return view;
    }
    /// What the UI camera is given, in the order of drawing.
    std::vector<const FlatBatch*> Drawn() {
        app.Step();
        std::vector<const FlatBatch*> batches;
        for (FlatSource* source : FlatSource::All()) source->Collect(*root.Get<Camera>(), batches);
        // The sources hand over their batches one after another, so only the queue tells the order
        // across them. This sort isn't stable: batches with equal queues may come out either way
        // round.
        std::ranges::sort(batches, {}, &FlatBatch::queue);
        return batches;
    }
    static std::vector<size_t> Quads(const std::vector<const FlatBatch*>& batches) {
        std::vector<size_t> quads;
        // A quad is two triangles of three indices, so 24 indices count as 4.
        for (const FlatBatch* batch : batches) quads.push_back(batch->indices.size() / 6);
        return quads;
    }
};

TEST_F(PanelTest, DrawsByDepthInAsFewBatchesAsTheOrderAllows) {
    const auto a = Plain(), b = Plain();
    // Four buttons side by side, each a picture with another one on it.
    for (int i = 0; i < 4; ++i) {
        Picture(a, {float(i) * 110 - 200, 0});
        Picture(b, {float(i) * 110 - 200, 0});
    }
    // The centres lie 110 apart and the pictures are 100 wide, so no button touches the next. The
    // four lower pictures can go first in one batch and the four upper ones follow in another.
    EXPECT_THAT(Quads(Drawn()), ElementsAre(4, 4));
    // One that lies over a button's upper picture can't join the lower ones.
    TextureView& top = Picture(a, {-150, 0});
    EXPECT_THAT(Quads(Drawn()), ElementsAre(4, 4, 1));
    // Beneath all the others it can be drawn first, together with the four pictures that have its
    // texture.
    top.SetDepth(-1);
    EXPECT_THAT(Quads(Drawn()), ElementsAre(5, 4));
    top.object().SetActive(false);
    EXPECT_THAT(Quads(Drawn()), ElementsAre(4, 4));
}

TEST_F(PanelTest, HigherPanelsAreDrawnLater) {
    const auto a = Plain(), b = Plain();
    Object& upper = Object::New("upper", &root);
    upper.Add<Panel>().SetDepth(5);
    Picture(a, {0, 0}, 0, &upper);
    // Its depth of 100 counts only among the widgets of its own panel, so it still comes before
    // the picture in the panel of depth 5.
    Picture(b, {0, 0}, 100);
    std::vector<const FlatBatch*> drawn = Drawn();
    ASSERT_EQ(drawn.size(), 2u);
    EXPECT_EQ(drawn[0]->texture, b);
    upper.Get<Panel>()->SetDepth(-5);
    drawn = Drawn();
    EXPECT_EQ(drawn[0]->texture, a);
}

TEST_F(PanelTest, SignsInTheSceneHideEachOtherByDistance) {
    Object& eye = Object::New("eye");
    eye.SetTag("MainCamera");
    const Camera& camera = eye.Add<Camera>();
    const auto a = Plain(), b = Plain();
    const auto sign = [&](const std::shared_ptr<Texture>& texture, float distance) -> Object& {
        Object& object = Object::New("sign");
        object.SetPosition({0, 0, distance});
        object.Add<Panel>();
        object.Add<TextureView>().SetTexture(texture);
        return object;
    };
    Object& first = sign(a, 5);
    sign(b, 10);
    const auto nearest = [&] {
        app.Step();
        std::vector<const FlatBatch*> batches;
        PanelList::Instance().Collect(camera, batches);
        // The greatest queue is drawn last and so covers the rest, which makes it the nearest
        // sign.
        return (*std::ranges::max_element(batches, {}, &FlatBatch::queue))->texture;
    };
    EXPECT_EQ(nearest(), a);
    // Moved from 5 to 20, it now lies behind the sign at 10.
    first.SetPosition({0, 0, 20});
    EXPECT_EQ(nearest(), b);
}

TEST_F(PanelTest, ChangesReachThePicture) {
    const auto a = Plain();
    TextureView& still = Picture(a, {0, 0});
    TextureView& view = Picture(a, {200, 0});
    // Draws once before the changes, so that they have to reach a picture that is already built.
    Drawn();
    view.SetColor({1, 0, 0, 0.5f});
    still.SetAlpha(0.5f);
    root.Get<Panel>()->SetAlpha(0.5f);
    const FlatBatch* batch = Drawn().at(0);
    // Each picture has four vertices: 0 to 3 belong to the first one, 4 to 7 to the second. The
    // alphas of widget and panel multiply, 0.5 * 0.5 = 0.25.
    EXPECT_EQ(batch->vertices.at(4).color, (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(batch->vertices.at(0).color, (Color{1, 1, 1, 0.25f}));
    view.object().SetLocalPosition({0, 200, 0});
    batch = Drawn().at(0);
    // The picture's first vertex is its lower left corner: half of 100 off the centre at (0, 200)
    // gives (-50, 150).
    EXPECT_LT(Distance(batch->vertices.at(4).position, {-50, 150, 0}), 0.01f);
    view.SetAlpha(0);
    // A widget with no alpha left gives no quad at all.
    EXPECT_THAT(Quads(Drawn()), ElementsAre(1));
    root.SetLocalPosition({3, 0, 0});
    // The vertices are in the panel's space, so a move of the panel shows in the place of the
    // batch.
    EXPECT_EQ(Drawn().at(0)->place.Translation(), Vec3(3, 0, 0));
}

TEST_F(PanelTest, ParticlesFitInBeforeAndBehindAWidget) {
    const auto a = Plain();
    TextureView& below = Picture(a, {0, 0});
    TextureView& target = Picture(a, {20, 0});
    TextureView& above = Picture(a, {40, 0});
    // There is no queue before the first drawing, hence 0. Asking also matters for what follows:
    // the widget then gets a batch of its own, though all three share a texture and would fit into
    // one.
    EXPECT_EQ(target.RenderQueue(), 0);
    EXPECT_THAT(Quads(Drawn()), ElementsAre(1, 1, 1));
    const int queue = target.RenderQueue();
    EXPECT_GE(queue, Material::kTransparent);
    // The results aren't needed. The asking is, and it has to come before the next drawing, which
    // gives these two their queues.
    below.RenderQueue();
    above.RenderQueue();
    Drawn();
    // The distance of more than one leaves at least one free queue on either side of the target
    // for something else to be drawn in.
    EXPECT_LT(below.RenderQueue(), target.RenderQueue() - 1);
    EXPECT_GT(above.RenderQueue(), target.RenderQueue() + 1);
}

TEST_F(PanelTest, AWidgetWithoutAPanelGetsOneAtItsRoot) {
    Object& stand = Object::New("stand");
    Widget& sign = Object::New("sign", &stand).Add<Widget>();
    EXPECT_EQ(sign.GetPanel(), nullptr);
    app.Step();
    ASSERT_NE(sign.GetPanel(), nullptr);
    // The panel goes to the topmost object above the widget, not to the widget itself.
    EXPECT_EQ(&sign.GetPanel()->object(), &stand);
}

TEST_F(PanelTest, AListWithinAListShowsWhatBothShow) {
    Object& outer = Object::New("outer", &root);
    Panel& window = outer.Add<Panel>();
    window.clips = true;
    window.SetSize(200, 200);
    Object& inner = Object::New("inner", &outer);
    inner.SetLocalPosition({50, 0, 0});
    Panel& list = inner.Add<Panel>();
    list.clips = true;
    list.SetSize(200, 100);
    Picture(Plain(), {0, 0}, 0, &inner);
    const FlatBatch* batch = Drawn().at(0);
    ASSERT_TRUE(batch->clip);
    // The clip area is in the inner panel's space. The outer window spans -100 to 100 and the
    // inner one -50 to 150, so -50 to 100 is left, which is -100 to 50 seen from the inner panel
    // at 50.
    EXPECT_NEAR(batch->clip->area.x, -100, 0.01);
    EXPECT_NEAR(batch->clip->area.width, 150, 0.01);
    EXPECT_NEAR(batch->clip->area.height, 100, 0.01);
    EXPECT_TRUE(list.Shows(root.ToWorld({90, 0, 0})));
    // 110 is within the inner window but beyond the outer one; below, 60 up is within the outer
    // one but beyond the inner.
    EXPECT_FALSE(list.Shows(root.ToWorld({110, 0, 0})));
    EXPECT_FALSE(list.Shows(root.ToWorld({0, 60, 0})));

    // Scrolled: the panel moves, what it shows stays.
    inner.SetLocalPosition({50, 40, 0});
    // The offset cancels the move, so the window still spans -50 to 50. Without it the window
    // would span -10 to 90 and both answers would turn round.
    list.clipOffset = {0, -40};
    EXPECT_TRUE(list.Shows(root.ToWorld({0, -49, 0})));
    EXPECT_FALSE(list.Shows(root.ToWorld({0, 51, 0})));
}

TEST_F(PanelTest, ALongListDrawsTheRowsInSight) {
    Object& rows = Object::New("rows", &root);
    Panel& panel = rows.Add<Panel>();
    panel.clips = true;
    panel.SetSize(200, 300);
    const auto texture = Plain();
    for (int i = 0; i < 200; ++i) Picture(texture, {0, float(-i) * 100}, 0, &rows);
    // Vertex 1 is at the upper edge, so the first row drawn, centred at 0, gives 50.
    const auto first = [&] { return Drawn().at(0)->vertices.at(1).position.y; };
    EXPECT_FLOAT_EQ(first(), 50);
    // A window of 300 has room for about three rows of 100. The limit allows some to spare but not
    // all 200.
    EXPECT_LT(Quads(Drawn()).at(0), 7u);
    rows.SetLocalPosition({0, 10000, 0});
    panel.clipOffset = {0, -10000};
    // The window now spans -10150 to -9850 in the panel's space. The tolerance of 100 lets the
    // first row drawn be one earlier or later.
    EXPECT_NEAR(first(), -9750, 100);
    EXPECT_LT(Quads(Drawn()).at(0), 7u);
}

TEST_F(PanelTest, AnAreaHoldsTheWindowWhereverThePanelMoves) {
    Widget& page = Make("page", {10, 20}, 300, 200);
    Object& content = Object::New("content", &page.object());
    Panel& panel = content.Add<Panel>();
    panel.clips = true;
    panel.area = page;
    content.SetLocalPosition({0, 500, 0});
    // The page's lower edge is at -100 in its own space, and the content lies 500 above the page's
    // middle, so the edge is at -600 from there.
    EXPECT_NEAR(panel.LocalRect().y, -600, 0.01);
    EXPECT_EQ(panel.Height(), 200);
    page.SetHeight(100);
    EXPECT_EQ(panel.Height(), 100);
}

TEST_F(PanelTest, ConstrainsAnObjectInside) {
    Widget& tip = Make("tip", {600, 0}, 200, 100);
    Make("tail", {0, 0}, 20, 20, &tip.object());
    const Panel& panel = *root.Get<Panel>();
    EXPECT_TRUE(panel.ConstrainInside(tip.object()));
    // The tip is 200 wide, so its right edge comes to 640, the edge of the root panel. The second
    // call finds nothing left to move and returns false.
    EXPECT_NEAR(tip.object().LocalPosition().x, 540, 0.01);
    EXPECT_FALSE(panel.ConstrainInside(tip.object()));
    // What is too large is centred.
    tip.SetSize(2000, 100);
    panel.ConstrainInside(tip.object());
    EXPECT_NEAR(tip.object().LocalPosition().x, 0, 0.01);
}

TEST_F(PanelTest, ContentSinksWithoutMoving) {
    TextureView& button = Picture(Plain(), {0, 0});
    TextureView& word = Picture(Plain(), {0, 0}, 0, &button.object());
    button.SetContentShift({0, -3});
    const std::vector<const FlatBatch*> drawn = Drawn();
    ASSERT_EQ(drawn.size(), 2u);
    EXPECT_FLOAT_EQ(drawn[0]->vertices[0].position.y, -50);
    // Only what lies on the button is drawn 3 lower. The button stays at -50, and so does the
    // word's own rectangle, which layout goes by.
    EXPECT_FLOAT_EQ(drawn[1]->vertices[0].position.y, -53);
    EXPECT_EQ(word.LocalRect().y, -50);
}

}  // namespace
