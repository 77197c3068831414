#pragma once

#include "game/presentation/conversation/questions/question_mode.h"

namespace game {

/// One to five stars, or none at all. The answer is the rating itself.
class RatingMode : public QuestionMode {
public:
    const engine::Ref<Object>& Page() const override { return Ui().feedbackPanel; }
    void SetUp(const ConversationUIParams& record, bool cheatShowAnswer) override;
    void Reset() override;

private:
    void Bind() override;
    void ratingClicked();
    void ratingDismissed() { SendRating(0); }
    void SendRating(int rating);
};

}  // namespace game
