#include "engine/device/device.h"
#include "engine/scene/object.h"
#include "game/core/persistence/android_persistence_strategy.h"
#include "game/core/persistence/ios_persistence_strategy.h"
#include "game/core/persistence/mock_persistence_strategy.h"
#include "game/core/persistence/persistence_init.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/store/text_records.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// This is 2023-11-14 22:13:20 UTC, late enough in the day that a zone two hours ahead already
// shows the 15th, which the status test relies on.
constexpr int64_t kNow = 1'700'000'000;

/// Does what a test asks for, and remembers what was asked of it.
class Recorder : public MockPersistenceStrategy {
public:
    void Push(SaveStateObject state) override {
        calls.push_back("push");
        // Runs inside Push, so a test can let the push succeed or fail before RemotePush returns.
        // The state shares its scalars with the save, which is why a stamp added here shows up in
        // the model.
        onPush(state);
    }
    void Pull() override { calls.push_back("pull"); }
    void Start() override { calls.push_back("start"); }

    // Hands over the calls and leaves the list empty, so each expectation sees just what happened
    // since the previous Take.
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
    std::function<void(SaveStateObject&)> onPush = [](SaveStateObject&) {};
    std::vector<std::string> calls;
};

class PersistenceRemoteTest : public GameTest {
public:
    // The model outlives a single test, so its scalars are emptied and its strategy replaced
    // before the listeners are added.
    PersistenceRemoteTest() {
        Clock::Instance().SetWallClock(DateTime::FromUnixSeconds(kNow));
        save.setFullStateString("");
        save.remote = recorder;
        dispatcher.AddListener(PersistenceModel::REMOTE_READY, Bind<&PersistenceRemoteTest::OnReady>(this));
        dispatcher.AddListener(PersistenceModel::REMOTE_LOAD_COMPLETE, Bind<&PersistenceRemoteTest::OnLoaded>(this));
        dispatcher.AddListener(PersistenceModel::REMOTE_SAVE_COMPLETE, Bind<&PersistenceRemoteTest::OnSaved>(this));
        dispatcher.AddListener(PersistenceModel::REMOTE_FAIL, Bind<&PersistenceRemoteTest::OnFailed>(this));
    }
    std::vector<std::string> Heard() { return std::exchange(heard_, {}); }
    std::vector<std::string> Errors() { return TakeLog(LogLevel::Error); }
    // Writes the stamp as text straight into the scalars, past the model's setters, so a test can
    // place a push at a chosen moment.
    void SetStamp(int64_t time) { (*save._scalars)["TIME_STAMP"] = std::to_string(time); }

    PersistenceModel& save = PersistenceModel::main();
    std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();

private:
    void OnReady() { heard_.push_back("ready"); }
    void OnLoaded() { heard_.push_back("loaded"); }
    void OnSaved() { heard_.push_back("saved"); }
    void OnFailed() { heard_.push_back("failed"); }
    std::vector<std::string> heard_;
};

