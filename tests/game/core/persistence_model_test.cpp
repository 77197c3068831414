/*
 * Checks how the saved texts get from memory into save.dat and back: when a change is written,
 * what a damaged file leaves behind, and what happens when the disk is full or the workers are
 * late. Time passes only through app.Step, after which Tick makes the model look at the clock and
 * waits for the worker that writes. saveImmediate writes without that wait. Tests that begin with
 * a file on disk must load it before they can save, as the model doesn't replace a file that it
 * hasn't read.
 */
#include "game/core/persistence/persistence_model.h"

#include <sys/resource.h>

#include <csignal>
#include <future>
#include <thread>

#include "engine/core/frame.h"
#include "engine/core/main_queue.h"
#include "game/core/store/text_records.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using namespace std::string_view_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// The key that a new save holds, with the value "1". It's spelled out again within the bytes
// below, so the two have to change together.
constexpr std::string_view kMarker = "R_SAVE_TUTORIAL_FIN";
/// The file of a new save.
constexpr std::string_view kNewSave =
    "\0\1\0\0\0\xFF\xFF\xFF\xFF\1\0\0\0\0\0\0\0"
    "\x11\1\0\0\0\2\0\0\0"
    "\6\2\0\0\0\x13R_SAVE_TUTORIAL_FIN"
    "\6\3\0\0\0\1"
    "1\x0B"sv;
// The 17 bytes are exactly the first line of the literal above, and the handmade files below begin
// with them. The sv suffix matters there: without it the view would end at the first zero byte,
// which is the very first one. The "1" near the end stands in a literal of its own because "\11"
// would be read as one octal escape.
constexpr std::string_view kHeader = kNewSave.substr(0, 17);

void Fail(const std::string&) { throw std::runtime_error("a listener failed"); }

/// While it lives, no file can grow beyond so many bytes.
class DiskWithRoomFor {
public:
    // Going over the limit raises SIGXFSZ, which by default ends the process. When it's ignored,
    // the write fails with an error that the model can handle. signal_ is the first member, so the
    // signal is already ignored when the limit comes down.
    explicit DiskWithRoomFor(rlim_t bytes) : signal_(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &before_);
        // Only the soft limit is lowered. The hard one stays as it was, since a process without
        // privileges couldn't raise it again afterwards.
        const rlimit limit{bytes, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    // Undone in reverse: the limit goes up before the signal gets its former handler back, so no
    // write in between can end the process.
    ~DiskWithRoomFor() {
        setrlimit(RLIMIT_FSIZE, &before_);
        std::signal(SIGXFSZ, signal_);
    }

private:
    void (*signal_)(int);
    rlimit before_{};
};

// Returns when no worker has anything left to do, so a test can look at the file right after it.
void AwaitWorkers() {
    while (Workers::IsBusy()) std::this_thread::yield();
}

/// While it lives, no worker comes to what it is given.
class BusyWorkers {
public:
    // A promise gives out its future once, so it's shared and each task holds a copy. The fifty
    // tasks all wait for the same end, and whatever is given to the workers later has to queue
    // behind them.
    BusyWorkers() {
        const std::shared_future end = end_.get_future().share();
        for (int i = 0; i < 50; ++i) Workers::Run([end] { end.wait(); });
    }
    // Releases the tasks and then waits for the queue to run dry. After the scope ends, the writes
    // that were held up have had their turn, and a test can check what they did to the file.
    ~BusyWorkers() {
        end_.set_value();
        AwaitWorkers();
    }

private:
    std::promise<void> end_;
};

class PersistenceModelTest : public GameTest {
public:
    /// The timer's call, and what a worker then does.
    void Tick() {
        save.update();
        AwaitWorkers();
    }
    std::vector<std::string> Errors() { return TakeLog(LogLevel::Error); }
    void Write(std::string_view bytes) { Files::Write(file, bytes); }
    /// A save file of these texts.
    void WriteTexts(std::vector<std::string_view> texts) { Write(TextRecords::Write(texts)); }
    // Gives "none" for a file that isn't there, so that tests can compare with plain text.
    std::string Saved() { return Files::Read(file).value_or("none"); }

