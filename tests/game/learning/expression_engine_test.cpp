/*
 * Pins down how expression texts are read and evaluated: comparisons of resource counts, amounts
 * to grant or take, variables in brackets, links with '@' and calls of actions. A text is first
 * parsed, which can throw, and then executed in a mode that says what happens to amounts. The
 * engine, the counts and the variables are shared objects, so one evaluation can change what the
 * next one sees.
 */
#include "game/learning/expressions/expression_engine.h"

#include <random>

#include "engine/text/text.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/learning/resources/resource_model.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using enum ExpressionOptions;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Optional;

namespace {

class ExpressionEngineTest : public GameTest {
public:
    ExpressionEngineTest() {
        for (const char* id : {"coins", "gems", "keys"}) model.createResource(std::make_shared<ResourceVO>(id));
    }
    void Have(int coins, int gems = 0) {
        model.getResourceByID("coins")->SetCurrentCount(coins);
        model.getResourceByID("gems")->SetCurrentCount(gems);
    }
    int Coins() const { return model.getResourceValue("coins"); }
    int Gems() const { return model.getResourceValue("gems"); }
    bool IsTrue(std::string_view text, ExpressionOptions options = ANY) {
        return engine.evaluate(text, options).boolResult;
    }
    /// "coins -5 met", "gems >=1 not met"
    std::vector<std::string> Requirements(std::string_view text, ExpressionOptions options = ANY) {
        std::vector<std::string> all;
        // value() throws when the evaluation gave no requirements at all, which differs from an
        // empty list.
        for (const auto& one : engine.evaluate(text, options).requirementsResult.value())
            all.push_back(Format("{} {}{}{}", one.vo ? one.vo->id() : "nothing", one.operation, one.amount,
                                 one.isMet ? " met" : " not met"));
        return all;
    }

