/*
 * Checks how pictures, sounds and bundles are shared and let go. The texture pool and the asset
 * manager count their users and drop a thing with the last of them, while the audio manager swaps
 * one activity's voices for the next. The tests write small bundles to disk or serve them from a
 * local HTTP server, then use the managers' singletons. Many steps depend on order, since a count
 * or the current activity decides what the next call does.
 */
#include "engine/render/texture.h"
#include "game/adventure/adv_model.h"
#include "game/content/bundles/asset_manager.h"
#include "game/content/bundles/audio_manager.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/content/bundles/checked_files.h"
#include "game/content/bundles/texture_pool_service.h"
#include "game/content/downloads/content_manifest.h"
#include "tests/support/bundle_files.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/picture_files.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PoolsTest : public GameTest {
public:
    // From here on, what the game finds as built-in files comes from this folder, so a test
    // decides what was shipped. Bundles on the device go to the other folder.
    PoolsTest() { Files::Instance().SetBuiltIn(shipped.Path()); }

    /// An activity's lines, as they lie on the device.
    void AddVoices(const std::string& activity, const std::vector<std::string>& lines) {
        std::vector<std::pair<std::string, std::string>> files;
        // The lines share one real sound file, so that a clip can be decoded. Tests tell them
        // apart by name.
        for (const std::string& line : lines)
            files.emplace_back("assets/media/voice/en/adventure/" + line + ".ogg",
                               *Files::Read(SOURCE_DIR "/assets/sound/effects/tap.ogg"));
        WriteBundle(folder / (activity + ".bundle"), files);
    }

    TemporaryFolder shipped;
};

TEST_F(PoolsTest, APictureIsThereOnceForAllWhoShowItAndGoesWithTheLast) {
    // Two pixels, red and green, with four bytes each. The width of 2 is checked after the second
    // load.
    const std::string png = PngOf(2, 1, {255, 0, 0, 255, 0, 255, 0, 255});
    WriteBundle(shipped / "bundles/images.bundle", {{"things/cup.png", png}});
    Files::Write(shipped / "icons/map.png", png);
    auto& pool = TexturePoolService::Instance();
    const auto get = [&](const char* path) { return pool.GetTexture(path).Get(); };

    // A weak pointer watches the picture without keeping it alive. The two calls, with and without
    // the ending, count as two users. The release by picture leaves one, and the release by path
    // takes the last.
    std::weak_ptr<Texture> cup = get("things/cup.png");
    ASSERT_FALSE(cup.expired());
    EXPECT_EQ(get("things/cup"), cup.lock());
    pool.Release(cup.lock());
    EXPECT_FALSE(cup.expired());
    pool.Release("things/cup.png");
    EXPECT_TRUE(cup.expired());
    cup = get("things/cup");
    EXPECT_EQ(cup.lock()->Width(), 2) << "it is loaded anew";
    EXPECT_EQ(get("Cup"), cup.lock()) << "another path to the same picture";
    // Two users again, one by "things/cup" and one by "Cup", so it takes two releases.
    for (int i = 0; i < 2; ++i) pool.Release(cup.lock());
    EXPECT_TRUE(cup.expired());

    // The file exists, but loose and not in a bundle, so GetTexture doesn't find it while
    // GetLocalTexture does. A miss gives null and logs no error.
    EXPECT_EQ(get("icons/map"), nullptr) << "it is no picture of the content";
    EXPECT_EQ(get("things/cap"), nullptr);
    EXPECT_EQ(get(""), nullptr);
    const auto map = pool.GetLocalTexture("icons/map");
    ASSERT_TRUE(map);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    // The message names the path without its ending, the form under which the pool keeps its
    // pictures.
    pool.Release("things/cap.png");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Trying to free a url that is not registered: things/cap"));
}