    const std::string file = folder / "save.dat";
    PersistenceModel& save = PersistenceModel::main();
};

TEST_F(PersistenceModelTest, NumbersAndFlagsAreTextsAndZeroIsAnEmptyOne) {
    // Zero and false aren't stored for a key that doesn't exist yet. A key that exists keeps its
    // place with an empty text, so _scalars still has it while hasValue says no.
    save.setInt("absent", 0);
    save.setBool("absent", false);
    EXPECT_FALSE(save._scalars->Has("absent"));
    save.setInt("count", -5);
    EXPECT_EQ(save.getString("count"), "-5");
    save.setInt("count", 0);
    EXPECT_TRUE(save._scalars->Has("count"));
    EXPECT_FALSE(save.hasValue("count"));
    save.SetNoLocks(true);
    EXPECT_EQ(save.getString("no_locks"), "1");
    EXPECT_TRUE(save.no_locks());

    // Spaces around a number and a leading sign are accepted. Text that isn't a whole number gives
    // 0, and so does 9999999999, which is beyond the 2147483647 that a 32-bit int can hold.
    const std::pair<const char*, int> texts[] = {{"abc", 0}, {" 7 ", 7}, {"-3", -3},
                                                 {"+4", 4},  {"1.5", 0}, {"9999999999", 0}};
    for (const auto& [text, number] : texts) EXPECT_EQ(PersistenceModel::ToInt(text), number) << text;

    save.setString("", "lost");
    EXPECT_THAT(Errors(), ElementsAre("PersistenceModel key was set to null. value was:lost"));
}

TEST_F(PersistenceModelTest, TheStateAsTextGoesOutAndInAgain) {
    EXPECT_EQ(save.getFullStateString(), "R_SAVE_TUTORIAL_FIN:1\r\n");
    // The account token must not show up in the text that goes out.
    save.setString("persist.account.token", "secret");
    EXPECT_EQ(save.getFullStateString(), "R_SAVE_TUTORIAL_FIN:1\r\n");
    // The two directions differ in form: lines of "key:value" go out, a list of alternating keys
    // and values separated by commas comes in. It replaces the whole state, so the marker is gone.
    // b gets the empty text between its commas, and "odd" is dropped for want of a value.
    save.setFullStateString("a,1,b,,odd");
    EXPECT_EQ(*save._scalars, (SavedTexts{{"a", "1"}, {"b", ""}}));
}

TEST_F(PersistenceModelTest, ChangesAreWrittenASecondAfterTheLastOne) {
    // Writes what the start has left to save, so the cases below see no change but their own.
    save.saveImmediate();
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"set", [&] { save.setString("a", "1"); }},
        {"cleared though absent", [&] { save.clearValue("absent"); }},
        {"asked for", [&] { save.save(); }},
        {"reset", [&] { save.reset(); }},
    };
    // Each change is made at 0 and again at 0.5 seconds, and the first look is at 1.5. For three
    // of them the second change starts the wait anew, so exactly one second has passed, which
    // isn't enough; 0.01 later it is. Setting "a" to the same "1" again is no change, so that wait
    // began at 0 and the file is there at the first look.
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        Files::Remove(file);
        change();
        app.Step(0.5);
        change();
        app.Step(1.0);
        Tick();
        // A value that is set again to what it is doesn't begin the second anew.
        EXPECT_EQ(Files::Exists(file), std::string_view(name) == "set");
        app.Step(0.01);
        Tick();
        EXPECT_TRUE(Files::Exists(file));
        Files::Remove(file);
        // Nothing has changed since the last write, so even a long time brings no new one.
        app.Step(40);
        Tick();
        EXPECT_FALSE(Files::Exists(file));
    }
}

TEST_F(PersistenceModelTest, ChangesThatKeepComingAreWrittenEveryHalfMinute) {
    save.saveImmediate();
    std::vector<int> written;
    // A change comes each half second, so there's never a quiet second, and the model is ticked at
    // the full ones. More than thirty seconds must have passed for a write: at 30 it's exactly
    // thirty, so the first comes at 31. The second comes at 62, not at 61, for the same reason.
    for (int half = 0; half <= 124; ++half) {
        save.setInt("steps", half + 1);
        if (half % 2 == 0) {
            Files::Remove(file);
            Tick();
            if (Files::Exists(file)) written.push_back(half / 2);
        }
        app.Step(0.5);
    }
    EXPECT_THAT(written, ElementsAre(31, 62));
}

