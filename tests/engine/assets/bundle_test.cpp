/*
 * Writes bundles into a temporary folder, opens them and checks what can be loaded from them by
 * name and type. Pack makes a bundle from pairs of name and content, and Fault sorts the outcome
 * of reading a changed one. The tests follow a bundle from lookup through unloading to reopening,
 * and check that scenes and pictures asked for beforehand still arrive after it is closed. Others
 * damage the bytes one at a time and require an error or the same content, and compare two
 * packings byte for byte.
 */
#include "engine/assets/bundle.h"

#include "engine/assets/packed.h"
#include "engine/models/model_view.h"
#include "engine/models/space_types.h"
#include "engine/render/texture.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/widget_types.h"
#include "tests/support/bundle_files.h"
#include "tests/support/engine_test.h"
#include "tests/support/picture_files.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Bytes = std::vector<uint8_t>;

class BundleTest : public EngineTest {
public:
    using Entries = std::vector<std::pair<std::string, std::string>>;

    // Packing under the same name again replaces the file. Within the fixture this hides
    // engine::Pack, which therefore needs its full name.
    std::string Pack(const std::string& name, const Entries& entries) const {
        WriteBundle(folder / name, entries);
        return folder / name;
    }
    /// Why it can't be opened or read whole; empty when it can and still holds what it did.
    std::string Fault(const std::string& bytes, const Entries& entries) const {
        // Writing over a file may wait for the disk.
        Files::Remove(folder / "changed");
        Files::Write(folder / "changed", bytes);
        try {
            const auto bundle = Bundle::Open(folder / "changed");
            // Other content without an error gives the empty string, the one outcome the tests
            // don't accept. An entry that is no longer found counts as that too.
            for (const auto& [entry, content] : entries)
                if (bundle->Load<Bytes>(entry) != Bytes(content.begin(), content.end())) return "";
            return "unchanged";
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }

    World& world = World::Instance();
};

TEST_F(BundleTest, FilesAreFoundByTheNearestName) {
    const auto bundle = Bundle::Open(Pack("b", {{"Texts/Note.txt", "note"},
                                                {"deep/texts/note.txt", "deep note"},
                                                {"a/Star.json", "{}"},
                                                {"a/star.png", PngOf(1, 1, {1, 2, 3, 4})},
                                                {"list.v2", "list"},
                                                {"note", "bare"}}));
    EXPECT_THAT(bundle->Names(),
                ElementsAre("texts/note.txt", "deep/texts/note.txt", "a/star.json", "a/star.png", "list.v2", "note"));
    struct Case {
        const char* name;
        std::optional<std::string> text;
    };
    // A name has to match whole parts of the path from its end, so "exts/note" finds nothing.
    // Letter case and doubled slashes don't matter. Among several matches "note" takes the entry
    // of just that name, and "note.txt" the one less deep. The type asked for decides too: "star"
    // as text is the JSON, not the picture.
    const Case cases[] = {
        {"texts/note.txt", "note"},
        {"TEXTS//Note", "note"},
        {"deep/texts/note", "deep note"},
        {"p/texts/note", {}},
        {"exts/note", {}},
        {"note", "bare"},
        {"note.txt", "note"},
        {"star", "{}"},
        {"star.png", {}},
        {"list.v2", "list"},
        {"list", {}},
        {"/note", {}},
        {"x/../note", {}},
        {"", {}},
    };
    for (const Case& one : cases) EXPECT_EQ(bundle->Load<std::string>(one.name), one.text) << one.name;
    // Bytes can come from a file of whatever extension, so here "list" finds list.v2, which it
    // didn't as text.
    EXPECT_EQ(bundle->Load<Bytes>("list"), Bytes({'l', 'i', 's', 't'}));
    const auto star = bundle->Load<Texture>("star");
    ASSERT_TRUE(star);
    EXPECT_EQ(bundle->Load<Texture>("A/STAR.png"), star);
    EXPECT_FALSE(bundle->Load<Texture>("note"));
    EXPECT_TRUE(bundle->Load<Template>("star"));
}

TEST_F(BundleTest, TheSamePathIsTheSameBundleWhileItIsOpen) {
    const std::string path = Pack("b", {{"star.png", PngOf(1, 1, {1, 2, 3, 4})}, {"text", "old"}});
    const auto bundle = Bundle::Open(path);
    // The path is tidied before it is compared, and the folder x doesn't even exist.
    EXPECT_EQ(Bundle::Open(folder / "./x/../b"), bundle);
    const auto star = bundle->Load<Texture>("star");
    // The file is replaced while the bundle is open, which must go on giving the old content.
    Pack("b", {{"text", "new"}});
    EXPECT_EQ(bundle->Load<std::string>("text"), "old");

    // After a plain Unload nothing new is read, but a texture already made is still handed out.
    // With true the bundle forgets that as well, and the texture lives on through the pointer held
    // here.
    bundle->Unload();
    EXPECT_EQ(bundle->Load<std::string>("text"), std::nullopt);
    EXPECT_EQ(bundle->Load<Texture>("star"), star);
    bundle->Unload(true);
    EXPECT_FALSE(bundle->Load<Texture>("star"));
    EXPECT_EQ(star->Width(), 1);
    // The unloaded bundle is still held above, so this shows that the path now leads to a new one
    // that reads the new file.
    const auto fresh = Bundle::Open(path);
    EXPECT_EQ(fresh->Load<std::string>("text"), "new");
}

TEST_F(BundleTest, ItsScenesLoadAlsoWhenItIsClosedRightAfter) {
    // Just the first entry is a scene: the second isn't in a scenes folder and the third isn't
    // JSON.
    const std::string path = Pack("b", {{"harbour/scenes/Pier.json", R"({"objects": [{"name": "boat"}]})"},
                                        {"harbour/pier.json", "{}"},
                                        {"scenes/readme.txt", ""}});
    auto bundle = Bundle::Open(path);
    EXPECT_THAT(bundle->ScenePaths(), ElementsAre("harbour/scenes/pier.json"));
    for (const std::string& name : {bundle->ScenePaths()[0], std::string("Pier")}) {
        bundle = Bundle::Open(path);
        EXPECT_TRUE(world.CanLoad(name));
        const Task<Scene*> load = world.LoadSingle(name);
        // Lets go of the bundle before the step that finishes the load, so the load has to keep
        // what it needs by itself.
        bundle = nullptr;
        EXPECT_FALSE(world.CanLoad(name));
        app.Step();
        ASSERT_TRUE(load.Get()) << name;
        EXPECT_TRUE(world.FindByName("boat"));
    }
}

TEST_F(BundleTest, ASceneMayBringWhatItNames) {
    RegisterSpaceTypes();
    RegisterWidgetTypes();
    const auto pen = Files::Read(SOURCE_DIR "/assets/world/things/pen.glb");
    // Points to a folder that doesn't exist, so the model, template and picture have to come from
    // the bundle.
    Files::Instance().SetBuiltIn(folder / "nothing");
    // The photo's template names itself as its child, in other letter case. That must end in a
    // logged error and still leave the photo itself in the scene.
    const auto bundle = Bundle::Open(Pack("b", {
        {"scenes/desk.json", R"({"objects": [{"name": "pen", "components": [{"type": "ModelView", "model": "things/pen"}]},
                                             {"template": "parts/photo"}]})"},
        {"parts/photo.json", R"({"name": "photo", "components": [{"type": "TextureView", "texture": "star"}],
                                 "children": [{"template": "Parts/Photo"}]})"},
        {"star.png", PngOf(1, 1, {1, 2, 3, 4})},
        {"things/pen.glb", pen.value()}}));
    world.LoadSingle("desk").Drop();
    app.Step();
    ASSERT_TRUE(world.FindByName("pen"));
    EXPECT_TRUE(world.FindByName("pen")->Get<ModelView>()->shown);
    ASSERT_TRUE(world.FindByName("photo"));
    EXPECT_EQ(world.FindByName("photo")->Get<TextureView>()->GetTexture(), bundle->Load<Texture>("star"));
    EXPECT_THAT(TakeLog(LogLevel::Error), testing::Contains("The template parts/photo.json holds itself"));
}

