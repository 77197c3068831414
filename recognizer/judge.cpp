#include "recognizer/judge.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <future>
#include <map>
#include <set>

#include "recognizer/decoder.h"

namespace recognizer {

namespace {

/// What learners say for a phoneme, and how likely. Pairs that are missing here fail correct speech too often.
struct Slip {
    std::string_view right, said;
    double probability = 1e-3;
};
constexpr Slip kSlips[] = {{"TH", "S"}, {"TH", "T"},  {"DH", "Z"},       {"S", "SH"},       {"SH", "S"},  {"CH", "T"},
                           {"JH", "Y"}, {"Z", "JH"},  {"V", "W"},        {"W", "V"},        {"V", "F"},   {"L", "R"},
                           {"R", "L"},  {"IY", "IH"}, {"B", "P", 1e-10}, {"P", "B", 1e-10}, {"IH", "IY"}, {"AY", "EY"}};
/// What is said for a sound that a lesson teaches. Both are nearly as good a guess there, so the better fit decides;
/// the less likely ones often fit a well-said sound, too. An f for th and an e for a can't be told apart surely.
constexpr Slip kTaught[] = {{"IY", "IH", 1e-7}, {"IH", "IY", 0.1}, {"AE", "AH", 0.1},  {"AE", "AA", 0.01},
                            {"AH", "AE", 1e-3}, {"EY", "EH", 0.1}, {"EY", "AE", 0.01}, {"TH", "S", 1e-10},
                            {"TH", "T", 1e-3},  {"W", "V", 1e-3},  {"ER", "AO", 1e-8}, {"ER", "AO R", 1e-8}};
/// Their vowels are seldom said in full, by anybody.
constexpr std::string_view kWeak[] = {"A", "AN", "AND", "HAS", "HAVE"};
constexpr double kPhonemeLeftOut = 0.01, kWordLeftOut = 1e-30;
/// In noise slips fit by chance: from this fit of the plain line on, they become less likely.
constexpr double kClear = -28, kNoiseMatters = 2, kLeastLikely = 1e-250;
/// Worse than this it is another word; in noise right ones fit worse too.
constexpr double kOtherWord = -54, kWorseInNoise = 0.75;
/// Worse than this it is another line.
constexpr double kOtherLine = -58;
/// Worse than this it may be another word, if that fits much better. Short ones are slurred, unless they stand alone;
/// those that a lesson is about are judged by their sounds first.
constexpr double kDoubtful = -32, kRival = 1e-18, kRivalOfShort = 1e-28, kRivalOfTaught = 1e-24, kRivalOfOnly = 1e-16;
constexpr size_t kShort = 3;
/// What is surely heard is heard as well when the voice is taken for a little higher or deeper.
constexpr double kAround = 0.1;
/// Words as short as "to" are hardly said at all, unless the lesson is about them.
constexpr size_t kSlurred = 2;
/// The less the voice stands out from what is heard besides, in decibels, the worse right words fit, and the better
/// others do by chance.
constexpr double kNoiseHidesWords = 1.4, kNoiseHidesSounds = 1;

using Phonemes = std::vector<std::string>;

/// Unstressed vowels are said in many ways.
bool HasWeakVowels(const Phonemes& word) { return std::ranges::count_if(word, &IsVowel) > 1; }

/// An arc's meaning: what should be said there, and what is. Both have the same length; a phoneme left out is empty.
struct Way {
    int word;
    Phonemes right, said;
    /// With a slip of the sound that the lesson teaches.
    bool isTaught = false;
};

/// A line with all ways to say it.
class Line {
public:
    Line(const Words& words, const std::vector<std::string>& expected, const Practice& practice, double noise)
        : states(int(expected.size()) + 1), noise_(noise) {
        for (size_t i = 0; i < expected.size(); ++i) {
            seen_.clear();
            const int word = int(i);
            const std::vector<std::string> known = words.Said(expected[i]);
            for (const std::string& phonemes : known) Add(word, Split(phonemes), Split(phonemes), 1);
            for (const std::string& phonemes : known) AddAccent(word, Split(phonemes));
            const bool isWeak = std::ranges::find(kWeak, expected[i]) != std::end(kWeak);
            if (practice.words.contains(expected[i]) && !isWeak)
                for (const std::string& phonemes : known) AddTaught(word, Split(phonemes), practice.phoneme);
            for (const std::string& phonemes : known) AddSlips(word, Split(phonemes));
            arcs.push_back({word, word + 1, "", kWordLeftOut});
            ways.push_back({word, {}, {}, false});
        }
    }

