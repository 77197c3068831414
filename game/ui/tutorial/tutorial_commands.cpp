/*
 * Connects the names of the tutorial's console commands with the methods that carry them out. A
 * line's words reach the command's Exec, which passes them to TutorialService, or to TutorialModel
 * for quitting. Commands made from ScriptCommand leave the reading of their words to the service,
 * while the others read or ignore them here.
 */
#include "game/ui/tutorial/tutorial_commands.h"

#include "game/ui/tutorial/tutorial_model.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

namespace {

/// Hands the words of its line to the service.
template <void (TutorialService::*Operation)(const TutorialService::Args&)>
class ScriptCommand : public ShellCommand {
    // The service is fetched at each call, so the command holds no state.
    void Exec(const std::vector<std::string>& args) override { (TutorialService::Instance().*Operation)(args); }
};

// The method is fixed by the type, so the table can name a command by its class alone.
class ArrowCommand : public ScriptCommand<&TutorialService::Arrow> {};
class TextCommand : public ScriptCommand<&TutorialService::Text> {};
class ModalCommand : public ScriptCommand<&TutorialService::Modal> {};
class ClearCommand : public ScriptCommand<&TutorialService::Clear> {};
class ParticlesCommand : public ScriptCommand<&TutorialService::Particles> {};
class ClearOnPressCommand : public ScriptCommand<&TutorialService::ClearOnPress> {};
class ShowMenuCommand : public ScriptCommand<&TutorialService::ShowMenu> {};
class HideMenuCommand : public ScriptCommand<&TutorialService::HideMenu> {};

class BlockInput : public ShellCommand {
    struct MyArgs {
        bool block = false;
        static constexpr auto Fields() { return ListFields(engine::Field("block", &MyArgs::block, {.position = 1})); }
    };
    // SetBlockClicks takes a bool, so the words are parsed here first.
    void Exec(const std::vector<std::string>& args) override {
        TutorialService::Instance().SetBlockClicks(ArgParse<MyArgs>(args).block);
    }
};

}  // namespace

// The names are what content writes, so renaming one breaks the lines that use it.
// ButtonPressCommand and TutorialQuitCommand aren't in this table.
CommandTable TutorialCommands() {
    return {{"tut_arrow", MakeCommand<ArrowCommand>},
            {"tut_text", MakeCommand<TextCommand>},
            {"tut_modal", MakeCommand<ModalCommand>},
            {"tut_clear", MakeCommand<ClearCommand>},
            {"tut_particles", MakeCommand<ParticlesCommand>},
            {"tut_block_input", MakeCommand<BlockInput>},
            {"tut_clear_on_press", MakeCommand<ClearOnPressCommand>},
            {"show_menu", MakeCommand<ShowMenuCommand>},
            {"hide_menu", MakeCommand<HideMenuCommand>}};
}

void ButtonPressCommand::Exec(const std::vector<std::string>& args) {
    // The service gets a single word here instead of the whole list.
    TutorialService::Instance().ButtonPress(ArgParseWord(args));
}

// Goes to the model, not the service, and ignores its words.
void TutorialQuitCommand::Exec(const std::vector<std::string>&) { TutorialModel::Instance().Quit(); }

}  // namespace game