TEST_F(PersistenceModelTest, ANewSaveHasTheBytesThatItAlwaysHad) {
    save.saveImmediate();
    EXPECT_EQ(Saved(), kNewSave);
    // A finished write leaves no helper file beside the save.
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save.dat"));
}

TEST_F(PersistenceModelTest, WhatWasSavedIsThereAfterARestart) {
    // Longer than the 65,535 bytes that a 16-bit length could count.
    const std::string longText(70'000, 'x');
    save.setString("progress.name", "Zoë\n茶");
    save.setString("progress.story", longText);
    save.setInt("progress.stars", 3);
    save.setString("progress.words.dict", R"({"tea":2,"cup":1})");
    save.setString("progress.pronunciation.all_learned_phonemes", R"(["AH","T"])");
    // Leaves the key with an empty text, which must come back from the file too and not be
    // dropped.
    save.setInt("emptied", 1);
    save.setInt("emptied", 0);
    const SavedTexts before = *save._scalars;
    save.saveImmediate();

    // Empties the memory, so that whatever is found afterwards comes from the file.
    save.setFullStateString("");
    save.kickOff(false);
    EXPECT_EQ(*save._scalars, before);
    EXPECT_EQ(globals.Get<std::string>("progress.name"), "Zoë\n茶");
    EXPECT_EQ(globals.Get<std::string>("progress.story"), longText);
    EXPECT_EQ(globals.Get<int>("progress.stars"), 3);
    EXPECT_EQ(globals.Get<std::string>(kMarker), "1");
    // The file holds plain texts. On loading, the JSON under these two keys is turned into a
    // dictionary and a set for the globals.
    EXPECT_EQ((*globals.Get<Dictionary<std::string, int>>("progress.words.dict")),
              (Dictionary<std::string, int>{{"tea", 2}, {"cup", 1}}));
    EXPECT_EQ(*globals.Get<Set<std::string>>("progress.pronunciation.all_learned_phonemes"),
              (Set<std::string>{"AH", "T"}));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(PersistenceModelTest, SkippingTheFileOnlyMakesTheRemoteSideReady) {
    WriteTexts({"a", "1"});
    // The file does hold "a", so its absence afterwards shows that the file wasn't read.
    save.kickOff(true);
    EXPECT_TRUE(save.remoteReady());
    EXPECT_FALSE(save.hasValue("a"));
}

TEST_F(PersistenceModelTest, ItReadsEveryFormThatATextMayHave) {
    const struct {
        const char* name;
        std::string_view records;
        std::vector<std::pair<std::string, std::string>> pairs;
    } cases[] = {
        {"nothing", "\x11\1\0\0\0\0\0\0\0\x0B"sv, {}},
        {"a reference",
         "\x11\1\0\0\0\4\0\0\0\6\2\0\0\0\1a\6\3\0\0\0\1b\6\7\0\0\0\1c\x09\3\0\0\0\x0B"sv,
         {{"a", "b"}, {"c", "b"}}},
        {"a null", "\x11\1\0\0\0\2\0\0\0\6\2\0\0\0\1a\x0A\x0B"sv, {{"a", ""}}},
        {"a short run of nulls", "\x11\1\0\0\0\2\0\0\0\6\2\0\0\0\1a\x0D\1\x0B"sv, {{"a", ""}}},
        {"a long run of nulls", "\x11\1\0\0\0\2\0\0\0\6\2\0\0\0\1a\x0E\1\0\0\0\x0B"sv, {{"a", ""}}},
    };
    // Nulls count as empty texts, whether alone or in a run, and a reference gives the text it
    // points back to, so "c" reads "b" as well. The pairs are compared as a sequence, which checks
    // their order too. None of these forms may be taken for damage.
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        Write(std::string(kHeader).append(one.records));
        save.loadLocal();
        EXPECT_EQ((std::vector<std::pair<std::string, std::string>>(save._scalars->begin(), save._scalars->end())),
                  one.pairs);
        EXPECT_THAT(Errors(), IsEmpty());
        EXPECT_FALSE(Files::Exists(file + ".bad"));
    }
}

// There are two outcomes. A file that can't be read at all leaves the state as it was, here "own".
// One that is read in part replaces the state with whatever was usable, and a pair that fails
// doesn't stop those after it: with broken words JSON both "a" and "b" arrive. A listener that
// throws doesn't undo its value, so "bad.ear" stays. In each case the bytes are kept as ".bad",
// even for the single text, which logs no error.
TEST_F(PersistenceModelTest, AFileThatDoesntLoadIsKeptBesideTheSave) {
    const std::string header(kHeader);
    constexpr const char* kUnreadable = "PERSISTENCE: Could not open save file.";
    constexpr const char* kHalfRead = "Device had problem reading local data.";
    const struct {
        const char* name;
        std::string bytes;
        const char* error;
        std::vector<std::string> keys;
    } cases[] = {
        {"empty", "", kUnreadable, {"own"}},
        {"noise", "\x7F\xE0 noise \x03", kUnreadable, {"own"}},
        {"a length that only the file claims",
         header + std::string("\x11\1\0\0\0\xFE\xFF\xFF\x7F\x0B"sv),
         kUnreadable,
         {"own"}},
        {"a negative length", header + std::string("\x11\1\0\0\0\xFE\xFF\xFF\xFF\x0B"sv), kUnreadable, {"own"}},
        {"a text of two gigabytes",
         header + std::string("\x11\1\0\0\0\2\0\0\0\6\2\0\0\0\xFF\xFF\xFF\xFF\7ab"sv),
         kUnreadable,
         {"own"}},
        {"a text's length without end",
         header + std::string("\x11\1\0\0\0\2\0\0\0\6\2\0\0\0\xFF\xFF\xFF\xFF\xFF\xFF\xFF"sv),
         kUnreadable,
         {"own"}},
        {"two billion nulls",
         header + std::string("\x11\1\0\0\0\xFE\xFF\xFF\x7F\x0E\xFE\xFF\xFF\x7F\x0B"sv),
         kHalfRead,
         {}},
        {"more nulls than items", header + std::string("\x11\1\0\0\0\2\0\0\0\x0E\3\0\0\0\x0B"sv), kUnreadable, {"own"}},
        {"a reference to a later text",
         header + std::string("\x11\1\0\0\0\2\0\0\0\x09\3\0\0\0\6\3\0\0\0\1a\x0B"sv),
         kUnreadable,
         {"own"}},
        {"a single text", header + std::string("\6\1\0\0\0\1a\x0B"sv), nullptr, {"own"}},
        {"three texts", TextRecords::Write(std::array{"a"sv, "1"sv, "b"sv}), kHalfRead, {"a"}},
        {"words that are no JSON",
         TextRecords::Write(std::array{"a"sv, "1"sv, "progress.words.dict"sv, "{"sv, "b"sv, "3"sv}),
         kHalfRead,
         {"a", "b"}},
        {"a listener that fails",
         TextRecords::Write(std::array{"a"sv, "1"sv, "bad.ear"sv, "2"sv, "b"sv, "3"sv}),
         kHalfRead,
         {"a", "bad.ear", "b"}},
    };
    globals.AddListener("bad.ear", Bind<&Fail>(), false);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // Gives each case the same state to begin with, so the keys afterwards tell whether the
        // file replaced it.
        save.setFullStateString("own,1");
        Write(one.bytes);
        save.loadLocal();
        EXPECT_EQ(Errors(), one.error ? std::vector<std::string>{one.error} : std::vector<std::string>());
        std::vector<std::string> keys;
        for (const auto& [key, value] : *save._scalars) keys.push_back(key);
        EXPECT_EQ(keys, one.keys);
        save.saveImmediate();
        EXPECT_EQ(Files::Read(file + ".bad"), one.bytes);
        // Frees the name for the next case, whose bytes would otherwise have to go under another
        // one.
        Files::Remove(file + ".bad");
    }
}

