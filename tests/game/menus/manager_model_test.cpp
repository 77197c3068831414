/*
 * Checks which menus are open after calls to the model, console commands, clicks, keys and changes
 * of module. The model's flags are the common ground: a command or button changes them, and the
 * tests read them back there or as global values. Tests that use commands or buttons call Open
 * first, since the scene brings both; the others work on the model alone. Modules matter too, as
 * gaining or losing one closes menus.
 */
#include "game/menus/manager_model.h"

#include "game/menus/manager_config_model.h"
#include "game/services/account/account.h"
#include "tests/game/menus/menus_support.h"

using namespace engine;
using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST_F(MenusTest, TheGameMenuComesAndGoesWithItsButtonsAndClosesTheLearnedWords) {
    for (const bool visible : {true, false}) {
        // Set anew in each round, because the toggle closes the learned words both when the game
        // menu comes and when it goes.
        menus.showDictionaryMenu = true;
        menus.ToggleGameMenu(visible);
        EXPECT_FALSE(menus.showDictionaryMenu);
        EXPECT_EQ(menus.showGameMenu, visible);
        EXPECT_EQ(menus.showExitButton, visible);
        EXPECT_EQ(menus.showOptionButton, visible);
        EXPECT_EQ(menus.showResources, visible);
        EXPECT_EQ(menus.showInvButton, visible);
    }
    menus.ToggleGameMenu(true);
    menus.SetSettingsMenuVisibility(true);
    EXPECT_TRUE(menus.showSettingsMenu);
    EXPECT_FALSE(menus.showGameMenu || menus.showExitButton);
}

TEST_F(MenusTest, CommandsOpenTheMenus) {
    Open();
    // The lines of one text run in order. After 3 the panel ignores the 0 and stays open, and it
    // takes the 2 below to close it.
    Command("toggle_inventory 3\ntoggle_inventory 0");
    EXPECT_TRUE(menus.showInventoryPanel()) << "it is locked";
    Command("toggle_inventory 2");
    EXPECT_FALSE(menus.showInventoryPanel());

    Command("show_profile_menu");
    EXPECT_TRUE(menus.showProfileMenu);
    Command("show_profile_menu maybe");
    EXPECT_FALSE(menus.showProfileMenu) << "what is no truth value toggles";
    // The same value twice leaves the menu open, so a readable truth value sets the flag and
    // doesn't toggle it.
    Command("show_profile_menu true\nshow_profile_menu true");
    EXPECT_TRUE(menus.showProfileMenu);
    // Emptied so that the report looked for below can come only from toggling the game menu while
    // the profile is open.
    Reports::Instance().all.clear();
    menus.ToggleGameMenu(true);
    EXPECT_THAT(Reports::Instance().all, Contains("ProfileMenu")) << "it is seen again";
    menus.ToggleGameMenu(false);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty());

    // This command needs its argument: without one it logs an error and leaves the flag alone,
    // where others might toggle.
    Command("open_account_menu");
    EXPECT_FALSE(menus.showSettingsMenu);
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Too few args")));
    Command("ee");
    EXPECT_THAT(TakeLog(LogLevel::Error), Contains(HasSubstr("Usage: ee [expression]")));
}

TEST_F(MenusTest, TheIntroPlaysWhateverTheCaseOfTheLanguage) {
    globals.Set("env.playIntro", true);
    for (const auto& [language, plays] : {std::pair{"spanish", true}, {"Portuguese", true}, {"french", false}}) {
        // Cleared in each round, or French would seem to have played the film of the language
        // before it.
        globals.Set(Prefs::introWatched, false);
        globals.Set(Prefs::nativeLanguage, language);
        menus.PlayIntro();
        EXPECT_EQ(globals.Get<bool>(Prefs::introWatched), plays) << language;
    }
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty()) << "each has its film";
}

TEST_F(MenusTest, AResetTakesTheSceneAndItsCommandsAwayAndTheNextOneStartsAgain) {
    Open();
    // A Ref turns false when its object is destroyed, so it can be held across the reset to see
    // the scene go.
    const Ref<Object> first = menus.context();
    dispatcher.Dispatch(BramblewickEvent::RESTART);
    app.Run(0.1);
    EXPECT_FALSE(first);
    Command("toggle_game_menu true");
    EXPECT_FALSE(menus.showGameMenu);
    Open();
    ASSERT_TRUE(menus.context());
    Command("toggle_game_menu true");
    EXPECT_TRUE(menus.showGameMenu);
}

