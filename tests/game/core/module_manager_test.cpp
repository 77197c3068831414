/*
 * Checks how modules take, lose and hand back the focus, how they load behind the loading screen,
 * and what becomes of the player when a scene is missing or faulty. The fixture answers scene
 * requests with texts made up in memory and notes callbacks and focus events in one list, so a
 * test can compare their exact order. LoadModule only begins a load: the tests let the app run for
 * a moment before they look at the outcome. The manager, the loading screen and the world are
 * shared instances that the tests change directly.
 */
#include "engine/files/files.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/core/modules/level_utilities.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/modules/preserve.h"
#include "game/learning/qrt_model.h"
#include "game/ui/util.h"
#include "tests/support/game_test.h"
#include "tests/support/shipped_sheets.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Registers its object under the object's name, as a module's model does.
class TestModel : public Component {
protected:
    void Start() override { ModuleManagerService::Instance().Add(Name(), object(), {}, {}, {}); }
};

// Stands in for scene files. "Broken" gives text that isn't complete JSON, a name beginning with
// "Missing" gives no scene, and any other name gives a root of that name, whose TestModel
// registers it, with a Tree beside it. The doubled braces are Format's way of writing single ones.
std::optional<std::string> SceneText(const std::string& name) {
    if (name == "Broken") return "{";
    if (name.starts_with("Missing")) return std::nullopt;
    return Format(R"({{"objects": [{{"name": "{}", "keep": true, "components": [{{"type": "TestModel"}}]}},
                                   {{"name": "Tree", "position": [1, 2, 3]}}]}})",
                  name);
}

class ModuleManagerTest : public GameTest {
public:
    // The component type has to be registered before a scene that names it is built. The listener
    // adds the focused name with a "!", which tells the event apart from the module's own " on"
    // callback in the same list.
    ModuleManagerTest() {
        ComponentTypes::Register<TestModel>("TestModel");
        World::Instance().AddSource(Bind<&SceneText>());
        Object::New("_Loader_Root").Add<Preserve>();
        Object& camera = Object::New("UI Camera");
        camera.Add<Camera>();
        camera.Add<EventCamera>().main = true;
        camera.KeepAcrossScenes();
        dispatcher.AddListener(ModuleEvents::MODULE_FOCUSED,
                               Globals::BlindOnChange::Of([this] { heard.push_back(modules.focusedName() + "!"); }));
    }
    Object& Add(const std::string& name) {
        Object& root = Object::New(name);
        const auto note = [&](const char* what) {
            // The name is copied into the callback, as the manager calls it long after Add's
            // parameter is gone. The pointer can be kept as it is because the texts passed to note
            // are literals.
            return Callback<void()>::Of([this, name, what] { heard.push_back(name + what); });
        };
        modules.Add(name, root, note(" quits"), note(" on"), note(" off"));
        return root;
    }
    // Empties the list as it returns it, so the next expectation sees just what was heard since.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    std::vector<std::string> heard;
    ModuleManagerService& modules = ModuleManagerService::Instance();
    LoadingService& loading = LoadingService::Instance();
};

TEST_F(ModuleManagerTest, OneModuleHasTheFocusAndIsActive) {
    Object& a = Add("a");
    Object& b = Add("b");
    EXPECT_THAT(Take(), ElementsAre("a on", "a!"));
    // A name can be registered once. The refused call must leave the first object in place, which
    // the next line checks.
    EXPECT_THROW(modules.Add("a", b, {}, {}, {}), std::invalid_argument);
    EXPECT_EQ(modules.Get("a"), &a);
    // Handing the focus straight to b makes a inactive without calling its " off" callback: the
    // list below has no "a off". Only LoseFocus brings an " off" here, and it sends no focus
    // event.
    modules.Focus("b");
    EXPECT_FALSE(a.IsActive());
    EXPECT_TRUE(b.IsActive());
    EXPECT_EQ(modules.focused(), &b);
    // Quitting calls the quit callback and nothing more. The module keeps the focus until
    // LoseFocus, hence "b quits" before "b off".
    modules.QuitFocusedModule();
    modules.LoseFocus();
    EXPECT_FALSE(b.IsActive());
    EXPECT_EQ(modules.focused(), nullptr);
    EXPECT_EQ(modules.getFocusedModule(), nullptr);
    EXPECT_THAT(Take(), ElementsAre("b on", "b!", "b quits", "b off"));

    // With nothing focused, quitting is a warning, while an unknown name is an error for both
    // Focus and Remove. None of them throws.
    modules.QuitFocusedModule();
    modules.Focus("c");
    modules.Remove("c");
    EXPECT_THAT(TakeLog(LogLevel::Warning),
                ElementsAre("ModuleManagerService: QuitFocusedModule(): required info is not present"));
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Trying to bring non-existent module to focus: c",
                                                      "Trying to remove non-existent module: c"));
}

