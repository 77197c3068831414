// Whoever writes for the course is told what is wrong: its build and its check, on a copy with one mistake.
#include <cstdlib>
#include <filesystem>

#include "engine/core/format.h"
#include "engine/files/files.h"
#include "engine/text/text.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
namespace fs = std::filesystem;
using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

// One change to the course and what has to be said about it. The file is given relative to
// assets/course/source, so ../../map/town_map.json leads to assets/map. In it text is replaced by
// instead, and told is a regular expression that has to be found in the output, not the whole
// output.
struct Mistake {
    const char *file, *text, *instead, *told;
};
class CourseMistakesTest : public testing::TestWithParam<Mistake> {};

// The first row renames adv_room to adv_breakfast, which the table already has, so the message has
// to give both lines. In the patterns a dot often stands for a bracket or a quote, as .Spots. does
// for (Spots). A leading ^ asks that this be the first thing told, and failed$ that nothing follow
// it but the failure. Cases are named by their index, so a row put in the middle renumbers those
// behind it.
INSTANTIATE_TEST_SUITE_P(
    All, CourseMistakesTest,
    testing::Values(
        Mistake{"data.py", "'adv_room': dict(", "'adv_breakfast': dict(", "lines [0-9]+ and [0-9]+: adv_breakfast"},
        Mistake{"adv_room.txt", "== meet_raj ", "== ask_way ", "line [0-9]+: ask_way is there already, in line [0-9]+"},
        Mistake{"adv_room.txt", "actor AMINA ", "actor RAJ ", "line [0-9]+: RAJ is there already, in line [0-9]+"},
        Mistake{"new_user_adv.txt", "item flower_held ", "item flower ",
                "line [0-9]+: flower is there already, in line"},
        Mistake{"lexicon.txt", "\nbench|", "\nball|", "lexicon.txt, lines [0-9]+ and [0-9]+: ball"},
        Mistake{"words.txt", " after ", " About ", "words.txt, lines [0-9]+ and [0-9]+: about"},
        Mistake{"languages/ja.tsv", "\nball\t", "\napple\t", "ja.tsv, lines [0-9]+ and [0-9]+: apple"},
        // One is shown by code, one by the microphone's button.
        Mistake{"strings.txt", "\ndisk_full_save ", "\ndisk ", "no text disk_full_save, which the game shows"},
        Mistake{"strings.txt", "\ntalk_speak ", "\ntalk ", "no text talk_speak, which the game shows"},
        // A byte order mark is no mistake, nor is a blank at a line's end.
        Mistake{"adv_room.txt", "sheet adv_room\nplace station_square", "\uFEFFplace nowhere",
                "adv_room.txt, line 1: no place nowhere"},
        Mistake{"data.py", "\"\"\"What the course", "\uFEFFTWO = {'a': 1, 'a': 2}\n\"\"\"What the course",
                "data.py, lines 1 and 1: a is there twice"},
        Mistake{"adv_room.txt", "place station_square", "place station_square \nstart nowhere",
                "line 3 .PLAYER.: no actorPosition called nowhere in station_square"},
        // What begins with a problem has written no sheets.
        Mistake{"lexicon.txt", "manzana", "manzan\xE1", "^! source/lexicon.txt, line [0-9]+: this is no UTF-8"},
        Mistake{"data.py", "'20*SOFT'", "'20 coins'", "^! source/data.py, line [0-9]+: cost_soft = '20 coins' is no"},
        Mistake{"lessons.txt", "\nabout ", "\n# ", "^! source/lessons.txt, line 2: it has no line \"about "},
        Mistake{"adv_room.txt", "actor RAJ ", "actor JÖRG ", "^! source/adv_room.txt, line [0-9]+: an id has only"},
        Mistake{"adv_room.txt", "\nensure key\n", "\n",
                "adv_room.txt, line [0-9]+ .*: key is not in the bag .*\"ensure key"},
        Mistake{"data.py", "'scenes/arrival',\n    'backgroundColor", "'scenes/departure',\n    'backgroundColor",
                "SCENES in draw.py needs a row for departure, then: blender"},
        // What a question's kind doesn't know would vanish, and so would what stands beside a line that has no use for
        // it.
        Mistake{"adv_room.txt", "\nx are\n", "\n- Tea. = Té. >> No! = ¡No!\n",
                "line [0-9]+: a line below INGRID~ begins with"},
        Mistake{"adv_room.txt", "\n- It's thirty buses.", "\nx Tea = Té\n- It's thirty buses.",
                "line [0-9]+: a line below INGRID. begins with . or -\n  x Tea = Té"},
        Mistake{"adv_room.txt", "\n* Kitchen ", "\n+ Tea = Té\n* Kitchen ",
                "line [0-9]+: a line below RAJ% begins with"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\n{met_amina<1} RAJ? When",
                "line [0-9]+: a condition stands before what is"},
        Mistake{"adv_room.txt", "has llegado?\n+", "has llegado? -> popup(x)\n+",
                "line [0-9]+: \" -> \" stands behind what is"},
        Mistake{"adv_room.txt", "favor! -> set", "favor! ->set", "line [0-9]+: \"->\" has no blank on both sides"},
        Mistake{"adv_room.txt", "nosotr{o/a}s", "nosotr{o|a}s",
                "line [0-9]+: braces hold a form for a man and a woman"},
        // What leads nowhere is told first and alone, with all that there are.
        Mistake{"adv_room.txt", "Raj raj male", "Raj ray male",
                "^! [^\n]*line [0-9]+ .RAJ.: no male look ray; [^\n]* raj tom\nfailed$"},
        Mistake{"adv_room.txt", "| tickets |", "| ticket |",
                "^! [^\n]*line [0-9]+ .ask_way.: no goalLocation called ticket [^\n]* tickets\nfailed$"},
        Mistake{"adv_room.txt", "time afternoon", "time aftrenoon", "line 3 .*no time aftrenoon; there are afternoon"},
        Mistake{"adv_room.txt", "ensure key", "ensure map", "line [0-9]+: nobody asks for map; they ask for key"},
        Mistake{"adv_room.txt", "delay p1=1.2", "delay p1=1.2 -> grant_resources(1*map)",
                "line [0-9]+: everybody has their own map from the start; \"keeps map\""},
        Mistake{"adv_room.txt", "\n== ", "\n# ", "^! source/adv_room.txt has no line that begins with \"==\""},
        Mistake{"lessons.txt", "lesson lesson_picnic ", "lesson picnic ",
                "line [0-9]+: the name of a lesson begins with lesson_"},
        Mistake{"lexicon.txt", "\ntree|", "\n#|", "^! source/data.py, line [0-9]+ .station_square.: .* no word tree"},
        Mistake{"lexicon.txt", "A1|noun|a round red", "1A|nuon|a round red",
                "line 2 .apple.: no level 1A; there are A1 .*line 2 .apple.: no kind nuon; there are noun"},
        Mistake{"lexicon.txt", "a round red or green fruit", "", "line 2 .apple.: the definition is missing"},
        Mistake{"lexicon.txt", "rf=hot;er=", "rf=hot,er=", "line [0-9]+ .cold.: rf=hot,er=colder is neither"},
        Mistake{"words.txt", "A1 verb ask ", "1A vreb ask ",
                "line [0-9]+: no level 1A; .*line [0-9]+: no kind vreb; there are noun"},
        Mistake{"data.py", "['friends', 'work']", "['friends']", "line [0-9]+ .work.: it stands in 0 levels of LEVELS"},
        Mistake{"data.py", "chapter='work'", "chapter=work",
                "line [0-9]+: name 'work' is not defined; a text stands between"},
        Mistake{"data.py", "icon='hotel'", "icon='hotell'",
                "line [0-9]+ .adv_room.: no icon hotell; there are .* hotel "},
        Mistake{"data.py", "'adv_energy_max': '10'", "'adv_energy_max': 'ten'",
                "line [0-9]+ .adv_energy_max.: it wants a number, as '1.5', not 'ten'"},
        Mistake{"data.py", "words='room bed key towel stairs bus_stop'", "words=['room', 'bed']",
                "^! source/data.py, line [0-9]+ .adv_room.: words: ..room., .bed.. is not written like"},
        Mistake{"data.py", "opens='room_done'", "opens='room done'", "line [0-9]+ .adv_room.: opens = .* is no id"},
        Mistake{"data.py", "'adv_room': dict(", "'adv room': dict(", "line [0-9]+ .adv room.: 'adv room' is no id"},
        Mistake{"data.py", "accuracy='90_65_30'", "accuracy='190_165_130'",
                "line [0-9]+ .* is neither 0 nor three shares"},
        Mistake{"data.py", "FLAGS", "BANNERS", "^! source/data.py has no table FLAGS"},
        Mistake{"data.py", "\nCEFR = ", "\nCERF = ", "^! source/data.py has no table CEFR\nfailed$"},
        // The game would take two tiles for one. What is left are missing words and recordings.
        Mistake{"adv_room.txt", "\nRAJ? When",
                "\nRAJ~ Who? = ¿Quién?\n+ The man in the bus. = El hombre del autobús.\n>> Who? = ¿Quién?\nRAJ? When",
                "^[0-9]+ files\n"},
        Mistake{"adv_room.txt", "\nRAJ? When",
                "\nRAJ~ Who? = ¿Quién?\n+ Is it red? Yes, it is. = ¿Es rojo? Sí.\n>> Who? = ¿Quién?\nRAJ? When",
                "^[0-9]+ files\n"},
        Mistake{"adv_room.txt", "\nx are\n", "\nx the\n",
                "line [0-9]+ [^\n]*: a word too many is one of the sentence: the"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\nRAJ% Who? = ¿Quién?\nx bus = autobús\n>> Who? = ¿Quién?\nRAJ? When",
                "line [0-9]+: what is sorted is missing"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\nrow p1=nonsense\nRAJ? When",
                "^! source/adv_room.txt, line [0-9]+ [^\n]*: p1: no line nonsense\nfailed$"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\nrow Config id=level_name value=moon\nRAJ? When",
                "^! source/adv_room.txt, line [0-9]+ .level_name.: no place moon; there are office"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\n! delay p1=-1\nRAJ? When",
                "line [0-9]+ [^\n]*: p1: -1 is less than nothing"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\n! prompt_correction actor=RAJ p1=5 p2=\"Tea? = ¿Té?\"\nRAJ? When",
                "line [0-9]+ [^\n]*: no line 5; the first one is 0"},
        Mistake{"adv_room.txt", "\nRAJ? When", "\n! highlight p2=block p3=true\nRAJ? When",
                "^! source/adv_room.txt, line [0-9]+ [^\n]*: all taps are still stopped [^\n]*\nfailed$"},
        Mistake{"data.py", "'adv_room': dict(", "'adv_room': dict(assessment=True,",
                "line [0-9]+ [^\n]*: key is not in the bag when it is asked for; nothing comes there in an assessment"},
        // Where the comma is missing, not where that was noticed.
        Mistake{"../../map/town_map.json", "[-628, -88, 0]},", "[-628, -88, 0]}",
                "^! assets/map/town_map.json, line 31: "},
        Mistake{"../../map/town_map.json", "\"name\": \"adv_room\"", "\"nam\": \"adv_room\"",
                "town_map.json, line [0-9]+ .Spots.: there is no line for adv_room"},
        Mistake{"../../map/town_map.json", "MapDifficultyPath", "MapPath",
                "line [0-9]+ .explorer.: 2 chapters, and the map shows 0 of a level"}),
    [](const auto& test) { return Format("{}", test.index); });

