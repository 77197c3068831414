/*
 * Plays the course's adventures with one random cell of the sheet changed, and requires that the
 * player is back on the map each time with no exception logged. Mistakes draws the cell and its
 * new value; the test then begins the adventure, plays it on, and leaves by the exit or, if it
 * gets stuck, by quitting. Each round seeds its own generator from its number, so with the same
 * sheets and standard library a failing round makes the same change again.
 */
#include <cstdlib>
#include <random>

#include "tests/game/adventure/course_support.h"

using namespace engine;
using namespace game;
using testing::IsEmpty;

namespace {

/// Changes one cell of a sheet, as a tired author might.
class Mistakes {
public:
    explicit Mistakes(uint32_t seed) : random_(seed) {}

    /// Gives what was changed.
    std::string Make(Json& sheet) {
        JsonObject& pages = *sheet.IfObject();
        Json::Array* rows = nullptr;
        std::string name;
        // Draws again until the page is an array with at least one row, so the sheet must have
        // such a page.
        while (!rows || rows->empty()) {
            // Most cells that do anything are in the script.
            name = Below(2) ? "ScriptElements" : (pages.begin() + ptrdiff_t(Below(pages.size())))->name;
            rows = pages.At(name).If<Json::Array>();
        }
        const size_t row = Below(rows->size());
        JsonObject& cells = *(*rows)[row].IfObject();
        const auto cell = cells.begin() + ptrdiff_t(Below(cells.size()));
        // Taken before the cell is overwritten, as the message gives both values. The new one is
        // cut to 100 bytes, because one of the odd values is 20,000 letters long.
        const std::string before = cell->value.Dump();
        cell->value = NewValue(cell->value, *(*rows)[Below(rows->size())].IfObject(), cell->name);
        return Format("{} {}, {}: {} became {}", name, row + 1, cell->name, before, cell->value.Dump().substr(0, 100));
    }

    // A number from 0 to end - 1. The end must be above 0, or end - 1 would wrap round to the
    // largest size_t.
    size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(random_); }

private:
    // Four kinds of mistake with equal odds: a text cut short, one letter replaced, the same
    // column's value from a row of the page, or an odd value. "abc" is cut to "", "a" or "ab".
    Json NewValue(const Json& before, const JsonObject& otherRow, const std::string& column) {
        static const std::vector<Json> kOdd{
            nullptr, "", " ", "0", "-1", "99999999999", 1, 2.5, true, "true", "perhaps", "[", "]", "[]", "(", "@", "|", "||",
            "a@b", "a|b||c", "[nobody]", "[LAST_CORRECT_ANSWER]", "[LAST_CORRECT_ANSWER]==false", "rewind(1)",
            "rewind(99)", "rewind(x)", "ffwd(1)", "ffwd(99)", "nothing()", "nothing@scriptcontent", "TOM@actors",
            "input_choice", "prompt", "PLAYER", "../..", "\x01\x7f", "مرحبا", std::string(20'000, 'x'),
            Json::Array{}, Json::Array{1, "a"}, JsonObject{{"a", 1}}};
        // Worked on as whole code points, so that a cut can't split a letter of several bytes. An
        // empty text becomes x, since Below needs at least one letter to choose from.
        std::u32string letters = text::ToUtf32(before.Text());
        if (letters.empty()) letters = U"x";
        switch (Below(4)) {
            case 0: return text::ToUtf8(letters.substr(0, Below(letters.size())));
            case 1:
                letters[Below(letters.size())] = U"([|@ x1"[Below(7)];
                return text::ToUtf8(letters);
            case 2: {
                const Json* other = otherRow.Find(column);
                return other ? *other : Json();
            }
            default: return kOdd[Below(kOdd.size())];
        }
    }

    std::mt19937 random_;
};

class SheetMistakesTest : public AdventurePlayer {};

// ADVENTURE_MISTAKES=1000 makes that many.
TEST_F(SheetMistakesTest, AMistakeInASheetNeverKeepsAPlayerFromTheMap) {
    std::map<std::string, Json> sheets;
    const std::vector<std::string> adventures = CourseAdventures();
    for (const std::string& name : adventures) sheets[name] = Sheet(name);
    const char* asked = std::getenv("ADVENTURE_MISTAKES");
    const int count = asked ? std::atoi(asked) : 10;
    int ended = 0;
    for (int i = 0; i < count; ++i) {
        // The one generator draws the adventure, the cell, the value and the way of playing, in
        // this order. One more draw in between would change what all the later ones give.
        Mistakes mistakes(uint32_t(i) + 1);
        const std::string& name = adventures[mistakes.Below(adventures.size())];
        Json sheet = sheets[name];
        const std::string what = Format("{}, {}: {}", i, name, mistakes.Make(sheet));
        SCOPED_TRACE(what);
        model.complete = false;
        if (Begin(name, sheet)) {
            model.ClearState();
            if (PlayOn(900, mistakes.Below(2))) {
                AdvFiniteController::main().state().CompleteExit(false);
                ++ended;
            } else {
                std::printf("%s: it doesn't go on from %s\n", what.c_str(), Where().c_str());
                model.QuitAdventure();
            }
        }
        app.Run(0.2);
        // These stop the whole test, because a module that is left over would spoil the rounds
        // that follow.
        ASSERT_FALSE(modules.Contains(model.moduleName));
        ASSERT_EQ(modules.focusedName(), "Map");
        EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
    }
    // The others had no settings to begin with.
    EXPECT_GE(ended, count * 9 / 10);
}

}  // namespace