    ExpressionEngine& engine = ExpressionEngine::Instance();
    ResourceModel& model = ResourceModel::Instance();
    GlobalVarService& variables = GlobalVarService::Instance();
};

TEST_F(ExpressionEngineTest, ATextIsReadOnce) {
    // The exact text is the key under which a parsed expression is kept, so added spaces make
    // another one. The empty text isn't kept: two calls give two expressions.
    EXPECT_EQ(engine.parse("5*coins"), engine.parse("5*coins"));
    EXPECT_NE(engine.parse("5*coins"), engine.parse("5 * coins"));
    EXPECT_NE(engine.parse(""), engine.parse(""));
    EXPECT_FALSE(IsTrue(""));
}

TEST_F(ExpressionEngineTest, APlainWordIsNoExpression) {
    // A single '=', '&' or '|' doesn't make a text an expression, and neither does a bare number.
    // parse answers with null, evaluate throws.
    for (const char* text : {"plainword", "a=b", "a&b|c", "5", " "}) {
        EXPECT_FALSE(ExpressionEngine::IsExpression(text)) << text;
        EXPECT_EQ(engine.parse(text), nullptr) << text;
        EXPECT_THROW(engine.evaluate(text, ANY), ExpressionError) << text;
    }
    EXPECT_EQ(engine.tryEvaluate("plainword", ANY), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("\"plainword\" can't be evaluated: \"plainword\" is no expression"));
}

TEST_F(ExpressionEngineTest, CountsAreCompared) {
    Have(5, 1);
    // With 5 coins, 1 gem and no key, "coins>=5||gems>=1&&keys>=1" is (true || true) && false, so
    // false; C++ precedence would make it true. An unknown resource counts as less than zero,
    // which is why "nothing<0" holds.
    const struct {
        const char* text;
        bool isTrue;
    } cases[] = {
        {"coins>=5", true},
        {"coins > 5", false},
        {"coins==5", true},
        {"coins!=5", false},
        {"coins<=4", false},
        {"coins<6", true},
        {"coins>=5&&gems>=1", true},
        {"coins>=6&&gems>=1", false},
        {"coins>=6||gems>=1", true},
        // From left to right: (a || b) && c.
        {"coins>=5||gems>=1&&keys>=1", false},
        {"keys>=1&&gems>=1||coins>=5", true},
        {"nothing>=0", false},
        {"nothing<0", true},
        // Without two sides, and gone with the operator behind it.
        {"coins>=5||gems&&keys>=1", true},
        {"&&coins>=5", true},
        {"coins>=5&&||keys>=1", false},
        {"&&", false},
        {"coins<>5", false},
        {"coins><5", false},
    };
    for (const auto& [text, isTrue] : cases) EXPECT_EQ(IsTrue(text), isTrue) << text;
    EXPECT_THAT(
        TakeLog(LogLevel::Error),
        AllOf(Contains("Could not find resource: nothing"), Contains("comparison requiremnt VO missing :: nothing"),
              Contains("Error in parsing Resource Bool Expression: needs 2 operands"),
              Contains("Error in executing Resource Bool Expression: unknown operator: <>")));
    EXPECT_THAT(Requirements("coins>=5&&gems>2"), ElementsAre("coins >=5 met", "gems >2 not met"));
    // A failed parse must leave nothing behind under its text, or the second call would return
    // that instead of throwing.
    EXPECT_THROW(engine.parse("coins>=5x"), ExpressionError);
    EXPECT_THROW(engine.parse("coins>=5x"), ExpressionError) << "it must not be kept";
}

TEST_F(ExpressionEngineTest, TheModeSaysWhatBecomesOfAmounts) {
    // ANY takes the sign as written, GRANT_RESOURCES adds even a negative amount, REVOKE_RESOURCES
    // and TEST read 5 as a cost of 5, and TEST and GET_AS_REQUIREMENTS leave the counts alone.
    // Changes are all or nothing: "5 * coins ; 2*gems" with 10 coins and 1 gem lacks a gem, so the
    // coins stay at 10. Sums stop at INT_MAX, as 2147483647 + 5 shows.
    const struct {
        const char* text;
        ExpressionOptions mode;
        int coins, gems;
        bool isTrue;
        int coinsAfter, gemsAfter;
        std::vector<std::string> requirements;
    } cases[] = {
        {"5*coins", ANY, 3, 0, true, 8, 0, {"coins 5 met"}},
        {"-5*coins", ANY, 6, 0, true, 1, 0, {"coins -5 met"}},
        {"-5*coins", ANY, 3, 0, false, 3, 0, {"coins -5 not met"}},
        {"-5*coins", GRANT_RESOURCES, 3, 0, true, 8, 0, {}},
        {"5*coins", REVOKE_RESOURCES, 3, 0, false, 3, 0, {"coins -5 not met"}},
        {"5 * coins ; 2*gems", REVOKE_RESOURCES, 10, 1, false, 10, 1, {"coins -5 met", "gems -2 not met"}},
        {"5*coins;2*gems", REVOKE_RESOURCES, 10, 2, true, 5, 0, {"coins -5 met", "gems -2 met"}},
        {"5*coins", TEST, 5, 0, true, 5, 0, {"coins -5 met"}},
        {"5*coins", TEST, 4, 0, false, 4, 0, {"coins -5 not met"}},
        {"5*coins", GET_AS_REQUIREMENTS, 0, 0, true, 0, 0, {"coins 5 met"}},
        {"5*coins;1*nothing", ANY, 0, 0, false, 0, 0, {"coins 5 met", "nothing 1 not met"}},
        {"2147483647*coins", ANY, 5, 0, true, INT_MAX, 0, {"coins 2147483647 met"}},
        {"-2147483648*coins", GRANT_RESOURCES, 5, 0, true, INT_MAX, 0, {}},
        // Decided by a character anywhere: amounts without any term.
        {"coins>-1", ANY, 5, 0, true, 5, 0, {}},
        {"a-b@strings", ANY, 5, 0, true, 5, 0, {}},
    };
    for (const auto& [text, mode, coins, gems, isTrue, coinsAfter, gemsAfter, requirements] : cases) {
        const std::string name = Format("{} {}", text, int(mode));
        Have(coins, gems);
        const auto found = Requirements(text, mode);
        EXPECT_EQ(found, requirements) << name;
        EXPECT_EQ(Coins(), coinsAfter) << name;
        EXPECT_EQ(Gems(), gemsAfter) << name;
        // The evaluation above may have changed the counts: "-5*coins" with 6 coins leaves 1, and
        // a second evaluation from there would fail.
        Have(coins, gems);
        EXPECT_EQ(IsTrue(text, mode), isTrue) << name;
    }
    for (const char* text : {"x*coins", "1*coins;2*coins", "99999999999*coins"})
        EXPECT_THROW(engine.parse(text), ExpressionError) << text;
}

TEST_F(ExpressionEngineTest, VariablesAreComparedAsTheLeftSideIs) {
    variables.Set("n", 3);
    variables.Set("m", 3);
    variables.Set("f", 1.5f);
    variables.Set("yes", true);
    variables.Set("name", std::string("hello"));
    // The left variable's type decides how the right side is read: for [n] it must be a whole
    // number, while [name] takes 3 as text. Operators chain from left to right here too: with m at
    // 3 and f at 1.5, "[n]==3||[m]==1&&[f]==9" is (true || false) && false.
    const struct {
        const char* text;
        bool isTrue;
    } cases[] = {
        {"[n]==3", true},
        {"[n] >= 3", true},
        {"[n]>3", false},
        {"[n]==[m]", true},
        {"[n]<[m]", false},
        {"[f]>1.25", true},
        {"[f]==1.5", true},
        {"[yes]==true", true},
        {"[yes]==FALSE", false},
        {"[yes]!=false", true},
        {"[name]==hello", true},
        {"[name]==Hello", false},
        {"[name]!=3", true},
        {"[name]>3", false},
        {"[name]==[n]", true},
        {"[n]==[missing", false},
        {"[n]==3||[m]==1&&[f]==9", false},
        {"[n]=>3", false},
        {"[n]=!3", false},
        {"[n]>=3>=4", false},
    };
    for (const auto& [text, isTrue] : cases) {
        if (std::string_view(text).ends_with("[missing"))
            EXPECT_THROW(engine.evaluate(text, ANY), ExpressionError) << text;
        else
            EXPECT_EQ(IsTrue(text), isTrue) << text;
    }
    // These throw instead of reading as false. In "Hi <b>[name]</b>" the markup's '<' and '>' make
    // the text a comparison.
    for (const char* text : {"[n]==three", "[f]==much", "[yes]==1", "[missing]==1", "Hi <b>[name]</b>", "[n==3"})
        EXPECT_THROW(engine.evaluate(text, ANY), ExpressionError) << text;
}

TEST_F(ExpressionEngineTest, AVariableStandsForItselfOrInAText) {
    variables.Set("k", 5);
    // A variable can hold values of several types: the earlier number survives in intVar, but the
    // type set last decides the result, which then has no number.
    variables.Set("k", std::string("five"));
    EXPECT_EQ(variables.Get("k")->intVar, 5);
    EXPECT_EQ(engine.evaluate("[k]", ANY).stringResult, "five");
    EXPECT_EQ(engine.evaluate("[k]", ANY).intResult, ExpressionResult::kNoInt);
    variables.Set("k", true);
    EXPECT_EQ(engine.evaluate("[k] points", ANY).stringResult, "True points");
    variables.Set("coins", 7);
    variables.Set("f", 0.5f);
    // Just the first variable named is filled in, wherever it occurs; [k] keeps its brackets.
    // [coins] is the variable set to 7 above, not the resource.
    EXPECT_EQ(engine.evaluate("You have [coins] of [coins] coins, [k]", ANY).stringResult,
              "You have 7 of 7 coins, [k]");
    EXPECT_EQ(engine.evaluate("[f] l", ANY).stringResult, "0.5 l");
    EXPECT_EQ(engine.parse("[name]")->execute(ANY), std::nullopt);
    EXPECT_THAT(TakeLog(LogLevel::Warning), ElementsAre("GlobalVarService: Get: Global var does not exist: name"));
    for (const char* text : {"[name", "name]", "]name["}) EXPECT_THROW(engine.parse(text), ExpressionError) << text;
}

TEST_F(ExpressionEngineTest, MisuseOfVariablesIsLogged) {
    variables.Set("", true);
    variables.Set("", std::string("a"));
    variables.Set("", 1);
    variables.Set("", 1.0f);
    variables.Get("");
    variables.Remove("");
    variables.Remove("k");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("GlobalVarService: Set(bool): Key cannot be null or empty, sorry.",
                            "GlobalVarService: Set(string): Key cannot be null or empty, sorry.",
                            "GlobalVarService: Set(int): Key cannot be null or empty, sorry.",
                            "GlobalVarService: Set(float): Key cannot be null or empty, sorry.",
                            "GlobalVarService: Get: Key cannot be null or empty, sorry.",
                            "GlobalVarService: Remove: Key cannot be null or empty, sorry."));
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("GlobalVarService: Remove: Global var does not exist, but trying to remove: k"));
}

