/*
 * Checks that a Dispatcher has called its listeners when Dispatch returns and that it keeps
 * nothing of the payload. An event with listeners takes up a key in the same store as the global
 * values, which is why the tests look at globals.List() to see what is left behind. Ear notes most
 * calls in the shared list heard, which the fixture empties before each test.
 */
#include "game/core/events/dispatcher.h"

#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }

class Ear : public Component {
public:
    void OnText(const std::string& text) { heard.push_back("text " + text); }
    void OnNumber(int number) { heard.push_back("number " + std::to_string(number)); }
    void OnBlind() { heard.push_back("blind"); }
    void OnList(const std::shared_ptr<List<int>>& list) { last = list; }
    std::shared_ptr<List<int>> last;
};

class DispatcherTest : public GameTest {
public:
    DispatcherTest() { heard.clear(); }
    Ear& ear = Object::New("ear").Add<Ear>();
};

TEST_F(DispatcherTest, EveryListenerHasRunBeforeDispatchReturnsAndNothingIsKept) {
    dispatcher.Dispatch("NOBODY", 5);
    EXPECT_THAT(globals.List(), IsEmpty());

    dispatcher.AddListener("EVENT", Bind<&Ear::OnBlind>(&ear));
    dispatcher.AddListener("EVENT", Bind<&Ear::OnNumber>(&ear));
    dispatcher.AddListener("EVENT", Bind<&Ear::OnText>(&ear));
    EXPECT_THAT(Take(), IsEmpty());
    dispatcher.Dispatch("EVENT", 5);
    // The listener without a parameter was added first and still comes last. The dispatch without
    // a payload below gives the others the default of their type, 0 and an empty text.
    EXPECT_THAT(Take(), ElementsAre("number 5", "text 5", "blind"));
    dispatcher.Dispatch("EVENT");
    EXPECT_THAT(Take(), ElementsAre("number 0", "text ", "blind"));
    // The listeners keep one key in the store, but it holds the bare placeholder and no longer the
    // 5 that was sent. It goes with the last listener.
    ASSERT_EQ(globals.List().size(), 1u);
    EXPECT_TRUE(globals.Get(globals.List()[0]).Is<Value::Plain>());

    dispatcher.RemoveListener("EVENT", Bind<&Ear::OnBlind>(&ear));
    dispatcher.RemoveListener("EVENT", Bind<&Ear::OnNumber>(&ear));
    EXPECT_TRUE(dispatcher.HasListener("EVENT", Bind<&Ear::OnText>(&ear)));
    dispatcher.RemoveListener("EVENT", Bind<&Ear::OnText>(&ear));
    EXPECT_FALSE(dispatcher.HasListener("EVENT", Bind<&Ear::OnText>(&ear)));
    EXPECT_THAT(globals.List(), IsEmpty());
}

TEST_F(DispatcherTest, APayloadArrivesAsItIs) {
    const auto list = Share(List<int>{1, 2});
    dispatcher.AddListener("EVENT", Bind<&Ear::OnList>(&ear));
    dispatcher.Dispatch("EVENT", list);
    // The pointers are compared, so a copy of the list would fail.
    EXPECT_EQ(ear.last, list);
}

TEST_F(DispatcherTest, DispatchersDontHearEachOther) {
    Dispatcher own;
    own.AddListener("EVENT", Bind<&Ear::OnBlind>(&ear));
    dispatcher.Dispatch("EVENT");
    Dispatcher().Dispatch("EVENT");
    EXPECT_THAT(Take(), IsEmpty());
    own.Dispatch("EVENT");
    EXPECT_THAT(Take(), ElementsAre("blind"));
}

TEST_F(DispatcherTest, AnEventRaisedByAListenerIsOverBeforeTheNextListener) {
    dispatcher.AddListener("OUTER", Globals::OnChange::Of([&](const Value&) { dispatcher.Dispatch("INNER", 1); }));
    dispatcher.AddListener("OUTER", Bind<&Ear::OnText>(&ear));
    dispatcher.AddListener("INNER", Bind<&Ear::OnNumber>(&ear));
    dispatcher.Dispatch("OUTER", "x");
    EXPECT_THAT(Take(), ElementsAre("number 1", "text x"));

    // INNER now raises OUTER, which raises INNER again, and the loop has to be cut with an
    // exception.
    dispatcher.AddListener("INNER", Globals::BlindOnChange::Of([&] { dispatcher.Dispatch("OUTER"); }));
    EXPECT_THROW(dispatcher.Dispatch("OUTER"), StackOverflowError);
}

}  // namespace
