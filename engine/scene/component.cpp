/*
 * Moves components between off and on, starts their routines and keeps the table of types that
 * data can name. `Sync` compares the wanted state with the current one and runs the calls for the
 * difference. `SetEnabled` leads there, as do changes of the object's own state.
 */
#include "engine/scene/component.h"

#include <unordered_map>

#include "engine/core/demangle.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"

namespace engine {

Component::~Component() = default;

const std::string& Component::Name() const { return object_->Name(); }

bool Component::IsDoomed() const { return doomed_ || object_->IsDoomed(); }

void Component::SetEnabled(bool enabled) {
    enabled_ = enabled;
    if (IsAlive()) Sync();
}

void Component::Sync() {
    if (!created_ && object_->active_) {
        // Set before the call, so that a `Sync` from inside `Created` doesn't run it twice. The
        // wanted state is worked out afterwards, so a component that disables itself in `Created`
        // never gets `Enabled`.
        created_ = true;
        Guarded("Created", [&] { Created(); });
    }
    const bool should = created_ && enabled_ && object_->active_ && IsAlive() && !disposing_;
    if (should == on_) return;
    on_ = should;
    // At the first switch-on `started_` is still false, so steps wait for `Start`; a component
    // switched on again steps at once.
    stepping_ = on_ && started_;
    if (on_) {
        World::Instance().List(*this);
        Guarded("Enabled", [&] { Enabled(); });
    } else {
        Guarded("Disabled", [&] { Disabled(); });
    }
}

RoutineHandle Component::Run(Routine routine) {
    if (!IsAlive() || !object_->IsActive()) {
        Log::Error("A routine can't start on \"{}\": the object is not active", Name());
        return {};
    }
    routine.State()->Start(this);
    return RoutineHandle(routine.State());
}

namespace detail {

std::string ReadableName(const char* mangled) {
    const std::string name = Demangle(mangled);
    const size_t scope = name.rfind("::");
    return scope == std::string::npos ? name : name.substr(scope + 2);
}

void ReadFailed(const ComponentType& type, const std::string& object, const std::string& field, const char* why) {
    Log::Error("\"{}\", {}.{}: {}", object, type.name, field, why);
}

}  // namespace detail

namespace {
std::unordered_map<std::string, const ComponentType*>& Registered() {
    static std::unordered_map<std::string, const ComponentType*> types;
    return types;
}
}  // namespace

void ComponentTypes::Register(std::string_view name, ComponentType& type) {
    type.name = name;
    // A name registered again points to the newer type.
    Registered()[type.name] = &type;
}

const ComponentType* ComponentTypes::Find(std::string_view name) {
    const auto found = Registered().find(std::string(name));
    return found == Registered().end() ? nullptr : found->second;
}

}  // namespace engine
