/*
 * Converts a store value to the kind that a reader asks for, behind the Convert template. Each
 * overload tests which kind the value holds and writes to a target that Convert has already set to
 * its default. Numbers go over directly, while dates and enumerations take the way through the
 * value's text. What doesn't convert ends as the default instead of an error.
 */
#include "game/core/store/conversion.h"

#include <cmath>

#include "engine/core/demangle.h"
#include "engine/core/format.h"
#include "engine/scene/object.h"
#include "engine/text/number.h"
#include "engine/text/text.h"

namespace game {

// The text "1" gives none here, while BoolConverter reads it as true.
std::optional<bool> ParseBool(std::string_view text) {
    const std::string word = engine::text::Lower(engine::text::Trim(text));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}

namespace detail {

using engine::DateTime;
using engine::Value;
namespace text = engine::text;

namespace {

/// None for what has no text form.
std::optional<std::string> TextOf(const Value& value) {
    if (const auto* held = value.If<std::string>()) return *held;
    if (const auto* flag = value.If<bool>()) return *flag ? "True" : "False";
    if (const auto* unit = value.If<char16_t>()) return text::ToUtf8(char32_t(*unit));
    if (const auto* number = value.If<int32_t>()) return text::FromNumber(*number);
    if (const auto* number = value.If<int64_t>()) return text::FromNumber(*number);
    if (const auto* number = value.If<float>()) return text::FromNumber(*number);
    if (const auto* number = value.If<double>()) return text::FromNumber(*number);
    if (const auto* date = value.If<DateTime>()) return date->ToText();
    if (const auto* member = value.If<Value::Enum>()) {
        const std::string_view name = member->info->NameOf(member->number);
        // A number without a member name is written in digits, which ConvertToEnum can read back.
        return name.empty() ? text::FromNumber(member->number) : std::string(name);
    }
    return std::nullopt;
}

// A value holds one kind, so at most one of these tests applies. When none does, as for a vector,
// the target keeps the 0 it came with.
template <class T>
void ConvertToWhole(const Value& value, T& to) {
    // A number outside T's range gives 0 instead of wrapping: 3000000000 as int32_t becomes 0.
    const auto take = [&](int64_t number) { to = std::in_range<T>(number) ? T(number) : T(0); };
    const auto round = [&](double number) {
        // In the default rounding mode halves go to the even neighbour: 2.5 becomes 2, 3.5 becomes
        // 4. NaN fails the range test below, which keeps it from a cast that is undefined for it.
        const double whole = std::nearbyint(number);
        // 2^63 is no int64, but its double is what the largest one rounds to.
        if (whole >= -0x1p63 && whole < 0x1p63) take(int64_t(whole));
    };
    if (const auto* held = value.If<std::string>()) {
        if constexpr (std::same_as<T, int32_t>)
            to = text::ParseInt(*held).value_or(0);
        else
            to = text::ParseLong(*held).value_or(0);
    }
    if (const auto* flag = value.If<bool>()) to = *flag;
    if (const auto* unit = value.If<char16_t>()) to = *unit;
    if (const auto* number = value.If<int32_t>()) take(*number);
    if (const auto* number = value.If<int64_t>()) take(*number);
    if (const auto* number = value.If<float>()) round(double(*number));
    if (const auto* number = value.If<double>()) round(*number);
    if (const auto* member = value.If<Value::Enum>()) take(member->number);
}

// Large whole numbers can lose precision: 16777217 as float becomes 16777216.
template <class T>
void ConvertToReal(const Value& value, T& to) {
    if (const auto* held = value.If<std::string>()) {
        if constexpr (std::same_as<T, float>)
            to = text::ParseFloat(*held).value_or(0);
        else
            to = text::ParseDouble(*held).value_or(0);
    }
    if (const auto* flag = value.If<bool>()) to = *flag;
    if (const auto* number = value.If<int32_t>()) to = T(*number);
    if (const auto* number = value.If<int64_t>()) to = T(*number);
    if (const auto* number = value.If<float>()) to = T(*number);
    if (const auto* number = value.If<double>()) to = T(*number);
    if (const auto* member = value.If<Value::Enum>()) to = T(member->number);
}

}  // namespace

// The number 1 is true but the text "1" is false, since texts must be one of ParseBool's two
// words.
void ConvertTo(const Value& value, bool& to) {
    if (const auto* held = value.If<std::string>()) to = ParseBool(*held).value_or(false);
    if (const auto* flag = value.If<bool>()) to = *flag;
    if (const auto* number = value.If<int32_t>()) to = *number != 0;
    if (const auto* number = value.If<int64_t>()) to = *number != 0;
    if (const auto* number = value.If<float>()) to = *number != 0;
    if (const auto* number = value.If<double>()) to = *number != 0;
    if (const auto* member = value.If<Value::Enum>()) to = member->number != 0;
}

void ConvertTo(const Value& value, char16_t& to) {
    const auto take = [&](int64_t number) { to = std::in_range<uint16_t>(number) ? char16_t(number) : u'\0'; };
    if (const auto* held = value.If<std::string>()) {
        const std::u16string units = text::ToUtf16(*held);
        // A character that needs two UTF-16 units gives the zero character, as does an empty or
        // longer text.
        to = units.size() == 1 ? units[0] : u'\0';
    }
    if (const auto* unit = value.If<char16_t>()) to = *unit;
    if (const auto* number = value.If<int32_t>()) take(*number);
    if (const auto* number = value.If<int64_t>()) take(*number);
    if (const auto* member = value.If<Value::Enum>()) take(member->number);
}

void ConvertTo(const Value& value, int32_t& to) { ConvertToWhole(value, to); }
void ConvertTo(const Value& value, int64_t& to) { ConvertToWhole(value, to); }
void ConvertTo(const Value& value, float& to) { ConvertToReal(value, to); }
void ConvertTo(const Value& value, double& to) { ConvertToReal(value, to); }
void ConvertTo(const Value& value, std::string& to) { to = TextOf(value).value_or(""); }

void ConvertTo(const Value& value, DateTime& to) {
    if (const auto written = TextOf(value)) to = DateTime::Parse(*written).value_or(DateTime());
}

// A text that is a number is taken as it stands, whether or not a member has it. Otherwise the
// names are combined as bits: with A = 1 and B = 4, "A, B" gives 5, and one unknown name makes the
// whole result 0. A member of another enumeration is matched by its name, not its number.
int64_t ConvertToEnum(const Value& value, const engine::EnumInfo& info) {
    const std::string named = TextOf(value).value_or("");
    if (const auto number = text::ParseLong(named)) return *number;
    int64_t members = 0;
    for (const std::string& name : text::Split(named, ",")) {
        const auto number = info.NumberOf(text::Trim(name));
        if (!number) return 0;
        members |= *number;
    }
    return members;
}

// GetDefault calls this at run time for kinds that are abstract or lack a default constructor, so
// naming such a kind still compiles.
void HasNoDefault(const std::type_info& kind) {
    throw std::invalid_argument(engine::Format(
        "Cannot use type without default constructors: {} Data must always be ready, which means nothing can "
        "ever be null.",
        engine::Demangle(kind.name())));
}

// Defined here because the header only forward-declares Object and can't call its members.
engine::Ref<engine::Object> NewSceneObject() { return engine::Object::New(""); }

}  // namespace detail

}  // namespace game
