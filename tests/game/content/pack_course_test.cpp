// The program that packs the course, on a course of two lines.
#include <cstdlib>

#include "engine/assets/bundle.h"
#include "engine/core/format.h"
#include "engine/files/files.h"
#include "tests/support/game_test.h"
#include "tests/support/temporary_folder.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Each test starts from the same small source tree and may change it before it packs. The results
// lie beside the sources in one temporary folder.
class PackCourseTest : public GameTest {
public:
    // An empty .keep file makes its folder exist. Of the two lines in the table, tom_hello gets a
    // recording and its .txt, while tom_new gets neither.
    PackCourseTest() {
        for (const char* place : {"levels", "characters/bodies", "world/people/textures", "world/clips", "world/looks",
                                  "world/things", "sound/phonemes", "course/config", "course/pictures", "theme/icons"})
            Files::Write(folder / ("assets/" + std::string(place) + "/.keep"), "");
        Files::Write(folder / "assets/course/lines.tsv",
                     "file\tlook\tgender\ttext\tlanguage\tactivities\n"
                     "tom_hello\ttom\tmale\tHello!\ten\tadv\n"
                     "tom_new\ttom\tmale\tNew!\ten\tadv\n");
        for (const std::string ending : {".ogg", ".txt"})
            Files::Write(folder / ("assets/sound/voices/tom_hello" + ending), "x");
    }
    bool Pack() {
        // Single quotes keep a path with spaces one argument for the shell. What the program
        // writes to stderr is dropped, and an exit status other than 0 makes the result false.
        const std::string command =
            Format("'{}/pack_course' '{}' '{}' 2>/dev/null", BINARY_DIR, folder / "assets", folder / "out");
        return std::system(command.c_str()) == 0;
    }
    // The dot belongs to the prefix, so that "adv" doesn't find a bundle of "adv_park". What
    // follows the dot is left open. If nothing fits, the odd name in the result makes the matcher
    // print a readable mismatch.
    std::vector<std::string> NamesIn(const std::string& activity) {
        for (const std::string& file : Files::List(folder / "out/downloads/win"))
            if (file.starts_with(activity + ".")) return Bundle::Open(folder / ("out/downloads/win/" + file))->Names();
        return {"no such bundle"};
    }
    TemporaryFolder folder;
};

TEST_F(PackCourseTest, ALineWithoutARecordingStaysSilentAndWhatWasPackedStaysUntilTheNewIsWhole) {
    ASSERT_TRUE(Pack());
    EXPECT_THAT(NamesIn("adv"), ElementsAre("assets/media/voice/en/adventure/tom_hello.ogg"));
    const auto manifest = Files::Read(folder / "out/manifest.json");

    // These two files make the second run fail. Manifest and bundle must then still be those of
    // the first.
    Files::Write(folder / "assets/levels/park.json", "{}");
    Files::Write(folder / "assets/world/places/park.glb", "no model");
    EXPECT_FALSE(Pack());
    EXPECT_EQ(Files::Read(folder / "out/manifest.json"), manifest);
    EXPECT_THAT(NamesIn("adv"), ElementsAre("assets/media/voice/en/adventure/tom_hello.ogg"));
}

TEST_F(PackCourseTest, AClipLiesWhereTheHelpOfEachOfItsLanguagesLooksForIt) {
    // One row with "en,es" puts the same recording into the bundle twice, once under the path of
    // each language.
    Files::Write(folder / "assets/course/lines.tsv",
                 "file\tlook\tgender\ttext\tlanguage\tactivities\ntom_hello\ttom\tmale\tHello!\ten,es\tadv\n");
    ASSERT_TRUE(Pack());
    EXPECT_THAT(NamesIn("adv"), ElementsAre("assets/media/voice/en/adventure/tom_hello.ogg",
                                            "assets/media/voice/es/adventure/tom_hello.ogg"));
}

TEST_F(PackCourseTest, AThingThatAnAdventureWantsNeedsNoMoreThanItsModel) {
    for (const std::string thing : {"ball", "boot"})
        Files::Write(folder / ("assets/world/things/" + thing + ".glb"), "a model");
    Files::Write(folder / "assets/course/config/adv.json", R"({"ScriptItems": [{"pack_url": "things/ball"}]})");
    ASSERT_TRUE(Pack());
    // The test writes no ball.json, so the packer itself adds it to the model.
    EXPECT_THAT(NamesIn("ball"), ElementsAre("ball.json", "world/things/ball.glb"));
    EXPECT_THAT(NamesIn("boot"), ElementsAre("no such bundle")) << "nobody downloads what isn't used";
}

}  // namespace
