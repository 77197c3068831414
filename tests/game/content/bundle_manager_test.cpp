/*
 * Runs the bundle manager against a local HTTP server with real files and checks what it fetches,
 * refuses, tries again, keeps on disk and closes. A Course writes bundles, describes them in a
 * manifest and serves them; a GameRun ships that manifest, points the asset host at the server and
 * steps the game. Two runs with the same data folder, one after the other, stand for a restart.
 * The tests judge by the requests the server counted, the files in the persistent folder, the
 * error log and the bundles handed out. One complete download of a single bundle shows as two
 * requests, a HEAD and the fetch itself.
 */
#include "game/content/bundles/bundle_manager.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/scene/world.h"
#include "game/content/bundles/bundle_init.h"
#include "game/content/downloads/content_manifest.h"
#include "tests/support/bundle_files.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

using BundlePtr = BundleManager::BundlePtr;

/// Bundles with a text "name" each, on a server and some of them in the game, and the manifest of them all.
class Course {
public:
    explicit Course(const std::vector<std::string>& names) {
        for (const std::string& name : names) Add(name);
    }
    void Add(const std::string& name) {
        // One bundle has two names: "park.bundle" is its key in the manifest and its file in this
        // folder, "park.1.bundle" its name on the server and, once fetched, on the device.
        const std::string id = name + ".bundle";
        const std::string path = files / id;
        WriteBundle(path, {{"name.txt", name}});
        const std::string bytes = *Files::Read(path);
        Json& record = manifest.At("bundles").At(id);
        record.At("id") = id;
        record.At("file") = FileOf(name);
        record.At("md5") = Files::Md5(bytes);
        record.At("size") = int64_t(bytes.size());
        server.On(PathOf(name), {.body = bytes});
    }
    /// What the game is built with.
    void Ship() const {
        // The manifest lands beside the bundles in what becomes the built-in folder. The bundles
        // at its top don't count as shipped; tests that want a shipped one put it under
        // "bundles/".
        Files::Write(files / "manifest.json", manifest.Dump());
        Files::Instance().SetBuiltIn(files.Path());
        Globals::Instance().Set("env.assetHost", server.Address(""));
    }
    std::string BytesOf(const std::string& name) const { return *Files::Read(files / (name + ".bundle")); }
    static std::string FileOf(const std::string& name) { return name + ".1.bundle"; }
    static std::string PathOf(const std::string& name) { return "/win/" + FileOf(name); }

    HttpServer server;
    TemporaryFolder files;
    Json manifest = JsonObject{{"bundles", JsonObject()}};
};

/// Announces a file and then sends something else.
HttpServer::Handler Announcing(const std::string& bytes, const HttpServer::Reply& content) {
    // The HEAD reply describes the given bytes and any other method gets the content, so the two
    // can disagree in size, status or checksum.
    return [=](const HttpServer::Request& request) {
        return request.method == "HEAD" ? HttpServer::Reply{.body = bytes} : content;
    };
}

/// One run of the game.
class GameRun : public GameTest {
public:
    // GoogleTest leaves this pure virtual. It has to exist because the tests make a GameRun as a
    // plain object, whose scope is the length of the run.
    void TestBody() override {}

