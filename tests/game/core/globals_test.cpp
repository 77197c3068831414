/*
 * Checks the store of global keys: what a read gives, who is told of a change and in what order,
 * and when a key or a listener goes. Listeners come in three kinds, those that take the Value,
 * those that take a converted type and those that take nothing, and the component Ear has methods
 * for each kind. The tests add such methods to keys, set or notify the keys and compare what the
 * shared list heard has collected. The fixture empties that list first, and Take() empties it at
 * each look.
 */
#include "game/core/store/globals.h"

#include "game/core/store/global_polling.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr auto kFromWithin = "Cannot change/notify a global variable from within a listener";

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }

/// Notes what it hears under its name.
class Ear : public Component {
public:
    std::string name = "ear";
    void OnValue(const Value& value) { heard.push_back(name + " value " + Convert<std::string>(value)); }
    void OnBlind() { heard.push_back(name + " blind"); }
    void OnText(const std::string& text) { heard.push_back(name + " text " + text); }
    void OnNumber(int number) { heard.push_back(name + " number " + std::to_string(number)); }
    void OnFlag(bool flag) { heard.push_back(name + (flag ? " on" : " off")); }
};

class GlobalsTest : public GameTest {
public:
    GlobalsTest() { heard.clear(); }

    Ear& NewEar(std::string name) {
        Ear& ear = Object::New(name).Add<Ear>();
        ear.name = std::move(name);
        return ear;
    }
    /// A listener that does something and can be told apart.
    template <class Function>
    static Globals::OnChange Doing(Function function) {
        // The callback takes the Value although the function does without it, which puts it among
        // the value listeners that run before the blind ones. Keep the result if the listener is
        // to be removed later.
        return Globals::OnChange::Of([function](const Value&) { function(); });
    }
    std::string ErrorOf(const std::function<void()>& function) {
        try {
            function();
        } catch (const std::exception& error) {
            return error.what();
        }
        return {};
    }

    // Two owners make the same method two different listeners, so each can be added, removed and
    // destroyed alone.
    Ear& a = NewEar("a");
    Ear& b = NewEar("b");
};

TEST_F(GlobalsTest, AnUnsetKeyKeepsItsPlaceholderUntilItIsDeleted) {
    // The read itself makes the key and puts a placeholder there, and later reads give that same
    // one back. Another key gets one of its own.
    const Value placeholder = globals.Get("key");
    EXPECT_TRUE(placeholder.Is<Value::Plain>());
    EXPECT_EQ(globals.Get("key"), placeholder);
    EXPECT_EQ(globals.Get<Value>("key"), placeholder);
    EXPECT_THAT(globals.List(), ElementsAre("key"));
    EXPECT_NE(globals.Get("other"), placeholder);

    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    // Delete gives false because a listener is left. It tells nobody, and the next read gives a
    // new placeholder.
    EXPECT_FALSE(globals.Delete("key"));
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_NE(globals.Get("key"), placeholder);
}

TEST_F(GlobalsTest, AskingForAListenerOrDeletingLeavesNoKeyBehind) {
    EXPECT_FALSE(globals.HasListener("key", Bind<&Ear::OnValue>(&a)));
    EXPECT_FALSE(globals.HasListener("key", Bind<&Ear::OnNumber>(&a)));
    EXPECT_TRUE(globals.Delete("key"));
    // Removing a typed listener from a missing key leaves no key behind, whereas removing a value
    // listener makes one.
    globals.RemoveListener("key", Bind<&Ear::OnNumber>(&a));
    EXPECT_THAT(globals.List(), IsEmpty());
    globals.RemoveListener("key", Bind<&Ear::OnValue>(&a));
    EXPECT_THAT(globals.List(), ElementsAre("key"));
}

TEST_F(GlobalsTest, ValueListenersComeFirstAndThoseOfOneKindTogether) {
    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnFlag>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnValue>(&b), false);
    globals.AddListener("key", Bind<&Ear::OnFlag>(&b), false);
    globals.AddListener("key", Bind<&Ear::OnNumber>(&b), false);
    globals.Set("key", 3);
    // A typed kind stands where its first listener was added and calls all of its own there: "b
    // on" comes before "b value" although it was added after it. The blind one waits until the end
    // in spite of being added first.
    EXPECT_THAT(Take(), ElementsAre("a value 3", "a on", "b on", "b value 3", "b number 3", "a blind"));
}

