/*
 * Turns JSON text into a tree of values, answers lookups in it and writes it out again. The parser
 * reports each value as an event, and a builder puts it straight into the tree through a stack of
 * open containers; a failure drops the partial tree with the exception. Reading a value of another
 * kind gives a fallback, so lookups can be chained. Objects keep their members in a list and add a
 * hash index once they are large, which every change of the list must keep in step.
 */
#include "engine/core/json.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/core/format.h"

namespace engine {

namespace {

constexpr size_t kIndexedFrom = 24;

/// Builds the tree from the parser's events, so that depth is bounded before memory or stack are.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    explicit Builder(Json& root) { targets_.push_back(&root); }

    std::string error;

    bool null() override { return Put(Json()); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(int64_t value) override { return Put(value); }
    // The parser reports integers without a minus sign here. One beyond int64_t turns into a
    // double: 9223372036854775808 is kept as about 9.22e18.
    bool number_unsigned(uint64_t value) override {
        return value <= uint64_t(INT64_MAX) ? Put(int64_t(value)) : Put(double(value));
    }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& value) override { return Put(std::move(value)); }
    bool binary(nlohmann::json::binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(JsonObject()); }
    // The member is made as null at once and filled by the next value. A name that comes twice
    // finds the same member, so the last value wins in the first one's place.
    bool key(std::string& name) override {
        member_ = &targets_.back()->IfObject()->At(name);
        return true;
    }
    bool end_object() override { return Close(); }
    bool start_array(size_t) override { return Open(Json::Array()); }
    bool end_array() override { return Close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& e) override {
        error = e.what();
        return false;
    }

private:
    // Where the next value goes: into the member just named, else behind the last element of the
    // open array, else into the root. The name is used up by this, so that it can't catch a second
    // value.
    Json* Place() {
        if (member_) return std::exchange(member_, nullptr);
        Json* target = targets_.back();
        if (auto* array = target->If<Json::Array>(); array && targets_.size() > 1) return &array->emplace_back();
        return target;
    }
    bool Put(Json value) {
        *Place() = std::move(value);
        return true;
    }
    bool Open(Json container) {
        // The root takes one entry, so 512 containers may be open at once and the 513th fails
        // before it is stored.
        if (targets_.size() > size_t(Json::kMaximumDepth)) {
            error = Format("nested deeper than {} levels", Json::kMaximumDepth);
            return false;
        }
        Json* place = Place();
        *place = std::move(container);
        // The pointer holds until Close(), since the parent gets no further element or member
        // while this one is open.
        targets_.push_back(place);
        return true;
    }
    bool Close() {
        targets_.pop_back();
        return true;
    }

    std::vector<Json*> targets_;
    Json* member_ = nullptr;
};

void WriteText(std::string& out, std::string_view text) {
    out += '"';
    while (!text.empty()) {
        // Unsigned, because a plain char may be negative for the bytes of UTF-8 text, which would
        // then be taken for control characters.
        const auto special = std::ranges::find_if(text, [](char c) { return uint8_t(c) < 0x20 || c == '"' || c == '\\'; });
        out.append(text.begin(), special);
        if (special == text.end()) break;
        switch (*special) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            case '\b': out += "\\b"; break;
            case '\f': out += "\\f"; break;
            default: out += Format("\\u{:04x}", int(*special));
        }
        text = {special + 1, text.end()};
    }
    out += '"';
}

void WriteNumber(std::string& out, double value) {
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    char buffer[32];
    // Gives the shortest text that reads back as the same value; 32 characters hold that for any
    // double.
    const auto [end, _] = std::to_chars(buffer, buffer + sizeof buffer, value);
    const std::string_view text(buffer, size_t(end - buffer));
    out += text;
    // 1.0 comes out as 1 and would be read back as an integer; 1e+20 is read as a double already.
    if (text.find_first_of(".e") == text.npos) out += ".0";
}

void Write(std::string& out, const Json& json, int indent, int level) {
    const auto line = [&](int at) {
        if (indent < 0) return;
        out += '\n';
        out.append(size_t(indent * at), ' ');
    };
    if (const bool* flag = json.If<bool>()) {
        out += *flag ? "true" : "false";
    } else if (const int64_t* integer = json.If<int64_t>()) {
        out += std::to_string(*integer);
    } else if (const double* number = json.If<double>()) {
        WriteNumber(out, *number);
    } else if (const std::string* text = json.If<std::string>()) {
        WriteText(out, *text);
    } else if (json.IsArray() || json.IsObject()) {
        const char* brackets = json.IsArray() ? "[]" : "{}";
        out += brackets[0];
        bool first = true;
        const auto next = [&] {
            if (!std::exchange(first, false)) out += ',';
            line(level + 1);
        };
        // Only one of the two loops has anything to do, since Items() and Members() are empty for
        // the other kind.
        for (const Json& item : json.Items()) {
            next();
            Write(out, item, indent, level + 1);
        }
        for (const auto& [name, value] : json.Members()) {
            next();
            WriteText(out, name);
            out += indent < 0 ? ":" : ": ";
            Write(out, value, indent, level + 1);
        }
        if (!first) line(level);
        out += brackets[1];
    } else {
        out += "null";
    }
}

}  // namespace

// Stands here because JsonObject is still incomplete where Json declares its content.
void Json::Deleter::operator()(JsonObject* object) const { delete object; }

