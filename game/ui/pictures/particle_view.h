#pragma once

#include "game/ui/tutorial/tutorial_effect_view.h"

namespace game {

/// Lays particles over the widgets of the style PARTICLES. An effect keeps the fill and shape that it was made with.
class ParticleView : public TutorialEffectView {
public:
    /// A unit wide and high; each is stretched to its widget.
    engine::Ref<engine::Object> circleEdgePrefab, circleFillPrefab, rectEdgePrefab, rectFillPrefab;

    void OnParticles();
    static ParticlesVO GetDefaultConfig() { return {.fill = ParticleFill::EDGE, .shape = ParticleShape::RECT}; }
    /// A new effect. Throws when there is none for these settings.
    engine::Object& GetConfigured(const ParticlesVO& settings);
    void SetTransform(const engine::Widget& widget, engine::Object& effect) const;

    static constexpr auto Fields() {
        return ListFields(engine::Field("circleEdgePrefab", &ParticleView::circleEdgePrefab),
                          engine::Field("circleFillPrefab", &ParticleView::circleFillPrefab),
                          engine::Field("rectEdgePrefab", &ParticleView::rectEdgePrefab),
                          engine::Field("rectFillPrefab", &ParticleView::rectFillPrefab));
    }

protected:
    void Start() override;
    engine::Object& CreateEffect(const Widget& widget, const HighlightSettings& settings) override;
    void ReconfigureEffect(const Widget& widget, engine::Object& effect, const HighlightSettings& settings) override;
};

}  // namespace game
