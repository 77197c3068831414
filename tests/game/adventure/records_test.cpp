/*
 * Loads small sheets into the adventure model and checks how rows turn into goals, actors, lines
 * and other records, how these are saved, and how a single cell is read as a parameter. LoadWith
 * loads under the name adv3, which comes back in saved keys and in warnings. ParametersTest adds
 * variables of four types and hands cells straight to ScriptActionFactory. Log entries are gone
 * once taken, so reading a cell and asking for its warning go in pairs.
 */
#include "game/adventure/actions/script_action_factory.h"
#include "game/adventure/records/test_builders.h"
#include "game/characters/actor_save_state.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/learning/game_config_model.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/bundle_files.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Row = ScriptTest::Row;
using Json = ScriptTest::Json;

class RecordsTest : public ScriptTest {
public:
    /// A sheet with another page or two.
    void LoadWith(std::initializer_list<std::pair<const char*, Json::Array>> pages) {
        // The named pages replace those of adv_breakfast as a whole and the others stay, so a test
        // that leaves Actors alone can still use TOM and LEO.
        Json sheet = Sheet("adv_breakfast");
        for (const auto& [name, rows] : pages) sheet.At(name) = rows;
        Load("adv3", sheet);
    }
};

TEST_F(RecordsTest, ARowMayHaveMoreLessAndOtherwiseSpelledCells) {
    // ID and On_Complete_Disable are found in spite of their capitals. The third entry of the
    // page, a bare number, is dropped with a warning that counts rows from 1, while the goal
    // without an id is kept and logged as an error.
    const Row other{{"ID", "g"}, {"colour", "red"}, {"On_Complete_Disable", "Yes"}};
    LoadWith({{"Goals", {other, Row{{"location", "x"}}, 3}}});
    ASSERT_EQ(model.goals.size(), 2u);
    EXPECT_EQ(model.goals[0]->id(), "g");
    EXPECT_TRUE(model.goals[0]->disableOnComplete);
    EXPECT_EQ(model.goals[1]->ToString(),
              "[GoalVO id=, name_foreign = , name_native = , location = x, cast = , next = ]");
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("Row 3 of Goals is no row")));
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("GOAL MISSING ID.")));
}

TEST_F(RecordsTest, ACastNamesWhoStandsWhere) {
    // Commas, semicolons and blanks all part the names, and brackets hold the spot. TOM comes
    // twice and keeps the first one, cafe_host; NOBODY is left out with a warning.
    LoadWith({{"Goals", {Row{{"id", "g"}, {"cast@Actors", "PLAYER, TOM(cafe_host);LEO;NOBODY TOM(bench)"}}}}});
    std::vector<std::string> cast;
    for (const auto& [actor, spot] : model.goals[0]->cast) cast.push_back(actor->id() + ":" + spot);
    EXPECT_THAT(cast, ElementsAre("PLAYER:", "TOM:cafe_host", "LEO:"));
    EXPECT_THAT(TakeLog(LogLevel::Warning), Contains(HasSubstr("Could not find ActorVO for ID: NOBODY")));
}

