/*
 * Opens the review page, posts feedback, signs players up for a mailing list and handles score
 * challenges. Rating, feedback text and e-mail address are read from the store at the time of the
 * call, so they must be there before. Feedback is sent without waiting for an answer, whereas a
 * sign-up runs as a coroutine that retries and writes its progress back to the store. Sign-ups and
 * challenges are also reported to analytics.
 */
#include "game/services/customer_engagement.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/device/device.h"
#include "game/core/analytics_const.h"
#include "game/core/console/shell_executer.h"
#include "game/core/env_model.h"
#include "game/core/events/engine_callbacks.h"
#include "game/core/store/redirect.h"
#include "game/core/store/string_table.h"
#include "game/core/store/text_ids.h"
#include "game/core/version_service.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/services/all_analytics_services.h"
#include "game/ui/popups/popup_factory_service.h"

namespace game {

namespace {

using Action = BramAnalyticsConst::GameAction;

std::string Text(std::string_view key) { return Globals::Instance().Get<std::string>(key); }
std::string MailingListAddress() { return Text("sheet.config.mailing_list_url.value"); }

void Report(const std::string& action, const std::string& label, int64_t value) {
    AllAnalyticsServices::Instance().LogEvent(BramAnalyticsConst::Category::MAP, action, label, value);
}

/// Empty when the reply gives no reason.
std::string ErrorOf(const std::string& body) {
    // A body that isn't JSON, such as an HTML error page, counts as giving no reason.
    try {
        return engine::Json::Parse(body)["error"].Text();
    } catch (const engine::JsonError&) {
        return {};
    }
}

}  // namespace

CustomerEngagement& CustomerEngagement::Instance() { return engine::Single<CustomerEngagement>(); }

bool CustomerEngagement::TakesReviews() { return !EnvModel::Instance().reviewURL.empty(); }
bool CustomerEngagement::TakesFeedback() { return !EnvModel::Instance().reviewDivertURL.empty(); }
bool CustomerEngagement::HasMailingList() { return !MailingListAddress().empty(); }

void CustomerEngagement::LaunchPlatformAppReview() {
    // The address isn't checked here; TakesReviews tells whether there is one.
    engine::Device::Instance().OpenLink(EnvModel::Instance().reviewURL);
}

void CustomerEngagement::SendFeedback() {
    const EnvModel& env = EnvModel::Instance();
    // TakesFeedback should be asked first, as an empty address isn't caught here.
    engine::Web::Instance()
        .PostForm(env.reviewDivertURL,
                  {{"client_id", engine::Device::Instance().Identifier()},
                   {"rating", engine::Format("{}", Globals::Instance().Get<int>(FEEDBACK_RATING))},
                   {"feedback", Text(FEEDBACK_REVIEW)},
                   {"platform", env.platform()},
                   {"version", VersionService::Instance().Version},
                   {"env", env.name()}})
        .Drop();
}

void CustomerEngagement::SubscribeToMailingList() {
    Report(Action::MAILING_LIST, "email_submitted", 1);
    // Both keys are set before the routine starts, because it writes to them itself when it
    // finishes and its result must not be overwritten.
    Globals::Instance().Set(MAILING_LIST_UNANSWERED, false);
    Globals::Instance().Set(MAILING_LIST_STATE, "submitting");
    EngineCallbacks::Instance().StartRoutine(
        SendToMailingList(MailingListAddress(), {{"email", Text(EMAIL)}, {"list", "cross_promo"}}));
}

// Address and form are taken by value so that they live in the coroutine's frame: references to
// the caller's temporaries would dangle after the first wait.
engine::Routine CustomerEngagement::SendToMailingList(std::string address, engine::WebHeaders form) {
    // Each sign-up takes the next number. If a second one starts while the first waits for its
    // reply, the first holds 1 but finds 2 in the member, and leaves without touching the store.
    const int signUp = ++signUp_;
    for (int attempt = 0; attempt < 3; ++attempt) {
        // The three attempts start after waits of 0, 0.5 and 1 second.
        if (attempt > 0) co_await engine::Seconds{attempt * 0.5};
        const engine::WebResponse response = co_await engine::Web::Instance().PostForm(address, form);
        // The player has changed the address meanwhile.
        if (signUp != signUp_) co_return;
        // No usable answer came back, so the next attempt follows. Statuses below 400 count as
        // success, including redirects.
        if (!response.error.empty()) continue;
        if (response.status < 400) {
            Globals::Instance().Set(MAILING_LIST_STATE, "success");
            Report(Action::MAILING_LIST, "email_successfully_added", 1);
            co_return;
        }
        // These two are final answers: the player gets to see the reason, and nothing is sent
        // again.
        if (response.status == 400 || response.status == 500) {
            const std::string error = ErrorOf(response.body);
            Globals::Instance().Set(
                MAILING_LIST_ERROR,
                error.empty() ? StringTable::TextOf(TextIds::operationFailedRetryPopupDefaultMsg) : error);
            // The label takes the server's own reason and not the default text, so without a
            // reason it is just "email_error_".
            Report(Action::MAILING_LIST, "email_error_" + error, 1);
            // Set after the error text, so that whoever reacts to the state finds the matching
            // text already in the store.
            Globals::Instance().Set(MAILING_LIST_STATE, "error");
            co_return;
        }
        // Other statuses from 400 on, such as 404 or 503, are logged and tried again.
        engine::Log::Warning("The mailing list's server answered with {}", response.status);
    }
    // Reached when no attempt brought a final answer. The state remains "submitting"; this flag
    // alone tells of the failure.
    Globals::Instance().Set(MAILING_LIST_UNANSWERED, true);
}

void CustomerEngagement::IssueChallenge(const std::string& title, const std::string& message,
                                        const std::string& analyticsLabel) {
    // Title and message are put in place before the popup opens, so it can show them from the
    // start.
    Redirect::Create(title, "runtime.challenge.title");
    Redirect::Create(message, "runtime.challenge.message");
    PopupFactoryService::Instance().ShowPopup(Text("sheet.config.challenge_popup.value"));
    Report(Action::CHALLENGE_ISSUED, analyticsLabel, 0);
}

void CustomerEngagement::RunIfChallengeAchieved(ChallengeTypes challenge, const ChallengeDetails& details) {
    if (challenge != ChallengeTypes::SCORE) return;
    const engine::Value* adventure = details.Find("adventure");
    const engine::Value* requiredScore = details.Find("requiredScore");
    const engine::Value* label = details.Find("label");
    const engine::Value* command = details.Find("command");
    // All four details are needed, even if the challenge turns out to be failed; past this check
    // the pointers can be dereferenced.
    if (!adventure || !requiredScore || !label || !command)
        return engine::Log::Warning("Challenge details not properly configured");
    const std::string id = Convert<std::string>(*adventure);
    // An unknown activity ends here without a report, so it counts neither as failed nor as
    // passed.
    if (!ObjectivesModel::Instance().activities.Has(id)) return;
    using Saved = Progress::Activities;
    const int stars = Globals::Instance().Get<int>(Saved::Of(id).append(Saved::stars));
    // Compared as fractions, and an equal score passes: with 2.5 required, 2 stars fail and 3
    // pass.
    if (float(stars) < Convert<float>(*requiredScore))
        return Report(Action::CONDITIONAL, Convert<std::string>(*label) + "_failed", 0);
    Report(Action::CONDITIONAL, Convert<std::string>(*label) + "_passed", 1);
    std::string line = Convert<std::string>(*command);
    // The bar stands for a space in the configured command: "open|map" is run as "open map".
    std::ranges::replace(line, '|', ' ');
    ShellExecuter::Instance().Execute(line);
}

}  // namespace game
