/*
 * Checks how EnvModel builds its values from a text of keys, the device and the saved preferences,
 * and how the version is read and shown. The fixture points the built-in files to an assets folder
 * of its own, and the tests ship the files they need there. This has to be done, and the device
 * and preferences set, before EnvModel::Instance() is first called, since that call reads them.
 * The values are then found under "env." in the store or through the model.
 */
#include "game/core/env_model.h"

#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/files/preferences.h"
#include "engine/text/text.h"
#include "game/core/build_settings.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/version_service.h"
#include "game/core/version_view.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class EnvModelTest : public GameTest {
public:
    EnvModelTest() { Files::Instance().SetBuiltIn(folder / "assets"); }
    void Ship(const std::string& name, const std::string& text) { Files::Write(folder / "assets/" + name, text); }
    EnvModel& Start(const std::string& env) {
        Ship("env", env);
        return EnvModel::Instance();
    }
    std::string Text(const std::string& key) { return globals.Get<std::string>(key); }
};

TEST_F(EnvModelTest, EachLineIsAKeyAndAValue) {
    // Both \r and \n end a line, empty lines are skipped and blanks before the key are dropped.
    // The key ends at the first space or tab; the value begins after the blanks and keeps those at
    // its end, so showVersion is stored with its blank and still reads as true. Of the two lines
    // for host the later one wins.
    const EnvModel& env =
        Start("name  test build\r\n\r\n \t host http://a b \rshowVersion true \nplay_coming_soon true\nhost\tx\n");
    EXPECT_EQ(env.name(), "test build");
    EXPECT_EQ(env.host(), "x");
    EXPECT_TRUE(env.showVersion());
    EXPECT_EQ(Text("env.showVersion"), "true ");
    // The text says true here and has no UseCache at all: the model has the last word on both.
    EXPECT_FALSE(globals.Get<bool>("env.play_coming_soon"));
    EXPECT_TRUE(globals.Get<bool>("env.UseCache"));
    EXPECT_EQ(env.label(), " android");
}

class KeyOnlyTest : public EnvModelTest, public testing::WithParamInterface<const char*> {};

TEST_P(KeyOnlyTest, ALineWithoutAValueEndsTheReading) {
    Start(Format("a 1\n{}\nb 2", GetParam()));
    EXPECT_EQ(Text("env.a"), "1");
    EXPECT_EQ(Text("env.b"), "");
    EXPECT_EQ(Text("env.platform"), "android");
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Contains("ENV error loading env file."));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}
// A line of one blank is not skipped as an empty one is: it ends the reading like a key without a
// value. What came before stays, and the platform is filled in all the same.
INSTANTIATE_TEST_SUITE_P(All, KeyOnlyTest, testing::Values("key", "key \t", " "));

TEST_F(EnvModelTest, WithoutAnEnvironmentTheDefaultsAreThere) {
    const EnvModel& env = EnvModel::Instance();
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Contains("ENV error loading env file."));
    EXPECT_EQ(env.numTimesPlayed, 1);
    EXPECT_EQ(env.cachePath, folder.Path() + "/cache");
    EXPECT_EQ(Screen::Instance().sleepTimeout, -1);
}

TEST_F(EnvModelTest, LaunchesAreCountedAndNameTheSession) {
    Preferences::Instance().SetInt("numPlaythrough", 2);
    // The saved count of 2 becomes 3, which goes into the session's name and back into the
    // preferences.
    const EnvModel& env = Start("user_id ann\nvariationLabels sample");
    EXPECT_EQ(env.numTimesPlayed, 3);
    EXPECT_EQ(env.sessionID, "ann-3");
    EXPECT_EQ(env.label(), "sample android");
    EXPECT_EQ(Preferences::Instance().GetInt("numPlaythrough"), 3);
}

TEST_F(EnvModelTest, TheUserIsTheDeviceUntilSomebodySignsIn) {
    EnvModel& env = Start("name a");
    const std::string device = Device::Instance().Identifier();
    EXPECT_EQ(Text("env.user_id"), device);
    EXPECT_EQ(env.sessionID, device + "-1");
    env.SetUserId("ann");
    EXPECT_EQ(env.user_id(), "ann");
    EXPECT_EQ(PersistenceModel::main().getString("env.user_id"), "ann");
}

