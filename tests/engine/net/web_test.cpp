/*
 * Checks web requests against a small HTTP server that runs within the test and is told beforehand
 * how to answer each path. A request is started on web, goes on in the background and is finished
 * by a step of the app, which is why the tests wait with Await or StepUntil instead of blocking.
 * Replies with an error status count as replies, while broken, refused or endless ones give an
 * error text. The later tests cover downloads that are resumed, file addresses, answers given in
 * place of the net, and plain host lookups and connections.
 */
#include "engine/net/web.h"

#include "engine/files/files.h"
#include "tests/support/engine_test.h"
#include "tests/support/http_server.h"

using namespace engine;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class WebTest : public EngineTest {
public:
    std::string Path(const std::string& name) const { return folder / name; }
    // Gives a text of its own for a missing file, so that it can be told from an empty one.
    std::string Read(const std::string& name) const { return Files::Read(Path(name)).value_or("no file"); }

    HttpServer server;
    // This is the shared instance, which the coroutines below also fetch for themselves. What a
    // test sets on it holds for them too.
    Web& web = Web::Instance();
};

TEST_F(WebTest, ARefusalIsAReplyAndABrokenConnectionIsNone) {
    server.On("/good", {.body = "hello", .headers = {{"X-Kind", "text"}}});
    server.On("/refused", {.status = 500, .body = "why"});
    // The connection ends after 4 of the 10 bytes. The part that came is not handed out: status
    // and body are as if there had been no reply.
    server.On("/half", {.body = "half of it", .cut = 4});

    const WebResponse good = Await(app, web.Get(server.Address("/good")));
    EXPECT_TRUE(good.IsGood());
    EXPECT_EQ(good.body, "hello");
    EXPECT_EQ(good.Header("x-kind"), "text");

    const WebResponse refused = Await(app, web.Get(server.Address("/refused")));
    EXPECT_EQ(refused.error, "");
    EXPECT_EQ(refused.status, 500);
    EXPECT_EQ(refused.body, "why");

    const WebResponse half = Await(app, web.Get(server.Address("/half")));
    EXPECT_NE(half.error, "");
    EXPECT_EQ(half.status, 0);
    EXPECT_EQ(half.body, "");
    // Exactly one warning is expected, so the reply with status 500 must not have logged one.
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(HasSubstr("/half: ")));
}

TEST_F(WebTest, EachMethodSendsWhatItWasGiven) {
    // The length is given because the text starts with a zero byte, at which a plain literal would
    // end.
    const std::string bytes("\0\xFF\r\n", 4);
    server.On("/", {.body = "hello"});
    const std::string address = server.Address("/");
    const WebResponse head = Await(app, web.Head(address));
    EXPECT_EQ(head.Header("Content-Length"), "5");
    EXPECT_EQ(head.body, "");
    Await(app, web.Post(address, bytes, {{"X-Empty", ""}, {"X-Token", "a b"}}));
    Await(app, web.PostForm(address, {{"b", "1 & 2"}, {"a", "é"}, {"b", ""}}));
    const WebRequest large = web.Post(address, std::string(3'000'000, 'x'));
    Await(app, large);
    EXPECT_EQ(large.BytesSent(), 3'000'000);

    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 4u);
    EXPECT_EQ(requests[0].method, "HEAD");
    EXPECT_EQ(requests[1].method, "POST");
    EXPECT_EQ(requests[1].body, bytes);
    EXPECT_EQ(requests[1].headers.at("x-empty"), "");
    EXPECT_EQ(requests[1].headers.at("x-token"), "a b");
    // Order and repeated names are kept. A space becomes %20 and not a plus sign, and é is sent as
    // its two UTF-8 bytes.
    EXPECT_EQ(requests[2].body, "b=1%20%26%202&a=%C3%A9&b=");
    EXPECT_EQ(requests[2].headers.at("content-type"), "application/x-www-form-urlencoded");
    EXPECT_EQ(requests[3].body.size(), 3'000'000u);
    EXPECT_EQ(server.Connections(), 1u) << "the connection is reused";
}