    int states;
    std::vector<Arc> arcs;
    std::vector<Way> ways;

private:
    void Add(int word, const Phonemes& right, const Phonemes& said, double probability, bool isTaught = false) {
        const std::string phonemes = Join(said);
        if (phonemes.empty() || !seen_.insert(phonemes).second) return;
        arcs.push_back({word, word + 1, phonemes, probability});
        ways.push_back({word, right, said, isTaught});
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

    void AddTaught(int word, const Phonemes& right, const std::string& taught) {
        for (size_t i = 0; i < right.size(); ++i) {
            Phonemes said = right;
            for (const Slip& slip : kTaught) {
                if (slip.right != taught || right[i] != taught) continue;
                said[i] = slip.said;
                Add(word, right, said, slip.probability * std::pow(10, -kNoiseHidesSounds * noise_), true);
            }
        }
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
            // A last t is often only held, and m and n are heard in the vowel.
            const bool isClear = right[i] != "T" && right[i] != "M" && right[i] != "N";
            const bool canBeLost = i + 1 == right.size() && i >= 2 && isClear;
            if (!canBeLost || IsVowel(right[i]) || !IsVowel(right[i - 1])) continue;
            said[i].clear();
            Add(word, right, said, kPhonemeLeftOut);
        }
    }

    static bool DiffersAmongNatives(const Phonemes& right, size_t i) {
        const std::string next = i + 1 < right.size() ? right[i + 1] : "", before = i > 0 ? right[i - 1] : "";
        const bool isWeak = (right[i] == "IY" || right[i] == "IH") && HasWeakVowels(right);
        return isWeak || (right[i] == "IY" && (next.empty() || next == "R")) ||
               (right[i] == "IH" && (next == "NG" || next == "R")) || (right[i] == "P" && before == "S") ||
               (right[i] == "TH" && next.empty()) || (right[i] == "S" && i > 0) ||
               (right[i] == "R" && IsVowel(before) && !IsVowel(next));
    }

