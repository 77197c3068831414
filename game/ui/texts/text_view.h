#pragma once

#include "game/ui/texts/text_elements.h"
#include "game/ui/tutorial/tutorial_effect_view.h"

namespace game {

/// Sets a box with a text beside the widgets of the style LABEL, and an arrow from it to the widget.
class TextView : public TutorialEffectView {
public:
    /// A widget with a label on or below it.
    engine::Ref<engine::Object> textBoxPrefab;
    /// Its place lies on the widget's edge. With a sprite whose pivot is in the middle of its left edge it is turned so that
    /// its right points to the box, and the shaft begins at its other end; any other one points there with its up.
    engine::Ref<engine::Object> arrowTipPrefab;
    /// Its up lies along the way; a sprite on it gets the way's length.
    engine::Ref<engine::Object> arrowShaftPrefab;

    void OnText();
    static TextBoxVO GetDefaultConfig() { return {.text = "Test text", .angle = 2, .offset = 0.5f}; }
    static void SetText(engine::Object& box, const TextBoxVO& settings);
    /// At the settings' place, or as near to it as the box is wholly on the screen.
    static void SetPosition(const engine::Widget& widget, engine::Object& box, const TextBoxVO& settings);
    void ConfigureArrow(const engine::Widget& widget, engine::Object& box) const;

    /// A way from the edge of one widget to that of another.
    struct Way {
        engine::Vec3 start, end;
    };
    /// None when the middle of one lies on the other.
    static std::optional<Way> UseArrow(const engine::Widget& widget1, const engine::Widget& widget2);

    static constexpr auto Fields() {
        return ListFields(engine::Field("textBoxPrefab", &TextView::textBoxPrefab),
                          engine::Field("arrowTipPrefab", &TextView::arrowTipPrefab),
                          engine::Field("arrowShaftPrefab", &TextView::arrowShaftPrefab));
    }

protected:
    void Start() override;
    engine::Object& CreateEffect(const Widget& widget, const HighlightSettings& settings) override;
    void ReconfigureEffect(const Widget& widget, engine::Object& effect, const HighlightSettings& settings) override;

private:
    static void KeepOnScreen(engine::Object& box);
    void CreateArrow(const Way& way, engine::Object& parent, TextElements& elements) const;
    void CreateShaft(const Way& way, engine::Object& parent, TextElements& elements) const;
};

}  // namespace game
