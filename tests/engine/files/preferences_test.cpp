/*
 * Follows settings and secrets through changes, restarts and failures. Preferences end up in a
 * file in the persistent folder; secrets go to a key ring if there is one and otherwise last for
 * the run only. Restart throws the instances away, so what is read afterwards comes from the file
 * or the ring. The fake ring is told to fail, hang or open late, and the log is checked for how
 * often the game complained.
 */
#include "engine/files/preferences.h"

#include "engine/files/files.h"
#include "tests/engine/files/fake_key_ring.h"
#include "tests/engine/files/restart.h"
#include "tests/support/engine_test.h"
#include "tests/support/http_server.h"

using engine::Files;
using engine::Preferences;
using engine::Secrets;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

using PreferencesTest = EngineTest;
using SecretsTest = EngineTest;

TEST_F(PreferencesTest, SurviveARestart) {
    // Not to be used after Restart, which clears the instances. That is why `after` is fetched
    // anew.
    auto& before = Preferences::Instance();
    EXPECT_EQ(before.GetInt("launches", 3), 3);
    before.SetInt("launches", -4);
    before.SetText("name", "Zoë \"Z\"\n");
    // This byte is no valid UTF-8. It must not keep the other values from being saved.
    before.SetText("broken", "\xFF");
    before.SetText("gone", "x");
    before.Remove("gone");
    app.Step();
    EXPECT_TRUE(Files::Exists(folder / "preferences.json"));

    Restart(folder.Path());
    const auto& after = Preferences::Instance();
    EXPECT_EQ(after.GetInt("launches"), -4);
    EXPECT_EQ(after.GetText("name"), "Zoë \"Z\"\n");
    // A text asked for as a number gives the fallback.
    EXPECT_EQ(after.GetInt("name", 7), 7);
    EXPECT_FALSE(after.Has("gone"));
}

TEST_F(PreferencesTest, ADamagedFileIsPutAsideAndTheGameGoesOn) {
    Files::Write(folder / "preferences.json", "{\"launches\": ");
    Preferences::Instance().SetInt("launches", 1);
    // No step comes before this, so the change has to be saved by the time the instance is gone.
    Restart(folder.Path());
    EXPECT_EQ(Preferences::Instance().GetInt("launches"), 1);
    EXPECT_EQ(Files::Read(folder / "preferences.json.damaged"), "{\"launches\": ");
    // One error for both runs: the second finds a sound file.
    EXPECT_THAT(TakeLog(engine::LogLevel::Error), SizeIs(1));
}

TEST_F(PreferencesTest, AFullDiskIsLoggedOncePerChange) {
    Files::Write(folder / "file", "");
    // "file" is a plain file, so nothing can be saved below it.
    Files::Instance().SetPersistent(folder / "file/below");
    Preferences::Instance().SetInt("a", 1);
    // However many steps this takes, the failed save is logged once and not tried again in each of
    // them. The value itself stays in memory.
    app.Run(1);
    EXPECT_THAT(TakeLog(engine::LogLevel::Exception), SizeIs(1));
    EXPECT_EQ(Preferences::Instance().GetInt("a"), 1);
}

TEST_F(SecretsTest, LiveForTheRunOnlyWithoutAKeyRing) {
    Secrets::Instance().Set("token", "s3cret");
    EXPECT_EQ(Secrets::Instance().Get("token"), "s3cret");
    // Brings about a preferences file, so the search below has something to look through.
    Preferences::Instance().SetInt("a", 1);
    Restart(folder.Path());
    EXPECT_EQ(Secrets::Instance().Get("token"), "");
    for (const std::string& name : Files::List(folder.Path()))
        EXPECT_THAT(Files::Read(folder / name).value_or(""), Not(HasSubstr("s3cret")));
}

TEST_F(SecretsTest, StayInTheKeyRing) {
    // Held by the test, so it outlasts the restart. The new Secrets instance knows nothing of it
    // and has to be given it again.
    const auto keyRing = std::make_shared<FakeKeyRing>();
    Secrets::Instance().SetKeyRing(keyRing);
    Secrets::Instance().Set("token", "s3cret");
    Secrets::Instance().Set("old", "x");
    Secrets::Instance().Remove("old");
    Restart(folder.Path());
    Secrets::Instance().SetKeyRing(keyRing);
    EXPECT_EQ(Secrets::Instance().Get("token"), "s3cret");
    EXPECT_EQ(Secrets::Instance().Get("old"), "");
}

