/*
 * Checks how ArgParse turns the words of a command line into a record and how it refuses what
 * doesn't fit. Each record lists its fields with their positions and prints itself through Text(),
 * so that Parser::Read can return either the filled record or the error as one string. The first
 * word is the command's own name and fills no field. Errors that carry the usual head are
 * recognised by a leading exclamation mark.
 */
#include "game/core/console/shell_command.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

enum class Shape { RECT = 1, CIRCLE = 4 };
constexpr auto EnumMembers(Shape) { return std::array{EnumMember{"RECT", 1}, EnumMember{"CIRCLE", 4}}; }

struct None {
    static constexpr auto Fields() { return engine::ListFields(); }
    std::string Text() const { return ""; }
};
// Position 1 is a and position 2 is b although b is declared and listed first, so the words 1st
// and 2nd have to give a = 1st and b = 2nd. The field without a position takes no word and keeps
// its default.
struct Two {
    std::string b, unmarked = "kept", a;
    static constexpr auto Fields() {
        return ListFields(Field("b", &Two::b, {.position = 2}), Field("unmarked", &Two::unmarked),
                          Field("a", &Two::a, {.position = 1}));
    }
    std::string Text() const { return a + " " + b + " " + unmarked; }
};
struct Gap {
    int a = 0, b = 0;
    static constexpr auto Fields() {
        return ListFields(Field("a", &Gap::a, {.position = 1}), Field("b", &Gap::b, {.position = 3}));
    }
    std::string Text() const { return ""; }
};
template <class T>
struct One {
    T value{};
    static constexpr auto Fields() { return ListFields(Field("value", &One::value, {.position = 1})); }
    std::string Text() const {
        // An enum is printed as its number, so the word CIRCLE has to come out as 4.
        if constexpr (std::is_enum_v<T>)
            return std::to_string(int(value));
        else
            return Format("{}", value);
    }
};

struct Parser : ShellCommand {
    /// What was read, or the message without its usual head.
    template <class T>
    static std::string Read(const std::vector<std::string>& args) {
        // The head names the command, or unknown when there are no words at all. A message gets
        // the exclamation mark only if it begins with exactly this head, so the expected texts
        // with one check the head too.
        const std::string head =
            "SHELL ARGPARSE ERROR: running command: " + (args.empty() ? "unknown" : args[0]) + "\n";
        try {
            return ArgParse<T>(args).Text();
        } catch (const ShellArgException& error) {
            const std::string message = error.what();
            return message.starts_with(head) ? "! " + message.substr(head.size()) : message;
        }
    }
};

TEST(CommandArgumentsTest, WordsFillTheRecordInTheOrderOfItsPositions) {
    EXPECT_EQ(Parser::Read<Two>({"do", "1st", "2nd"}), "1st 2nd kept");
    EXPECT_EQ(Parser::Read<None>({"do"}), "");
}

TEST(CommandArgumentsTest, AWrongCountOfWordsOrPositionsIsRefused) {
    const std::string few = "! SHELL ARGPARSE: Too few args supplied", many = "! Too many args supplied";
    EXPECT_EQ(Parser::Read<Two>({"do", "1st"}), few);
    EXPECT_EQ(Parser::Read<Two>({"do", "1st", "2nd", "3rd"}), many);
    EXPECT_EQ(Parser::Read<None>({"do", "1st"}), many);
    EXPECT_EQ(Parser::Read<None>({}), "! Can't empty string array");
    // No word follows the command here, yet the positions are what is refused: they are checked
    // before the words are counted.
    EXPECT_EQ(Parser::Read<Gap>({"do"}),
              "! Arg object attributes have bad positional constraints. They must be 1,2,3...n found: 1 and 3");
}

TEST(CommandArgumentsTest, WordsConvertToTheKindOfTheirField) {
    const auto refused = [](const std::string& word, const std::string& type) {
        return "! Incompatible type for arg value cannot convert \"" + word + "\" to " + type;
    };
    struct Case {
        std::string (*read)(const std::vector<std::string>&);
        std::string word, expected;
    };
    const auto whole = &Parser::Read<One<int>>;
    const auto number = &Parser::Read<One<float>>;
    const auto flag = &Parser::Read<One<bool>>;
    const auto shape = &Parser::Read<One<Shape>>;
    // An int ends at 2147483647, so one more is refused instead of wrapping round. A flag takes
    // FALSE as well as true but not 1, while a shape takes its exact name or a number that belongs
    // to a member: 1 passes and 2 does not.
    for (const Case& c : std::vector<Case>{
             {whole, "-12", "-12"},
             {whole, "2147483648", refused("2147483648", "int")},
             {whole, "2.5", refused("2.5", "int")},
             {whole, "", refused("", "int")},
             {number, "2.5", "2.5"},
             {number, "-1e2", "-100"},
             {number, "2.5s", refused("2.5s", "float")},
             {flag, "true", "true"},
             {flag, "FALSE", "false"},
             {flag, "1", refused("1", "bool")},
             {flag, "yes", refused("yes", "bool")},
             {shape, "CIRCLE", "4"},
             {shape, "1", "1"},
             {shape, "circle", refused("circle", "(anonymous namespace)::Shape")},
             {shape, "2", refused("2", "(anonymous namespace)::Shape")},
         })
        EXPECT_EQ(c.read({"do", c.word}), c.expected) << c.word;
}

}  // namespace
