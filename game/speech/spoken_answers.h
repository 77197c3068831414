#pragma once

#include <string_view>

namespace game {

/// How a question, its recorder and the microphone's button know of each other.
struct SpokenAnswers {
    // Keys that whoever asks sets.
    /// `AdvVoiceRecorder::ButtonVisibility`, of the microphone's button.
    static constexpr std::string_view VISIBILITY = "runtime.adv.error";
    /// True for a question that isn't answered aloud.
    static constexpr std::string_view IS_OFF = "runtime.adv.disableSpeakup";
    /// "scramble" for words in any order, "scrambleAssessment" for those of one sentence, anything else for one of the
    /// options.
    static constexpr std::string_view MODE = "runtime.adv.mode";
    static constexpr std::string_view OPTIONS = "runtime.adv.options";
    static constexpr std::string_view SENTENCE = "runtime.adv.scrambleCorrect";

    // Keys that the recorders set; those of adventures and of lessons share them.
    /// `AdvVoiceRecorder::State`.
    static constexpr std::string_view STATE = "runtime.pronunciation.recording.state";
    /// False from the start of a recording until the next question or attempt.
    static constexpr std::string_view IS_ENABLED = "runtime.pronunciation.recording.enabled";
    /// The recording under way, or else the last one, took longer than can be listened to: nothing comes of it.
    static constexpr std::string_view IS_TOO_LONG = "runtime.pronunciation.recording.tooLong";
    /// True while the event of a result is raised.
    static constexpr std::string_view IS_DELIVERED = "runtime.adv.inVoiceResponse";

    // Events of the button.
    static constexpr std::string_view START = "ADV_START_RECORDING";
    static constexpr std::string_view STOP = "ADV_STOP_RECORDING";

    // Events that say what came of a recording, see `AdvVoiceRecorder`.
    static constexpr std::string_view RESULT = "ADV_VOICE_RESULT";
    static constexpr std::string_view WORDS = "ADV_SCRAMBLE_RESULT";
    static constexpr std::string_view UNRECOGNIZED = "ADV_VOICE_UNRECOGNIZED";
    static constexpr std::string_view TOO_SHORT = "ADV_VOICE_TOO_SHORT";
    static constexpr std::string_view FAILED = "ADV_RECOGNIZER_ERROR";
};

}  // namespace game
