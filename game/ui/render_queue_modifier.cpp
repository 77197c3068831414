/*
 * Draws the particles and meshes below its object directly in front of or behind a target widget.
 * SetTarget collects them and hides them; SetQueue shows them and derives their queue from the
 * widget's.
 */
#include "game/ui/render_queue_modifier.h"

namespace game {

void RenderQueueModifier::SetTarget(const engine::Ref<engine::Widget>& target, RenderType type) {
    m_target = target;
    m_type = type;
    particles_.clear();
    for (engine::ParticleSystem* particles : object().GetAllBelow<engine::ParticleSystem>()) particles_.emplace_back(particles);
    meshes_.clear();
    for (engine::MeshRenderer* mesh : object().GetAllBelow<engine::MeshRenderer>()) meshes_.emplace_back(mesh);
    SetRenderersVisible(false);
    SetQueue();
}

void RenderQueueModifier::SetQueue() {
    const int drawnAt = m_target ? m_target->RenderQueue() : 0;
    // With no target, or a queue of 0, there is nothing to sort against, so renderers hidden by
    // SetTarget stay hidden.
    if (drawnAt == 0) return;
    SetRenderersVisible(true);
    // For a widget drawn at 3005, FRONT gives 3006 and any other type 3004.
    const int queue = drawnAt + (m_type == RenderType::FRONT ? 1 : -1);
    if (std::exchange(_lastQueue, queue) == queue) return;
    for (const auto& particles : particles_)
        if (particles) particles->queue = queue;
    for (const auto& mesh : meshes_)
        for (size_t part = 0; mesh && part < mesh->materials.size(); ++part) mesh->OwnMaterial(part).queue = queue;
}

void RenderQueueModifier::SetRenderersVisible(bool visible) {
    for (const auto& particles : particles_)
        if (particles) particles->SetEnabled(visible);
    for (const auto& mesh : meshes_)
        if (mesh) mesh->SetEnabled(visible);
}

}  // namespace game
