#include "recognizer/judge.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <set>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

/// What learners say for a phoneme, and how likely. Pairs that are missing here fail correct speech too often.
struct Slip {
    std::string_view right, said;
    double probability = 1e-3;
};
constexpr Slip kSlips[] = {{"TH", "S"},  {"TH", "T"},  {"DH", "Z"}, {"DH", "D"},       {"S", "TH"},       {"S", "SH"},
                           {"SH", "S"},  {"CH", "T"},  {"JH", "Y"}, {"Z", "JH"},       {"V", "W"},        {"W", "V"},
                           {"V", "F"},   {"F", "P"},   {"B", "P"},  {"P", "B", 1e-8},  {"L", "R"},        {"R", "L"},
                           {"R", "W"},   {"IY", "IH"}, {"IH", "IY"}, {"OW", "AO", 1e-8}, {"AY", "EY"}};
constexpr double kPhonemeLeftOut = 0.999, kWordLeftOut = 1e-30;
/// In noise slips fit by chance: from this fit of the plain line on, they become less likely.
constexpr double kClear = -28, kNoiseMatters = 2, kLeastLikely = 1e-250;
/// Worse than this it is another word; in noise right ones fit worse too.
constexpr double kOtherWord = -50, kWorseInNoise = 0.75;
/// Worse than this it is another line.
constexpr double kOtherLine = -58;
/// Worse than this it may be another word, if that fits much better; short ones are slurred.
constexpr double kDoubtful = -32, kRival = 1e-18, kRivalOfShort = 1e-36;
constexpr size_t kShort = 3;
/// The less the voice stands out from what is heard besides, in decibels, the worse right words fit, and the better others
/// do by chance.
constexpr double kStandsOut = 30, kNoiseHidesWords = 1.7;

using Phonemes = std::vector<std::string>;

/// An arc's meaning: what should be said there, and what is. Both have the same length; a phoneme left out is empty.
struct Way {
    int word;
    Phonemes right, said;
};

/// A line with all ways to say it.
class Line {
public:
    Line(const Words& words, const std::vector<std::string>& expected) : states(int(expected.size()) + 1) {
        for (size_t i = 0; i < expected.size(); ++i) {
            seen_.clear();
            const int word = int(i);
            const std::vector<std::string> known = words.Said(expected[i]);
            for (const std::string& phonemes : known) Add(word, Split(phonemes), Split(phonemes), 1);
            for (const std::string& phonemes : known) AddAccent(word, Split(phonemes));
            for (const std::string& phonemes : known) AddSlips(word, Split(phonemes));
            arcs.push_back({word, word + 1, "", kWordLeftOut});
            ways.push_back({word, {}, {}});
        }
    }

    int states;
    std::vector<Arc> arcs;
    std::vector<Way> ways;

private:
    void Add(int word, const Phonemes& right, const Phonemes& said, double probability) {
        const std::string phonemes = Join(said);
        if (phonemes.empty() || !seen_.insert(phonemes).second) return;
        arcs.push_back({word, word + 1, phonemes, probability});
        ways.push_back({word, right, said});
    }

    /// Without r after a vowel: as right as with it.
    void AddAccent(int word, const Phonemes& right) {
        Phonemes said = right;
        for (size_t i = 1; i < right.size(); ++i) {
            const bool isLast = i + 1 == right.size();
            if (right[i] == "R" && IsVowel(right[i - 1]) && (isLast || !IsVowel(right[i + 1]))) said[i].clear();
            if (right[i] == "ER" && isLast) said[i] = "AH";
        }
        Add(word, right, said, 1);
    }

    void AddSlips(int word, const Phonemes& right) {
        for (size_t i = 0; i < right.size(); ++i) {
            if (DiffersAmongNatives(right, i)) continue;
            Phonemes said = right;
            for (const Slip& slip : kSlips) {
                if (slip.right != right[i]) continue;
                said[i] = slip.said;
                Add(word, right, said, slip.probability);
            }
            // A last t is often only held.
            const bool canBeLost = i + 1 == right.size() && i >= 2 && right[i] != "T";
            if (!canBeLost || IsVowel(right[i]) || !IsVowel(right[i - 1])) continue;
            said[i].clear();
            Add(word, right, said, kPhonemeLeftOut);
        }
    }

    static bool DiffersAmongNatives(const Phonemes& right, size_t i) {
        const std::string next = i + 1 < right.size() ? right[i + 1] : "", before = i > 0 ? right[i - 1] : "";
        return (right[i] == "IY" && (next.empty() || next == "R")) ||
               (right[i] == "IH" && (next == "NG" || next == "R")) ||
               (right[i] == "P" && before == "S") || (right[i] == "R" && IsVowel(before) && !IsVowel(next));
    }

    std::set<std::string> seen_;
};

/// How the middle word fits: one wrong word doesn't move it.
double Middle(const std::vector<Part>& parts) {
    std::vector<double> scores;
    for (const Part& part : parts) scores.push_back(part.score);
    const auto middle = scores.begin() + std::ptrdiff_t(scores.size() / 2);
    std::ranges::nth_element(scores, middle);
    return scores.empty() ? kClear : *middle;
}

/// By how much noise spoils the recording of a line.
double Noise(const Line& line, Sound sound) {
    std::vector<Arc> plain;
    std::ranges::copy_if(line.arcs, std::back_inserter(plain), [](const Arc& arc) { return arc.probability == 1; });
    return std::max(0.0, kClear - Middle(Decoder(plain, line.states, line.states - 1).Decode(sound)));
}

