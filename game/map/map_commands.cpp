/*
 * Turns the map's console words into calls on `MapModel` and, for a few, on the game's
 * configuration. Each command gets a list that begins with its own word, so its parameters count
 * from position 1. It hands them on and leaves most checks of the ids to the model. `MapCommands`
 * ties the words to the commands; the model registers that table when it starts and takes it back
 * when it quits.
 */
#include "game/map/map_commands.h"

#include "engine/core/log.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/conversion.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"

namespace game {

using engine::Field;
using engine::Log;

namespace {

using Args = std::vector<std::string>;

MapModel& Map() { return MapModel::Instance(); }

class DevLoadAdventureSpreadsheetCommand : public ShellCommand {
    void Exec(const Args& args) override {
        // The usage text below names `args[0]`, so an empty list has to leave before it.
        if (args.empty())
            return Log::Error("Must provide args to TARN.QRT.Bram.Map.DevLoadAdventureSpreadsheetCommand");
        if (args.size() < 2)
            return Log::Error("Incorrect number of args\nUsage: {} [spreadsheet hash] [isMale]", args[0]);
        // What is no truth value fails the command.
        struct MyArgs {
            bool isMale = true;
            static constexpr auto Fields() {
                return ListFields(Field("isMale", &MyArgs::isMale, {.position = 1}));
            }
        };
        // With only the word and the sheet it stays true. A third entry is parsed together with
        // the word alone: {word, sheet, false} becomes {word, false}, which puts `false` at
        // position 1, where `MyArgs` looks for it.
        const bool isMale = args.size() < 3 || ArgParse<MyArgs>({args[0], args[2]}).isMale;
        Map().LoadAdventureSpreadsheet(args[1], isMale);
    }
};

// The flag comes first on the line and the activity second, the other way round from the
// parameters of `MapModel::Advance`. It isn't retained, so it ends while the move still runs.
class AdvanceCommand : public ShellCommand {
    struct MyArgs {
        bool pronunciation = false;
        std::string prev_adv;
        static constexpr auto Fields() {
            return ListFields(Field("pronunciation", &MyArgs::pronunciation, {.position = 1}),
                              Field("prev_adv", &MyArgs::prev_adv, {.position = 2}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        Map().Advance(myArgs.prev_adv, myArgs.pronunciation);
    }
};

// The model first brings up the page that has the activity, then sends `FOCUS` if `tween` is true
// and `FOCUS_INSTANT` if not.
class FocusCommand : public ShellCommand {
    struct MyArgs {
        std::string adv;
        bool tween = false;
        static constexpr auto Fields() {
            return ListFields(Field("adv", &MyArgs::adv, {.position = 1}),
                              Field("tween", &MyArgs::tween, {.position = 2}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        Map().FocusAdventure(myArgs.adv, myArgs.tween);
    }
};

// Both ids go on unchecked, and the page that is up stays.
class TransitionCommand : public ShellCommand {
    struct MyArgs {
        std::string prev_adv, next_adv;
        static constexpr auto Fields() {
            return ListFields(Field("prev_adv", &MyArgs::prev_adv, {.position = 1}),
                              Field("next_adv", &MyArgs::next_adv, {.position = 2}));
        }
    };
    void Exec(const Args& args) override {
        const auto myArgs = ArgParse<MyArgs>(args);
        Map().TransitionBetweenAdventures(myArgs.prev_adv, myArgs.next_adv);
    }
};

/// Goes on until the page has gone.
template <void (MapModel::*Show)(const std::string&, const MapModel::Action&)>
class PageCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const std::string activity = ArgParseWord(args);
        // Retained before the page is asked for: with an unknown activity the model calls back at
        // once, and that release has to find the command already held.
        Retain();
        (Map().*Show)(activity, BindRelease());
    }
};
using ConfirmPopupCommand = PageCommand<&MapModel::ShowAdventurePlayConfirm>;
using ConfirmPronunciationCommand = PageCommand<&MapModel::ShowPronunciationPlayConfirm>;
using ComingSoonPopupCommand = PageCommand<&MapModel::ShowAdventureComingSoon>;

// Takes one word, the activity, and ends when the method returns. Another command of this kind
// needs just an alias and a line in the table.
template <void (MapModel::*Operation)(const std::string&)>
class ActivityCommand : public ShellCommand {
    void Exec(const Args& args) override { (Map().*Operation)(ArgParseWord(args)); }
};
using SelectAdventureCommand = ActivityCommand<&MapModel::SelectAdventure>;
using SelectPronunciationCommand = ActivityCommand<&MapModel::SelectPronunciation>;
using StartPronunciationCommand = ActivityCommand<&MapModel::LaunchPronunciation>;

/// Without a way of playing that was chosen before, it is the one of the place's page.
class StartAdventureCommand : public ShellCommand {
    void Exec(const Args& args) override {
        const std::string adventure = ArgParseWord(args);
        // The one that runs may be this one, and keeps its own.
        const auto* activity = ObjectivesModel::Instance().activities.Find(adventure);
        // `ACCURACY` is set only where nothing stands in the way of the activity's module and no
        // way of playing is active, so an earlier choice stays.
        if (activity && ModuleManagerService::Instance().InTheWayOf((*activity)->module).empty())
            if (ActivityState state(*activity); !state.IsModActive())
                state.SetActiveMod(std::string(ActivityState::ACCURACY));
        // Called in each case: the model itself turns down an adventure that is unknown,
        // unavailable or blocked, and logs why.
        Map().LaunchAdventure(adventure);
    }
};

// For methods without parameters; whatever follows the word is ignored.
template <void (MapModel::*Operation)()>
class PlainCommand : public ShellCommand {
    void Exec(const Args&) override { (Map().*Operation)(); }
};
using FigureOutHighlightCommand = PlainCommand<&MapModel::UpdateHighlight>;
using SkillUpCommand = PlainCommand<&MapModel::IncrementSkillLevel>;
using SkillDownCommand = PlainCommand<&MapModel::DecrementSkillLevel>;

// Ends at once the music that `MapModel::Start` would otherwise stop after ten seconds.
class StopMusicCommand : public ShellCommand {
    void Exec(const Args&) override { GameConfigModel::Instance().StopMusic(); }
};

}  // namespace

// Built anew on each call. `MapModel::Start` registers one copy and `Quit` unregisters another, so
// the names must not depend on anything that changes in between.
CommandTable MapCommands() {
    return {{"load_adventure_spreadsheet", MakeCommand<DevLoadAdventureSpreadsheetCommand>},
            {"map_advance", MakeCommand<AdvanceCommand>},
            {"map_focus", MakeCommand<FocusCommand>},
            {"map_confirm", MakeCommand<ConfirmPopupCommand>},
            {"map_pronun", MakeCommand<ConfirmPronunciationCommand>},
            {"map_transition", MakeCommand<TransitionCommand>},
            {"map_start_adv", MakeCommand<StartAdventureCommand>},
            {"map_highlight", MakeCommand<FigureOutHighlightCommand>},
            {"map_skill_up", MakeCommand<SkillUpCommand>},
            {"map_skill_down", MakeCommand<SkillDownCommand>},
            {"map_coming_soon", MakeCommand<ComingSoonPopupCommand>},
            {"map_select", MakeCommand<SelectAdventureCommand>},
            {"map_select_pronun", MakeCommand<SelectPronunciationCommand>},
            {"stop_music", MakeCommand<StopMusicCommand>},
            {"start_pronun", MakeCommand<StartPronunciationCommand>}};
}

// This one and the next do nothing at the last and the first objective of the skill level.
void MapNextCommand::Exec(const Args&) { Map().NextObjective(); }
void MapPrevCommand::Exec(const Args&) { Map().PreviousObjective(); }
void MapQuitCommand::Exec(const Args&) { Map().Quit(); }
// Goes back to the first objective of the current skill level.
void ChangeDifficultyCommand::Exec(const Args&) { Map().ChangeDifficulty(GameConfigModel::Instance().skillLevel()); }

}  // namespace game
