#pragma once

#include <array>
#include <optional>
#include <span>
#include <utility>

#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/value.h"

/// One description of a type's members, read by everything that needs them: scene data, JSON records, command tables,
/// command arguments, holders of key names, settings.
///
///     struct Drink {
///         std::string name;
///         int price = 2;
///         static constexpr auto Fields() {
///             return ListFields(engine::Field("name", &Drink::name, {.position = 1}),
///                               engine::Field("price", &Drink::price));
///         }
///     };
///
/// A derived type puts its base's first: `CombinedFields(Base::Fields(), ListFields(…))`.
namespace engine {

struct FieldMarks {
    /// The place among a command's arguments, from 1; 0 for none.
    int position = 0;
    /// The name in JSON, where it is another one.
    std::string_view jsonName = {};
    bool required = false;
};

template <class Owner, class T>
struct MemberField {
    using Type = T;
    std::string_view name;
    T Owner::* member;
    FieldMarks marks;
    /// Reads the member from JSON in a way of its own.
    void (*converter)(const Json&, T&) = nullptr;

    template <class Object>
    constexpr auto& In(Object& object) const {
        return object.*member;
    }
    constexpr std::string_view JsonName() const { return marks.jsonName.empty() ? name : marks.jsonName; }
};

template <class T>
struct StaticField {
    using Type = T;
    std::string_view name;
    T* member;
    FieldMarks marks;
};

template <class Owner, class T>
constexpr auto Field(std::string_view name, T Owner::* member, FieldMarks marks = {},
                     void (*converter)(const Json&, std::type_identity_t<T>&) = nullptr) {
    return MemberField<Owner, T>{name, member, marks, converter};
}
/// A static member, as in a holder of key names.
template <class T>
constexpr auto Field(std::string_view name, T* member, FieldMarks marks = {}) {
    return StaticField<T>{name, member, marks};
}

namespace detail {
template <size_t Place, class F>
struct FieldSlot {
    F field;
};
/// Fields in their order. Hundreds of types have them, and the compiler makes this a few times as fast as a tuple.
template <class Places, class... F>
struct FieldSlots;
template <size_t... Place, class... F>
struct FieldSlots<std::index_sequence<Place...>, F...> : FieldSlot<Place, F>... {
    static constexpr size_t kCount = sizeof...(F);
    /// Calls `visit(field…)` once with all of them.
    template <class Visit>
    constexpr decltype(auto) Apply(Visit&& visit) const {
        return visit(FieldSlot<Place, F>::field...);
    }
};
}  // namespace detail

template <class... F>
constexpr auto ListFields(const F&... fields) {
    return detail::FieldSlots<std::index_sequence_for<F...>, F...>{{fields}...};
}
template <size_t... I, class... F, size_t... J, class... G, class... More>
constexpr auto CombinedFields(const detail::FieldSlots<std::index_sequence<I...>, F...>& first,
                              const detail::FieldSlots<std::index_sequence<J...>, G...>& second, const More&... more) {
    const auto both = ListFields(static_cast<const detail::FieldSlot<I, F>&>(first).field...,
                                 static_cast<const detail::FieldSlot<J, G>&>(second).field...);
    if constexpr (sizeof...(More) == 0)
        return both;
    else
        return CombinedFields(both, more...);
}

template <class T>
concept HasFields = requires { T::Fields(); };

/// Calls `visit(field)` for each field of T in declaration order.
template <class T, class Visit>
constexpr void ForEachField(Visit&& visit) {
    T::Fields().Apply([&](const auto&... field) { (visit(field), ...); });
}

/// Finds what a text in scene data refers to while a scene or template is read; none outside of that.
class References {
public:
    virtual ~References() = default;
    /// The object at a path, or none, which it logs.
    virtual Thing* Find(std::string_view path) = 0;
    static References*& Current();
};

/// The thing itself when it is a T, else the first such component of its object. Defined with the objects.
template <class T>
T* FindIn(Thing& thing);

/// Filling C++ values from JSON. Members are found by their exact name, else without regard to case; unknown ones are
/// ignored, absent ones keep their defaults. Numbers, truth values and texts that read as such convert; anything else
/// throws `JsonError`. An empty text or null gives none: the default value.
void ReadJson(const Json& json, bool& value);
void ReadJson(const Json& json, int32_t& value);
void ReadJson(const Json& json, uint32_t& value);
void ReadJson(const Json& json, int64_t& value);
void ReadJson(const Json& json, float& value);
void ReadJson(const Json& json, double& value);
void ReadJson(const Json& json, std::string& value);
/// [x, y], [x, y, z]; a rectangle [x, y, width, height]; a turn is [x, y, z] in degrees or four numbers; a colour
/// "#RRGGBB", "#RRGGBBAA" or numbers 0..1.
void ReadJson(const Json& json, Vec2& value);
void ReadJson(const Json& json, Vec3& value);
void ReadJson(const Json& json, Rect& value);
void ReadJson(const Json& json, Quat& value);
void ReadJson(const Json& json, Color& value);
inline void ReadJson(const Json& json, Json& value) { value = json; }
int64_t ReadEnum(const Json& json, const EnumInfo& info);

namespace detail {
/// The place in `names` of the field for a JSON member: exact name first, then without regard to case; -1 for none.
int FieldPlace(std::span<const std::string_view> names, std::string_view name);
bool IsNoValue(const Json& json);

template <class T>
struct ElementOf;
template <class T>
struct ElementOf<std::vector<T>> {
    using Type = T;
};
template <class T>
concept IsVector = requires { typename ElementOf<T>::Type; };
template <class T>
concept IsTextMap = requires(T map) {
    typename T::mapped_type;
    requires std::same_as<typename T::key_type, std::string>;
};
template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
}  // namespace detail

template <class T>
void ReadRecord(const Json& json, T& record);
/// Fills the members that the object names; `onError(name, error)` gets what doesn't convert, `onUnknown(name)` what
/// has no field. Gives which fields were named.
template <class T, class OnError, class OnUnknown>
auto ReadMembers(const JsonObject& members, T& record, OnError onError, OnUnknown onUnknown);

/// Any field's type: a record, a list, a map by text, an enumeration, a reference into the scene, or a type that has a
/// `ReadJson(const Json&, T&)` of its own beside it (textures and other resources do).
template <class T>
void ReadField(const Json& json, T& value) {
    if constexpr (HasFields<T>) {
        ReadRecord(json, value);
    } else if constexpr (std::is_enum_v<T>) {
        value = T(ReadEnum(json, EnumInfoOf<T>()));
    } else if constexpr (detail::IsRef<T>::value) {
        using Target = typename detail::IsRef<T>::Type;
        value = nullptr;
        if (detail::IsNoValue(json)) return;
        if (!json.IsText()) throw JsonError("a reference is the path of an object");
        Thing* thing = References::Current() ? References::Current()->Find(json.Text()) : nullptr;
        if (thing) value = FindIn<Target>(*thing);
    } else if constexpr (detail::IsVector<T>) {
        value.clear();
        if (detail::IsNoValue(json)) return;
        if (!json.IsArray()) throw JsonError("a list is expected");
        value.reserve(json.Size());
        for (const Json& item : json.Items()) {
            typename detail::ElementOf<T>::Type element{};
            ReadField(item, element);
            value.push_back(std::move(element));
        }
    } else if constexpr (detail::IsTextMap<T>) {
        value.clear();
        if (detail::IsNoValue(json)) return;
        if (!json.IsObject()) throw JsonError("an object is expected");
        for (const auto& [name, member] : json.Members()) {
            typename T::mapped_type element{};
            ReadField(member, element);
            value.insert_or_assign(name, std::move(element));
        }
    } else if constexpr (detail::IsOptional<T>::value) {
        value.reset();
        if (!detail::IsNoValue(json)) ReadField(json, value.emplace());
    } else {
        ReadJson(json, value);
    }
}

template <class T, class OnError, class OnUnknown>
auto ReadMembers(const JsonObject& members, T& record, OnError onError, OnUnknown onUnknown) {
    static constexpr auto fields = T::Fields();
    constexpr size_t count = fields.kCount;
    static constexpr auto names = fields.Apply(
        [](const auto&... field) { return std::array<std::string_view, count>{field.JsonName()...}; });
    std::array<bool, count> seen{};
    size_t next = 0;
    for (const auto& [name, value] : members) {
        // Rows of a table mostly name their members in the order of the fields.
        const int place = next < count && names[next] == name ? int(next) : detail::FieldPlace(names, name);
        if (place < 0) {
            onUnknown(name);
            continue;
        }
        next = size_t(place) + 1;
        seen[size_t(place)] = true;
        const auto read = [&](const auto& field) {
            try {
                if (field.converter)
                    field.converter(value, field.In(record));
                else
                    ReadField(value, field.In(record));
            } catch (const JsonError& error) {
                onError(name, error);
            }
            return true;
        };
        int i = 0;
        fields.Apply([&](const auto&... field) { (void)((place == i++ && read(field)) || ...); });
    }
    return seen;
}

/// Fills a record from an object. Throws `JsonError` for a value that doesn't convert and for a required member that is
/// absent.
template <class T>
void ReadRecord(const Json& json, T& record) {
    if (detail::IsNoValue(json)) {
        record = T{};
        return;
    }
    if (!json.IsObject()) throw JsonError("an object is expected");
    const auto seen = ReadMembers(
        json.Members(), record,
        [](const std::string& name, const JsonError& error) { throw JsonError(Format("{}: {}", name, error.what())); },
        [](const std::string&) {});
    size_t i = 0;
    ForEachField<T>([&](const auto& field) {
        if (field.marks.required && !seen[i]) throw JsonError(Format("{} is missing", field.JsonName()));
        ++i;
    });
}

template <class T>
T FromJson(const Json& json) {
    T value{};
    ReadField(json, value);
    return value;
}

/// While a tree of objects is copied: references to a copied thing become references to its copy.
struct Twins {
    static void Set(const Thing& original, Thing* copy) { original.twin_ = copy; }
    static Thing* Of(const Thing& original) { return original.twin_; }
};

template <class T>
void CopyField(const T& from, T& to) {
    if constexpr (detail::IsRef<T>::value) {
        using Target = typename detail::IsRef<T>::Type;
        Target* target = from.Get();
        Thing* twin = nullptr;
        if (target) {
            if constexpr (std::is_base_of_v<Thing, Target>)
                twin = Twins::Of(*target);
            else
                twin = Twins::Of(dynamic_cast<Thing&>(*target));
        }
        to = twin ? T(dynamic_cast<Target*>(twin)) : from;
    } else if constexpr (detail::IsVector<T>) {
        if constexpr (detail::IsRef<typename detail::ElementOf<T>::Type>::value ||
                      HasFields<typename detail::ElementOf<T>::Type>) {
            to.resize(from.size());
            for (size_t i = 0; i < from.size(); ++i) CopyField(from[i], to[i]);
        } else {
            to = from;
        }
    } else if constexpr (HasFields<T>) {
        to = from;
        ForEachField<T>([&](const auto& field) { CopyField(field.In(from), field.In(to)); });
    } else {
        to = from;
    }
}

}  // namespace engine
