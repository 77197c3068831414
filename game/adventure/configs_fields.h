/*
 * Gives each member of Configs the name under which the sheet sets it, and marks those that the
 * sheet must contain. ArgManager goes through this list to find a member's name, type, mark and
 * address, so a member that isn't listed here can't be set from content. The names are matched
 * exactly, case included.
 */
#pragma once

#include "game/adventure/configs.h"

/// Apart for who binds the settings: a long list takes the compiler long.
namespace game {

// A new setting needs both a member in Configs and a line here. Its type is taken from the member
// pointer and must be one that ArgManager can read; the string, int, bool and float used here all
// are. Renaming the text in a line breaks the sheets that use it, while renaming the member alone
// doesn't.
constexpr auto Configs::Fields() {
    using engine::Field;
    // The mark asks for the name to be present, whatever the member's initial value. So
    // ambient_audio_fade_time must be in the sheet although it starts as 1, and its absence is
    // reported as an error. Without the mark an absent name is no error: save_interval then simply
    // stays infinite.
    constexpr engine::FieldMarks kRequired{.required = true};
    return ListFields(
        Field("first_goal", &Configs::first_goal, kRequired),
        Field("companion_actor", &Configs::companion_actor, kRequired),
        Field("player_actor", &Configs::player_actor, kRequired),
        Field("skybox_pos_z", &Configs::skybox_pos_z, kRequired),
        Field("skybox_neg_z", &Configs::skybox_neg_z, kRequired),
        Field("skybox_pos_x", &Configs::skybox_pos_x, kRequired),
        Field("skybox_neg_x", &Configs::skybox_neg_x, kRequired),
        Field("skybox_pos_y", &Configs::skybox_pos_y, kRequired),
        Field("skybox_neg_y", &Configs::skybox_neg_y, kRequired), Field("level_name", &Configs::level_name, kRequired),
        Field("level_url", &Configs::level_url, kRequired),
        Field("player_appearance_male", &Configs::player_appearance_male),
        Field("player_appearance_female", &Configs::player_appearance_female),
        Field("hint_count", &Configs::hint_count, kRequired), Field("intro_text", &Configs::intro_text, kRequired),
        Field("save_enabled", &Configs::save_enabled, kRequired), Field("save_interval", &Configs::save_interval),
        Field("dev_mode_enabled", &Configs::dev_mode_enabled, kRequired),
        Field("free_navigation_enabled", &Configs::free_navigation_enabled),
        Field("ambient_audio_fade_time", &Configs::ambient_audio_fade_time, kRequired),
        Field("skybox_dynamic_url", &Configs::skybox_dynamic_url),
        Field("skybox_dynamic_name", &Configs::skybox_dynamic_name),
        Field("avatar_url", &Configs::avatar_url, kRequired), Field("tracking_code", &Configs::tracking_code),
        Field("avatar_walk_speed", &Configs::avatar_walk_speed), Field("avatar_run_speed", &Configs::avatar_run_speed),
        Field("player_spawn_location", &Configs::player_spawn_location),
        Field("active_goal_only_mode", &Configs::active_goal_only_mode),
        Field("goal_engage_distance", &Configs::goal_engage_distance),
        Field("goal_engage_time_limit", &Configs::goal_engage_time_limit),
        Field("goal_engage_actor_teleport_distance", &Configs::goal_engage_actor_teleport_distance),
        Field("goal_reposition_follower_distance", &Configs::goal_reposition_follower_distance),
        Field("system_name", &Configs::system_name, kRequired), Field("questMode", &Configs::questMode),
        Field("audio_url_prefix", &Configs::audio_url_prefix),
        Field("face_anim_url_prefix", &Configs::face_anim_url_prefix),
        Field("audio_url_prefix_native", &Configs::audio_url_prefix_native),
        Field("face_anim_url_prefix_native", &Configs::face_anim_url_prefix_native),
        Field("max_speedup_value", &Configs::max_speedup_value),
        Field("ducked_ambient_volume", &Configs::ducked_ambient_volume),
        Field("loading_ambient_volume", &Configs::loading_ambient_volume),
        Field("use_native_goals", &Configs::use_native_goals),
        Field("reward_popup_timeout_normal", &Configs::reward_popup_timeout_normal),
        Field("reward_popup_timeout_tutorial", &Configs::reward_popup_timeout_tutorial),
        Field("avatar_run_distance", &Configs::avatar_run_distance),
        Field("vocab_label_max_distance", &Configs::vocab_label_max_distance),
        Field("vocab_label_inside_object_distance", &Configs::vocab_label_inside_object_distance));
}

}  // namespace game
