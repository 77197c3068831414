/*
 * Gives each text that code shows a compile-time constant holding its id. An id is no text yet:
 * StringTable::TextOf turns it into a store key and reads the text there, so okButton leads to
 * "sheet.strings.ok_button.text". The ids must match the table's rows letter for letter, and an id
 * without a row reads as an empty text, not as an error.
 */
#pragma once

namespace game {

/// The texts that code shows, by their ids in the string table. The course's check reads them here and misses each that
/// `strings.txt` lacks, so code names a text by its constant only.
struct TextIds {
    // An id is its constant's name in lower case, with an underscore before each capital and each
    // final digit. The compiler checks the constant's name but not the string, so a slip in the
    // string shows only at the look-up.
    static constexpr const char* okButton = "ok_button";
    static constexpr const char* cancelButton = "cancel_button";
    static constexpr const char* welcomeTitle = "welcome_title";

    // What the player is asked to allow.
    static constexpr const char* consentText = "consent_text";
    // An id of its own, not an addition to consentText: each of the two needs its row.
    static constexpr const char* consentTextVoice = "consent_text_voice";

    // What went wrong.
    static constexpr const char* fatalErrorDefaultMsg = "fatal_error_default_msg";
    static constexpr const char* diskFull = "disk_full";
    // Begins like diskFull, but keys are compared whole: "sheet.strings.disk_full.text" and
    // "sheet.strings.disk_full_save.text" are two entries.
    static constexpr const char* diskFullSave = "disk_full_save";
    static constexpr const char* saveFailed = "save_failed";
    static constexpr const char* loadFailed = "load_failed";
    // This id and the next two share a long stem and differ only in "default", "retry" and
    // "cancel" near the end, so take care when copying one.
    static constexpr const char* operationFailedRetryPopupDefaultMsg = "operation_failed_retry_popup_default_msg";
    static constexpr const char* operationFailedRetryPopupRetryMsg = "operation_failed_retry_popup_retry_msg";
    static constexpr const char* operationFailedRetryPopupCancelMsg = "operation_failed_retry_popup_cancel_msg";

    // Hints to who goes about, see `HintView`.
    static constexpr const char* howToLook = "how_to_look";
    static constexpr const char* whoTalks = "who_talks";
    static constexpr const char* flagTells = "flag_tells";
    static constexpr const char* nobodyKnows = "nobody_knows";
    static constexpr const char* tagsEnd = "tags_end";

    // Questions and the microphone.
    static constexpr const char* chooseByHand = "choose_by_hand";
    static constexpr const char* createSentence = "create_sentence";
    static constexpr const char* orderByHand = "order_by_hand";
    // Differs from orderByHand by "but_one" in the middle; the two are separate rows.
    static constexpr const char* orderButOneByHand = "order_but_one_by_hand";
    static constexpr const char* unrecognizedVoiceChoice = "unrecognized_voice_choice";
    static constexpr const char* voiceHoldMicButton = "voice_hold_mic_button";
    static constexpr const char* noMicDetected = "no_mic_detected";

    // Lessons.
    static constexpr const char* lessonIntro = "lesson_intro";
    static constexpr const char* lessonMicrophone = "lesson_microphone";
    static constexpr const char* lessonOnlyListen = "lesson_only_listen";
    static constexpr const char* pronunciationMicInstruction = "pronunciation_mic_instruction";
    static constexpr const char* talkRight = "talk_right";
    static constexpr const char* talkTooLong = "talk_too_long";
    static constexpr const char* lessonUnheard = "lesson_unheard";
    static constexpr const char* lessonAgain = "lesson_again";
    static constexpr const char* lessonDone = "lesson_done";
    static constexpr const char* lessonUnsaid = "lesson_unsaid";
    static constexpr const char* lessonAway = "lesson_away";

    // Settings and the account.
    static constexpr const char* settingsReminderTime = "settings_reminder_time";
    /// Where each language puts "{time}" and "{half}", the half of the day, or "{time24}".
    static constexpr const char* clockTime = "clock_time";
    // The two halves of the day. A language whose clockTime uses "{time24}" has no place for them
    // in that text.
    static constexpr const char* clockAm = "clock_am";
    static constexpr const char* clockPm = "clock_pm";
    static constexpr const char* settingsResetConfirm = "settings_reset_confirm";
    // The digit is part of the id, with its own underscore: "settings_sync_confirm_1". Nothing
    // here joins the numbered texts, so each one is looked up by itself.
    static constexpr const char* settingsSyncConfirm1 = "settings_sync_confirm_1";
    static constexpr const char* settingsSyncConfirm2 = "settings_sync_confirm_2";
    static constexpr const char* settingsSyncCompletePass = "settings_sync_complete_pass";
    // Failing has two numbered texts while completePass has one without a number, so the ids can't
    // be built by one pattern.
    static constexpr const char* settingsSyncCompleteFail1 = "settings_sync_complete_fail_1";
    static constexpr const char* settingsSyncCompleteFail2 = "settings_sync_complete_fail_2";
    static constexpr const char* logIn = "log_in";
    static constexpr const char* loggingIn = "logging_in";
    static constexpr const char* logOut = "log_out";
    static constexpr const char* loggingOut = "logging_out";
    static constexpr const char* usernameMissing = "username_missing";
    static constexpr const char* passwordMissing = "password_missing";
    static constexpr const char* accountDefaultErrorMessage = "account_default_error_message";
    static constexpr const char* accountServerError = "account_server_error";
    // "logout" is one word here and in logoutButton, but two in logOut, whose id is "log_out". The
    // spelling has to follow the row.
    static constexpr const char* confirmLogout = "confirm_logout";
    static constexpr const char* logoutButton = "logout_button";

    // Messages, and what is counted.
    static constexpr const char* dailyReminderTitle = "daily_reminder_title";
    // The id's own "_text" doesn't replace the key's ending: the full key is
    // "sheet.strings.daily_reminder_text.text".
    static constexpr const char* dailyReminderText = "daily_reminder_text";
    static constexpr const char* notificationPopupContinueButton = "notification_popup_continue_button";
    static constexpr const char* energyFull = "energy_full";
};

}  // namespace game