TEST_F(ModuleManagerTest, TheFocusGoesBackToTheModuleBefore) {
    for (const char* name : {"a", "b", "c"}) Add(name);
    // b doesn't have the focus here, so its removal leaves a focused.
    modules.Remove("b");
    EXPECT_EQ(modules.focusedName(), "a");
    Add("b");
    modules.LoseFocus();
    modules.Focus("b");
    Take();
    // Now b has the focus and both a and c remain. It goes to a, which had it before b, although
    // LoseFocus came in between.
    modules.Remove("b");
    EXPECT_THAT(Take(), ElementsAre("a on", "a!"));
}

TEST_F(ModuleManagerTest, TheLastModuleLeftIsFocusedWhateverWasBefore) {
    Add("map");
    modules.LoseFocus();
    Object& adventure = Add("adventure");
    // A Ref turns false once its object is destroyed, so it can show that Remove destroys the root
    // at the end of the frame and not at once.
    const Ref<Object> root = adventure;
    // As when something is loaded within the adventure.
    modules.LoseFocus();
    modules.Focus("adventure");
    Take();
    modules.Remove("adventure");
    EXPECT_EQ(modules.focusedName(), "map");
    EXPECT_THAT(Take(), ElementsAre("map on", "map!"));
    EXPECT_TRUE(root) << "it stays to the end of the frame";
    app.Step();
    EXPECT_FALSE(root);

    Add("b");
    modules.LoseFocus();
    modules.Focus("b");
    Take();
    // Here map is both the module before b and the last one left, and it's brought to focus twice.
    // A listener must therefore bear the same focus event twice in a row.
    modules.Remove("b");
    EXPECT_THAT(Take(), ElementsAre("map on", "map!", "map on", "map!"));
}

TEST_F(ModuleManagerTest, AModuleIsLoadedBehindTheLoadingScreen) {
    Object& a = Add("a");
    // Nothing in this test uses up these three tokens, so the progress below stands at a quarter,
    // not at the end, once the module is there.
    loading.AllocateTokens(3);
    modules.LoadModule("Map", {}, "Look around.");
    EXPECT_TRUE(loading.visible());
    EXPECT_EQ(loading.hint(), "Look around.");
    EXPECT_FALSE(a.IsActive());
    EXPECT_EQ(modules.focused(), nullptr);
    app.Run(0.1);
    EXPECT_EQ(modules.focusedName(), "Map");
    EXPECT_EQ(loading.Progress(), 0.25f);
    // A module counts for CheckForModule only when the loading screen is gone, although it already
    // has the focus.
    EXPECT_FALSE(modules.CheckForModule("Map"));
    loading.Hide();
    EXPECT_TRUE(modules.CheckForModule("Map"));
    EXPECT_FALSE(modules.CheckForModule("a"));
}

TEST_F(ModuleManagerTest, ModulesLoadWhileOthersLoseTheirScenes) {
    for (const char* name : {"One", "Two", "Three"}) modules.LoadModule(name);
    // This scene isn't empty: SceneText gives it a root and a tree like the others. It's loaded as
    // the single scene while three modules are still on their way, and none of them may get lost.
    World::Instance().LoadSingle("Empty").Drop();
    modules.LoadModule("Four");
    app.Run(0.1);
    for (const char* name : {"One", "Two", "Three", "Four"}) EXPECT_TRUE(modules.Get(name)) << name;
    // The loading screen counts its shows. Four loads need four calls of Hide, and it stays
    // visible until the last.
    for (int shows = 4; shows > 0; --shows) {
        EXPECT_TRUE(loading.visible());
        loading.Hide();
    }
    EXPECT_FALSE(loading.visible());
}

TEST_F(ModuleManagerTest, WhenASceneCantBeLoadedThePlayerIsBackWhereHeWas) {
    Object& a = Add("a");
    Add("b");
    for (const char* scene : {"Missing", "Broken"}) {
        modules.LoadModule(scene);
        app.Run(0.1);
        EXPECT_FALSE(loading.visible()) << scene;
        EXPECT_TRUE(a.IsActive()) << scene;
        EXPECT_EQ(modules.focusedName(), "a") << scene;
    }
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("Missing must be added to list of scenes to build (in build settings).",
                            HasSubstr("\"Broken\" can't be read")));
    // The second load begins when the first has already taken the focus away, so the way back to a
    // must survive both failures.
    for (const char* scene : {"Broken", "Broken"}) modules.LoadModule(scene);
    app.Run(0.1);
    EXPECT_FALSE(loading.visible());
    EXPECT_EQ(modules.focusedName(), "a") << "after two at once";
    EXPECT_TRUE(a.IsActive());
    modules.LoadModule("");
    EXPECT_FALSE(loading.visible());
    EXPECT_EQ(modules.focusedName(), "a");

    // Without this root a load doesn't begin at all. There is no Run in between, so a must have
    // stayed active, not come back later.
    QRTModel::Instance().root = nullptr;
    modules.LoadModule("Map");
    EXPECT_FALSE(loading.visible());
    EXPECT_TRUE(a.IsActive());
}

