// What a frame costs at 1280 by 720. A sixtieth of a second is 16.7 ms.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/app/window.h"
#include "engine/assets/resources.h"
#include "engine/models/space_types.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh.h"
#include "engine/render/render_types.h"
#include "engine/render/renderer.h"
#include "engine/scene/world.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget_types.h"

using namespace engine;

namespace {

// The application, window and registered types that the benchmarks here share. Each makes a Stage
// first, fills the world, and calls Measure last. The order of the two members matters: the window
// is built from the application and must go before it.
struct Stage {
    Application app;
    Window window{app, {.title = "bench", .width = 1280, .height = 720, .offScreen = true}};

    Stage() {
        Resources::Instance();
        RegisterRenderTypes();
        RegisterSpaceTypes();
        RegisterWidgetTypes();
    }
    // Runs untimed frames, then timed ones. The counters are those of the last frame, not a mean,
    // so they suit a scene that changes little.
    void Measure(benchmark::State& state) {
        const auto frame = [&] {
            app.Step(1.0 / 60);
            window.GetRenderer().Draw();
            // Waits until the drawing is done; otherwise a round could end with commands merely
            // handed to the driver.
            glFinish();
        };
        // Twenty frames outside the count, for work that only the first ones have.
        for (int i = 0; i < 20; ++i) frame();
        for (auto _ : state) frame();
        const Renderer::Counts& counts = window.GetRenderer().LastFrame();
        state.counters["calls"] = counts.drawCalls;
        state.counters["triangles"] = counts.triangles;
        state.counters["moved"] = counts.movedVertices;
    }
};

// Makes 100 labels and 100 sprites, taking turns, so that neighbours are of different kinds.
void AddWidgets() {
    Object& root = UiRoot::New("UI");
    for (int i = 0; i < 200; ++i) {
        Object& object = Object::New("widget", &root);
        object.SetLayer(Layers::kUI);
        // Ten rows of twenty: the first widget is at (-590, -320) and the last, 199, at (588,
        // 310).
        object.SetLocalPosition({float(i % 20) * 62 - 590, float(i / 20) * 70 - 320, 0});
        if (i % 2) {
            Label& label = object.Add<Label>();
            label.SetSize(60, 60);
            label.SetFontSize(24);
            label.SetDepth(2);
            label.SetText("word");
        } else {
            Sprite& sprite = object.Add<Sprite>();
            sprite.SetSize(110, 60);
            sprite.SetSprite("card");
        }
    }
}

// The hundred meshes are one wide box as the ground and 99 smaller ones on it, seen together with
// the 200 widgets.
void Widgets200AndMeshes100(benchmark::State& state) {
    Stage stage;
    AddWidgets();
    Object& eye = Object::New("camera");
    eye.SetPosition({0, 6, -14});
    eye.SetLocalEuler({20, 0, 0});
    eye.Add<Camera>().clear = Camera::Clear::Color;
    Object& sun = Object::New("sun");
    sun.SetLocalEuler({36, 40, 0});
    sun.Add<Light>().strength = 1.4f;
    Object::New("sky").Add<Light>().kind = Light::Kind::Sky;
    const auto add = [](Vec3 position, Vec3 size) {
        MeshRenderer& renderer = Object::New("box").Add<MeshRenderer>();
        renderer.mesh = Mesh::Box(size);
        renderer.object().SetPosition(position);
    };
    add({0, -0.5f, 0}, {40, 1, 40});
    // Nine rows of eleven, x from -8 to 8 and z from -5 to 11. The height 0.6 is half of a box's
    // 1.2, which puts its foot on the ground's top at 0.
    for (int i = 0; i < 99; ++i) add({float(i % 11) * 1.6f - 8, 0.6f, float(i / 11) * 2.0f - 5}, {1, 1.2f, 1});
    stage.Measure(state);
}
BENCHMARK(Widgets200AndMeshes100)->Unit(benchmark::kMillisecond)->UseRealTime();

void PlaceWithPeople(benchmark::State& state) {
    Stage stage;
    if (state.range(0)) AddWidgets();
    const auto scene = World::Instance().LoadAdditive("DemoPlace");
    stage.Measure(state);
}
// The run with 1 less the run with 0 is what the widgets add to the same place.
BENCHMARK(PlaceWithPeople)->ArgName("widgets")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

/// What lies behind an opaque page is left out.
void PageOverPlace(benchmark::State& state, bool drawsHidden) {
    Stage stage;
    const auto scene = World::Instance().LoadAdditive("DemoPlace");
    Object& object = Object::New("page", &UiRoot::New("UI"));
    object.SetLayer(Layers::kUI);
    Sprite& page = object.Add<Sprite>();
    page.SetSize(1000, 640);
    page.SetSprite("page");
    // Set before Measure, so the untimed frames run in the same way as the timed ones. With true,
    // what the page covers is drawn as well.
    stage.window.GetRenderer().drawsHidden = drawsHidden;
    stage.Measure(state);
}
// The case name is left empty, so Name gives the whole name; otherwise it would end in a slash.
BENCHMARK_CAPTURE(PageOverPlace, , false)->Name("PageOverPlace")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(PageOverPlace, , true)->Name("PageOverPlace_Bare")->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
