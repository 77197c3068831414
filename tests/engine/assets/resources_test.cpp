/*
 * Checks how resources are found by name, shared and read ahead. The fixture fills the test's
 * folder with small files and makes its assets folder the built-in one; tests then ask the one
 * Resources instance for names, often without an ending. Writing a file again later shows whether
 * a result was reused or read anew, and the error log tells a damaged file from one that is merely
 * of another kind.
 */
#include "engine/assets/resources.h"

#include "engine/text/font.h"
#include "tests/support/engine_test.h"
#include "tests/support/picture_files.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Listing the texture as a field lets the JSON of a template fill it by resource name.
class Picture : public Component {
public:
    std::shared_ptr<Texture> texture;
    static constexpr auto Fields() { return ListFields(Field("texture", &Picture::texture)); }
};

class ResourcesTest : public EngineTest {
public:
    ResourcesTest() {
        ComponentTypes::Register<Picture>("Picture");
        Files::Instance().SetBuiltIn(folder / "assets");
        // Both env files exist, so the exact name can be seen to win over one with an ending
        // added.
        Write("assets/env", "exact");
        Write("assets/env.txt", "with an ending");
        // One name with two endings: "words" gives the JSON, while the tab-separated text needs
        // its full name.
        Write("assets/words.json", "[1]");
        Write("assets/words.tsv", "a\tb");
        // The byte order mark at the front must be gone from the loaded text.
        Write("assets/marked.tsv", "\uFEFFid\ttext");
        Write("assets/star.png", PngOf(1, 1, {1, 2, 3, 4}));
        // Lies beside assets, so a path that climbs out would really find something.
        Write("outside.txt", "secret");
    }
    void Write(const std::string& name, std::string_view bytes) const { Files::Write(folder / name, bytes); }

    Resources& resources = Resources::Instance();
};

TEST_F(ResourcesTest, TextsAreFoundWithoutTheirEndingAndNothingOutside) {
    struct Case {
        std::string path;
        std::optional<std::string> text;
    };
    // The path through x goes down one folder and up two, so it leaves assets although it doesn't
    // begin with dots.
    const Case cases[] = {
        {"env", "exact"},          {"env.txt", "with an ending"},
        {"words", "[1]"},          {"words.tsv", "a\tb"},
        {"marked", "id\ttext"},    {"marked.tsv", "id\ttext"},
        {"star", std::nullopt},    {"star.png", std::nullopt},
        {"", std::nullopt},        {"../outside", std::nullopt},
        {".", std::nullopt},       {"x/../../outside.txt", std::nullopt},
        {"nothing", std::nullopt}, {folder / "outside", std::nullopt},
    };
    for (const Case& one : cases) EXPECT_EQ(resources.LoadText(one.path), one.text) << one.path;
}

TEST_F(ResourcesTest, AnObjectIsSharedWhileSomebodyHoldsIt) {
    auto star = resources.LoadTexture("star");
    ASSERT_TRUE(star);
    EXPECT_EQ(star->name, "star");
    EXPECT_EQ(resources.LoadTexture(".//star"), star);
    // While star is held, the new file goes unnoticed. Once the pointer is dropped, the next load
    // reads the file again and finds a width of 2.
    Write("assets/star.png", PngOf(2, 1, {1, 2, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(resources.LoadTexture("star")->Width(), 1);
    star = nullptr;
    EXPECT_EQ(resources.LoadTexture("star")->Width(), 2);
}

TEST_F(ResourcesTest, AnotherKindGivesNoneAndADamagedFileSaysSo) {
    EXPECT_FALSE(resources.LoadTexture("words"));
    EXPECT_FALSE(resources.LoadFont("star"));
    EXPECT_FALSE(resources.LoadTemplate("star"));
    EXPECT_FALSE(resources.LoadClip("star"));
    // A name whose file is of another kind gives null without an error, unlike the damaged files
    // below.
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
    // Fifty bytes cover the PNG signature (8) and the header chunk (25), so the file is still
    // known as a PNG but breaks off later.
    Write("assets/damaged.png", PngOf(1, 1, {1, 2, 3, 4}).substr(0, 50));
    Write("assets/damaged.ttf", "no font");
    Write("assets/damaged.json", "{");
    EXPECT_FALSE(resources.LoadTexture("damaged"));
    EXPECT_FALSE(resources.LoadFont("damaged"));
    EXPECT_FALSE(resources.LoadTemplate("damaged"));
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre(HasSubstr("texture damaged"), HasSubstr("font damaged"), HasSubstr("template damaged")));
}

TEST_F(ResourcesTest, ScenesFindTheirTemplatesAndTexturesByName) {
    Write("assets/popups/card.json", R"({"name": "card", "components": [{"type": "Picture", "texture": "star"}]})");
    // The template "none" doesn't exist, and the scene must load all the same.
    Write("assets/scenes/town/square.json", R"({"objects": [{"template": "popups/card"}, {"template": "none"}]})");
    const Task<Scene*> load = World::Instance().LoadSingle("town/square");
    app.Step();
    ASSERT_TRUE(load.Get());
    const Object* card = World::Instance().FindByName("card");
    ASSERT_TRUE(card);
    EXPECT_EQ(card->Get<Picture>()->texture, resources.LoadTexture("star"));
    // Seen from the scenes folder this path reaches the existing card.json, so it is refused for
    // where it leads and not because a file is missing.
    EXPECT_FALSE(World::Instance().CanLoad("../popups/card"));
    EXPECT_FALSE(World::Instance().CanLoad(folder / "assets/popups/card"));
}

TEST_F(ResourcesTest, WhatScenesNameIsReadAheadOnWorkers) {
    Write("assets/icons/moon.png", PngOf(1, 1, {1, 2, 3, 4}));
    Write("assets/icons/damaged.png", "no picture");
    Write("assets/popups/card.json", R"({"components": [{"type": "Picture", "texture": "icons/moon"}]})");
    // The scene's text names a template, and that template names the moon, so reading ahead has to
    // follow names through files it has just read.
    const auto kept = resources.ReadAhead(
        {R"({"objects": [{"template": "popups/card"}, {"template": "popups/none"}, {"texture": "icons/damaged"}]})"});
    while (!kept.IsDone()) app.Step();
    Write("assets/icons/moon.png", PngOf(2, 1, {1, 2, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(resources.LoadTexture("icons/moon")->Width(), 1) << "it was read already";
    // Exactly one error: the template that doesn't exist adds none.
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre(HasSubstr("texture icons/damaged")));
}

TEST_F(ResourcesTest, ATemplateThatHoldsItselfEnds) {
    // a holds b and b holds a. Loading must break the circle, report it and still return a
    // template.
    Write("assets/a.json", R"({"name": "a", "children": [{"template": "b"}]})");
    Write("assets/b.json", R"({"name": "b", "children": [{"template": "a"}]})");
    const auto made = resources.LoadTemplate("a");
    ASSERT_TRUE(made);
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Contains(HasSubstr("holds itself")));
}

TEST_F(ResourcesTest, TheFontsThatShipCanBeRead) {
    // Replaces the fixture's folder with the real assets of the source tree.
    Files::Instance().SetBuiltIn(SOURCE_DIR "/assets");
    const auto font = resources.LoadFont("Fonts/BrambleSans-Medium");
    ASSERT_TRUE(font);
    EXPECT_EQ(resources.LoadFont("Fonts/BrambleSans-Medium"), font);
}

}  // namespace