TEST_F(PoolsTest, AnActivityBringsItsVoicesAndTheLastOnesGo) {
    AddVoices("adv_park", {"maya_hello"});
    AddVoices("adv_job", {"kenji_welcome"});
    BundleManager::Instance().Initialize();
    auto& audio = AudioManager::Instance();
    std::vector<std::string> ready;
    audio.OnAudioReady.Add(Callback<void(const std::string&)>::Of([&](const std::string& id) { ready.push_back(id); }));

    // Readiness is judged by the activity the model names. adv_park is loaded and reported to the
    // listeners, yet the audio isn't ready while the model says adv_job.
    AdvModel::Instance().id = "adv_job";
    audio.LoadAsync("adv_park").Drop();
    EXPECT_FALSE(audio.IsAudioReady());
    const auto hello = audio.LoadAudioClipAsync("maya_hello");
    ASSERT_TRUE(hello);
    const BundleManager::BundlePtr park = BundleManager::Instance().GetBundle("adv_park");

    // The new activity closes the bundle of the old one, so maya_hello can't be loaded any more. A
    // line may be asked for by its name or by its full path without the ending.
    audio.LoadAsync("adv_job").Drop();
    EXPECT_TRUE(audio.IsAudioReady());
    EXPECT_FALSE(park->IsOpen());
    EXPECT_EQ(audio.LoadAudioClipAsync("maya_hello"), nullptr);
    EXPECT_TRUE(audio.LoadAudioClipAsync("assets/media/voice/en/adventure/kenji_welcome"));
    EXPECT_EQ(audio.LoadAudioClipAsync(""), nullptr);

    // The clip got earlier still gives its samples though its bundle is closed. Unloading drops
    // the samples but leaves the object to those who hold it.
    hello->Samples();
    AudioManager::UnloadAudioClip("voice", hello);
    EXPECT_FALSE(hello->HasSamples());
    // Loading the activity that is already there tells the listeners once more, hence adv_job
    // twice in the list.
    audio.LoadAsync("adv_job").Drop();
    EXPECT_THAT(ready, ElementsAre("adv_park", "adv_job", "adv_job"));

    // The last one's lines go, and these aren't on the device yet.
    AdvModel::Instance().id = "adv_pond";
    audio.LoadAsync("adv_pond").Drop();
    EXPECT_FALSE(audio.IsAudioReady());
}

TEST_F(PoolsTest, VoicesThatComeTooLateSilenceNobody) {
    AddVoices("adv_park", {"maya_hello"});
    // The bundle is written just to get its bytes, then removed, so that the activity has to come
    // from the server, which answers late.
    const std::string park = *Files::Read(folder / "adv_park.bundle");
    Files::Remove(folder / "adv_park.bundle");
    AddVoices("adv_job", {"kenji_welcome"});
    HttpServer server;
    server.On("/win/adv_park.bundle", {.body = park, .delay = 0.05});
    BundleManager& bundles = BundleManager::Instance();
    bundles.SetSourceAssetBundleURL(server.Address("/win"));
    bundles.Initialize();
    auto& audio = AudioManager::Instance();

    const auto late = audio.LoadAsync("adv_park");
    EXPECT_FALSE(late.IsDone());
    AdvModel::Instance().id = "adv_job";
    // The second activity takes over while the first is still on its way. When the first arrives
    // it is kept on disk but not opened, and the voices of adv_job stay.
    audio.LoadAsync("adv_job").Drop();
    StepUntil(app, [&] { return late.IsDone(); }, 60, 0.1);
    EXPECT_TRUE(bundles.IsBundleCached("adv_park.bundle")) << "it has come";
    EXPECT_FALSE(bundles.IsAssetBundleDownloaded("adv_park.bundle")) << "and nobody holds it";
    EXPECT_TRUE(audio.IsAudioReady());
    EXPECT_TRUE(audio.LoadAudioClipAsync("kenji_welcome"));
}

TEST_F(PoolsTest, ALineIsFoundWithoutLoadingTheActivityFirst) {
    AddVoices("adv_job_pronun", {"kenji_welcome"});
    BundleManager::Instance().Initialize();
    // Nothing is loaded beforehand: the clip is looked for in the bundle of the activity that this
    // global names.
    globals.Set("runtime.pronunciation.activity", "adv_job_pronun");
    EXPECT_TRUE(AudioManager::Instance().LoadAudioClipAsync("kenji_welcome"));
}

TEST_F(PoolsTest, FurtherBundlesGoWithClean) {
    WriteBundle(folder / "songs.bundle", {{"assets/media/animation/en/adventure/la.txt", "0 1 AA"}});
    BundleManager::Instance().Initialize();
    auto& audio = AudioManager::Instance();
    audio.LoadBundle("songs");
    // A lip sync text comes back as it is in the bundle, and one that is missing as an empty
    // string, without a failure.
    EXPECT_EQ(AudioManager::LoadLipSyncAnimationAsync("songs", "la"), "0 1 AA");
    EXPECT_EQ(AudioManager::LoadLipSyncAnimationAsync("songs", "le"), "");
    // A second load just warns and adds no further reference, so one Clean is enough to leave
    // nothing for UnloadBundle.
    audio.LoadBundle("songs");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("AudioManager: songs bundle is already loaded"));
    audio.Clean();
    audio.UnloadBundle("songs");
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("AudioManager: songs bundle reference doesn't exist"));
}

