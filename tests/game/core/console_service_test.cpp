/*
 * Runs command lines through ShellExecuter and ConsoleService and checks what reaches the commands
 * and what reaches the log. A command can be a class, a bound function or the name of an event,
 * and whole tables of them are registered and removed through ConsoleRegisterService. The commands
 * write to the shared list heard, which the fixture empties before each test and Take() empties at
 * each look, so an expectation covers just what happened since the last one.
 */
#include "game/core/console/console_service.h"

#include "engine/text/text.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell.h"
#include "game/core/console/shell_executer.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }

// The letter stands before the joined words, so Letter<'c'> run with class and x notes cclass|x.
// The shell is held weakly, and lock() gives null when the line was run without one.
template <char c>
class Letter : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override {
        heard.push_back(c + text::Join(args, "|") + (shell.lock() ? " in a shell" : ""));
    }
};

void OnWords(const std::vector<std::string>& words) { heard.push_back("words " + text::Join(words, "|")); }
void OnCall() { heard.push_back("call"); }
void OnFailing() { throw std::runtime_error("broken"); }
void OnQuit() {
    // The command is removed while it is still running, and the line after this one must be
    // reached all the same.
    ConsoleService::Instance().UnRegister("quit");
    heard.push_back("quit");
}

CommandTable ModuleCommands() {
    return {{"focus", MakeCommand<Letter<'f'>>}, {"apply_patch", MakeCommand<Letter<'a'>>}, {"shout", "SHOUT"}};
}

class ConsoleServiceTest : public GameTest {
public:
    ConsoleServiceTest() { heard.clear(); }
};

TEST_F(ConsoleServiceTest, EveryKindOfCommandGetsWhatItAsksFor) {
    ConsoleService& console = ConsoleService::Instance();
    console.Register("class", MakeCommand<Letter<'c'>>);
    console.Register("words", Bind<&OnWords>());
    console.Register("call", Bind<&OnCall>());
    console.Register("event", "EVENT");
    // An event command sends a plain list of words without a shell and ShellCommandArgs with one.
    // A payload answers to just one of the two types, so a line is noted once.
    dispatcher.AddListener("EVENT", Globals::OnChange::Of([](const Value& payload) {
                               if (const auto words = payload.Object<List<std::string>>())
                                   heard.push_back("event " + text::Join(*words, "|"));
                               if (const auto args = payload.Object<ShellCommandArgs>())
                                   heard.push_back("shell event " + text::Join(args->args, "|"));
                           }));
    // The words include the command's name, and the blanks between and behind them are dropped:
    // the first line gives class and x.
    for (const char* line : {"class  x ", "words x", "call x", "event x"}) {
        ShellExecuter::Instance().Execute(line);
        ShellExecuter::Instance().Execute(line, Shell::New());
    }
    EXPECT_THAT(Take(), ElementsAre("cclass|x", "cclass|x in a shell", "words words|x", "words words|x", "call", "call",
                                    "event event|x", "shell event event|x"));
}

TEST_F(ConsoleServiceTest, WhatCantRunIsLoggedAndNothingIsThrown) {
    ConsoleService& console = ConsoleService::Instance();
    ShellExecuter& executer = ShellExecuter::Instance();
    console.Register("broken", Bind<&OnFailing>());
    console.Execute("", {}, nullptr);
    executer.Execute("");
    executer.Execute("   ");
    // Names are compared with their case, so this one is not found, while the next line runs the
    // command and its exception ends up in the log.
    executer.Execute("BROKEN now");
    executer.Execute("broken");
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("Empty or null command", "Blank Command Line.", "Blank Command Line."));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("BROKEN: command not found"));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 1u);
}

TEST_F(ConsoleServiceTest, TablesComeAndGoWithTheirModules) {
    ConsoleRegisterService& tables = ConsoleRegisterService::Instance();
    ConsoleService& console = ConsoleService::Instance();
    // The second round shows that removing a table leaves its names free to be taken again. The
    // list is sorted by name, whereas removal goes through the table in its own order, as the
    // errors below show.
    for (int i = 0; i < 2; ++i) {
        tables.RegisterAll(ModuleCommands());
        EXPECT_EQ(console.List(), "apply_patch\nfocus\nshout");
        tables.UnRegisterAll(ModuleCommands());
        EXPECT_EQ(console.List(), "");
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    tables.UnRegisterAll(ModuleCommands());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Trying to remove command that does not exist: focus",
                                                      "Trying to remove command that does not exist: apply_patch",
                                                      "Trying to remove command that does not exist: shout"));
}

TEST_F(ConsoleServiceTest, ATakenNameStaysWithItsFirstCommand) {
    ConsoleService& console = ConsoleService::Instance();
    console.Register("focus", Bind<&OnCall>());
    // A row whose name is taken is skipped with an error, and the rows after it are still
    // registered.
    ConsoleRegisterService::Instance().RegisterAll(ModuleCommands());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Command focus already registered"));
    EXPECT_THAT(console.AvailableCommands(), ElementsAre("apply_patch", "focus", "shout"));
    ShellExecuter::Instance().Execute("focus");
    EXPECT_THAT(Take(), ElementsAre("call"));
}

TEST_F(ConsoleServiceTest, ACommandMayTakeItselfAway) {
    ConsoleService::Instance().Register("quit", Bind<&OnQuit>());
    ShellExecuter::Instance().Execute("quit");
    ShellExecuter::Instance().Execute("quit");
    EXPECT_THAT(Take(), ElementsAre("quit"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("quit: command not found"));
}

TEST_F(ConsoleServiceTest, LinesWaitForTheConsole) {
    ShellExecuter& executer = ShellExecuter::Instance();
    // There is no console yet, so both lines are kept without an error. Once
    // ConsoleService::Instance() has made one, they run in the order they came, and from there on
    // a line runs at once.
    executer.Execute("first");
    executer.Execute("second", Shell::New());
    EXPECT_EQ(executer.console(), nullptr);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_EQ(&ConsoleService::Instance(), executer.console());
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("first: command not found", "second: command not found"));
    executer.Execute("third");
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("third: command not found"));
}

}  // namespace
