#pragma once

#include <string_view>

namespace game {

/// The adventure's events on the shared dispatcher.
struct AdvEvent {
    static constexpr std::string_view LOAD_LEVEL = "ADV.LOAD_LEVEL";
    static constexpr std::string_view LOAD_LEVEL_ADDITIVE = "ADV.LOAD_LEVEL_ADDITIVE";
    static constexpr std::string_view CONTINUE_GOAL = "ADV.CONTINUE_GOAL";
    /// With a `FocusParams`: where the camera looks.
    static constexpr std::string_view CHANGE_FOCUS = "ADV.CHANGE_FOCUS";
    /// With an actor's id: its walk has ended.
    static constexpr std::string_view NAVIGATION_COMPLETE = "ADV.NAVIGATION_COMPLETE";
    static constexpr std::string_view PLAY_LAST_AUDIO = "ADV.PLAY_LAST_AUDIO";
    static constexpr std::string_view ACTOR_STOP_AUDIO = "ADV.ACTOR_STOP_AUDIO";
    /// With a `ConversationUIParams`: a question to show.
    static constexpr std::string_view SHOW_CONVERSATION_UI = "ADV.SHOW_CONVERSATION_UI";
    static constexpr std::string_view HIDE_CONVERSATION_UI = "ADV.HIDE_CONVERSATION_UI";
    static constexpr std::string_view PAUSE_CONVERSATION = "ADV.PAUSE_CONVERSATION";
    static constexpr std::string_view UNPAUSE_CONVERSATION = "ADV.UNPAUSE_CONVERSATION";
    /// With a line in the labels' markup.
    static constexpr std::string_view ADD_MESSAGE_TO_HISTORY_UI = "ADV.ADD_MESSAGE_TO_HISTORY_UI";
    static constexpr std::string_view TELEPORT_FADE_OUT = "ADV.TELEPORT_FADE_OUT";
    static constexpr std::string_view TELEPORT_FADE_IN = "ADV.TELEPORT_FADE_IN";
    static constexpr std::string_view FADE_OUT_AMBIENT = "ADV.FADE_OUT_AMBIENT";
    static constexpr std::string_view FADE_IN_AMBIENT = "ADV.FADE_IN_AMBIENT";
    /// With a `FollowParams`.
    static constexpr std::string_view LOOK_AT = "ADV.LOOK_AT";
    /// With an `ActorAnimateParams`.
    static constexpr std::string_view ACTOR_ANIMATE = "ADV.ACTOR_ANIMATE";
    /// The loading screen goes.
    static constexpr std::string_view MODEL_LOAD_COMPLETE = "ADV.MODEL_LOAD_COMPLETE";
    static constexpr std::string_view MODEL_READY = "ADV.MODEL_READY";
    /// Every scene is loaded: its spots are checked now.
    static constexpr std::string_view LOAD_COMPLETE_CHECK_RULES = "ADV.MODEL_LEVEL_CHANGE";
    static constexpr std::string_view MODEL_SKYBOX_CHANGED = "ADV.MODEL_SKYBOX_CHANGED";
    static constexpr std::string_view MODEL_AVATARS_CHANGED = "ADV.MODEL_AVATARS_CHANGED";
    static constexpr std::string_view MODEL_LEVEL_CHANGED = "ADV.MODEL_LEVEL_CHANGED";
    static constexpr std::string_view MODEL_GOAL_CHANGED = "ADV.MODEL_GOAL_CHANGED";
    /// With the `GoalVO` that was left.
    static constexpr std::string_view GOAL_DISENGAGED = "ADV.GOAL_DISENGAGED";
    /// With the `GoalVO`.
    static constexpr std::string_view MODEL_GOAL_COMPLETED = "ADV.MODEL_GOAL_COMPLETED";
    static constexpr std::string_view MODEL_ACTOR_CHANGED = "ADV.MODEL_ACTOR_CHANGED";
    static constexpr std::string_view MODEL_SCRIPT_ELEMENT_CHANGED = "ADV.MODEL_SCRIPT_ELEMENT_CHANGED";
    /// With a `NavigateParams`.
    static constexpr std::string_view ACTOR_NAVIGATION_PROGRESS = "ADV.ACTOR_NAVIGATION_PROGRESS";
    /// With the item's id.
    static constexpr std::string_view SCRIPT_ITEM_TRIGGERED = "ADV.SCRIPT_ITEM_TRIGGERED";
    static constexpr std::string_view MODEL_NEXT_GOAL_CHANGED = "ADV.MODEL_NEXT_GOAL_CHANGED";
    static constexpr std::string_view MODEL_TRANSLATES_CHANGED = "ADV.MODEL_TRANSLATES_CHANGED";
    /// The help has come in another language.
    static constexpr std::string_view TRANSLATED = "ADV.TRANSLATED";
    static constexpr std::string_view RESPONSE_AUDIO_COMPLETE = "ADV.RESPONSE_AUDIO_COMPLETE";
    /// With an int, see `ScriptActionInputBase`.
    static constexpr std::string_view ANSWER_CHOSEN = "ADV.ANSWER_CHOSEN";
    /// With a bool: was it right?
    static constexpr std::string_view ANSWER_RECORDED = "ADV.ANSWER_RECORDED";
    static constexpr std::string_view PROMPT_COMPLETE = "ADV.PROMPT_COMPLETE";
    static constexpr std::string_view FEEDBACK_BEGIN_EVENT = "ADV.FEEDBACK_BEGIN_EVENT";
    static constexpr std::string_view FEEDBACK_COMPLETE_EVENT = "ADV.FEEDBACK_COMPLETE_EVENT";
    static constexpr std::string_view TELEPORT_FADE_OUT_COMPLETE = "ADV.TELEPORT_FADE_OUT_COMPLETE";
    static constexpr std::string_view TELEPORT_FADE_IN_COMPLETE = "ADV.TELEPORT_FADE_IN_COMPLETE";
    /// With an `ActorAnimateParams` that names the actor.
    static constexpr std::string_view ACTOR_ANIMATION_COMPLETE = "ADV.ACTOR_ANIMATION_COMPLETE";
    static constexpr std::string_view INCREMENT_WORD_METER = "ADV.INCREMENT_WORD_METER";
    static constexpr std::string_view CHECK_WORD_METER = "ADV.CHECK_WORD_METER";

    /// Not the adventure's alone: plays `AdvModel::lastAudio`.
    static constexpr std::string_view PLAY_AUDIO_FOR_SUBTITLE = "PLAY_AUDIO_FOR_SUBTITLE";
};

/// What the adventure asks of an actor's body, with the changed `ActorVO`.
struct ActorEvents {
    static constexpr std::string_view ENGAGED_CHANGED = "ENGAGED_CHANGED";
    static constexpr std::string_view NAV_CHANGED = "NAV_CHANGED";
    static constexpr std::string_view MOVE_CHANGED = "MOVE_CHANGED";
    static constexpr std::string_view FOLLOW_CHANGED = "FOLLOW_CHANGED";
    static constexpr std::string_view GENDER_CHANGED = "GENDER_CHANGED";
};

}  // namespace game
