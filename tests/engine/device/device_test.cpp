/*
 * Covers what the engine asks of the machine it runs on: a lasting identifier, the language, the
 * clipboard, links and the browser page. Most tests work on values held in memory. One connects
 * the system and puts a script of its own first in PATH, so that the real way of starting a
 * program is taken without opening a browser. Restart stands for a new run of the game with a
 * given folder.
 */
#include "engine/device/device.h"

#include <sys/stat.h>

#include <thread>

#include "engine/device/browser.h"
#include "engine/files/files.h"
#include "tests/engine/files/restart.h"
#include "tests/support/engine_test.h"

using engine::Browser;
using engine::Device;
using engine::Files;
using engine::Reachability;
using testing::ElementsAre;
using testing::IsEmpty;

using DeviceTest = EngineTest;

TEST_F(DeviceTest, TheIdentifierIsMadeOnceAndKept) {
    const std::string identifier = Device::Instance().Identifier();
    EXPECT_THAT(identifier, testing::MatchesRegex("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}"));
    // Drops the instance, so the same identifier can only come from the folder. A different folder
    // further down leads to a new one.
    Restart(folder.Path());
    EXPECT_EQ(Device::Instance().Identifier(), identifier);

    Restart(folder / "other");
    EXPECT_NE(Device::Instance().Identifier(), identifier);
}

TEST_F(DeviceTest, TheSystemLanguageHasACodeAndAName) {
    // The encoding after the dot is dropped and the underscore becomes a hyphen. For Chinese, the
    // region decides the script: CN gives Hans, TW gives Hant. Locales that name no language fall
    // back to English.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"de_DE.UTF-8", "de-DE", "German"},
        {"pt_BR", "pt-BR", "Portuguese"},
        {"ar", "ar", "Arabic"},
        {"zh_CN.UTF-8", "zh-Hans", "ChineseSimplified"},
        {"zh_TW", "zh-Hant", "ChineseTraditional"},
        {"C.UTF-8", "en", "English"},
        {"POSIX", "en", "English"},
        {"", "en", "English"},
    };
    Device& device = Device::Instance();
    for (const auto& [locale, code, name] : cases) {
        // LanguageName works from this field, so it is set before the name is asked for.
        device.language = Device::LanguageFromLocale(locale);
        EXPECT_EQ(device.language, code) << locale;
        EXPECT_EQ(device.LanguageName(), name) << locale;
    }
}

TEST_F(DeviceTest, TheClipboardIsInMemoryUntilTheHostHasOne) {
    Device& device = Device::Instance();
    device.SetClipboard("a");
    EXPECT_EQ(device.Clipboard(), "a");
    std::string host = "from elsewhere";
    // From here on both directions go through the host: the "a" set before is no longer returned,
    // and a new text lands in `host`.
    device.SetClipboardAccess([&] { return host; }, [&](const std::string& text) { host = text; });
    EXPECT_EQ(device.Clipboard(), "from elsewhere");
    device.SetClipboard("b");
    EXPECT_EQ(host, "b");
}

TEST_F(DeviceTest, OnlyWebPagesAreOpened) {
    Device& device = Device::Instance();
    EXPECT_TRUE(device.OpenLink("https://example.org/"));
    // Neither a file nor something a program would read as an option is a web page. Each is
    // refused with a warning and left out of the opened links.
    EXPECT_FALSE(device.OpenLink("file:///etc/passwd"));
    EXPECT_FALSE(device.OpenLink("--help"));
    EXPECT_THAT(device.OpenedLinks(), ElementsAre("https://example.org/"));
    EXPECT_THAT(TakeLog(engine::LogLevel::Warning), testing::SizeIs(2));
}

TEST_F(DeviceTest, TheSystemsBrowserGetsTheAddressAsItIs) {
    // A program of that name, first in the path, that notes its arguments.
    Files::Write(folder / "xdg-open",
                 "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$@\" > \"$0.part\"\nmv \"$0.part\" \"$0.arguments\"\n");
    // The script has to be executable to be found through PATH. It notes the number of its
    // arguments and then each on its own line, and renames the note when it is complete, so the
    // loop below can't read half of one.
    chmod((folder / "xdg-open").c_str(), 0755);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.Path() + ":" + path).c_str(), 1);

    Device& device = Device::Instance();
    device.ConnectSystem();
    // Quotes, a semicolon, an ampersand, $() and backticks would each mean something to a shell.
    // The address arrives unchanged only if it is passed on as one argument.
    const std::string address = "https://example.org/?a='$(touch${IFS}x)';b&c=\"d\"`e`";
    EXPECT_TRUE(Browser::Instance().Open(address));
    setenv("PATH", path.c_str(), 1);

    std::optional<std::string> noted;
    // The program runs beside the test, so its note is waited for, up to 1000 times 5 ms.
    for (int i = 0; i < 1000 && !(noted = Files::Read(folder / "xdg-open.arguments")); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    // The leading 1 is the number of arguments. If no note came, `noted` is empty and compares
    // unequal.
    EXPECT_EQ(noted, "1\n" + address + "\n");
    EXPECT_GT(device.memoryMegabytes, 100);
    EXPECT_FALSE(device.model.empty());
}

TEST_F(DeviceTest, ThePageInTheBrowserSendsMessagesWhileItIsOpen) {
    struct Listener {
        std::vector<std::string> heard;
        void Hear(std::string text) { heard.push_back(text); }
    } listener;
    Browser& browser = Browser::Instance();
    browser.onMessage.Add(engine::Bind<&Listener::Hear>(&listener));

    // Messages count only between Open and Close, so this one and the last are dropped.
    browser.Receive("too early");
    // An address that is no web page opens nothing and leaves the browser closed.
    EXPECT_FALSE(browser.Open("register"));
    EXPECT_FALSE(browser.IsOpen());
    EXPECT_TRUE(browser.Open("https://example.org/register"));
    // Going on to another page changes the address but isn't noted as opened.
    browser.Navigate("https://example.org/done");
    EXPECT_EQ(browser.Address(), "https://example.org/done");
    browser.Receive("nonce|1");
    browser.Close();
    browser.Receive("too late");
    EXPECT_THAT(listener.heard, ElementsAre("nonce|1"));
    EXPECT_THAT(browser.Opened(), ElementsAre("https://example.org/register"));
    // Pages shown in the Browser are kept apart from links handed to the Device.
    EXPECT_THAT(Device::Instance().OpenedLinks(), IsEmpty());
}