TEST_F(GlobalsTest, AddingCallsOnlyTheOneThatIsAdded) {
    globals.Set("key", 3);
    // Without the last argument a listener is called on adding with the current value, and those
    // already there are not called again.
    globals.AddListener("key", Bind<&Ear::OnText>(&a));
    globals.AddListener("key", Bind<&Ear::OnText>(&b));
    globals.AddListener("key", Bind<&Ear::OnBlind>(&b));
    globals.AddListener("key", Bind<&Ear::OnValue>(&b));
    EXPECT_THAT(Take(), ElementsAre("a text 3", "b text 3", "b blind", "b value 3"));
}

TEST_F(GlobalsTest, AListenerAddedTwiceIsCalledTwiceUntilOneIsRemoved) {
    for (int i = 0; i < 2; ++i) {
        globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
        globals.AddListener("key", Bind<&Ear::OnText>(&a), false);
    }
    globals.Set("key", "x");
    // Both text listeners run together at the place of the first one, between the two value calls.
    // A removal takes away the later of two equal ones, so value still comes before text below.
    EXPECT_THAT(Take(), ElementsAre("a value x", "a text x", "a text x", "a value x"));
    globals.RemoveListener("key", Bind<&Ear::OnValue>(&a));
    globals.RemoveListener("key", Bind<&Ear::OnText>(&a));
    EXPECT_TRUE(globals.HasListener("key", Bind<&Ear::OnText>(&a)));
    globals.Set("key", "y");
    EXPECT_THAT(Take(), ElementsAre("a value y", "a text y"));
}

TEST_F(GlobalsTest, ADeletedKeyGoesWithItsLastListenerAndLivesAgainOnceSet) {
    struct Case {
        const char* name;
        std::function<void()> add, remove;
    };
    const Case cases[] = {
        {"value", [&] { globals.AddListener("key", Bind<&Ear::OnValue>(&a), false); },
         [&] { globals.RemoveListener("key", Bind<&Ear::OnValue>(&a)); }},
        {"blind", [&] { globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false); },
         [&] { globals.RemoveListener("key", Bind<&Ear::OnBlind>(&a)); }},
        {"typed", [&] { globals.AddListener("key", Bind<&Ear::OnNumber>(&a), false); },
         [&] { globals.RemoveListener("key", Bind<&Ear::OnNumber>(&a)); }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        one.add();
        // The key is only marked deleted while it has a listener, and leaves the list when that
        // listener is removed.
        EXPECT_FALSE(globals.Delete("key"));
        EXPECT_THAT(globals.List(), ElementsAre("key"));
        one.remove();
        EXPECT_THAT(globals.List(), IsEmpty());

        one.add();
        globals.Delete("key");
        // Setting the key takes the mark away again, so removing the listener no longer removes
        // the key.
        globals.Set("key", 1);
        one.remove();
        EXPECT_THAT(globals.List(), ElementsAre("key"));
        EXPECT_TRUE(globals.Delete("key"));
        EXPECT_THAT(globals.List(), IsEmpty());
    }
}

TEST_F(GlobalsTest, SettingAKeyFromItsOwnListenerStoresTheValueAndThrows) {
    globals.AddListener("key", Doing([&] { globals.Set("other", 1); }), false);
    const auto again = Doing([&] {
        if (globals.Get<int>("key") == 1) globals.Set("key", 2);
    });
    globals.AddListener("other", again, false);
    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    // Setting key to 1 sets other, whose listener sees the 1 and sets key to 2. That 2 is stored
    // before the exception, which ends the outer notification as well, so the blind listener isn't
    // reached.
    EXPECT_EQ(ErrorOf([&] { globals.Set("key", 1); }), kFromWithin);
    EXPECT_EQ(globals.Get<int>("key"), 2);
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_THROW(globals.Set("key", 1), StackOverflowError);
    // With 3 the inner listener does nothing. The call goes through, so the exceptions before it
    // left no mark on the key.
    globals.Set("key", 3);
    EXPECT_THAT(Take(), ElementsAre("a blind"));
}