/// A copy in which the course and the maps are written to, and the rest only read.
void CopyCourse(const TemporaryFolder& to) {
    // The path has to be absolute, because the target of a relative link would be looked up from
    // the folder the link lies in.
    const fs::path from = fs::canonical(SOURCE_DIR), copy = to.Path();
    fs::create_directories(copy / "assets");
    fs::create_symlink(from / "game", copy / "game");
    for (const auto& part : fs::directory_iterator(from / "assets"))
        fs::create_symlink(part, copy / "assets" / part.path().filename());
    for (const char* part : {"assets/course", "assets/map", "tools"}) {
        // For the two folders in assets this takes away only the link just made, not what it leads
        // to. Copying without it would end up in the real sources, and so would each later change.
        // There is no link for tools yet, and removing what isn't there is no error.
        fs::remove(copy / part);
        fs::copy(from / part, copy / part, fs::copy_options::recursive);
    }
}

void Change(const std::string& file, const std::string& from, const std::string& to) {
    const std::string text = Files::Read(file).value();
    // A row whose text has vanished from the course would otherwise test nothing, so this has to
    // fail. The assertion leaves only this function: the calling test goes on with an unchanged
    // file, and its later failures follow from this one.
    ASSERT_TRUE(text.contains(from)) << from;
    Files::Write(file, text::Replace(text, from, to));
}

