/*
 * Holds the fixed texts that reports are built from, all known at compile time, with no state and
 * no functions. The first struct is one flat list, while the second sorts its texts into nested
 * structs, so that a category, an action and a label are picked from separate scopes. A static
 * constexpr member is implicitly inline, so many sources can include the header without a
 * definition elsewhere. Code refers to the member and a report carries the text, so renaming a
 * member leaves reports as they are, while editing a text changes them.
 */
#pragma once

namespace game {

/// What reports are called. Each text is its member's name unless it says otherwise.
struct AnalyticsConst {
    // These are char arrays, so `==` between two of them compares addresses; compare through
    // std::string_view or std::string instead.
    static constexpr char INVITE[] = "INVITE";
    // Here the text differs from the member's name: a report says SENT_TO.
    static constexpr char INVITE_RECIPIENTS[] = "SENT_TO";
    static constexpr char APP_VERSION[] = "APP_VERSION";
    static constexpr char LOADING[] = "LOADING";
    static constexpr char LOADING_SCREEN[] = "LOADING_SCREEN";
    static constexpr char AB_TESTS[] = "AB_TESTS";
    static constexpr char AB_TEST_ID[] = "AB_TEST_ID";
    static constexpr char SEGMENT_ID[] = "SEGMENT_ID";
    static constexpr char APP_START[] = "APP_START";
    // LOAD begins LOADING, which begins LOADING_SCREEN, so a match by prefix would mix the three
    // up.
    static constexpr char LOAD[] = "LOAD";
    static constexpr char USER_UPDATE[] = "USER_UPDATE";
    static constexpr char LANGUAGE[] = "LANGUAGE";
    static constexpr char BUNDLE_ID[] = "BUNDLE_ID";
    static constexpr char SOURCE[] = "SOURCE";
    static constexpr char FIRST_CACHE_MISS[] = "FIRST_CACHE_MISS";
    static constexpr char AUTOBOT[] = "AUTOBOT";
    static constexpr char RAM[] = "RAM";
    static constexpr char NOTIFICATION_CLICKED[] = "NOTIFICATION_CLICKED";
    static constexpr char DEVICE_TOKEN[] = "DEVICE_TOKEN";
};

// The nesting lets one word stand in several roles: VOICE is a category and also a settings label.
// Both have the same text, so a bare "VOICE" doesn't tell which of them was meant.
struct BramAnalyticsConst {
    struct Category {
        static constexpr char ADVENTURE[] = "ADVENTURE";
        static constexpr char SETTINGS[] = "SETTINGS";
        static constexpr char MAP[] = "MAP";
        static constexpr char GOAL[] = "GOAL";
        static constexpr char GOAL_STEP[] = "GOAL_STEP";
        static constexpr char VOICE[] = "VOICE";
    };
    struct GameAction {
        static constexpr char LOAD_START[] = "LOAD_START";
        static constexpr char LOAD_COMPLETE[] = "LOAD_COMPLETE";
        static constexpr char PLAY_START[] = "PLAY_START";
        static constexpr char REPLAY_START[] = "REPLAY_START";
        static constexpr char PLAY_COMPLETE[] = "PLAY_COMPLETE";
        static constexpr char COMPLETE_EXIT[] = "COMPLETE_EXIT";
        static constexpr char EARLY_EXIT[] = "EARLY_EXIT";
        static constexpr char FPS[] = "FPS";
        static constexpr char LOW_FPS[] = "LOW_FPS";
        static constexpr char START_PROMPT[] = "START_PROMPT";
        static constexpr char CLICK_OUT[] = "CLICK_OUT";
        static constexpr char CLICK_IN[] = "CLICK_IN";
        static constexpr char RECORDING_START[] = "RECORDING_START";
        static constexpr char RECORDING_ERROR[] = "RECORDING_ERROR";
        static constexpr char RECORDING_CORRECT[] = "RECORDING_CORRECT";
        static constexpr char RECORDING_WRONG[] = "RECORDING_WRONG";
        static constexpr char CONDITIONAL[] = "CONDITIONAL";
        static constexpr char CHALLENGE_ISSUED[] = "CHALLENGE_ISSUED";
        static constexpr char MAILING_LIST[] = "MAILING_LIST";
        static constexpr char SCREEN[] = "SCREEN";
        static constexpr char FIRST_OPEN[] = "FIRST_OPEN";
    };
    struct SettingsAction {
        static constexpr char TOGGLE[] = "TOGGLE";
        static constexpr char CHANGE[] = "CHANGE";
        static constexpr char EXIT[] = "EXIT";
        static constexpr char HEARTBEAT[] = "HEARTBEAT";
    };
    struct SettingsLabel {
        static constexpr char VOICE[] = "VOICE";
        static constexpr char SFX[] = "SFX";
        // Lower case, unlike the labels beside it, and a plain comparison of texts sees that
        // difference.
        static constexpr char GENDER[] = "gender";
        static constexpr char SKILL[] = "SKILL";
    };
    struct Custom {
        static constexpr char ACTIVITY_ID[] = "ACTIVITY_ID";
        static constexpr char MOD_ID[] = "MOD_ID";
        static constexpr char CLIENT_ID[] = "CLIENT_ID";
        static constexpr char SESSION_ID[] = "SESSION_ID";
        static constexpr char HIT_TIMESTAMP[] = "HIT_TIMESTAMP";
    };
    struct VoiceAction {
        static constexpr char ERROR[] = "ERROR";
    };
};

}  // namespace game
