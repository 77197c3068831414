/*
 * Keeps one map from names to commands of four kinds and runs them by name. `Begin` hands this
 * registry to the shell executer. `Execute` finds the entry, copies it, and picks the way to run
 * it by the kind that the variant holds.
 */
#include "game/core/console/console_service.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/core/console/shell_executer.h"
#include "game/core/events/dispatcher.h"

namespace game {

ConsoleService& ConsoleService::Instance() { return engine::Single<ConsoleService>(); }
void ConsoleService::Begin() { ShellExecuter::Instance().SetConsole(*this); }

void ConsoleService::Register(std::string_view name, Command command) {
    // With a name that is taken, try_emplace leaves the old entry alone and returns false in
    // `second`.
    if (!commands_.try_emplace(std::string(name), std::move(command)).second)
        engine::Log::Error("Command {} already registered", name);
}

void ConsoleService::UnRegister(std::string_view name) {
    // The map's std::less<> lets find take the string_view as it is, without building a
    // std::string.
    const auto found = commands_.find(name);
    if (found == commands_.end())
        engine::Log::Error("Trying to remove command that does not exist: {}", name);
    else
        commands_.erase(found);
}

void ConsoleService::Execute(std::string_view name, const std::vector<std::string>& words,
                             const std::shared_ptr<Shell>& shell) {
    if (name.empty()) {
        engine::Log::Warning("Empty or null command");
        return;
    }
    const auto found = commands_.find(name);
    if (found == commands_.end()) {
        engine::Log::Error("{}: command not found", name);
        return;
    }
    // A copy: a command may take itself out of the registry.
    const Command command = found->second;
    // What a command throws ends here and is logged under the command's name, so the caller goes
    // on.
    engine::Guarded(name, [&] {
        // The payload depends on the shell: with one, listeners get a `ShellCommandArgs`, without
        // one the bare words, so they must be ready for both.
        if (const auto* event = std::get_if<std::string>(&command))
            Dispatcher::Instance().Dispatch(
                *event, shell ? engine::Value(std::make_shared<ShellCommandArgs>(shell, words)) : Share(words));
        else if (const auto* make = std::get_if<CommandClass>(&command))
            (*make)()->Exec(shell, words);
        else if (const auto* withArgs = std::get_if<CommandFunctions::WithArgs>(&command))
            (*withArgs)(words);
        else
            std::get<CommandFunctions::NoArgs>(command)();
    });
}

std::vector<std::string> ConsoleService::AvailableCommands() const {
    std::vector<std::string> names;
    for (const auto& [name, command] : commands_) names.push_back(name);
    // The map orders names by their bytes, which puts "Z" before "a", so they are sorted again by
    // the text comparison. Names that it finds equal stay in the map's order.
    std::ranges::stable_sort(names, [](const auto& a, const auto& b) { return engine::text::Compare(a, b) < 0; });
    return names;
}

std::string ConsoleService::List() const { return engine::text::Join(AvailableCommands(), "\n"); }

}  // namespace game
