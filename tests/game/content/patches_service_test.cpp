/*
 * Merges lists of JSON texts and compares the result as exact text, so the order of pages, rows
 * and cells counts. The first text is the base, and those after it are laid over it in turn: pages
 * are matched by name, rows by id. Problems show in the log and in the result, which is nullopt
 * when a text can't be read but a partial merge when just a page is bad.
 */
#include "game/content/variations/patches_service.h"

#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PatchesServiceTest : public GameTest {
public:
    PatchesService& service = PatchesService::Instance();
};

TEST_F(PatchesServiceTest, APatchAddsPagesAndRowsAndReplacesCells) {
    // The result is compared letter for letter, so the form of a value counts too: 2.0 must not
    // come back as 2, and the id 7 becomes "7" once a patch has written it as text.
    const struct {
        const char* name;
        std::vector<PatchesService::Text> texts;
        const char* merged;
    } cases[] = {
        {"cells and rows",
         {R"({"p":[{"id":"a","en":"cat","es":"gato"}]})", R"({"p":[{"id":"a","es":"gata"},{"id":"b","en":"dog"}]})"},
         R"({"p":[{"id":"a","en":"cat","es":"gata"},{"id":"b","en":"dog"}]})"},
        {"new pages come last",
         {R"({"p":[{"id":1}]})", R"({"a":[{"id":2}],"b":"x"})"},
         R"({"p":[{"id":1}],"a":[{"id":2}],"b":"x"})"},
        {"an empty page is replaced and replaces nothing",
         {R"({"p":[],"q":[{"id":1}],"r":"x"})", R"({"p":[{"id":2}],"q":[],"r":[]})"},
         R"({"p":[{"id":2}],"q":[{"id":1}],"r":[]})"},
        {"a number and its text are one id",
         {R"({"p":[{"id":7,"a":1}]})", R"({"p":[{"id":"7","a":2}]})"},
         R"({"p":[{"id":"7","a":2}]})"},
        {"a value is replaced whole",
         {R"({"p":[{"id":1,"l":[1,2],"o":{"a":1}}]})", R"({"p":[{"id":1,"l":[3],"o":{"b":2.0}}]})"},
         R"({"p":[{"id":1,"l":[3],"o":{"b":2.0}}]})"},
        {"rows without ids are added to their like",
         {R"({"p":[{"t":1}]})", R"({"p":[{"t":2}]})"},
         R"({"p":[{"t":1},{"t":2}]})"},
        {"later patches see earlier ones",
         {R"({"p":[{"id":1}]})", R"({"p":[{"id":2,"t":"a"}]})", R"({"p":[{"id":2,"t":"b"}]})"},
         R"({"p":[{"id":1},{"id":2,"t":"b"}]})"},
    };
    for (const auto& [name, texts, merged] : cases) EXPECT_EQ(service.Patch(texts), merged) << name;
    // No case above counts as an error, not even rows without ids, as long as the page they join
    // has none either.
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(PatchesServiceTest, WhatIsThereTwiceOrWithoutIdIsLogged) {
    // A patch reaches the first row with its id: "a" goes from 1 to 3 while its double keeps 2.
    // The row with t 4 has no id on a page that has them and is dropped. Both rows "n" are added,
    // and the last patch changes the first of them to 7.
    EXPECT_EQ(service.Patch({R"({"p":[{"id":"a","t":1},{"id":"a","t":2}]})",
                             R"({"p":[{"id":"a","t":3},{"t":4},{"id":"n","t":5},{"id":"n","t":6}]})",
                             R"({"p":[{"id":"n","t":7}]})"}),
              R"({"p":[{"id":"a","t":3},{"id":"a","t":2},{"id":"n","t":7},{"id":"n","t":6}]})");
    const std::string twice = "JSON PATCH ERROR -- Redefinition of within single patch/sheet id: ";
    // Doubles that stay on the page are reported again at the next merge: "a" and "n" come once
    // while the second text is merged, and once more for the third.
    EXPECT_THAT(
        TakeLog(LogLevel::Error),
        ElementsAre(
            twice + "a on sheet: p",
            "Trying to patch in row with no id column. This makes no sense, where would the data go? on sheet: p",
            twice + "n on sheet: p", twice + "a on sheet: p", twice + "n on sheet: p"));
}

TEST_F(PatchesServiceTest, ASingleTextComesBackAsItIsAndAnUnreadableOneFailsTheMerge) {
    // With nothing to merge, the text isn't parsed, so even this one comes back unchanged, leading
    // space included.
    EXPECT_EQ(service.Patch({" no json"}), " no json");
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    EXPECT_EQ(service.Patch({}), std::nullopt);
    EXPECT_EQ(service.Patch({std::nullopt}), std::nullopt);
    // Empties the log, so that the checks in the loop see just what their own calls wrote.
    TakeLog(LogLevel::Error);
    // Broken JSON, JSON that is no object, and no text at all fail the merge alike, whether as
    // patch or as base.
    for (const PatchesService::Text& bad :
         {PatchesService::Text("{"), PatchesService::Text("[1]"), PatchesService::Text()}) {
        EXPECT_EQ(service.Patch({"{}", bad}, {"base", "mine"}), std::nullopt);
        EXPECT_EQ(service.Patch({bad, "{}"}), std::nullopt);
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains("A single invalid patch is a fatal error."));
    }
    // The names run parallel to the texts, so the message about the second text speaks of "mine".
    service.Patch({"{}", "{"}, {"base", "mine"});
    EXPECT_THAT(TakeLog(LogLevel::Exception), Contains(HasSubstr("Couldn't convert mine to JSON")));
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Error loading spreadsheet: mine"));
}

TEST_F(PatchesServiceTest, APatchIsMergedUpToWhereItsPagesHoldNoRows) {
    const std::string base = R"({"a":[{"id":1}],"b":[{"id":1}],"c":[{"id":1}]})";
    // A row that is no object, a page that is neither list nor text, and an id that is a list.
    for (const char* bad : {R"(["text"])", R"({"id":1})", R"([{"id":[1]}])"}) {
        // Doubled braces are literal ones for Format, so the single {} after "b" is where the bad
        // page goes.
        const std::string patch = Format(R"({{"a":[{{"id":2}}],"b":{},"c":[{{"id":2}}]}})", bad);
        // Page "a" has its row 2 before "b" stops the patch, and "c" is not reached. What was
        // merged stays, and the next patch still adds row 3 to "c".
        EXPECT_EQ(service.Patch({base, patch, R"({"c":[{"id":3}]})"}),
                  R"({"a":[{"id":1},{"id":2}],"b":[{"id":1}],"c":[{"id":1},{"id":3}]})");
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("We got bad data in a patch. Here is is:\n" + patch)));
    }
}

}  // namespace
