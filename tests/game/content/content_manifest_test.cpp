#include "game/content/downloads/content_manifest.h"

#include <filesystem>

#include "engine/core/clock.h"
#include "engine/device/device.h"
#include "engine/vendor/background_downloads.h"
#include "game/core/store/provided.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"
#include "tests/support/silent_analytics.h"

namespace fs = std::filesystem;
using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

class Reports : public SilentAnalytics {
public:
    static Reports& Instance() { return Single<Reports>(); }
    void LogEvent(const std::string& category, const std::string& action, const std::string&, int64_t,
                  const Parameters&) override {
        events.push_back(category + " " + action);
    }

    std::vector<std::string> events;
};

// The document exists only in memory until Ship writes it, so a test that changes a record
// afterwards has to ship again before Initialize. All three kinds of end go into one list in the
// order they come, which also shows an end that comes twice.
class ContentManifestTest : public GameTest {
public:
    ContentManifestTest() {
        Provided<IAnalyticsService>::By<Reports>();
        Files::Instance().SetBuiltIn(shipped.Path());
        globals.Set("env.assetHost", server.Address(""));
        manifest.OnContentReady.Add(Callback<void()>::Of([this] { ends.push_back("ready"); }));
        manifest.OnContentError.Add(Callback<void()>::Of([this] { ends.push_back("error"); }));
        manifest.OnContentCancelled.Add(Callback<void()>::Of([this] { ends.push_back("cancelled"); }));
    }

    static Json Record(const std::string& id, const std::string& bytes) {
        Json record;
        record.At("id") = id;
        record.At("file") = id + ".bundle";
        record.At("md5") = Files::Md5(bytes);
        record.At("size") = int64_t(bytes.size());
        return record;
    }
    void Ship() { Files::Write(shipped / "manifest.json", document.Dump()); }
    void AddBundle(const std::string& id) { document.At("bundles").At(id) = Record(id, BytesOf(id)); }
    // A package is its bundles' bytes one behind the other in the listed order, and its digest and
    // size cover the whole. Park, voices and sheets make 104,000 + 106,002 + 106,002 = 316,004
    // bytes.
    std::string AddPackage(const std::string& id, const std::vector<std::string>& bundles) {
        std::string bytes;
        Json::Array ids;
        for (const std::string& bundle : bundles) {
            bytes += BytesOf(bundle);
            ids.emplace_back(bundle);
        }
        document.At("packages").At(id) = Record(id, bytes);
        document.At("packages").At(id).At("bundles") = ids;
        return bytes;
    }
    /// Three bundles and a package with all of them, which the server has.
    void ShipThree() {
        for (const char* id : {"park", "voices", "sheets"}) AddBundle(id);
        package = AddPackage("all", {"park", "voices", "sheets"});
        Ship();
        server.On("/win/all.bundle", {.body = package});
    }
    // Repeats the id until the length reaches 100,000 plus 1,000 for each letter, without cutting
    // the last repetition. "a" gives exactly 101,000 bytes, "voices" 17,667 repetitions or
    // 106,002. The sums in the tests rest on these lengths.
    static std::string BytesOf(const std::string& id) {
        std::string bytes;
        while (bytes.size() < 100'000 + 1000 * id.size()) bytes += id;
        return bytes;
    }
    void Have(const std::string& id) { Files::Write(manifest.GetAssetPath(id + ".bundle"), BytesOf(id)); }
    // Gives paths relative to the storage folder, those in downloading included, but no empty
    // folders. The folder may not exist yet, and the iterator would throw on that. Its order is
    // unspecified, so lists of several files are compared without order.
    std::vector<std::string> FilesHere() const {
        std::vector<std::string> files;
        if (fs::exists(manifest.storagePath()))
            for (const auto& entry : fs::recursive_directory_iterator(manifest.storagePath()))
                if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), manifest.storagePath()));
        return files;
    }
    bool AllAreWhole(const std::vector<std::string>& ids) const {
        return std::ranges::all_of(ids, [&](const std::string& id) {
            return Files::Read(manifest.GetAssetPath(id + ".bundle")) == BytesOf(id);
        });
    }
    // The leading :: is needed because inside the class the member's name hides the free function.
    void StepUntil(const std::function<bool()>& isDone) { ::StepUntil(app, isDone, 60, 0.1); }
    // Returns at once when an end is already recorded, so ends has to be cleared before a second
    // download in the same test.
    void StepToEnd() {
        StepUntil([&] { return !ends.empty(); });
    }

    HttpServer server;
    TemporaryFolder shipped;
    ContentManifest& manifest = ContentManifest::Instance();
    Json document;
    std::string package;
    std::vector<std::string> ends;
    std::map<std::string, std::string> files;
};

