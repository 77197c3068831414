/*
 * Draws small scenes into an off-screen window and compares single pixels with the colours they
 * should have. The fixture sets up a flat camera in which a metre is ten pixels; Add puts a mesh
 * into the world, Draw takes a picture and At reads a pixel of it by its place in the world.
 * Sheets and Covers feed flat batches straight to the renderer, without any widgets. The last
 * tests ask DrawChanged whether a new picture was needed at all, which depends on what was drawn
 * before, so there the order of the calls matters.
 */
#include "engine/render/renderer.h"

#include <deque>

#include "engine/app/window.h"
#include "engine/render/camera.h"
#include "engine/render/draw_queue.h"
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/screen_picture.h"
#include "engine/render/skybox.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"
#include "tests/support/engine_test.h"

using namespace engine;

namespace {

// Only full and empty channels, which come back from bytes exactly and can be compared with
// EXPECT_EQ.
constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1};

std::shared_ptr<Texture> Plain(const Color& color, Texture::Format format = Texture::Format::Rgba) {
    // Adding a half rounds to the nearest byte: 0.5 becomes 128 and not 127.
    const auto byte = [](float part) { return uint8_t(part * 255 + 0.5f); };
    std::vector<uint8_t> pixels{byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
    // A coverage texture has one byte for each pixel instead of four.
    if (format == Texture::Format::Coverage) pixels = {byte(color.a)};
    return Texture::FromPixels(1, 1, std::move(pixels), format);
}

/// A screen of 100 by 100 pixels, seen by a camera that shows 10 by 10 metres before black.
class RendererTest : public EngineTest {
public:
    RendererTest() {
        Object& object = Object::New("camera");
        object.SetPosition({0, 0, -10});
        camera = &object.Add<Camera>();
        camera->orthographic = true;
        // Half the height of the view, so 10 m fall on 100 pixels.
        camera->orthographicSize = 5;
        camera->clear = Camera::Clear::Color;
        camera->background = Color::Black();
    }

    MeshRenderer& Add(std::shared_ptr<Mesh> mesh, Vec3 position, const Color& color,
                      const std::string& shader = "unlit") {
        MeshRenderer& renderer = Object::New("thing").Add<MeshRenderer>();
        renderer.mesh = std::move(mesh);
        renderer.object().SetPosition(position);
        // Each thing gets a material of its own, so that colours don't spread to others.
        Material& material = renderer.OwnMaterial();
        material.shader = shader;
        material.Set("color", color);
        return renderer;
    }
    // At reads the picture taken here, so it has to be called again after each change.
    void Draw() { picture = window.TakePicture(); }
    /// At a place of the world's plane that the camera looks at.
    Color At(float x, float y) const {
        // Rows count from the top, so y is turned over: (-5, 5) is pixel (0, 0) and the middle is
        // (50, 50). Places have to stay within the picture, x below 5 and y above -5.
        const uint8_t* pixel = picture.At(int((x + 5) * 10), int((5 - y) * 10));
        return {float(pixel[0]) / 255.0f, float(pixel[1]) / 255.0f, float(pixel[2]) / 255.0f, 1};
    }

    // Made before the constructor's body runs, so the window already exists when the camera is
    // added.
    Window window{app, {.title = "test", .width = 100, .height = 100, .offScreen = true}};
    Camera* camera;
    Screenshot picture;
};

TEST_F(RendererTest, WhatIsNearerHidesWhatIsBehindIt) {
    Add(Mesh::Box({2, 2, 2}), {0, 0, 0}, kRed);
    // Added after the nearer box, so painting in the order of adding would hide the red one.
    Add(Mesh::Box({6, 6, 1}), {0, 0, 4}, kGreen);
    Add(Mesh::Box({1, 1, 1}), {4, 4, 0}, kBlue).object().SetLayer(Layers::kWater);
    // All layers but water, so the blue box must leave its corner black.
    camera->cullingMask = ~(1u << Layers::kWater);
    Draw();
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(2, 2), kGreen);
    EXPECT_EQ(At(4, 4), Color::Black());
}