    std::set<std::string> seen_;
    double noise_;
};

/// How the middle word fits: one wrong word doesn't move it, nor does its neighbour in a short line.
double Middle(const std::vector<Part>& parts) {
    std::vector<double> scores;
    for (const Part& part : parts) scores.push_back(part.score);
    if (scores.empty()) return kClear;
    const size_t place = std::max(scores.size() / 2, std::min<size_t>(scores.size() - 1, 2));
    const auto middle = scores.begin() + std::ptrdiff_t(place);
    std::ranges::nth_element(scores, middle);
    return *middle;
}

struct HeardLine {
    std::vector<Part> parts;
    double warp;
};

/// What two decodings give, one for a higher voice and one for a deeper.
template <class Decode>
auto Around(double warp, const Decode& decode) {
    auto higher = std::async(std::launch::async, decode, warp - kAround);
    auto deeper = decode(warp + kAround);
    return std::array{std::move(deeper), higher.get()};
}

/// Takes words for well said whose slips aren't sure.
void KeepSureSlips(const Line& line, std::vector<Part>& parts, double warp, Sound sound) {
    const auto isSlip = [&](const Part& part) { return line.arcs[part.arc].probability < 1; };
    if (std::ranges::none_of(parts, isSlip)) return;
    const auto decode = [&](double around) {
        return Decoder(line.arcs, line.states, line.states - 1, around).Decode(sound);
    };
    for (const std::vector<Part>& others : Around(warp, decode))
        for (const Part& other : others) {
            const auto isSame = [&](const Part& part) { return line.ways[part.arc].word == line.ways[other.arc].word; };
            const auto part = std::ranges::find_if(parts, isSame);
            if (part != parts.end() && isSlip(*part) && !isSlip(other)) *part = other;
        }
}

HeardLine Listen(Line& line, Voice& voice, Sound sound) {
    const auto decode = [&](double warp) {
        return Decoder(line.arcs, line.states, line.states - 1, warp).Decode(sound);
    };
    // Most often the voice is the last one's; then nobody waits for what follows.
    const double warp = voice.Warp();
    auto guess = std::async(std::launch::async, decode, warp);
    std::vector<Arc> plain;
    std::ranges::copy_if(line.arcs, std::back_inserter(plain), [](const Arc& arc) { return arc.probability == 1; });
    const Voice::Hearing hearing = voice.Hear(plain, line.states, line.states - 1, sound);
    std::vector<Part> parts = guess.get();
    if (hearing.warp != warp) parts = decode(hearing.warp);

    const auto isRight = [&](const Part& part) { return line.arcs[part.arc].probability == 1; };
    const bool isAllRight = int(parts.size()) == line.states - 1 && std::ranges::all_of(parts, isRight);
    const double lessLikely = std::pow(10, -kNoiseMatters * std::max(0.0, kClear - Middle(hearing.parts)));
    if (isAllRight) return {parts, hearing.warp};
    for (size_t i = 0; i < line.arcs.size(); ++i) {
        double& probability = line.arcs[i].probability;
        // A sound and its taught slip suffer alike.
        if (probability < 1 && !line.ways[i].isTaught) probability = std::max(probability * lessLikely, kLeastLikely);
    }
    if (lessLikely < 1) parts = decode(hearing.warp);
    KeepSureSlips(line, parts, hearing.warp, sound);
    return {parts, hearing.warp};
}

/// When each phoneme that was said was said; nothing when that can't be told.
std::vector<Part> Times(const Line& line, const std::vector<Part>& parts, double warp, Sound sound) {
    std::vector<Arc> chain;
    for (const Part& part : parts)
        for (const std::string& phoneme : line.ways[part.arc].said)
            if (!phoneme.empty()) chain.push_back({int(chain.size()), int(chain.size()) + 1, phoneme});
    const int end = int(chain.size());
    std::vector<Part> times = Decoder(chain, end + 1, end, warp, Wanted::Way).Decode(sound);
    if (times.size() != chain.size()) times.clear();
    return times;
}

/// Is it the word with a sound of its neighbour? Vowels at its ends take one: "the cat ate" may be heard as "the cat
/// Tate".
bool IsLinked(const Phonemes& other, const Phonemes& right) {
    if (other.size() != right.size() + 1) return false;
    return (IsVowel(right.front()) && std::equal(right.begin(), right.end(), other.begin() + 1)) ||
           (IsVowel(right.back()) && std::equal(right.begin(), right.end(), other.begin()));
}

/// As "began" does from "begin".
bool DiffersInWeakVowels(const Phonemes& other, const Phonemes& right) {
    const auto isAlike = [](const std::string& a, const std::string& b) {
        return a == b || (IsVowel(a) && IsVowel(b));
    };
    return HasWeakVowels(right) && std::ranges::equal(other, right, isAlike);
}

/// What was said in the place of a word, by the word's own place, where that was another one.
std::map<int, Phonemes> OtherWords(const Line& line, const Rivals& rivals, const std::set<int>& practised,
                                   const std::vector<Part>& parts, double warp, Sound sound) {
    const std::vector<Heard> heard = ListenForSounds(sound, warp);
    std::vector<Arc> arcs = line.arcs;
    const double noise = kNoiseHidesWords * Loudness(sound).Noise();
    const auto isSlurred = [&](const Part& part) { return line.ways[part.arc].right.size() <= kSlurred; };
    for (size_t i = 0; i < parts.size(); ++i) {
        const Part& part = parts[i];
        if (part.score > kDoubtful - noise) continue;
        // Neighbours that are hardly said take a longer word's sounds: in "a coffee" for "a tea", the "a" is "a cof".
        const int first = (i > 0 && isSlurred(parts[i - 1]) ? parts[i - 1] : part).firstFrame;
        const int last = (i + 1 < parts.size() && isSlurred(parts[i + 1]) ? parts[i + 1] : part).lastFrame;
        Phonemes sounds;
        for (const Heard& each : heard) {
            const int middle = (each.firstFrame + each.lastFrame) / 2;
            if (middle >= first && middle <= last) sounds.push_back(each.phoneme);
        }
        const Way& way = line.ways[part.arc];
        const bool isShort = way.right.size() <= kShort, isTaught = practised.contains(way.word);
        const double probability = (line.states == 2 ? kRivalOfOnly
                                    : isTaught       ? kRivalOfTaught
                                    : isShort        ? kRivalOfShort
                                                     : kRival) *
                                   std::pow(10, -noise);
        for (const Phonemes& like : {sounds, way.right})
            for (const std::string& phonemes : rivals.Like(like))
                if (!IsLinked(Split(phonemes), way.right) && !DiffersInWeakVowels(Split(phonemes), way.right))
                    arcs.push_back({way.word, way.word + 1, phonemes, probability});
    }
    if (arcs.size() == line.arcs.size()) return {};
    const auto decode = [&](double around) {
        std::map<int, Phonemes> others;
        for (const Part& part : Decoder(arcs, line.states, line.states - 1, around, Wanted::Way).Decode(sound))
            if (part.arc >= line.arcs.size()) others[arcs[part.arc].from] = Split(arcs[part.arc].phonemes);
        return others;
    };
    std::map<int, Phonemes> others = decode(warp);
    if (others.empty()) return others;
    for (const auto& again : Around(warp, decode))
        std::erase_if(others, [&](const auto& other) { return !again.contains(other.first); });
    return others;
}

/// Which sounds of a word aren't in the other one, in their order: "tin" has the first of "tea". All where none is
/// missing.
std::vector<bool> Missing(const Phonemes& right, const Phonemes& other) {
    // How many sounds both have from each place on.
    std::vector<std::vector<int>> common(right.size() + 1, std::vector<int>(other.size() + 1));
    for (size_t i = right.size(); i-- > 0;)
        for (size_t j = other.size(); j-- > 0;)
            common[i][j] =
                right[i] == other[j] ? common[i + 1][j + 1] + 1 : std::max(common[i + 1][j], common[i][j + 1]);
    std::vector<bool> missing(right.size(), true);
    if (common[0][0] == int(right.size())) return missing;
    for (size_t i = 0, j = 0; i < right.size() && j < other.size();) {
        if (right[i] == other[j])
            missing[i++] = false, ++j;
        else
            common[i + 1][j] >= common[i][j + 1] ? ++i : ++j;
    }
    return missing;
}

}  // namespace

std::vector<std::vector<Verdict>> Judge(const Words& words, const Rivals& rivals, Voice& voice, const std::string& text,
                                        const Practice& practice, Sound sound) {
    const std::vector<std::string> expected = Split(text);
    Line line(words, expected, practice, Loudness(sound).Noise());
    const auto [parts, warp] = Listen(line, voice, sound);
    if (Mean(parts) < kOtherLine) return {};

    std::set<int> practised;
    for (int i = 0; i < int(expected.size()); ++i)
        if (practice.words.contains(expected[size_t(i)])) practised.insert(i);
    const double otherWord = kOtherWord - kWorseInNoise * std::max(0.0, kClear - Middle(parts));
    auto found = std::async(std::launch::async, &OtherWords, std::cref(line), std::cref(rivals), std::cref(practised),
                            std::cref(parts), warp, sound);
    const std::vector<Part> times = Times(line, parts, warp, sound);
    const std::map<int, Phonemes> others = found.get();
    std::vector<std::vector<Verdict>> verdicts(expected.size());
    size_t at = 0;
    int now = 0;
    for (const Part& part : parts) {
        const Way& way = line.ways[part.arc];
        const int count = int(way.right.size());
        const bool isClear = way.right.size() > kSlurred || practised.contains(way.word);
        std::vector<bool> isOther(way.right.size(), isClear && part.Calm() < otherWord);
        if (const auto other = others.find(way.word); other != others.end())
            isOther = Missing(way.right, other->second);
        for (int i = 0; i < count; ++i) {
            const std::string &right = way.right[size_t(i)], &said = way.said[size_t(i)];
            Verdict verdict{right, "", 500, now, now};
            if (!said.empty()) {
                const Part* time = times.empty() ? nullptr : &times[at++];
                verdict.start = 10 * (time ? time->firstFrame : part.firstFrame + part.Frames() * i / count);
                verdict.end = now =
                    10 * (time ? time->lastFrame + 1 : part.firstFrame + part.Frames() * (i + 1) / count);
                verdict.score = 500 + Scale(part.Calm()) / 2;
            }
            const bool isAccent = (right == "ER" && said == "AH") || (right == "R" && said.empty());
            const bool isSlip = said != right && !isAccent;
            if (isSlip && !isOther[size_t(i)]) verdict.instead = said;
            if (isSlip || isOther[size_t(i)]) verdict.score = 0;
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
