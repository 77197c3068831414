/*
 * Checks the loaders that flatten tab-separated sheets and JSON documents into dotted keys of the
 * global store, along with helpers for colours, truth values, key lookup and layers. A sheet has a
 * line of names, a line of kinds and then its rows; the kind decides how a cell is stored. Tables
 * also leave a collection of their row ids under their own key. Faulty input throws, and the tests
 * pin down which keys have been stored by then, clearing the store between cases.
 */
#include "game/core/color_hex_x.h"
#include "game/core/common_layers.h"
#include "game/core/store/bool_converter.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/globals_lookup_x.h"
#include "game/core/store/globals_tsv.h"
#include "game/core/store/tuple.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SheetsTest : public GameTest {
public:
    std::string Text(std::string_view key) { return globals.Get<std::string>(key); }
    List<std::string> Texts(std::string_view key) { return *globals.Get<List<std::string>>(key); }
    // Copies the set in its own order, which is the order in which the ids were added.
    std::vector<std::string> Ids(std::string_view key) {
        const auto ids = globals.Get<Set<std::string>>(key);
        return {ids->begin(), ids->end()};
    }
};

// The tags and the grid contain empty and padded pieces on purpose, one row is empty, one is cut
// short and one id comes twice.
constexpr std::string_view kSheet =
    "id\ten\ttags\tgrid\thint\ttint\tvalue\n"
    "text\ttext\t[text]\t[[text]]\t@hints\tcolor\ttext\n"
    "hello\tHi#$newline$#you#$tab$# \ta, b,,c , \ta| b,,|c\tgreet.en\tFF8000\tV\n"
    "empty\t\t\t\t\t\t\n"
    "short\tOnly\n"
    "hello\tAgain\n";

TEST_F(SheetsTest, ASheetOfTabsFillsTheStoreByItsColumnKinds) {
    globals.Set("sheet.hints.greet.en", "Wave!");
    GlobalsTSV::LoadTSV("sheet.words", kSheet);
    EXPECT_EQ(Text("sheet.words.hello.id"), "hello");
    // The column named value is stored under the key of the row itself.
    EXPECT_EQ(Text("sheet.words.hello"), "V");
    // The second hello row has just two cells, so it replaces en and leaves the other values of
    // the first one.
    EXPECT_EQ(Text("sheet.words.hello.en"), "Again");
    // Empty pieces are dropped before the spaces are trimmed: ",," yields nothing, but the last
    // piece, a single space, becomes an empty text.
    EXPECT_THAT(Texts("sheet.words.hello.tags"), ElementsAre("a", "b", "c", ""));
    // The comma separates the rows of the grid and the bar the cells within them. Empty pieces are
    // dropped, and spaces stay.
    EXPECT_THAT(*globals.Get<List<List<std::string>>>("sheet.words.hello.grid"),
                ElementsAre(ElementsAre("a", " b"), ElementsAre("c")));
    EXPECT_EQ(Text("sheet.words.hello.hint"), "Wave!");
    EXPECT_EQ(globals.Get("sheet.words.hello.tint"), Value(Color::Hex(0xFF8000)));
    EXPECT_TRUE(globals.Get("sheet.words.empty.en").Is<std::string>());
    EXPECT_THAT(Texts("sheet.words.empty.tags"), IsEmpty());
    EXPECT_EQ(globals.Get("sheet.words.empty.tint"), Value(Color{1, 0, 1, 1}));
    // An empty cell of this kind points to the bare prefix. The pointer is followed when it is
    // read, so a value set after loading is found.
    globals.Set("sheet.hints.", "bare");
    EXPECT_EQ(Text("sheet.words.empty.hint"), "bare");
    // The list keeps the order of the rows and names an id again for each row that has it.
    EXPECT_THAT(Texts("sheet.words"), ElementsAre("hello", "empty", "short", "hello"));
    EXPECT_THAT(GlobalsLookupX::StartsWith("sheet.words.short"),
                ElementsAre("sheet.words.short.en", "sheet.words.short.id"));
}

