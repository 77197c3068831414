#pragma once

#include <memory>
#include <string>

#include "engine/core/fields.h"
#include "engine/core/routine.h"
#include "engine/core/thing.h"

namespace engine {

class Object;
class Component;
namespace detail {
struct Overrides;
/// Its address stands for a type, where all that the engine knows of that would be much to compile.
template <class T>
inline constexpr char kKind = 0;
}  // namespace detail

/// What the engine knows of a component type.
struct ComponentType {
    const void* kind = nullptr;
    std::string name;
    std::unique_ptr<Component> (*make)() = nullptr;
    /// Sets the fields that the data names. What is wrong is logged and left as it was.
    void (*read)(Component&, const JsonObject&) = nullptr;
    /// Copies the fields; references into the copied tree are turned towards its copy.
    void (*copy)(const Component&, Component&) = nullptr;
    bool hasFrame = false;
    bool hasLateFrame = false;
    bool hasPhysicsStep = false;
    int lateOrder = 0;
};

/// Something that an object does or is. Derive from it, override the calls you need, and list the fields that scene
/// data may set and copies take over in `static constexpr auto Fields()`.
///
/// A component's life: `Created` (once, with its fields set and all objects of its scene there) → `Enabled` → `Start`
/// (once, before its first step, never inside the call that activates it) → `Frame`, `LateFrame`, `PhysicsStep` →
/// `Disabled` → `Destroyed`. All run on the main thread; an exception that leaves one is logged and ends that call
/// only. Other methods may be called before any of these.
///
/// `static constexpr int kLateOrder` of a type says when its `LateFrame` comes: lower first, 0 by default.
class Component : public Thing {
public:
    ~Component() override;

    Object& object() const { return *object_; }
    /// The object's name.
    const std::string& Name() const;
    const ComponentType& Type() const { return *type_; }

    bool IsEnabled() const { return enabled_; }
    /// Off, it gets no steps and does nothing by itself; its methods, listeners and routines still work.
    void SetEnabled(bool enabled);
    /// Enabled, on an active object, and past `Created`.
    bool IsOn() const { return on_; }
    bool IsDoomed() const override;

    /// Starts a routine hosted here. On an inactive object it doesn't start, which is logged.
    RoutineHandle Run(Routine routine);

    /// A component of the same object, or near it; see `Object`.
    template <class T>
    T* Get() const;

protected:
    Component() = default;

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Start() {}
    virtual void Frame() {}
    virtual void LateFrame() {}
    virtual void PhysicsStep() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}

    /// Notices of the application, to every component that is on.
    virtual void Paused(bool) {}
    virtual void Focused(bool) {}
    virtual void Quit() {}

private:
    friend class Object;
    friend class World;
    friend class detail::RoutineState;
    friend class ObjectReader;
    friend struct detail::Overrides;
    friend void Destroy(Component*);

    /// Runs `Created`, `Enabled` or `Disabled` until what it is agrees with what it should be.
    void Sync();

    Hold<Object> object_;
    const ComponentType* type_ = nullptr;
    uint64_t number_ = 0;
    bool enabled_ = true;
    bool created_ = false;
    bool on_ = false;
    bool started_ = false;
    bool stepping_ = false;
    bool pending_ = false;
    bool listed_ = false;
    bool hasRoutines_ = false;
    bool doomed_ = false;
    bool disposing_ = false;
};

/// Calls `function` so many seconds of game time later, once, in the frame's step for routines; also while the
/// component's object is inactive, but not once the component is destroyed.
class LaterCall {
public:
    /// Cancelling it again, or after it ran, changes nothing.
    void Cancel() const {
        if (cancelled_) *cancelled_ = true;
    }

private:
    friend LaterCall CallLater(Component&, Callback<void()>, double);
    std::shared_ptr<bool> cancelled_;
};
LaterCall CallLater(Component& component, Callback<void()> function, double seconds);

namespace detail {

template <class T>
std::string TypeName();
std::string ReadableName(const char* mangled);

// A call is overridden when naming it in T gives a member of a class below Component, or can't be done: an override
// that is not public can't be named, while Component's own calls can by this friend.
#define ENGINE_OVERRIDES(call)                                                       \
    template <class T>                                                               \
    static constexpr bool call() {                                                   \
        if constexpr (requires { &T::call; })                                        \
            return !std::is_same_v<decltype(&T::call), void (Component::*)()>;       \
        else                                                                         \
            return true;                                                             \
    }
struct Overrides {
    ENGINE_OVERRIDES(Frame)
    ENGINE_OVERRIDES(LateFrame)
    ENGINE_OVERRIDES(PhysicsStep)
};
#undef ENGINE_OVERRIDES

void ReadFailed(const ComponentType& type, const std::string& object, const std::string& field, const char* why);

template <class T>
ComponentType MakeType() {
    ComponentType type;
    type.kind = &kKind<T>;
    type.name = ReadableName(typeid(T).name());
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
        type.make = [] { return std::unique_ptr<Component>(std::make_unique<T>()); };
    type.read = [](Component& component, const JsonObject& members) {
        if constexpr (HasFields<T>) {
            ReadMembers(
                members, static_cast<T&>(component),
                [&](const std::string& name, const JsonError& error) {
                    ReadFailed(component.Type(), component.Name(), name, error.what());
                },
                [&](const std::string& name) {
                    if (name != "type" && name != "enabled")
                        ReadFailed(component.Type(), component.Name(), name, "there is no such field");
                });
        }
    };
    type.copy = [](const Component& from, Component& to) {
        if constexpr (HasFields<T>)
            ForEachField<T>([&](const auto& field) {
                CopyField(field.In(static_cast<const T&>(from)), field.In(static_cast<T&>(to)));
            });
    };
    type.hasFrame = Overrides::Frame<T>();
    type.hasLateFrame = Overrides::LateFrame<T>();
    type.hasPhysicsStep = Overrides::PhysicsStep<T>();
    if constexpr (requires { T::kLateOrder; }) type.lateOrder = T::kLateOrder;
    return type;
}

}  // namespace detail

/// One for each type, made at first use.
template <class T>
ComponentType& TypeOf() {
    static ComponentType type = detail::MakeType<T>();
    return type;
}

/// The component types that scene data may name. Each folder registers its own in one function that its users call.
class ComponentTypes {
public:
    template <class T>
    static void Register(std::string_view name) {
        Register(name, TypeOf<T>());
    }
    static const ComponentType* Find(std::string_view name);

private:
    static void Register(std::string_view name, ComponentType& type);
};

}  // namespace engine
