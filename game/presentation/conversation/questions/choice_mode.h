#pragma once

#include "game/presentation/conversation/questions/question_mode.h"

namespace game {

/// One right answer among up to three wrong ones, each on its button.
class ChoiceMode : public QuestionMode {
public:
    const engine::Ref<Object>& Page() const override { return Ui().choicePanel; }
    void SetUp(const ConversationUIParams& record, bool cheatShowAnswer) override;
    void Reset() override;
    void SetButtonsEnabled(bool enabled) override;
    bool OnVoiceRecognitionResult(const std::string& option) override;
    void KeepAttempt() override;

private:
    struct AnswerButton {
        engine::Ref<Button> button;
        engine::Ref<Label> label;
    };
    std::array<AnswerButton, 4> AnswerButtons() const;
    void Bind() override;
    Array<int> ChoiceOrder(const ConversationUIParams& record, int count) const;
    template <int Number>
    void ButtonClicked() {
        buttonClicked(Number, *AnswerButtons()[Number - 1].button, false);
    }
    void buttonClicked(int num, const Button& button, bool showIncorrectFeedback);

    /// From a button's place to the answer it gives.
    Dictionary<int, int> buttonsToAnswersMap_;
    /// The button of each answer, the right one first.
    Array<int> buttonIndicesOrdered_;
    /// The lines on the buttons, by the button's place.
    std::array<Line, 4> buttonAnswers_;
};

}  // namespace game