TEST_F(SheetsTest, LineEndsAndBlankLinesMakeNoDifference) {
    std::string other;
    // Turns each line end into two Windows ones, which also puts a blank line after each row.
    for (const char c : kSheet) c == '\n' ? other += "\r\n\r\n" : other += c;
    GlobalsTSV::LoadTSV("a", kSheet);
    GlobalsTSV::LoadTSV("b", other);
    for (const std::string& key : GlobalsLookupX::StartsWith("a."))
        EXPECT_EQ(Text(key), Text("b" + key.substr(1))) << key;
    EXPECT_EQ(Texts("a"), Texts("b"));
}

// The cell of a list keeps its escape as written, and so does the value column, whose kind @hints
// is not applied.
TEST_F(SheetsTest, OnlyTextCellsHaveEscapesAndTheRowsOwnValueIsNoPointer) {
    GlobalsTSV::LoadTSV("s", "id\ttags\tvalue\ntext\t[text]\t@hints\nx\ta#$tab$#b\tgreet#$tab$#");
    EXPECT_THAT(Texts("s.x.tags"), ElementsAre("a#$tab$#b"));
    EXPECT_EQ(Text("s.x"), "greet#$tab$#");
}

// A byte order mark left in place would become part of the name id, and the row would be numbered
// instead of being called x.
TEST_F(SheetsTest, AMarkBeforeTheTextIsNoPartOfTheFirstName) {
    GlobalsTSV::LoadTSV("s", "\uFEFFid\tname\ntext\ttext\nx\tEx");
    EXPECT_THAT(Texts("s"), ElementsAre("x"));
    EXPECT_EQ(Text("s.x.name"), "Ex");
}

// The numbering starts one below zero, so x, y and z get -1, 0 and 1. A sheet without rows still
// stores an empty list.
TEST_F(SheetsTest, RowsWithoutAnIdAreNumberedFromMinusOne) {
    GlobalsTSV::LoadTSV("s", "name\ntext\nx\ny\nz");
    EXPECT_THAT(Texts("s"), ElementsAre("-1", "0", "1"));
    EXPECT_EQ(Text("s.0.name"), "y");
    GlobalsTSV::LoadTSV("none", "id\ntext");
    EXPECT_TRUE(Texts("none").empty() && globals.Get("none").Is<std::shared_ptr<List<std::string>>>());
}

