#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Switches all that is drawn of its object off while somebody asks for it, and on again once the last one has let go.
class HideSkinnedMeshes : public engine::Component {
public:
    /// Asking twice counts once.
    void Hide(engine::Component& hider);
    void Show(engine::Component& hider);
    /// Shows everything, whoever asked for hiding.
    void Reset();

protected:
    void Start() override;

private:
    void SwitchMeshes(bool on);

    /// Those that were active at the start.
    std::vector<engine::Ref<engine::MeshRenderer>> meshes_;
    std::vector<engine::Ref<engine::Component>> hiders_;
};

}  // namespace game
