#include "game/ui/pictures/render_queue_modifier.h"

#include "engine/widgets/sprite.h"
#include "game/ui/tutorial/tutorial_effect_view.h"

namespace game {

namespace {

/// Of one colour over another, the upper one is what people see.
bool Covers(const engine::Widget& upper, const engine::Widget& lower) {
    constexpr float kMost = 0.75f;
    return dynamic_cast<const engine::Sprite*>(&upper) && float(upper.Width()) > kMost * float(lower.Width()) &&
           float(upper.Height()) > kMost * float(lower.Height());
}

/// 0 until it has been drawn. A button counts with its face and what covers that one, so that its sign stays in front;
/// what else draws nothing itself counts with what lies below it.
int QueueOf(const engine::Widget& target, bool isFront) {
    const engine::Widget& face = FaceOf(target);
    int queue = face.RenderQueue();
    const bool isDrawn = queue != 0;
    if (!isDrawn && &face != &target) return 0;
    for (const engine::Widget* widget : face.object().GetAllBelow<engine::Widget>()) {
        if (isDrawn && !(isFront && Covers(*widget, face))) continue;
        const int below = widget->RenderQueue();
        if (below != 0) queue = queue == 0 ? below : isFront ? std::max(queue, below) : std::min(queue, below);
    }
    return queue;
}

}  // namespace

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
    const bool isFront = m_type == RenderType::FRONT;
    const int drawnAt = m_target ? QueueOf(*m_target, isFront) : 0;
    if (drawnAt == 0) return;
    SetRenderersVisible(true);
    const int queue = drawnAt + (isFront ? 1 : -1);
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