// A model with the one record p1 in its table "pages". For other ids and tables it answers null,
// so a link to them finds nothing here.
class Pages : public IBaseModel {
public:
    std::shared_ptr<IBaseVO> getVOByID(const std::string& id, const std::string& table) override {
        return table == "pages" && id == page->id() ? page : nullptr;
    }
    void ResolveAllData() override {}
    std::shared_ptr<Common::BaseVO> page = std::make_shared<Common::BaseVO>("p1");
};

TEST_F(ExpressionEngineTest, LinksFindTextsAndRecords) {
    // A link to strings reads the globals under this key; an unknown id gives an empty text
    // instead of no result.
    globals.Set("sheet.strings.intro.text", "Welcome!");
    EXPECT_EQ(engine.evaluate("intro@strings", ANY).stringResult, "Welcome!");
    EXPECT_EQ(engine.evaluate("nothing@string", ANY).stringResult, "");
    const std::shared_ptr<IBaseVO> coins = model.getResourceByID("coins");
    // Spaces around the parts are ignored, and so is what follows a second '@'.
    EXPECT_EQ(engine.evaluate(" coins @ resource@more", ANY).voResult, coins);
    EXPECT_EQ(engine.parse("nothing@resource")->execute(ANY), std::nullopt);

    Pages first, second;
    engine.RegisterModel("Adventure", first);
    // A domain can hold several models, and the one registered first answers. Two other models are
    // there beforehand, hence 4 below; unregistering the domain drops both of these, and doing so
    // again changes nothing.
    engine.RegisterModel("Adventure", second);
    EXPECT_EQ(engine.getModels().size(), 4u);
    EXPECT_EQ(engine.evaluate("p1@pages", ANY).voResult, std::shared_ptr<IBaseVO>(first.page));
    engine.UnregisterDomain("Adventure");
    engine.UnregisterDomain("Adventure");
    EXPECT_EQ(engine.parse("p1@pages")->execute(ANY), std::nullopt);
    EXPECT_EQ(engine.getModels().size(), 2u);
}

