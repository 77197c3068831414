#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/fields.h"

namespace game {

// What the recognizer answers. A list that the answer lacks is none, not an empty one.

/// A sound that was heard instead.
struct Candidate {
    std::string token;
    int32_t score = 0;

    static constexpr auto Fields() {
        return ListFields(engine::Field("token", &Candidate::token), engine::Field("score", &Candidate::score));
    }
};

/// A sound of a line that was to be said. "<s>" and "</s>" stand around those of a word.
struct PhonemeResult {
    std::string rating;
    std::string token;
    /// 0 when it wasn't heard.
    float score = 0;
    /// Milliseconds of the recording.
    int32_t time_start = 0, time_end = 0;
    /// Said wrongly.
    bool fail = false;
    std::optional<std::vector<Candidate>> candidates;

    static constexpr auto Fields() {
        return ListFields(engine::Field("rating", &PhonemeResult::rating),
                          engine::Field("token", &PhonemeResult::token), engine::Field("score", &PhonemeResult::score),
                          engine::Field("time_start", &PhonemeResult::time_start),
                          engine::Field("time_end", &PhonemeResult::time_end),
                          engine::Field("fail", &PhonemeResult::fail),
                          engine::Field("candidates", &PhonemeResult::candidates));
    }
};

/// A word that was heard.
struct Hypothesis {
    int32_t confidence = 0;
    std::string type;
    std::string features;
    std::string value;

    static constexpr auto Fields() {
        return ListFields(engine::Field("confidence", &Hypothesis::confidence),
                          engine::Field("type", &Hypothesis::type), engine::Field("features", &Hypothesis::features),
                          engine::Field("value", &Hypothesis::value));
    }
};

struct NbestEntry {
    int32_t confidence = 0;
    std::optional<std::vector<Hypothesis>> hypothesis;
    std::string features;

    static constexpr auto Fields() {
        return ListFields(engine::Field("confidence", &NbestEntry::confidence),
                          engine::Field("hypothesis", &NbestEntry::hypothesis),
                          engine::Field("features", &NbestEntry::features));
    }
};

struct Result;
void ReadJson(const engine::Json& json, std::shared_ptr<Result>& result);

struct Result {
    int32_t version = 0;
    /// "constrained_results", "limited_vocab_results" or "speech_verification_results".
    std::string cobalt_object;
    std::string status;
    std::string transcript;
    float nativity_error_score = 0;
    std::optional<std::vector<NbestEntry>> nbest;
    std::optional<std::vector<PhonemeResult>> token_correctness;
    int32_t score = 0;
    int32_t silence_score = 0;
    std::shared_ptr<Result> stt_results;

    /// That were heard; of a limited-vocabulary result.
    std::vector<std::string> Words() const;

    static constexpr auto Fields() {
        return ListFields(engine::Field("version", &Result::version),
                          engine::Field("cobalt_object", &Result::cobalt_object),
                          engine::Field("status", &Result::status), engine::Field("transcript", &Result::transcript),
                          engine::Field("nativity_error_score", &Result::nativity_error_score),
                          engine::Field("nbest", &Result::nbest),
                          engine::Field("token_correctness", &Result::token_correctness),
                          engine::Field("score", &Result::score),
                          engine::Field("silence_score", &Result::silence_score),
                          engine::Field("stt_results", &Result::stt_results));
    }
};

struct Message {
    std::string message;
    std::optional<std::vector<Result>> results;

    /// None for an empty text and for null; a message without results for what can't be read.
    static std::shared_ptr<Message> Read(std::string_view json);

    static constexpr auto Fields() {
        return ListFields(engine::Field("message", &Message::message), engine::Field("results", &Message::results));
    }
};

/// An expected word with the sounds that were heard for it.
struct RecognizedWord {
    bool failure = false;
    std::vector<PhonemeResult> predictedPhonemes;

    std::vector<std::string> phonemes() const;
};

}  // namespace game
