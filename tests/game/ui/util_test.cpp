/*
 * Checks the static helpers of Util one by one: reading settings out of an object's name, opening
 * and building addresses, copying, listing keys and testing the connection. Several of them take a
 * text that may be a key of the global store, so the tests first set such keys and then pass
 * either a key or a plain text. Effects are read back from the simulated browser, clipboard, log
 * and web.
 */
#include "game/ui/util.h"

#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "game/core/events/engine_callbacks.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Settings begin after the first question mark and are parted by ampersands. A name must match
// whole, so neither "subtext" nor "exec" answers for "text" or "exech", and a value may itself
// hold "=" and "?". Of three equal names the second one counts.
TEST_F(GameTest, ViewsReadTheirSettingsFromTheObjectsName) {
    const struct {
        const char *parameter, *name, *value;
    } cases[]{
        {"text", "Title?text=menu_title", "menu_title"},
        {"text", "Obj?text=a=b?c", "a=b?c"},
        {"exec", "Button?a=1&exec=go&b=2", "go"},
        {"exech", "Button?a=1&exec=go&b=2", ""},
        {"text", "Label?var=x&subtext=y", ""},
        {"text", "Obj?text=&visible=a", ""},
        {"text", "Obj?text=first&text=second&text=third", "second"},
        {"text", "Obj&text=a", ""},
        {"text", "text=a", ""},
    };
    for (const auto& [parameter, name, value] : cases) EXPECT_EQ(Util::GetParameter(parameter, name), value) << name;
}

TEST_F(GameTest, OnlyWebAddressesAreOpened) {
    globals.Set("sheet.config.terms.value", "https://example.com/terms");
    // This is a key, so the address stored under it is opened; the next call passes an address
    // itself, whose scheme may be in capitals.
    Util::OpenURLInBrowser("sheet.config.terms.value");
    Util::OpenURLInBrowser("HTTP://example.com/a");
    EXPECT_THAT(TakeLog(LogLevel::Warning), IsEmpty());
    // Each refused text costs one warning and opens nothing.
    for (const char* refused : {"", "ftp://example.com", "file:///etc/passwd", "javascript:alert(1)", "terms.html"})
        Util::OpenURLInBrowser(refused);
    EXPECT_THAT(Browser::Instance().Opened(), ElementsAre("https://example.com/terms", "HTTP://example.com/a"));
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Invalid URL passed: ", "Invalid URL passed: ftp://example.com",
                            "Invalid URL passed: file:///etc/passwd", "Invalid URL passed: javascript:alert(1)",
                            "Invalid URL passed: terms.html"));
}

TEST_F(GameTest, ParametersAreAppendedToAnAddress) {
    // The first parameter follows "?" unless the address already has one, in which case it follows
    // "&". An empty list still leaves a "?" at the end.
    EXPECT_EQ(Util::CreateURLWithQueryString("http://a.b/c", {"a=1", "b=2"}), "http://a.b/c?a=1&b=2");
    EXPECT_EQ(Util::CreateURLWithQueryString("http://a.b/c?x=0", {"a=1", "b=2"}), "http://a.b/c?x=0&a=1&b=2");
    EXPECT_EQ(Util::CreateURLWithQueryString("http://a.b/c", {}), "http://a.b/c?");
}

TEST_F(GameTest, TheClipboardTakesAKeysValueOrTheTextItself) {
    globals.Set("runtime.code", "1234");
    EXPECT_TRUE(Util::CopyToClipboard("runtime.code"));
    EXPECT_EQ(Device::Instance().Clipboard(), "1234");
    // No such key is set, so the text itself is copied.
    EXPECT_TRUE(Util::CopyToClipboard("plain"));
    EXPECT_EQ(Device::Instance().Clipboard(), "plain");
}

TEST_F(GameTest, KeysAreListedByTheirBeginning) {
    globals.Set("sheet.b", 1);
    globals.Set("sheet.a", 1);
    globals.Set("sheets", 1);
    // The keys come out sorted although "sheet.b" was set first, and the dot in the prefix keeps
    // "sheets" out.
    EXPECT_EQ(Util::GetDirectoryContents("sheet."), "sheet.a\nsheet.b");
    EXPECT_EQ(Util::GetDirectoryContents("nothing"), "");
}

TEST_F(GameTest, TheInternetCheckTellsHowTheDeviceIsConnected) {
    const struct {
        WebResponse response;
        Reachability network;
        const char* told;
    } cases[]{
        {{.status = 200}, Reachability::LocalArea, "Connected: True; using wifi: True"},
        {{.status = 200}, Reachability::Carrier, "Connected: True; using wifi: False"},
        {{.status = 503}, Reachability::LocalArea, "Connected: False; using wifi: True"},
        {{.error = "time-out"}, Reachability::None, "Connected: False; using wifi: False"},
    };
    // The two answers are independent: a 503 over wifi gives "Connected: False" but "using wifi:
    // True".
    for (const auto& [response, network, told] : cases) {
        Device::Instance().SetNetwork(network);
        std::string method, heard;
        // Set anew for each case, because it refers to variables of this pass of the loop.
        Web::Instance().answer = [&](const WebCall& call) {
            method = call.method;
            return std::optional(response);
        };
        EngineCallbacks::Instance().StartRoutine(
            Util::CheckInternetConnection([&](const ConnectionInfo& info) { heard = info.ToString(); }));
        // The check is a routine, so its callback comes only while the app runs.
        app.Run(0.2);
        EXPECT_EQ(heard, told);
        EXPECT_EQ(method, "HEAD");
    }
}

}  // namespace
