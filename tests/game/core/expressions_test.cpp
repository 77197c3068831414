/*
 * Checks how Expressions fills in the parts of a text between #[ and ]#. An inner part is replaced
 * first and its result becomes part of the outer one, which can be a key of the store, a
 * comparison with == or a choice with $?$ and $:$. Keys() gives the keys that were read on the
 * way, and a malformed expression throws std::invalid_argument.
 */
#include "game/core/store/expressions.h"

#include "game/core/store/simple_data_provider.h"
#include "tests/support/game_test.h"

using namespace game;
using testing::ElementsAre;

namespace {

using ExpressionsTest = GameTest;

TEST_F(ExpressionsTest, PartsAreFilledInInnermostFirst) {
    globals.Set("n", 3);
    globals.Set("lang", "en");
    globals.Set("title.en", "Hello");
    globals.Set("yes", true);
    globals.Set("nested", "#[n]#");
    globals.Set("round", "x#[round]#");
    // Take #[#[#[lang]#==en]#$?$yes$:$no]#: lang gives en, en==en gives True, and True picks yes.
    // All sides of a comparison must be equal and blanks count in them, while a condition is
    // trimmed. A value that is itself an expression is filled in again.
    const struct {
        const char *expression, *text;
    } cases[] = {
        {"", ""},
        {"no parts: a? b]", "no parts: a? b]"},
        {"#[n]# of #[lang]#", "3 of en"},
        {"#[title.#[lang]#]#", "Hello"},
        {"#[unset]#", ""},
        {"#[ n ]#", ""},
        {"#[]#", ""},
        {"#[a == a]#", "False"},
        {"#[a==a]#", "True"},
        {"#[a==a==b]#", "False"},
        {"#[a==a==a]#", "True"},
        {"#[==]#", "True"},
        {"#[#[lang]#==en]#", "True"},
        {"#[#[#[lang]#==en]#$?$yes$:$no]#", "yes"},
        {"#[ false $?$yes$:$no]#", "no"},
        {"#[#[yes]#$?$a:b$:$c]#", "a:b"},
        {"#[one\\ntwo\\tthree\\x]#", "one\ntwo\tthree\\x"},
        {"#[a\\n==a\\n]#", "True"},
        {"#[nested]#", "3"},
        {"#[What now? Two things: this]#", "What now? Two things: this"},
        {"#[True?$:$a$?$b]#", "True?$:$a$?$b"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(Expressions::Instance().Evaluate(one.expression), one.text) << one.expression;

    // The value holds its own key, so each pass adds one x; after 1000 of them the rest is left as
    // it stands.
    const std::string round = Expressions::Instance().Evaluate("#[round]#");
    EXPECT_EQ(round, std::string(1000, 'x') + "#[round]#");
}

TEST_F(ExpressionsTest, TheKeysReadAreToldAsWritten) {
    globals.Set("lang", "en");
    globals.Set("a.title.en", "Hello");
    const SimpleDataProvider provider("a");
    EXPECT_EQ(Expressions::Instance().Evaluate("#[this.title.#[lang]#]#", &provider), "Hello");
    // A key is told with "this." and not with the provider's path, and as often as it is read.
    // lang comes first because the key around it can't be read without it.
    EXPECT_THAT(Expressions::Instance().Keys("#[this.title.#[lang]#]# #[lang]#", &provider),
                ElementsAre("lang", "this.title.en", "lang"));
    EXPECT_THAT(Expressions::Instance().Keys("nothing"), ElementsAre());
}

TEST_F(ExpressionsTest, MarkersWithoutTheirCounterpartAndChoicesByNothingThrow) {
    for (const char* expression : {"#[a", "a]#", "]##[", "#[a]# #[b", "#]#", "#[#[a]#"}) {
        try {
            Expressions::Instance().Evaluate(expression);
            ADD_FAILURE() << expression;
        } catch (const std::invalid_argument& error) {
            EXPECT_EQ(error.what(), std::string("Missmatched indicatores #[ ]# in expression: ") + expression);
        }
    }
    // A condition must be a flag: 1 is none, and an unset key leaves the condition empty.
    for (const char* expression : {"#[1$?$a$:$b]#", "#[$?$a$:$b]#", "#[#[unset]#$?$a$:$b]#"})
        EXPECT_THROW(Expressions::Instance().Evaluate(expression), std::invalid_argument) << expression;
}

TEST_F(ExpressionsTest, AnExpressionCutOrChangedAnywhereIsFilledInOrRefused) {
    globals.Set("lang", "en");
    const std::string whole = "a #[#[#[lang]#==en]#$?$yes\\n$:$#[no]#]# z";
    const auto evaluate = [](const std::string& expression) {
        try {
            const std::string text = Expressions::Instance().Evaluate(expression);
            EXPECT_FALSE(text.contains("#[") || text.contains("]#")) << expression;
        } catch (const std::invalid_argument&) {
        }
    };
    // Each beginning of the text and each place changed to one of nine characters is tried. Either
    // no marker is left or std::invalid_argument is thrown; another exception gets through and
    // fails the test.
    for (size_t i = 0; i < whole.size(); ++i) {
        evaluate(whole.substr(0, i));
        for (const char c : {'#', '[', ']', '$', '?', ':', '=', '\0', '\xff'}) {
            std::string changed = whole;
            changed[i] = c;
            evaluate(changed);
        }
    }
}

}  // namespace