TEST_F(RecordsTest, AGoalFindsItsPlaceInAnotherVersionOfItsScript) {
    const Row element{{"id", "same"}, {"goal@Goals", "g"}, {"action_name", "dummy"}};
    // A saved index is brought into the range of the three elements: 9 becomes 2, the last one,
    // and -1 becomes 0.
    const std::pair<int, int> cases[] = {{9, 2}, {2, 2}, {-1, 0}};
    for (const auto& [saved, found] : cases) {
        // The key is made of the mode, the adventure and the goal; an element adds its number
        // counted from 1, so index 1 is saved as _SE_2.
        PersistenceModel::main().setInt("NORMALadv3g", saved);
        LoadWith({{"Goals", {Row{{"id", "g"}}}}, {"ScriptElements", {element, element, element}}});
        EXPECT_EQ(model.goals[0]->currentScriptElementIndex(), found) << saved;
    }
    model.goals[0]->scriptElements[1]->SetIsComplete(true);
    EXPECT_TRUE(PersistenceModel::main().getBool("NORMALadv3g_SE_2"));
    // Without elements there is no valid index, so it is -1 and the goal counts as complete.
    // Engaging it must end the adventure, not reach for an element.
    LoadWith({{"Goals", {Row{{"id", "g"}}}}, {"ScriptElements", {}}});
    EXPECT_EQ(model.goals[0]->currentScriptElementIndex(), -1);
    EXPECT_TRUE(model.goals[0]->isComplete());
    Engage();
    app.Run(0.1);
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(RecordsTest, NamesInBracketsAreFilledIntoALineAndNothingElseChangesIt) {
    variables.Set("coins", 5);
    // Names are filled in only when known and among other words. A lone "[coins]" stays, and so
    // does a line with round brackets, a comparison or &&, even if it names a known variable.
    const std::pair<const char*, const char*> cases[] = {
        {"Hello, [PLAYER_NAME]!", "Hello, Robin!"},
        {"[coins] coins.", "5 coins."},
        {"[coins]", "[coins]"},
        {"[nobody], hello!", "[nobody], hello!"},
        {"Look [PLAYER_NAME] (left)", "Look [PLAYER_NAME] (left)"},
        {"Is 3 < [coins]?", "Is 3 < [coins]?"},
        {"[coins] == 5 && more", "[coins] == 5 && more"},
        {"A [ is open", "A [ is open"},
        {"No (names) here", "No (names) here"}};
    Json::Array lines;
    for (const auto& [text, filled] : cases)
        lines.emplace_back(Line("line" + std::to_string(lines.size()), text, "a[b]"));
    LoadWith({{"ScriptContent", lines}});
    for (size_t i = 0; i < std::size(cases); ++i) {
        const auto line = model.getScriptContentByID("line" + std::to_string(i));
        EXPECT_EQ(line->textInstructed(true, false), cases[i].second);
        EXPECT_EQ(line->audioURLInstructed(), "a[b]");
    }
}

TEST_F(RecordsTest, ALineHasAVariantForEachSpeakerAndAddressee) {
    LoadWith({{"ScriptContent",
               {Row{{"id", "a"},
                    {"text_IL_spkr_female_to_addressee_female", "text"},
                    {"audio_L1_translation_spkr_female_to_addressee_male", "audio"},
                    {"face_anim_L1_translation_spkr_male_to_addressee_female", "face"},
                    {"is_instructions", "y"}}}}});
    const auto line = model.getScriptContentByID("a");
    EXPECT_EQ(line->textInstructed(), "text");
    EXPECT_EQ(line->textInstructed(true, true), "");
    // The flags tell whether the speaker and the addressee are male: false, true is the female to
    // male cell, which holds a recording but no face of its own.
    EXPECT_EQ(line->faceAnimURLNative(false, true), "audio") << "a face is found under its recording's name";
    EXPECT_EQ(line->faceAnimURLNative(), "face");
    EXPECT_TRUE(line->isInstructions);
}

TEST_F(RecordsTest, AnInstructionIsHeardWithTheUsualSettings) {
    const std::string clip = *Files::Read(SOURCE_DIR "/assets/sound/effects/tap.ogg");
    WriteBundle(folder / "adv3.bundle", {{"assets/media/voice/es/adventure/help.ogg", clip}});
    BundleManager::Instance().Initialize();
    LoadWith({{"ScriptContent",
               {Row{{"id", "help"},
                    {"is_instructions", "true"},
                    {"audio_L1_translation_spkr_male_to_addressee_male", "help"}}}},
              {"Goals", {Row{{"id", "g"}}}},
              {"ScriptElements", {Row{{"goal@Goals", "g"}, {"action_name", "prompt"}, {"param1", "help"}}}}});
    model.configValues.audio_url_prefix_native = Configs().audio_url_prefix_native;
    Engage();
    EXPECT_TRUE(model.lastAudio);
    model.scriptContent["help"]->audio_L1.fill("");
    dispatcher.Dispatch(AdvEvent::TRANSLATED);
    EXPECT_FALSE(model.lastAudio) << "nobody has recorded it in the next language";
}

TEST_F(RecordsTest, AnActorIsSavedOnceItStandsSomewhere) {
    LoadWith({});
    const auto tom = model.getActorByID("TOM");
    // A position left by an earlier run. Saving without a scene object, or with one that isn't
    // placed yet, must not overwrite it; only isPlaced lets a save through.
    tom->state("k").saveState({1, 2, 3}, {});
    tom->SaveState("k");
    EXPECT_TRUE(tom->state("k").hasModifiedPosition()) << "quitting while it loads wipes nothing";
    tom->sceneObject = Object::New("TOM");
    tom->sceneObject->SetPosition({4, 5, 6});
    tom->SaveState("k");
    EXPECT_TRUE(tom->state("k").hasModifiedPosition());

    tom->isPlaced = true;
    tom->SaveState("k");
    EXPECT_FALSE(tom->state("k").hasModifiedPosition()) << "it stands where it begins";
    // From here there is something to keep: the save takes the object's position 4, 5, 6 and the
    // id of the leader it follows.
    tom->currentPosition = "bench";
    tom->leader = model.getActorByID("LEO");
    tom->follow = true;
    tom->SaveState("k");
    tom->state("k").restoreState({}, {});
    EXPECT_EQ(tom->state("k").pos, (Vec3{4, 5, 6}));
    EXPECT_EQ(tom->state("k").followTarget(), "LEO");
}

TEST_F(RecordsTest, OnlyThePlayerIsAsTheyHaveChosen) {
    ActorVO::ID("me").Gender("f");
    ActorVO::ID("tom").Gender("male");
    // Another look alone must not make an actor follow the player's choice; only the id in
    // playerActorId does, and it overrides the gender in the record.
    for (const auto& actor : model.actors) actor->appearanceAlternative = "another look";
    model.playerActorId = "me";
    for (const bool isMale : {true, false}) {
        GameConfigModel::Instance().SetIsMale(isMale);
        EXPECT_EQ(model.getActorByID("me")->isMale(), isMale);
        EXPECT_TRUE(model.getActorByID("tom")->isMale());
    }
}

TEST_F(RecordsTest, AnAdventureCanBePutTogetherInCode) {
    ActorVO::ID("tom").Position("cafe").Gender("MALE");
    ActorVO::ID("maya").Name("Maya").Gender("f");
    ConfigDataVO::ID("hint_count").Value(12);
    ConfigDataVO::ID("save_enabled").Value(true);
    ConfigDataVO::ID("level_name").Value("town");
    ScriptContentVO::ID("hello").TextIL("Hello!").AudioL1("hola");
    GoalVO::ID("talk").Cast("tom").NextGoal("walk");
    ASSERT_EQ(model.actors.size(), 2u) << "each record once";
    EXPECT_TRUE(model.getActorByID("tom")->isMale());
    EXPECT_FALSE(model.getActorByID("maya")->isMale());
    std::vector<std::string> values;
    for (const auto& config : model.configs) values.push_back(config->value);
    EXPECT_THAT(values, ElementsAre("12", "True", "town"));
    EXPECT_EQ(model.getScriptContentByID("hello")->audioURLNative(false, false), "hola");
    // A second line with a used id is refused instead of replacing the first.
    EXPECT_THROW(ScriptContentVO::ID("hello"), std::invalid_argument);
}

TEST_F(RecordsTest, LabelsAndScreensHoldTexts) {
    // The first of two labels with one id wins and the other is logged. Empty pieces between bars
    // are dropped from the media list.
    LoadWith({{"Labels", {Row{{"id", "a"}, {"translation", "first"}}, Row{{"id", "a"}, {"translation", "second"}}}},
              {"Screens", {Row{{"id", "s"}, {"media", "|one||two|"}}}}});
    EXPECT_EQ(model.getLabelValueByKey("a"), "first");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains("Label: a already defined."));
    EXPECT_THAT(model.screens[0]->mediaList, ElementsAre("one", "two"));
}

