#pragma once

#include "engine/widgets/label.h"

namespace game {

/// Gives a label its font: a fixed one, or that of the player's native language, and the label's own while the language
/// has none.
class FontView : public engine::Component {
public:
    /// The name of a font below "Fonts/".
    std::string font;
    /// A font itself, where `font` names none.
    std::shared_ptr<engine::Font> fontObject;
    /// None takes the one beside it.
    engine::Ref<engine::Label> label;

    /// With a language the font is that of the player's native one, else the fixed one.
    void SetFont(const std::string& language);

    static constexpr auto Fields() {
        return ListFields(engine::Field("font", &FontView::font), engine::Field("fontObject", &FontView::fontObject),
                          engine::Field("label", &FontView::label));
    }

protected:
    void Created() override;
    void Start() override;

private:
    bool IsFixed() const { return !font.empty() || fontObject; }
    std::shared_ptr<engine::Font> FixedFont() const;

    std::shared_ptr<engine::Font> forcedFont_;
    /// The label's, once a language has replaced it.
    std::shared_ptr<engine::Font> ownFont_;
};

}  // namespace game