TEST_F(GlobalsTest, LaterListenersGetTheValueThatWasSetWhateverBecomesOfTheKey) {
    // Texts of this length don't fit into the string object itself but lie in memory of their own.
    // If the notification handed on a bare reference to the stored value, the second listener
    // could read memory that the inner Set or Delete has given back.
    globals.AddListener("key", Doing([&] {
                            EXPECT_EQ(
                                ErrorOf([&] { globals.Set("key", "a much longer text than any text held in place"); }),
                                kFromWithin);
                            globals.Delete("key");
                        }),
                        false);
    globals.AddListener("key", Bind<&Ear::OnText>(&a), false);
    globals.Set("key", "another text that is much too long to be held in place");
    EXPECT_THAT(Take(), ElementsAre("a text another text that is much too long to be held in place"));
}

TEST_F(GlobalsTest, ANotificationCallsTheValueListenersThatWereThereAndTheBlindOnesThatAreThereNow) {
    const auto change = Doing([&] {
        globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
        globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
        globals.RemoveListener("key", Bind<&Ear::OnValue>(&b));
        globals.RemoveListener("key", Bind<&Ear::OnBlind>(&b));
    });
    globals.AddListener("key", change, false);
    globals.AddListener("key", Bind<&Ear::OnValue>(&b), false);
    globals.AddListener("key", Bind<&Ear::OnBlind>(&b), false);
    globals.Set("key", 1);
    // The value listeners are fixed when the notification starts, so b is still called and a not
    // yet. The blind ones are looked up when their turn comes, so there it is the other way round.
    EXPECT_THAT(Take(), ElementsAre("b value 1", "a blind"));
}

TEST_F(GlobalsTest, AnErrorEndsTheNotificationAndTheValueStays) {
    const auto fail = Doing([] { throw std::runtime_error("failed"); });
    globals.AddListener("key", fail, false);
    globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    EXPECT_EQ(ErrorOf([&] { globals.Set("key", 7); }), "failed");
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_EQ(globals.Get<int>("key"), 7);
    globals.RemoveListener("key", fail);
    // The value needn't be set again: the 7 was stored before the failure, and the listeners that
    // were missed get it now.
    globals.Notify("key");
    EXPECT_THAT(Take(), ElementsAre("a value 7", "a blind"));
}

TEST_F(GlobalsTest, ListenersOfDestroyedThingsGoAtTheNextNotification) {
    globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnNumber>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnNumber>(&b), false);
    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    // These are bound while a still exists, so that the store can be asked about them after its
    // end.
    const auto value = Bind<&Ear::OnValue>(&a);
    const auto number = Bind<&Ear::OnNumber>(&a);
    const auto blind = Bind<&Ear::OnBlind>(&a);
    DestroyNow(&a.object());
    app.Step();
    // Neither the destruction nor the frame removes anything. The dead listeners are sorted out by
    // the notification below, and b is called though it shares its kind with a dead one.
    EXPECT_TRUE(globals.HasListener("key", value) && globals.HasListener("key", number) &&
                globals.HasListener("key", blind));
    globals.Set("key", 1);
    EXPECT_THAT(Take(), ElementsAre("b number 1"));
    EXPECT_FALSE(globals.HasListener("key", value) || globals.HasListener("key", number) ||
                 globals.HasListener("key", blind));

    const auto last = Bind<&Ear::OnNumber>(&b);
    DestroyNow(&b.object());
    globals.Set("key", 2);
    EXPECT_FALSE(globals.HasListener("key", last));
    // True means that no listener was left at the key, that of b having gone with the last
    // notification.
    EXPECT_TRUE(globals.Delete("key"));
}

TEST_F(GlobalsTest, AKeyThatNobodySetsDoesNotKeepAllThatEverListened) {
    std::vector<Globals::BlindOnChange> blind;
    std::vector<Callback<void(int)>> typed;
    const auto listen = [&](Ear& ear) {
        // No notification comes during the loop to sort out the dead, so adding must do it. Fewer
        // than five may be left of the 101 added of each kind, and those of a have to be among
        // them.
        globals.AddListener("key", blind.emplace_back(Bind<&Ear::OnBlind>(&ear)), false);
        globals.AddListener("key", typed.emplace_back(Bind<&Ear::OnNumber>(&ear)), false);
    };
    listen(a);
    for (int i = 0; i < 100; ++i) {
        Ear& passing = NewEar("passing");
        listen(passing);
        DestroyNow(&passing.object());
    }
    const auto isKept = [&](const auto& listener) { return globals.HasListener("key", listener); };
    EXPECT_LT(std::ranges::count_if(blind, isKept), 5);
    EXPECT_LT(std::ranges::count_if(typed, isKept), 5);
    globals.Notify("key");
    EXPECT_THAT(Take(), ElementsAre("a number 0", "a blind"));
}