    explicit GameRun(const Course& which, const std::string& data = {}) : course(which) {
        Clock::Instance().SetWallClock(DateTime::From({2026, 5, 1}));
        // Without a folder of its own, the run keeps its files in the fixture's `folder`, which is
        // new for each run. A shared folder is what carries files over to the next run.
        if (!data.empty()) Files::Instance().SetPersistent(data);
        course.Ship();
    }
    // The leading colons call the free function; without them the name would mean this method.
    void StepUntil(const std::function<bool()>& isDone) { ::StepUntil(app, isDone, 60, 0.1); }
    BundlePtr Get(const std::string& name) {
        const auto bundle = bundles.GetBundleAsync(name);
        StepUntil([&] { return bundle.IsDone(); });
        return bundle.Get();
    }
    /// Until nothing is under way on the net or in the queue.
    void StepToRest() {
        // Rest means about 50 rounds in a row without a new request. A round is 5 steps of 0.1, so
        // that is some 25 seconds of game time, and a retry that waits longer would be missed. The
        // short sleeps give the server and the net real time to answer.
        for (int quiet = 0; quiet < 50; ++quiet) {
            const size_t before = course.server.Requests().size();
            for (int i = 0; i < 5; ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                app.Step(0.1);
            }
            if (course.server.Requests().size() != before) quiet = 0;
        }
    }
    std::vector<std::string> FilesHere() const {
        // Only files directly in the persistent folder count. Unfinished downloads lie in "tmp"
        // and the bundles of a package in "content", and several tests rely on not seeing them
        // here.
        std::vector<std::string> names = Files::List(Files::Instance().Persistent());
        std::erase_if(names, [](const std::string& name) { return !name.ends_with(".bundle"); });
        return names;
    }

    // Held by reference, so the Course has to be declared before the run and outlive it.
    const Course& course;
    BundleManager& bundles = BundleManager::Instance();
};

TEST(BundleManagerTest, TheFirstRunFetchesWhatTheManifestNamesAndTheNextOneNeedsNoServer) {
    TemporaryFolder data;
    auto course = std::make_unique<Course>(std::vector<std::string>{"park", "office", "voices_en", "sheets"});
    course->Add("stray");
    // A key without the extension is none of the game's.
    course->manifest.At("bundles").At("stray") = course->manifest["bundles"]["stray.bundle"];
    // Only after the copy above, which reads this record.
    course->manifest.At("bundles").IfObject()->Erase("stray.bundle");
    {
        GameRun run(*course, data.Path());
        run.bundles.Initialize();
        run.StepUntil([&] { return run.FilesHere().size() == 2; });
        // Two files are there already; going on to rest would bring to light a third one, such as
        // voices_en, sheets or stray.
        run.StepToRest();
        EXPECT_THAT(run.FilesHere(), ElementsAre("office.1.bundle", "park.1.bundle"));
        EXPECT_EQ(run.Get("park")->Load<std::string>("name"), "park");
    }
    {
        GameRun run(*course, data.Path());
        const size_t before = course->server.Requests().size();
        run.bundles.Initialize();
        const auto office = run.bundles.GetBundleAsync("office");
        // Done without a single step, because the file from the first run is opened straight from
        // the disk.
        ASSERT_TRUE(office.IsDone());
        EXPECT_EQ(office.Get()->Load<std::string>("name"), "office");
        run.StepToRest();
        EXPECT_EQ(course->server.Requests().size(), before);
    }
}

TEST(BundleManagerTest, ABundleIsHadFromAServerOnlyWhenItIsWhole) {
    const Course course({"park"});
    const std::string bytes = course.BytesOf("park");
    const std::string path = Course::PathOf("park");
    std::string wrong = bytes;
    // One bit differs and the size stays the same, so only the checksum can tell.
    wrong[wrong.size() / 2] ^= 1;
    const struct {
        const char* server;
        HttpServer::Handler answer;
        bool isHad;
    } cases[] = {
        {"answers late", Announcing(bytes, {.body = bytes, .delay = 0.3}), true},
        {"lacks it", [](const auto&) { return HttpServer::Reply{.status = 404}; }, false},
        {"fails after the announcement", Announcing(bytes, {.status = 503, .body = "busy"}), false},
        {"sends half of it", Announcing(bytes, {.body = bytes, .cut = bytes.size() / 2}), false},
        {"sends more than there is", Announcing(bytes + bytes, {.body = bytes + bytes}), false},
        {"sends another file", Announcing(bytes, {.body = wrong}), false},
    };
    for (const auto& [server, answer, isHad] : cases) {
        SCOPED_TRACE(server);
        GameRun run(course);
        HttpServer bad;
        bad.On(path, answer);
        // This address ends with a slash and the one further down doesn't; both have to lead to
        // the same path.
        run.bundles.SetSourceAssetBundleURL(bad.Address("/win/"));
        const BundlePtr park = run.Get("park");
        EXPECT_EQ(park != nullptr, isHad);
        // The rest is for the failures: nothing may stay on disk, the error is logged, and a
        // failure isn't remembered, so asking again can succeed.
        if (isHad) continue;
        EXPECT_THAT(run.FilesHere(), IsEmpty());
        EXPECT_THAT(run.TakeLog(LogLevel::Error),
                    Contains("There was a problem downloading asset bundle: park.bundle"));
        // Once the server is well again, so is the bundle.
        run.bundles.SetSourceAssetBundleURL(course.server.Address("/win"));
        ASSERT_TRUE(run.Get("park"));
        EXPECT_EQ(Files::Read(run.folder / "park.1.bundle"), bytes);
    }
}

