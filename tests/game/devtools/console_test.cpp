/*
 * Types lines into the debug console and reads the text it shows, going through its input field,
 * keys and buttons. The fixture opens the console and gives its input the focus before each test.
 * Reading the history first lets some time pass, because the shown text follows the log at
 * intervals and not with each record. Colour marks in front of the lines tell the log levels
 * apart.
 */
#include "game/devtools/console/console_view.h"

#include "engine/device/device.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/console/console_service.h"
#include "game/core/console/qrt_log.h"
#include "game/devtools/console/copyable_text.h"
#include "game/devtools/console/log_text.h"
#include "game/services/qa_model.h"
#include "game/loader/loader_model.h"
#include "tests/game/devtools/devtools_support.h"

using namespace engine;
using namespace game;
using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

class ConsoleTest : public DevtoolsTest {
public:
    ConsoleTest() {
        QRTLog::Instance();
        LoaderModel::Instance().SetShowConsole(true);
        input.SetFocused(true);
        app.Step(0.02);
    }
    std::string History() {
        // Longer than the tenth of a second between two refreshes of the text, so the latest
        // records are in it.
        app.Run(0.15);
        return TextOf(console, "Shown/History/View/Text");
    }
    void Submit(const std::string& line) {
        input.SetText(line);
        // The helper Key hides the enum of that name here, hence the engine prefix.
        Key(engine::Key::Enter);
    }
    void AddCommand(const std::string& name) {
        ConsoleService::Instance().Register(name, Callback<void()>::Of([this, name] { ran.push_back(name); }));
    }

    Object& console = Open("Console");
    InputField& input = *At(console, "Shown/Input").Get<InputField>();
    std::vector<std::string> ran;
};

TEST(LastLinesTest, LongTextsLoseTheirFirstLines) {
    const std::string early(1100, 'a'), middle(4799, 'b'), last(99, 'c');
    const std::string text = early + "\n" + middle + "\n" + last;
    // 1100, 4799 and 99 characters with two line breaks make 6000. One less than that costs the
    // whole first line, not one character, leaving 4899.
    EXPECT_EQ(LastLines(text, int(text.size())), text);
    EXPECT_EQ(LastLines(text, int(text.size()) - 1), middle + "\n" + last);
    EXPECT_EQ(LastLines(text, 100), last);
    // The line break counts as well: 100 letters and a break are 101, over the limit, and no part
    // of such a line is kept.
    for (const std::string& endless : {std::string(101, 'd'), std::string(100, 'd') + "\n"})
        EXPECT_EQ(LastLines("a\n" + endless, 100), "Last line exceeds maximum log buffer size.");
    EXPECT_EQ(LastLines("ééé", 3), "ééé") << "characters count, not bytes";
}

TEST_F(ConsoleTest, ItRunsLinesAndShowsWhatTheySay) {
    Submit("echo bench");
    EXPECT_THAT(History(), EndsWith("[FFFFFF]bench"));
    EXPECT_EQ(input.Text(), "");
    Submit("ecko bench");
    EXPECT_THAT(History(), EndsWith("[CC0000]ecko: command not found"));
    Submit("list");
    EXPECT_THAT(History(), HasSubstr("Available Commands:\necho\nlist"));
    input.SetText("echo tree");
    Click(console, "Shown/Submit");
    EXPECT_THAT(History(), EndsWith("tree"));
}

TEST_F(ConsoleTest, OpeningItLeavesTheTextToTheNextRecord) {
    LoaderModel::Instance().SetShowConsole(false);
    Log::Warning("unseen");
    EXPECT_THAT(History(), Not(HasSubstr("unseen")));
    LoaderModel::Instance().SetShowConsole(true);
    // Opening alone doesn't refresh the text; the next record brings the missed ones along.
    EXPECT_THAT(History(), Not(HasSubstr("unseen")));
    Log::Info("next\r\n");
    EXPECT_THAT(History(), EndsWith("[CCCC00]unseen\n[FFFFFF]next"));
}

TEST_F(ConsoleTest, WhatAListenerLogsAboutTheLogIsShownToo) {
    int answers = 0;
    dispatcher.AddListener(QRTLogEvents::MODEL_LOG_CHANGED, Callback<void()>::Of([&] {
                               // The count stops the listener, which could otherwise go on
                               // answering its own records.
                               if (++answers < 3) QRTLog::Instance().Info("answer");
                           }));
    Log::Info("question");
    EXPECT_THAT(History(), EndsWith("question\n[FFFFFF]answer"));
}

