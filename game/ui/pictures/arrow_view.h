#pragma once

#include "game/ui/tutorial/tutorial_effect_view.h"

namespace game {

/// Points at the widgets of the style ARROW.
class ArrowView : public TutorialEffectView {
public:
    /// Its right is turned away from the widget, and its place lies at the widget's edge: the tip belongs there, the rest to
    /// the right of it.
    engine::Ref<engine::Object> arrowPrefab;

    void OnArrows();
    static ArrowVO GetDefaultConfig() { return {.angle = 0, .offset = 1}; }
    static void ConfigureArrow(const engine::Widget& widget, engine::Object& arrow, const ArrowVO& settings);

    static constexpr auto Fields() { return ListFields(engine::Field("arrowPrefab", &ArrowView::arrowPrefab)); }

protected:
    void Start() override;
    engine::Object& CreateEffect(const Widget& widget, const HighlightSettings& settings) override;
    void ReconfigureEffect(const Widget& widget, engine::Object& effect, const HighlightSettings& settings) override;
};

}  // namespace game
