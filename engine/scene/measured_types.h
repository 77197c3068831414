#pragma once

#include "engine/core/held_size.h"
#include "engine/scene/component.h"

namespace engine {

/// Registers component types as `ComponentTypes` does, and has each tell what its components hold in memory. It has a
/// header of its own because only the folders' entries need what this compiles to.
class MeasuredTypes : public ComponentTypes {
public:
    template <class T>
    static void Register(std::string_view name) {
        ComponentTypes::Register<T>(name);
        Measures()[&TypeOf<T>()] = [](const Component& component, HeldSize& held) {
            return held.Of(static_cast<const T&>(component));
        };
    }
    /// A reference's size for a type that wasn't registered here.
    static int64_t SizeOf(const Component& component, HeldSize& held) {
        const auto measure = Measures().find(&component.Type());
        return measure == Measures().end() ? HeldSize::kReference : measure->second(component, held);
    }

private:
    using Measure = int64_t (*)(const Component&, HeldSize&);
    static std::unordered_map<const ComponentType*, Measure>& Measures() {
        static std::unordered_map<const ComponentType*, Measure> measures;
        return measures;
    }
};

}  // namespace engine