TEST_F(RendererTest, BacksAreHiddenAlsoOfWhatIsMirrored) {
    Object& turned = Add(Mesh::Quad(2, 2), {-3, 0, 0}, kRed).object();
    turned.SetLocalEuler({0, 180, 0});
    // The mirroring turns the winding of its triangles around, but its front still faces the
    // camera, so it has to be seen.
    Add(Mesh::Quad(2, 2), {0, 0, 0}, kGreen).object().SetLocalScale({-1, 1, 1});
    MeshRenderer& both = Add(Mesh::Quad(2, 2), {3, 0, 0}, kBlue);
    both.object().SetLocalEuler({0, 180, 0});
    both.OwnMaterial().Set("doubleSided", 1.0f);
    Draw();
    EXPECT_EQ(At(-3, 0), Color::Black());
    EXPECT_EQ(At(0, 0), kGreen);
    EXPECT_EQ(At(3, 0), kBlue);
}

TEST_F(RendererTest, ThingsAreWhereTheyWereMovedHoweverLongAgo) {
    const auto mesh = Mesh::Quad(2, 2);
    mesh->bindPoses = {Matrix{}};
    // All four corners hang on the single bone, so the quad moves with the bone while its own
    // object stays at the origin.
    mesh->influences.assign(4, {{0, 0, 0, 0}, {1, 0, 0, 0}});
    Object& bone = Object::New("bone");
    Add(mesh, {}, kRed).bones = {bone};
    MeshRenderer& box = Add(Mesh::Box({1, 1, 1}), {0, 3, 0}, kGreen);
    Draw();
    EXPECT_EQ(At(0, 0), kRed);
    for (const float x : {2.0f, -3.0f}) {
        bone.SetPosition({x, 0, 0});
        box.object().SetPosition({x, 3, 0});
        // Several frames after each move, because data kept from earlier frames could bring the
        // old place back later on.
        for (int frame = 0; frame < 12; ++frame) {
            Draw();
            ASSERT_EQ(At(x, 0), kRed) << frame;
            ASSERT_EQ(At(x, 3), kGreen) << frame;
            ASSERT_EQ(At(0, 0), Color::Black()) << frame;
        }
        // Once nothing moves any more, no vertices may be worked out again.
        EXPECT_EQ(window.GetRenderer().LastFrame().movedVertices, 0);
    }
    box.OwnMaterial().Set("color", kBlue);
    Draw();
    EXPECT_EQ(At(-3, 3), kBlue);
    DestroyNow(&box.object());
    Draw();
    EXPECT_EQ(At(-3, 3), Color::Black());
    EXPECT_EQ(At(-3, 0), kRed);
}

TEST_F(RendererTest, WhatLooksAlikeIsDrawnByOneCall) {
    // Ten by ten boxes from the lower left to the upper right, with colours taking turns. The two
    // colours must not split the single draw call.
    for (int i = 0; i < 100; ++i)
        Add(Mesh::Box({0.5f, 0.5f, 0.5f}), {float(i % 10) - 4.5f, float(i / 10) - 4.5f, 0}, i % 2 ? kRed : kGreen);
    Draw();
    EXPECT_EQ(At(-4.5f, -4.5f), kGreen);
    EXPECT_EQ(At(4.5f, 4.5f), kRed);
    EXPECT_EQ(window.GetRenderer().LastFrame().drawCalls, 1);
}

