#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"

/// Commands without a shell, in a registry of their own. The game's commands are those of `ConsoleService`.
namespace game::ConsoleCommands {

class CommandInterface {
public:
    virtual ~CommandInterface() = default;
    /// Its own name comes first.
    virtual void Execute(const List<std::string>& words) = 0;
};

class CommandLibrary {
public:
    using CommandClass = std::unique_ptr<CommandInterface> (*)();

    static CommandLibrary& Instance();

    /// Every field of the set's type that is a command, by the field's name.
    template <class Set>
    void Register() {
        engine::ForEachField<Set>([&]<class Field>(const Field& field) {
            using Type = typename Field::Type;
            if constexpr (std::derived_from<Type, CommandInterface>)
                Register(std::string(field.name),
                         [] -> std::unique_ptr<CommandInterface> { return std::make_unique<Type>(); });
        });
    }
    /// A name that is taken stays with its first command.
    void Register(const std::string& name, CommandClass command);
    /// What isn't registered does nothing.
    void Execute(std::string_view line);
    /// The names, one a line.
    std::string List() const;

private:
    Dictionary<std::string, CommandClass> commands_;
};

}  // namespace game::ConsoleCommands
