/*
 * Turns pairs of name and text into values of typed members. ParseMembers takes the pairs in order
 * and hands each to Bind, which finds the member by name, looks its type up in kKinds and lets
 * that kind's reader write through the member's untyped pointer. Mistakes in the content come back
 * as messages, whereas a member whose type isn't in the table is a mistake in the program and
 * throws. Required members that no pair named are reported last.
 */
#include "game/adventure/arg_manager.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/text/text.h"

namespace game {

using engine::Format;

namespace {

enum class Reading { Done, NotOfThatForm, OutOfRange };

template <std::integral T>
Reading Read(std::string_view text, T& value) {
    const std::string trimmed = engine::text::Trim(text);
    std::string_view number = trimmed;
    // A plus is dropped because from_chars takes none. The sizes below are equal only if there was
    // none, so a minus is skipped in "-5", while "+-5" leaves "-5" and fails the check for digits.
    if (number.starts_with('+')) number.remove_prefix(1);
    const std::string_view digits = number.substr(number.size() == trimmed.size() && number.starts_with('-'));
    if (digits.empty() || !std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; }))
        return Reading::NotOfThatForm;
    // Only digits and perhaps a minus are left here, so an error means that the number doesn't
    // fit: 300 for a uint8_t. An unsigned type takes no minus, so -1 ends here too. On an error
    // from_chars leaves the value as it was.
    return std::from_chars(number.begin(), number.end(), value).ec == std::errc() ? Reading::Done : Reading::OutOfRange;
}

template <std::floating_point T>
Reading Read(std::string_view text, T& value) {
    const auto number = engine::text::ParseDouble(text);
    if (!number) return Reading::NotOfThatForm;
    // A finite double may become infinite as a float, as 1e39 does. That is out of range, while an
    // infinity that was read as such passes.
    if (std::isfinite(*number) && !std::isfinite(T(*number))) return Reading::OutOfRange;
    value = T(*number);
    return Reading::Done;
}

Reading Read(std::string_view text, bool& value) {
    const std::string word = engine::text::Lower(engine::text::Trim(text));
    if (word != "true" && word != "false") return Reading::NotOfThatForm;
    value = word == "true";
    return Reading::Done;
}

Reading Read(std::string_view text, std::string& value) {
    // Nothing is trimmed here, and reading can't fail.
    value = text;
    return Reading::Done;
}

/// What a setting may be.
struct Kind {
    const std::type_info& type;
    /// As authors of content know it.
    std::string_view name;
    // The pointer must be to an object of exactly this type, because the cast behind it isn't
    // checked.
    Reading (*read)(std::string_view text, void* value);
};

template <class T>
constexpr Kind KindOf(std::string_view name) {
    // The type picks the overload of Read. A bool is integral too, but the plain function is
    // preferred to the template.
    return {typeid(T), name, [](std::string_view text, void* value) { return Read(text, *static_cast<T*>(value)); }};
}

const std::array kKinds{KindOf<std::string>("String"), KindOf<bool>("Boolean"),    KindOf<int8_t>("SByte"),
                        KindOf<int16_t>("Int16"),      KindOf<int32_t>("Int32"),   KindOf<int64_t>("Int64"),
                        KindOf<uint8_t>("Byte"),       KindOf<uint16_t>("UInt16"), KindOf<uint32_t>("UInt32"),
                        KindOf<uint64_t>("UInt64"),    KindOf<float>("Single"),    KindOf<double>("Double")};

template <class... Types>
bool IsOneOf(const std::type_info& type) {
    return ((type == typeid(Types)) || ...);
}

}  // namespace

ArgManager& ArgManager::Instance() { return engine::Single<ArgManager>(); }

List<std::string> ArgManager::ParseMembers(const List<Member>& members, const List<Arg>& args) {
    List<std::string> errors;
    Set<std::string> names;
    for (const auto& [name, value] : args) {
        // The name counts as given even if its value turns out to be unreadable, so a required
        // setting with a bad value isn't also reported as undefined.
        if (!names.Add(name)) errors.push_back(name + " is defined more than once!!!");
        if (auto error = Bind(members, name, value)) errors.push_back(std::move(*error));
    }
    for (const Member& member : members)
        if (member.required && !names.Has(member.name))
            errors.push_back(Format("{} must be defined, but isn't", member.name));
    return errors;
}

std::optional<std::string> ArgManager::Bind(const List<Member>& members, const std::string& name,
                                            const std::optional<std::string>& value) {
    const auto member = std::ranges::find(members, name, &Member::name);
    if (member == members.end()) {
        engine::Log::Warning("{} is not a valid config name. Skipped", name);
        return std::nullopt;
    }
    const auto kind = std::ranges::find_if(kKinds, [&](const Kind& known) { return known.type == member->type; });
    if (kind == kKinds.end()) throw std::logic_error(name + " is of a type that no setting can be");
    // Only a string may come without a value, and it becomes empty. The error cases below can
    // therefore dereference the value: whatever reaches them has one.
    if (!value && kind->type != typeid(std::string)) return name + " error. Must specify a value";
    switch (kind->read(value.value_or(""), member->value)) {
        case Reading::NotOfThatForm:
            return Format("{} error: Cannot convert {} to {} Try: {}", name, *value, kind->name,
                          GetExamples(kind->type));
        case Reading::OutOfRange:
            return Format("{} error. {} cannot fit into {}", name, *value, kind->name);
        default:
            return std::nullopt;
    }
}

std::string ArgManager::GetExamples(const std::type_info& type) {
    if (SignedInteger(type)) return "a whole number, such as 0, -236, 128, 5000, etc...";
    if (UnsignedInteger(type)) return "a positive whole number, such as 0, 128, 5000, etc...";
    if (type == typeid(bool)) return "TRUE or FALSE";
    if (Real(type)) return "real numbers, such as 0, 2.5, -4.7, 1000.0, etc...";
    return "No Examples Found";
}

bool ArgManager::SignedInteger(const std::type_info& type) { return IsOneOf<int8_t, int16_t, int32_t, int64_t>(type); }
bool ArgManager::UnsignedInteger(const std::type_info& type) {
    return IsOneOf<uint8_t, uint16_t, uint32_t, uint64_t>(type);
}
bool ArgManager::Real(const std::type_info& type) { return IsOneOf<float, double>(type); }

}  // namespace game