TEST_F(RendererTest, AShadowGoesWithWhatCastsIt) {
    Light& sun = Object::New("sun").Add<Light>();
    // Tilted by 45 degrees, the light sinks one metre for each metre it goes forward.
    sun.object().SetLocalEuler({45, 0, 0});
    Object::New("ambient").Add<Light>().kind = Light::Kind::Ambient;
    Add(Mesh::Quad(10, 10), {0, 0, 2}, Color{0.5f, 0.5f, 0.5f, 1}, "lit");
    Draw();
    // Measured before there is a box, as the brightness that unshadowed places must match exactly.
    const float lit = At(-3, -1).r;
    // The light falls from above: the shadow lies as far below as the wall is behind.
    Object& box = Add(Mesh::Box({1, 1, 1}), {-3, 1, 0}, Color::White(), "lit").object();
    for (int frame = 0; frame < 12; ++frame) {
        Draw();
        ASSERT_LT(At(-3, -1).r, lit - 0.1f) << frame;
        ASSERT_EQ(At(3, -1).r, lit) << frame;
    }
    // The shadow has to leave its old place as well as appear at the new one.
    box.SetPosition({3, 1, 0});
    for (int frame = 0; frame < 12; ++frame) {
        Draw();
        ASSERT_EQ(At(-3, -1).r, lit) << frame;
        ASSERT_LT(At(3, -1).r, lit - 0.1f) << frame;
    }
    box.SetPosition({0, 1, 0});
    Draw();
    EXPECT_EQ(At(3, -1).r, lit);
    EXPECT_LT(At(0, -1).r, lit - 0.1f);
    MeshRenderer& renderer = *box.Get<MeshRenderer>();
    renderer.castsShadow = false;
    Draw();
    EXPECT_EQ(At(0, -1).r, lit);
    // Both are needed for a thing that is not seen itself but still darkens the wall.
    renderer.castsShadow = renderer.isOnlyShadow = true;
    Draw();
    EXPECT_LT(At(0, -1).r, lit - 0.1f);
    EXPECT_EQ(At(0, 1).r, lit) << "only the wall behind it is seen";
}

TEST_F(RendererTest, AShaderOfTheGamesOwnNameCallsItsPropertiesAsItLikes) {
    // Tells the renderer which properties hold the colour and the texture for this shader. The
    // blue set as "color" by Add is therefore not read.
    Surface::Add("paint", {.isDoubleSided = true, .color = "ink", .texture = "paper"});
    MeshRenderer& quad = Add(Mesh::Quad(4, 4), {}, kBlue, "paint");
    // Its back is seen, so the texture appears mirrored: the black left pixel shows on the right.
    quad.object().SetLocalEuler({0, 180, 0});
    Material& material = quad.OwnMaterial();
    material.Set("ink", kRed);
    material.Set("paper", Texture::FromPixels(2, 1, {0, 0, 0, 255, 255, 255, 255, 255}));
    Draw();
    EXPECT_EQ(At(1.5f, 0), Color::Black());
    EXPECT_EQ(At(-1.5f, 0), kRed);
    // An offset of 0.9 with a scale of 0 reads the same spot across the whole width, inside the
    // white pixel, so only the ink's red is left.
    material.SetPlacement("paper", {{0.9f, 0}, {0, 1}});
    Draw();
    EXPECT_EQ(At(1.5f, 0), kRed);
}

TEST_F(RendererTest, ASunShinesOnItsLayersOnly) {
    Light& sun = Object::New("sun").Add<Light>();
    // Only the quad on the water layer is lit. The other one stays black, as there is no other
    // light.
    sun.mask = 1u << Layers::kWater;
    Add(Mesh::Quad(2, 2), {-2, 0, 0}, Color::White(), "lit");
    Add(Mesh::Quad(2, 2), {2, 0, 0}, Color::White(), "lit").object().SetLayer(Layers::kWater);
    Draw();
    EXPECT_EQ(At(-2, 0), Color::Black());
    EXPECT_EQ(At(2, 0), Color::White());
}

class Sheets : public FlatSource {
public:
    // Known to the renderer for as long as it lives; the destructor takes it out again.
    Sheets() { Add(*this); }
    ~Sheets() override { Remove(*this); }
    void Collect(const Camera&, std::vector<const FlatBatch*>& out) override {
        // Hands out pointers to its own batches, which therefore have to stay where they are.
        for (const FlatBatch& batch : batches) out.push_back(&batch);
    }
    // The rectangle starts at its lower left corner. The corners run clockwise as the camera sees
    // them, and the texture's coordinates are the corner's own 0 or 1.
    FlatBatch& Quad(const Rect& at, const Color& color, std::shared_ptr<Texture> texture = nullptr) {
        FlatBatch& batch = batches.emplace_back();
        batch.texture = std::move(texture);
        batch.indices = {0, 1, 2, 0, 2, 3};
        for (const Vec2 c : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}})
            batch.vertices.push_back({{at.x + c.x * at.width, at.y + c.y * at.height, 0}, c, color});
        return batch;
    }
    // A deque leaves its elements in place when it grows. With a vector, the references returned
    // by Quad would break at the next call.
    std::deque<FlatBatch> batches;
};