TEST_F(GlobalsTest, AListenerForAnyObjectGoesWithItsOwner) {
    // Naming the type adds the method as a typed listener that takes any value, and this form has
    // to let go of a destroyed owner too.
    for (Ear* ear : {&a, &b}) globals.AddListener<const Value&>("key", Bind<&Ear::OnValue>(ear), false);
    DestroyNow(&a.object());
    globals.Set("key", 1);
    EXPECT_THAT(Take(), ElementsAre("b value 1"));
    DestroyNow(&b.object());
    globals.Set("key", 2);
    EXPECT_TRUE(globals.Delete("key"));
}

TEST_F(GlobalsTest, AKeyMayLeaveTheStoreInTheMiddleOfItsNotification) {
    // Notified while it is marked deleted, its only listener removes itself: the key is gone, and made afresh at once.
    Globals::OnChange once;
    once = Doing([&] {
        globals.RemoveListener("key", once);
        EXPECT_THAT(globals.List(), IsEmpty());
        // This makes a new key, so it doesn't throw as setting a key from its own listener does.
        // The line after it shows that the running function has outlived its removal.
        globals.Set("key", "new");
        heard.push_back("still here");
    });
    globals.AddListener("key", once, false);
    globals.Delete("key");
    globals.Notify("key");
    EXPECT_THAT(Take(), ElementsAre("still here"));
    EXPECT_EQ(globals.Get<std::string>("key"), "new");
    once = nullptr;

    const auto last = Bind<&Ear::OnNumber>(&a);
    globals.AddListener("gone", last, false);
    globals.Delete("gone");
    DestroyNow(&a.object());
    // Here the last listener is dead, and sorting it out takes the deleted key along.
    globals.Notify("gone");
    EXPECT_THAT(globals.List(), ElementsAre("key"));
}

int calls = 0;
// Each evaluation gives the next number, so a value tells how often it was computed.
Value Counted() { return ++calls; }

TEST_F(GlobalsTest, AComputedValueIsEvaluatedAtEveryReadAndOnceForAllValueListeners) {
    calls = 0;
    globals.AddListener("key", Bind<&Ear::OnBlind>(&a), false);
    globals.Set("key", Bind<&Counted>(), false);
    globals.Notify("key");
    // Neither setting nor notifying computes the value while only a blind listener is there.
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(globals.Get<int>("key"), 1);
    EXPECT_EQ(globals.Get<std::string>("key"), "2");
    globals.AddListener("key", Bind<&Ear::OnValue>(&a), false);
    globals.AddListener("key", Bind<&Ear::OnNumber>(&a), false);
    Take();
    globals.Notify("key");
    // One evaluation serves both listeners, hence 3 twice; evaluating for each would give 3 and 4.
    EXPECT_THAT(Take(), ElementsAre("a value 3", "a number 3", "a blind"));

    // What is stored can be stored again, and is still computed.
    globals.Set("copy", globals.GetRaw("key"));
    EXPECT_EQ(globals.Get<int>("copy"), 4);
    globals.Set("key", Globals::CompositeVariable());
    EXPECT_TRUE(globals.Get("key").IsNull());
}

TEST_F(GlobalsTest, APolledKeyIsNotifiedOnceAFrameUntilItIsSetOtherwise) {
    Object::New("polling").Add<GlobalPolling>();
    struct Case {
        const char* name;
        std::function<void()> end;
    };
    for (const Case& one : {Case{"a plain set", [&] { globals.Set("key", 5); }},
                            {"no polling", [&] { globals.Set("key", Bind<&Counted>(), false); }},
                            {"deleting", [&] { globals.Delete("key"); }}}) {
        SCOPED_TRACE(one.name);
        calls = 0;
        // Nothing is computed yet, as there is no listener. The frame gives 1, setting the key
        // again 2 and the next frame 3: a key set twice is still polled once a frame.
        globals.Set("key", Bind<&Counted>());
        globals.AddListener("key", Bind<&Ear::OnNumber>(&a), false);
        app.Step();
        globals.Set("key", Bind<&Counted>());
        app.Step();
        EXPECT_THAT(Take(), ElementsAre("a number 1", "a number 2", "a number 3"));
        one.end();
        // The end may be announced too, so that is thrown away before the frame that has to stay
        // silent.
        Take();
        app.Step();
        EXPECT_THAT(Take(), IsEmpty());
        globals.RemoveListener("key", Bind<&Ear::OnNumber>(&a));
    }
}

