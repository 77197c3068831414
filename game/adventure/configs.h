/*
 * Holds the settings of one adventure as plain members, whose initial values stay for whatever the
 * sheet leaves out. The list that gives them their names for binding is only declared here, and
 * has its body in configs_fields.h.
 */
#pragma once

#include <cmath>
#include <string>

namespace game {

/// An adventure's settings, bound by name from its sheet. Names with `required` must stand there.
struct Configs {
    std::string first_goal;
    /// Must name an actor.
    std::string companion_actor;
    std::string player_actor;
    std::string skybox_pos_z;
    std::string skybox_neg_z;
    std::string skybox_pos_x;
    std::string skybox_neg_x;
    std::string skybox_pos_y;
    std::string skybox_neg_y;
    std::string level_name;
    std::string level_url;
    std::string player_appearance_male;
    std::string player_appearance_female;
    int hint_count = 0;
    std::string intro_text;
    bool save_enabled = false;
    // Infinite unless the sheet sets it.
    float save_interval = INFINITY;
    /// Cheats, and the keys for developers.
    bool dev_mode_enabled = false;
    bool free_navigation_enabled = true;
    float ambient_audio_fade_time = 1;
    std::string skybox_dynamic_url;
    std::string skybox_dynamic_name;
    std::string avatar_url;
    std::string tracking_code;
    float avatar_walk_speed = 1.7f;
    float avatar_run_speed = 5;
    std::string player_spawn_location;
    bool active_goal_only_mode = false;
    float goal_engage_distance = 1;
    /// Seconds for the cast to gather.
    float goal_engage_time_limit = 4;
    // Gathering teleports the whole cast once a member is farther than this from their spot. At
    // exactly 10 they still walk.
    float goal_engage_actor_teleport_distance = 10;
    float goal_reposition_follower_distance = 2;
    std::string system_name = "Orvalis";
    // The sheet must spell this name with its capital, unlike the others.
    std::string questMode = "AUTO";
    std::string audio_url_prefix = "assets/media/voice/en/adventure";
    std::string face_anim_url_prefix = "assets/media/animation/en/adventure/";
    std::string audio_url_prefix_native = "assets/media/voice/es/adventure/";
    std::string face_anim_url_prefix_native = "assets/media/animation/es";
    float max_speedup_value = 2;
    float ducked_ambient_volume = 0;
    float loading_ambient_volume = 0.1f;
    bool use_native_goals = true;
    float reward_popup_timeout_normal = -1;
    float reward_popup_timeout_tutorial = -1;
    float avatar_run_distance = 10;
    float vocab_label_max_distance = 10;
    float vocab_label_inside_object_distance = 0.25f;

    // The return type is deduced, so whoever calls this must include configs_fields.h first, or it
    // doesn't compile.
    static constexpr auto Fields();
};

}  // namespace game