TEST_F(RendererTest, FlatThingsBlendInTheirOrder) {
    Sheets sheets;
    sheets.Quad({-5, -5, 10, 10}, kRed).order = 1;
    sheets.Quad({-5, -5, 5, 10}, kGreen).order = 2;
    // Added third but with the lowest order, so the other two cover it completely.
    sheets.Quad({-5, -5, 10, 10}, kBlue).order = 0;
    // Half blue over red gives 0.5 of each; the overlay queue comes after the sheets above.
    sheets.Quad({0, 0, 5, 5}, Color{0, 0, 1, 0.5f}).queue = Material::kOverlay;
    // The texture's alpha alone counts for coverage.
    sheets.Quad({0, -5, 5, 5}, kGreen, Plain({0, 0, 0, 0.5f}, Texture::Format::Coverage)).queue = Material::kOverlay;
    Draw();
    EXPECT_EQ(At(-2, 0), kGreen);
    EXPECT_NEAR(At(2, 2).r, 0.5f, 0.01f);
    EXPECT_NEAR(At(2, 2).b, 0.5f, 0.01f);
    EXPECT_NEAR(At(2, -2).r, 0.5f, 0.01f);
    EXPECT_NEAR(At(2, -2).g, 0.5f, 0.01f);
}

TEST_F(RendererTest, AClipCutsWithSoftEdges) {
    Sheets sheets;
    FlatBatch& batch = sheets.Quad({-4, -4, 8, 8}, Color::White());
    // Moves the sheet to x = -3 to 5 but not the clip, which is measured in the world and stays at
    // -3 to 3.
    batch.place = Matrix::Place({1, 0, 0}, {}, Vec3::One());
    batch.clip = FlatBatch::Clip{.toClip = Matrix{}, .area = {-3, -2, 6, 4}, .softness = {2, 0}};
    Draw();
    EXPECT_EQ(At(0, 0), Color::White());
    EXPECT_EQ(At(0, 1.8f), Color::White());
    EXPECT_EQ(At(0, 2.2f), Color::Black());
    // One metre inside an edge that is two metres soft, so half of the white is left.
    EXPECT_NEAR(At(2, 0).r, 0.5f, 0.05f);
    EXPECT_EQ(At(3.2f, 0), Color::Black());
}

TEST_F(RendererTest, ATextureThatChangesIsShownAnew) {
    Sheets sheets;
    const auto texture = Texture::FromPixels(1, 2, {255, 0, 0, 255, 0, 0, 255, 255});
    // Without smoothing the two pixels don't mix, and each half of the sheet has one plain colour.
    texture->smooth = false;
    sheets.Quad({-5, -5, 10, 10}, Color::White(), texture);
    Draw();
    EXPECT_EQ(At(0, 3), kRed);
    EXPECT_EQ(At(0, -3), kBlue);
    const uint8_t green[] = {0, 255, 0, 255};
    // Replaces only the second row, which is the lower one; the red above has to stay.
    texture->Update(0, 1, 1, 1, green);
    Draw();
    EXPECT_EQ(At(0, 3), kRed);
    EXPECT_EQ(At(0, -3), kGreen);
    const uint8_t blue[] = {0, 0, 255, 255};
    texture->Update(0, 0, 1, 1, blue);
    // Many changes pile up before the next picture. The last round, 199, is odd and so leaves
    // blue.
    for (int i = 0; i < 200; ++i) texture->Update(0, 1, 1, 1, i % 2 ? blue : green);
    Draw();
    EXPECT_EQ(At(0, 3), kBlue);
    EXPECT_EQ(At(0, -3), kBlue);
}

