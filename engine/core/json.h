#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

namespace engine {

struct JsonError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class JsonObject;

/// A JSON document or a part of one. Members keep their order; 1 and 1.0 are told apart.
class Json {
public:
    using Array = std::vector<Json>;

    /// Null.
    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : content_(value) {}
    Json(int value) : content_(int64_t(value)) {}
    Json(int64_t value) : content_(value) {}
    Json(double value) : content_(value) {}
    Json(const char* value) : content_(std::string(value)) {}
    Json(std::string_view value) : content_(std::string(value)) {}
    Json(std::string value) : content_(std::move(value)) {}
    Json(Array value) : content_(std::move(value)) {}
    Json(JsonObject value);
    Json(const Json& o);
    Json(Json&&) noexcept = default;
    Json& operator=(Json o) noexcept {
        content_.swap(o.content_);
        return *this;
    }
    ~Json();

    /// Throws `JsonError`, also for a document nested deeper than `kMaximumDepth`. A byte order mark is skipped.
    static Json Parse(std::string_view text);
    /// Compact, or indented by so many blanks a level.
    std::string Dump(int indent = -1) const;

    bool IsNull() const { return content_.index() == 0; }
    bool IsBool() const { return If<bool>(); }
    bool IsInteger() const { return If<int64_t>(); }
    bool IsNumber() const { return IsInteger() || If<double>(); }
    bool IsText() const { return If<std::string>(); }
    bool IsArray() const { return If<Array>(); }
    bool IsObject() const { return content_.index() == 6; }

    /// The content as it is held: bool, int64_t, double, std::string or Array; none when it is another kind.
    template <class T>
    const T* If() const {
        return std::get_if<T>(&content_);
    }
    template <class T>
    T* If() {
        return std::get_if<T>(&content_);
    }
    const JsonObject* IfObject() const;
    JsonObject* IfObject();

    /// The text, or an empty one when it is none; the same for the others.
    const std::string& Text() const;
    int64_t Integer(int64_t otherwise = 0) const;
    double Number(double otherwise = 0) const;
    bool Bool(bool otherwise = false) const;
    /// The elements; none when it is no array.
    const Array& Items() const;
    /// The members; none when it is no object.
    const JsonObject& Members() const;

    /// The member of this name, or null when there is none.
    const Json& operator[](std::string_view name) const;
    /// The member of this name, made when it is missing. Null becomes an object; any other kind throws `JsonError`.
    Json& At(std::string_view name);
    bool Has(std::string_view name) const;
    /// Elements of an array, members of an object, else 0.
    size_t Size() const;

    bool operator==(const Json& o) const;

    static constexpr int kMaximumDepth = 512;

private:
    struct Deleter {
        void operator()(JsonObject* object) const;
    };
    std::variant<std::monostate, bool, int64_t, double, std::string, Array, std::unique_ptr<JsonObject, Deleter>>
        content_;
};

/// Members in their order. A name stands in it once: setting it again keeps the place.
class JsonObject {
public:
    struct Member {
        std::string name;
        Json value;
        bool operator==(const Member&) const = default;
    };

    JsonObject() = default;
    JsonObject(std::initializer_list<Member> members);

    const Json* Find(std::string_view name) const;
    Json* Find(std::string_view name);
    Json& At(std::string_view name);
    bool Erase(std::string_view name);

    size_t size() const { return members_.size(); }
    bool empty() const { return members_.empty(); }
    auto begin() const { return members_.begin(); }
    auto end() const { return members_.end(); }
    auto begin() { return members_.begin(); }
    auto end() { return members_.end(); }

    bool operator==(const JsonObject& o) const { return members_ == o.members_; }

private:
    std::vector<Member> members_;
    /// From a name's hash to places, kept for large objects only.
    std::unordered_multimap<size_t, uint32_t> places_;
    ptrdiff_t PlaceOf(std::string_view name) const;
};

inline const JsonObject* Json::IfObject() const {
    const auto* held = std::get_if<6>(&content_);
    return held ? held->get() : nullptr;
}
inline JsonObject* Json::IfObject() {
    auto* held = std::get_if<6>(&content_);
    return held ? held->get() : nullptr;
}

}  // namespace engine
