#pragma once

#include "engine/core/instances.h"
#include "game/core/events/dispatcher.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct ManagerConfigEvents {
    static constexpr std::string_view ENABLE_SKILL_SELECTION_CHANGED = "ManagerConfig.ENABLE_SKILL_SELECTION_CHANGED";
    static constexpr std::string_view ENABLE_EXIT_BUTTON_CHANGED = "ManagerConfig.ENABLE_EXIT_BUTTON_CHANGED";
    static constexpr std::string_view ENABLE_GENDER_BUTTON_CHANGED = "ManagerConfig.ENABLE_GENDER_BUTTON_CHANGED";
    static constexpr std::string_view ENABLE_QA_UI_CHANGED = "ManagerConfig.ENABLE_QA_UI_CHANGED";
    static constexpr std::string_view ENABLE_CHANGE_COURSE_CHANGED = "ManagerConfig.ENABLE_CHANGE_COURSE_CHANGED";
    static constexpr std::string_view ENABLE_TUTORIAL_BUTTON_VIEWS_CHANGED =
        "ManagerConfig.ENABLE_TUTORIAL_BUTTON_VIEWS_CHANGED";
};

/// Which controls of the menus may be used at the moment. Activities switch them, and each set raises its event.
class ManagerConfigModel {
public:
    static ManagerConfigModel& Instance() { return engine::Single<ManagerConfigModel>(); }

    template <auto Event>
    class Switch {
    public:
        explicit Switch(bool on) : on_(on) {}
        operator bool() const { return on_; }
        Switch& operator=(bool on) {
            on_ = on;
            Dispatcher::Instance().Dispatch(*Event);
            return *this;
        }

    private:
        bool on_;
    };
    using Events = ManagerConfigEvents;

    Switch<&Events::ENABLE_SKILL_SELECTION_CHANGED> enableSkillSelection{true};
    Switch<&Events::ENABLE_EXIT_BUTTON_CHANGED> enableExitButton{false};
    Switch<&Events::ENABLE_GENDER_BUTTON_CHANGED> enableGenderButton{true};
    Switch<&Events::ENABLE_QA_UI_CHANGED> enableQAUIButton{false};
    Switch<&Events::ENABLE_CHANGE_COURSE_CHANGED> enableChangeCourseButton{true};
    /// They look greyed while a new player does the first goal.
    Switch<&Events::ENABLE_TUTORIAL_BUTTON_VIEWS_CHANGED> enableTutorialButtonViews{true};
};

}  // namespace game