TEST(BundleManagerTest, TheServerMayGoAwayInTheMiddle) {
    const Course course({"park", "office"});
    const std::string bytes = course.BytesOf("park"), path = Course::PathOf("park");
    GameRun run(course);
    auto server = std::make_unique<HttpServer>();
    server->On(path, Announcing(bytes, {.body = bytes, .hangs = true, .cut = bytes.size() / 2}));
    run.bundles.SetSourceAssetBundleURL(server->Address("/win"));
    const auto park = run.bundles.GetBundleAsync("park");
    // The second request is the fetch after the HEAD, so from here on the download is under way
    // and hangs after half of the bytes.
    run.StepUntil([&] { return server->Count(path) == 2; });
    EXPECT_FALSE(park.IsDone());
    server.reset();
    run.StepUntil([&] { return park.IsDone(); });
    EXPECT_EQ(park.Get(), nullptr);
    // The server is gone for good by now, so a bundle that was never begun must end with null as
    // well instead of waiting.
    EXPECT_EQ(run.Get("office"), nullptr);
    EXPECT_THAT(run.FilesHere(), IsEmpty());
}

TEST(BundleManagerTest, ARunThatEndsWhileItDownloadsLeavesNothingThatTheNextOneTakesForWhole) {
    TemporaryFolder data;
    const Course course({"park"});
    {
        HttpServer slow;
        slow.On(Course::PathOf("park"), {.body = course.BytesOf("park"), .delay = 0.05});
        // Declared after the server, so at the end of the block the game goes first, while the
        // server is still there to send.
        GameRun run(course, data.Path());
        run.bundles.SetSourceAssetBundleURL(slow.Address("/win"));
        run.bundles.DownloadBundleAsync("park.bundle").Drop();
        run.StepUntil([&] { return Files::Exists(data / "tmp/park.1.bundle"); });
        // The file is written under "tmp" and gets its place in the main folder only when it is
        // whole; a name in the main folder therefore stands for a finished download.
        EXPECT_THAT(run.FilesHere(), IsEmpty());
    }
    // As if it had been killed while it was writing.
    Files::Write(data / "tmp/park.1.bundle", course.BytesOf("park").substr(0, 40));
    // No download writes to this name again, so "tmp" is empty at the end only if the new run
    // clears out what it finds there.
    Files::Write(data / "tmp/park.1.bundle.x3Fq2a", "half");
    GameRun run(course, data.Path());
    run.bundles.Initialize();
    run.StepUntil([&] { return !run.FilesHere().empty(); });
    EXPECT_EQ(run.Get("park")->Load<std::string>("name"), "park");
    EXPECT_THAT(Files::List(data / "tmp"), IsEmpty());
}