TEST_F(ContentManifestTest, TheSmallestDownloadThatBringsEverythingMissingIsChosen) {
    for (const char* id : {"a", "b", "c"}) AddBundle(id);
    const std::pair<const char*, std::vector<std::string>> packages[] = {
        {"everything", {"a", "b", "c"}}, {"two", {"a", "b"}}, {"same two", {"b", "a"}}, {"small", {"c"}}};
    for (const auto& [id, bundles] : packages) AddPackage(id, bundles);
    Ship();
    // With c here, "two" brings a and b for 202,000 bytes, less than the 303,000 of "everything".
    // With a and b here, the bundle c and the package "small" both cost 101,000, and the bundle's
    // own id wins. With only a here, no smaller entry holds both b and c, so it is "everything"
    // again.
    const struct {
        std::vector<std::string> here;
        std::string chosen;
    } cases[] = {{{}, "everything"}, {{"c"}, "two"}, {{"a", "b"}, "c"}, {{"a", "c"}, "b"}, {{"a"}, "everything"}};
    for (const auto& [here, chosen] : cases) {
        ContentManifest::DeleteAllBundles();
        for (const std::string& id : here) Have(id);
        manifest.Initialize();
        EXPECT_EQ(manifest.RequiredPackage(), chosen);
        EXPECT_FALSE(manifest.Ready());
        EXPECT_EQ(manifest.TotalContentSize(), 303'000);
        EXPECT_EQ(manifest.ExistingContentSize(), 303'000 - manifest.RequiredDownloadSize());
    }
}

TEST_F(ContentManifestTest, CompleteContentAsksForNothing) {
    ShipThree();
    for (const char* id : {"park", "voices", "sheets"}) Have(id);
    manifest.Initialize();
    EXPECT_TRUE(manifest.Ready());
    EXPECT_EQ(manifest.RequiredPackage(), "");
    // There is nothing to fetch, so the retry ends as an error, yet the content stays ready and no
    // request goes out.
    manifest.Retry();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
    EXPECT_TRUE(manifest.Ready());
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(ContentManifestTest, StartUpGoesOnWithoutAManifestOrAPackageThatHelps) {
    manifest.Initialize();
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("There is no content manifest."));
    Files::Write(shipped / "manifest.json", "{\"bundles\": ");
    manifest.Initialize();
    EXPECT_EQ(manifest.manifest(), nullptr);
    AddBundle("a");
    AddBundle("b");
    // Both a and b are missing, and nothing listed brings the two together. So no package is
    // required, the log tells of it, and a retry ends as an error.
    AddPackage("half", {"a"});
    Ship();
    manifest.Initialize();
    EXPECT_EQ(manifest.RequiredPackage(), "");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("No content package")));
    manifest.Retry();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
}

TEST_F(ContentManifestTest, APackageIsDownloadedCheckedAndTakenApart) {
    ShipThree();
    server.On("/win/all.bundle", {.body = package, .delay = 0.02});
    Have("voices");
    // Only park and sheets are missing, 210,002 of the package's 316,004 bytes, and the whole
    // package is fetched all the same. The unchanged time shows that unpacking passes over a
    // bundle that is already whole.
    const auto before = fs::last_write_time(manifest.GetAssetPath("voices.bundle"));
    manifest.Initialize();
    EXPECT_TRUE(manifest.FirstTimeDownload());
    manifest.Load();
    EXPECT_FALSE(manifest.Ready());
    EXPECT_EQ(manifest.URI(), server.Address("/win/all.bundle"));
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_TRUE(manifest.Ready());
    EXPECT_FALSE(manifest.FirstTimeDownload());
    EXPECT_EQ(manifest.BytesDownloaded(), int64_t(package.size()));
    EXPECT_FLOAT_EQ(manifest.Progress(), 1);
    EXPECT_EQ(manifest.HttpResponseCode(), 200);
    EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
    EXPECT_EQ(fs::last_write_time(manifest.GetAssetPath("voices.bundle")), before);
    EXPECT_FALSE(Files::Exists(manifest.GetAssetPath("all.bundle")));
    EXPECT_THAT(Reports::Instance().events, ElementsAre("KZR md5Verified"));
}

