/*
 * Checks callbacks bound to objects, lists of them, values that know their kind, and the start of
 * single instances. Callbacks append to one shared list of texts, so tests see which ran and in
 * what order. The fixture empties that list before each test.
 */
#include "engine/core/callback.h"

#include <atomic>
#include <thread>

#include "engine/core/instances.h"
#include "engine/core/value.h"
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

class Listener : public Component {
public:
    void OnText(const std::string& text) { heard.push_back(text); }
    void OnNumber(int number) const { heard.push_back(std::to_string(number)); }
};
// Takes its text by value, yet must fit a callback whose signature passes a const reference.
void OnTextToo(std::string text) { heard.push_back("free " + text); }

class CallbackTest : public EngineTest {
public:
    CallbackTest() { heard.clear(); }
};

TEST_F(CallbackTest, TwoOfTheSameOwnerAndOperationAreEqual) {
    Listener& a = Object::New("a").Add<Listener>();
    Listener& b = Object::New("b").Add<Listener>();
    EXPECT_EQ(Bind<&Listener::OnText>(&a), Bind<&Listener::OnText>(&a));
    EXPECT_FALSE(Bind<&Listener::OnText>(&a) == Bind<&Listener::OnText>(&b));
    const Callback<void(const std::string&)> byValue = Bind<&OnTextToo>();
    EXPECT_FALSE(byValue == Bind<&Listener::OnText>(&a));

    CallbackList<void(const std::string&)> list;
    list.Add(Bind<&Listener::OnText>(&a));
    list.Add(byValue);
    list.Add(Bind<&Listener::OnText>(&a));
    // Equal callbacks are kept twice, and Remove takes the later one: what is left calls "x"
    // before "free x". Had the first been taken, the order would be reversed.
    EXPECT_TRUE(list.Remove(Bind<&Listener::OnText>(&a)));
    EXPECT_FALSE(list.Remove(Bind<&Listener::OnText>(&b)));
    list("x");
    EXPECT_THAT(heard, ElementsAre("x", "free x"));
}

TEST_F(CallbackTest, ADeadOwnerIsNotCalledAndNoLaterThingTakesItsPlace) {
    Listener& listener = Object::New("a").Add<Listener>();
    const auto callback = Bind<&Listener::OnNumber>(&listener);
    const Ref<Listener> ref = listener;
    callback(1);
    // From here on the callback does nothing when called, rather than reaching into a destroyed
    // object.
    DestroyNow(&listener.object());
    callback(2);
    app.Step();
    callback(3);
    EXPECT_THAT(heard, ElementsAre("1"));
    EXPECT_FALSE(callback.IsOwnerAlive());
    // New listeners may get the memory of the dead one. Neither the callback nor the reference may
    // take one of them for its old owner, so comparing addresses alone wouldn't do.
    for (int i = 0; i < 50; ++i) {
        Listener& later = Object::New("b").Add<Listener>();
        EXPECT_FALSE(callback == Bind<&Listener::OnNumber>(&later));
        EXPECT_FALSE(ref == Ref<Listener>(later));
    }
    // A reference to something dead still counts as set, but gives null.
    EXPECT_TRUE(ref.IsSet());
    EXPECT_EQ(ref.Get(), nullptr);
}

TEST_F(CallbackTest, ARunCallsWhatWasThereWhenItBegan) {
    CallbackList<void()> list;
    const auto second = Callback<void()>::Of([] { heard.push_back("second"); });
    // Changes the list in the middle of its run. "second" is still called although just removed,
    // and the two added copies wait for a later run, so it is heard once.
    list.Add(Callback<void()>::Of([&] {
        list.Remove(second);
        list.Add(second);
        list.Add(second);
    }));
    list.Add(second);
    list();
    EXPECT_THAT(heard, ElementsAre("second"));
}

TEST_F(CallbackTest, AnExceptionEndsTheRunAndReachesWhoeverStartedIt) {
    CallbackList<void()> list;
    list.Add(Callback<void()>::Of([] { throw std::runtime_error("first"); }));
    list.Add(Callback<void()>::Of([] { heard.push_back("second"); }));
    EXPECT_THROW(list(), std::runtime_error);
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(CallbackTest, ThreadsMayChangeOneListAtOnce) {
    CallbackList<void()> list;
    std::atomic<int> lost = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            // Each thread removes only what it has added, so a failed Remove means that another
            // thread's change swallowed an entry.
            for (int round = 0; round < 20'000; ++round) {
                const auto callback = Callback<void()>::Of([] {});
                list.Add(callback);
                if (!list.Remove(callback)) ++lost;
            }
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(lost, 0);
    EXPECT_TRUE(list.IsEmpty());
}

struct Base : Polymorphic {};
struct Derived : Base {
    int number = 7;
};
// Two enums with the same names and numbers: a value must tell them apart by type.
enum class Side { Left, Right };
enum class Other { Left, Right };

TEST_F(CallbackTest, AValueKnowsItsKind) {
    const auto derived = std::make_shared<Derived>();
    const Value value = derived;
    EXPECT_TRUE(value.Is<std::shared_ptr<Base>>());
    EXPECT_EQ(value.Object<Base>(), derived);
    // Asking for an unrelated type gives null instead of an error.
    EXPECT_EQ(value.Object<std::vector<int>>(), nullptr);
    EXPECT_TRUE(Value(Side::Right).Is<Side>());
    EXPECT_FALSE(Value(Side::Right).Is<Other>());
    // Numbers aren't widened: an int is not an int64_t, whereas a literal text below becomes a
    // std::string.
    EXPECT_FALSE(Value(1).Is<int64_t>());
    EXPECT_TRUE(Value("text").Is<std::string>());
    // Two plain values made separately are unequal.
    EXPECT_NE(Value(Value::Plain()), Value(Value::Plain()));

    Listener& listener = Object::New("a").Add<Listener>();
    const Value thing = Ref<Listener>(listener);
    EXPECT_TRUE(thing.Is<Ref<Component>>());
    EXPECT_FALSE(thing.Is<Ref<Object>>());
    // Destroys the component alone. The value then no longer passes for a component, although it
    // passed before.
    DestroyNow(&listener);
    EXPECT_FALSE(thing.Is<Ref<Component>>());
}

class Second;
class First {
public:
    void Begin();
    int seen = 0;
};
class Second {
public:
    // Runs while First is still in Begin. If First became available only after Begin, this would
    // ask for it again without end.
    Second() { ++Single<First>().seen; }
};
void First::Begin() { Single<Second>(); }

// Asking for First constructs it, and its Begin constructs Second, which counts up once in that
// same First.
TEST_F(CallbackTest, AnInstanceIsPublishedBeforeItBegins) { EXPECT_EQ(Single<First>().seen, 1); }

}  // namespace