// Cells are stored one by one, so those before the faulty cell remain. The list of ids comes last
// and is missing in each of these cases, and rows after the fault are not read.
TEST_F(SheetsTest, AFaultySheetThrowsAndKeepsWhatWasReadBefore) {
    const struct {
        const char* name;
        std::string_view tsv;
        std::vector<std::string> stored;
    } cases[] = {
        {"nothing", "", {}},
        {"one line", "id\ten", {}},
        {"blank lines", "\n\r\n", {}},
        {"more cells than kinds", "id\ta\tb\nt\tt\nx\t1\t2\ny\t1", {"s.x.a", "s.x.id"}},
        {"more cells than names", "id\nt\tt\nx\t1", {"s.x.id"}},
        {"too short for its id", "a\tb\tid\nt\tt\tt\n1\t2\tx\n1\t2", {"s.x.a", "s.x.b", "s.x.id"}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        EXPECT_THROW(GlobalsTSV::LoadTSV("s", one.tsv), std::out_of_range);
        EXPECT_EQ(GlobalsLookupX::StartsWith(""), one.stored);
        GlobalsLookupX::DeleteTree("");
    }
}

// The text is read as one number, not digit by digit: F00 is 0x000F00 and gives a green of 15/255.
// Eight digits include alpha, where 80 is 128/255. What isn't plain hexadecimal of a fitting
// length turns magenta.
TEST_F(SheetsTest, ColoursAreReadWithOrWithoutAlpha) {
    const Color magenta{1, 0, 1, 1};
    const std::pair<const char*, Color> cases[] = {
        {"FF0000", {1, 0, 0, 1}},
        {"ff000080", {1, 0, 0, 128 / 255.0f}},
        {"F00", {0, 15 / 255.0f, 0, 1}},
        {"", magenta},
        {"red", magenta},
        {"FF00001122", magenta},
        {"-1", magenta},
        {"#FF0000", magenta},
        {"FF 000", magenta},
    };
    for (const auto& [text, color] : cases) EXPECT_EQ(GlobalsTSV::HexToColor(text), color) << text;
}

// Objects become dotted keys and arrays of objects become tables. A row without an id is named
// after the number of ids so far, here 2. The suffix @strings is cut from the key, which then
// points to the text of entry 12. Lists under @activities drop empty pieces but keep spaces.
TEST_F(SheetsTest, AJsonDocumentIsFlattenedIntoTheStore) {
    GlobalsJSONX::LoadJSON("sheet", R"({
        "a": {"b": 1, "c": 1.0, "d": "x", "e": true, "none": null, "empty": []},
        "t": [{"id": "x", "n": 1}, {"id": 7, "n": 2}, {"n": 3}],
        "title@strings": 12,
        "@activities": "a1,,a2, a3"
    })");
    EXPECT_EQ(globals.Get("sheet.a.b"), Value(1));
    EXPECT_EQ(globals.Get("sheet.a.c"), Value(1.0));
    EXPECT_EQ(globals.Get("sheet.a.d"), Value("x"));
    EXPECT_EQ(globals.Get("sheet.a.e"), Value(true));
    EXPECT_TRUE(globals.Get("sheet.a.none").Object<Json>()->IsNull());
    EXPECT_TRUE(globals.Get("sheet.a.empty").Object<Json>()->IsArray());
    EXPECT_THAT(Ids("sheet.t"), ElementsAre("x", "7", "2"));
    EXPECT_EQ(globals.Get("sheet.t.7.id"), Value(7));
    EXPECT_EQ(globals.Get<int>("sheet.t.2.n"), 3);
    EXPECT_THAT(Texts("sheet.@activities"), ElementsAre("a1", "a2", " a3"));
    globals.Set("sheet.strings.12.text", "Hello");
    EXPECT_EQ(Text("sheet.title"), "Hello");
    EXPECT_THAT(GlobalsLookupX::StartsWith("sheet.title"), ElementsAre("sheet.title"));
    // Neither the object sheet.a nor its pattern yields a result, because only its members have
    // keys.
    EXPECT_THAT(GlobalsLookupX::Find("^sheet\\.a$|[.]n$"), ElementsAre("sheet.t.2.n", "sheet.t.7.n", "sheet.t.x.n"));

    GlobalsJSONX::LoadJSON("", R"({"top": 1})");
    EXPECT_EQ(globals.Get<int>("top"), 1);
}

// The first load names its rows 0, 1 and 2, as an empty id counts as none. The second one finds 1
// present, and its unnamed rows follow the count of ids as 3 and 4, so they don't overwrite
// earlier rows.
TEST_F(SheetsTest, LoadingATableAgainAddsToItsIds) {
    const auto ids = [&] { return globals.Get<Set<std::string>>("s.t"); };
    GlobalsJSONX::LoadJSON("s", R"({"t": [{}, {}, {"id": ""}]})");
    const auto before = ids();
    GlobalsJSONX::LoadJSON("s", R"({"t": [{"id": "1"}, {}, {}]})");
    // The set is extended in place, so a pointer taken earlier sees the new ids too.
    EXPECT_EQ(ids(), before);
    EXPECT_THAT(Ids("s.t"), ElementsAre("0", "1", "2", "3", "4"));
}