TEST_F(ExpressionEngineTest, BuiltInActionsChangeResources) {
    // grant_resources adds amounts whatever their sign, so -5*coins gives 5 coins. The result is
    // false even though both amounts were granted.
    EXPECT_FALSE(IsTrue("grant_resources(-5*coins, 2*gems)"));
    EXPECT_EQ(Coins(), 5);
    EXPECT_EQ(Gems(), 2);
    // TEST doesn't hold this action back: the key is granted. GET_AS_REQUIREMENTS, below, lists
    // the amounts and leaves the counts as they are.
    EXPECT_EQ(engine.evaluate("grant_resources(1*keys)", TEST).requirementsResult, std::nullopt);
    EXPECT_EQ(model.getResourceValue("keys"), 1);
    EXPECT_THAT(Requirements("grant_resources(5*coins,1*gems)", GET_AS_REQUIREMENTS),
                ElementsAre("coins 5 met", "gems 1 met"));
    EXPECT_EQ(Coins(), 5);

    // A number stored earlier under the same name must not become the count of the new resource,
    // which starts at 0.
    PersistenceModel::main().setInt("flag", 9);
    EXPECT_TRUE(IsTrue("create_resource(flag)"));
    EXPECT_EQ(model.getResourceValue("flag"), 0);
    EXPECT_FALSE(IsTrue("create_resource(flag)"));
    EXPECT_FALSE(IsTrue("set_resource(nothing,1)"));
    // The result says nothing about the branch: with 5 coins the condition holds and the first
    // action runs; with >=6 the second one does.
    EXPECT_FALSE(IsTrue("if_resource_matches(coins>=5,set_resource(flag,1),set_resource(flag,2))"));
    EXPECT_EQ(model.getResourceValue("flag"), 1);
    IsTrue("if_resource_matches(coins>=6,set_resource(flag,1),set_resource(flag,2))");
    EXPECT_EQ(model.getResourceValue("flag"), 2);
    EXPECT_TRUE(IsTrue("set_resource(flag)"));
    EXPECT_EQ(model.getResourceValue("flag"), 0);
    EXPECT_EQ(model.getResourceByID(""), nullptr);
    engine.evaluate("create_resource()", ANY);
    EXPECT_EQ(model.getResourceByID(""), nullptr) << "no resource is nameless";
    EXPECT_TRUE(IsTrue("create_resource(new);set_resource(new,3)"));
    EXPECT_EQ(model.getResourceValue("new"), 3);
}

