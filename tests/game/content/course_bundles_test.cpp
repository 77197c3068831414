/*
 * Checks the generated course itself and the way BundleManager brings it into the game. The first
 * tests open the packed files directly and compare them with the manifest, then follow the sheets'
 * references to places, things, voices and faces. The later ones start whole runs of the game over
 * a data folder that outlasts them: one run downloads from a local server, the next has to manage
 * with what was stored. The last one loads a place that needs no server at all.
 */
#include <filesystem>
#include <unordered_set>

#include "engine/audio/audio_types.h"
#include "engine/core/clock.h"
#include "engine/models/model_view.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/env_model.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

/// The sample course as it was packed for this build.
class CourseBundlesTest : public GameTest {
public:
    std::string PathOf(const ContentManifest::BundleJSON& record) const {
        return Files::Instance().Generated() + "/downloads/" + ContentManifest::platformString() + "/" + record.file;
    }
    // Bundles that ship with the game lie in another folder and aren't looked up in the manifest.
    // Any other name has to be in it, since the result of Find is dereferenced at once.
    std::shared_ptr<Bundle> Open(const std::string& name) const {
        const std::string id = name + ".bundle";
        return Bundle::Open(BundleManager::IsStreamingAssetsBundle(id) ? Files::Instance().Generated() + "/bundles/" + id
                                                                       : PathOf(*manifest.bundles.Find(id)));
    }

    const ContentManifest::ManifestData& manifest = *ContentManifest::Instance().manifest();
};

TEST_F(CourseBundlesTest, TheManifestDescribesEachFile) {
    std::string all;
    for (const auto& [id, record] : manifest.bundles) {
        const std::string bytes = Files::Read(PathOf(record)).value_or("");
        EXPECT_EQ(Files::Md5(bytes), record.md5) << id;
        EXPECT_EQ(int64_t(bytes.size()), record.size) << id;
        // Collects the bytes in the manifest's own order, which therefore has to be the order
        // inside the package, or its digest below wouldn't fit.
        all += bytes;
    }
    ASSERT_THAT(manifest.packages, SizeIs(1));
    const auto& package = manifest.packages.begin()->second;
    EXPECT_EQ(package.bundles.size(), manifest.bundles.size());
    EXPECT_EQ(Files::Md5(all), package.md5);
    EXPECT_EQ(Files::Read(PathOf(package)), all);
}

TEST_F(CourseBundlesTest, EachActivityHasItsPlaceItsThingsAndAllItsVoices) {
    RegisterRenderTypes();
    RegisterSpaceTypes();
    const auto namesIn = [](const Bundle& bundle) {
        return std::unordered_set<std::string>(bundle.Names().begin(), bundle.Names().end());
    };
    const auto sheets = Open("sheets");
    const auto faces = namesIn(*Open("face_animations"));
    const Json objectives = Json::Parse(*sheets->Load<std::string>("config/objectives"));
    size_t lines = 0;
    for (const Json& activity : objectives["activities"].Items()) {
        const std::string id = activity["id"].Text();
        SCOPED_TRACE(id);
        ASSERT_TRUE(manifest.bundles.Has(id + ".bundle"));
        const auto voices = namesIn(*Open(id));
        std::string name;
        // Finds the sheet that belongs to the activity. Without a matching row the name stays
        // empty, no sheet is loaded, and the assertion below ends the test.
        for (const Json& row : objectives["adventure_activities"].Items())
            if (row["id"].Text() == id) name = row["json_data_sheet"].Text();
        const auto text = sheets->Load<std::string>("config/" + name);
        ASSERT_TRUE(text);
        const Json sheet = Json::Parse(*text);
        for (const Json& row : sheet["Config"].Items())
            if (row["id"].Text() == "level_url")
                EXPECT_THAT(Open(std::filesystem::path(row["value"].Text()).filename())->ScenePaths(), SizeIs(1));
        for (const Json& row : sheet["ScriptItems"].Items()) {
            // The last part of the address names both the bundle and the template inside it.
            const std::string thing = std::filesystem::path(row["pack_url"].Text()).filename();
            EXPECT_TRUE(Open(thing)->Load<Template>(thing)->Original().Get<ModelView>()->model) << thing;
        }
        for (const Json& row : sheet["ScriptContent"].Items())
            for (const auto& [column, cell] : row.Members()) {
                // Only filled cells in columns that begin with audio_IL name a recording, and each
                // of them needs a voice and a face animation under the same name.
                if (!column.starts_with("audio_IL") || cell.Text().empty()) continue;
                ++lines;
                EXPECT_TRUE(voices.contains("assets/media/voice/en/adventure/" + cell.Text() + ".ogg")) << cell.Text();
                EXPECT_TRUE(faces.contains("assets/media/animation/en/adventure/" + cell.Text() + ".txt"))
                    << cell.Text();
            }
    }
    // The checks above sit in loops that would pass without a word on empty sheets, so enough
    // lines have to have been seen.
    EXPECT_GT(lines, 100);
}