// A pair is left out of the joined form if its key or value contains the separator #, since one
// extra # would shift the pairs behind it. An empty value is kept, as in "b#". Text and bytes must
// carry the same pairs.
TEST_F(PersistenceRemoteTest, TheJoinedFormCarriesWhatItCanAndNothingSecret) {
    const struct {
        const char* name;
        SavedTexts pairs;
        const char* joined;
    } cases[] = {
        {"nothing", {}, ""},
        {"a value that can't go", {{"a", "1"}, {"b", "x#y"}}, "a#1"},
        {"a key that would shift the rest", {{"a#", "1"}, {"b", "2"}}, "b#2"},
        {"the account's token", {{"persist.account.token", "secret"}, {"b", ""}}, "b#"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        const SaveStateObject state{std::make_shared<SavedTexts>(one.pairs)};
        EXPECT_EQ(state.GetBigString(), one.joined);
        SaveStateObject joined, binary;
        joined.ReadBigString(state.GetBigString());
        binary.readBinary(state.GetBytes());
        EXPECT_EQ(*joined.scalars, *binary.scalars);
    }
    SaveStateObject state;
    // The text splits into "a", "1", "" and "", which makes a second pair with empty key and empty
    // value.
    state.ReadBigString("a#1##");
    EXPECT_EQ(*state.scalars, (SavedTexts{{"a", "1"}, {"", ""}}));
    // The third piece has no partner and is dropped. The pair with the empty key is gone too,
    // because reading replaces the earlier content.
    state.ReadBigString("a#1#odd");
    EXPECT_EQ(*state.scalars, (SavedTexts{{"a", "1"}}));
    // Unreadable bytes throw before the scalars are touched, so the pair read earlier must still
    // be there. Text without a separator, in contrast, is accepted and empties them.
    EXPECT_THROW(state.readBinary("noise"), std::runtime_error);
    EXPECT_EQ(*state.scalars, (SavedTexts{{"a", "1"}}));
    state.ReadBigString("no separator");
    EXPECT_EQ(*state.scalars, SavedTexts());
}

// The limit lies between five and six seconds: a stamp of kNow - 5 is still pulled, one of kNow -
// 6 is skipped with a log line. A stamp of 0 is pulled in spite of its age. The strategy is
// started in either case.
TEST_F(PersistenceRemoteTest, ASaveIsPulledUnlessItWasPushedAWhileAgo) {
    const std::pair<int64_t, bool> cases[] = {{0, true}, {kNow - 3, true}, {kNow - 5, true}, {kNow - 6, false}};
    for (const auto& [stamp, isPulled] : cases) {
        SetStamp(stamp);
        save.startRemoteStrategy();
        EXPECT_EQ(recorder->Take(),
                  isPulled ? std::vector<std::string>({"start", "pull"}) : std::vector<std::string>{"start"});
        EXPECT_EQ(TakeLog(LogLevel::Info),
                  isPulled ? std::vector<std::string>()
                           : std::vector<std::string>{"skipping remote load because local save is current"});
    }
    // Without a strategy the start ends with an error in the log instead of using the null
    // pointer.
    save.remote = nullptr;
    save.startRemoteStrategy();
    EXPECT_THAT(Errors(), ElementsAre("remote was null"));
}

TEST_F(PersistenceRemoteTest, OnlyChangesArePushedAndAFailedPushIsTriedAgain) {
    save.setString("a", "1");
    // Reports the failure while Push is still running. The change has to stay pending, so the next
    // RemotePush reaches the strategy again without a new setString.
    recorder->onPush = [&](SaveStateObject&) { save.setRemoteFailure(); };
    save.RemotePush();
    EXPECT_THAT(Heard(), ElementsAre("failed"));
    recorder->onPush = [&](SaveStateObject& state) {
        state.AddTimeStamp();
        save.setSaveComplete();
    };
    save.RemotePush();
    EXPECT_THAT(recorder->Take(), ElementsAre("push", "push"));
    EXPECT_THAT(Heard(), ElementsAre("saved"));
    // The payload is the save itself.
    EXPECT_EQ(save.LocalTimeStampFromLastPush(), kNow);
    save.RemotePush();
    EXPECT_THAT(recorder->Take(), IsEmpty());
    // Nothing has changed since the last push, so the strategy isn't called, yet the listeners
    // still hear that the save is complete. Code waiting for that event doesn't hang on an
    // unchanged save.
    EXPECT_THAT(Heard(), ElementsAre("saved"));
    save.setString("a", "2");
    save.RemotePush();
    EXPECT_THAT(recorder->Take(), ElementsAre("push"));
}

// Merge starts from the local values, so a plain key that exists only in the remote copy is
// dropped, as progress.b is. A key is protected if it has more text after ADV_KEY, or if the
// remote copy holds its R_SAVE_ mark; a mark found only locally doesn't count. Protected keys take
// the larger number: 7 against 10 gives 10. Text that is no number loses to a number, and two such
// texts give "0". If the key is missing locally, the remote text is taken over unchanged.
TEST_F(PersistenceRemoteTest, MergingKeepsTheLargerNumberOfProtectedKeysAndElseTheLocalValue) {
    const struct {
        const char* name;
        SavedTexts remote, local, merged;
    } cases[] = {
        {"plain keys", {{"progress.a", "9"}, {"progress.b", "9"}}, {{"progress.a", "2"}}, {{"progress.a", "2"}}},
        {"a larger number", {{"ADV_KEY1", "7"}}, {{"ADV_KEY1", "5"}}, {{"ADV_KEY1", "7"}}},
        {"a smaller number", {{"ADV_KEY1", "7"}}, {{"ADV_KEY1", "10"}}, {{"ADV_KEY1", "10"}}},
        {"no number", {{"ADV_KEY1", "3"}}, {{"ADV_KEY1", "x"}}, {{"ADV_KEY1", "3"}}},
        {"no numbers", {{"ADV_KEY1", "y"}}, {{"ADV_KEY1", "x"}}, {{"ADV_KEY1", "0"}}},
        {"a missing one", {{"ADV_KEY1", "y"}}, {}, {{"ADV_KEY1", "y"}}},
        {"too short", {{"ADV_KEY", "7"}, {"R_SAVE_", "1"}, {"", "1"}}, {{"ADV_KEY", "5"}}, {{"ADV_KEY", "5"}}},
        {"protected", {{"R_SAVE_k", "1"}, {"k", "4"}}, {{"k", "3"}}, {{"k", "4"}}},
        {"protected and missing", {{"R_SAVE_k", "1"}, {"k", "2"}}, {}, {{"k", "2"}, {"R_SAVE_k", "1"}}},
        {"protected and nowhere", {{"R_SAVE_k", "1"}}, {}, {}},
        {"protected here only", {{"k", "4"}}, {{"R_SAVE_k", "1"}, {"k", "3"}}, {{"R_SAVE_k", "1"}, {"k", "3"}}},
    };
    for (const auto& one : cases)
        EXPECT_EQ(*PersistenceModel::Merge(one.remote, std::make_shared<SavedTexts>(one.local)), one.merged)
            << one.name;
    // The counterpart for the smaller number also prefers a number to a text that is none.
    EXPECT_EQ(PersistenceModel::MergeLowest("-2", "x"), "-2");
}

// Equal stamps are tested before a missing remote stamp: 0 against 0 counts as the same data,
// while 0 against 50 counts as no remote data.
TEST_F(PersistenceRemoteTest, APulledCopyIsMergedWhenItsStampIsAnother) {
    const struct {
        int64_t remote, local;
        bool isMerged;
        const char* outcome;
    } cases[] = {
        {0, 0, false, "Remote Fetch Complete. Remote data was the same as local data"},
        {50, 50, false, "Remote Fetch Complete. Remote data was the same as local data"},
        {0, 50, false, "Remote Fetch Complete. No Remote Data for this user"},
        {60, 50, true, "Remote Fetch Complete. Merging remote into Local."},
        {40, 0, true, "Remote Fetch Complete. Merging remote into Local."},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.outcome);
        save.setFullStateString("");
        // A file left by an earlier case would hide a missing write, so its presence afterwards
        // proves that the merge was saved to disk.
        Files::Remove(folder / "save.dat");
        // A zero in the table means that the stamp is left out altogether, not that "0" is stored.
        if (one.local) SetStamp(one.local);
        SaveStateObject state;
        (*state.scalars)["ADV_KEY1"] = "7";
        if (one.remote) (*state.scalars)["TIME_STAMP"] = std::to_string(one.remote);
        save.SetRemoteData(state);
        EXPECT_EQ(save.getString("ADV_KEY1"), one.isMerged ? "7" : "");
        EXPECT_EQ(Files::Exists(folder / "save.dat"), one.isMerged);
        // The stamp belongs to the last push of this device, so merging a copy stamped 60 into a
        // save stamped 50 leaves 50.
        EXPECT_EQ(save.LocalTimeStampFromLastPush(), one.local);
        EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre(one.outcome));
        // The event comes for each outcome, also when there was nothing to merge, so that a
        // waiting listener can go on.
        EXPECT_THAT(Heard(), ElementsAre("loaded"));
    }
}