/// What a command says, run in the copy.
std::string Told(const TemporaryFolder& copy, const std::string& command) {
    // The brackets put the whole command into a subshell, so the output of every part of a chain
    // lands in one file, errors included. The file is opened before the command changes folders,
    // so it always lies at the top of the copy, and each call starts it anew.
    const int status = std::system(Format("cd '{0}' && ({1}) >told 2>&1", copy.Path(), command).c_str());
    // The exit status becomes part of the text, so comparing two results compares their success as
    // well. An empty result means that the command succeeded and had nothing to say.
    return Files::Read(copy / "told").value() + (status == 0 ? "" : "failed");
}

TEST_P(CourseMistakesTest, AreToldWithTheirPlace) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    Change(copy / "assets/course/source/" + GetParam().file, GetParam().text, GetParam().instead);
    // The check runs only if the build succeeds. A pattern that begins with a number of files
    // therefore belongs to a mistake that the build lets through and the check refuses.
    const std::string told = Told(copy, "cd assets/course && python3 build.py && python3 check.py");
    EXPECT_THAT(told, ContainsRegex(GetParam().told));
    // Telling alone isn't enough; the command has to fail as well, so that whatever calls it can
    // stop.
    EXPECT_TRUE(told.ends_with("failed"));
}

TEST(CourseToolsTest, SheetsThatWorkStayWhereAReferenceLeadsNowhere) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    const std::string text = copy / "assets/course/source/adv_breakfast.txt",
                      made = "assets/course/config/adv_breakfast.json";
    const std::string sheet = Files::Read(copy / made).value();
    // The text now points at a goal that the place doesn't have. The finished sheet from before
    // has to stay as it was, so that the game can still be started with it.
    Change(text, "| cafe |", "| caffe |");
    const std::string told = Told(copy, "tools/make_course");
    EXPECT_THAT(told,
                AllOf(HasSubstr("no goalLocation called caffe"), HasSubstr("the game goes on with the old ones")));
    // The second run finds sheets that are older than the text and must not take them for
    // finished. It has to tell the same again, for as long as the mistake is there.
    EXPECT_EQ(Told(copy, "tools/make_course"), told) << "They are no sheets of this text";
    EXPECT_EQ(Files::Read(copy / made).value(), sheet);

    Change(text, "| caffe |", "| cafe |");
    EXPECT_THAT(Told(copy, "tools/make_course"), Not(HasSubstr("the old ones")));
}

