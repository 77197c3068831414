// Whoever writes for the course is told what is wrong: its build and its check, on a copy with one mistake.
#include <cstdlib>

#include "engine/core/format.h"
#include "engine/files/files.h"
#include "engine/text/text.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
using testing::ContainsRegex;

namespace {

struct Mistake {
    const char *file, *text, *instead, *told;
};
class CourseMistakesTest : public testing::TestWithParam<Mistake> {};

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
                "no actorPosition called nowhere in station_square"},
        // What begins with a problem has written no sheets.
        Mistake{"lexicon.txt", "manzana", "manzan\xE1", "^! source/lexicon.txt, line [0-9]+: this is no UTF-8"},
        Mistake{"data.py", "'20*SOFT'", "'20 coins'", "^! source/data.py, line [0-9]+: cost_soft = '20 coins' is no"},
        Mistake{"lessons.txt", "\nabout ", "\n# ", "^! source/lessons.txt, line 2: it has no line \"about "},
        Mistake{"adv_room.txt", "actor RAJ ", "actor JÖRG ", "^! source/adv_room.txt, line [0-9]+: an id has only"},
        Mistake{"adv_room.txt", "\nensure key\n", "\n",
                "adv_room.txt, line [0-9]+ .*: key is not in the bag .*\"ensure key"},
        Mistake{"data.py", "'scenes/arrival',\n    'backgroundColor", "'scenes/departure',\n    'backgroundColor",
                "SCENES in draw.py needs a row for departure, then: blender"}),
    [](const auto& test) { return Format("{}", test.index); });

TEST_P(CourseMistakesTest, AreToldWithTheirPlace) {
    const TemporaryFolder folder;
    // The course is written to, the rest only read.
    const std::string copy = Format(
        "mkdir -p '{1}/assets' && ln -s '{0}/game' '{1}' && ln -s '{0}'/assets/* '{1}/assets' && "
        "rm '{1}/assets/course' && cp -r '{0}/assets/course' '{1}/assets'",
        SOURCE_DIR, folder.Path());
    ASSERT_EQ(std::system(copy.c_str()), 0);
    const std::string file = folder / "assets/course/source/" + GetParam().file;
    const std::string text = Files::Read(file).value();
    ASSERT_TRUE(text.contains(GetParam().text));
    Files::Write(file, text::Replace(text, GetParam().text, GetParam().instead));

    const std::string make =
        Format("cd '{0}/assets/course' && (python3 build.py && python3 check.py) >'{0}/told' 2>&1", folder.Path());
    EXPECT_NE(std::system(make.c_str()), 0);
    EXPECT_THAT(Files::Read(folder / "told").value(), ContainsRegex(GetParam().told));
}

}  // namespace
