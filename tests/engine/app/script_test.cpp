/*
 * Plays short scripts against an off-screen window and checks what a component in the scene
 * notices of them. Script turns its steps into input, waits and pictures, the Listener writes
 * touches, typing and Escape into the shared list, and the tests compare that list, the returned
 * code and the captured error text. A code of 0 means the script ran to its end or to quit, and 1
 * means a step failed.
 */
#include "engine/app/script.h"

#include "engine/device/input.h"
#include "engine/files/files.h"
#include "engine/net/web.h"
#include "engine/render/camera.h"
#include "engine/widgets/widget.h"
#include "tests/support/engine_test.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> heard;

class Listener : public Component {
protected:
    void Frame() override {
        const Input& input = Input::Instance();
        for (const Touch& touch : input.Touches()) {
            // Indexed by the touch's phase, so the order has to match the enum's.
            static constexpr const char* kPhases[] = {"began", "moved", "ended", "cancelled"};
            heard.push_back(Format("{} {:.0f} {:.0f}", kPhases[int(touch.phase)], touch.position.x, touch.position.y));
        }
        if (!input.Typed().empty()) heard.push_back("typed " + input.Typed());
        if (input.WentDown(Key::Escape)) heard.push_back("escape");
    }
};

class ScriptTest : public EngineTest {
public:
    ScriptTest() {
        // The list outlives a test, so what an earlier one heard has to go first.
        heard.clear();
        Object::New("listener").Add<Listener>();
    }
    int Play(std::string_view text) {
        testing::internal::CaptureStderr();
        const int code = script.Play(text, "test.txt");
        errors = testing::internal::GetCapturedStderr();
        return code;
    }

    // Declared before the script, which is built with a reference to it.
    Window window{app, {.title = "test", .width = 200, .height = 100, .offScreen = true}};
    Script script{app, window};
    std::string errors;
};

TEST_F(ScriptTest, StepsAreWhatAPlayerDoes) {
    // Scripts count y from the top and touches from the bottom: in a window 100 high, 10 becomes
    // 90. The tap after quit must not be heard.
    EXPECT_EQ(Play("# a remark\n\n  tap 20 10\r\ndrag 0 0 100 50 0.02\ntype Ann Lee\nkey Escape\nquit\ntap 1 1"), 0);
    EXPECT_THAT(heard, ElementsAre("began 20 90", "ended 20 90", "began 0 100", "moved 100 50", "ended 100 50",
                                   "typed Ann Lee", "escape"));
}

TEST_F(ScriptTest, TimePassesInSixtiethsWithoutWaitingForThem) {
    const double before = Clock::Instance().GameTime();
    EXPECT_EQ(Play("wait 30"), 0);
    EXPECT_NEAR(Clock::Instance().GameTime() - before, 30, 1e-3);
}

TEST_F(ScriptTest, WhatIsAskedForComesWhileItWaits) {
    HttpServer server;
    // The delay is real time, while the script's two seconds are game time, so the script has to
    // let the reply arrive before its wait is over.
    server.On("/slow", {.body = "tea", .delay = 0.2});
    const WebRequest request = Web::Instance().Get(server.Address("/slow"));
    EXPECT_EQ(Play("wait 2"), 0);
    ASSERT_TRUE(request.IsDone());
    EXPECT_EQ(request.Get().body, "tea");
}

TEST_F(ScriptTest, AnObjectIsTappedWhereACameraShowsIt) {
    Object& eye = Object::New("camera");
    eye.SetPosition({0, 0, -10});
    Camera& camera = eye.Add<Camera>();
    camera.orthographic = true;
    // Ten units fill the window's 100 pixels of height, so a unit is 10 pixels. The door at 5, -1
    // is then 50 right of and 10 below the centre, at 150, 40.
    camera.orthographicSize = 5;
    // The script finds it by the part of the name before the question mark.
    Object::New("Door?kind=wide").SetPosition({5, -1, 0});
    Object& behind = Object::New("Tree");
    behind.SetPosition({0, 0, -20});
    EXPECT_EQ(Play("tap \"Door\""), 0);
    EXPECT_THAT(heard, ElementsAre("began 150 40", "ended 150 40"));
    EXPECT_EQ(Play("tap \"Tree\""), 1);
    EXPECT_THAT(errors, HasSubstr("no camera shows \"Tree\""));
    behind.SetActive(false);
    EXPECT_EQ(Play("tap \"Tree\""), 1);
    EXPECT_THAT(errors, HasSubstr("no active object \"Tree\""));
    Object::New("Sign").Add<Widget>();
    EXPECT_EQ(Play("tap \"Sign\""), 1);
    EXPECT_THAT(errors, HasSubstr("no finger reaches \"Sign\""));
}

TEST_F(ScriptTest, AFaultEndsItAndNamesTheLine) {
    for (const char* step : {"dance", "wait", "wait long", "tap 1", "tap 1 2 3", "tap \"", "key Banana", "size 0 5",
                             "picture /nowhere/at/all.png", "fail"}) {
        script.Add("fail", [](Script&, const std::string&) { throw std::runtime_error("as asked"); });
        // The step is on the second line, which the message has to name. The third line would type
        // something, so an empty list shows that the script ended at the fault.
        EXPECT_EQ(Play(Format("wait 0.1\n{}\ntype more", step)), 1) << step;
        EXPECT_THAT(errors, HasSubstr(Format("test.txt:2: {}", step)));
        EXPECT_TRUE(heard.empty()) << step;
    }
}

TEST_F(ScriptTest, TheGameAddsStepsOfItsOwn) {
    std::string got;
    script.Add("run", [&](Script& running, const std::string& arguments) {
        got = arguments;
        // A step may let time pass from within its own call.
        running.Wait(1);
    });
    EXPECT_EQ(Play("run goto_quest  7 "), 0);
    // Spaces at the ends are cut off, those between the words stay.
    EXPECT_EQ(got, "goto_quest  7");
}

TEST_F(ScriptTest, PicturesHaveTheScreensSize) {
    const TemporaryFolder folder;
    const std::string path = folder / "picture.png";
    Files::Write(path, "");
    EXPECT_EQ(Play("size 64 48\npicture " + path), 0) << errors;
    const std::string head = Files::Read(path).value_or("");
    ASSERT_GT(head.size(), 24u);
    EXPECT_EQ(head.substr(1, 3), "PNG");
    // A PNG holds its width in bytes 16 to 19 and its height in 20 to 23, highest byte first, so
    // for sizes this small the last byte of each is enough.
    EXPECT_EQ(head[19], 64);
    EXPECT_EQ(head[23], 48);
}

}  // namespace