TEST(BundleManagerTest, ADamagedFileIsFetchedAnew) {
    const Course course({"park"});
    GameRun run(course);
    Files::Write(run.folder / "park.1.bundle", course.BytesOf("park").substr(0, 40));
    run.bundles.Initialize();
    EXPECT_EQ(run.bundles.GetBundle("park"), nullptr);
    // FilesHere goes by names and not by contents, so this waits for the new file only if the
    // damaged one has been removed by now.
    run.StepUntil([&] { return !run.FilesHere().empty(); });
    EXPECT_EQ(run.Get("park")->Load<std::string>("name"), "park");
}

TEST(BundleManagerTest, WhoWaitsForADamagedFileGetsItAnewOrAnError) {
    const std::string path = Course::PathOf("park");
    for (const char* answer : {"whole", "damaged again", "none"}) {
        SCOPED_TRACE(answer);
        Course course({"park"});
        // As long as the real bundle, so a look at the size alone would let it pass.
        const std::string bytes = course.BytesOf("park"), damaged(bytes.size(), 'x');
        // Made into a string because two plain character pointers would be compared by address.
        // The replies below replace the good one that the Course had set.
        const bool isWhole = answer == std::string("whole");
        if (answer == std::string("damaged again")) course.server.On(path, {.body = damaged});
        if (answer == std::string("none")) course.server.On(path, {.status = 404});
        GameRun run(course);
        Files::Write(run.folder / "park.1.bundle", damaged);
        run.bundles.Initialize();
        const BundlePtr park = run.Get("park");
        EXPECT_EQ(park != nullptr, isWhole);
        if (isWhole) continue;
        EXPECT_THAT(run.TakeLog(LogLevel::Error),
                    Contains("There was a problem downloading asset bundle: park.bundle"));
        run.StepToRest();
        // An attempt makes two requests at most, a HEAD and a fetch, hence twice the number of
        // attempts. It is counted at rest so that late attempts are included.
        EXPECT_LE(course.server.Count(path), 2 * BundleManager::kMostAttempts) << "it doesn't go on for ever";
        EXPECT_THAT(run.FilesHere(), IsEmpty());
    }
}

TEST(BundleManagerTest, AFileThatOpensButIsDamagedInsideIsFetchedAnewToo) {
    const Course course({"park"});
    GameRun run(course);
    std::string bytes = course.BytesOf("park");
    // A single bit in the third byte: the size stays right, and unlike a file cut short this one
    // can still be opened, so the damage has to be noticed in another way.
    bytes[2] ^= 1;
    Files::Write(run.folder / "park.1.bundle", bytes);
    run.bundles.Initialize();
    EXPECT_EQ(run.bundles.GetBundle("park"), nullptr);
    run.StepUntil([&] { return !run.FilesHere().empty(); });
    EXPECT_EQ(run.Get("park")->Load<std::string>("name"), "park");
}

TEST(BundleManagerTest, WhatTheCourseBringsIsFetchedOnceAndOpensWithoutANetwork) {
    TemporaryFolder data;
    Course course({"park", "office"});
    // The package is its bundles end to end with nothing between them. Its record doesn't say
    // where one stops, so that follows from the order in "bundles" and the size in each bundle's
    // own record; both orders must agree.
    const std::string whole = course.BytesOf("office") + course.BytesOf("park");
    course.manifest.At("packages").At("all") =
        JsonObject{{"id", "all"},
                   {"file", "all.package"},
                   {"md5", Files::Md5(whole)},
                   {"size", int64_t(whole.size())},
                   {"bundles", Json::Array{Json("office.bundle"), Json("park.bundle")}}};
    course.server.On("/win/all.package", {.body = whole});
    {
        GameRun run(course, data.Path());
        ContentManifest& content = ContentManifest::Instance();
        content.Initialize();
        run.bundles.Initialize();
        run.StepToRest();
        // In the first test Initialize fetched park and office by itself. Here they belong to a
        // package, so it must leave them to ContentManifest::Load.
        EXPECT_THAT(course.server.Requests(), IsEmpty()) << "the course comes as a whole";
        content.Load();
        run.StepUntil([&] { return content.Ready(); });
        run.StepToRest();
        // One request for the whole package, without a HEAD before it.
        EXPECT_EQ(course.server.Requests().size(), 1u);
        const auto park = run.bundles.GetBundleAsync("park");
        ASSERT_TRUE(park.IsDone());
        EXPECT_EQ(park.Get()->Load<std::string>("name"), "park");
        EXPECT_THAT(run.FilesHere(), IsEmpty());
    }
    // What an earlier version had fetched by itself counts as well.
    Files::Place(data / "content/park.1.bundle", data / "park.1.bundle");
    GameRun run(course, data.Path());
    ContentManifest::Instance().Initialize();
    // Ready at once, without Load and without a step: the files on the device decide, wherever of
    // the two folders they lie.
    EXPECT_TRUE(ContentManifest::Instance().Ready());
    run.bundles.Initialize();
    EXPECT_EQ(run.bundles.GetBundle("park")->Load<std::string>("name"), "park");
    run.StepToRest();
    // The server belongs to the Course and counts across both runs, so this is still the one
    // request of the first.
    EXPECT_EQ(course.server.Requests().size(), 1u);
}

