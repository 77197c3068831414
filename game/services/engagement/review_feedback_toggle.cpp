/*
 * Leads the player from stars to one of two ends: the store's page, or a second page whose stars
 * and words are sent as feedback. Start hooks up the buttons and the star bar. A change of stars
 * is copied to the second page and switches the review button, and OnReview chooses the way by the
 * bar's value.
 */
#include "game/services/engagement/review_feedback_toggle.h"

#include "game/services/customer_engagement.h"
#include "game/services/engagement/review_feedback_5_star_fx.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

using engine::Bind;
using engine::Log;

void ReviewFeedbackToggle::Start() {
    // A gap is logged once for each of the three groups, and the setup goes on.
    for (const bool isAssigned : {reviewPopup && feedbackPopup, reviewStarCount && feedbackStarCount, bool(feedbackString)})
        if (!isAssigned) Log::Error("Missing UI Assignment!");
    if (reviewButton) reviewButton->onClick.AddOnce(Bind<&ReviewFeedbackToggle::OnReview>(this));
    if (reviewStarCount) {
        reviewStarCount->onChange.Add(Bind<&ReviewFeedbackToggle::OnStars>(this));
        OnStars();
    }
    if (submitButton) submitButton->onClick.AddOnce(Bind<&ReviewFeedbackToggle::SubmitFeedback>(this));
}

void ReviewFeedbackToggle::OnReview() {
    // The value is a share, where 1 means all stars. With 0.8 CheckReviewValue opens the second
    // page, with 0 it does nothing.
    if (!reviewStarCount || reviewStarCount->Value() < 1) return CheckReviewValue();
    // Their words would get lost otherwise.
    if (!CustomerEngagement::TakesReviews()) return ShowFeedbackPopup();
    if (auto* effect = Get<ReviewFeedback5StarFX>()) effect->GiveFeedback();
    CustomerEngagement::LaunchPlatformAppReview();
    Close();
}

void ReviewFeedbackToggle::CheckReviewValue() {
    if (reviewStarCount && reviewStarCount->Value() > 0 && reviewStarCount->Value() < 1) ShowFeedbackPopup();
}

void ReviewFeedbackToggle::ShowFeedbackPopup() {
    if (reviewPopup) reviewPopup->SetActive(false);
    if (feedbackPopup) feedbackPopup->SetActive(true);
}

void ReviewFeedbackToggle::OnStars() {
    UpdateFeedbackPopupStarCount();
    if (reviewButton) reviewButton->SetEnabled(reviewStarCount->Value() > 0);
}

void ReviewFeedbackToggle::UpdateFeedbackPopupStarCount() {
    if (reviewStarCount && feedbackStarCount) feedbackStarCount->SetValue(reviewStarCount->Value());
}

void ReviewFeedbackToggle::SubmitFeedback() {
    // Turns the share back into a count: 0.5 on a bar with 4 steps gives 2 stars.
    const int stars = feedbackStarCount ? int(feedbackStarCount->Value() * float(feedbackStarCount->steps)) : 0;
    Globals::Instance().Set(CustomerEngagement::FEEDBACK_RATING, stars);
    Globals::Instance().Set(CustomerEngagement::FEEDBACK_REVIEW, feedbackInput ? feedbackInput->Text() : "");
    // Takes no arguments, so both entries are in the store before the call.
    CustomerEngagement::SendFeedback();
    Close();
}

void ReviewFeedbackToggle::GetFeedback() const {
    Log::Info("{}", feedbackStarCount ? feedbackStarCount->Value() : 0);
    Log::Info("{}", feedbackString ? feedbackString->Text() : "");
}

void ReviewFeedbackToggle::Close() {
    if (auto* view = Get<BaseMenuView>()) view->Close();
}

}  // namespace game