class Actions {
public:
    std::optional<ExpressionResult> f(const EEArguments& args) {
        // The mode comes first, followed by four argument slots, empty where nothing was given:
        // f(a,b) is kept as "ANY|a|b||".
        calls.push_back(text::Join({args.begin(), args.end()}, "|"));
        return ExpressionResult{.boolResult = true};
    }
    std::optional<ExpressionResult> fail(const EEArguments&) { throw std::runtime_error("no"); }
    std::vector<std::string> calls;
};

TEST_F(ExpressionEngineTest, ActionsAreSplitBySimpleRules) {
    Actions actions;
    engine.RegisterExternalActions("Adventure", Share(EEActions{{"f", Bind<&Actions::f>(&actions)}}));
    // The text is cut at ';' before parentheses are matched, so "f(a;b)" breaks into two pieces
    // and runs nothing. Empty arguments are dropped, a fifth one too, and spaces inside the
    // parentheses are kept. A call nested one level stays whole, but "f(g(h(a),b),c)" is also
    // split at the comma after h(a), so f gets "g(h(a)", "b)" and "c".
    const struct {
        const char* text;
        std::vector<std::string> calls;
    } cases[] = {
        {"f()", {"ANY||||"}},
        {"(f)", {"ANY||||"}},
        {" f (a,,b)", {"ANY|a|b||"}},
        {"f(a,b,c,d,e)", {"ANY|a|b|c|d"}},
        {"f( a, b )x", {"ANY| a| b ||"}},
        {"f(a);f(b)", {"ANY|a|||", "ANY|b|||"}},
        {"f(a;b)", {}},
        {"()", {}},
        {"f(g(a,b),c)", {"ANY|g(a,b)|c||"}},
        {"f(g(h(a),b),c)", {"ANY|g(h(a)|b)|c|"}},
        {"f(a^b)", {"ANY|a^b|||"}},
        {"f(g(a^b),c)", {"ANY|g(a|b)|c|"}},
        {"f(a{b)", {"ANY|a|||"}},
        {"( )", {}},
    };
    for (const auto& [text, calls] : cases) {
        actions.calls.clear();
        engine.tryEvaluate(text, ANY);
        EXPECT_EQ(actions.calls, calls) << text;
    }
    EXPECT_THAT(TakeLog(LogLevel::Info), Contains("Executing Action Expression: f(ANY, a, b, , )"));
    EXPECT_THAT(TakeLog(LogLevel::Error),
                AllOf(Contains("Error parsing Action Expression: need at least function name"),
                      Contains("Error executing Action Expression: function name is empty")));
    // A piece needs both parentheses in the right order. In "f();g" the second piece has none, and
    // the whole text is refused, f() included.
    for (const char* text : {"f(", "f)", ")f(", "f();g"}) EXPECT_THROW(engine.parse(text), ExpressionError) << text;
}