TEST_F(WebTest, WhatIsPostedGoesOutOnceThoughAKeptConnectionDies) {
    server.On("/", {.body = "hello"});
    server.On("/takes", {.status = 0});
    server.On("/moved", {.status = 307, .headers = {{"Location", "/takes"}}});
    // Leaves an open connection behind for the post to reuse. When a reused connection dies, a
    // client may be tempted to send again, which could carry out a post twice.
    Await(app, web.Get(server.Address("/")));
    EXPECT_NE(Await(app, web.Post(server.Address("/takes"), "result")).error, "");
    EXPECT_EQ(server.Count("/takes"), 1u);
    EXPECT_NE(Await(app, web.PostForm(server.Address("/moved"), {{"a", "b"}})).error, "");
    // One for the direct post and one for the form, which status 307 sends on with its method and
    // body. A repeated attempt would make it more.
    EXPECT_EQ(server.Count("/takes"), 2u);
}

TEST_F(WebTest, ARequestFinishesInALaterStepOfTheMainThread) {
    server.On("/", {.body = "hello"});
    const WebRequest request = web.Get(server.Address("/"));
    const WebRequest refused = web.Get("gopher://nowhere");
    while (server.Count("/") == 0) std::this_thread::yield();
    // Gives the reply time to arrive. Without a step the request must still not be done, and the
    // same goes for the address that is refused without any net.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(request.IsDone());
    EXPECT_FALSE(refused.IsDone());
    app.Step();
    EXPECT_TRUE(refused.IsDone());
    Await(app, request);
}

class Host : public Component {};

// Takes the address by value because the coroutine goes on after the caller's temporary string is
// gone. The body is only pointed to and has to outlive the routine.
Routine Fetch(std::string address, std::string* body) { *body = (co_await Web::Instance().Get(address)).body; }

TEST_F(WebTest, CoroutinesGoOnWithTheResponseAndADroppedRequestRunsOn) {
    server.On("/1", {.body = "one", .delay = 0.02});
    server.On("/2", {.body = "two"});
    struct Both {
        static Task<std::string> Get(std::string first, std::string second) {
            // The second request starts only after the first has its response, so the delay of /1
            // can't change the order of the joined text.
            const WebResponse one = co_await Web::Instance().Get(first);
            const WebResponse two = co_await Web::Instance().Get(second);
            co_return one.body + two.body;
        }
    };
    EXPECT_EQ(Await(app, Both::Get(server.Address("/1"), server.Address("/2"))), "onetwo");
    std::string body;
    Object::New("host").Add<Host>().Run(Fetch(server.Address("/2"), &body));
    StepUntil(app, [&] { return body == "two"; });
    // Nobody keeps the request that is returned. The server must get it all the same.
    web.Post(server.Address("/dropped"), "bytes");
    StepUntil(app, [&] { return server.Count("/dropped") == 1; });
}

TEST_F(WebTest, WhatMustNotBeSentIsRefused) {
    // The file really exists, and file addresses work when asked for directly. An empty body below
    // thus shows that the redirect was refused, not that there was nothing to read.
    Files::Write(Path("secret"), "secret");
    server.On("/to-file", {.status = 302, .headers = {{"Location", "file://" + Path("secret")}}});
    server.On("/round", {.status = 302, .headers = {{"Location", "/round"}}});
    const std::string address = server.Address("/");
    struct Case {
        WebRequest request;
        const char* error;
    };
    // All requests start here, before the first is waited for. The first four aim at the server
    // itself, so its count of zero for / shows that they were stopped before being sent.
    const Case cases[] = {
        {web.Get(address, {{"X-A", "1\r\nX-B: 2"}}), "line break"},
        {web.Get(address, {{"X-A", "1\nX-B: 2"}}), "line break"},
        {web.Get(address, {{"X-A: 1\r\nX-B", "2"}}), "malformed"},
        {web.Get(address + "x HTTP/1.1\r\nX-B: 2"), "control character"},
        {web.Get("ftp://127.0.0.1/x"), "only http"},
        {web.Get("127.0.0.1"), "only http"},
        {web.Get(server.Address("/to-file")), "file"},
        {web.Get(server.Address("/round")), "redirects"},
    };
    for (const Case& refused : cases) {
        const WebResponse response = Await(app, refused.request);
        EXPECT_THAT(response.error, HasSubstr(refused.error));
        EXPECT_EQ(response.body, "");
    }
    EXPECT_EQ(server.Count("/"), 0u);
    // One for the request itself and at most ten for the redirects that are followed.
    EXPECT_LE(server.Count("/round"), 11u);
}

