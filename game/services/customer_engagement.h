#pragma once

#include "engine/core/enums.h"
#include "engine/core/routine.h"
#include "engine/net/web.h"
#include "game/core/store/globals.h"
#include "game/learning/neighbours/i_customer_engagement.h"

namespace game {

enum class ChallengeTypes { SCORE };

/// Asks the player for something: a review, feedback, an address, or another try at an activity.
class CustomerEngagement : public ICustomerEngagement {
public:
    /// Of a challenge, by name: "adventure" (an activity's id), "requiredScore" (stars), "label" (for the analytics)
    /// and "command", with "|" for each blank.
    using ChallengeDetails = Dictionary<std::string, engine::Value>;

    // Keys of the store.
    static constexpr std::string_view FEEDBACK_RATING = "feedback.rating";
    static constexpr std::string_view FEEDBACK_REVIEW = "feedback.review";
    /// The address for the mailing list.
    static constexpr std::string_view EMAIL = "runtime.player.email";
    /// "submitting", "success" or "error". Without an answer it stays "submitting".
    static constexpr std::string_view MAILING_LIST_STATE = "runtime.mailing_list.state";
    /// True once no answer is waited for any more.
    static constexpr std::string_view MAILING_LIST_UNANSWERED = "runtime.mailing_list.unanswered";
    /// Why the server refused.
    static constexpr std::string_view MAILING_LIST_ERROR = "runtime.mailing_list.error";

    static CustomerEngagement& Instance();

    // Has each an address behind it?
    static bool TakesReviews();
    static bool TakesFeedback();
    static bool HasMailingList();

    /// The store's page of this application.
    static void LaunchPlatformAppReview();
    /// Posts the player's stars and words; nobody hears how that went.
    static void SendFeedback();
    /// Signs "runtime.player.email" up. `MAILING_LIST_STATE` tells how it goes.
    void SubscribeToMailingList() override;

    /// Shows the texts of two keys in the popup that the content's settings name.
    static void IssueChallenge(const std::string& title, const std::string& message, const std::string& analyticsLabel);
    /// Runs the command if the activity has enough stars.
    static void RunIfChallengeAchieved(ChallengeTypes challenge, const ChallengeDetails& details);

private:
    engine::Routine SendToMailingList(std::string address, engine::WebHeaders form);

    /// The last sign-up's number. Only that one says how it went.
    int signUp_ = 0;
};

}  // namespace game