TEST_F(EnvModelTest, DevicesOfTheListHaveTheToolsOn) {
    const std::string id = Device::Instance().Identifier();
    // Doubled braces stand for single ones in Format, and the {} inside takes the identifier.
    // Being listed overrides the false in the text and puts whitelistedAnalytics in the place of
    // GATrackingID.
    Ship("build_settings.json", Format(R"({{"qaDevices": ["x", "{}"]}})", id));
    const EnvModel& env = Start("defaultQAToolsEnabled false\nGATrackingID a\nwhitelistedAnalytics b");
    EXPECT_TRUE(env.defaultQAToolsEnabled());
    EXPECT_EQ(env.GATrackingID(), "b");
}

TEST_F(EnvModelTest, DevicesAreComparedExactly) {
    const std::string id = Device::Instance().Identifier();
    const std::string other = id == text::Upper(id) ? text::Lower(id) : text::Upper(id);
    Ship("build_settings.json", Format(R"({{"qaDevices": ["{}"]}})", other));
    const EnvModel& env = Start("GATrackingID a\nwhitelistedAnalytics b");
    EXPECT_FALSE(env.defaultQAToolsEnabled());
    EXPECT_EQ(env.GATrackingID(), "a");
}

struct PlatformCase {
    Platform platform;
    const char *name, *audio, *review;
};
class PlatformTest : public EnvModelTest, public testing::WithParamInterface<PlatformCase> {};

TEST_P(PlatformTest, HasItsOwnNameAndPages) {
    Device::Instance().platform = GetParam().platform;
    Device::Instance().applicationId = "app";
    // The platform in the text gives way to that of the device. On Android the application's id is
    // appended to the store page, so a? and app give a?app.
    const EnvModel& env = Start("platform else\nproduct_page p\nandroid_store_page a?\nios_review_page i");
    EXPECT_EQ(env.platform(), GetParam().name);
    EXPECT_EQ(env.audioFileExtension, GetParam().audio);
    EXPECT_EQ(env.reviewURL, GetParam().review);
    EXPECT_EQ(env.replaceLeavesShader, GetParam().platform == Platform::Android);
}
// Linux shares the name and the sound format of Android but gets the product page and no replaced
// shader, so the name alone doesn't tell the platform.
INSTANTIATE_TEST_SUITE_P(All, PlatformTest,
                         testing::Values(PlatformCase{Platform::Android, "android", ".mp3", "a?app"},
                                         PlatformCase{Platform::Ios, "ios", ".mp3", "i"},
                                         PlatformCase{Platform::Windows, "win32", ".ogg", "p"},
                                         PlatformCase{Platform::MacOs, "osx", ".ogg", "p"},
                                         PlatformCase{Platform::Linux, "android", ".mp3", "p"}));

using ShippedSettingsTest = GameTest;

// The fixture of the other tests points to a folder of its own, so this one uses GameTest and
// reads the files as shipped. The number of devices has to change with their list.
TEST_F(ShippedSettingsTest, AreWhole) {
    EXPECT_EQ(BuildSettings::Load().qaDevices.size(), 27u);
    // The version's number stands right behind it on the screen.
    EXPECT_EQ(EnvModel::Instance().name(), "sample ");
    const VersionService& version = VersionService::Instance();
    for (const std::string& text : {version.Version, version.Date, version.Commit}) EXPECT_NE(text, "missing");
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(EnvModelTest, AVersionThatIsMissingSaysSo) {
    Ship("Version/g_version.txt", " 1.2\n");
    // A resource is found by its name without the ending, but this one doesn't count as a text and
    // is reported just like the date, which isn't there at all.
    Ship("Version/g_commit.png", "abc");
    const VersionService& version = VersionService::Instance();
    EXPECT_EQ(version.Version, "1.2");
    EXPECT_EQ(version.Date, "missing");
    EXPECT_EQ(version.Commit, "missing");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Could not find resource: Version/g_date", "Could not find resource: Version/g_commit"));
}

TEST_F(EnvModelTest, TheVersionLabelShowsWhenTheEnvironmentAsksForIt) {
    Ship("Version/g_version", "1.2");
    Start("other x");
    VersionView& view = Object::New("Version").Add<VersionView>();
    view.label_version = Object::New("Label").Add<Label>();
    app.Step();
    EXPECT_EQ(view.label_version->Text(), "1.2");
    EXPECT_FALSE(view.label_version->object().IsActiveSelf());
    globals.Set("env.name", "test ");
    globals.Set("env.showVersion", true);
    // The view reads the name and the flag again at this event. The name brings its own blank, as
    // none is put between it and the version.
    dispatcher.Dispatch(VersionEvents::COLOR_CHANGED);
    EXPECT_EQ(view.label_version->Text(), "test 1.2");
    EXPECT_TRUE(view.label_version->object().IsActiveSelf());
}

}  // namespace
