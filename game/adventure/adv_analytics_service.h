/*
 * Declares how the adventure reports what the player does. Callers use the interface that Instance
 * returns, so they don't notice when SetInstance exchanges the object behind it. The standard
 * implementation adds the adventure's parameters and passes the report on, and the voice reports
 * are built on top of it. The constants at the end give the names used in reports one spelling.
 */
#pragma once

#include "game/core/i_analytics_service.h"

namespace game {

// Default arguments come from the type a call is made through, not from the object. Calls through
// Instance use the ones here, so an override should repeat the same defaults.
class IAdvAnalyticsService {
public:
    using Parameters = IAnalyticsService::Parameters;

    virtual ~IAdvAnalyticsService() = default;
    virtual void LogEvent(const std::string& category, const std::string& action, const std::string& label,
                          int64_t value, const Parameters& additionalParams = {}) = 0;
    virtual void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name,
                           const std::string& label, const Parameters& p = {}) = 0;
    virtual void LogScreen(const std::string& title, const Parameters& p = {}) = 0;
};

/// Reports of the adventure. Each says which activity it is about, in which play mode, and which goal and element the
/// player is at; parameters of the caller's own go before those.
class AdvAnalyticsService : public IAdvAnalyticsService {
public:
    // The reference gives no ownership; the object belongs to the shared pointer that SetInstance
    // replaces.
    static IAdvAnalyticsService& Instance();
    /// From here on another one reports, until the application ends.
    static void SetInstance(std::shared_ptr<IAdvAnalyticsService> service);

    void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value,
                  const Parameters& additionalParams = {}) override;
    void LogTiming(const std::string& category, int64_t milliseconds, const std::string& name, const std::string& label,
                   const Parameters& p = {}) override;
    /// As "adv_" + activity + "_" + mode + "_" + title.
    void LogScreen(const std::string& title, const Parameters& p = {}) override;

    // Sends nothing itself: it reads the current model and returns a new set, so the caller's
    // parameters stay as they are.
    static Parameters GetAdvParams(const Parameters& extra = {});
};

/// Reports of spoken answers.
class AdvVoiceAnalytics {
public:
    // One shared object with no fields; the reports take all they need from the model and the
    // recorder.
    static AdvVoiceAnalytics& Instance();

    /// The pronunciation lesson's.
    std::string id() const;
    // Sends 0 as its value. The other three send the length of the recorder's clip, which
    // therefore has to be up to date before they are called.
    void RecordingStart();
    void RecordingError();
    void RecordingCorrect();
    void RecordingWrong();

private:
    // Uses the category ADVENTURE and the adventure's id as the label.
    static void Report(const std::string& action, int64_t value);
};

/// Names in reports.
struct AdvAnalyticsConst {
    // These constants are plain character pointers, so comparing two with == compares addresses
    // and not text.
    static constexpr auto LOADING = "LOADING";
    static constexpr auto FULL = "FULL";
    static constexpr auto START = "START";
    static constexpr auto ANSWER = "ANSWER";
    static constexpr auto GOAL = "GOAL";
    static constexpr auto ALL_GOALS_COMPLETE = "ALL_GOALS_COMPLETE";
    static constexpr auto POPUP = "POPUP";
    static constexpr auto ENGAGE_GOAL = "ENGAGE_GOAL";
    static constexpr auto DISENGAGE_GOAL = "DISENGAGE_GOAL";
    static constexpr auto GOAL_COMPLETE = "GOAL_COMPLETE";
    static constexpr auto CONTENT = "CONTENT";
    static constexpr auto TRANSLATE = "TRANSLATE";
    static constexpr auto NAVIGATION = "NAVIGATION";
    static constexpr auto NAV_TO_GOAL = "NAV_TO_GOAL";
    static constexpr auto FREE_NAV = "FREE_NAV";
    static constexpr auto EXIT = "EXIT";
    static constexpr auto PLAY = "PLAY";
    static constexpr auto GOAL_PROGRESS = "GOAL_PROGRESS";
    static constexpr auto GOAL_STEP = "GOAL_STEP";
    static constexpr auto CORRECT_ANSWER = "CORRECT_ANSWER";
    static constexpr auto INCORRECT_ANSWER = "INCORRECT_ANSWER";
    static constexpr auto SCRIPT_ELEMENT_INDEX_1_BASED = "SCRIPT_ELEMENT_INDEX_1_BASED";
    static constexpr auto GOAL_ID = "GOAL_ID";
    // Has the activity and the mode in front of the goal's id, so equal goal ids in two activities
    // stay apart.
    static constexpr auto UNIQUE_GOAL_ID = "UNIQUE_GOAL_ID";
    static constexpr auto ANSWER_ID = "ANSWER_ID";
    static constexpr auto QUESTION_ID = "QUESTION_ID";
    // The one constant here whose text differs from its name: reports carry POINTS.
    static constexpr auto XP = "POINTS";
    static constexpr auto FEEDBACK = "FEEDBACK";
    static constexpr auto COMPLETED_ADVENTURE = "COMPLETED_ADVENTURE";
};

}  // namespace game