TEST_F(RendererTest, ALargePhotoIsSmoothInASmallFrame) {
    TextureView& view = Object::New("photo").Add<TextureView>();
    // A unit is a tenth of the screen here, so that 8 by 8 units make 80 by 80 pixels.
    view.SetSize(8, 8);
    // The second size is very wide and very low, and its height is odd, so halving it again and
    // again doesn't work out evenly.
    for (const auto& [width, height] : {std::pair(512, 512), std::pair(8190, 31)}) {
        std::vector<uint8_t> pixels(size_t(width) * size_t(height) * 4, 255);
        // Each pixel has 4 bytes, so steps of 8 blacken every other one. Shrunk properly they
        // average to 0.5, while picking single pixels would give stripes.
        for (size_t i = 0; i < pixels.size(); i += 8) pixels[i] = pixels[i + 1] = pixels[i + 2] = 0;
        view.SetTexture(Texture::FromPixels(width, height, std::move(pixels)));
        // Lets the view take in its new texture before the picture is taken.
        app.Step();
        Draw();
        for (float x = -3; x < 3; x += 0.37f) EXPECT_NEAR(At(x, x / 2).r, 0.5f, 0.1f) << width << " at " << x;
    }
}

TEST_F(RendererTest, TheSkyStandsBehindEverythingInItsDirections) {
    // The sky is looked up by direction, so the test uses a view with perspective.
    camera->orthographic = false;
    camera->clear = Camera::Clear::Skybox;
    Skybox& sky = Object::New("sky").Add<Skybox>();
    sky.front = Plain(kRed);
    sky.right = Plain(kGreen);
    sky.up = Plain(kBlue);
    for (const auto& [euler, color] : {std::pair{Vec3{}, kRed}, {Vec3{0, 90, 0}, kGreen}, {Vec3{-90, 0, 0}, kBlue}}) {
        camera->object().SetLocalEuler(euler);
        Draw();
        EXPECT_EQ(At(0, 0), color);
    }
    camera->object().SetLocalEuler({});
    // Far away but 200 m wide, it still has to cover the sky in the middle.
    Add(Mesh::Quad(2, 2), {0, 0, 500}, kBlue).object().SetLocalScale({100, 100, 1});
    Draw();
    EXPECT_EQ(At(0, 0), kBlue);
}

TEST_F(RendererTest, ScreenPicturesLieOverAllCamerasAndKeepToTheirPlace) {
    Add(Mesh::Box({10, 10, 1}), {}, kRed);
    // The area is given in fractions of the screen.
    const auto add = [](const Rect& area, const Color& color, int order) {
        ScreenPicture& picture = Object::New("picture").Add<ScreenPicture>();
        picture.picture = Plain(color);
        picture.area = area;
        picture.aspect = 2;
        picture.order = order;
    };
    add({0.5f, 0, 0.5f, 1}, kGreen, 2);
    add({0.25f, 0, 0.5f, 1}, kBlue, 1);
    Draw();
    EXPECT_EQ(At(-4, 0), kRed);
    // Close to the upper edge, so the picture fills its area to the top although its shape is
    // another one. Where both overlap, the higher order wins.
    EXPECT_EQ(At(-1, 4), kBlue);
    EXPECT_EQ(At(1, -4), kGreen);
}

TEST_F(RendererTest, CamerasDrawOverEachOtherByDepth) {
    Add(Mesh::Box({4, 4, 1}), {}, kRed);
    Camera& second = Object::New("second").Add<Camera>();
    second.depth = 1;
    second.clear = Camera::Clear::Color;
    second.background = kGreen;
    // The upper half. As its mask is empty this camera draws just its background there, over half
    // of the red box.
    second.viewport = {0, 0.5f, 1, 0.5f};
    second.cullingMask = 0;
    Draw();
    EXPECT_EQ(At(0, 1), kGreen);
    EXPECT_EQ(At(0, -1), kRed);
}