Json::Json(JsonObject value) : content_(std::unique_ptr<JsonObject, Deleter>(new JsonObject(std::move(value)))) {}

Json::Json(const Json& o) {
    // The owning pointer can't be copied, so an object is cloned with all below it.
    if (const JsonObject* object = o.IfObject())
        content_ = std::unique_ptr<JsonObject, Deleter>(new JsonObject(*object));
    else
        std::visit(
            [&](const auto& value) {
                if constexpr (std::is_copy_constructible_v<std::decay_t<decltype(value)>>) content_ = value;
            },
            o.content_);
}

Json::~Json() = default;

Json Json::Parse(std::string_view text) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    Json root;
    Builder builder(root);
    if (!nlohmann::json::sax_parse(text, &builder))
        throw JsonError(builder.error.empty() ? "not a JSON document" : builder.error);
    return root;
}

std::string Json::Dump(int indent) const {
    std::string out;
    Write(out, *this, indent, 0);
    return out;
}

const std::string& Json::Text() const {
    static const std::string none;
    const std::string* text = If<std::string>();
    return text ? *text : none;
}
int64_t Json::Integer(int64_t otherwise) const {
    if (const int64_t* integer = If<int64_t>()) return *integer;
    const double* number = If<double>();
    // Cuts toward zero, 2.9 to 2 and -2.9 to -2. The bound stays below 2^63, about 9.22e18, from
    // where the conversion is undefined; NaN fails the comparison as well.
    return number && std::abs(*number) < 9e18 ? int64_t(*number) : otherwise;
}
double Json::Number(double otherwise) const {
    if (const double* number = If<double>()) return *number;
    const int64_t* integer = If<int64_t>();
    return integer ? double(*integer) : otherwise;
}
bool Json::Bool(bool otherwise) const {
    const bool* flag = If<bool>();
    return flag ? *flag : otherwise;
}
const Json::Array& Json::Items() const {
    static const Array none;
    const Array* items = If<Array>();
    return items ? *items : none;
}
const JsonObject& Json::Members() const {
    static const JsonObject none;
    const JsonObject* object = IfObject();
    return object ? *object : none;
}

const Json& Json::operator[](std::string_view name) const {
    // Shared by all misses, so json["a"]["b"] works without an "a". A missing member and one that
    // is null look the same here; Has() tells them apart.
    static const Json null;
    const Json* member = Members().Find(name);
    return member ? *member : null;
}
Json& Json::At(std::string_view name) {
    if (IsNull()) *this = JsonObject();
    JsonObject* object = IfObject();
    if (!object) throw JsonError("only an object has members");
    return object->At(name);
}
bool Json::Has(std::string_view name) const { return Members().Find(name) != nullptr; }
size_t Json::Size() const { return IsArray() ? Items().size() : Members().size(); }

bool Json::operator==(const Json& o) const {
    if (content_.index() != o.content_.index()) return false;
    // Compared by content, as the variant would compare the pointers. The order of members counts.
    if (const JsonObject* object = IfObject()) return *object == *o.IfObject();
    return content_ == o.content_;
}

JsonObject::JsonObject(std::initializer_list<Member> members) {
    for (const Member& member : members) At(member.name) = member.value;
}

ptrdiff_t JsonObject::PlaceOf(std::string_view name) const {
    if (places_.empty()) {
        for (size_t i = 0; i < members_.size(); ++i)
            if (members_[i].name == name) return ptrdiff_t(i);
        return -1;
    }
    const auto [first, last] = places_.equal_range(std::hash<std::string_view>()(name));
    // Different names can share a hash, so the name decides.
    for (auto place = first; place != last; ++place)
        if (members_[place->second].name == name) return ptrdiff_t(place->second);
    return -1;
}

const Json* JsonObject::Find(std::string_view name) const {
    const ptrdiff_t place = PlaceOf(name);
    return place < 0 ? nullptr : &members_[size_t(place)].value;
}
// Without as_const this would call itself.
Json* JsonObject::Find(std::string_view name) { return const_cast<Json*>(std::as_const(*this).Find(name)); }

// The reference lasts until the object gains or loses a member, as the list may move.
Json& JsonObject::At(std::string_view name) {
    if (Json* found = Find(name)) return *found;
    members_.push_back({std::string(name), {}});
    const std::hash<std::string_view> hash;
    // The 24th member brings the index for all that are there; later ones add only themselves.
    if (members_.size() == kIndexedFrom)
        for (uint32_t i = 0; i < members_.size(); ++i) places_.emplace(hash(members_[i].name), i);
    else if (members_.size() > kIndexedFrom)
        places_.emplace(hash(name), uint32_t(members_.size() - 1));
    return members_.back().value;
}

bool JsonObject::Erase(std::string_view name) {
    const ptrdiff_t place = PlaceOf(name);
    if (place < 0) return false;
    members_.erase(members_.begin() + place);
    // The places behind the erased one have shifted, so the index is built anew, or left empty
    // when 23 remain and the scan takes over.
    places_.clear();
    if (members_.size() >= kIndexedFrom)
        for (uint32_t i = 0; i < members_.size(); ++i)
            places_.emplace(std::hash<std::string_view>()(members_[i].name), i);
    return true;
}

}  // namespace engine