// POSIX zones count the hours west of Greenwich, so ABC-2 lies two hours ahead of UTC and kNow,
// 22:13 UTC, is shown as 00:13 on the next day.
TEST_F(PersistenceRemoteTest, TheStatusNamesThePushAndTheCopyInLocalTime) {
    setenv("TZ", "ABC-2", 1);
    tzset();
    EXPECT_EQ(save.GetRemoteStatus(), "Remote save not enabled.\r\nSave :...\r\nRead :...");
    SetStamp(kNow);
    EXPECT_EQ(save.GetRemoteStatus(), "Remote save not enabled.\r\nSave :11/15/2023 00:13\r\nRead :...");
    // The limits of int64_t are valid numbers but no dates that can be shown, and the last text is
    // no number. The status shows dots for them, as for a missing stamp.
    for (const char* damaged : {"9223372036854775807", "-9223372036854775808", "soon"}) {
        (*save._scalars)["TIME_STAMP"] = damaged;
        EXPECT_THAT(save.GetRemoteStatus(), HasSubstr("Save :...")) << damaged;
        // The result isn't checked; the call just has to cope with the damaged stamp as well.
        save.RemotePull();
    }
    // The zone belongs to the whole process, so later tests would inherit it. tzset makes the C
    // library read the variable again.
    unsetenv("TZ");
    tzset();
}

