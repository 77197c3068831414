/*
 * Checks keys whose value is derived: a Redirect mirrors another key, a CompositeEvaluator
 * computes one from several, and a data provider rewrites keys that begin with "this." before they
 * reach the store. The first two keep something under their target that is worked out when it is
 * read, and announce the target when a source changes. Setting the target otherwise ends them, and
 * they must then leave no listener at a source.
 */
#include "game/core/store/composite_evaluator.h"
#include "game/core/store/redirect.h"
#include "game/core/store/simple_data_provider.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::vector<std::string> heard;
std::vector<std::string> Take() { return std::exchange(heard, {}); }
void OnText(const std::string& text) { heard.push_back(text); }
Value Three() { return 3; }
void OnBlind() { heard.push_back("blind"); }

class DerivedKeysTest : public GameTest {
public:
    DerivedKeysTest() { heard.clear(); }
    std::string Text(std::string_view key) { return globals.Get<std::string>(key); }
};

TEST_F(DerivedKeysTest, ARedirectMirrorsItsSourceThroughChains) {
    globals.Set("a", "one");
    globals.Set("b", "old");
    // The last argument keeps the listener from being called on adding, so what is heard comes
    // from the redirects: creating one announces its target, and a change of a runs on through b
    // to c.
    globals.AddListener("b", Bind<&OnText>(), false);
    globals.AddListener("c", Bind<&OnBlind>(), false);
    Redirect::Create("a", "b");
    Redirect::Create("b", "c");
    EXPECT_THAT(Take(), ElementsAre("one", "blind"));
    globals.Set("a", "two");
    EXPECT_THAT(Take(), ElementsAre("two", "blind"));
    EXPECT_EQ(Text("c"), "two");
    Redirect::Create("unset", "d");
    EXPECT_EQ(globals.Get("d"), globals.Get("unset"));
}

TEST_F(DerivedKeysTest, WhateverIsSetOverARedirectEndsIt) {
    struct Case {
        const char* name;
        std::function<void()> take;
        const char* after;
    };
    const Case cases[] = {
        {"a value", [&] { globals.Set("target", "own"); }, "own"},
        {"another redirect", [&] { Redirect::Create("other", "target"); }, "else"},
        {"a computed value", [&] { CompositeEvaluator::Create("target", Bind<&Three>(), {}); }, "3"},
    };
    globals.Set("other", "else");
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        globals.Set("source", "first");
        Redirect::Create("source", "target");
        one.take();
        EXPECT_EQ(Text("target"), one.after);
        globals.AddListener("target", Bind<&OnText>(), false);
        globals.Set("source", "second");
        EXPECT_THAT(Take(), IsEmpty());
        EXPECT_EQ(Text("target"), one.after);
        // The listener must go before the next round, whose Redirect::Create would otherwise be
        // heard by it.
        globals.RemoveListener("target", Bind<&OnText>());
        // Nothing of the old redirect holds on to its source.
        EXPECT_TRUE(globals.Delete("source"));
    }
}

TEST_F(DerivedKeysTest, ARedirectCanFollowAnotherSourceUntilItsTargetIsNoLongerItsOwn) {
    globals.Set("other", "else");
    for (const bool isDeleted : {false, true}) {
        globals.Set("source", "text");
        const auto redirect = Redirect::Create("source", "target");
        // Follow moves the redirect to another source and tells whether the target was still its
        // own. From then on only other counts, and setting it to the text it already has is
        // announced too.
        EXPECT_TRUE(redirect->Follow("other"));
        EXPECT_EQ(globals.Get<std::string>("target"), "else");
        int changes = 0;
        const auto count = Callback<void()>::Of([&] { ++changes; });
        globals.AddListener("target", count, false);
        globals.Set("source", "unheard");
        EXPECT_EQ(changes, 0);
        globals.Set("other", "else");
        EXPECT_EQ(changes, 1);
        globals.RemoveListener("target", count);
        if (isDeleted)
            globals.Delete("target");
        else
            globals.Set("target", "own");
        // A target that was set or deleted since no longer belongs to the redirect, so Follow
        // refuses and leaves it as it is.
        EXPECT_FALSE(redirect->Follow("source"));
        EXPECT_EQ(globals.Get<std::string>("target"), isDeleted ? "" : "own");
    }
}

TEST_F(DerivedKeysTest, ASecretIsNotMirrored) {
    globals.Set("persist.account.token", "secret");
    Redirect::Create("persist.account.token", "shown");
    // Going through a second redirect doesn't get round the rule: it mirrors the empty text that
    // shown gives.
    Redirect::Create("shown", "further");
    EXPECT_EQ(Text("shown"), "");
    EXPECT_EQ(Text("further"), "");
}

