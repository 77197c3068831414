#pragma once

#include "engine/widgets/button.h"

namespace game {

enum class Verdict { None, Right, Wrong };

/// Shows on an answer, or on a page, whether it was right. What it has no widgets for stays as it is.
class VerdictMark : public engine::Component {
public:
    /// Its ground is tinted.
    engine::Ref<engine::Button> card;
    engine::Ref<engine::Widget> ground;
    /// Comes down on a right answer.
    engine::Ref<engine::Object> stamp;
    /// Keep clear of the stamp.
    engine::Ref<engine::Widget> words;
    /// Words, and what stands in their place before.
    engine::Ref<engine::Object> rightWord, wrongWord, before;

    void Show(Verdict verdict);

    static constexpr auto Fields() {
        using M = VerdictMark;
        return ListFields(engine::Field("card", &M::card), engine::Field("ground", &M::ground),
                          engine::Field("stamp", &M::stamp), engine::Field("words", &M::words),
                          engine::Field("rightWord", &M::rightWord), engine::Field("wrongWord", &M::wrongWord),
                          engine::Field("before", &M::before));
    }

private:
    Verdict shown_ = Verdict::None;
    engine::Color plain_;
    engine::Anchor wordsEnd_;
};

}  // namespace game