TEST_F(PersistenceModelTest, ASaveThatNobodyHasReadIsNotReplaced) {
    WriteTexts({"progress.stars", "40"});
    const std::string before = Saved();
    save.setString("a", "1");
    // The file has 40 stars that the model knows nothing of. Neither the immediate save nor the
    // delayed one may write over them. Once loadLocal has read them, saving works again and keeps
    // them beside the new "a".
    save.saveImmediate();
    app.Step(2);
    Tick();
    EXPECT_EQ(Saved(), before);
    save.loadLocal();
    save.setString("a", "2");
    save.saveImmediate();
    save.loadLocal();
    EXPECT_EQ(*save._scalars, (SavedTexts{{"progress.stars", "40"}, {"a", "2"}}));
}

TEST_F(PersistenceModelTest, WhatWasSetWhileTheGameEndsIsSaved) {
    save.loadLocal();
    save.saveImmediate();
    save.setString("progress.last", "seen at the end");
    // No time passes after the change, so it isn't the usual second of waiting that writes it but
    // the end phase.
    FrameSteps::Run(FramePhase::End);
    save.loadLocal();
    EXPECT_EQ(save.getString("progress.last"), "seen at the end");
}

TEST_F(PersistenceModelTest, NoDamagedSavePushesOutAnEarlierOne) {
    // The third file has the same bytes as the first, so it isn't kept again. The folder ends up
    // with save.dat, .bad and .bad2.
    for (const char* bytes : {"first", "second", "first"}) {
        Write(bytes);
        save.loadLocal();
    }
    EXPECT_EQ(Files::Read(file + ".bad"), "first");
    EXPECT_EQ(Files::Read(file + ".bad2"), "second");
    EXPECT_THAT(Files::List(folder.Path()), SizeIs(3));
}