/// What a cell is read as.
class ParametersTest : public RecordsTest {
public:
    // The type of each variable matters: an int isn't taken where a float is wanted, nor a float
    // for an int.
    ParametersTest() {
        variables.Set("n", 7);
        variables.Set("f", 1.5f);
        variables.Set("b", true);
        variables.Set("t", std::string("text"));
        ResourceModel::Instance().createResource(std::make_shared<ResourceVO>("keys"));
        LoadWith({{"ScriptContent", {Line("a", "A"), Line("b", "B"), Line("x-1", "X")}}});
    }
    // Earlier warnings are thrown away first, so IsWarned tells of this read alone. Column 2
    // counts from 0 and element 0 is row 1, hence the "row 1, column param3" that it looks for.
    ScriptActionParam Read(ScriptActionParamType type, const std::string& cell) {
        TakeLog(LogLevel::Warning);
        return ScriptActionFactory::ReadParam(*model.scriptElements[0], 2, cell, type);
    }
    bool IsWarned() {
        const auto warnings = TakeLog(LogLevel::Warning);
        return std::ranges::any_of(warnings, [](const std::string& warning) {
            return warning.starts_with("ScriptActionFactory: CONTENT WARNING: ") &&
                   warning.ends_with("(adv3, ScriptElements, row 1, column param3)");
        });
    }
    static std::string Ids(const ScriptActionParam::Lines& lines) {
        std::string ids;
        for (const auto& line : lines) ids += "<" + line->id() + ">";
        return ids;
    }
};