/// Says that its sheets hide what is behind them, true or not.
class Covers : public Sheets {
public:
    void CollectCovers(const Camera&, std::vector<FlatCover>& out) override {
        for (const FlatBatch& batch : batches) {
            FlatCover& cover = out.emplace_back(FlatCover{{}, batch.queue});
            // The corners are taken as they were made, without the batch's place, so a cover
            // doesn't follow a sheet that is moved by it.
            for (size_t i = 0; i < 4; ++i) cover.corners[i] = batch.vertices[i].position;
        }
    }
};

TEST_F(RendererTest, NothingIsDrawnBehindWhatHidesIt) {
    Add(Mesh::Box({10, 10, 1}), {}, kRed);
    Camera& second = Object::New("second").Add<Camera>();
    second.orthographic = true;
    second.orthographicSize = 5;
    // This camera stands at z = 0, where the sheets lie too, so it has to see behind itself as
    // well.
    second.near = -10;
    second.depth = 1;
    // Clears only the depth, so the first camera's picture stays visible below.
    second.clear = Camera::Clear::Depth;
    second.cullingMask = 1u << Layers::kUI;
    Covers covers;
    // Glass that claims to be a wall shows what is left out.
    const auto add = [&](const Rect& at, const Color& color, int queue) {
        FlatBatch& batch = covers.Quad(at, color);
        batch.layer = Layers::kUI;
        batch.queue = queue;
    };
    add({-5, -5, 4, 10}, Color{0, 0, 0, 0}, Material::kTransparent + 2);
    Sheets sheets;
    for (const int queue : {Material::kTransparent, Material::kTransparent + 4}) {
        // One strip spans y = -3 to -1 and is drawn before the glass, the other 1 to 3 and is
        // drawn after it.
        FlatBatch& strip = sheets.Quad({-5, float(queue - Material::kTransparent) - 3, 10, 2}, kGreen);
        strip.layer = Layers::kUI;
        strip.queue = queue;
    }
    Draw();
    EXPECT_EQ(At(-3, 0), Color::Black()) << "the wall is behind it";
    EXPECT_EQ(At(-3, -2), Color::Black()) << "so is the lower strip";
    EXPECT_EQ(At(-3, 2), kGreen) << "the upper strip isn't";
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(0, -2), kGreen);
    // With everything drawn, the glass is clear and both the wall and the lower strip show
    // through. The black before came from leaving them out.
    window.GetRenderer().drawsHidden = true;
    Draw();
    EXPECT_EQ(At(-3, 0), kRed);
    EXPECT_EQ(At(-3, -2), kGreen);
}

TEST_F(RendererTest, WidgetsHideOnlyWhatDoesntShowThroughThem) {
    // Has to come before the first widget is used.
    RegisterWidgetTypes();
    Add(Mesh::Box({10, 10, 1}), {}, kRed);
    Object& screen = UiRoot::New("UI");
    const auto paper = [&] {
        Sprite& sprite = Object::New("paper", &screen).Add<Sprite>();
        sprite.object().SetLayer(Layers::kUI);
        // Larger than the screen, so that an unchanged sheet covers everything.
        sprite.SetSize(2000, 2000);
        sprite.SetSprite("white");
        return &sprite;
    };
    struct Case {
        const char* name;
        // Whether the sheet, once changed, may still keep things behind it from being drawn.
        bool hides;
        std::function<void(Sprite&)> change;
    };
    const Case cases[] = {
        {"a sheet over everything", true, [](Sprite&) {}},
        {"tinted glass", false, [](Sprite& sprite) { sprite.SetColor({0, 0, 1, 0.5f}); }},
        {"a page that fades", false, [](Sprite& sprite) { sprite.GetPanel()->SetAlpha(0.9f); }},
        {"a sheet askew", false, [](Sprite& sprite) { sprite.object().SetLocalEuler({0, 0, 3}); }},
        {"round corners", false,
         [](Sprite& sprite) {
             sprite.SetSprite("page");
             sprite.SetSize(960, 960);
         }},
        {"a sheet that is half filled", false,
         [](Sprite& sprite) {
             sprite.SetMode(Sprite::Mode::Filled);
             sprite.SetFillAmount(0.5f);
         }},
        {"a list with soft edges", false,
         [](Sprite& sprite) {
             sprite.GetPanel()->clips = true;
             sprite.GetPanel()->softness = {40, 40};
         }},
        {"a thing before the page", false,
         [&](Sprite&) { Add(Mesh::Box({0.5f, 0.5f, 0.5f}), {0, 0, -2}, kGreen).object().SetLayer(Layers::kUI); }},
    };
    camera->cullingMask = ~(1u << Layers::kUI);
    // The box added by the last case stays in the world, so that case must remain the last.
    for (const Case& tried : cases) {
        Sprite* sprite = paper();
        app.Step();
        tried.change(*sprite);
        app.Step();
        Draw();
        // A copy, since the next Draw writes over the picture.
        const Screenshot seen = picture;
        const int calls = window.GetRenderer().LastFrame().drawCalls;
        window.GetRenderer().drawsHidden = true;
        Draw();
        // The main rule: leaving hidden things out must not change a single pixel.
        EXPECT_EQ(seen.pixels, picture.pixels) << tried.name;
        // Fewer calls than with everything drawn means that something was left out.
        EXPECT_EQ(calls < window.GetRenderer().LastFrame().drawCalls, tried.hides) << tried.name;
        window.GetRenderer().drawsHidden = false;
        // The panel outlives the sprite, so its changes are undone by hand for the next case.
        sprite->GetPanel()->SetAlpha(1);
        sprite->GetPanel()->clips = false;
        DestroyNow(&sprite->object());
    }
}