TEST_F(BundleTest, AnyPartMissingOrChangedIsNoticed) {
    const Entries entries{{"text", std::string(300, 'x')}, {"letters", "qwertzuiopasdfghjkl"}, {"empty", ""}};
    const std::string whole = *Files::Read(Pack("b", entries));
    ASSERT_EQ(Fault(whole, entries), "unchanged");
    for (size_t size = 0; size < whole.size(); ++size)
        ASSERT_THAT(Fault(whole.substr(0, size), entries), HasSubstr("can't be opened")) << size;
    // A changed byte may be one of the archives' own that nothing depends on; it never gives other content.
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string changed = whole;
        // Flips the lowest bit at even places and the whole byte at odd ones, so small and large
        // changes are both tried.
        changed[i] = char(changed[i] ^ (i % 2 ? 0xFF : 0x01));
        ASSERT_NE(Fault(changed, entries), "") << i;
    }
    std::string content = whole;
    // This short entry stands in the file uncompressed, which is why its text can be found and
    // changed there.
    content[whole.find("qwertz")] = 'x';
    EXPECT_THAT(Fault(content, entries), HasSubstr("\"letters\""));
    EXPECT_THROW((void)Bundle::Open(folder / "missing"), std::runtime_error);
    EXPECT_THROW((void)Bundle::Open(folder.Path()), std::runtime_error);
}

