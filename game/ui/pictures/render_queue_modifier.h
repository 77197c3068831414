#pragma once

#include "engine/particles/particles.h"
#include "engine/render/mesh.h"
#include "engine/widgets/widget.h"

namespace game {

/// Keeps the particles and meshes on its object and below it drawn right after a widget, or right before it. They stay
/// hidden until the widget has been drawn once.
class RenderQueueModifier : public engine::Component {
public:
    enum class RenderType { FRONT, BACK };

    void SetTarget(const engine::Ref<engine::Widget>& target, RenderType type);
    void SetQueue();
    void SetRenderersVisible(bool visible);

protected:
    void LateFrame() override { SetQueue(); }

private:
    engine::Ref<engine::Widget> m_target;
    RenderType m_type = RenderType::FRONT;
    std::vector<engine::Ref<engine::ParticleSystem>> particles_;
    std::vector<engine::Ref<engine::MeshRenderer>> meshes_;
    int _lastQueue = 0;
};

}  // namespace game
