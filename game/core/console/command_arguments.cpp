/*
 * Puts the words of a command line into the fields of a record, which are described by type-erased
 * `Argument` entries. `FillArguments` orders the entries, checks their positions, and calls each
 * one's `read`, which leads back to the `ReadArgument` overloads, or to `ReadMember` for an enum.
 * Failed checks end in a `ShellArgException`; fields filled before that keep their new values.
 */
#include "game/core/console/command_arguments.h"

#include "engine/core/demangle.h"
#include "engine/text/number.h"
#include "game/core/console/shell_command.h"
#include "game/core/store/conversion.h"

namespace game::detail {

namespace {

// Writes only after a successful parse, so a field keeps its earlier value when the word doesn't
// convert.
template <class T>
bool Take(const std::optional<T>& read, T& value) {
    if (read) value = *read;
    return read.has_value();
}

[[noreturn]] void ThrowHelpfulException(const std::string& specificError, const std::string& command) {
    throw ShellCommand::ShellArgException("SHELL ARGPARSE ERROR: running command: " + command + "\n" + specificError);
}

}  // namespace

bool ReadArgument(const std::string& word, std::string& value) {
    value = word;
    return true;
}
bool ReadArgument(const std::string& word, int32_t& value) { return Take(engine::text::ParseInt(word), value); }
bool ReadArgument(const std::string& word, float& value) { return Take(engine::text::ParseFloat(word), value); }
bool ReadArgument(const std::string& word, bool& value) { return Take(ParseBool(word), value); }

std::optional<int64_t> ReadMember(const std::string& word, const engine::EnumInfo& info) {
    const std::optional<int64_t> number = engine::text::ParseLong(word);
    // For a word that isn't a number, `number` is empty and equals no member's number, so only a
    // name can match. A number that no member has is refused.
    for (const engine::EnumMember& member : info.members)
        if (member.name == word || member.number == number) return member.number;
    return std::nullopt;
}

void FillArguments(std::vector<Argument> arguments, const std::vector<std::string>& args) {
    // The name of the command is read from the first word, so there has to be one.
    if (args.empty()) ThrowHelpfulException("Can't empty string array", "unknown");
    const std::string& command = args[0];

    // Sorting puts neighbours side by side for the check: positions 1, 3 fail because of the gap,
    // and 1, 1 because of the duplicate.
    std::ranges::stable_sort(arguments, {}, &Argument::position);
    for (size_t i = 1; i < arguments.size(); ++i)
        if (arguments[i].position != arguments[i - 1].position + 1)
            ThrowHelpfulException(engine::Format("Arg object attributes have bad positional constraints. "
                                                 "They must be 1,2,3...n found: {} and {}",
                                                 arguments[i - 1].position, arguments[i].position),
                                  command);

    size_t i = 0;
    for (const Argument& argument : arguments) {
        // `i` is stepped before use, because word 0 is the command's name. With two arguments and
        // the words "cmd 5", the second step gives 2, which is past the end.
        if (++i >= args.size()) ThrowHelpfulException("SHELL ARGPARSE: Too few args supplied", command);
        if (!argument.read(args[i], argument.value))
            ThrowHelpfulException(engine::Format("Incompatible type for arg {} cannot convert \"{}\" to {}",
                                                 argument.name, args[i], engine::Demangle(argument.type->name())),
                                  command);
    }
    // `i` is now the last word used, or 0 for a record without arguments, where one extra word is
    // already too many.
    if (i + 1 < args.size()) ThrowHelpfulException("Too many args supplied", command);
}

}  // namespace game::detail
