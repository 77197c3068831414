/*
 * Turns console commands into calls on the adventure, the quests and the popups. AdvCommands pairs
 * each command word with a maker for its object, and Exec then gets the words of the line, with
 * the arguments starting at index 1. The models are fetched inside Exec, so a command works on
 * whatever adventure is current when it runs. A command that calls just one model method is an
 * alias of a template below and needs only that alias and a row in the table.
 */
#include "game/adventure/adv_commands.h"

#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/quest/quest_model.h"
#include "game/core/console/qrt_log.h"
#include "game/core/events/dispatcher.h"
#include "game/presentation/displays/place/skybox_view.h"
#include "game/ui/popups/popup_manager_service.h"

namespace game {

using engine::Field;
using engine::Log;

namespace {

using Args = std::vector<std::string>;

/// Calls an operation of the running adventure.
template <void (AdvModel::*Operation)()>
class ModelCommand : public ShellCommand {
    // The operation is part of the type, so each alias is a command class of its own and a method
    // with another signature doesn't compile.
    void Exec(const Args&) override { (AdvModel::Instance().*Operation)(); }
};

/// The same with "true" or "false".
template <void (AdvModel::*Operation)(bool)>
class ModelSwitchCommand : public ShellCommand {
    // Position 1 is the word after the command, so "touch_tag_enabled true" sets this to true. The
    // bool in the template's signature also picks the right one of the two QuitAdventure methods.
    struct MyArgs {
        bool on = false;
        static constexpr auto Fields() { return ListFields(Field("on", &MyArgs::on, {.position = 1})); }
    };
    void Exec(const Args& args) override { (AdvModel::Instance().*Operation)(ArgParse<MyArgs>(args).on); }
};

// Reports a fixed text as a fatal issue, though nothing has to be wrong with the adventure.
class TestLogFatalCommand : public ShellCommand {
    void Exec(const Args&) override {
        AdvModel::Instance().LogFatalIssue("Testing logFatal.  This is only a test.");
    }
};

class TestStartGoalCommand : public ShellCommand {
    void Exec(const Args& args) override { AdvModel::Instance().StartTestGoal(ArgParseWord(args)); }
};

using SkipCurrentGoalCommand = ModelCommand<&AdvModel::SkipCurrentGoal>;
using SkipCurrentScriptElementCommand = ModelCommand<&AdvModel::SkipCurrentElement>;
using ShowGoalId = ModelCommand<&AdvModel::ShowGoalID>;
using ShowEndAdventureUI = ModelCommand<&AdvModel::ShowEndAdventureUI>;
using QuitAdventureCommand = ModelSwitchCommand<&AdvModel::QuitAdventure>;
using FailCommand = ModelCommand<&AdvModel::QA_FailAdventure>;
using TouchTagEnable = ModelSwitchCommand<&AdvModel::EnableTouchTags>;
using TouchTagTranslate = ModelCommand<&AdvModel::ToggleTouchTagsTranslation>;

}  // namespace

// The words on the left are what scripts and testers type, so changing one breaks the lines that
// use it. The class names can change freely.
CommandTable AdvCommands() {
    return {{"testLogFatal", MakeCommand<TestLogFatalCommand>},
            {"goal", MakeCommand<TestStartGoalCommand>},
            {"skip_current_goal", MakeCommand<SkipCurrentGoalCommand>},
            {"skip_current_script_element", MakeCommand<SkipCurrentScriptElementCommand>},
            {"show_goal_id", MakeCommand<ShowGoalId>},
            {"advrewardpopup", MakeCommand<ShowEndAdventureUI>},
            {"quit_adventure", MakeCommand<QuitAdventureCommand>},
            {"adv_fail", MakeCommand<FailCommand>},
            {"touch_tag_enabled", MakeCommand<TouchTagEnable>},
            {"touch_tag_translate", MakeCommand<TouchTagTranslate>}};
}

void QuitCommand::Exec(const Args& args) {
    // A missing word, or one that is no truth value, counts as false and quits without a restart.
    // The size is tested first so that a missing word isn't read.
    AdvModel::Instance().QuitAdventure(args.size() > 1 && ParseBool(args[1]).value_or(false));
}

void UnlockPlayerCommand::Exec(const Args&) {
    // The screen is taken away before the event, so listeners that act on MODEL_READY come after
    // it.
    AdvModel::Instance().RemoveLoadingScreen();
    Dispatcher::Instance().Dispatch(AdvEvent::MODEL_READY);
}

void SpreadsheetCommand::Exec(const Args& args) {
    // Stays empty when no word can be parsed, and goes to the model like that; the exception ends
    // here, so a plain command still downloads.
    std::string sheet;
    try {
        sheet = ArgParseWord(args);
    } catch (const ShellArgException&) {
        Log::Warning("SpreadsheetCommand could not parse the sheet passed, defaulting to the instance sheet");
    }
    AdvModel::Instance().DownloadSpreadsheet(sheet);
}

void SkyboxChangeCommand::Exec(const Args&) {
    const auto& skybox = AdvModel::Instance().skybox();
    // No skybox and one that isn't ready yet get the same warning. The test for null has to stay
    // first.
    if (!skybox || !skybox->Ready()) return Log::Warning("Skybox not ready.");
    SkyboxView::Show(*skybox);
}

void GoToActivityFromQuestCommand::Exec(const Args& args) { QuestModel::Instance().GoToActivity(ArgParseWord(args)); }
void ClosePopupCommand::Exec(const Args&) { PopupManagerService::Instance().closePopup(); }

}  // namespace game