TEST_F(SecretsTest, AKeyRingThatFailsOrHangsIsAskedOnce) {
    // The first round has a ring that throws at once, the second one that stays locked and gives
    // no answer.
    for (const bool hangs : {false, true}) {
        // Each round needs a Secrets instance that hasn't given up on a ring yet.
        Restart(folder.Path());
        const auto keyRing = std::make_shared<FakeKeyRing>();
        keyRing->Lock(hangs);
        keyRing->fails = !hangs;
        Secrets& secrets = Secrets::Instance();
        secrets.SetKeyRing(keyRing);

        const auto begin = std::chrono::steady_clock::now();
        secrets.Set("token", "s3cret");
        EXPECT_EQ(secrets.Get("token"), "s3cret");
        // Many, so that waiting for each takes far longer than a busy machine does.
        constexpr int kOthers = 20;
        for (int i = 0; i < kOthers; ++i) EXPECT_EQ(secrets.Get(engine::Format("other {}", i)), "");
        // The limit is the patience for one request times 20. A single wait at the start fits well
        // within it, but waiting anew for each of the 20 names would not.
        EXPECT_LT(std::chrono::steady_clock::now() - begin,
                  std::chrono::duration<double>(Secrets::kPatienceSeconds * kOthers));
        // The call made by Set is the only one. After it the ring is left alone and the values
        // come from memory.
        EXPECT_EQ(keyRing->calls, 1);

        const auto warnings = TakeLog(engine::LogLevel::Warning);
        EXPECT_THAT(warnings, SizeIs(1));
        EXPECT_THAT(warnings, Not(Contains(HasSubstr("s3cret"))));
    }
}

TEST_F(SecretsTest, ALockedKeyRingAnswersOnceItIsOpen) {
    const auto keyRing = std::make_shared<FakeKeyRing>();
    keyRing->kept = {{"untouched", "1"}, {"set", "2"}, {"removed", "3"}};
    keyRing->Lock(true);
    Secrets& secrets = Secrets::Instance();
    secrets.SetKeyRing(keyRing);
    std::vector<std::string> late;
    // Called with the name of a secret that came after Get had already answered "". Get returns
    // the real value by then, hence "untouched1".
    secrets.onLate.Add(engine::Callback<void(const std::string&)>::Of([&](const std::string& name) {
        late.push_back(name + secrets.Get(name));
    }));
    for (const char* name : {"untouched", "set", "removed", "missing"}) EXPECT_EQ(secrets.Get(name), "");
    // Changed while the ring is locked, so these are newer than what it holds. When it opens, the
    // old "2" and "3" must not come back or be announced, and both changes still have to reach the
    // ring. "missing" has no value to announce.
    secrets.Set("set", "new");
    secrets.Remove("removed");
    app.Step();
    EXPECT_THAT(late, IsEmpty());

    keyRing->Lock(false);
    StepUntil(app, [&] { return !late.empty(); });
    // The ring is taken away before `kept` is read, and the secrets stay known without it.
    secrets.SetKeyRing(nullptr);
    EXPECT_THAT(late, testing::ElementsAre("untouched1"));
    EXPECT_EQ(secrets.Get("set"), "new");
    EXPECT_EQ(secrets.Get("removed"), "");
    EXPECT_EQ(keyRing->kept, (std::map<std::string, std::string>{{"untouched", "1"}, {"set", "new"}}));
}

TEST_F(SecretsTest, WithoutTheSystemsServiceTheGameGoesOn) {
    // Points to a bus that doesn't exist, set before the ring is made. Three requests then lead to
    // one warning.
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
    Secrets::Instance().SetKeyRing(engine::SystemKeyRing());
    Secrets::Instance().Set("token", "s3cret");
    EXPECT_EQ(Secrets::Instance().Get("token"), "s3cret");
    EXPECT_EQ(Secrets::Instance().Get("other"), "");
    EXPECT_THAT(TakeLog(engine::LogLevel::Warning), SizeIs(1));
}
