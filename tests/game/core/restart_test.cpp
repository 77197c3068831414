/*
 * Plays a small game in a child process, kills it without a chance to tidy up, and starts the same
 * game again in the test's own process. StartGame is used for both runs: it loads the save, binds
 * the saved keys, loads the sheets and opens the town. What the second run finds can therefore
 * come only from the files in the shared folder or from the start itself.
 */
#include <csignal>
#include <thread>

#include "engine/core/main_queue.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/modules/preserve.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/composite_evaluator.h"
#include "game/core/store/globals_jsonx.h"
#include "game/core/store/globals_tsv.h"
#include "game/core/store/redirect.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

using WordCounts = Dictionary<std::string, int>;

class TownModel : public Component {
protected:
    // The module registers itself and hides the loading screen once its object starts; the last
    // two checks of the test depend on this.
    void Start() override {
        ModuleManagerService::Instance().Add("Town", object(), {}, {}, {});
        LoadingService::Instance().Hide();
    }
};

std::optional<std::string> TownScene(const std::string& name) {
    if (name != "Town") return std::nullopt;
    return R"({"objects": [{"name": "Town", "keep": true, "components": [{"type": "TownModel"}]}]})";
}

class BuyCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override {
        Globals& globals = Globals::Instance();
        const int price = globals.Get<int>("sheet.shop." + args.at(1) + ".price");
        globals.Set("progress.coins", globals.Get<int>("progress.coins") - price);
        const auto words = globals.Get<WordCounts>("progress.words.dict");
        // A word not yet counted starts at 0. The dictionary is edited in place, so it has to be
        // set again for the binding to save it.
        ++(*words)[args[1]];
        globals.Set("progress.words.dict", words);
        // Keeps the command open for half a second, so the second purchase in the queue waits for
        // the first. Both fit easily into the five seconds that the game runs.
        Retain();
        EventTimerService::RunOnce(BindRelease(), 0.5);
    }
};

Value IsPoor() { return Globals::Instance().Get<int>("progress.coins") < 5; }
// Points the text shown at the column of the chosen language, so es leads to "Hola".
void FollowLanguage(const std::string& code) {
    Redirect::Create("sheet.strings.hello." + code, "sheet.strings.hello.text");
}

/// A game in which one can buy things with saved coins, in a saved language.
void StartGame() {
    Clock::Instance().SetWallClock(DateTime::From({.year = 2024}));
    PersistenceModel& save = PersistenceModel::main();
    // The save has to be loaded before the keys are bound, or Persist would find nothing saved and
    // take the defaults.
    save.kickOff(false);
    // The game makes no explicit call to save; this timer gives the model its turns to write while
    // the app runs.
    EventTimerService::Add(Bind<&PersistenceModel::update>(&save), 1, 1);
    for (const auto& [key, value] : std::vector<std::pair<const char*, Value>>{
             {"progress.coins", 10}, {"progress.words.dict", nullptr}, {"prefs.language", "en"}})
        PersistenceShim::Instance().Persist(key, value);

    GlobalsTSV::LoadTSV("sheet.strings", "id\ten\tes\ntext\ttext\ttext\nhello\tHello\tHola");
    GlobalsJSONX::LoadJSON("sheet", R"({"shop": [{"id": "tea", "price": 3}]})");
    // In the second run nobody changes the language, so "Hola" depends on this listener being told
    // the value that Persist has restored.
    Globals::Instance().AddListener("prefs.language", Bind<&FollowLanguage>());
    // Worked out again when the coins change: 10 - 3 - 3 leaves 4, which is below 5.
    CompositeEvaluator::Create("runtime.is_poor", Bind<&IsPoor>(), {"progress.coins"});

    ConsoleRegisterService::Instance().RegisterAll({{"buy", MakeCommand<BuyCommand>}});
    ComponentTypes::Register<TownModel>("TownModel");
    World::Instance().AddSource(Bind<&TownScene>());
    Object::New("_Loader_Root").Add<Preserve>();
    ModuleManagerService::Instance().LoadModule("Town");
}

using RestartDeathTest = GameTest;

TEST_F(RestartDeathTest, AGameThatWasKilledIsFoundAsItWas) {
    // The game to be killed is another process, which shares nothing but the folder.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    constexpr const char* kFolder = "RESTART_TEST_FOLDER";
    // In the threadsafe style the child starts the test program anew and runs this test from its
    // top, with a folder of its own. The final 0 keeps the existing variable, so the child still
    // sees the parent's folder.
    setenv(kFolder, folder.Path().c_str(), 0);
    EXPECT_EXIT(
        {
            Files::Instance().SetPersistent(getenv(kFolder));
            StartGame();
            globals.Set("prefs.language", "es");
            Shell::New()->Queue("buy tea\nbuy tea");
            app.Run(5);
            while (Workers::IsBusy()) std::this_thread::yield();
            raise(SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");
    unsetenv(kFolder);

    // The statement above ran only in the child, so this is the first start in this process.
    StartGame();
    app.Run(0.1);
    // Two teas at 3 coins each were paid from the default 10.
    EXPECT_EQ(globals.Get<int>("progress.coins"), 4);
    EXPECT_EQ(*globals.Get<WordCounts>("progress.words.dict"), (WordCounts{{"tea", 2}}));
    EXPECT_TRUE(globals.Get<bool>("runtime.is_poor"));
    EXPECT_EQ(globals.Get<std::string>("sheet.strings.hello.text"), "Hola");
    EXPECT_EQ(ModuleManagerService::Instance().focusedName(), "Town");
    EXPECT_FALSE(LoadingService::Instance().visible());
}

}  // namespace