TEST_F(BundleTest, AnAbsurdSizeIsRefusedBeforeItIsMadeRoomFor) {
    const std::string text(2000, 'x');
    std::string packed = engine::Pack(text);
    // The size as the archive's two headers give it.
    const std::string size("\xD0\x07\0\0", 4), absurd("\xFF\xFF\xFF\x7F", 4);
    for (size_t at; (at = packed.find(size)) != packed.npos;) packed.replace(at, 4, absurd);
    EXPECT_THAT([&] { Unpack(packed); }, testing::ThrowsMessage<std::runtime_error>(HasSubstr("absurd size")));
}

TEST_F(BundleTest, TheSameFilesGiveTheSameBytes) {
    const Entries entries{{"a", std::string(1000, 'a')}, {"b", "b"}};
    const auto first = Files::Read(Pack("first", entries));
    EXPECT_LT(first->size(), 700u);
    // A time of day taken in the local zone and stored in the bundle would now make the bytes
    // differ.
    setenv("TZ", "Asia/Tokyo", 1);
    tzset();
    EXPECT_EQ(Files::Read(Pack("second", entries)), first);
    unsetenv("TZ");
    tzset();
    // Names that differ just in case are the same entry, and a name may not lead out of the
    // bundle. The listing below shows that neither attempt leaves a file behind.
    EXPECT_THROW(Pack("twice", {{"a", ""}, {"A", ""}}), std::runtime_error);
    EXPECT_THROW(Pack("outside", {{"../a", ""}}), std::runtime_error);
    EXPECT_THAT(Files::List(folder.Path()), ElementsAre("first", "second"));
}

TEST_F(BundleTest, ALargePictureIsMadeOnAWorkerAndASmallOneAtOnce) {
    std::vector<uint8_t> noise(size_t(160 * 160 * 4));
    uint32_t random = 1;
    // Takes the top byte of a generator that wraps at 32 bits. The start is fixed, so the noise is
    // the same in each run, and it hardly compresses, so the picture stays large in the bundle
    // too.
    for (uint8_t& byte : noise) byte = uint8_t((random = random * 1664525 + 1013904223) >> 24);
    const auto bundle = Bundle::Open(Pack("b", {{"small.png", PngOf(1, 1, {1, 2, 3, 4})},
                                                {"large.png", PngOf(160, 160, noise)},
                                                {"needed.png", PngOf(160, 160, noise)},
                                                {"closed.png", PngOf(160, 160, noise)}}));
    // Read without a step in between, so the small picture has to be ready when the call returns,
    // as does the null for a missing one.
    EXPECT_TRUE(Bundle::LoadPicture(bundle, "small").Get());
    EXPECT_EQ(Bundle::LoadPicture(bundle, "nowhere").Get(), nullptr);

    const auto first = Bundle::LoadPicture(bundle, "large"), second = Bundle::LoadPicture(bundle, "large"),
               needed = Bundle::LoadPicture(bundle, "needed");
    EXPECT_FALSE(first.IsDone());
    // Loaded directly while the worker's task is still open. That task must later give this same
    // texture and not a second one.
    const auto atOnce = bundle->Load<Texture>("needed");
    while (!first.IsDone() || !second.IsDone() || !needed.IsDone()) app.Step();
    ASSERT_TRUE(first.Get());
    EXPECT_EQ(first.Get()->Pixels(), noise);
    EXPECT_EQ(second.Get(), first.Get());
    EXPECT_EQ(needed.Get(), atOnce);

    const auto closed = Bundle::LoadPicture(bundle, "closed");
    bundle->Unload();
    while (!closed.IsDone()) app.Step();
    EXPECT_TRUE(closed.Get()) << "it was asked for while the bundle was open";
}

}  // namespace
