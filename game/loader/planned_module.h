#pragma once

#include "engine/scene/object.h"

namespace game {

/// Stands at the root of a module that isn't written yet, whose scene says so: it lets the loading screen go, and takes
/// the module's place beside the others.
class PlannedModule : public engine::Component {
public:
    /// Under which it takes the focus; empty for one that never does.
    std::string module;

    void Leave();

    static constexpr auto Fields() { return std::tuple(engine::Field("module", &PlannedModule::module)); }

protected:
    void Created() override;
};

}  // namespace game
