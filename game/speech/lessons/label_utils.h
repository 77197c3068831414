#pragma once

#include "engine/assets/resources.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "game/speech/lessons/data.h"

namespace game::pronunciation {

/// Behind a word: lights up while the word sounds.
class LabelBackground : public engine::Component {
public:
    engine::Color lowlight, hightlight;
    /// The same for a word that the step is about.
    engine::Color special_lowlight, special_hightlight;
    /// None takes the one beside it.
    engine::Ref<engine::Widget> widget;
    /// Which of the text's pieces it is.
    int piece = 0;
    /// Seconds of the line's audio; far from any for a word that nobody has measured.
    float start = -100, end = -100;
    bool special = false;
    /// Seconds that the light takes to come and to go.
    float ramp = 0.2f;
    /// How far it reaches over the word's sides.
    engine::Vec2 margin;

    void SetSize(int width, int height);
    void OnTimeChanged(float time);

    static constexpr auto Fields() {
        using engine::Field;
        using B = LabelBackground;
        return ListFields(Field("lowlight", &B::lowlight), Field("hightlight", &B::hightlight),
                          Field("special_lowlight", &B::special_lowlight),
                          Field("special_hightlight", &B::special_hightlight), Field("widget", &B::widget),
                          Field("ramp", &B::ramp), Field("margin", &B::margin));
    }

protected:
    void Start() override;

private:
    engine::Widget* FindWidget();
};

/// Texts whose pieces, words or sounds, are coloured, can be tapped and have something behind them each.
class LabelUtils {
public:
    /// Where a piece stands in the marked-up text. `last` comes before `first` for one that wasn't found.
    struct Indices {
        int first = 0, last = 0;
        bool operator==(const Indices&) const = default;
    };

    /// The text as a label takes it: each piece is a link that says its number, and around them all is link -1. Pieces
    /// are looked for from left to right in `key`, which is the text itself or its lower-case form.
    static std::string SetWordColor(const std::string& text, const std::string& key, const List<std::string>& pieces,
                                    const List<engine::Color>& colors, const engine::Color& defaultColor,
                                    const List<bool>& underline, List<Indices>& indices);
    /// A copy of the template, which has a `LabelBackground`, behind each piece.
    static List<engine::Ref<LabelBackground>> AddWordBackgrounds(
        engine::Object& parent, const engine::Template& background, const engine::Label& label,
        const List<Indices>& indices, const List<bool>& highlighted, const Data::Timing* timings);

    /// Objects that are used again and again; there are more of them as they are needed, and those that aren't are off.
    using Cache = List<engine::Ref<engine::Object>>;
    /// A coloured sprite behind each piece. The template has a `Sprite`.
    static List<engine::Ref<engine::Sprite>> SetBackgroundColors(
        engine::Object& parent, const engine::Template& background, Cache& cache, const engine::Label& label,
        const List<Indices>& indices, const List<engine::Color>& colors, const engine::Color& defaultColor);
    /// Lights each of them up while its piece sounds. `ramp` is how long that takes to come and to go, and all light is
    /// gone at `maxTime`.
    static void SetHighlight(float time, float maxTime, float ramp, const Data::Timing& times,
                             const List<engine::Ref<engine::Sprite>>& sprites,
                             const List<engine::Color>& backgroundColors, const List<engine::Color>& highlightColors,
                             const engine::Color& defaultBackground, const engine::Color& defaultHighlight);
    /// A mark in each gap that has an alert: the first lies before the first piece, the last behind the last one.
    static Cache SetAlert(engine::Object& parent, const engine::Template& mark, Cache& cache,
                          const engine::Label& label, const List<Indices>& indices, const List<bool>& alerts);
};

/// Shows the sound that the step is about on the label beside it.
class FocusedPhoneme : public engine::Component {
protected:
    void Start() override;

private:
    void OnPhonemeChanged(const std::string& phoneme);
};

}  // namespace game::pronunciation