TEST_F(RendererTest, AScreenGetsAPictureOnlyWhenItIsAnother) {
    Sheets sheets;
    const auto texture = Texture::FromPixels(2, 2, std::vector<uint8_t>(16, 255));
    FlatBatch& sheet = sheets.Quad({-5, -5, 10, 10}, kRed, texture);
    Renderer& renderer = window.GetRenderer();
    // The first one uploads the texture, which counts as a change.
    for (int i = 0; i < 3; ++i) renderer.DrawChanged();
    // Nothing has changed since the last call, so no new picture is due.
    EXPECT_FALSE(renderer.DrawChanged());
    const uint8_t blue[] = {0, 0, 255, 255};
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a colour", [&] { sheet.vertices[2].color.g = 1; }},
        {"a place", [&] { sheet.place = Matrix::Place({1, 0, 0}, {}, Vec3::One()); }},
        {"part of a texture", [&] { texture->Update(0, 0, 1, 1, blue); }},
        {"another texture", [&] { sheet.texture = Plain(kGreen); }},
        {"the camera", [&] { camera->orthographicSize = 4; }},
        {"the background", [&] { camera->background = kBlue; }},
        {"the screen's size", [&] { window.Resize(90, 100); }},
        {"a picture over all", [&] { Object::New("picture").Add<ScreenPicture>().picture = Plain(kRed); }},
        {"what the window asks for", [&] { renderer.Forget(); }},
    };
    for (const auto& [name, change] : changes) {
        change();
        EXPECT_TRUE(renderer.DrawChanged()) << name;
        // A picture for somebody else is none for the screen.
        Draw();
        // Two calls whose answers don't count, since an upload may still make a difference after
        // the change. The third has to be quiet.
        renderer.DrawChanged();
        renderer.DrawChanged();
        EXPECT_FALSE(renderer.DrawChanged()) << name;
    }
    Add(Mesh::Box({1, 1, 1}), {}, kGreen);
    // A mesh in view makes each call draw, even though nothing in the scene moves.
    for (int i = 0; i < 4; ++i) EXPECT_TRUE(renderer.DrawChanged());
}