/// One run of the game in a data folder that outlasts it.
struct Playing : GameTest {
    // Playing is created by hand and not run as a test; without this override it would be abstract
    // and no object could be made.
    void TestBody() override {}
    explicit Playing(const std::string& data) {
        Files::Instance().SetPersistent(data);
        Clock::Instance().SetWallClock(DateTime::From({2026, 5, 1}));
    }
    BundleManager& bundles = BundleManager::Instance();
};

TEST(CourseTest, AnyWebServerCanOfferItAndItIsFetchedOnce) {
    const TemporaryFolder data;
    std::vector<std::string> names;
    {
        Playing first(data.Path());
        HttpServer server;
        server.Serve(Files::Instance().Generated() + "/downloads/");
        first.bundles.SetSourceAssetBundleURL(server.Address("/" + ContentManifest::platformString()));
        for (const auto& [name, record] : ContentManifest::Instance().manifest()->bundles) {
            // Nobody fetches what ships with the game.
            EXPECT_FALSE(BundleManager::IsStreamingAssetsBundle(name)) << name;
            names.push_back(name);
        }
        first.bundles.Initialize();
        const auto isHere = [&](const std::string& name) {
            return first.bundles.IsBundleCached(BundleManager::GetMD5Name(name));
        };
        StepUntil(first.app, [&] { return std::ranges::all_of(names, isHere); }, 60, 0.1);
        EXPECT_THAT(first.TakeLog(LogLevel::Warning), IsEmpty());
    }
    // The first run and its server ended with the block above. None of these names ships with the
    // game, so each bundle has to come from the data folder.
    Playing second(data.Path());
    second.bundles.SetSourceAssetBundleURL("http://127.0.0.1:1/");
    second.bundles.Initialize();
    for (const std::string& name : names) EXPECT_TRUE(second.bundles.GetBundle(name)) << name;
    EXPECT_THAT(second.bundles.DownloadQueue(), IsEmpty());
}

TEST(CourseTest, WhatAnotherVersionLeftGoesAndNothingElse) {
    const TemporaryFolder data, built;
    std::string old;
    {
        Playing before(data.Path());
        old = BundleManager::GetMD5Name("park.bundle");
    }
    // Only the first file is a stored bundle under its old name. The others merely resemble one,
    // by a longer ending, a missing digest or an unknown name, and have to stay.
    for (const std::string& file : {old, old + ".txt", std::string("park.bundle"), std::string("songs.1.bundle")})
        Files::Write(data / file, "some bytes");
    Files::Write(built / "manifest.json",
                 R"({"bundles": {"park.bundle": {"id": "park.bundle", "file": "park.00c0ffee.bundle"}}})");
    Playing now(data.Path());
    // The new manifest gives park another file name, so the stored copy no longer counts and the
    // bundle is queued again. It has to be in place before Initialize, which does the sorting out.
    Files::Instance().SetBuiltIn(built.Path());
    now.bundles.Initialize();
    EXPECT_THAT(Files::List(data.Path()), UnorderedElementsAre(old + ".txt", "park.bundle", "songs.1.bundle"));
    EXPECT_THAT(now.bundles.DownloadQueue(), ElementsAre("park.bundle"));
}

TEST_F(CourseBundlesTest, APlaceComesWithoutAnyServer) {
    RegisterRenderTypes();
    RegisterSpaceTypes();
    RegisterAudioTypes();
    EnvModel::Instance();
    Clock::Instance().SetWallClock(DateTime::From({2026, 5, 1}));
    BundleManager& bundles = BundleManager::Instance();
    // No server was started and no source address set, so the place can come only from what ships
    // with the game.
    const auto park = bundles.GetBundleAsync("park");
    StepUntil(app, [&] { return park.IsDone(); }, 60, 0.1);
    ASSERT_TRUE(park.Get());
    World::Instance().LoadSingle(park.Get()->ScenePaths().at(0)).Drop();
    app.Step();
    EXPECT_TRUE(World::Instance().FindByName("actorPosition__player_start"));
    EXPECT_TRUE(World::Instance().FindWithTag("MainCamera"));
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

}  // namespace