TEST_F(GlobalsTest, APollingPassLeavesOutWhatLeftMeanwhile) {
    globals.Set("first", Bind<&Counted>());
    globals.Set("second", Bind<&Counted>());
    globals.AddListener("first", Doing([&] { globals.Delete("second"); }), false);
    globals.AddListener("second", Doing([&] { globals.Delete("first"); }), false);
    globals.AddListener("first", Bind<&Ear::OnBlind>(&a), false);
    globals.AddListener("second", Bind<&Ear::OnBlind>(&b), false);
    // first is polled before second and its listener deletes second, which the same pass must then
    // skip.
    globals.Poll();
    EXPECT_THAT(Take(), ElementsAre("a blind"));
}

TEST_F(GlobalsTest, AListenerForAnyObjectNeverGetsNull) {
    std::vector<Value> values;
    const auto listener = Globals::OnChange::Of([&](const Value& value) { values.push_back(value); });
    globals.AddListener<const Value&>("key", listener, false);
    globals.AddListener("key", listener, false);
    globals.Set("key", nullptr);
    ASSERT_EQ(values.size(), 2u);
    // The listener added for const Value& gets a placeholder in the place of null; the one added
    // without naming the type gets the null itself.
    EXPECT_TRUE(values[0].Is<Value::Plain>() && values[1].IsNull());
}

struct Record {
    int number = 7;
};
struct NeedsArguments {
    explicit NeedsArguments(int) {}
};

TEST_F(GlobalsTest, ObjectsAreReadByReferenceAndMissingOnesAreMadeAfresh) {
    const auto list = Share(List<std::string>{"a"});
    globals.Set("list", list);
    EXPECT_EQ(globals.Get<List<std::string>>("list"), list);
    // The read gives the stored list itself, so what is pushed arrives in it. Where the type
    // doesn't match or the key is unset, a new object is made that the store doesn't keep, and
    // what is pushed there is lost.
    globals.Get<List<std::string>>("list")->push_back("b");
    EXPECT_THAT(*list, ElementsAre("a", "b"));

    // Each collection is a kind of its own.
    EXPECT_THAT(*globals.Get<Array<std::string>>("list"), IsEmpty());
    EXPECT_TRUE(globals.Get<Set<std::string>>("list")->empty());
    EXPECT_EQ(globals.Get<std::string>("list"), "");
    EXPECT_EQ(globals.Get<int>("list"), 0);

    globals.Get<List<std::string>>("unset")->push_back("lost");
    EXPECT_THAT(*globals.Get<List<std::string>>("unset"), IsEmpty());
    EXPECT_EQ(globals.Get<Record>("unset")->number, 7);

    EXPECT_THAT(ErrorOf([&] { globals.Get<NeedsArguments>("unset"); }),
                testing::AllOf(testing::StartsWith("Cannot use type without default constructors: "),
                               testing::HasSubstr("NeedsArguments"),
                               testing::EndsWith(" Data must always be ready, which means nothing can ever be null.")));
    globals.Set("unset", std::make_shared<NeedsArguments>(1));
    EXPECT_NE(globals.Get<NeedsArguments>("unset"), nullptr);
}

TEST_F(GlobalsTest, ThingsOfASceneAreHeldWeakly) {
    globals.Set("player", Ref<Object>(a.object()));
    EXPECT_EQ(globals.Get<Ref<Object>>("player"), &a.object());
    // The object has an Ear, but a read doesn't search it for components.
    EXPECT_EQ(globals.Get<Ref<Ear>>("player"), nullptr);
    DestroyNow(&a.object());
    // Counted before the read, because asking for the destroyed object must give null and not make
    // a new one, as happens for the unset key below.
    const size_t roots = World::Instance().AllRoots().size();
    EXPECT_EQ(globals.Get<Ref<Object>>("player"), nullptr);
    EXPECT_EQ(World::Instance().AllRoots().size(), roots);
    EXPECT_NE(globals.Get<Ref<Object>>("unset"), nullptr);
}

