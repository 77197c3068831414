#pragma once

#include "engine/widgets/label.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The bubble of a line that the player confirms, as high as its words need. What the game itself has to say stands
/// there in the player's language too.
class PromptBubble : public engine::Component {
public:
    /// Before what hangs on the bubble's sides.
    static constexpr int kLateOrder = -1;

    /// Both hang in the bubble's middle; their boxes take their texts' heights.
    engine::Ref<engine::Label> message, translation;
    /// How high it is at least, and what stays free above and below the lines.
    int least = 140;
    int edge = 26;

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("message", &PromptBubble::message), Field("translation", &PromptBubble::translation),
                          Field("least", &PromptBubble::least), Field("edge", &PromptBubble::edge));
    }

protected:
    void Start() override;
    void Enabled() override { Count(1); }
    void Disabled() override { Count(-1); }
    void LateFrame() override;

private:
    void OnSubtitle(const std::string& text);
    static void Count(int more);

    LabelText text_;
};

}  // namespace game