TEST_F(ExpressionEngineTest, TheFirstActionOfANameDecidesAndFailuresAreSkipped) {
    Actions first, second;
    // A null action still claims its name: "hidden" is found here first, so the one in B isn't
    // reached.
    engine.RegisterExternalActions("A", Share(EEActions{{"f", Bind<&Actions::f>(&first)}, {"hidden", nullptr}}));
    engine.RegisterExternalActions("B", Share(EEActions{{"f", Bind<&Actions::f>(&second)},
                                                        {"hidden", Bind<&Actions::f>(&second)},
                                                        {"fail", Bind<&Actions::fail>(&second)},
                                                        {"goto_quest", Bind<&Actions::f>(&second)}}));
    EXPECT_TRUE(IsTrue("f()"));
    // goto_quest is built in and comes before registered actions, so B's version isn't called
    // either.
    EXPECT_FALSE(IsTrue("hidden();goto_quest(q2)"));
    EXPECT_THAT(
        TakeLog(LogLevel::Warning),
        ElementsAre("Expression engine: could not find method hidden for Action Expression.  Is it registered and "
                    "has an EEAction attribute?"));
    EXPECT_EQ(first.calls.size(), 1u);
    EXPECT_THAT(second.calls, IsEmpty());
    // Failing actions are skipped and the result of f() stands. fail(), the amount "many" and
    // "x*coins" log an exception, which makes 3; the unknown name doesn't.
    EXPECT_TRUE(IsTrue("f();fail();nosuchaction(1);set_resource(coins,many);grant_resources(x*coins)"));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 3u);
    engine.UnregisterDomain("A");
    IsTrue("f()");
    EXPECT_EQ(second.calls.size(), 1u);
}

TEST_F(ExpressionEngineTest, NoTextIsTooLongOrTooDeep) {
    variables.Set("a", 1);
    const auto repeat = [](std::string_view piece, int times) {
        std::string text;
        for (int i = 0; i < times; ++i) text += piece;
        return text;
    };
    constexpr int kMany = 10'000;
    // Returning at all is the check: 10,000 opened levels could exhaust the stack if they were
    // read by recursion without a limit.
    for (const char* piece :
         {"(", ")",   "[", "]",        "()",   "[a]", "[a]==1&&", "a>1||", "&&",
          "<", "<=>", "-", "1*coins;", "@",    "a@",  "f(",       "f(a,",  "if_resource_matches(a>=0,",
          ";", "{",   "^", "== ",      "\xff("})
        engine.tryEvaluate(repeat(piece, kMany), ANY);
    // Depth 2 gives
    // if_resource_matches(coins>=0,if_resource_matches(coins>=0,set_resource(keys,1))). The
    // condition holds with no coins, so the innermost action runs unless the depth stops it.
    const auto nested = [&](int depth) {
        return repeat("if_resource_matches(coins>=0,", depth) + "set_resource(keys,1)" + repeat(")", depth);
    };
    // Drops what the loop above logged, so that the list below holds the one message about
    // nesting.
    TakeLog(LogLevel::Exception);
    engine.tryEvaluate(nested(10'000), ANY);
    EXPECT_EQ(model.getResourceValue("keys"), 0);
    EXPECT_THAT(TakeLog(LogLevel::Exception), ElementsAre(HasSubstr("nested too deeply")));
    engine.tryEvaluate(nested(10), ANY);
    EXPECT_EQ(model.getResourceValue("keys"), 1);
}

TEST_F(ExpressionEngineTest, RandomTextDoesNoHarm) {
    // A fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto pieces = text::Split(
        "coins~a~5~-~*~+~/~(~)~[~]~@~strings~;~,~^~{~}~&&~||~==~!=~<~>~ ~=~\xC3~~99999999999~"
        "if_resource_matches~grant_resources~set_resource~create_resource",
        "~");
    variables.Set("a", 1);
    for (int i = 0; i < 5'000; ++i) {
        std::string text;
        // Up to 11 parts: odd rounds join pieces that occur in expressions, even rounds use random
        // bytes.
        for (unsigned length = random() % 12; length > 0; --length)
            text += i % 2 ? pieces[random() % pieces.size()] : std::string(1, char(random()));
        engine.tryEvaluate(text, ExpressionOptions(random() % 5));
    }
}

}  // namespace