// Adding the component is enough: it picks the strategy by platform, installs it in the model and
// marks the remote as ready.
TEST_F(PersistenceRemoteTest, ItStartsWithTheSceneWhenThePlayerAskedForIt) {
    Object::New("init").Add<PersistenceInit>();
    EXPECT_THAT(Heard(), ElementsAre("ready"));
    // The remote is ready already, and setting the same state again raises no second event.
    save.SetRemoteReady(true);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_THAT(save.GetRemoteStatus(), HasSubstr("GPSG not connected"));
    Device::Instance().platform = Platform::Ios;
    Object::New("init").Add<PersistenceInit>();
    EXPECT_THAT(save.GetRemoteStatus(), HasSubstr("iCloud"));

    save.SetRemoteReady(false);
    // With this flag set, the component leaves the remote not ready.
    save.setBool(PersistenceModel::REMOTE_SYNC_ON_LOGIN, true);
    Object::New("init").Add<PersistenceInit>();
    EXPECT_FALSE(save.remoteReady());
}

// A successful sign-in just changes the status text. A refused one resets the flags, logs the
// error and raises ready and then failed, the reverse of the order that the cloud strategy uses.
TEST_F(PersistenceRemoteTest, GameServicesOnlyReportTheSignIn) {
    AndroidPersistenceStrategy strategy;
    EXPECT_EQ(strategy.GetStatus(), "GPSG not connected");
    strategy.OnAuth(true);
    EXPECT_EQ(strategy.GetStatus(), "GPSG Connected");
    EXPECT_THAT(Heard(), IsEmpty());
    strategy.OnAuth(false);
    EXPECT_FALSE(strategy.connected || strategy.authPending);
    EXPECT_THAT(Heard(), ElementsAre("ready", "failed"));
    EXPECT_EQ(strategy.GetStatus(), "GPGS did not authenticate");
    EXPECT_THAT(Errors(), ElementsAre("GPGS did not authenticate"));
}

class CloudTest : public PersistenceRemoteTest {
public:
    CloudTest() { save.remote = strategy; }
    CloudStoreStandIn& cloud = CloudStore::StandIn();
    std::shared_ptr<IosPersistenceStrategy> strategy = std::make_shared<IosPersistenceStrategy>();
};

