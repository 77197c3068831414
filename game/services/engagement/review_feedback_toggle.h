#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/progress_bar.h"

namespace game {

/// Asks the player for stars. All of them lead to the store's page where there is one, fewer to a second page, for
/// words to the people behind the game. Stands beside the popup's menu view.
class ReviewFeedbackToggle : public engine::Component {
public:
    /// The two pages.
    engine::Ref<engine::Object> reviewPopup, feedbackPopup;
    /// With steps, one a star.
    engine::Ref<engine::ProgressBar> reviewStarCount, feedbackStarCount;
    /// Shows what is typed.
    engine::Ref<engine::Label> feedbackString;
    engine::Ref<engine::InputField> feedbackInput;
    /// They end the pages; both may be missing. The first one waits for stars.
    engine::Ref<engine::Button> reviewButton, submitButton;

    /// Neither none nor all: the second page opens.
    void CheckReviewValue();
    void UpdateFeedbackPopupStarCount();
    /// Sends stars and words, and closes the popup.
    void SubmitFeedback();
    /// Logs them.
    void GetFeedback() const;

    static constexpr auto Fields() {
        using engine::Field;
        using T = ReviewFeedbackToggle;
        return ListFields(Field("reviewPopup", &T::reviewPopup), Field("feedbackPopup", &T::feedbackPopup),
                          Field("reviewStarCount", &T::reviewStarCount),
                          Field("feedbackStarCount", &T::feedbackStarCount), Field("feedbackString", &T::feedbackString),
                          Field("feedbackInput", &T::feedbackInput), Field("reviewButton", &T::reviewButton),
                          Field("submitButton", &T::submitButton));
    }

protected:
    void Start() override;

private:
    void ShowFeedbackPopup();
    void OnReview();
    void OnStars();
    void Close();
};

}  // namespace game
