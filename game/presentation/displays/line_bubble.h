#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The bubble of a line that is said in the scene, as high as its words need. One tap shows the line in the player's
/// language below it, a second one hides that. What the game itself has to say stands there in both from the start.
class LineBubble : public engine::Component {
public:
    /// Before what hangs on the bubble's sides.
    static constexpr int kLateOrder = -1;

    /// Both hang in the bubble's middle; their boxes take their texts' heights.
    engine::Ref<engine::Label> message, translation;
    /// Hidden for a line that has no translation.
    engine::Ref<engine::Button> translate;
    /// Says the line again. It stands before the other button, or in its place.
    engine::Ref<engine::Widget> replay;
    /// How high it is at least, and what stays free above and below the lines.
    int least = 140;
    int edge = 26;
    /// The two take turns in one place, and the bubble doesn't grow: for where something else lies above it.
    bool inTurns = false;
    /// As wide as the screen lets it be, up to this; 0 leaves its width alone.
    int mostWidth = 0;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("message", &LineBubble::message), Field("translation", &LineBubble::translation),
                          Field("translate", &LineBubble::translate), Field("replay", &LineBubble::replay),
                          Field("least", &LineBubble::least), Field("edge", &LineBubble::edge),
                          Field("inTurns", &LineBubble::inTurns), Field("mostWidth", &LineBubble::mostWidth));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnSubtitle(const std::string& text);
    void OnTranslate();

    LabelText text_;
};

}  // namespace game