TEST_F(ContentManifestTest, AnUpdateFetchesOnlyWhatChanged) {
    const std::vector<std::string> ids = {"map", "park", "voices", "sheets"};
    std::string all;
    for (const std::string& id : ids) {
        // The assignment gives back the stored text, which is then appended, so all becomes the
        // package in the order of ids. Two bundles of 900,000 bytes and two of 100,000 make
        // 2,000,000.
        all += files[id] = std::string(id == "park" || id == "sheets" ? 100'000 : 900'000, id[0]);
        document.At("bundles").At(id) = Record(id, files[id]);
        server.On("/win/" + id + ".bundle", {.body = files[id]});
    }
    document.At("packages").At("all") = Record("all", all);
    document.At("packages").At("all").At("bundles") = Json::Array(ids.begin(), ids.end());
    Ship();
    for (const char* id : {"map", "voices"}) Files::Write(manifest.GetAssetPath(std::string(id) + ".bundle"), files[id]);
    manifest.Initialize();
    // The package still counts as the required one, but with map and voices here only 200,000 of
    // its 2,000,000 bytes are needed. So park and sheets are fetched one by one under their own
    // addresses.
    EXPECT_EQ(manifest.RequiredPackage(), "all");
    EXPECT_EQ(manifest.RequiredDownloadSize(), 200'000);
    EXPECT_EQ(manifest.ExistingContentSize(), 1'800'000);

    // One that is cut off costs only itself.
    server.On("/win/sheets.bundle", {.status = 500});
    manifest.Load();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
    EXPECT_THAT(FilesHere(), UnorderedElementsAre("map.bundle", "voices.bundle", "park.bundle"));
    ends.clear();
    server.On("/win/sheets.bundle", {.body = files["sheets"]});
    manifest.Retry();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_FLOAT_EQ(manifest.Progress(), 1);
    for (const std::string& id : ids) EXPECT_EQ(Files::Read(manifest.GetAssetPath(id + ".bundle")), files[id]) << id;
    EXPECT_EQ(server.Count("/win/park.bundle"), 1u);
    EXPECT_EQ(server.Count("/win/all.bundle"), 0u);
}

TEST_F(ContentManifestTest, AFailedDownloadLeavesNothingBehindAndCanBeTriedAgain) {
    ShipThree();
    std::string wrong = package;
    // Flips one bit and keeps the length, so only the digest can tell the two apart.
    wrong[5] ^= 1;
    const struct {
        const char* name;
        HttpServer::Reply reply;
        const char* flag;
    } cases[] = {{"gone", {.status = 404, .body = "no"}, "httpError"},
                 {"broken", {.status = 500}, "httpError"},
                 {"half a file", {.body = package, .cut = package.size() / 2}, "networkError"},
                 {"another file", {.body = wrong}, "md5Error"},
                 {"a short file", {.body = package.substr(1)}, "md5Error"}};
    manifest.Initialize();
    // Initialize ran once before the loop, so each Load starts from what the failure before it
    // left. Half a file breaks off after 158,002 bytes and is a network error, while a complete
    // reply that is one byte short gets as far as the digest.
    for (const auto& [name, reply, flag] : cases) {
        SCOPED_TRACE(name);
        ends.clear();
        server.On("/win/all.bundle", reply);
        manifest.Load();
        StepToEnd();
        EXPECT_THAT(ends, ElementsAre("error"));
        // Exactly one of the three flags stands after each run, so a new Load also has to take
        // back the flag of the run before.
        for (const char* each : {"httpError", "networkError", "md5Error"})
            EXPECT_EQ(globals.Get<bool>(std::string("content.") + each), each == std::string(flag)) << each;
        EXPECT_NE(manifest.ErrorMessage(), "");
        EXPECT_FALSE(manifest.Ready());
        EXPECT_THAT(FilesHere(), IsEmpty());
    }
    ends.clear();
    server.On("/win/all.bundle", {.body = package});
    manifest.Retry();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
}

TEST_F(ContentManifestTest, ADigestInUpperCaseIsNoMatch) {
    const std::string path = folder / "file";
    Files::Write(path, "hello");
    EXPECT_TRUE(manifest.VerifyMD5(path, "5d41402abc4b2a76b9719d911017c592"));
    // The computed digest is in lower case and the comparison minds the case, so the records need
    // lower case too. A file that isn't there counts as a failed check and is reported like one.
    EXPECT_FALSE(manifest.VerifyMD5(path, "5D41402ABC4B2A76B9719D911017C592"));
    EXPECT_FALSE(manifest.VerifyMD5(folder / "missing", ""));
    EXPECT_TRUE(manifest.MD5Error());
    EXPECT_THAT(Reports::Instance().events, ElementsAre("KZR md5Verified", "KZR md5Failed", "KZR md5Failed"));
}

TEST_F(ContentManifestTest, ACancelledDownloadGoesAndRetryingForgetsIt) {
    ShipThree();
    server.On("/win/all.bundle", {.body = package, .hangs = true, .cut = 1000});
    manifest.Initialize();
    manifest.Load();
    StepUntil([&] { return manifest.BytesDownloaded() == 1000; });
    EXPECT_THAT(FilesHere(), Contains("downloading/all.bundle"));
    manifest.Cancel();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("cancelled"));
    EXPECT_FALSE(manifest.Ready());
    EXPECT_THAT(FilesHere(), IsEmpty());

    // One that is still under way is given up for a new one.
    manifest.Retry();
    StepUntil([&] { return manifest.BytesDownloaded() == 1000; });
    server.On("/win/all.bundle", {.body = package});
    ends.clear();
    manifest.Retry();
    StepToEnd();
    // Gives the abandoned download time to report late; a second end would show up in the list.
    app.Run(2);
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
}

