#pragma once

#include "game/core/console/command_table.h"

namespace game {

/// The menus' commands, which are there while the menus are loaded:
///
///     ee EXPRESSION                            evaluates it and logs what comes out
///     force_abtest TEST SEGMENT, dont_force_abtest TEST, reset_force_abtest
///     set_var debug.ab_tests.show true         the panel that does the same by buttons
///     show_dictionary [BOOL], show_lexicon [BOOL], show_profile_menu [BOOL]     without an argument they toggle
///     show_lexicon_word WORD AS_TAGS           the second one: in the language that the tags are in
///     change_lexicon_language [USE_NATIVE]
///     show_reminder_popup, show_pronunciation_popup                             end when the popup has gone
///     toggle_game_menu BOOL, open_account_menu BOOL
///     toggle_inventory STATE                   an `InventoryUIState`
///     toggle_voice_audio BOOL, toggle_sfx BOOL, enable_qa_menu BOOL
///     set_skill_level NAME
///     quit_current_module, close_app
CommandTable ManagerCommands();

}  // namespace game
