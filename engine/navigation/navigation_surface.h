#pragma once

#include "engine/navigation/navigation_mesh.h"
#include "engine/scene/object.h"

namespace engine {

/// Makes the ground of its scene known to `Navigation`. It belongs to the object that shows the place, which may not be
/// moved. Barriers are the colliders of their names below it: while one is off, ways lead through.
class NavigationSurface : public Component {
public:
    /// None for scenes that are small enough to have it made of their colliders when they start.
    std::shared_ptr<NavigationMesh> mesh;

    /// The barriers that stand, as a mask for the mesh.
    uint32_t Closed() const;

    static constexpr auto Fields() { return ListFields(Field("mesh", &NavigationSurface::mesh)); }

protected:
    void Enabled() override;
    void Start() override;
    void Disabled() override;

private:
    std::vector<Ref<Component>> barriers_;
};

}  // namespace engine