TEST_F(ParametersTest, NumbersAndTruthValues) {
    using Type = ScriptActionParamType;
    // A literal that is no whole number reads as 0, while a variable that is missing or of another
    // type reads as INT_MIN. Both warn. Blanks around a number are allowed.
    const struct {
        const char* cell;
        int integer;
        bool isWarned;
    } integers[] = {{"12", 12, false}, {" -3 ", -3, false}, {"two", 0, true}, {"1.5", 0, true},
                    {"[n]", 7, false}, {"[f]", INT_MIN, true}, {"[nobody]", INT_MIN, true}, {"[", INT_MIN, true}};
    for (const auto& [cell, integer, isWarned] : integers) {
        EXPECT_EQ(Read(Type::Int, cell).Integer, integer) << cell;
        EXPECT_EQ(IsWarned(), isWarned) << cell;
    }
    const struct {
        const char* cell;
        float number;
        bool isWarned;
    } floats[] = {{"2.5", 2.5f, false}, {"soon", 0, true}, {"[f]", 1.5f, false}, {"[n]", -FLT_MAX, true}};
    for (const auto& [cell, number, isWarned] : floats) {
        EXPECT_EQ(Read(Type::Float, cell).Float, number) << cell;
        EXPECT_EQ(IsWarned(), isWarned) << cell;
    }
    // A cell needs true or false, in small or capital letters, or a variable or comparison; "yes"
    // is refused here, though the Goals page takes it.
    const struct {
        const char* cell;
        bool flag, isWarned;
    } flags[] = {{"TRUE", true, false}, {"false", false, false}, {"yes", false, true},
                 {"[b]", true, false},  {"[n]==7", true, false}, {"[nobody]", false, true}};
    for (const auto& [cell, flag, isWarned] : flags) {
        EXPECT_EQ(Read(Type::Bool, cell).Boolean, flag) << cell;
        EXPECT_EQ(IsWarned(), isWarned) << cell;
    }
}

