/*
 * Turns a recognizer's flat list of sounds into a verdict on a spoken line. LineScore::Of builds a
 * Group for each token of the line, Assign deals the sounds out to the groups' words, and Judge
 * decides which words failed. From that come the ratings, the worst word with its sounds, and the
 * stretch of the recording to replay. The order matters, since Judge and the times of a Group take
 * the first sound of a word for granted, and only a successful Assign ensures it.
 */
#include "game/speech/lessons/line_score.h"

#include <algorithm>

#include "engine/text/text.h"
#include "game/speech/cobalt.h"
#include "game/speech/lessons/phoneme_converter.h"

namespace game::pronunciation {

namespace text = engine::text;

namespace {

struct Group {
    std::string source;
    std::vector<RecognizedWord> words;

    // Sounds in all the words together; 0 also for a group without words, for which Start and End
    // must not be called.
    size_t Count() const {
        size_t count = 0;
        for (const RecognizedWord& word : words) count += word.predictedPhonemes.size();
        return count;
    }
    bool HasFailed() const { return std::ranges::any_of(words, &RecognizedWord::failure); }
    // In seconds.
    float Start() const { return float(words.front().predictedPhonemes.front().time_start) / 1000; }
    float End() const { return float(words.back().predictedPhonemes.back().time_end) / 1000; }
};

// Only the number of words is taken from `cobalt`: "twenty one" makes two words that have no
// sounds yet, and a blank one makes a group without words.
std::vector<Group> ExpectedWords(const std::string& line) {
    std::vector<Group> groups;
    for (const Cobalt::Token& token : Cobalt::GetKeyRecursive(line))
        groups.push_back({token.source, std::vector<RecognizedWord>(
                                            text::Split(token.cobalt, " ", text::Empty::Drop).size())});
    return groups;
}

/// Was it said as the sound that was expected, or as one that is written the same?
bool Passes(const PhonemeResult& phoneme) {
    // A score of 0 is not final: a candidate that converts to the same IPA as the expected token
    // still passes. A token unknown to the converter doesn't.
    if (phoneme.score != 0) return true;
    const auto ipa = PhonemeConverter::Arp2Ipa(phoneme.token);
    return ipa && phoneme.candidates && std::ranges::any_of(*phoneme.candidates, [&](const Candidate& candidate) {
               return PhonemeConverter::Arp2Ipa(candidate.token) == ipa;
           });
}

/// False when a word got no sound.
bool Assign(const std::vector<PhonemeResult>& verdicts, std::vector<Group>& groups) {
    std::vector<RecognizedWord*> words;
    for (Group& group : groups)
        for (RecognizedWord& word : group.words) words.push_back(&word);
    size_t at = 0;
    bool isInside = false;
    for (const PhonemeResult& verdict : verdicts) {
        // Words beyond those expected are ignored. Too few leave the last ones without sounds, and
        // the result is false.
        if (at == words.size()) break;
        if (verdict.token == "<s>") {
            isInside = true;
        } else if (verdict.token == "</s>") {
            // Moves on even if nothing came since "<s>", so that word stays empty and the whole
            // attempt can't be scored. Sounds between "</s>" and the next "<s>" belong to no word.
            ++at;
            isInside = false;
        } else if (isInside) {
            words[at]->predictedPhonemes.push_back(verdict);
            words[at]->predictedPhonemes.back().fail = !Passes(verdict);
        }
    }
    return !words.empty() &&
        std::ranges::none_of(words, [](const RecognizedWord* word) { return word->predictedPhonemes.empty(); });
}

void Judge(RecognizedWord& word) {
    auto& phonemes = word.predictedPhonemes;
    PhonemeResult& first = phonemes.front();
    // A breath at the beginning is easily missed.
    const bool isBreath = first.token == "HH" && (!first.candidates || first.candidates->empty());
    // A failed "HH" without candidates takes the verdict of the sound after it. If that one
    // passed, the word can still pass; a lone "HH" keeps its own verdict.
    if (first.fail && isBreath && phonemes.size() > 1) first.fail = phonemes[1].fail;
    word.failure = std::ranges::any_of(phonemes, &PhonemeResult::fail);
}

// In a line that is right as a whole every sound reports 1; otherwise a score of 250 reports 0.25.
engine::Json Report(const RecognizedWord& word, bool isCorrect) {
    engine::Json::Array phonemes;
    for (const PhonemeResult& phoneme : word.predictedPhonemes)
        phonemes.push_back(engine::JsonObject{{"phoneme", phoneme.token},
                                              {"score", isCorrect ? 1.0 : double(phoneme.score) / 1000}});
    return engine::JsonObject{{"passed", !word.failure}, {"phonemes", std::move(phonemes)}};
}

/// The word alone, without what its neighbours say.
void SetReplay(LineScore& score, const std::vector<Group>& groups, float seconds) {
    const size_t worst = size_t(score.worst);
    score.replayStart = groups[worst].Start();
    score.replayStop = groups[worst].End();
    // If the word runs from 1.2 to 1.5 and its neighbour ends at 1.3, the replay is 1.3 to 1.5. If
    // the neighbour ends at 1.6, nothing is left, so the stop moves to the next group's start, or
    // to `seconds` if that doesn't help either.
    if (worst > 0 && groups[worst - 1].Count())
        score.replayStart = std::max(score.replayStart, groups[worst - 1].End());
    if (worst + 1 < groups.size() && score.replayStop <= score.replayStart && groups[worst + 1].Count())
        score.replayStop = groups[worst + 1].Start();
    if (score.replayStop <= score.replayStart) score.replayStop = seconds;
}

}  // namespace

std::optional<std::string> LineScore::WordAt(const std::string& line, int place) {
    const auto words = text::SplitAtAny(line, " -");
    return place >= 0 && size_t(place) < words.size() ? std::optional(words[size_t(place)]) : std::nullopt;
}

std::optional<LineScore> LineScore::Of(const std::string& line, const Set<std::string>& highlight,
                                       const std::vector<PhonemeResult>& verdicts, float seconds) {
    std::vector<Group> groups = ExpectedWords(line);
    if (!Assign(verdicts, groups)) return std::nullopt;
    for (Group& group : groups) std::ranges::for_each(group.words, Judge);

    const bool isCorrect = std::ranges::none_of(groups, &Group::HasFailed);
    LineScore score;
    score.ratings.assign(groups.size(), false);
    bool isWorstHighlighted = false;
    for (size_t i = 0; i < groups.size(); ++i) {
        const Group& group = groups[i];
        if (group.words.empty()) continue;
        std::string word = WordAt(line, int(i)).value_or("");
        if (word.empty()) word = group.source;
        // A word that occurs twice keeps its first report, and of a group with several words only
        // the first is reported.
        if (!score.phraseData.Find(word)) score.phraseData.At(word) = Report(group.words.front(), isCorrect);
        if (!group.HasFailed()) continue;
        score.ratings[i] = true;
        const bool isHighlighted = highlight.Has(text::Lower(group.source));
        const bool isShorter = score.worst >= 0 && group.Count() < groups[size_t(score.worst)].Count();
        // A highlighted failure always takes over, even from an earlier highlighted one. Among the
        // others fewer sounds win and a tie stays with the earlier: of failures with 5, 3 and 3
        // sounds the second is the worst, unless the third is highlighted.
        if (score.worst >= 0 && !isHighlighted && (isWorstHighlighted || !isShorter)) continue;
        score.worst = int(i);
        isWorstHighlighted = isHighlighted;
    }
    // Past this point some group has failed, so `worst` is a valid index for the sounds and for
    // SetReplay.
    if (isCorrect) return score;
    for (const RecognizedWord& word : groups[size_t(score.worst)].words)
        for (const PhonemeResult& phoneme : word.predictedPhonemes) {
            score.phonemes.push_back(phoneme.token);
            score.phonemeScores.push_back(phoneme.score);
        }
    SetReplay(score, groups, seconds);
    return score;
}

}  // namespace game::pronunciation