TEST_F(CloudTest, TheSaveGoesToTheCloudAndComesBackToAnotherDevice) {
    // The cloud holds the joined form, key and value in turn: stamp 50 and a protected number 7,
    // which is to beat the local 3.
    cloud.texts["SAVE_KEY"] = "TIME_STAMP#50#ADV_KEY1#7";
    save.setString("ADV_KEY1", "3");
    save.startRemoteStrategy();
    // The second start must not double the events; just one ready and one loaded are expected
    // below.
    save.startRemoteStrategy();
    EXPECT_EQ(strategy->GetStatus(), "iCloud not connected");

    // Until the copy is read nothing is sent over it.
    save.RemotePush();
    EXPECT_THAT(Heard(), IsEmpty());
    // The answers of the cloud arrive in later frames, so the connection and the read need the app
    // to step on.
    app.Step();
    app.Step();
    EXPECT_THAT(Heard(), ElementsAre("ready", "loaded"));
    EXPECT_EQ(strategy->GetStatus(), "iCloud Connected");
    EXPECT_EQ(save.getInt("ADV_KEY1"), 7);

    // A message about a key other than SAVE_KEY is ignored. If it were merged, the 9 would win and
    // a loaded event would be heard.
    cloud.onReceived({.key = "other", .isEmpty = false, .text = "ADV_KEY1#9"});
    EXPECT_THAT(Heard(), IsEmpty());

    save.setString("a", "1");
    save.RemotePush();
    EXPECT_THAT(Heard(), ElementsAre("saved"));
    // Reading the cloud's text back must give exactly the scalars of the save, including the stamp
    // that the push has written into both.
    SaveStateObject sent;
    sent.ReadBigString(cloud.texts["SAVE_KEY"]);
    EXPECT_EQ(*sent.scalars, *save._scalars);
    EXPECT_GE(sent.Time(), kNow);
}

TEST_F(CloudTest, EveryFailureOfTheCloudIsReportedOnce) {
    constexpr const char* kStart = "There was an error initializing iCloud support.";
    constexpr const char* kLogin =
        "Please log into iCloud, and enable Drive in order to all Orvalis to sync Data between devices.";
    constexpr const char* kLoad = "iCloud failed to load.";
    constexpr const char* kSave = "iCloud failed to save.";
    const struct {
        const char* message;
        std::function<void()> fail;
        std::vector<std::string> events;
    } cases[] = {
        {kStart,
         [&] {
             // The start fails inside the call itself, so no frame is needed, unlike the missing
             // login below, which is reported one step later.
             cloud.isBroken = true;
             save.startRemoteStrategy();
         },
         {"failed", "ready"}},
        {kLogin,
         [&] {
             cloud.isUsable = false;
             save.startRemoteStrategy();
             app.Step();
         },
         {"failed", "ready"}},
        {kLoad,
         [&] {
             cloud.isBroken = true;
             // Calls the answer to the initialization directly, so that the broken cloud is first
             // met when the copy is read.
             strategy->OnCloudInitAction(true);
         },
         {"failed", "ready"}},
        {kSave,
         [&] {
             // Sets the flags by hand to skip connecting and reading, because a push is held back
             // until both are done. The failed push stays pending, so the second one succeeds
             // without a new change.
             strategy->isConnected = strategy->isReadComplete = cloud.isBroken = true;
             save.save();
             save.RemotePush();
             cloud.isBroken = false;
             save.RemotePush();
         },
         {"failed", "saved"}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.message);
        cloud.isBroken = false;
        cloud.isUsable = true;
        // Ready is announced only when the state changes, so it has to be withdrawn before a case
        // can hear it again.
        save.SetRemoteReady(false);
        // Flags and message live in the strategy, so each case gets a new one. The lambdas reach
        // it through the fixture and therefore act on the new object.
        save.remote = strategy = std::make_shared<IosPersistenceStrategy>();
        one.fail();
        EXPECT_EQ(Heard(), one.events);
        EXPECT_THAT(Errors(), ElementsAre(one.message));
        EXPECT_EQ(strategy->GetStatus(), one.message);
    }
}

}  // namespace