TEST(CourseToolsTest, WhatIsOnlyMissingIsToldAndLetThrough) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    // The new text has a curly apostrophe and is expected with a straight one, in the message as
    // in the sheet. It has neither a translation nor a recording, which is told, but unlike a
    // wrong reference doesn't keep the sheet from being written.
    Change(copy / "assets/course/source/adv_room.txt", "Don't push!", "Don’t run!");
    const std::string told = Told(copy, "tools/make_course");
    EXPECT_THAT(told, AllOf(HasSubstr("without a text for: Next, please! Don't run!"), HasSubstr("have no recording")));
    EXPECT_EQ(Told(copy, "tools/make_course"), told);
    EXPECT_TRUE(Files::Read(copy / "assets/course/config/adv_room.json").value().contains("Don't run!"));
}

TEST(CourseToolsTest, WhatIsGoneIsSeenAndWhatEditorsHideIsNot) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    const std::string course = copy / "assets/course/";
    // Brings the sheets up to date first, so that the silence expected below can only mean that
    // there was nothing to do.
    Told(copy, "tools/make_course");
    // This is the kind of lock an editor leaves beside an open file: a link whose target doesn't
    // exist. Reading it as a source would fail, and counting it as a change would make the sheets
    // anew.
    fs::create_symlink("me@here.1234", course + "source/.#adv_room.txt");
    EXPECT_EQ(Told(copy, "tools/make_course"), "");
    // A deleted picture leaves no newer file behind, so comparing the times of the files that
    // remain wouldn't notice it. The sheets have to be made again all the same, and without the
    // picture's name.
    fs::remove(course + "pictures/things/apple.png");
    EXPECT_EQ(Told(copy, "tools/make_course"), "Making the course's sheets\n");
    EXPECT_FALSE(Files::Read(course + "config/objectives.json").value().contains("things/apple"));
}

