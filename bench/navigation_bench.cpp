// Ways over the station square's ground.
#include <benchmark/benchmark.h>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/app/application.h"
#include "engine/assets/resources.h"
#include "engine/models/model.h"
#include "engine/navigation/mesh_file.h"
#include "engine/navigation/mesh_maker.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/navigation.h"
#include "engine/navigation/navigation_surface.h"
#include "game/spots/place_ground.h"

using namespace engine;

namespace {

constexpr const char* kSquare = "world/places/station_square";
/// From the bus stop to the ticket machine, round the fountain.
constexpr Vec3 kFrom(-8, 0, -7), kTo(4.5f, 0.3f, 8);

// The mesh is made from the model on the first call and kept as text. That call needs a living
// application for its resources; later ones just return the text, even under another application.
const std::string& SquareFile() {
    static const std::string made = MakeNavigationMesh(game::GroundOf(*Resources::Instance().LoadModel(kSquare)));
    return made;
}
void AddSquare() {
    // Each application gets a surface of its own, read from the shared text.
    Object::New("Place").Add<NavigationSurface>().mesh = NavigationMesh::FromFile(SquareFile(), kSquare);
}

void PathAcrossTheSquare(benchmark::State& state) {
    Application app;
    AddSquare();
    // The surface gets one frame in the world before the first path is asked for.
    app.Step();
    for (auto _ : state) benchmark::DoNotOptimize(Navigation::Instance().Path(kFrom, kTo));
}
BENCHMARK(PathAcrossTheSquare);

void PathAcrossTheSquare_Bare(benchmark::State& state) {
    Application app;
    MeshFile file;
    // Reads the same text as the engine does, so that both versions search the same ground.
    ReadRecord(Json::Parse(SquareFile()), file);
    std::vector<unsigned char> data = file.MakeDetourData();
    dtNavMesh mesh;
    dtNavMeshQuery query;
    // With flags of 0 Detour doesn't take over the data: the vector keeps it and has to outlive
    // the mesh, which is why it is declared first.
    mesh.init(data.data(), int(data.size()), 0);
    query.init(&mesh, 2048);
    const dtQueryFilter filter;
    // How far from a point the nearest polygon is looked for, to each side: 1 along x and z, 2 in
    // height.
    const Vec3 reach(1, 2, 1);
    for (auto _ : state) {
        dtPolyRef from = 0, to = 0, polygons[256];
        Vec3 start, end, corners[256];
        int count = 0;
        // Detour wants three floats in a row, so this relies on a Vec3 holding x, y and z one
        // after the other and nothing else. The array of corners is passed on the same grounds.
        query.findNearestPoly(&kFrom.x, &reach.x, &filter, &from, &start.x);
        query.findNearestPoly(&kTo.x, &reach.x, &filter, &to, &end.x);
        query.findPath(from, to, &start.x, &end.x, &filter, polygons, &count, 256);
        // `count` goes in as the number of polygons and comes back as the number of corners. The
        // first is passed by value, so the two don't disturb each other.
        query.findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &count, 256);
        benchmark::DoNotOptimize(corners);
    }
}
BENCHMARK(PathAcrossTheSquare_Bare);

/// What a walker costs in a frame while others stand and walk about.
void PathThroughACrowd(benchmark::State& state) {
    Application app;
    AddSquare();
    for (int i = 0; i < 20; ++i) {
        Object& somebody = Object::New("somebody");
        // Sets them up in four rows of five, two apart: x goes from -6 to 2 and z from -7 to -1.
        // Number 7 stands at (-2, 0, -5).
        somebody.SetPosition({float(i % 5) * 2 - 6, 0, float(i / 5) * 2 - 7});
        // Ten agents and ten obstacles, taking turns, so that both kinds are spread over the
        // ground.
        if (i % 2)
            somebody.Add<NavAgent>();
        else
            somebody.Add<NavObstacle>();
    }
    // Gives the surface and the crowd a frame before paths are measured.
    app.Step();
    for (auto _ : state) benchmark::DoNotOptimize(Navigation::Instance().Path(kFrom, kTo));
}
BENCHMARK(PathThroughACrowd);

/// What a place adds to its loading.
void ReadTheSquaresGround(benchmark::State& state) {
    Application app;
    // Makes the text ahead of the loop, as making a mesh isn't part of loading a place.
    SquareFile();
    for (auto _ : state) benchmark::DoNotOptimize(NavigationMesh::FromFile(SquareFile(), kSquare));
}
BENCHMARK(ReadTheSquaresGround)->Unit(benchmark::kMillisecond);

}  // namespace
