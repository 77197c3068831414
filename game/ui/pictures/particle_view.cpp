/*
 * Makes a particle effect for a highlighted widget and stretches it over that widget. The event
 * PARTICLES leads to Follow, while the two overrides supply the effect: CreateEffect picks and
 * copies a prefab by fill and shape and ties its drawing order to the widget, and
 * ReconfigureEffect only fits place, turn and size.
 */
#include "game/ui/pictures/particle_view.h"

#include "game/core/events/dispatcher.h"
#include "game/ui/pictures/render_queue_modifier.h"
#include "game/ui/tutorial/tutorial_service_event.h"

namespace game {

using engine::Object;
using engine::Vec3;

void ParticleView::Start() {
    init();
    Dispatcher::Instance().AddListener(TutorialServiceEvent::PARTICLES, engine::Bind<&ParticleView::OnParticles>(this));
}

void ParticleView::OnParticles() { Follow<ParticlesVO>(HighlightStyle::PARTICLES); }

Object& ParticleView::CreateEffect(const Widget& widget, const HighlightSettings& settings) {
    Object& effect = GetConfigured(SettingsOr(settings, GetDefaultConfig()));
    effect.Add<RenderQueueModifier>().SetTarget(widget, RenderQueueModifier::RenderType::FRONT);
    return effect;
}

// A fill other than EDGE or FILL, or a shape other than CIRCLE or RECT, falls through to the
// exception.
Object& ParticleView::GetConfigured(const ParticlesVO& settings) {
    const bool isEdge = settings.fill == ParticleFill::EDGE;
    if (isEdge || settings.fill == ParticleFill::FILL) {
        if (settings.shape == ParticleShape::CIRCLE) return AddCopy(object(), isEdge ? circleEdgePrefab : circleFillPrefab);
        if (settings.shape == ParticleShape::RECT) return AddCopy(object(), isEdge ? rectEdgePrefab : rectFillPrefab);
    }
    throw std::invalid_argument("there are no such particles");
}

void ParticleView::ReconfigureEffect(const Widget& widget, Object& effect, const HighlightSettings&) {
    SetTransform(*widget, effect);
}

// Sizes come from the widget's corners and are divided by this object's scale: with a scale of 2,
// a widget 300 wide gives a local scale of 150.
void ParticleView::SetTransform(const engine::Widget& widget, Object& effect) const {
    const auto [bottomLeft, topLeft, topRight, bottomRight] = widget.Corners();
    const Vec3 scale = object().Scale();
    effect.SetPosition(widget.WorldCenter());
    effect.SetLocalRotation(widget.object().Rotation());
    effect.SetLocalScale({Distance(topRight, topLeft) / scale.x, Distance(topLeft, bottomLeft) / scale.y, 1});
}

}  // namespace game