TEST_F(ParametersTest, TextsAndRecords) {
    using Type = ScriptActionParamType;
    // A variable is filled in here even when it stands alone, unlike in a line of the script.
    const std::pair<const char*, const char*> texts[] = {
        {"plain (text)", "plain (text)"}, {"[t]", "text"}, {"Say [t]", "Say text"}, {"a [ b", "a [ b"},
        {"me @ home", "me @ home"}};
    for (const auto& [cell, text] : texts) EXPECT_EQ(Read(Type::Text, cell).String, text);

    EXPECT_EQ(Read(Type::Actor, "TOM").Actor, model.getActorByID("TOM"));
    EXPECT_EQ(Read(Type::Actor, "TOM@Actors").Actor, model.getActorByID("TOM"));
    // The player's name in odd spelling gives no actor and no warning; "tom" is different, since
    // ids are matched by case and an unknown one warns.
    EXPECT_FALSE(Read(Type::Actor, "pLaYeR").Actor);
    EXPECT_FALSE(IsWarned());
    EXPECT_FALSE(Read(Type::Actor, "tom").Actor);
    EXPECT_TRUE(IsWarned());
    EXPECT_EQ(Read(Type::Item, "wallet").ScriptItem->id(), "wallet");
    EXPECT_FALSE(Read(Type::Item, "TOM@actors").ScriptItem);
    EXPECT_TRUE(IsWarned());
    EXPECT_EQ(Read(Type::Resource, "keys").resource->id(), "keys");
    EXPECT_FALSE(Read(Type::None, "anything").Actor);
}

TEST_F(ParametersTest, Lines) {
    using Type = ScriptActionParamType;
    // A plain id that isn't found leaves an empty line and no warning. With @scriptcontent the
    // same id is dropped and warned of, and the case of that suffix doesn't matter. Empty pieces
    // between bars vanish.
    const struct {
        const char* cell;
        const char* ids;
        bool isWarned;
    } lists[] = {{"a|b", "<a><b>", false},       {"||a|", "<a>", false},
                 {"a|nothing|b", "<a><><b>", false},
                 {"a@scriptcontent|nothing@scriptcontent|b@ScriptContent", "<a><b>", true},
                 {"x-1|a[b]", "<x-1><>", false}};
    for (const auto& [cell, ids, isWarned] : lists) {
        EXPECT_EQ(Ids(Read(Type::Lines, cell).ScriptContents), ids);
        EXPECT_EQ(IsWarned(), isWarned) << cell;
    }
    const auto groups = Read(Type::LineGroups, "a|b||x-1").categories;
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(Ids(groups[0]) + "," + Ids(groups[1]), "<a><b>,<x-1>");
    EXPECT_EQ(Read(Type::Line, "a").ScriptContent()->id(), "a");
    EXPECT_TRUE(Read(Type::Line, "nothing").ScriptContent()) << "an empty one";
    EXPECT_FALSE(Read(Type::Line, "nothing@scriptcontent").ScriptContent());
}

TEST_F(ParametersTest, QuestionsAreCountedWithoutReadingTheirCells) {
    Json::Array rows;
    // The missing line in param1 would raise a warning if cells were read. The count is 3 because
    // input_choice, feedback and input_sorting match exactly; Input_Sorting doesn't, and
    // inventory_choice is no input.
    for (const char* action :
         {"prompt", "input_choice", "feedback", "inventory_choice", "input_sorting", "Input_Sorting"})
        rows.emplace_back(Row{{"action_name", action}, {"param1", "nothing@scriptcontent"}});
    LoadWith({{"ScriptElements", rows}});
    EXPECT_EQ(ScriptActionFactory::GetQuestionCount(model.scriptElements), 3);
    std::string inputs;
    for (const auto& element : model.scriptElements) inputs += element->actionIsInput() ? '1' : '0';
    EXPECT_EQ(inputs, "011010");
    EXPECT_FALSE(IsWarned());
}

}  // namespace