TEST_F(PersistenceModelTest, AStartClearsWhatKilledWritesAndEarlierDamageHaveLeft) {
    WriteTexts({"progress.stars", "40"});
    const auto now = std::filesystem::last_write_time(file);
    int age = 0;
    // Each file is made an hour older than the one before. Of the damaged saves the newest by its
    // time stays, not the lowest number: .bad2 is one hour old, .bad two. The endings that look
    // like unfinished writes go, and save2.dat stays because it's another save.
    for (const char* ending : {".bad2", ".bad", ".bad3", ".x7Yq2Z", ".bad.k3mN0p"}) {
        Files::Write(file + ending, ending);
        std::filesystem::last_write_time(file + ending, now - std::chrono::hours(++age));
    }
    Files::Write(folder / "save2.dat", "another");
    save.kickOff(false);
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save.dat", "save.dat.bad2", "save2.dat"));
    EXPECT_EQ(save.getString("progress.stars"), "40");
}

TEST_F(PersistenceModelTest, WhatCantEvenBeReadMakesRoomForTheNextSave) {
    // Puts a folder where the save file should be. It can't be read as a file, but it can be moved
    // aside as a whole with what is in it.
    Files::Write(file + "/inside", "kept");
    save.loadLocal();
    EXPECT_THAT(Errors(), ElementsAre("PERSISTENCE: Could not open save file."));
    save.saveImmediate();
    EXPECT_EQ(Saved(), kNewSave);
    EXPECT_EQ(Files::Read(file + ".bad/inside"), "kept");
}

