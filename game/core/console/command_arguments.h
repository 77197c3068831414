#pragma once

#include "engine/core/fields.h"

namespace game::detail {

/// A field of an argument record, and how a word of the line gets into it.
struct Argument {
    int position;
    std::string_view name;
    const std::type_info* type;
    void* value;
    /// False when the word doesn't convert.
    bool (*read)(const std::string& word, void* value);
};

bool ReadArgument(const std::string& word, std::string& value);
bool ReadArgument(const std::string& word, int32_t& value);
bool ReadArgument(const std::string& word, float& value);
bool ReadArgument(const std::string& word, bool& value);
/// The number of the member that has exactly this name, or this number.
std::optional<int64_t> ReadMember(const std::string& word, const engine::EnumInfo& info);

template <class T>
bool ReadArgumentAs(const std::string& word, void* value) {
    T& to = *static_cast<T*>(value);
    if constexpr (std::is_enum_v<T>) {
        const auto number = ReadMember(word, engine::EnumInfoOf<T>());
        if (number) to = T(*number);
        return number.has_value();
    } else {
        return ReadArgument(word, to);
    }
}

/// The record's fields that have a position, in any order.
template <class T>
std::vector<Argument> ArgumentsOf(T& record) {
    std::vector<Argument> arguments;
    engine::ForEachField<T>([&](const auto& field) {
        using Type = typename std::remove_cvref_t<decltype(field)>::Type;
        if (field.marks.position > 0)
            arguments.push_back(
                {field.marks.position, field.name, &typeid(Type), &field.In(record), &ReadArgumentAs<Type>});
    });
    return arguments;
}

/// Throws `ShellCommand::ShellArgException`.
void FillArguments(std::vector<Argument> arguments, const std::vector<std::string>& args);

}  // namespace game::detail
