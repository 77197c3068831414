#pragma once

#include <stdexcept>

#include "engine/core/demangle.h"

namespace game {

/// A service that this folder calls and a higher one carries out. The higher folder says who does, in its entry
/// function:
///
///     Provided<IAnalyticsService>::By<AllAnalyticsServices>();
///
/// Callers below it write `Provided<IAnalyticsService>::Instance()`.
template <class Interface>
class Provided {
public:
    template <class Service>
    static void By() {
        instance_ = [] -> Interface& { return Service::Instance(); };
    }
    /// Throws `std::logic_error` when no folder provides it.
    static Interface& Instance() {
        if (!instance_) throw std::logic_error("nobody provides " + engine::Demangle(typeid(Interface).name()));
        return instance_();
    }

private:
    static inline Interface& (*instance_)() = nullptr;
};

}  // namespace game