TEST_F(PersistenceModelTest, NothingIsLostWhicheverByteOfTheFileIsWrong) {
    WriteTexts({"progress.a", "12", "progress.words.dict", R"({"tea":2})", "b", "", "progress.c", "Zoë"});
    const std::string whole = Saved();
    std::vector<std::string> damaged;
    // Makes three damaged files for each byte: one cut off before it, one with its lowest bit
    // flipped, one with its eight bits inverted.
    for (size_t i = 0; i < whole.size(); ++i) {
        damaged.push_back(whole.substr(0, i));
        for (const int change : {0x01, 0xFF}) {
            damaged.push_back(whole);
            damaged.back()[i] = char(damaged.back()[i] ^ change);
        }
    }
    int refused = 0;
    for (const std::string& bytes : damaged) {
        Write(bytes);
        save.loadLocal();
        const bool hasFailed = !Errors().empty();
        refused += hasFailed;
        save.saveImmediate();
        // If a .bad file was there to remove, the old bytes were kept and nothing is lost.
        // Otherwise the file must have loaded without an error, and the lines below check that the
        // new save has everything.
        if (Files::Remove(file + ".bad")) continue;
        EXPECT_FALSE(hasFailed);
        // Then only letters of its texts differ, and all of them are in the new file.
        const auto texts = TextRecords::Read(bytes);
        ASSERT_TRUE(texts);
        EXPECT_THAT(*texts, SizeIs(8));
        EXPECT_EQ(Saved().size(), whole.size());
    }
    // Guards against a loader that accepts nearly anything: more than a third of the damaged files
    // must be refused.
    EXPECT_GT(refused, int(whole.size()));
}

TEST_F(PersistenceModelTest, AnyByteOfAnyValueIsReadOrRefused) {
    const std::string whole = TextRecords::Write(std::array{"a"sv, "1"sv, "bc"sv, ""sv});
    for (size_t i = 0; i < whole.size(); ++i) {
        // Tries the 256 values at each place in the file. Reading may give nothing or throw a
        // runtime_error, but another exception, a crash or more than the four texts fails the
        // test.
        for (int byte = 0; byte < 256; ++byte) {
            std::string bytes = whole;
            bytes[i] = char(byte);
            try {
                if (const auto items = TextRecords::Read(bytes)) EXPECT_LE(items->size(), 4u);
            } catch (const std::runtime_error&) {
            }
        }
    }
}

TEST_F(PersistenceModelTest, AFullDiskLeavesTheOldFileIsToldOnceAndTriedAgain) {
    int told = 0;
    dispatcher.AddListener(PersistenceModel::NO_ROOM, Callback<void()>::Of([&] { ++told; }));
    // The second Tick lets the model act on how the write of the first one ended. It doesn't start
    // another attempt at once: a wait of 60 seconds below logs a single error.
    const auto wait = [&](double seconds) {
        app.Step(seconds);
        Tick();
        Tick();
    };
    save.saveImmediate();
    save.setString("long", std::string(1000, 'x'));
    // The long value needs over 1000 bytes and the disk has room for 500. The failure is told
    // once, and the retry within the same shortage logs an error but isn't told again. A write
    // that succeeds ends the shortage, so the second round is told anew and the count reaches 2.
    for (const int times : {1, 2}) {
        {
            const DiskWithRoomFor room(500);
            save.saveImmediate();
            EXPECT_THAT(Errors(), ElementsAre("PERSISTENCE: Could not save to file."));
            wait(0.1);
            EXPECT_EQ(told, times);
            wait(60);
            EXPECT_THAT(Errors(), ElementsAre("PERSISTENCE: Could not save to file."));
            EXPECT_EQ(told, times);
            // A write that fails halfway must not leave its partial file behind.
            EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save.dat"));
        }
        if (times == 1) EXPECT_EQ(Saved(), kNewSave);
        wait(60);
        EXPECT_GT(Saved().size(), 1000u) << "somebody has made room";
        // Gives the second round something new to save.
        save.setString("more", "more");
    }
}

TEST_F(PersistenceModelTest, ASaveThatCantBeWrittenIsToldOnceAndTriedAgain) {
    int told = 0;
    dispatcher.AddListener(PersistenceModel::NOT_WRITTEN, Callback<void()>::Of([&] { ++told; }));
    save.saveImmediate();
    Files::Remove(file);
    // A folder with something in it takes the place of the file. The model has already written its
    // save here, so it doesn't set the folder aside as in the test of what can't be read, and each
    // attempt fails. Three attempts log three errors but are told once.
    Files::Write(file + "/in_the_way", "");
    for (int i = 0; i < 3; ++i) {
        save.saveImmediate();
        Tick();
    }
    EXPECT_EQ(told, 1);
    EXPECT_THAT(Errors(), SizeIs(3));
    Files::Remove(file);
    app.Step(60);
    Tick();
    EXPECT_EQ(Saved(), kNewSave);
}

