/*
 * Keeps a map from names to functions that make commands. Running a line looks up its first word
 * and makes a new object for that run, so a command carries no member state over to the next.
 */
#include "game/core/console/command_library.h"

#include "engine/core/instances.h"
#include "engine/text/text.h"

namespace game::ConsoleCommands {

CommandLibrary& CommandLibrary::Instance() { return engine::Single<CommandLibrary>(); }

void CommandLibrary::Register(const std::string& name, CommandClass command) {
    if (!commands_.Has(name)) commands_[name] = command;
}

void CommandLibrary::Execute(std::string_view line) {
    // Empty pieces are dropped, so doubled spaces add no words and a blank line leaves none.
    const auto words = engine::text::Split(line, " ", engine::text::Empty::Drop);
    if (words.empty()) return;
    if (const CommandClass* command = commands_.Find(words[0])) (*command)()->Execute(words);
}

std::string CommandLibrary::List() const {
    std::vector<std::string> names;
    for (const auto& [name, command] : commands_) names.push_back(name);
    return engine::text::Join(names, "\n");
}

}  // namespace game::ConsoleCommands
