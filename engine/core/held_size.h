#pragma once

#include <filesystem>
#include <memory>
#include <mutex>
#include <string_view>
#include <tuple>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>
#include <variant>

#include "engine/core/ignore_leak.h"
#include "engine/core/thing.h"

namespace engine {

/// Estimates the bytes that values hold, with all that they own: the members of their classes and bases, also those
/// that nobody else may see, and what is in containers and behind smart pointers.
///
/// The estimate goes by what is reached, not by what was allocated. An object that several share counts in full where
/// it is met first, and as a reference from then on. What plain pointers, references and handles lead to belongs to
/// somebody else. Nobody can look into functions, coroutines and `std::shared_ptr<void>`, nor into a class that only
/// another source knows.
///
/// A class can tell what it holds by itself, with an `int64_t SizeIn(HeldSize&) const`. Fields behind a mutex are read
/// with that locked.
class HeldSize {
public:
    static constexpr int64_t kReference = sizeof(void*);

    template <class T>
    int64_t Of(const T& value);
    /// Of an object that is a T, and nothing that is derived from it.
    template <class T>
    int64_t OfMembers(const T& object);

    /// Has all know what a T holds who know it by a base class or only as an address. To compile that takes long: one
    /// source does it for whatever stands in headers.
    template <class T>
    static void Learn() {
        Known()[&typeid(T)] = [](HeldSize& held, const void* object) {
            return held.OfMembers(*static_cast<const T*>(object));
        };
    }
    /// Of a whole object, by its own type; a reference's size when nobody has learned that.
    int64_t OfKnown(const std::type_info& type, const void* object) {
        const auto known = Known().find(&type);
        return known == Known().end() ? kReference : known->second(*this, object);
    }

private:
    using Measure = int64_t (*)(HeldSize&, const void*);
    /// By address, since several sources may hide a class of the same name.
    static std::unordered_map<const std::type_info*, Measure>& Known();

    /// Gets each member of an object from the compiler: with a format for printing it, and behind some names its value
    /// or, where it doesn't know how to print that, its address.
    struct Members;

    template <class T>
    static constexpr bool kIsComplete = std::is_object_v<T>&& requires {
        sizeof(T);
    };
    template <class T>
    static consteval bool IsOfLibrary() {
        return std::string_view(__PRETTY_FUNCTION__).contains("T = std::");
    }
    template <class T>
    static constexpr bool kIsHandle = false;
    template <class T>
    static constexpr bool kIsHandle<Ref<T>> = true;
    template <class T>
    static constexpr bool kIsHandle<Hold<T>> = true;
    template <class T>
    static constexpr bool kIsIgnored = false;
    template <class T>
    static constexpr bool kIsIgnored<IgnoreLeak<T>> = true;

    template <class T>
    int64_t OfObject(const T& object);
    /// By its UTF-16 units.
    static int64_t OfText(std::string_view text);

    std::unordered_set<const void*> seen_;
};

struct HeldSize::Members {
    HeldSize& held;
    const void* begin;
    const void* end;
    int64_t size = kReference;
    std::unique_lock<std::mutex> lock = {};

    void operator()(const char*, ...) {}
    template <size_t N, class T>
    void operator()(const char (&)[N], const char*, const char*, const char*, T member) {
        constexpr bool isAddress = std::is_pointer_v<T> && N == sizeof("%s%s %s = *%p\n");
        if constexpr (std::is_same_v<T, const std::mutex*> || std::is_same_v<T, std::mutex*>) {
            // Whoever has this one may be waiting for the last.
            lock = {};
            lock = std::unique_lock(const_cast<std::mutex&>(*member));
        } else if constexpr (isAddress && kIsComplete<std::remove_pointer_t<T>>) {
            // Outside of the object is what a reference leads to.
            size += begin <= member && member < end ? held.Of(*member) : kReference;
        } else {
            size += isAddress ? kReference : held.Of(member);
        }
    }
};

template <class T>
int64_t HeldSize::Of(const T& value) {
    if constexpr (kIsIgnored<T>) {
        return 0;
    } else if constexpr (kIsHandle<T>) {
        return kReference;
    } else if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, char>) {
        return sizeof(T);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
        return OfText(value);
    } else if constexpr (std::is_same_v<T, std::filesystem::path>) {
        return OfText(value.native());
    } else if constexpr (requires {
                             typename T::element_type;
                             value.get(), *value;
                         }) {
        if constexpr (kIsComplete<typename T::element_type>)
            if (value && seen_.insert(value.get()).second) return OfObject(*value);
        return kReference;
    } else if constexpr (requires {
                             std::variant_size<T>::value;
                             std::visit([](const auto&) {}, value);
                         }) {
        return std::visit([&](const auto& content) { return Of(content); }, value);
    } else if constexpr (requires { value.has_value(), *value; }) {
        return value ? Of(*value) : kReference;
    } else if constexpr (requires { requires !kIsComplete<typename T::value_type>; }) {
        return kReference;
    } else if constexpr (std::is_bounded_array_v<T> || requires { value.begin() != value.end(); }) {
        int64_t size = kReference;
        for (const auto& element : value) size += Of(element);
        return size;
    } else if constexpr (std::is_class_v<T> && !IsOfLibrary<T>()) {
        return OfMembers(value);
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        return std::apply([&](const auto&... parts) { return (int64_t(0) + ... + Of(parts)); }, value);
    } else {
        return kReference;
    }
}

template <class T>
int64_t HeldSize::OfObject(const T& object) {
    if constexpr (std::is_polymorphic_v<T>)
        if (Known().contains(&typeid(object))) return OfKnown(typeid(object), dynamic_cast<const void*>(&object));
    return Of(object);
}

template <class T>
int64_t HeldSize::OfMembers(const T& object) {
    if constexpr (requires { object.SizeIn(*this); }) {
        return object.SizeIn(*this);
    } else {
        Members members{*this, &object, &object + 1};
        __builtin_dump_struct(&object, members);
        return members.size;
    }
}

}  // namespace engine
