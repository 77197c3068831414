#pragma once

#include <optional>
#include <string>

namespace game {

/// Events of the shared dispatcher, without payload.
struct QAUIInterfaceEvents {
    static constexpr std::string_view ACTIVITY_ID_CHANGED = "QAUIInterface.ACTIVITY_ID_CHANGED";
    static constexpr std::string_view GOAL_ID_CHANGED = "QAUIInterface.GOAL_ID_CHANGED";
    static constexpr std::string_view MOD_TYPE_CHANGED = "QAUIInterface.MOD_TYPE_CHANGED";
};

/// What the adventure tells testers about itself. Each set raises its event.
class QAUIInterfaceModel {
public:
    using Text = std::optional<std::string>;

    static QAUIInterfaceModel& Instance();

    const Text& activityID() const { return activityID_; }
    void SetActivityID(Text id);
    /// None while no goal is played.
    const Text& goalID() const { return goalID_; }
    void SetGoalID(Text id);
    const Text& modType() const { return modType_; }
    void SetModType(Text mode);

private:
    Text activityID_, goalID_, modType_;
};

}  // namespace game
