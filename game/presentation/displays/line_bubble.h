#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// The bubble of a line that somebody says. It grows with the words, then the letters shrink, and a text that is still too
/// long is shown whole all the same. One tap shows the same in the other language, below it or in its place, and a second
/// one hides that. Another button says the line again.
class LineBubble : public engine::Component {
public:
    /// Before what hangs on the bubble's sides.
    static constexpr int kLateOrder = -1;

    /// Both hang in the bubble's middle; their boxes take their texts' heights. Whoever shows the line fills the first.
    engine::Ref<engine::Label> message, translation;
    /// Hidden for a line that has no translation.
    engine::Ref<engine::Button> translate;
    /// It stands before the other button, or in its place.
    engine::Ref<engine::Button> replay;
    /// How high it is at least, and what stays free above and below the lines; the second ones where they take turns.
    int least = 140, leastInTurns = 108;
    int edge = 26, edgeInTurns = 22;
    /// Free below the lines on an upright screen, where the buttons have no room beside them.
    int uprightFoot = 0;
    /// The two take turns in one place, and the bubble doesn't grow: for where something else needs the room.
    bool inTurns = false;
    /// How high the line may become then before its letters shrink; 0 leaves that to its label.
    int mostInTurns = 0;
    /// As wide as the screen lets it be, up to this; 0 leaves its width alone.
    int mostWidth = 0;
    /// The line is the subtitle, and its translation is known. What the game itself has to say stands there in both
    /// languages from the start.
    bool followsSubtitle = true;

    /// The line in the other language; empty for none. One that `isShown` needs no button.
    void Translate(const std::string& other, bool isShown = false);

    static constexpr auto Fields() {
        using engine::Field;
        using B = LineBubble;
        return ListFields(Field("message", &B::message), Field("translation", &B::translation),
                          Field("translate", &B::translate), Field("replay", &B::replay), Field("least", &B::least),
                          Field("leastInTurns", &B::leastInTurns), Field("edge", &B::edge),
                          Field("edgeInTurns", &B::edgeInTurns), Field("uprightFoot", &B::uprightFoot),
                          Field("inTurns", &B::inTurns), Field("mostInTurns", &B::mostInTurns),
                          Field("mostWidth", &B::mostWidth), Field("followsSubtitle", &B::followsSubtitle));
    }

protected:
    void Start() override;
    void LateFrame() override;

private:
    void OnSubtitle(const std::string& text);
    void OnTranslation();
    void OnTranslate();
    void OnReplay();
    void UpdateReplay();

    /// How high one of the two may become.
    struct Limit {
        void Fit(engine::Label& label, int other);

        /// The label's own.
        int most = 0;
        /// What its text takes in any case, and what that was measured for.
        int least = 0, width = 0;
        std::string text;
    };

    LabelText text_;
    Limit message_, translation_;
};

}  // namespace game