TEST_F(ModuleManagerTest, AMistypedComponentOfAModuleIsNamedAndThePlayerIsBackWhereHeWas) {
    ShippedSheets shipped;
    shipped.AddText("shop/Shelf", R"({"name": "Shelf", "components": [{"type": "ShopRot"}]})");
    // Wall has no components of its own and takes Shelf as its template. The message must name
    // Shelf, where the mistyped name stands, and not Wall, which the scene mentions.
    shipped.AddText("shop/Wall", R"({"template": "shop/Shelf"})");
    const struct {
        const char* root;
        const char* fault;
    } cases[] = {
        {R"("components": [{"type": "ShopModle"}])", "its scene names the component \"ShopModle\""},
        {R"("template": "shop/Wall")", "the template shop/Shelf names the component \"ShopRot\""},
    };
    Object& a = Add("a");
    for (const auto& [root, fault] : cases) {
        shipped.AddText("scenes/Shop", Format(R"({{"objects": [{{"name": "Shop", {}}}]}})", root));
        modules.LoadModule("Shop");
        app.Run(0.1);
        EXPECT_FALSE(loading.visible());
        EXPECT_TRUE(a.IsActive());
        EXPECT_EQ(modules.focusedName(), "a");
        EXPECT_THAT(TakeLog(LogLevel::Error), Contains(Format("Shop can't start: {}, which doesn't exist", fault)));
    }
    // Further down it costs what it is on, not the module.
    shipped.AddText("scenes/Shop",
                    R"({"objects": [{"name": "Shop", "children": [{"name": "Till", "components": [{"type": "Til"}]}]}]})");
    // This root has no component, so it's focused without a TestModel to register it. The unknown
    // type on its child Till leaves no error in the log.
    modules.LoadModule("Shop");
    app.Run(0.1);
    EXPECT_EQ(modules.focusedName(), "Shop");
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());
}

TEST_F(ModuleManagerTest, OnlyTheMainCameraIsTouchedAfterAFocus) {
    std::vector<Camera*> cameras;
    // Both cameras have the same name and differ in their tag. Taking the focus switches off the
    // untagged one and spares "PreserveCamera", while the fixture's UI camera stays the main one.
    for (const char* tag : {"", "PreserveCamera"}) {
        Object& object = Object::New("Camera");
        object.SetTag(tag);
        cameras.push_back(&object.Add<Camera>());
        object.Add<EventCamera>();
    }
    Add("a");
    EXPECT_FALSE(cameras[0]->IsEnabled());
    EXPECT_TRUE(cameras[1]->IsEnabled());
    EXPECT_TRUE(EventCamera::Main()->GetCamera());
}

TEST_F(ModuleManagerTest, AFilmTakesTheTapsAlsoWhenAModuleLoadsBehindIt) {
    Files::Instance().SetBuiltIn(SOURCE_DIR "/assets");
    // The film starts first and the module takes the focus afterwards, which is the step that
    // switches cameras off in the test above. A tap must still find the film.
    Util::PlayVideo("videos/intro.mp4");
    Add("a");
    EXPECT_EQ(TouchEvents::Instance().At({5, 5})->object->Name(), "FullScreenVideo");
}

TEST_F(ModuleManagerTest, AModuleTakesTheObjectsOfItsScene) {
    const auto load = World::Instance().LoadAdditive("Town");
    app.Run(0.1);
    Object& root = Object::New("Root");
    // The root stands away from the origin to show that Tree still reports (1, 2, 3) after it has
    // been moved under it.
    root.SetPosition({0, 0, 5});
    LevelUtilities::GatherGameObjects(&root, "Town");
    ASSERT_TRUE(root.Child("Tree"));
    EXPECT_EQ(root.Child("Tree")->Position(), Vec3(1, 2, 3));
    EXPECT_THAT(load.Get()->Roots(), IsEmpty());
    // Drops earlier errors, so that the list below holds just one for each of the three refused
    // calls.
    TakeLog(LogLevel::Error);

    LevelUtilities::GatherGameObjects(nullptr, "Town");
    LevelUtilities::GatherGameObjects(&root, "");
    LevelUtilities::GatherGameObjects(&root, "Village");
    EXPECT_THAT(TakeLog(LogLevel::Error),
                ElementsAre("LevelUtilities - GatherGameObjects: Root gameobject for gathering cannot be null",
                            "LevelUtilities - GatherGameObjects: scene name cannot be null or empty",
                            "LevelUtilities - GatherGameObjects: invalid scene found for Village"));
}

}  // namespace
