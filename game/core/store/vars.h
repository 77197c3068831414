/*
 * Names the keys under which the game's parts share values through the store, with nested structs
 * that serve only as scopes. The text is what identifies a value: two constants with the same text
 * mean the same entry, and a changed text is another entry. Most keys begin with "runtime."; the
 * permissions that go into the save begin with "persist.", and those of the device and the
 * variations have neither. The constants are compile-time views of literals, so they cost nothing
 * to pass around and never dangle.
 */
#pragma once

#include "engine/core/fields.h"

namespace game {

/// Keys of the store, by area.
struct Vars {
    struct App {
        static constexpr std::string_view READY = "runtime.app.ready";
    };
    struct Device {
        static constexpr std::string_view MICROPHONES = "device.microphones";
        static constexpr std::string_view MICROPHONE_VOLUME = "device.microphone_volume";
        static constexpr std::string_view MICROPHONE_DEFAULT = "device.microphone_default";
    };
    struct Account {
        static constexpr std::string_view STATE = "runtime.account.state";
        static constexpr std::string_view UI_STATE = "runtime.account.ui_state";
        static constexpr std::string_view USER_NAME_INPUT = "runtime.account.user_name_input";
        static constexpr std::string_view PASSWORD_INPUT = "runtime.account.password_input";
        static constexpr std::string_view INVALID_CREDS = "runtime.account.invalid_creds";
        // The text ends in "error", not in "login_error" as the constant might suggest, which
        // matters when searching for the key.
        static constexpr std::string_view LOGIN_ERROR = "runtime.account.error";
        static constexpr std::string_view ERROR_MESSAGE = "runtime.account.error_message";
        static constexpr std::string_view NONCE = "runtime.account.nonce";
    };
    struct Adventure {
        // The calm player in devtools reads this key by its literal text, so a change here must be
        // made there too.
        static constexpr std::string_view IN_ADVENTURE = "runtime.adv.in_adventure";
        struct Current {
            // Ends with a dot because it is the common beginning of the keys in this struct, not a
            // key like them: with "subtitle" after it, it gives the text of SUBTITLE.
            static constexpr std::string_view ROOT = "runtime.adv.current.";
            // Set after TRANSLATION, so whoever reacts to a new subtitle finds the translation
            // that belongs to it.
            static constexpr std::string_view SUBTITLE = "runtime.adv.current.subtitle";
            /// Of the subtitle, and set before it; empty for none.
            static constexpr std::string_view TRANSLATION = "runtime.adv.current.translation";
            static constexpr std::string_view FACE_CAM_POSITION = "runtime.adv.current.face_cam_position";
        };
        struct Last {
            static constexpr std::string_view AUDIO = "runtime.adv.last.audio";
        };
        struct UI {
            static constexpr std::string_view SHOW_REPLAY = "runtime.adv.ui.show_replay";
            static constexpr std::string_view SHOW_GOAL_INDICATORS = "runtime.adv.ui.show_goal_indicators";
        };
    };
    struct Permissions {
        // Stays outside Persist and its Fields(), so it isn't bound to the save with the two
        // answers below.
        static constexpr std::string_view PERMISSIONS_REQUESTED_ANONYMIZED_DATA =
            "runtime.permissions.anonymized_data.requested";
        /// Keys that are bound to the save as a group.
        struct Persist {
            static constexpr std::string_view ANONYMIZED_DATA_GRANTED = "persist.permissions.anonymized_data.granted";
            static constexpr std::string_view ANONYMIZED_DATA_STOP_ASKING =
                "persist.permissions.anonymized_data.stop_asking";
            // The constants are static, so these are ordinary pointers to the texts and not
            // pointers to members. A new key in this struct joins the group only when it is listed
            // here as well.
            static constexpr auto Fields() {
                return ListFields(engine::Field("ANONYMIZED_DATA_GRANTED", &ANONYMIZED_DATA_GRANTED),
                                  engine::Field("ANONYMIZED_DATA_STOP_ASKING", &ANONYMIZED_DATA_STOP_ASKING));
            }
        };
    };
    struct Quest {
        static constexpr std::string_view CURRENT = "runtime.quest.current";
        // Begins with the whole text of CURRENT, so a search by that prefix finds both keys.
        static constexpr std::string_view CURRENT_PROGRESS_VIEWED = "runtime.quest.current.progress.viewed";
        struct UI {
            static constexpr std::string_view STATUS_VISIBLE = "runtime.quest.ui.status.visible";
            static constexpr std::string_view ICON_VISIBLE = "runtime.quest.ui.icon.visible";
        };
    };
    struct UI {
        struct Menu {
            static constexpr std::string_view GAME_MENU_VISIBLE = "runtime.game_menu.visible";
            static constexpr std::string_view SHARE_MENU_VISIBLE = "runtime.share_menu.visible";
            static constexpr std::string_view PROFILE_MENU_VISIBLE = "runtime.profile_menu.visible";
            static constexpr std::string_view SETTINGS_MENU_VISIBLE = "runtime.settings_menu.visible";
            // EXIT_BUTTON_VISIBLE takes its value from this constant, so a new text here moves
            // both buttons to the new key.
            static constexpr std::string_view OPTION_BUTTON_VISIBLE = "runtime.option_button.visible";
            /// The two buttons show and hide together.
            static constexpr std::string_view EXIT_BUTTON_VISIBLE = OPTION_BUTTON_VISIBLE;
            static constexpr std::string_view RESOURCES_VISIBLE = "runtime.resources.visible";
            static constexpr std::string_view DICTIONARY_VISIBLE = "runtime.dictionary.visible";
            static constexpr std::string_view LEXICON_VISIBLE = "runtime.lexicon.visible";
            static constexpr std::string_view INV_BUTTON_VISIBLE = "runtime.inventory_button.visible";
            static constexpr std::string_view INV_PANEL_VISIBLE = "runtime.inventory_panel.visible";
            /// The bag lies over the menu, which it doesn't while somebody asks for a thing.
            static constexpr std::string_view INV_PANEL_ON_TOP = "runtime.inventory_panel.on_top";
        };
    };
    struct Inventory {
        static constexpr std::string_view ADDED_ITEM = "runtime.inventory.added_item";
        static constexpr std::string_view ITEMS = "runtime.inventory.items";
        static constexpr std::string_view DOOBER = "runtime.inventory.doober";
    };
    struct Variations {
        static constexpr std::string_view PATCHES = "variations.patches";
    };
};

}  // namespace game