TEST(BundleManagerTest, ABundleThatAlwaysFailsIsTriedSixTimes) {
    Course course({"park"});
    course.server.On(Course::PathOf("park"), {.status = 404});
    GameRun run(course);
    run.bundles.Initialize();
    run.StepToRest();
    // A 404 already ends an attempt at its first request, so six attempts are six requests and not
    // twelve.
    EXPECT_EQ(course.server.Count(Course::PathOf("park")), 6);
    EXPECT_THAT(run.bundles.DownloadQueue(), IsEmpty());
    EXPECT_THAT(run.FilesHere(), IsEmpty());
}

TEST(BundleManagerTest, WhoAsksDuringADownloadGetsNoneAtOnce) {
    const Course course({"park"});
    GameRun run(course);
    const auto first = run.bundles.GetBundleAsync("park");
    // The same bundle by its other name. The second caller doesn't join the download but gets null
    // at once, so null here doesn't mean that the bundle failed.
    const auto second = run.bundles.GetBundleAsync("park.bundle");
    ASSERT_TRUE(second.IsDone());
    EXPECT_EQ(second.Get(), nullptr);
    EXPECT_TRUE(run.bundles.DownloadBundleAsync("park.bundle").IsDone());
    run.StepUntil([&] { return first.IsDone(); });
    EXPECT_NE(first.Get(), nullptr);
    // One HEAD and one fetch; had the later calls begun downloads of their own, there would be
    // more.
    EXPECT_EQ(course.server.Count(Course::PathOf("park")), 2);
}

