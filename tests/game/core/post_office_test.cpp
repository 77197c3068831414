/*
 * Checks how shell lines of the form address:text are put into mailboxes and run later. A mailbox
 * is a list in the global store; Process empties it, runs its lines through a shell and calls the
 * handler when they are done. Commands and handlers write to one shared list, so the tests can
 * compare the order in which they ran.
 */
#include "game/core/events/post_office.h"

#include "game/core/console/console_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }

// Ends the command that HoldCommand keeps open, so a test decides when a running line is finished.
Callback<void()> release;
class HoldCommand : public ShellCommand {
    void Exec(const std::vector<std::string>&) override {
        heard.push_back("hold");
        // Without this the command would be over as soon as Exec returns.
        Retain();
        release = BindRelease();
    }
};
class SayCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override { heard.push_back("say " + args.at(1)); }
};

// Each letter makes a function of its own, which can be bound at compile time and told apart in
// the list.
template <char c>
void Handle() {
    heard.push_back({c});
}
void HandleAndProcessAgain() {
    heard.push_back("again");
    PostOffice::Instance().Post("map", "say second");
    PostOffice::Instance().Process("map", Bind<&Handle<'b'>>());
}

class PostOfficeTest : public GameTest {
public:
    PostOfficeTest() {
        heard.clear();
        ConsoleService::Instance().Register("say", MakeCommand<SayCommand>);
        ConsoleService::Instance().Register("hold", MakeCommand<HoldCommand>);
    }
    // The callback is global and would otherwise outlive the test whose command it belongs to.
    ~PostOfficeTest() override { release = {}; }
    std::vector<std::string> Mail(const std::string& address) {
        return *globals.Get<List<std::string>>("postoffice." + address);
    }
    PostOffice& office = PostOffice::Instance();
};

// The line is split at its first colon, so "x:b c:d" sends "b c:d" to x. A space before the colon
// makes it an ordinary command, as in "say a:b". An empty address or an empty text makes no post
// either, and the shell then looks for a command of that name.
TEST_F(PostOfficeTest, OnlyLinesWithAnAddressBeforeTheFirstSpaceArePosted) {
    Shell::New()->Queue("map:focus adv1\r\nmap: focus\n:a\na:\nsay a:b\nx:b c:d");
    EXPECT_THAT(Mail("map"), ElementsAre("focus adv1", " focus"));
    EXPECT_THAT(Mail("x"), ElementsAre("b c:d"));
    EXPECT_THAT(Take(), ElementsAre("say a:b"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(":a: command not found", "a:: command not found"));
}

TEST_F(PostOfficeTest, TheHandlerComesOnceAfterTheLines) {
    office.Post("map", "say 1");
    office.Post("map", "say 2");
    office.Process("map", Bind<&Handle<'a'>>());
    // The mailbox is emptied and the lines run inside Process; the handler follows while the app
    // runs.
    EXPECT_THAT(Mail("map"), IsEmpty());
    EXPECT_THAT(Take(), ElementsAre("say 1", "say 2"));
    app.Run(0.1);
    EXPECT_THAT(Take(), ElementsAre("a"));
}

TEST_F(PostOfficeTest, AnEmptyMailboxOfAnIdleAddressCallsTheHandlerAtOnce) {
    office.Process("map", Bind<&Handle<'a'>>());
    office.Process("map");
    EXPECT_THAT(Take(), ElementsAre("a"));
    // Even a line that no command answers makes the handler wait for a later frame.
    office.Post("map", "unknown");
    office.Process("map", Bind<&Handle<'b'>>());
    EXPECT_THAT(Take(), IsEmpty());
    app.Run(0.1);
    EXPECT_THAT(Take(), ElementsAre("b"));
}

TEST_F(PostOfficeTest, WhileLinesRunAllHandlersWaitForThem) {
    office.Post("map", "hold");
    office.Process("map", Bind<&Handle<'a'>>());
    office.Post("map", "say 1");
    app.Run(0.1);
    // A line posted while the address is busy stays in the mailbox until Process is called again.
    EXPECT_THAT(Mail("map"), ElementsAre("say 1"));
    office.Process("map", Bind<&Handle<'a'>>());
    office.Process("map", Bind<&Handle<'a'>>());
    office.Process("map", Bind<&Handle<'b'>>());
    EXPECT_THAT(Take(), ElementsAre("hold"));
    release();
    app.Run(0.1);
    // The new line comes before the handlers, including the one given with the first line. The
    // handler a was given three times and is called twice.
    EXPECT_THAT(Take(), ElementsAre("say 1", "a", "a", "b"));
}

// The handler posts to the address it is being called for and processes it again. The new line has
// to run before its own handler b.
TEST_F(PostOfficeTest, AHandlerMayProcessAgain) {
    office.Post("map", "say first");
    office.Process("map", Bind<&HandleAndProcessAgain>());
    app.Run(0.1);
    EXPECT_THAT(Take(), ElementsAre("say first", "again", "say second", "b"));
}

TEST_F(PostOfficeTest, ALineForAnotherMailboxGoesOnThere) {
    Shell::New()->Queue("map:x:y");
    office.Process("map", Bind<&Handle<'a'>>());
    // The shell strips one address per pass: map receives "x:y", and running that line posts "y"
    // to x. No command has run, so the handler comes without waiting for a frame.
    EXPECT_THAT(Mail("x"), ElementsAre("y"));
    EXPECT_THAT(Take(), ElementsAre("a"));
    office.Process("map", Bind<&Handle<'b'>>());
    EXPECT_THAT(Take(), ElementsAre("b"));
}

}  // namespace