TEST_F(ConsoleTest, ItsKeyOpensAndClosesItAndTypesNothing) {
    const auto press = [&](engine::Key key, const char* typed) {
        Input::Instance().FeedText(typed);
        Key(key);
        return LoaderModel::Instance().showConsole();
    };
    input.SetText("echo");
    // The console starts open, so the first press closes it, and the typed character must not end
    // up in the input. Opening it again needs the tools to be allowed; closing it doesn't.
    EXPECT_FALSE(press(engine::Key::BackQuote, "`"));
    EXPECT_EQ(input.Text(), "echo");
    EXPECT_FALSE(press(engine::Key::BackQuote, "")) << "the tools aren't allowed";
    QAModel::Instance().allowQATools = true;
    EXPECT_TRUE(press(engine::Key::BackQuote, ""));
    EXPECT_FALSE(press(engine::Key('['), ""));
    EXPECT_FALSE(At(console, "Shown").IsActive());
}

TEST_F(ConsoleTest, TabCompletesANameOrSaysWhatItMayBecome) {
    for (const char* name : {"show_lexicon", "show_lexicon_word", "sleep"}) AddCommand(name);
    TakeLog(LogLevel::Info);
    input.SetText("show_l");
    Key(engine::Key::Tab);
    // Both names share this much, so the text grows to it and the candidates are logged. A second
    // Tab adds nothing and stays silent.
    EXPECT_EQ(input.Text(), "show_lexicon");
    EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre("\nshow_lexicon\nshow_lexicon_word"));
    Key(engine::Key::Tab);
    EXPECT_THAT(TakeLog(LogLevel::Info), ElementsAre());
    input.SetText("sl");
    Key(engine::Key::Tab);
    EXPECT_EQ(input.Text(), "sleep");
    input.SetText("Sl");
    Key(engine::Key::Tab);
    EXPECT_EQ(input.Text(), "Sl");
}

TEST_F(ConsoleTest, ArrowsGoThroughWhatWasSubmitted) {
    Key(engine::Key::Up);
    EXPECT_EQ(input.Text(), "");
    for (const char* line : {"echo a", "echo b"}) Submit(line);
    input.SetText("half");
    // Going up stops at the oldest line; going down past the newest brings back the half-typed
    // text.
    for (const auto& [key, shown] : {std::pair(engine::Key::Up, "echo b"), {engine::Key::Up, "echo a"},
                                     {engine::Key::Up, "echo a"}, {engine::Key::Down, "echo b"},
                                     {engine::Key::Down, "half"}, {engine::Key::Down, "half"}}) {
        Key(key);
        EXPECT_EQ(input.Text(), shown);
    }
}

TEST_F(ConsoleTest, ItScrollsByItsButtonsAndItsTextCanBeCopied) {
    for (int i = 0; i < 60; ++i) Log::Info("line {}", i);
    History();
    const float end = At(console, "Shown/History/Bar").Get<ScrollBar>()->Value();
    EXPECT_NEAR(end, 1, 0.01f) << "the latest lines are in sight";
    Click(console, "Shown/Up");
    const float above = At(console, "Shown/History/Bar").Get<ScrollBar>()->Value();
    EXPECT_LT(above, end);
    Click(console, "Shown/Down");
    EXPECT_GT(At(console, "Shown/History/Bar").Get<ScrollBar>()->Value(), above);

    Object& text = At(console, "Shown/History/View/Text");
    TouchEvents::Instance().Select(&text);
    Input::Instance().FeedKey(engine::Key::Control, true);
    Key(engine::Key::A);
    // Logged between selecting and copying, it must not get into the text that was selected.
    Log::Info("meanwhile");
    Key(engine::Key::C);
    EXPECT_THAT(Device::Instance().Clipboard(),
                AllOf(EndsWith("line 58\nline 59"), Not(HasSubstr("[FFFFFF]")), Not(HasSubstr("meanwhile"))));
}

TEST_F(ConsoleTest, AFloodChangesTheTextTenTimesASecond) {
    const Label& label = *At(console, "Shown/History/View/Text").Get<Label>();
    // Lets earlier records settle so that they don't count as a change.
    History();
    int changes = 0;
    for (int frame = 0; frame < 60; ++frame) {
        const std::string before = label.Text();
        for (int i = 0; i < 20; ++i) Log::Info("{}.{}", frame, i);
        app.Step(1 / 60.0);
        changes += label.Text() != before;
    }
    EXPECT_GE(changes, 7);
    // Sixty frames make one second with 1200 records. At one refresh each tenth of a second, 10
    // changes are the most; refreshes fall on whole frames, so a few fewer are allowed.
    EXPECT_LE(changes, 10);
    EXPECT_THAT(History(), EndsWith("59.18\n[FFFFFF]59.19")) << "the last ones come too";
}

}  // namespace
