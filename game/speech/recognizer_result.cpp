/*
 * Turns the recognizer's JSON answer into Message and Result objects and draws plain lists of
 * words and sounds from them.
 */
#include "game/speech/recognizer_result.h"

#include <algorithm>

#include "engine/core/log.h"

namespace game {

void ReadJson(const engine::Json& json, std::shared_ptr<Result>& result) {
    // A Result can hold another one in stt_results, hence the pointer; null in the JSON ends the
    // nesting.
    result = json.IsNull() ? nullptr : std::make_shared<Result>(engine::FromJson<Result>(json));
}

std::vector<std::string> Result::Words() const {
    std::vector<std::string> words;
    // The words come from the nested result, not from this one's own nbest. Those of all entries
    // are joined in order, and repeated ones stay.
    if (!stt_results || !stt_results->nbest) return words;
    for (const NbestEntry& entry : *stt_results->nbest)
        if (entry.hypothesis)
            for (const Hypothesis& word : *entry.hypothesis) words.push_back(word.value);
    return words;
}

std::shared_ptr<Message> Message::Read(std::string_view json) {
    if (json.find_first_not_of(" \t\r\n") == json.npos) return nullptr;
    try {
        const engine::Json parsed = engine::Json::Parse(json);
        if (parsed.IsNull()) return nullptr;
        return std::make_shared<Message>(engine::FromJson<Message>(parsed));
    } catch (const engine::JsonError& error) {
        engine::Log::Warning("The recognizer's answer can't be read: {}", error.what());
        // Callers can tell this message without results from the null pointer that stands for no
        // answer.
        return std::make_shared<Message>();
    }
}

std::vector<std::string> RecognizedWord::phonemes() const {
    std::vector<std::string> tokens;
    // The marks "<s>" and "</s>" aren't filtered out.
    for (const PhonemeResult& phoneme : predictedPhonemes) tokens.push_back(phoneme.token);
    return tokens;
}

}  // namespace game