TEST(BundleManagerTest, OpenBundlesAreCounted) {
    const Course course({"park", "office"});
    GameRun run(course);
    Files::Write(run.folder / "bundles/images.bundle", course.BytesOf("office"));
    Files::Write(run.folder / "manifest.json", course.manifest.Dump());
    // Replaces the built-in folder that the Course had set. The run's folder is now both built-in
    // and persistent, which is why the manifest is written there too.
    Files::Instance().SetBuiltIn(run.folder.Path());
    Files::Write(run.folder / "park.1.bundle", course.BytesOf("park"));
    run.bundles.Initialize();
    // Gives 0 for a bundle that isn't loaded. The error number is only there because the call
    // wants one.
    const auto count = [&](const std::string& name) {
        int errors = 0;
        const auto loaded = run.bundles.GetLoadedAssetBundle(name, errors);
        return loaded ? loaded->ReferencedCount : 0;
    };

    const BundlePtr images = run.bundles.GetBundle("images");
    EXPECT_EQ(run.bundles.GetBundleAsync("images.bundle").Get(), images);
    EXPECT_EQ(count("images.bundle"), 1);
    run.bundles.UnloadAssetBundle("images", true);
    EXPECT_TRUE(images->IsOpen()) << "what ships with the game stays open";

    const BundlePtr park = run.bundles.GetBundle("park");
    // A bundle opened from the device starts at 2, and asking again doesn't raise it. One unload
    // leaves 1 and the bundle open, the second leaves 0 and closes it, even though the test still
    // holds its pointer.
    EXPECT_EQ(count("park.bundle"), 2) << "from the device";
    EXPECT_EQ(run.bundles.GetBundle("park"), park);
    EXPECT_EQ(count("park.bundle"), 2);
    run.bundles.UnloadAssetBundle("park");
    EXPECT_TRUE(park->IsOpen());
    run.bundles.UnloadAssetBundle("park");
    EXPECT_FALSE(park->IsOpen());
    EXPECT_EQ(count("park.bundle"), 0);

    run.bundles.GetBundle("park");
    // With true, one call takes the count from 2 to 0.
    run.bundles.UnloadAssetBundle("park", true);
    EXPECT_EQ(count("park.bundle"), 0);
    EXPECT_EQ(run.Get("office") != nullptr, true);
    EXPECT_EQ(count("office.bundle"), 1) << "fresh from the server";
}

TEST(BundleManagerTest, NamesFromContentStayInTheFolder) {
    const Course course({"park"});
    GameRun run(course);
    // Any slash or backslash rules a name out, even "levels/park", which would stay inside the
    // folder, and so do ".." and an empty name. They are turned down before a request is made.
    for (const char* name : {"", "../park", "/etc/passwd", "a/../../park", "levels/park", "..", "a\\park"}) {
        SCOPED_TRACE(name);
        EXPECT_EQ(run.Get(name), nullptr);
        EXPECT_THAT(run.TakeLog(LogLevel::Error), Contains(HasSubstr("is no name of a bundle")));
    }
    EXPECT_THAT(course.server.Requests(), IsEmpty());
    // On the server, too.
    EXPECT_EQ(run.Get("%2e%2e%2fpark?a#b"), nullptr);
    // The name has no slash and passes, but goes out escaped: "%" becomes "%25", "?" becomes "%3F"
    // and "#" becomes "%23", so the server sees one literal file name. As the manifest doesn't
    // know it, the file is the name plus ".bundle", without the ".1".
    EXPECT_EQ(course.server.Count("/win/%252e%252e%252fpark%3Fa%23b.bundle"), 1);
}

TEST(BundleManagerTest, TheStartOpensWhatNearlyEveryScreenNeedsAndFetchesTheFirstPlaces) {
    const std::vector<std::string> places = {"new_user_adv",    "mini_level_1", "mini_level_2",
                                             "conference_room", "nyc_park",     "govOffice"};
    Course course(places);
    for (const char* name : {"images", "face_animations", "sheets", "avatars", "phonemes"})
        Files::Write(course.files / (std::string("bundles/") + name + ".bundle"), course.BytesOf("nyc_park"));
    GameRun run(course);
    Object::New("Bundles").Add<BundleInit>();
    run.app.Step();
    for (const char* name : {"images.bundle", "face_animations.bundle", "sheets.bundle", "avatars.bundle"})
        EXPECT_TRUE(run.bundles.IsAssetBundleDownloaded(name)) << name;
    // It ships like the other four but isn't opened at the start.
    EXPECT_FALSE(run.bundles.IsAssetBundleDownloaded("phonemes.bundle"));
    run.StepUntil([&] { return run.FilesHere().size() == places.size(); });
    run.StepToRest();
    // Two requests are one HEAD and one fetch, so each place came at the first attempt and only
    // once. The rest before it gives surplus requests time to show.
    for (const std::string& place : places) EXPECT_EQ(course.server.Count(Course::PathOf(place)), 2) << place;
    EXPECT_THAT(run.TakeLog(LogLevel::Error), IsEmpty());
}

}  // namespace