TEST(CourseToolsTest, EachLanguageKeepsItsTextsInAnyOrder) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    const std::string course = copy / "assets/course/";
    const std::string portuguese = "    ('pt', 'Portuguese', 'Português', 'Eu falo português.'),\n",
                      french = "    ('fr', 'French', 'Français', 'Je parle français.'),\n";
    // The two rows have to stand next to each other in data.py, since they are looked for as one
    // piece.
    Change(course + "source/data.py", portuguese + french, french + portuguese);
    Told(copy, "tools/make_course");
    // French now comes before Portuguese in the heading, and the row has to follow: Oui stands
    // under fr and Sim under pt. Texts tied to a fixed column would end up under the wrong
    // language.
    EXPECT_THAT(Files::Read(course + "mainStrings").value(),
                AllOf(StartsWith("id\t\ten\tes\tfr\tpt\t"), HasSubstr("\nyes_button\tYes\tYes\tSí\tOui\tSim\t")));
}

TEST(CourseToolsTest, WhatIsSaidTwiceIsHelpedWithEachTimeInItsOwnWay) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    const std::string course = copy / "assets/course/";
    // The same question comes twice with different answers, and the same "Well!" with two
    // translations. If help were kept by the English text alone, the second would replace the
    // first or the first would serve for both.
    Change(course + "source/adv_room.txt", "\nRAJ? When",
           "\nRAJ~ Who? = ¿Quién?\n+ It is Tom. = Es Tom.\n>> Who? = ¿Quién?\nRAJ: Well! = ¡Bueno!"
           "\nRAJ~ Who? = ¿Quién?\n+ It is a bus. = Es un autobús.\n>> Who? = ¿Quién?\nRAJ: Well! = ¡Vaya!"
           "\nRAJ? When");
    Told(copy, "tools/make_course");
    const std::string sheet = Files::Read(course + "config/es_adv_room.json").value();
    // The quotes are part of what is looked for, so each help has to be a whole string in the
    // sheet and not a piece of a longer one.
    for (const char* help : {"¿Quién? – Es Tom.", "¿Quién? – Es un autobús.", "¡Bueno!", "¡Vaya!"})
        EXPECT_THAT(sheet, HasSubstr(Format("\"{}\"", help)));
}

TEST(CourseToolsTest, AnAdventureIsATextAndARow) {
    const TemporaryFolder copy;
    CopyCourse(copy);
    const std::string source = copy / "assets/course/source/", made = copy / "assets/course/config/adv_bus.json";
    fs::copy(source + "adv_room.txt", source + "adv_bus.txt");
    const std::string row =
        "'adv_bus': dict(chapter='arrival', icon='station', colour='2f8f63', needs='room_done', opens='bus_done', "
        "speed='0', accuracy='90_65_30', words='room bed'), ";
    // The row ends with a comma and a blank so that it fits in front of the next entry. It is kept
    // in a variable because the same text is taken out again below.
    Change(source + "data.py", "'adv_picnic': dict(", row + "'adv_picnic': dict(");
    Change(source + "data.py", "CONFIG = {", "CONFIG = {'mailing_list_url': 'https://example.com/mail',");
    // The map has no spot for the new adventure, which is told, but the sheet is made
    // nevertheless.
    EXPECT_THAT(Told(copy, "tools/make_course"), HasSubstr("(Spots): there is no line for adv_bus"));
    EXPECT_TRUE(fs::exists(made));

    // Row and text go together, and the sheet made from them has to go too, or the game would keep
    // an adventure that the course no longer has.
    Change(source + "data.py", row, "");
    fs::remove(source + "adv_bus.txt");
    Told(copy, "tools/make_course");
    EXPECT_FALSE(fs::exists(made));
}

}  // namespace