TEST_F(PersistenceModelTest, NothingOlderComesOverSomethingNewer) {
    const std::string fresh = TextRecords::Write(std::array{"a"sv, "new"sv});
    // Leaves a write that is due: the two seconds are more than the one that must pass after a
    // change. The next update hands it to a worker.
    const auto change = [&](const char* value) {
        save.setFullStateString(std::string("a,") + value);
        save.save();
        app.Step(2);
    };
    {
        const BusyWorkers busy;
        change("old");
        save.update();
        EXPECT_EQ(Saved(), "none") << "the disk doesn't hold up the frame";
        change("new");
        // Written by the calling thread while the older write still waits in the queue. When the
        // workers get to that one, it must not put "old" back.
        save.saveImmediate();
        EXPECT_EQ(Saved(), fresh);
    }
    EXPECT_EQ(Saved(), fresh) << "though the worker came later";

    // And whatever the worker has come to meanwhile.
    for (int delay = 0; delay < 20; ++delay) {
        change("old");
        save.update();
        // Lets the worker get further each time, from no pause up to 5.7 milliseconds, so "new"
        // arrives before, during or after the write of "old". Odd rounds save at once, even ones
        // leave it to the ticks.
        std::this_thread::sleep_for(std::chrono::microseconds(300 * delay));
        change("new");
        if (delay % 2) save.saveImmediate();
        // The first may find the old one still under way.
        Tick();
        Tick();
        ASSERT_EQ(Saved(), fresh) << delay;
    }
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("save.dat"));
}

TEST_F(PersistenceModelTest, WhatNoWorkerCameToIsWrittenBeforeItIsNeeded) {
    const BusyWorkers busy;
    // Ends with a write that a worker has been given but can't begin while busy lives.
    const auto handOver = [&] {
        save.setFullStateString("a,1");
        save.save();
        app.Step(2);
        save.update();
    };
    handOver();
    save.setFullStateString("");
    // The memory was emptied just before, so "a" can only come back if the waiting write is
    // carried out before the file is read.
    save.loadLocal();
    EXPECT_EQ(save.getString("a"), "1");
    Files::Remove(file);
    handOver();
    // The waiting state belongs to save.dat and has to get there before the model turns to
    // save2.dat.
    save.switchToSave("2");
    EXPECT_EQ(Saved(), TextRecords::Write(std::array{"a"sv, "1"sv}));
    Files::Remove(file);
    {
        // A model of its own, so that its destructor runs here. Begin gives it a new save to
        // write, and as no worker comes, the file is still missing inside the block. The
        // destructor has to write it.
        PersistenceModel atTheEnd;
        atTheEnd.Begin();
        app.Step(2);
        atTheEnd.update();
        EXPECT_NE(Saved(), kNewSave);
    }
    EXPECT_EQ(Saved(), kNewSave);
}

TEST_F(PersistenceModelTest, AnotherSaveHasAFileOfItsOwnInTheSameFolder) {
    Files::Write(folder / "save2.dat", TextRecords::Write(std::array{"second"sv, "1"sv}));
    save.switchToSave("2");
    EXPECT_EQ(*save._scalars, (SavedTexts{{"second", "1"}}));
    // The key becomes part of the file name, so one that could lead out of the folder or has a
    // dot, a space or a letter beyond ASCII is refused with a single error. The current save stays
    // as it is.
    for (const char* key : {"../x", "/etc/x", "a.b", "a b", "é"}) {
        save.switchToSave(key);
        EXPECT_EQ(*save._scalars, (SavedTexts{{"second", "1"}}));
        EXPECT_THAT(Errors(), SizeIs(1)) << key;
    }
    // Letters, digits, hyphen and underscore are accepted. There is no such file yet, so the state
    // is that of a new save and holds nothing of the one before.
    save.switchToSave("new-1_B");
    EXPECT_EQ(*save._scalars, (SavedTexts{{std::string(kMarker), "1"}}));
    save.saveImmediate();
    EXPECT_TRUE(Files::Exists(folder / "savenew-1_B.dat"));
    save.switchToSave();
    save.saveImmediate();
    EXPECT_TRUE(Files::Exists(file));
}

}  // namespace