TEST_F(WebTest, ASilentServerHoldsUpNeitherOthersNorTheEnd) {
    server.On("/hangs", {.hangs = true});
    server.On("/", {.body = "hello"});
    const WebRequest silent = web.Get(server.Address("/hangs?token=secret"), {}, 0.1);
    // Has no time limit of its own and is still hanging when the test ends, which must not hold up
    // the shutdown.
    web.Get(server.Address("/hangs"));
    EXPECT_EQ(Await(app, web.Get(server.Address("/"))).body, "hello");
    EXPECT_THAT(Await(app, silent).error, HasSubstr("timed out"));
    // The colon follows the path directly, so the query with its token is left out of the log.
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre(AllOf(HasSubstr("/hangs: "), Not(HasSubstr("secret")))));
}

TEST_F(WebTest, WhatBringsNothingWorthWaitingForEnds) {
    // The server does send, only very slowly, and neither request is given a limit of its own. A
    // trickle must not keep them alive for good.
    web.silenceTimeout = 1;
    server.On("/dribbles", {.body = std::string(100'000, 'x'), .dribble = 0.1});
    const WebRequest answer = web.Get(server.Address("/dribbles"));
    const WebRequest file = web.Download(server.Address("/dribbles"), Path("file"));
    EXPECT_NE(Await(app, answer).error, "");
    EXPECT_NE(Await(app, file).error, "");
}

TEST_F(WebTest, AnAnswerWithoutEndIsGivenUp) {
    server.On("/endless", {.body = std::string(100'000, 'x'), .isEndless = true});
    const WebRequest answer = web.Get(server.Address("/endless"));
    const WebRequest form = web.PostForm(server.Address("/endless"), {{"a", "b"}});
    // The first 0 is the offset to start from, and the last argument is the most that the file may
    // grow to.
    const WebRequest file = web.Download(server.Address("/endless"), Path("file"), 0, {}, 0, 1'000'000);
    for (const WebRequest& request : {answer, form, file}) {
        EXPECT_EQ(Await(app, request).error, "the server sends more than there is");
        EXPECT_LE(request.BytesSoFar(), Web::kUsualAnswer);
    }
    EXPECT_LE(Files::Size(Path("file")), 1'000'000);
}

TEST_F(WebTest, ADownloadTellsHowFarItIsAndCanBeAbortedAndResumed) {
    std::string content;
    // Gives 88,890 digits, and since the numbers keep changing, a part written at the wrong place
    // would show.
    for (int i = 0; i < 20'000; ++i) content += std::to_string(i);
    server.On("/file", {.body = content, .hangs = true, .cut = 10'000});
    const WebRequest first = web.Download(server.Address("/file"), Path("new/file"));
    StepUntil(app, [&] { return first.BytesSoFar() == 10'000; });
    // The full size is known from the start of the reply, although only 10,000 bytes have come.
    EXPECT_EQ(first.BytesTotal(), int64_t(content.size()));
    first.Abort();
    // Read without a step in between: what had arrived is in the file as soon as Abort returns, so
    // that a later download can go on from there.
    EXPECT_EQ(Read("new/file"), content.substr(0, 10'000));
    EXPECT_EQ(Await(app, first).error, "aborted");

    server.On("/file", {.body = content});
    const WebRequest rest = web.Download(server.Address("/file"), Path("new/file"), 10'000);
    EXPECT_EQ(Await(app, rest).status, 206);
    EXPECT_EQ(Read("new/file"), content);
    // Counts from the beginning of the file, including the 10,000 bytes that were there before, so
    // that progress doesn't jump back on resuming.
    EXPECT_EQ(rest.BytesSoFar(), int64_t(content.size()));
    EXPECT_EQ(rest.BytesTotal(), int64_t(content.size()));
    // Aborting a request that has ended must not touch the file, which by now holds what another
    // one wrote.
    first.Abort();
    EXPECT_EQ(Read("new/file"), content);
}

TEST_F(WebTest, ADownloadNeverLeavesAFileOfMixedParts) {
    server.On("/whole", {.body = "0123456789", .knowsRanges = false});
    server.On("/other", {.status = 206, .body = "56", .headers = {{"Content-Range", "bytes 5-6/10"}}});
    server.On("/ranges", {.body = "0123456789"});
    server.On("/refused", {.status = 403, .body = "no"});
    server.On("/empty", HttpServer::Reply{});
    struct Case {
        const char* address;
        int64_t from;
        const char* file;
        const char* error;
    };
    // The file holds the five bytes abcde before each case. A server that ignores the range
    // replaces it whole, a wrong range or a refusal leaves it alone, and an offset of 8 is past
    // its end. Going on from 3 keeps abc, drops de and appends 3456789.
    const Case cases[] = {
        {"/whole", 3, "0123456789", ""},
        {"/other", 3, "abcde", "another part"},
        {"/ranges", 8, "abcde", "shorter"},
        {"/refused", 0, "abcde", ""},
        {"/empty", 0, "", ""},
        {"/ranges", 3, "abc3456789", ""},
    };
    for (const Case& one : cases) {
        Files::Write(Path("file"), "abcde");
        const WebResponse response = Await(app, web.Download(server.Address(one.address), Path("file"), one.from));
        EXPECT_EQ(Read("file"), one.file) << one.address;
        // An error has to be there exactly when the case names one. The next check alone would let
        // an unexpected error pass.
        EXPECT_EQ(response.error.empty(), !*one.error) << one.address << response.error;
        EXPECT_THAT(response.error, HasSubstr(one.error));
    }
    // What a refusal says goes into the response, as the file must not be overwritten with it.
    EXPECT_EQ(Await(app, web.Download(server.Address("/refused"), Path("file"))).body, "no");
    EXPECT_THAT(Await(app, web.Download(server.Address("/ranges"), folder.Path())).error, HasSubstr("can't write"));
}

TEST_F(WebTest, FileAddressesWork) {
    Files::Write(Path("a file é"), "0123456789");
    const std::string address = "file://" + Path("a file é");
    const WebResponse response = Await(app, web.Get(address));
    EXPECT_TRUE(response.IsGood()) << response.error;
    EXPECT_EQ(response.body, "0123456789");
    EXPECT_EQ(Await(app, web.Head(address)).body, "");
    Files::Write(Path("copy"), "012");
    EXPECT_TRUE(Await(app, web.Download(address, Path("copy"), 3)).IsGood());
    EXPECT_EQ(Read("copy"), "0123456789");
    EXPECT_NE(Await(app, web.Get("file://" + Path("missing"))).error, "");
}

TEST_F(WebTest, AnswersCanBeGivenInPlaceOfTheNet) {
    web.answer = [](const WebCall& call) -> std::optional<WebResponse> {
        // Returning nothing lets the call go out to the net, as the last request of this test
        // does.
        if (call.address != "https://example.com/level") return std::nullopt;
        return WebResponse{.status = 200, .body = call.method + call.body};
    };
    server.On("/", {.body = "real"});
    const WebRequest request = web.Post("https://example.com/level", "!");
    EXPECT_FALSE(request.IsDone());
    app.Step();
    EXPECT_EQ(request.Get().body, "POST!");
    web.Download("https://example.com/level", Path("level"));
    // Here the file is there without a step, unlike the response above. It holds only the method
    // because a download sends no body.
    EXPECT_EQ(Read("level"), "GET");
    EXPECT_EQ(Await(app, web.Get(server.Address("/"))).body, "real");
}

TEST_F(WebTest, HostsAreResolvedAndTheWayToThemIsTimed) {
    EXPECT_THAT(Await(app, web.Resolve("127.0.0.1")), ElementsAre("127.0.0.1"));
    EXPECT_THAT(Await(app, web.Resolve("")), IsEmpty());
    const auto time = Await(app, web.Connect("127.0.0.1", server.Port(), 5));
    ASSERT_TRUE(time);
    EXPECT_GE(*time, 0);
    // The limit is given in seconds and the time comes back in thousandths of one, so 5
    // corresponds to 5000.
    EXPECT_LE(*time, 5000);
    int closedPort = 0;
    {
        // Lives only within this block. Its port was free to listen on a moment ago and has no
        // listener afterwards.
        const HttpServer gone;
        closedPort = gone.Port();
    }
    EXPECT_FALSE(Await(app, web.Connect("127.0.0.1", closedPort, 5)));
    // The port is open, so only the host can be the reason. It must not be cut down to the valid
    // address it starts with.
    EXPECT_FALSE(Await(app, web.Connect("127.0.0.1/@elsewhere", server.Port(), 5)));
    EXPECT_FALSE(Await(app, web.Connect("", server.Port(), 5)));
}

}  // namespace
