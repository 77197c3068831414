#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"

namespace game {

/// What somebody asks, in the language of the course, and below it in the learner's own: one tap shows that, a second
/// one hides it. Where the page needs the room the two take turns in one place, and nothing below them moves. Another
/// button says the line again.
///
/// Its widget grows with the lines in sight.
class SpeechBubble : public engine::Component {
public:
    /// Holds the question, in either language.
    engine::Ref<engine::Label> question;
    /// The same in the other language. They also say how a line above and one below look.
    engine::Ref<engine::Label> said, translation;
    engine::Ref<engine::Button> translate, replay;
    /// How high it is at least, and how much stays free above and below the lines; the second ones where the page needs
    /// the room.
    float least = 112, tightLeast = 96;
    float edge = 22, tightEdge = 15;
    /// How high a translation below the line may become.
    int belowMost = 104;

    enum class Other { None, Said, Translation };
    /// Makes room for a new question and its `other` line, whose texts are still to be set. The line in the language of
    /// the course is the one in sight.
    void Arrange(Other other, bool isTight);

    static constexpr auto Fields() {
        using B = SpeechBubble;
        return ListFields(engine::Field("question", &B::question), engine::Field("said", &B::said),
                          engine::Field("translation", &B::translation), engine::Field("translate", &B::translate),
                          engine::Field("replay", &B::replay), engine::Field("least", &B::least),
                          engine::Field("tightLeast", &B::tightLeast), engine::Field("edge", &B::edge),
                          engine::Field("tightEdge", &B::tightEdge),
                          engine::Field("belowMost", &B::belowMost));
    }

    /// Before what is laid out below it.
    static constexpr int kLateOrder = -1;

protected:
    void Start() override;
    void LateFrame() override { FitLines(); }

private:
    void OnTranslate();
    void OnReplay();
    void UpdateReplay();
    void FitLines();

    /// In the language of the course, and in the learner's, which may be none.
    engine::Ref<engine::Label> asked_, native_;
    bool isTight_ = false;
};

}  // namespace game
