/*
 * Converts single JSON values to C++ ones for the templates that walk a type's fields. Each
 * ReadJson first settles the empty case through IsNoValue, then tries the kinds of JSON it
 * accepts, and ends in Fail, which throws. Numbers share ReadNumber; points, rectangles, turns and
 * colours share ReadNumbers, which reads each item as a float. A caller that wants to go on after
 * a bad value has to catch JsonError.
 */
#include "engine/core/fields.h"

#include <charconv>

#include "engine/core/format.h"

namespace engine {

// Hands out the pointer itself by reference, so a reader can set it and put the former value back.
// It is null until someone does.
References*& References::Current() {
    static References* current = nullptr;
    return current;
}

namespace detail {

// Two passes, so that an exact match further on beats an earlier one that differs in case: among
// "ID" and "id", the name "id" gives 1.
int FieldPlace(std::span<const std::string_view> names, std::string_view name) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    for (size_t i = 0; i < names.size(); ++i)
        if (names[i] == name) return int(i);
    for (size_t i = 0; i < names.size(); ++i)
        if (std::ranges::equal(names[i], name, {}, lower, lower)) return int(i);
    return -1;
}

// A text of spaces alone still counts as a value, so as a number it fails instead of giving 0.
bool IsNoValue(const Json& json) { return json.IsNull() || (json.IsText() && json.Text().empty()); }

}  // namespace detail

namespace {

std::string_view Trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

[[noreturn]] void Fail(const Json& json, std::string_view kind) {
    std::string shown = json.IsArray() ? "a list" : json.IsObject() ? "an object" : json.Dump();
    if (shown.size() > 80) shown.resize(80);
    throw JsonError(Format("{} is no {}", shown, kind));
}

// Whole numbers in a text are parsed directly, without a detour through double, so large 64-bit
// ones keep all their digits. This also makes the text "1.5" fail for an integer, while the JSON
// number 1.5 is rounded to 2.
template <class T>
void ReadNumber(const Json& json, T& value, std::string_view kind) {
    if (detail::IsNoValue(json)) {
        value = 0;
        return;
    }
    if (const bool* flag = json.If<bool>()) {
        value = T(*flag);
        return;
    }
    if (const int64_t* integer = json.If<int64_t>()) {
        if constexpr (std::is_integral_v<T>)
            if (*integer < int64_t(std::numeric_limits<T>::min()) || *integer > int64_t(std::numeric_limits<T>::max()))
                Fail(json, kind);
        value = T(*integer);
        return;
    }
    double number = 0;
    if (const double* held = json.If<double>()) {
        number = *held;
    } else if (json.IsText()) {
        const std::string_view text = Trimmed(json.Text());
        // from_chars accepts a minus sign but no plus, so a plus is skipped here.
        const char* first = text.data() + (text.starts_with('+') ? 1 : 0);
        if constexpr (std::is_integral_v<T>) {
            const auto [end, error] = std::from_chars(first, text.data() + text.size(), value);
            if (error != std::errc() || end != text.data() + text.size()) Fail(json, kind);
            return;
        }
        const auto [end, error] = std::from_chars(first, text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) Fail(json, kind);
    } else {
        Fail(json, kind);
    }
    if constexpr (std::is_integral_v<T>) {
        // In the default rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives
        // 4. NaN fails the test below because that is written as a negation.
        number = std::nearbyint(number);
        // The largest integer may round up as a double, so the upper end is excluded.
        if (!(number >= double(std::numeric_limits<T>::min()) && number < double(std::numeric_limits<T>::max()) + 1))
            Fail(json, kind);
    }
    value = T(number);
}

// Takes from `least` to N items and gives their count. Entries past the end of the list keep what
// the caller put there, which is how defaults such as an alpha of 1 come about.
template <size_t N>
size_t ReadNumbers(const Json& json, float (&numbers)[N], size_t least, std::string_view kind) {
    if (!json.IsArray() || json.Size() < least || json.Size() > N) Fail(json, kind);
    for (size_t i = 0; i < json.Size(); ++i) ReadJson(json.Items()[i], numbers[i]);
    return json.Size();
}

}  // namespace