TEST_F(RendererTest, WhatMovesBehindAPageIsNoOtherPicture) {
    Covers covers;
    // The page covers x = -5 to 3, and its queue puts it before the sheet until the sheet's own
    // queue is raised.
    covers.Quad({-5, -5, 8, 10}, kRed).queue = Material::kTransparent + 4;
    Sheets sheets;
    FlatBatch& sheet = sheets.Quad({-2, -2, 4, 4}, kGreen);
    Renderer& renderer = window.GetRenderer();
    for (int i = 0; i < 3; ++i) renderer.DrawChanged();
    struct Case {
        const char* name;
        float x;
        int queue;
        // The expected answer depends on the case before it: going back behind the page counts as
        // a change, because the part that was seen disappears. The order of the cases must stay.
        bool isSeen;
    };
    for (const Case& tried : {Case{"behind the page", -1, Material::kTransparent, false},
                              {"half out", 2, Material::kTransparent, true},
                              {"half in again", 1.5f, Material::kTransparent, true},
                              {"behind it again", 0, Material::kTransparent, true},
                              {"somewhere else there", 0.5f, Material::kTransparent, false},
                              {"before it", 0.5f, Material::kTransparent + 6, true},
                              {"somewhere else before it", 0, Material::kTransparent + 6, true}}) {
        // The sheet is 4 m wide, so at 0.5 it ends at 2.5, still behind the page, while at 1.5 it
        // ends at 3.5 and sticks out.
        sheet.place = Matrix::Place({tried.x, 0, 0}, {}, Vec3::One());
        sheet.queue = tried.queue;
        EXPECT_EQ(renderer.DrawChanged(), tried.isSeen) << tried.name;
        EXPECT_FALSE(renderer.DrawChanged()) << tried.name;
    }
    // Behind a page over the whole screen, a picture isn't even uploaded.
    covers.Quad({-5, -5, 10, 10}, kBlue).queue = Material::kTransparent + 8;
    sheets.Quad({-5, -5, 10, 10}, kGreen, Plain(kGreen));
    EXPECT_TRUE(renderer.DrawChanged());
    // Already quiet at the second call. An upload of the green texture would have counted as one
    // more change.
    EXPECT_FALSE(renderer.DrawChanged());
}

TEST_F(RendererTest, WhatMovesOutOfSightIsNoOtherPicture) {
    Sheets sheets;
    FlatBatch& sheet = sheets.Quad({-1, -1, 2, 2}, kGreen);
    const FlatBatch::Clip clip{.toClip = Matrix{}, .area = {-3, -2, 6, 4}, .softness = {}};
    Renderer& renderer = window.GetRenderer();
    struct Case {
        const char* name;
        Vec3 at;
        bool isClipped;
        // Compared with the case before: leaving the view is a change, moving on outside it is
        // none.
        bool isAnother;
    };
    // Both cameras show the same of the plane that the sheet lies in.
    camera->fieldOfView = 2 * std::atan(0.5f) / kDegreesToRadians;
    // At the camera's distance of 10 m this angle shows 5 m to each side, just like the flat view,
    // so the same cases fit both.
    for (const bool isFlat : {true, false}) {
        camera->orthographic = isFlat;
        sheet.place = {};
        // The last cases of the first round leave a clip behind, which would cut the sheet in the
        // second.
        sheet.clip.reset();
        for (int i = 0; i < 3; ++i) renderer.DrawChanged();
        for (const Case& tried : {Case{"half out", {5, 0, 0}, false, true},
                                  {"out", {6.5f, 0, 0}, false, true},
                                  {"farther out", {8, 0, 0}, false, false},
                                  {"above", {0, 7, 0}, false, false},
                                  {"behind the eye", {0, 0, -20}, false, false},
                                  {"a corner", {-5.5f, -5.5f, 0}, false, true},
                                  {"in a list", {3, 0, 0}, true, true},
                                  {"scrolled out of it", {0, 3.5f, 0}, true, true},
                                  {"farther", {0, 3.8f, 0}, true, false}}) {
            sheet.place = Matrix::Place(tried.at, {}, Vec3::One());
            // Never taken off again within a round, so the cases with a clip have to stand at the
            // end. At 3.5 the sheet begins at 2.5, above the clip's edge at 2.
            if (tried.isClipped) sheet.clip = clip;
            EXPECT_EQ(renderer.DrawChanged(), tried.isAnother) << tried.name << isFlat;
            EXPECT_FALSE(renderer.DrawChanged()) << tried.name << isFlat;
        }
    }
}

}  // namespace
