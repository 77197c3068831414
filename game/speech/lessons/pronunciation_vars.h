#pragma once

#include <string_view>

#include "game/speech/spoken_answers.h"

namespace game::pronunciation {

/// Keys of the pronunciation lessons. When a lesson is left, all below `RUNTIME` and `SHEET_DATA` goes.
struct PronunciationVars {
    static constexpr std::string_view ACTIVITY_ID = "runtime.pronunciation.activity";
    static constexpr std::string_view RUNTIME = "runtime.pronunciation";
    /// Content ids in place of the sheet's steps; nothing as a rule.
    static constexpr std::string_view CONTENT = "runtime.pronunciation.data.content";
    /// With an actor's id behind it: their body.
    static constexpr std::string_view ACTORS = "runtime.pronunciation.actors.";
    static constexpr std::string_view SHEET_ID = "runtime.pronunciation.sheet";
    static constexpr std::string_view SHEET_DATA = "sheet.pronunciation";
    static constexpr std::string_view OVERALL_STATE = "runtime.pronunciation.state";
    static constexpr std::string_view GAMEPLAY_STATE = "runtime.pronunciation.gameplayState";
    static constexpr std::string_view CONTENT_STATE = "runtime.pronunciation.contentState";
    static constexpr std::string_view RECORDING_STATE = SpokenAnswers::STATE;
    static constexpr std::string_view RECORDING_ENABLED = SpokenAnswers::IS_ENABLED;
    static constexpr std::string_view RECORDED_AUDIO = "runtime.pronunciation.recording.audio";
    static constexpr std::string_view PREVIOUS_REQUEST_ERROR = "runtime.pronunciation.recording.previousRequestError";
    /// The worst word's place in the line, -1 for none.
    static constexpr std::string_view WORST = "runtime.pronunciation.recording.worst";
    /// A word each, true for one that failed.
    static constexpr std::string_view RATINGS = "runtime.pronunciation.recording.ratings";
    static constexpr std::string_view PHONEMES = "runtime.pronunciation.recording.phonemes";
    static constexpr std::string_view PHRASE_DATA = "runtime.pronunciation.recording.phraseData";
    static constexpr std::string_view PHONEME_SCORES = "runtime.pronunciation.recording.phonemeScores";
    // Where the worst word lies in the recording, in seconds.
    static constexpr std::string_view REPLAY_START_TIME = "runtime.pronunciation.recording.replayStart";
    static constexpr std::string_view REPLAY_STOP_TIME = "runtime.pronunciation.recording.replayStop";
    static constexpr std::string_view TEXT = "runtime.pronunciation.data.text";
    static constexpr std::string_view TEXT_AUDIO = "runtime.pronunciation.data.audio";
    /// In lower case.
    static constexpr std::string_view HIGHLIGHT = "runtime.pronunciation.data.highlight";
    static constexpr std::string_view CURRENT = "runtime.pronunciation.data.current";
    /// Seconds of the line that sounds, -1 while none does.
    static constexpr std::string_view AUDIO_TIME = "runtime.pronunciation.audio.time";
    static constexpr std::string_view ACTOR = "runtime.pronunciation.actor";
    static constexpr std::string_view FACE_POSITION = "runtime.pronunciation.face.position";
    static constexpr std::string_view FACE_SIZE = "runtime.pronunciation.face.size";
    static constexpr std::string_view INSTRUCTIONS_SEEN = "runtime.pronunciation.instructions";
    static constexpr std::string_view FOCUSED_PHONEME = "runtime.pronunciation.phoneme";
    static constexpr std::string_view LEARNED_PHONEMES = "runtime.pronunciation.learned_phonemes";
    static constexpr std::string_view TOTAL_LEARNED_PHONEMES = "runtime.pronunciation.total_learned_phonemes";
    static constexpr std::string_view LEVEL_LEARNED_PHONEMES = "runtime.pronunciation.level_learned_phonemes";
    /// Saved.
    static constexpr std::string_view ALL_LEARNED_PHONEMES = "progress.pronunciation.all_learned_phonemes";
    static constexpr std::string_view ACTIVITY_PROGRESS_PREFIX = "progress.activities.";
    static constexpr std::string_view ACTIVITY_PROGRESS_COUNT = "complete_count";
    static constexpr std::string_view ACTIVITY_BRAM_SHEET_PREFIX = "sheet.activities.";
    static constexpr std::string_view ACTIVITY_BRAM_SHEET_REWARD = ".first_time_reward";
    /// How many lines of the lesson were said well.
    static constexpr std::string_view LINES_SAID = "runtime.pronunciation.lines_said";
    static constexpr std::string_view LINE_STATS = "runtime.pronunciation.lines";
};

}  // namespace game::pronunciation