enum class Mood { Calm, Glad, Sad };
constexpr auto EnumMembers(Mood) {
    return std::array{EnumMember{"Calm", 0}, EnumMember{"Glad", 1}, EnumMember{"Sad", 2}};
}
// Glad is 1 in Mood and 2 here, which tells a conversion by name from one by number.
enum class Weather { Sunny, Rainy, Glad };
constexpr auto EnumMembers(Weather) {
    return std::array{EnumMember{"Sunny", 0}, EnumMember{"Rainy", 1}, EnumMember{"Glad", 2}};
}
enum class Flags : uint8_t { None = 0, A = 1, B = 2 };
// None is missing from the list, and with eight bits a number like 300 is out of range.
constexpr auto EnumMembers(Flags) { return std::array{EnumMember{"A", 1}, EnumMember{"B", 2}}; }

TEST_F(GlobalsTest, ATypedReadConvertsWhatReadsAsItsKindAndGivesTheDefaultElse) {
    const Value calm = Value::Plain();
    const auto check = [&]<class T>(const std::vector<std::pair<Value, T>>& cases) {
        for (size_t i = 0; i < cases.size(); ++i) {
            globals.Set("key", cases[i].first);
            EXPECT_EQ(globals.Get<T>("key"), cases[i].second) << typeid(T).name() << " case " << i;
        }
    };
    const DateTime date = DateTime::From({2024, 2, 29, 13, 5, 9});
    const Value list = Share(List<int>{1});

    check(std::vector<std::pair<Value, bool>>{{calm, false},
                                              {nullptr, false},
                                              {"TRUE", true},
                                              {" true\n", true},
                                              {"1", false},
                                              {"yes", false},
                                              {1, true},
                                              {0, false},
                                              {0.5, true},
                                              {u'x', false},
                                              {list, false},
                                              {date, false}});
    // The result must be a single UTF-16 unit: é takes two bytes in UTF-8 but one unit, while the
    // emoji takes two units and gives 0. The largest number that fits is 65535.
    check(std::vector<std::pair<Value, char16_t>>{{"x", u'x'},
                                                  {"é", u'é'},
                                                  {"", 0},
                                                  {"xy", 0},
                                                  {"😀", 0},
                                                  {65, u'A'},
                                                  {65536, 0},
                                                  {-1, 0},
                                                  {65.0, 0},
                                                  {true, 0},
                                                  {calm, 0}});
    // A half goes to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. What is out of range
    // gives 0 instead of wrapping round or stopping at the limit, as 3e9 and 2147483648 show.
    check(std::vector<std::pair<Value, int>>{{"5", 5},
                                             {" -12 ", -12},
                                             {"+3", 3},
                                             {"5.0", 0},
                                             {"1e3", 0},
                                             {"", 0},
                                             {"+-5", 0},
                                             {"2147483648", 0},
                                             {2.5, 2},
                                             {3.5, 4},
                                             {-2.5, -2},
                                             {3e9, 0},
                                             {NAN, 0},
                                             {true, 1},
                                             {u'A', 65},
                                             {Mood::Sad, 2},
                                             {int64_t(5'000'000'000), 0},
                                             {date, 0},
                                             {list, 0}});
    // 0x1p63 is 2 to the power of 63, one more than the largest int64_t, so it gives 0 as well.
    check(std::vector<std::pair<Value, int64_t>>{
        {"5000000000", 5'000'000'000}, {3e9, 3'000'000'000}, {1e19, 0}, {-1e300, 0}, {0x1p63, 0}, {7, 7}});
    check(std::vector<std::pair<Value, double>>{{"1,234.5", 1234.5},
                                                {"-.5e1", -5},
                                                {"1.2.3", 0},
                                                {"x", 0},
                                                {"", 0},
                                                {3, 3},
                                                {true, 1},
                                                {u'A', 0},
                                                {0.5f, 0.5},
                                                {"1e999", 0}});
    check(std::vector<std::pair<Value, float>>{{"0.5", 0.5f}, {0.25, 0.25f}, {calm, 0}});
    // An enum value gives the name of its member, or its number if there is none, as Mood(9)
    // shows. A Vec2 has no text and gives the empty default.
    check(std::vector<std::pair<Value, std::string>>{{true, "True"},
                                                     {false, "False"},
                                                     {-7, "-7"},
                                                     {2.5, "2.5"},
                                                     {3.0, "3"},
                                                     {0.1f, "0.1"},
                                                     {u'é', "é"},
                                                     {Mood::Glad, "Glad"},
                                                     {Mood(9), "9"},
                                                     {date, "02/29/2024 13:05:09"},
                                                     {Vec2{1, 2}, ""},
                                                     {calm, ""},
                                                     {list, ""}});
    check(std::vector<std::pair<Value, DateTime>>{
        {"02/29/2024 13:05:09", date}, {date, date}, {"soon", {}}, {5, {}}, {true, {}}});
    // A number must match a member: 2.0 does and 2.5 does not. Weather::Glad becomes Mood::Glad by
    // its name, and Rainy gives the default although its 1 is a number in Mood.
    check(std::vector<std::pair<Value, Mood>>{{Mood::Sad, Mood::Sad},
                                              {"glad", Mood::Glad},
                                              {" Sad ", Mood::Sad},
                                              {"2", Mood::Sad},
                                              {2, Mood::Sad},
                                              {2.0, Mood::Sad},
                                              {2.5, Mood::Calm},
                                              {"angry", Mood::Calm},
                                              {Weather::Glad, Mood::Glad},
                                              {Weather::Rainy, Mood::Calm},
                                              {calm, Mood::Calm}});
    // A list joins its members, A with 1 and B with 2 giving 3, but one unknown or empty entry
    // spoils the whole.
    check(std::vector<std::pair<Value, Flags>>{
        {"a, B", Flags(3)}, {"A,C", Flags::None}, {"300", Flags::None}, {"A,", Flags::None}});
    check(std::vector<std::pair<Value, Vec2>>{{Vec2{1, 2}, {1, 2}}, {"1,2", {}}, {Vec3{1, 2, 3}, {}}});
    check(std::vector<std::pair<Value, Vec3>>{{Vec3{1, 2, 3}, {1, 2, 3}}, {Vec2{1, 2}, {}}});
}

TEST_F(GlobalsTest, KeysAreFoundByPrefixWhateverCameAndWent) {
    const auto add = [&](int from, int to) {
        for (int i = from; i < to; ++i) globals.Set(Format("rows.{}.name", i), i);
    };
    add(0, 200);
    globals.Set("row", 1);
    // The keys are sorted by character and a dot comes before the digits, hence rows.19.name
    // before rows.190.name.
    EXPECT_THAT(
        globals.ListFrom("rows.19"),
        ElementsAre("rows.19.name", "rows.190.name", "rows.191.name", "rows.192.name", "rows.193.name", "rows.194.name",
                    "rows.195.name", "rows.196.name", "rows.197.name", "rows.198.name", "rows.199.name"));
    for (int i = 100; i < 200; ++i) globals.Delete(Format("rows.{}.name", i));
    add(300, 305);
    globals.Delete("rows.301.name");
    globals.Delete("rows.304.name");
    EXPECT_THAT(globals.ListFrom("rows.3"),
                ElementsAre("rows.3.name", "rows.30.name", "rows.300.name", "rows.302.name", "rows.303.name",
                            "rows.31.name", "rows.32.name", "rows.33.name", "rows.34.name", "rows.35.name",
                            "rows.36.name", "rows.37.name", "rows.38.name", "rows.39.name"));
    // The first 100 rows, three of the five added later and row itself make 104.
    EXPECT_EQ(globals.ListFrom("").size(), 104u);
    EXPECT_EQ(globals.List().size(), 104u);
    for (int i = 0; i < 100; ++i) EXPECT_EQ(globals.Get<int>(Format("rows.{}.name", i)), i);
}

struct LooksBack {
    // The destructor reads key and writes to left, so left tells what key held when the object
    // went.
    ~LooksBack() { Globals::Instance().Set("left", Globals::Instance().Get<int>("key") + 1); }
};

TEST_F(GlobalsTest, AnObjectMayTurnToTheStoreWhileItGoes) {
    globals.Set("key", std::make_shared<LooksBack>());
    globals.Set("key", 4);
    // The 4 was already stored when the old object went, giving 4 + 1. After the Delete below, key
    // reads as 0, giving 1.
    EXPECT_EQ(globals.Get<int>("left"), 5);
    globals.Set("key", std::make_shared<LooksBack>());
    globals.Delete("key");
    EXPECT_EQ(globals.Get<int>("left"), 1);
    globals.Set("key", std::make_shared<LooksBack>());
    // The last one goes with the application.
}

}  // namespace