void ReadJson(const Json& json, bool& value) {
    if (detail::IsNoValue(json)) {
        value = false;
    } else if (const bool* flag = json.If<bool>()) {
        value = *flag;
    } else if (json.IsNumber()) {
        value = json.Number() != 0;
    } else {
        std::string text(Trimmed(json.Text()));
        // tolower is undefined for negative values, which a plain char may have, hence the cast.
        for (char& c : text) c = char(std::tolower(uint8_t(c)));
        if (text != "true" && text != "false") Fail(json, "truth value");
        value = text == "true";
    }
}
void ReadJson(const Json& json, int32_t& value) { ReadNumber(json, value, "whole number"); }
void ReadJson(const Json& json, uint32_t& value) { ReadNumber(json, value, "whole number"); }
void ReadJson(const Json& json, int64_t& value) { ReadNumber(json, value, "whole number"); }
void ReadJson(const Json& json, float& value) { ReadNumber(json, value, "number"); }
void ReadJson(const Json& json, double& value) { ReadNumber(json, value, "number"); }

// Truth values become "True" and "False", which the reader for bool accepts again, as it ignores
// case.
void ReadJson(const Json& json, std::string& value) {
    if (json.IsNull())
        value.clear();
    else if (json.IsText())
        value = json.Text();
    else if (const bool* flag = json.If<bool>())
        value = *flag ? "True" : "False";
    else if (const int64_t* integer = json.If<int64_t>())
        value = std::to_string(*integer);
    else if (const double* number = json.If<double>())
        value = Format("{}", *number);
    else
        Fail(json, "text");
}

void ReadJson(const Json& json, Vec2& value) {
    float n[2] = {};
    if (!detail::IsNoValue(json)) ReadNumbers(json, n, 2, "point");
    value = {n[0], n[1]};
}
// Two numbers are enough; z is then 0.
void ReadJson(const Json& json, Vec3& value) {
    float n[3] = {};
    if (!detail::IsNoValue(json)) ReadNumbers(json, n, 2, "point in space");
    value = {n[0], n[1], n[2]};
}
void ReadJson(const Json& json, Rect& value) {
    float n[4] = {};
    if (!detail::IsNoValue(json)) ReadNumbers(json, n, 4, "rectangle");
    value = {n[0], n[1], n[2], n[3]};
}
// The count decides the meaning: three numbers are angles for FromEuler, four are the components
// themselves, brought to unit length.
void ReadJson(const Json& json, Quat& value) {
    float n[4] = {0, 0, 0, 1};
    if (detail::IsNoValue(json))
        value = {};
    else if (ReadNumbers(json, n, 3, "turn") == 3)
        value = Quat::FromEuler({n[0], n[1], n[2]});
    else
        value = Quat{n[0], n[1], n[2], n[3]}.Normalized();
}
void ReadJson(const Json& json, Color& value) {
    if (detail::IsNoValue(json)) {
        value = {};
        return;
    }
    if (json.IsText()) {
        const std::string_view text = json.Text();
        uint32_t bits = 0;
        // Stepping past the first character stays within the text, since an empty one has returned
        // above. The form is checked only afterwards, together with the parse result.
        const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
        if ((text.size() != 7 && text.size() != 9) || text[0] != '#' || error != std::errc() ||
            end != text.data() + text.size())
            Fail(json, "colour");
        // With nine characters the lowest byte is alpha: "#FF800040" gives the colour FF8000 and
        // 64 / 255, about 0.25.
        value = text.size() == 7 ? Color::Hex(bits) : Color::Hex(bits >> 8, float(bits & 255) / 255.0f);
        return;
    }
    float n[4] = {0, 0, 0, 1};
    ReadNumbers(json, n, 3, "colour");
    value = {n[0], n[1], n[2], n[3]};
}

// A number is taken as it is, even if no member has it. A text is tried as a name first and then
// as digits, so "2" works too.
int64_t ReadEnum(const Json& json, const EnumInfo& info) {
    if (detail::IsNoValue(json)) return 0;
    if (const int64_t* number = json.If<int64_t>()) return *number;
    if (json.IsText()) {
        if (const auto number = info.NumberOf(Trimmed(json.Text()))) return *number;
        int64_t number = 0;
        const std::string_view text = Trimmed(json.Text());
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error == std::errc() && end == text.data() + text.size()) return number;
    }
    Fail(json, "member of the enumeration");
}

}  // namespace engine