// For each menu two things are tried: it closes together with the lexicon when Adventure arrives,
// and it closes again when Adventure is removed.
TEST_F(MenusTest, WhatIsOpenGoesWithItsModuleAndWhatOpensOnArrivalStays) {
    using Flags = Vars::UI::Menu;
    // The fixture hides the Open of its base class, so the map has to be opened by its full name
    // before the menus.
    MapTest::Open();
    Open();
    for (const auto& [command, flag] : {std::pair{"open_account_menu true", Flags::SETTINGS_MENU_VISIBLE},
                                        {"show_profile_menu true", Flags::PROFILE_MENU_VISIBLE},
                                        {"show_dictionary true", Flags::DICTIONARY_VISIBLE},
                                        {"toggle_game_menu true", Flags::GAME_MENU_VISIBLE},
                                        {"toggle_inventory 1", Flags::INV_PANEL_VISIBLE},
                                        {"show_sign_in", Account::SHOW_UI}}) {
        Command("show_lexicon true");
        Command(command);
        EXPECT_TRUE(globals.Get<bool>(flag)) << command;
        modules.LoseFocus();
        modules.Add("Adventure", Object::New("adventure"), {}, {}, {});
        EXPECT_FALSE(globals.Get<bool>(flag) || menus.showLexiconMenu) << command;
        Command(command);
        // With the prefix the lexicon is meant for the map, to which the removal leads back. It
        // must outlive that change, while the menu opened inside Adventure goes.
        Command("map:show_lexicon true");
        modules.Remove("Adventure");
        EXPECT_FALSE(globals.Get<bool>(flag)) << command;
        EXPECT_TRUE(menus.showLexiconMenu) << command;
    }
}

TEST_F(MenusTest, TheMenuButtonOpensAndEscapeGoesBack) {
    Open();
    Click(Menu("Hud/Menu/Button"));
    EXPECT_TRUE(menus.showGameMenu);
    // Gives the menu time to come up before one of its buttons is clicked.
    app.Run(0.5);
    Click(Part("GameMenu", "Settings"));
    EXPECT_TRUE(menus.showSettingsMenu);
    EXPECT_FALSE(menus.showGameMenu);
    app.Run(0.5);
    Key(Key::Escape);
    EXPECT_FALSE(menus.showSettingsMenu);
    EXPECT_THAT(TakeLog(LogLevel::Error), IsEmpty()) << "no flag is set while it tells its listeners";
}

TEST_F(MenusTest, EscapeClosesTheMenuAlsoWhereThereIsAWayOut) {
    Open();
    // With this on, the menu shows a door out of the activity as well. Escape must still close the
    // menu and take the door with it.
    ManagerConfigModel::Instance().enableExitButton = true;
    Click(Menu("Hud/Menu/Button"));
    app.Run(0.5);
    ASSERT_TRUE(menus.showGameMenu && menus.showExitButton);
    EXPECT_TRUE(Menu("Hud/Exit/Button").IsActive());
    Key(Key::Escape);
    EXPECT_FALSE(menus.showGameMenu);
    EXPECT_FALSE(menus.showExitButton);
}

TEST_F(MenusTest, TheLastModuleStays) {
    Open();
    int quits = 0;
    for (const char* name : {"Map", "Adventure"}) {
        // The name is copied into the callback because the loop variable is gone by the time it
        // runs; the counter outlives it and is held by reference.
        const auto quit = Callback<void()>::Of([&, name] { ++quits, modules.Remove(name); });
        modules.Add(name, Object::New(name), quit, {}, {});
    }
    modules.Focus("Adventure");
    Command("quit_current_module");
    Command("quit_current_module");
    // The first command removes Adventure and the focus falls to the map. The second finds just
    // one module left and must not call its callback.
    EXPECT_EQ(quits, 1);
    EXPECT_EQ(modules.focusedName(), "Map");
}

TEST_F(MenusTest, TheWayBackToTheMapStandsBesideTheDoorAndDoesTheSame) {
    Open();
    ManagerConfigModel::Instance().enableExitButton = true;
    // Stands for something the map opens on arrival, so the test can tell whether it survives the
    // closing of the game menu.
    const auto welcome = Callback<void()>::Of([&] { menus.showDictionaryMenu = true; });
    modules.Add("Map", Object::New("Map"), {}, welcome, {});
    Object &way = Menu("Hud/Option/Place/Button"), &door = Menu("Hud/Exit/Button");
    menus.ToggleGameMenu(true);
    app.Step();
    EXPECT_FALSE(way.IsActive()) << "the map is here";
    menus.ToggleGameMenu(false);
    // The button needs both the adventure and the open menu, so this value alone must not bring it
    // up.
    globals.Set("runtime.adv.in_adventure", true);
    EXPECT_FALSE(way.IsActive()) << "the menu is closed";
    for (Object* button : {&way, &door}) {
        // Both buttons end in this callback. It removes the module, so Adventure is added afresh
        // in each round.
        const auto quit = Callback<void()>::Of([this] { modules.Remove("Adventure"); });
        modules.Add("Adventure", Object::New("Adventure"), quit, {}, {});
        modules.Focus("Adventure");
        menus.ToggleGameMenu(true);
        EXPECT_TRUE(way.IsActive() && door.IsActive());
        Click(*button);
        EXPECT_EQ(modules.focusedName(), "Map");
        EXPECT_FALSE(menus.showGameMenu);
        // Closing the game menu also closes the learned words, so it has to happen before the map
        // is welcomed back, or what the map opened would be lost.
        EXPECT_TRUE(menus.showDictionaryMenu) << "the map has opened it";
    }
}

TEST_F(MenusTest, OnlyAnActivityCanBeLeft) {
    Open();
    // Held across the change of the setting, as the button must follow it without a frame being
    // run.
    const auto* exit = Menu("Hud/Exit/Button").Get<Button>();
    EXPECT_FALSE(exit->IsEnabled());
    ManagerConfigModel::Instance().enableExitButton = true;
    EXPECT_TRUE(exit->IsEnabled());
}

}  // namespace
