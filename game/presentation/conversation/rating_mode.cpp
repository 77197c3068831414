/*
 * Shows a question answered with a slider and sends the chosen rating as its answer. A global
 * flag, cleared by setupFeedback, lets only one rating through for each question.
 */
#include "game/presentation/conversation/conversation_ui_view.h"

#include "game/core/store/globals.h"

namespace game {

namespace {
/// The question that shows has its rating.
constexpr std::string_view kRatingSent = "runtime.rating.sent";
constexpr int kBestRating = 5;
}  // namespace

void ConversationUIView::setupFeedback(const ConversationUIParams& record) {
    const ConversationUIHelper& ui = *uiHelper_;
    BeginQuestion(record, ui.feedbackPanel);
    Globals::Instance().Set(kRatingSent, false);
    if (record.instructions) SetPrepared(ui.feedbackInstructionsLabel, record.instructions->textNative());
    if (!record.question) return;
    // A line without text for these speakers falls back to the plain asked text.
    const std::string text = record.question->textByKind(speakerIsMale_, playerIsMale_);
    ShowQuestion(ui.ratingQuestion, *record.question, text.empty() ? AskedText(*record.question) : text, 0);
}

void ConversationUIView::ratingClicked() {
    engine::Slider& slider = *uiHelper_->ratingSlider;
    if (slider.Value() <= 0) return;
    // Adding 0.2 before cutting off gives 1 to 5: 0.5 becomes 3.5 and so 3, while 0.9 becomes 5.5
    // and is capped at 5.
    const int rating = std::min(int((slider.Value() + 0.2f) * kBestRating), kBestRating);
    // First, since the answer may bring the next question.
    slider.SetValue(float(rating) / kBestRating);
    SendRating(rating);
}

void ConversationUIView::SendRating(int rating) {
    Globals& globals = Globals::Instance();
    if (globals.Get<bool>(kRatingSent)) return;
    // Set before sending, because the next question may clear it during the call.
    globals.Set(kRatingSent, true);
    SendAnswer(rating);
}

}  // namespace game
