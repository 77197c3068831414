/*
 * Turns the slider's position into a rating from 1 to 5 and sends it as the answer, once for each
 * question. `SetUp` clears the flag that `SendRating` sets.
 */
#include "game/presentation/conversation/questions/rating_mode.h"

#include "game/core/store/globals.h"

namespace game {

namespace {
/// The question that shows has its rating.
constexpr std::string_view kRatingSent = "runtime.rating.sent";
constexpr int kBestRating = 5;
}  // namespace

void RatingMode::Bind() {
    Ui().ratingSlider->onChange.Add(engine::Bind<&RatingMode::ratingClicked>(this));
    Ui().ratingNAButton->onClick.Add(engine::Bind<&RatingMode::ratingDismissed>(this));
}

void RatingMode::Reset() { Ui().ratingSlider->SetValue(0); }

void RatingMode::SetUp(const ConversationUIParams& record, bool) {
    const ConversationUIHelper& ui = Ui();
    Globals::Instance().Set(kRatingSent, false);
    if (record.instructions) SetPrepared(ui.feedbackInstructionsLabel, AskedInNative(*record.instructions));
    if (!record.question) return;
    const std::string text = AskedByKind(*record.question);
    ShowQuestion(ui.ratingQuestion, *record.question, text.empty() ? AskedText(*record.question) : text, 0);
}

void RatingMode::ratingClicked() {
    engine::Slider& slider = *Ui().ratingSlider;
    // `Reset` puts the slider at 0, which stands for no rating.
    if (slider.Value() <= 0) return;
    // Rounds up to the next fifth: 0.5 gives int(0.7 * 5) = 3, and the slider moves to 0.6. A full
    // slider would give 6, hence the limit.
    const int rating = std::min(int((slider.Value() + 0.2f) * kBestRating), kBestRating);
    // First, since the answer may bring the next question.
    slider.SetValue(float(rating) / kBestRating);
    SendRating(rating);
}

void RatingMode::SendRating(int rating) {
    Globals& globals = Globals::Instance();
    if (globals.Get<bool>(kRatingSent)) return;
    // Set before sending: the answer may set up the next question, and setting it afterwards would
    // block that one's rating.
    globals.Set(kRatingSent, true);
    SendAnswer(rating);
}

}  // namespace game