TEST_F(DerivedKeysTest, ARedirectSurvivesBeingStoredAgainAndEndsAfterADelete) {
    globals.Set("source", "1");
    Redirect::Create("source", "target");
    // GetRaw gives the stored redirect itself and not its text, so putting it back keeps the
    // mirror going.
    globals.Set("target", globals.GetRaw("target"));
    globals.Set("source", "2");
    EXPECT_EQ(Text("target"), "2");

    // Delete gives false while a listener is left at the key. After the next change of source
    // nothing remains of target in the list.
    EXPECT_FALSE(globals.Delete("target"));
    EXPECT_EQ(Text("target"), "");
    globals.Set("source", "3");
    EXPECT_THAT(globals.List(), ElementsAre("source"));
}

TEST_F(DerivedKeysTest, ACircleOfRedirectsThrowsAtEveryRead) {
    Redirect::Create("a", "b");
    Redirect::Create("b", "a");
    // Reading a goes to b and back to a. The second round checks that the first exception left
    // nothing behind that would change the outcome.
    for (int i = 0; i < 2; ++i) {
        try {
            globals.Get("a");
            FAIL();
        } catch (const StackOverflowError& error) {
            EXPECT_STREQ(error.what(), "There is an infinite redirect loop including from: b to: a");
        }
    }
    EXPECT_THROW(globals.Notify("b"), StackOverflowError);
    // The value is stored before the change comes round.
    EXPECT_THROW(globals.Set("a", "out"), StackOverflowError);
    // The plain text has replaced the redirect at a, so b reads it and the circle is open.
    EXPECT_EQ(Text("b"), "out");
}

struct Model {
    Globals& globals = Globals::Instance();
    Value Sum() const { return globals.Get<int>("x") + globals.Get<int>("y"); }
};

TEST_F(DerivedKeysTest, AComputedKeyIsAnnouncedWhenAKeyOfItsListChanges) {
    const auto model = std::make_shared<Model>();
    globals.Set("x", 1);
    // y is listed twice and so announces sum twice: x = 2 gives 2 + 0, then y = 3 gives 5 and 5.
    CompositeEvaluator::Create("sum", Bind<&Model::Sum>(model), {"x", "y", "y"});
    globals.AddListener("sum", Bind<&OnText>(), false);
    globals.Set("x", 2);
    globals.Set("y", 3);
    EXPECT_THAT(Take(), ElementsAre("2", "5", "5"));
    globals.Set("sum", 0);
    globals.Set("x", 4);
    EXPECT_THAT(Take(), ElementsAre("0"));
    EXPECT_TRUE(globals.Delete("y"));
    // The store alone held it.
    EXPECT_EQ(model.use_count(), 1);
}

TEST_F(DerivedKeysTest, AScopeRewritesItsOwnKeysOnly) {
    SimpleDataProvider none, path("a.b");
    // Only the word between "this." and the next dot is looked up, so this.sheet.x.y finds sheet
    // and never sheet.x. Without that next dot, or without a scope of that name, the key stays as
    // it is.
    const AggregateDataProvider scopes({{"progress", "p.a1"}, {"sheet", "s.a1"}, {"sheet.x", "never"}});
    const struct {
        const SimpleDataProvider& provider;
        const char *key, *rewritten;
    } cases[] = {
        {none, "this.x", "this.x"},
        {path, "this.x", "a.b.x"},
        {path, "this.", "a.b."},
        {path, "this", "this"},
        {path, "This.x", "This.x"},
        {path, "x.this.y", "x.this.y"},
        {path, "this.this.y", "a.b.this.y"},
        {scopes, "this.progress.stars", "p.a1.stars"},
        {scopes, "this.progress", "this.progress"},
        {scopes, "this.mysheet.title", "this.mysheet.title"},
        {scopes, "this.sheet.x.y", "s.a1.x.y"},
        {scopes, "runtime.x", "runtime.x"},
    };
    for (const auto& one : cases) EXPECT_EQ(one.provider.Key(one.key), one.rewritten);

    IGlobalStringDataProvider& provider = path;
    // This call reaches the listener at once with the empty text of an unset key. The key is
    // rewritten on adding and on removing alike, or the 6 below would still be heard.
    provider.AddListener("this.x", Bind<&OnText>());
    path.Set("this.x", 5);
    EXPECT_EQ(path.Get<int>("a.b.x"), 5);
    provider.RemoveListener("this.x", Bind<&OnText>());
    path.Set("this.x", 6);
    EXPECT_THAT(Take(), ElementsAre("", "5"));
}

}  // namespace