TEST_F(ContentManifestTest, WhereverTheApplicationWasKilledTheNextStartHasOnlyWholeFiles) {
    ShipThree();
    const std::string park = BytesOf("park"), voices = BytesOf("voices");
    // Each case puts down what a kill at that moment would leave, with the number of requests the
    // next start may make. A finished package in downloading is checked and unpacked without a
    // request. One that lies among the assets beside too few bundles isn't used again, and a new
    // one is fetched.
    const struct {
        const char* name;
        std::vector<std::pair<std::string, std::string>> files;
        size_t requests;
    } cases[] = {
        {"in the middle of the download", {{"downloading/all.bundle", package.substr(0, 50'000)}}, 1},
        {"before the check", {{"downloading/all.bundle", package}}, 0},
        {"before the first bundle", {{"all.bundle", package}}, 1},
        {"in the middle of a bundle",
         {{"all.bundle", package}, {"park.bundle", park}, {"voices.bundle.unfinished", voices.substr(0, 100)}},
         1},
        {"before the package went",
         {{"all.bundle", package},
          {"park.bundle", park},
          {"voices.bundle", voices},
          {"sheets.bundle", BytesOf("sheets")}},
         0},
    };
    server.On("/win/sheets.bundle", {.body = BytesOf("sheets")});
    for (const auto& [name, files, requests] : cases) {
        SCOPED_TRACE(name);
        ContentManifest::DeleteAllBundles();
        for (const auto& [file, bytes] : files) Files::Write(manifest.GetAssetPath(file), bytes);
        const size_t before = server.Requests().size();
        ends.clear();
        manifest.Initialize();
        EXPECT_FALSE(manifest.Error());
        // The stem of all.bundle is "all" and that of voices.bundle.unfinished is "voices.bundle".
        // Neither leads to a file with the bytes BytesOf gives, so a leftover of either kind fails
        // here.
        for (const std::string& file : FilesHere()) EXPECT_TRUE(AllAreWhole({fs::path(file).stem()})) << file;
        EXPECT_EQ(manifest.Ready(), requests == 0);
        if (!manifest.Ready()) {
            manifest.Load();
            StepToEnd();
            EXPECT_THAT(ends, ElementsAre("ready"));
        }
        EXPECT_EQ(server.Requests().size() - before, requests);
        EXPECT_THAT(FilesHere(), Contains("sheets.bundle"));
        EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
    }
}

TEST_F(ContentManifestTest, APackageThatIsTooShortForItsBundlesGivesWhatItHasAndStopsNoStart) {
    ShipThree();
    // The record now asks for 106,003 bytes of sheets. Park and voices take 210,002 of the
    // package's 316,004, which leaves 106,002, one too few. The package's own digest still fits,
    // so this comes out only while unpacking.
    document.At("bundles").At("sheets").At("size") = int64_t(BytesOf("sheets").size() + 1);
    Ship();
    Files::Write(manifest.GetDownloadPath("all.bundle"), package);
    manifest.Initialize();
    EXPECT_THAT(TakeLog(LogLevel::Exception),
                Contains(HasSubstr("ContentManifest: Package all lied about content size")));
    EXPECT_THAT(FilesHere(), UnorderedElementsAre("park.bundle", "voices.bundle"));
    EXPECT_EQ(manifest.RequiredPackage(), "sheets");
}

TEST_F(ContentManifestTest, ADownloadThatCantBeUnpackedEndsAsAnErrorAndMayBeTriedAgainAtOnce) {
    ShipThree();
    document.At("bundles").At("park").At("file") = "places/park.bundle";
    Ship();
    manifest.Initialize();
    // In the way of the folder, until a retry cleans up.
    Files::Write(manifest.GetAssetPath("places"), "x");
    // This runs inside the error event, so the package and the bundles already cut out of it have
    // to be gone before listeners are told, and a new download has to be able to start from there.
    const auto retry = Callback<void()>::Of([this] {
        EXPECT_THAT(FilesHere(), ElementsAre("places")) << "nothing takes the room that the save needs";
        EXPECT_NE(manifest.ErrorMessage(), "");
        EXPECT_FALSE(manifest.Ready());
        manifest.Retry();
    });
    manifest.OnContentError.Add(retry);
    manifest.Load();
    // StepToEnd would stop at the error, which comes first.
    StepUntil([&] { return ends.size() == 2; });
    EXPECT_THAT(ends, ElementsAre("error", "ready"));
    EXPECT_THAT(FilesHere(), UnorderedElementsAre("places/park.bundle", "voices.bundle", "sheets.bundle"));
}

TEST_F(ContentManifestTest, NoFileLiesOutsideTheFolder) {
    ShipThree();
    // One path leads upwards out of the storage folder, the other is absolute. Records like these
    // are dropped when the manifest is read, and the rest stay.
    document.At("bundles").At("park").At("file") = "../save.dat";
    document.At("packages").At("all").At("file") = "/etc/all";
    Ship();
    ASSERT_TRUE(manifest.manifest());
    EXPECT_EQ(manifest.manifest()->bundles.Find("park"), nullptr);
    EXPECT_EQ(manifest.manifest()->packages.Find("all"), nullptr);
    EXPECT_NE(manifest.manifest()->bundles.Find("voices"), nullptr);
}

TEST_F(ContentManifestTest, AFolderThatCantBeEnteredEndsAsAnError) {
    ShipThree();
    // The storage folder is itself called content, so the link leads to itself and no path below
    // it can be opened.
    fs::create_directory_symlink("content", manifest.storagePath());
    manifest.Initialize();
    manifest.Load();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
}

TEST_F(ContentManifestTest, WhatTheDiskCantHoldIsNotEvenBegun) {
    ShipThree();
    // Package and park both claim 2^60 bytes, so neither the one file nor the bundles one by one
    // would fit. The shift needs int64_t, as 60 is beyond the width of an int.
    document.At("packages").At("all").At("size") = int64_t(1) << 60;
    document.At("bundles").At("park").At("size") = int64_t(1) << 60;
    Ship();
    manifest.Initialize();
    manifest.Load();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
    EXPECT_EQ(manifest.ErrorMessage(), "The disk is full");
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(ContentManifestTest, AServerThatNeverStopsIsGivenUp) {
    ShipThree();
    // The reply goes 1,000 bytes beyond the 316,004 in the record and then hangs. Waiting for its
    // end would take forever, so the size in the manifest has to be the limit.
    server.On("/win/all.bundle", {.body = package + package, .hangs = true, .cut = package.size() + 1000});
    manifest.Initialize();
    manifest.Load();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
    EXPECT_EQ(manifest.ErrorMessage(), "the server sends more than there is");
    EXPECT_THAT(FilesHere(), IsEmpty());
}

TEST_F(ContentManifestTest, ADownloadThatFinishedWhileNobodyLookedIsPutInPlace) {
    AddBundle("park");
    document.At("bundles").At("park").At("file") = "places/park.bundle";
    Ship();
    Files::Write(manifest.GetDownloadPath("places/park.bundle"), BytesOf("park"));
    manifest.Initialize();
    EXPECT_TRUE(manifest.Ready());
    EXPECT_THAT(FilesHere(), ElementsAre("places/park.bundle"));
}

TEST_F(ContentManifestTest, CleaningLeavesWhatTheManifestNames) {
    AddBundle("park");
    document.At("bundles").At("park").At("file") = "places/park.bundle";
    Ship();
    Files::Write(folder / "cache/old", "x");
    Files::Write(folder / "other", "x");
    // Cleaning goes by path and not by content: places/park.bundle stays although it holds only
    // "x", and park.bundle at the top goes although a bundle's file has that name.
    for (const char* file : {"places/park.bundle", "places/old.bundle", "old/deep/x", "downloading/y", "park.bundle"})
        Files::Write(manifest.GetAssetPath(file), "x");
    fs::create_directories(manifest.GetAssetPath("empty/deep"));
    manifest.Clean();
    EXPECT_THAT(FilesHere(), ElementsAre("places/park.bundle"));
    EXPECT_THAT(Files::List(manifest.storagePath()), ElementsAre("places"));
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("content", "other"));
}

TEST_F(ContentManifestTest, PathsAndAddressesFollowTheSettings) {
    EXPECT_EQ(ContentManifest::GetRelativePath(ContentManifest::GetDownloadPath("a")), "content/downloading/a");
    EXPECT_EQ(ContentManifest::GetRelativePath("/elsewhere/a"), "/elsewhere/a");
    globals.Set("env.assetHost", "https://host/x");
    EXPECT_EQ(ContentManifest::GetAssetUri("a.bundle"), "https://host/x/win/a.bundle");
    Device::Instance().platform = Platform::Android;
    EXPECT_EQ(ContentManifest::platformUri(), "https://host/x/android");
}

// With this platform the addresses run under /android. ShipThree registers its reply under /win
// only, so each test here brings its own reply or download.
class PhoneContentTest : public ContentManifestTest {
public:
    PhoneContentTest() {
        Device::Instance().platform = Platform::Android;
        ShipThree();
    }
    BackgroundDownloadsStandIn& system = BackgroundDownloads::StandIn();
};

TEST_F(PhoneContentTest, ThePhoneDownloadsInTheBackground) {
    server.On("/android/all.bundle", {.status = 404});
    manifest.Initialize();
    manifest.Load();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("error"));
    EXPECT_TRUE(manifest.HttpError());
    EXPECT_FALSE(manifest.NetworkError());

    ends.clear();
    server.On("/android/all.bundle", {.body = package});
    manifest.Retry();
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
    EXPECT_THAT(system.downloads, IsEmpty());
}

TEST_F(PhoneContentTest, RetryingGivesUpWhatTheSystemIsFetching) {
    server.On("/android/all.bundle", {.body = package, .hangs = true, .cut = 1000});
    manifest.Initialize();
    manifest.Load();
    StepUntil([&] { return manifest.BytesDownloaded() > 0; });
    server.On("/android/all.bundle", {.body = package});
    manifest.Retry();
    // Counted before any further step: Retry itself drops the hanging download and enters the new
    // one.
    EXPECT_THAT(system.downloads, SizeIs(1));
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_THAT(system.downloads, IsEmpty());
}

TEST_F(PhoneContentTest, ADownloadOfAnEarlierRunIsTakenOverAndOthersAreForgotten) {
    const auto running = std::make_shared<BackgroundDownload>(), other = std::make_shared<BackgroundDownload>();
    running->address = server.Address("/android/all.bundle");
    running->destination = "content/downloading/all.bundle";
    other->address = "http://other/all.bundle";
    // The one to take over matches in address and destination. The foreign one stands first, so
    // taking whatever comes first would fail.
    system.downloads = {other, running};
    Files::Write(manifest.GetDownloadPath("all.bundle"), package.substr(0, 10));
    Files::Write(manifest.GetDownloadPath("old.bundle"), "x");
    manifest.Initialize();
    EXPECT_THAT(system.downloads, ElementsAre(running));
    EXPECT_TRUE(manifest.ContinuingDownload());
    // The started file stays because the system is still writing to it, while old.bundle belongs
    // to no running download and goes.
    EXPECT_THAT(FilesHere(), ElementsAre("downloading/all.bundle"));

    manifest.Load();
    running->progress = 0.5;
    StepUntil([&] { return manifest.Progress() > 0; });
    EXPECT_NEAR(manifest.Progress(), 0.5, 1e-4);
    // The test plays the system's part and has the whole file in place before the next step sees
    // the status Done.
    Files::Write(manifest.GetDownloadPath("all.bundle"), package);
    running->status = BackgroundDownload::Status::Done;
    StepToEnd();
    EXPECT_THAT(ends, ElementsAre("ready"));
    EXPECT_TRUE(AllAreWhole({"park", "voices", "sheets"}));
    EXPECT_THAT(server.Requests(), IsEmpty());

    system.downloads = {running};
    manifest.Initialize();
    EXPECT_THAT(system.downloads, IsEmpty());
}

}  // namespace