std::vector<Part> Listen(Line& line, Sound sound) {
    const auto decode = [&] { return Decoder(line.arcs, line.states, line.states - 1).Decode(sound); };
    // Nobody waits for what is needed only if there is a slip.
    auto noise = std::async(std::launch::async, &Noise, line, sound);
    std::vector<Part> parts = decode();
    const auto isRight = [&](const Part& part) { return line.arcs[part.arc].probability == 1; };
    const bool isAllRight = int(parts.size()) == line.states - 1 && std::ranges::all_of(parts, isRight);
    const double lessLikely = std::pow(10, -kNoiseMatters * noise.get());
    if (isAllRight || lessLikely == 1) return parts;
    for (Arc& arc : line.arcs)
        if (arc.probability < 1) arc.probability = std::max(arc.probability * lessLikely, kLeastLikely);
    return decode();
}

/// When each phoneme that was said was said; nothing when that can't be told.
std::vector<Part> Times(const Line& line, const std::vector<Part>& parts, Sound sound) {
    std::vector<Arc> chain;
    for (const Part& part : parts)
        for (const std::string& phoneme : line.ways[part.arc].said)
            if (!phoneme.empty()) chain.push_back({int(chain.size()), int(chain.size()) + 1, phoneme});
    const int end = int(chain.size());
    std::vector<Part> times = Decoder(chain, end + 1, end, Wanted::Way).Decode(sound);
    if (times.size() != chain.size()) times.clear();
    return times;
}

/// The places of the words in whose place another one was said.
std::set<int> OtherWords(const Line& line, const Rivals& rivals, const std::vector<Part>& parts,
                         const std::vector<Heard>& heard, Sound sound) {
    std::vector<Arc> arcs = line.arcs;
    const Loudness loudness(sound);
    const double noise = kNoiseHidesWords * std::max(0.0, kStandsOut - (loudness.loud - loudness.quiet));
    for (const Part& part : parts) {
        if (part.score > kDoubtful - noise) continue;
        Phonemes sounds;
        for (const Heard& each : heard) {
            const int middle = (each.firstFrame + each.lastFrame) / 2;
            if (middle >= part.firstFrame && middle <= part.lastFrame) sounds.push_back(each.phoneme);
        }
        const Way& way = line.ways[part.arc];
        const double probability = (way.right.size() > kShort ? kRival : kRivalOfShort) * std::pow(10, -noise);
        for (const Phonemes& like : {sounds, way.right})
            for (const std::string& phonemes : rivals.Like(like))
                arcs.push_back({way.word, way.word + 1, phonemes, probability});
    }
    std::set<int> others;
    if (arcs.size() == line.arcs.size()) return others;
    for (const Part& part : Decoder(arcs, line.states, line.states - 1, Wanted::Way).Decode(sound))
        if (part.arc >= line.arcs.size()) others.insert(arcs[part.arc].from);
    return others;
}

}  // namespace

std::vector<std::vector<Verdict>> Judge(const Words& words, const Rivals& rivals, const std::string& text,
                                        Sound sound) {
    const std::vector<std::string> expected = Split(text);
    Line line(words, expected);
    auto heard = std::async(std::launch::async, &ListenForSounds, sound);
    const std::vector<Part> parts = Listen(line, sound);
    double sum = 0, frames = 0;
    for (const Part& part : parts) {
        sum += part.score * part.Frames();
        frames += part.Frames();
    }
    if (frames == 0 || sum / frames < kOtherLine) return {};

    const double otherWord = kOtherWord - kWorseInNoise * std::max(0.0, kClear - Middle(parts));
    auto found = std::async(std::launch::async, &OtherWords, std::cref(line), std::cref(rivals), std::cref(parts),
                            heard.get(), sound);
    const std::vector<Part> times = Times(line, parts, sound);
    const std::set<int> others = found.get();
    std::vector<std::vector<Verdict>> verdicts(expected.size());
    size_t at = 0;
    int now = 0;
    for (const Part& part : parts) {
        const Way& way = line.ways[part.arc];
        const int count = int(way.right.size());
        for (int i = 0; i < count; ++i) {
            const std::string &right = way.right[size_t(i)], &said = way.said[size_t(i)];
            Verdict verdict{right, "", 500, now, now};
            if (!said.empty()) {
                const Part* time = times.empty() ? nullptr : &times[at++];
                verdict.start = 10 * (time ? time->firstFrame : part.firstFrame + part.Frames() * i / count);
                verdict.end = now = 10 * (time ? time->lastFrame + 1 : part.firstFrame + part.Frames() * (i + 1) / count);
                verdict.score = 500 + Scale(part.Calm()) / 2;
            }
            const bool isSlip = said != right && right != "ER" && !(right == "R" && said.empty());
            const bool isOther = part.Calm() < otherWord || others.contains(way.word);
            if (isSlip && !isOther) verdict.instead = said;
            if (isSlip || isOther) verdict.score = 0;
            verdicts[size_t(way.word)].push_back(verdict);
        }
    }
    // Words that were left out, between their neighbours.
    for (size_t i = 0; i < verdicts.size(); ++i) {
        if (!verdicts[i].empty()) continue;
        const int time = i > 0 && !verdicts[i - 1].empty() ? verdicts[i - 1].back().end : 0;
        const std::vector<std::string> known = words.Said(expected[i]);
        for (const std::string& phoneme : Split(known.empty() ? "AH" : known[0]))
            verdicts[i].push_back({phoneme, "", 0, time, time});
    }
    return verdicts;
}

}  // namespace recognizer