TEST_F(PoolsTest, ABundleOfTheContentFolderIsNotClosedInTheFrameInWhichItWasAskedFor) {
    // The manifest lists two bundles but just one file is written, so a listed bundle whose file
    // is missing gives null.
    Files::Write(shipped / "manifest.json",
                 R"({"bundles": {"park.bundle": {"id": "park.bundle", "file": "park.1.bundle"},
                                 "gone.bundle": {"id": "gone.bundle", "file": "gone.1.bundle"}}})");
    WriteBundle(ContentManifest::GetAssetPath("park.1.bundle"), {{"name.txt", "park"}});
    auto& assets = AssetManager::Instance();
    EXPECT_EQ(assets.GetBundle("gone.bundle"), nullptr);

    const auto park = assets.GetBundle("park.bundle");
    // The count falls to zero in the frame of the request, so closing is put off. The next request
    // gets the same bundle and raises the count to one, and it stays open when frames pass.
    assets.ReleaseBundle("park.bundle");
    EXPECT_EQ(assets.GetBundle("park.bundle"), park);
    app.Run(0.1);
    EXPECT_TRUE(park->IsOpen());
    EXPECT_EQ(assets.GetBundle("park.bundle"), park);
    // With a frame between request and release, nothing is put off. The count goes from two to
    // one, which leaves the bundle open, and then to zero, which closes it at once.
    app.Step();
    assets.ReleaseBundle(park);
    EXPECT_TRUE(park->IsOpen()) << "one still uses it";
    assets.ReleaseBundle(park);
    EXPECT_FALSE(park->IsOpen());

    const auto again = assets.GetBundle("park.bundle");
    EXPECT_EQ(again->Load<std::string>("name"), "park");
    // Asked for and released within one frame, the bundle stays open until frames have passed.
    assets.ReleaseBundle("park.bundle");
    EXPECT_TRUE(again->IsOpen());
    app.Run(0.1);
    EXPECT_FALSE(again->IsOpen());
    TakeLog(LogLevel::Error);
    assets.ReleaseBundle("park.bundle");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Releasing a bundle we don't have a reference to: park.bundle"));
}

TEST_F(PoolsTest, ADamagedBundleOfTheContentFolderIsFetchedAnew) {
    WriteBundle(folder / "source", {{"name.txt", "park"}, {"text.txt", std::string(1000, 'x')}});
    const std::string whole = *Files::Read(folder / "source");
    std::string damaged = whole;
    // One flipped bit leaves the size as it was, so just the digest in the manifest can tell the
    // damage.
    damaged[40] ^= 1;
    Files::Write(shipped / "manifest.json",
                 R"({"bundles": {"park.bundle": {"id": "park.bundle", "file": "park.1.bundle", "md5": ")" +
                     Files::Md5(whole) + R"("}}})");
    const std::string path = ContentManifest::GetAssetPath("park.1.bundle");
    Files::Write(path, damaged);
    HttpServer server;
    server.On("/win/park.1.bundle", {.body = whole});
    BundleManager& bundles = BundleManager::Instance();
    bundles.SetSourceAssetBundleURL(server.Address("/win"));
    bundles.Initialize();

    // This call finds the digest wrong, deletes the file and starts the download by itself. It
    // doesn't wait: it returns null, and one has to ask again once the file has come.
    EXPECT_EQ(AssetManager::Instance().GetBundle("park.bundle"), nullptr);
    EXPECT_FALSE(Files::Exists(path));
    StepUntil(app, [&] { return bundles.IsBundleCached("park.1.bundle"); }, 60, 0.1);
    const auto park = AssetManager::Instance().GetBundle("park.bundle");
    ASSERT_TRUE(park);
    EXPECT_EQ(park->Load<std::string>("name"), "park");
}

TEST_F(PoolsTest, ADigestIsTakenOnceARunAndAgainWhenTheFileChanged) {
    const std::string path = folder / "file", md5 = Files::Md5("hello");
    Files::Write(path, "hello");
    EXPECT_TRUE(CheckedFiles::IsWhole(path, md5));
    // Nobody reads it again: the change keeps size and time.
    const auto time = std::filesystem::last_write_time(path);
    // "jello" is as long as "hello", and the next line puts the old time back. The earlier verdict
    // therefore still stands, though the digest no longer fits.
    Files::Write(path, "jello");
    std::filesystem::last_write_time(path, time);
    EXPECT_TRUE(CheckedFiles::IsWhole(path, md5));
    // A new time makes the file be read again, and now the digest differs.
    std::filesystem::last_write_time(path, time + std::chrono::seconds(2));
    EXPECT_FALSE(CheckedFiles::IsWhole(path, md5));
    EXPECT_TRUE(CheckedFiles::IsWhole(path, ""));
    EXPECT_FALSE(CheckedFiles::IsWhole(folder / "missing", md5));
}

}  // namespace