// The whole text is parsed before anything is stored, so broken syntax, excessive depth or bad
// UTF-8 leaves no key. Faults of content show up during flattening: the number 2147483648 is one
// too large for an int, and a stays stored. A table's own key is there before its rows are read.
TEST_F(SheetsTest, AFaultyDocumentThrowsAndKeepsWhatWasReadBefore) {
    const std::string deep = std::string(100000, '[');
    const struct {
        std::string json;
        std::vector<std::string> stored;
    } cases[] = {
        {"", {}},
        {"[1]", {}},
        {"5", {}},
        {R"({"a": 1)", {}},
        {R"({"a": 1, "b": [{}, 5]})", {"a", "b"}},
        {R"({"a": 1, "b": [[{}]]})", {"a", "b"}},
        {R"({"a": 1, "b": 2147483648, "c": 3})", {"a"}},
        {R"({"a": )" + deep + "}", {}},
        {"{\"a\": \"\xff\xfe\"}", {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.json.substr(0, 50));
        EXPECT_THROW(GlobalsJSONX::LoadJSON("", one.json), std::runtime_error);
        EXPECT_EQ(GlobalsLookupX::StartsWith(""), one.stored);
        GlobalsLookupX::DeleteTree("");
    }
}

// Tries each shorter beginning of the document and each position replaced by each of nine
// characters, in both loaders. Exceptions of the standard kind are accepted and the stored result
// isn't checked; a crash or another kind of exception ends the test.
TEST_F(SheetsTest, ADocumentCutOrChangedAnywhereNeverCrashes) {
    const std::string whole =
        R"({"a@strings":1,"t":[{"id":"x","@activities":"a,b"},{"v":[1.5e3,null]}],"u":{"w":-7,"s":"\u00e9\n"}})";
    const auto load = [&](const std::string& json) {
        try {
            GlobalsJSONX::LoadJSON("s", json);
        } catch (const std::exception&) {
        }
        try {
            GlobalsTSV::LoadTSV("s", json);
        } catch (const std::exception&) {
        }
        GlobalsLookupX::DeleteTree("");
    };
    for (size_t i = 0; i < whole.size(); ++i) {
        load(whole.substr(0, i));
        for (const char c : {'"', '{', ']', ',', '9', '\t', '\n', '\0', '\xff'}) {
            std::string changed = whole;
            changed[i] = c;
            load(changed);
        }
    }
}

// Does nothing; it just gives a key a listener.
void Hear() {}

// The prefix is compared as text, so sheet.ab goes along with sheet.a. A key with a listener stays
// but loses its value, which then reads as 0, and the return value false reports that something
// was left.
TEST_F(SheetsTest, ATreeIsDeletedButForKeysWithListeners) {
    for (const char* key : {"sheet.a", "sheet.a.b", "sheet.ab", "sheet.b", "she"}) globals.Set(key, 1);
    globals.AddListener("sheet.a.b", Bind<&Hear>());
    EXPECT_FALSE(GlobalsLookupX::DeleteTree("sheet.a"));
    EXPECT_THAT(GlobalsLookupX::StartsWith(""), ElementsAre("she", "sheet.a.b", "sheet.b"));
    EXPECT_EQ(globals.Get<int>("sheet.a.b"), 0);
    EXPECT_TRUE(GlobalsLookupX::DeleteTree("sheet.b"));
}

TEST_F(SheetsTest, TruthValuesOfRecordsHaveManySpellings) {
    const std::pair<const char*, bool> cases[] = {
        {R"("Yes")", true}, {R"("T")", true},      {"1", true},  {"1.0", true},    {"true", true},  {R"("no")", false},
        {"0", false},       {R"("truth")", false}, {"2", false}, {"false", false}, {R"("")", false}};
    for (const auto& [json, expected] : cases) {
        // Starts with the opposite of the expected value, so a conversion that writes nothing is
        // noticed.
        bool value = !expected;
        BoolConverter::ReadJson(Json::Parse(json), value);
        EXPECT_EQ(value, expected) << json;
    }
    bool value = false;
    for (const char* json : {"null", "[]", "{}"})
        EXPECT_THROW(BoolConverter::ReadJson(Json::Parse(json), value), JsonError);
}

TEST_F(SheetsTest, SmallHelpers) {
    // Alpha is left out, and 0.5 * 255 = 127.5 is cut to 127, which is 7F. The next line shows
    // that parts outside 0 to 1 are limited first.
    EXPECT_EQ(ColorHexX::ToHexString({1, 0.5f, 0, 0.3f}), "[FF7F00]");
    EXPECT_EQ(ColorHexX::ToHexString({2, -1, 0, 1}), "[FF0000]");
    EXPECT_EQ(CreateTuple(std::string("a"), std::string("b"), 3).Item3, 3);
    EXPECT_EQ(LayerMask(8), 256);
    // The shift count wraps to 31 for -1, which sets the sign bit alone.
    EXPECT_EQ(LayerMask(-1), INT32_MIN);
    EXPECT_EQ(CommonLayers::Instance().UI_mask, 32);
    EXPECT_EQ(game::Layers::Instance().Actor_mask, 1 << game::Layers::Instance().Actor_int);
}

}  // namespace
