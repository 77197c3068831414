/*
 * Checks how text is turned into the capital words a recognizer works with, how heard words are
 * compared, and how a voice server is found. The text functions are static and are tested through
 * tables of input and expected result. The last test uses the shared instance and a local server,
 * and steps the app until the choice of server has been made.
 */
#include "game/speech/cobalt.h"

#include <unicode/uloc.h>

#include "game/speech/pick_server.h"
#include "tests/support/game_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GameTest, ATextBecomesTheWordsThatTheRecognizerHears) {
    const struct {
        // Titles, digits, prices, times and signs are spelled out. An apostrophe stays inside a
        // word and goes at its end. The full stop after the price leaves a second space behind,
        // and brackets around a space leave that space, whereas blank text becomes empty.
        const char *text, *heard;
    } cases[] = {
        {"Where is the bus?", "WHERE IS THE BUS"},
        {"Mr. Brown isn't here.", "MISTER BROWN ISN'T HERE"},
        {"A well-known, 3D film...", "A WELL KNOWN THREE D FILM"},
        {"It's $4.99. Really!", "IT'S FOUR DOLLARS AND NINETY NINE CENTS  REALLY"},
        {"(My) parents' room at 6:30", "MY PARENTS ROOM AT SIX THIRTY"},
        {"The boys' café", "THE BOYS CAFE"},
        {"30° @ home", "THIRTY DEGREES AT HOME"},
        {"  ", ""},
        {"", ""},
        {"( )", " "},
    };
    for (const auto& [text, heard] : cases) EXPECT_EQ(Cobalt::GetTranscript(text, true), heard) << text;
}

TEST_F(GameTest, EachWordKnowsWhatItWasInTheText) {
    // Both lists have one entry per word of the text, so the same index leads from the heard form
    // to the written one. That is why THREE D stays a single entry.
    EXPECT_THAT(Cobalt::GetKey("Mr. Fox, 3D!", false), ElementsAre("Mr", "Fox", "3D"));
    EXPECT_THAT(Cobalt::GetKey("Mr. Fox, 3D!", true), ElementsAre("MISTER", "FOX", "THREE D"));
}

TEST_F(GameTest, ATurkishDeviceSpellsEnglishAsAnyOther) {
    // A copy is kept because the default locale belongs to the whole process and has to be put
    // back. Turkish rules would turn the small i into a dotted capital, and THIS would no longer
    // match.
    const std::string before = uloc_getDefault();
    UErrorCode error = U_ZERO_ERROR;
    uloc_setDefault("tr_TR", &error);
    EXPECT_EQ(Cobalt::GetTranscript("This is it.", true), "THIS IS IT");
    uloc_setDefault(before.c_str(), &error);
}

TEST_F(GameTest, WordsThatSoundAlikeCountAsOne) {
    EXPECT_TRUE(Cobalt::Compare("NO", "KNOW"));
    EXPECT_TRUE(Cobalt::Compare("TOO", "TWO"));
    EXPECT_FALSE(Cobalt::Compare("KNOW", "NOW"));
    // Capitals matter: both sides have to be transcripts already.
    EXPECT_FALSE(Cobalt::Compare("two", "TWO"));
    EXPECT_TRUE(Cobalt::Compare("CAT", "CAT"));
}

TEST_F(GameTest, AServersAddressTellsHostAndPort) {
    const struct {
        const char *address, *host;
        // Without a port it is 80, for https too. A port that isn't wholly a number gives 0, so
        // 80a is not read as 80. A colon after the path has begun is no port.
        int port;
    } cases[] = {{"https://voice.example:8443", "voice.example", 8443},
                 {"https://voice.example", "voice.example", 80},
                 {"https://voice.example:8443/hear", "voice.example", 8443},
                 {"http://voice.example/hear:it", "voice.example", 80},
                 {"voice.example:x", "voice.example", 0},
                 {"http://10.0.0.1:80a", "10.0.0.1", 0}};
    for (const auto& [address, host, port] : cases) {
        const PickServer::Host read = PickServer::Host::From(address);
        EXPECT_EQ(read.id, address);
        EXPECT_EQ(read.host, host) << address;
        EXPECT_EQ(read.port, port) << address;
    }
}

TEST_F(GameTest, TheServerThatAnswersIsTakenForTheRun) {
    HttpServer server;
    const std::string there = server.Address("");
    // Two addresses with spaces between them; nothing is expected to listen on the first. It is
    // used until Pick has found one that answers, which takes some steps of the app.
    globals.Set("env.voiceServer", "http://127.0.0.1:1  " + there);
    EXPECT_EQ(Cobalt::Instance().ApiUrl(), "http://127.0.0.1:1/api");
    Cobalt::Instance().Pick();
    StepUntil(app, [&] { return globals.Get<bool>("runtime.cobalt.override"); });
    EXPECT_EQ(Cobalt::Instance().ApiUrl(), there + "/api");
    globals.Set("runtime.cobalt.override.url", std::string("voice.example:8080"));
    EXPECT_EQ(Cobalt::Instance().RecognizerUrl(), "http://voice.example:8080/recognize") << "the scheme may be left out";
}
