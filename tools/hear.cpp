// hear [EVERY]
//
// Measures how well players are understood. The recognizer beside this program hears two kinds of voices, clean and at
// 10 dB of noise. Synthetic ones whose sounds it never learned, high and deep ones among them, give answers, say lines
// that answer nothing, and say the lines of the lessons, well, with the slips that those are about, and with another
// word in place of one that matters; they are counted for each voice and for each lesson. The recognizer's limits were
// set by their slips: before a new limit is believed, try it with a voice that isn't here. The course's own recordings
// give answers, say lines well, and say one word in place of another. Sentences that are put in order or said have a
// table of their own, with other lines and coughs. EVERY 10 takes each tenth of all that, and no times. Prints what was
// misunderstood, then the figures, and ends with 1 when one is out of bounds.

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <limits>
#include <map>
#include <sstream>
#include <thread>

#include "engine/app/application.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/resample.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/text/text.h"
#include "game/speech/adv_voice_recorder.h"
#include "game/speech/cobalt.h"
#include "game/speech/lessons/line_score.h"
#include "recognizer/words.h"
#include "tools/voices/noises.h"
#include "tools/voices/speaker.h"

namespace {

using engine::Files;
using game::Cobalt;
using game::CobaltRequest;
using game::Message;
using game::Recognizer_Type;
using Sound = std::vector<float>;
using Clock = std::chrono::steady_clock;
namespace text = engine::text;

// Samples a second. Recordings are resampled to it, and lengths in samples are reckoned from it:
// 48000 are three seconds.
constexpr int kRate = 16000;
// Requests that Hear keeps open at a time; a new one starts when an answer has come.
constexpr size_t kAtOnce = 6;
constexpr double kMinutesOfOneCore = 120;

// A recording and what is said in it. Only those with isPlayers can serve as answers to questions;
// the others are still used as lines said well.
struct Line {
    std::string file, text;
    bool isPlayers = false;
};

struct Question {
    std::vector<std::string> options;
};

// Throws when the file is missing, so that a missing table can't pass for a course without lines
// and give good figures for nothing.
std::string ReadAsset(const std::string& name) {
    auto bytes = Files::Read(Files::Instance().BuiltIn() + "/" + name);
    if (!bytes) throw std::runtime_error(name + " can't be read");
    return std::move(*bytes);
}

std::vector<Line> Lines() {
    std::vector<Line> lines;
    std::istringstream rows(ReadAsset("course/lines.tsv"));
    for (std::string row; std::getline(rows, row);) {
        const std::vector<std::string> cells = text::Split(row, "\t");
        // A row needs five cells, the fifth starting with "en", so "en-GB" would be kept as well.
        // Cells 0, 3 and 1 then give the file, the text and isPlayers.
        if (cells.size() < 5 || !cells[4].starts_with("en")) continue;
        lines.push_back({cells[0], cells[3], cells[1].starts_with("caucasian")});
    }
    return lines;
}

/// That is put in order, or said.
struct Sentence {
    // The native text is what stands behind " = " in the source. RunSentences has it said as a
    // line that doesn't belong to the sentence.
    std::string text, native;
    /// Doesn't belong to it; may be none.
    std::string wrongWord;
};

/// What the adventures ask.
struct Asked {
    /// Those that are answered with a whole line.
    std::vector<Question> questions;
    std::vector<Sentence> sentences;
};

// Reads the adventures' sources row by row with two flags for the block it is in. The first word
// of a row decides: one that ends with "?" opens a question, one with "~" opens sentences, and any
// other row closes the block, an empty one too. Rows with "+ ", "- " or "x " then belong to the
// open block.
Asked Questions() {
    Asked asked;
    std::vector<Question>& questions = asked.questions;
    for (const std::string& file : Files::List(Files::Instance().BuiltIn() + "/course/source")) {
        if (!file.ends_with(".txt") || !file.contains("adv")) continue;
        bool isAsked = false, isSentence = false;
        std::istringstream rows(ReadAsset("course/source/" + file));
        for (std::string row; std::getline(rows, row);) {
            // Comes before the test for options, because sentences begin with "+ " too. A sentence
            // without " = " makes at(1) throw.
            if (isSentence && row.starts_with("+ ")) {
                const std::vector<std::string> texts = text::Split(row.substr(2), " = ");
                asked.sentences.push_back({texts.at(0), texts.at(1), ""});
                continue;
            }
            if (isSentence && row.starts_with("x ")) {
                // Belongs to the sentence right above it, so a "+ " row must have come before.
                asked.sentences.back().wrongWord = row.substr(2);
                continue;
            }
            if (row.starts_with("+ ") || row.starts_with("- ")) {
                // From "+ Yes, please = ..." this keeps "Yes, please". Without " = " the rest of
                // the row is taken.
                if (isAsked) questions.back().options.push_back(row.substr(2, row.find(" = ") - 2));
                continue;
            }
            const std::string speaker = row.substr(0, row.find(' '));
            isAsked = speaker.ends_with('?');
            isSentence = speaker.ends_with('~');
            if (isAsked) questions.emplace_back();
        }
    }
    // With one option there is no other to mistake it for. Later code also takes front(), back()
    // and a remainder by the number of options, which need at least one.
    std::erase_if(questions, [](const Question& question) { return question.options.size() < 2; });
    return asked;
}

/// A line of a lesson, and the words in which its sound matters.
struct Taught {
    // The sound is a phoneme as in kSlips, such as "TH"; AddLesson compares the two to find the
    // slips that suit the line.
    std::string lesson, text, sound;
    std::vector<std::string> words;
};

// The lesson and its sound hold for all rows until the next "lesson " or "focus " row changes
// them. A row counts as a line when it has ": ", " = " and " | ": the text lies between the first
// two, and behind the last " | " stand the words that matter, with commas between.
std::vector<Taught> Lessons() {
    std::vector<Taught> lines;
    std::string lesson, sound;
    std::istringstream rows(ReadAsset("course/source/lessons.txt"));
    for (std::string row; std::getline(rows, row);) {
        if (row.starts_with("lesson ")) lesson = text::Split(row, " | ").at(1);
        const size_t speaker = row.find(": "), own = row.find(" = "), words = row.rfind(" | ");
        if (row.starts_with('#') || speaker == row.npos || own == row.npos || words == row.npos) continue;
        if (row.starts_with("focus ")) sound = text::Split(row, " ")[1];
        lines.push_back(
            {lesson, row.substr(speaker + 2, own - speaker - 2), sound, text::Split(row.substr(words + 3), ",")});
    }
    return lines;
}

/// What learners say for the sounds that the lessons are about.
constexpr std::pair<std::string_view, std::string_view> kSlips[] = {{"IY", "IH"}, {"IH", "IY"}, {"AE", "AH"},
                                                                    {"AH", "AE"}, {"EY", "EH"}, {"TH", "S"},
                                                                    {"TH", "T"},  {"W", "V"},   {"ER", "AO"}};

// Throws on a file that can't be decoded, as silence in its place would be counted against the
// recognizer.
Sound Recorded(const std::string& file) {
    const auto clip = engine::AudioClip::FromFile(ReadAsset("sound/voices/" + file + ".ogg"));
    if (!clip) throw std::runtime_error(file + " is no sound");
    return engine::Resampled(clip->Samples(), clip->Rate(), kRate);
}

/// A voice as the microphone hands it over, with what is heard before and behind it.
Sound Heard(const Sound& voice, double decibels) {
    // A tenth of a second of silence goes before the voice and a fifth behind it: 16000 samples of
    // voice become 1600 + 16000 + 3200 = 20800. Noise, where there is some, covers the silence
    // too.
    Sound sound(kRate / 10);
    sound.insert(sound.end(), voice.begin(), voice.end());
    sound.resize(sound.size() + kRate / 5);
    if (std::isinf(decibels)) return sound;

    // Both arguments follow from the length alone, so the same recording asks for the same noise
    // in every run and figures can be compared.
    const Sound noise = Noises::Room(sound.size(), uint32_t(sound.size()));
    double power = 0, voicePower = 0;
    for (const float sample : noise) power += double(sample) * double(sample);
    for (const float sample : sound) voicePower += double(sample) * double(sample);
    // Scales the noise so that its power lies the given decibels below the voice's. With sums of
    // 50 for the voice and 2 for the noise, 10 dB gives the root of 50 / 2 / 10, about 1.58;
    // squared and times 2 that is 5, a tenth of 50. Sums do as well as means, since both run over
    // the same number of samples.
    const auto loudness = float(std::sqrt(voicePower / power / std::pow(10, decibels / 10)));
    for (size_t i = 0; i < sound.size(); ++i) sound[i] += loudness * noise[i];
    return sound;
}

/// Something that is said, and what is made of the answer.
struct Trial {
    std::vector<std::string> transcripts;
    Recognizer_Type type;
    // Called only when the trial's turn comes in Hear, so the sounds of a long list are never all
    // in memory. What it refers to must live until then.
    std::function<Sound()> voice;
    // Gets a bare pointer that is good for the call only, since the message is owned by whoever
    // calls back.
    std::function<void(const Message*)> judge;
    std::optional<CobaltRequest::Practice> practised = {};
    std::string sentence = {};
};

// Sends sounds to the recognizer and steps the application until the answers are there. Hear is
// for many trials at full speed, Wait for the time that a single answer takes.
class Listener {
public:
    explicit Listener(engine::Application& application) : application_(application) {}

    // Keeps kAtOnce requests open and returns when the last is answered: of 20 trials six start,
    // and each answer makes room for one more. The callbacks refer to the trials and to underWay,
    // which is why it must not return earlier. Judges run as the answers come in, so they
    // shouldn't count on the order of the list.
    void Hear(const std::vector<Trial>& trials, double decibels) {
        size_t next = 0, underWay = 0;
        while (next < trials.size() || underWay > 0) {
            for (; next < trials.size() && underWay < kAtOnce; ++next, ++underWay) {
                const Trial& trial = trials[next];
                const auto request = Ask(trial, [&trial, &underWay](const Message* answer) {
                    --underWay;
                    trial.judge(answer);
                });
                // The whole recording goes out at once; only Wait keeps to the pace of a
                // microphone.
                request->SendData(Heard(trial.voice(), decibels));
                request->End();
            }
            Step();
        }
    }

    /// Seconds from the end of a recording to its answer, while the microphone runs as fast as time does.
    double Wait(const std::vector<std::string>& transcripts, Recognizer_Type type, const Sound& sound) {
        bool isAnswered = false;
        const auto request = Ask({transcripts, type, {}, {}}, [&](const Message*) { isAnswered = true; });
        constexpr size_t kChunk = 5000;
        // Each chunk is sent once the time it lasts has gone by, since a microphone wouldn't have
        // it sooner. 5000 samples are 0.3125 s; a sound of 48000 goes out as nine such chunks and
        // one of 3000.
        for (size_t at = 0; at < sound.size(); at += kChunk) {
            const size_t size = std::min(kChunk, sound.size() - at);
            const auto end = Clock::now() + std::chrono::duration<double>(double(size) / kRate);
            while (Clock::now() < end) Step();
            request->SendData(std::span(sound).subspan(at, size));
        }
        // The clock starts before End, so that the work End itself does counts as waiting too.
        const auto end = Clock::now();
        request->End();
        while (!isAnswered) Step();
        return std::chrono::duration<double>(Clock::now() - end).count();
    }

private:
    using Answer = std::function<void(const Message*)>;

    static std::shared_ptr<CobaltRequest> Ask(const Trial& trial, const Answer& answer) {
        auto request = std::make_shared<CobaltRequest>(trial.transcripts, trial.type);
        // The settings and both callbacks are in place before Start, so the request never runs
        // without them. Most kinds of trial leave these two empty.
        request->practised = trial.practised;
        request->sentence = trial.sentence;
        request->OnCompleteFull.Add(CobaltRequest::OnCompleteCallbackFull::Of(
            [answer](CobaltRequest&, const std::shared_ptr<Message>& message) { answer(message.get()); }));
        request->OnError.Add(CobaltRequest::OnErrorCallback::Of([](CobaltRequest&, const std::string& error) {
            std::fprintf(stderr, "hear: %s\n", error.c_str());
            // A request that fails says nothing about understanding, so it ends the program
            // instead of being counted. The code is 2, because 1 means that a figure is out of
            // bounds.
            std::exit(2);
        }));
        request->Start();
        return request;
    }

    /// The game's time stands still, so that no answer comes too late where the machine is busy.
    void Step() {
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        application_.Step(0);
    }

    engine::Application& application_;
};

// Runs the measures and keeps one verdict over all of them: Check only ever turns isGood_ to
// false, so a later good figure can't make up for a bad one. The judges in the trials hold
// references to counts, so each method has its trials heard before it reads or leaves those
// counts.
class Measurement {
public:
    Measurement(engine::Application& application, size_t every)
        : listener_(application), every_(every), lines_(Lines()) {
        // Several recordings of the same text are kept together, so each of them is tried wherever
        // that text is an option.
        for (const Line& line : lines_)
            if (line.isPlayers) filesOf_[line.text].push_back(line.file);
    }

    /// The most that may be misunderstood of a hundred.
    struct Bounds {
        // Run uses missed for answers that aren't taken and for lines that aren't understood, and
        // taken for both kinds of wrong answers.
        double missed, taken, failed, passed;
    };

    // Measures the course's recordings at one level of noise. It first collects all trials, with
    // their judges bound to the six counts here, then hears them and reports.
    void Run(const char* name, double decibels, const Bounds& most) {
        std::printf("%s\n", name);
        Count right, other, none, unheard, failed, passed;
        std::vector<Trial> trials;
        // Counts the candidates of all kinds in one row, so EVERY 10 takes numbers 0, 10, 20 and
        // so on, whichever kind they fall on.
        size_t number = 0;
        for (size_t i = 0; i < questions_.size(); ++i) {
            const std::vector<std::string>& options = questions_[i].options;
            // An option that the player never recorded gets an empty entry in filesOf_ by this
            // lookup. It adds no trial here, but further below its text still serves as an
            // expected line.
            for (const std::string& option : options)
                for (const std::string& file : filesOf_[option])
                    if (number++ % every_ == 0) trials.push_back(Answering(options, file, option, right, other));
            // What is said to another question answers nothing here.
            const std::vector<std::string>& others = questions_[(i + 7) % questions_.size()].options;
            // A line that is also an option of this question is left out, and doesn't use up a
            // number either. The trials get no expected option, so each is counted once, as bad
            // when anything is taken.
            for (const std::string& line : others)
                for (const std::string& file : filesOf_[line])
                    if (std::ranges::count(options, line) == 0 && number++ % every_ == 0)
                        trials.push_back(Answering(options, file, {}, none, none));
        }
        for (const Line& line : lines_)
            if (number++ % every_ == 0) trials.push_back(ReadingWell(line, unheard, failed));
        // Shows the recognizer one text while a recording of another is played, for pairs of texts
        // that differ in a single word. That word should fail.
        for (const auto& [expected, same] : filesOf_)
            for (const auto& [text, files] : filesOf_) {
                const int word = OtherWord(expected, text);
                for (const std::string& file : files)
                    if (word >= 0 && number++ % every_ == 0)
                        trials.push_back(ReadingOtherWord(file, expected, word, passed));
            }
        listener_.Hear(trials, decibels);
        Report("answers that aren't taken", right, most.missed);
        Report("answers taken for another one", other, most.taken);
        Report("other lines taken for an answer", none, most.taken);
        Report("lines said well that weren't understood", unheard, most.missed);
        Report("words failed that were said well", failed, most.failed);
        Report("other words that passed", passed, most.passed);
    }

    /// Voices that the recognizer wasn't built with. The sounds of the higher and the deeper ones lie where those of a
    /// child and of a big man do.
    void RunVoices() {
        struct Voice {
            const char *who, *name;
            // A factor for the voice's sounds: 1 leaves them as they are, less makes them deeper,
            // more makes them higher.
            double pitch;
        };
        constexpr Voice kVoices[] = {
            {"man", "rms", 1},      {"deep man", "rms", 0.86}, {"high man", "rms", 1.15},     {"woman", "slt", 1},
            {"child", "slt", 1.22}, {"Scotsman", "awb", 1},    {"deep Scotsman", "awb", 0.84}};
        std::printf("%-22s%-18s%-18s%-18s%-18s%-18s%s\n", "voice", "answers taken", "in noise", "others taken",
                    "in noise", "words failed", "slips found");
        VoiceCounts all;
        for (const Voice& voice : kVoices) {
            // The speaker is a temporary that lives until Measure returns; Measure has heard every
            // trial that refers to it by then.
            const VoiceCounts counts = Measure(Speaker(voice.name, voice.pitch));
            Row(engine::Format("{}, {}", voice.who, voice.name), counts);
            all.Add(counts);
        }
        // Only the sum over the voices is held to the bounds. The row of a single voice is there
        // to show where the trouble comes from.
        Row("all", all);
        Check(all.missed, 3);
        Check(all.missedInNoise, 15);
        Check(all.taken, 0.5);
        // "Yes, of course!" passes for "Yes, I'd love to!" in some voices. A limit that refuses it refuses seven right
        // answers with each such line.
        Check(all.takenInNoise, 1.2);
        Check(all.failed, 1);
        std::printf("%-22s%-18s%-18s%s\n", "lesson", "words failed", "others found", "slips found");
        for (const auto& [lesson, counts] : lessons_) {
            std::string sounds;
            // The bounds go by lesson, so its slips are added up, while the printed row still
            // names each. "AE>AH 12 of 14" says that two such slips weren't noticed.
            Count unfound;
            for (const auto& [sound, count] : counts.unfound) {
                sounds += engine::Format(", {} {} of {}", sound, count.all - count.bad, count.all);
                unfound.Add(count);
            }
            const Count& passed = counts.passed;
            std::printf("%-22s%-18s%-18s%d of %d%s\n", lesson.c_str(),
                        engine::Format("{} of {}", counts.failed.bad, counts.failed.all).c_str(),
                        engine::Format("{} of {}", passed.all - passed.bad, passed.all).c_str(),
                        unfound.all - unfound.bad, unfound.all, sounds.c_str());
            Check(unfound, 20);
            Check(passed, 15);
        }
    }

    /// Sentences that are put in order or said. The bounds are those of the row's figure, clean and in both noises.
    void RunSentences() {
        // Kept in a vector for the whole method, since the trials refer to the speakers until they
        // are heard.
        const std::vector<Speaker> speakers = {{"kal16", 1}, {"rms", 1}, {"slt", 1}, {"slt", 1.22}, {"awb", 1}};
        constexpr double kNoises[] = {kClean, 20, 10};
        struct Row {
            const char* what;
            std::array<double, 3> most;
            std::array<Count, 3> counts = {};
        };
        // The three bounds stand for clean, 20 dB and 10 dB, in the order of kNoises. A bound of 0
        // still lets a single case through, as Check does everywhere.
        Row missed{"right sentence not taken", {3, 3, 13}}, blamed{"right sentence judged wrong", {0, 0, 0}},
            others{"another line judged", {0, 1.5, 0}}, coughs{"a cough or rumble judged", {0, 4, 0}},
            passed{"a wrong word taken for right", {5, 10, 60}};
        for (size_t noise = 0; noise < std::size(kNoises); ++noise) {
            std::vector<Trial> trials;
            // Starts anew for each noise, so all three levels hear the same choice of trials, but
            // runs on from speaker to speaker.
            size_t number = 0;
            const auto add = [&](const Sentence& sentence, const std::function<Sound()>& voice, const auto& judge) {
                if (number++ % every_ != 0) return;
                std::vector<std::string> tiles = Cobalt::GetKey(sentence.text + " " + sentence.wrongWord, true);
                trials.push_back({std::move(tiles), Recognizer_Type::LIMITED_VOCAB, voice,
                                  [judge, right = Cobalt::GetKey(sentence.text, true)](const Message* message) {
                                      const std::vector<std::string> heard = message->results->front().Words();
                                      judge(!heard.empty(), heard == right);
                                  },
                                  {}, Cobalt::GetTranscript(sentence.text, true)});
            };
            // Hearing nothing is a miss, but blames no one; hearing wrong words counts in both
            // rows. That is why blamed can have the stricter bounds.
            const auto isRight = [&, noise](bool isJudged, bool isTaken) {
                missed.counts[noise].Add(!isTaken);
                blamed.counts[noise].Add(isJudged && !isTaken);
            };
            const auto isNoise = [&, noise](bool isJudged, bool) { coughs.counts[noise].Add(isJudged); };
            const auto isSlip = [&, noise](bool, bool isTaken) { passed.counts[noise].Add(isTaken); };
            // One after another: the recognizer gets used to a voice.
            for (const Speaker& speaker : speakers) {
                for (size_t i = 0; i < asked_.sentences.size(); ++i) {
                    const Sentence& sentence = asked_.sentences[i];
                    // Copies the line, which may be a loop's variable that is gone when the trial
                    // is heard. The speaker outlives the list and is held by reference.
                    const auto say = [&speaker](const std::string& line) {
                        return [&speaker, line] { return speaker.Say(line); };
                    };
                    add(sentence, say(sentence.text), isRight);
                    // Two lines that don't belong to the sentence: its native text, and the last
                    // option of some question. Of 40 questions, sentence 5 takes number (5 * 11 +
                    // 3) % 40 = 18.
                    for (const std::string& other :
                         {questions_[(i * 11 + 3) % questions_.size()].options.back(), sentence.native})
                        add(sentence, say(other), [&, noise, other, text = sentence.text](bool isJudged, bool) {
                            others.counts[noise].Add(isJudged);
                            if (isJudged) std::printf("  \"%s\" judged for \"%s\"\n", other.c_str(), text.c_str());
                        });
                    const std::string slip = WithWrongWord(sentence);
                    if (!slip.empty()) add(sentence, say(slip), isSlip);
                }
                // Hears this speaker's trials before the next one's are made, and leaves an empty
                // list for those.
                listener_.Hear(std::exchange(trials, {}), kNoises[noise]);
            }
            // These belong to no speaker, so they are heard once for each level of noise. The
            // index goes in with each call, so a sentence gets the same cough in every run.
            for (size_t i = 0; i < asked_.sentences.size(); ++i) {
                add(asked_.sentences[i], [i] { return Noises::Cough(uint32_t(i)); }, isNoise);
                add(asked_.sentences[i], [i] { return Noises::Rumble(uint32_t(i)); }, isNoise);
            }
            listener_.Hear(trials, kNoises[noise]);
        }
        std::printf("%-32s%-14s%-14s%s\n", "sentences to put in order", "clean", "20 dB", "10 dB");
        for (const Row& row : {missed, blamed, others, coughs, passed}) {
            std::printf("%-32s", row.what);
            for (size_t noise = 0; noise < std::size(kNoises); ++noise) {
                const Count& count = row.counts[noise];
                std::printf("%-14s", engine::Format("{} of {}", count.bad, count.all).c_str());
                Check(count, row.most[noise]);
            }
            std::printf("\n");
        }
    }

    /// Of sentences of three seconds.
    void Time() {
        // The average over the last minute, read before this method does any work. On eight cores
        // a load above 2 counts as busy, and the result is then printed but not judged.
        double load = 0;
        getloadavg(&load, 1);
        const bool isBusy = load > std::thread::hardware_concurrency() / 4.0;
        std::vector<double> waits;
        for (const Line& line : lines_) {
            const Sound sound = Heard(Recorded(line.file), kClean);
            // The silence that Heard adds counts as well, so these are recordings of about 2.7 s.
            if (std::abs(double(sound.size()) / kRate - 3) > 0.05) continue;
            const std::string transcript = Cobalt::GetTranscript(line.text, true);
            // Each line is timed twice, as a choice between two lines and as a line to be read.
            // Twenty waits are thus ten lines.
            waits.push_back(listener_.Wait({transcript, "ARE YOU NERVOUS"}, Recognizer_Type::CONSTRAINED, sound));
            waits.push_back(listener_.Wait({transcript}, Recognizer_Type::SPEECH_VERIFICATION, sound));
            if (waits.size() >= kTimed) break;
        }
        // Sorted for the median, which a single slow answer doesn't move. Of 20 waits it is the
        // one at index 10.
        std::ranges::sort(waits);
        std::printf("wait for an answer: %.2f s, the longest of %zu %.2f s%s\n", waits[waits.size() / 2], waits.size(),
                    waits.back(), isBusy ? "; it doesn't count, since other programs take their time too" : "");
        // In a talk a longer pause is noticed. It was 0.4 s.
        isGood_ &= isBusy || waits[waits.size() / 2] <= 0.6;
    }

    bool IsGood() const { return isGood_; }

    // Heard takes infinity for no noise at all and returns before it makes any.
    static constexpr double kClean = std::numeric_limits<double>::infinity();

private:
    // How many cases were judged, and how many of them went wrong. What is wrong differs by use:
    // an answer that is missed, or a slip that passes.
    struct Count {
        int all = 0, bad = 0;
        void Add(bool isBad) { ++all, bad += isBad; }
        void Add(const Count& other) { all += other.all, bad += other.bad; }
    };
    static constexpr size_t kTimed = 20;

    struct VoiceCounts {
        Count missed, missedInNoise, taken, takenInNoise, failed, unfound;
        void Add(const VoiceCounts& other) {
            // Each field must be in this list, or the row for all voices would leave it out
            // without a word.
            for (const auto count : {&VoiceCounts::missed, &VoiceCounts::missedInNoise, &VoiceCounts::taken,
                                     &VoiceCounts::takenInNoise, &VoiceCounts::failed, &VoiceCounts::unfound})
                (this->*count).Add(other.*count);
        }
    };
    struct LessonCounts {
        Count failed, passed;
        /// By the slip, as "AE>AH".
        std::map<std::string, Count> unfound;
    };

    // Prints what its heading names. Of 50 answers with three missed, the column of those taken
    // shows "47 of 50"; for other lines that were taken, three bad ones show as "3 of 50".
    static void Row(const std::string& name, const VoiceCounts& counts) {
        const auto cell = [](const Count& count, bool isGoodCounted) {
            return engine::Format("{} of {}", isGoodCounted ? count.all - count.bad : count.bad, count.all);
        };
        std::printf("%-22s%-18s%-18s%-18s%-18s%-18s%s\n", name.c_str(), cell(counts.missed, true).c_str(),
                    cell(counts.missedInNoise, true).c_str(), cell(counts.taken, false).c_str(),
                    cell(counts.takenInNoise, false).c_str(), cell(counts.failed, false).c_str(),
                    cell(counts.unfound, true).c_str());
    }

    // Has one voice answer questions, say lines that answer nothing, and say the lessons. Each
    // answer is heard clean and in noise; the lessons are heard clean only.
    VoiceCounts Measure(const Speaker& speaker) {
        VoiceCounts counts;
        std::vector<Trial> clean, noisy;
        // Each voice takes questions and lines of its own.
        size_t number = ++voices_;
        for (size_t i = 0; i < questions_.size(); ++i) {
            const std::vector<std::string>& options = questions_[i].options;
            // The place of the option moves with the question, so it isn't always the first one
            // that is said.
            const std::string& answer = options[i % options.size()];
            const std::string& other = questions_[(i + 7) % questions_.size()].options.front();
            if (number++ % every_ != 0) continue;
            // With an expected text, taken means that this very option was heard; without one, any
            // option with enough score counts. No message or no result is not taken.
            const auto isTaken = [](const Message* message, const std::string& expected) {
                if (!message || !message->results || message->results->empty()) return false;
                const game::Result& result = message->results->front();
                return result.score >= game::AdvVoiceRecorder::kHeard &&
                       (expected.empty() || result.transcript == expected);
            };
            std::vector<std::string> transcripts;
            for (const std::string& each : options) transcripts.push_back(Cobalt::GetTranscript(each, true));
            const std::string expected = Cobalt::GetTranscript(answer, true);
            // Adds the same words to both lists with a judge for each. The judges copy what
            // belongs to this round of the loop and refer only to counts, which lives until the
            // lists are heard.
            const auto add = [&](const std::string& line, auto judge, auto judgeInNoise) {
                const auto voice = [line, &speaker] { return speaker.Say(line); };
                clean.push_back({transcripts, Recognizer_Type::CONSTRAINED, voice, judge});
                noisy.push_back({transcripts, Recognizer_Type::CONSTRAINED, voice, judgeInNoise});
            };
            add(
                answer, [=, &counts](const Message* heard) { counts.missed.Add(!isTaken(heard, expected)); },
                [=, &counts](const Message* heard) { counts.missedInNoise.Add(!isTaken(heard, expected)); });
            // A line that is an option here as well would be rightly taken, so it can't serve as a
            // wrong one.
            if (std::ranges::count(options, other) > 0) continue;
            add(
                other, [=, &counts](const Message* heard) { counts.taken.Add(isTaken(heard, "")); },
                [=, &counts](const Message* heard) { counts.takenInNoise.Add(isTaken(heard, "")); });
        }
        for (const Taught& line : taught_)
            if (number++ % every_ == 0) AddLesson(speaker, line, clean, counts);
        listener_.Hear(clean, kClean);
        listener_.Hear(noisy, 10);
        return counts;
    }

    /// As "Can I has" for "Can I have"; empty when no word resembles the wrong one.
    static std::string WithWrongWord(const Sentence& sentence) {
        std::vector<std::string> words = text::Split(sentence.text, " ");
        const auto place = std::ranges::find_if(words, [&](const std::string& word) {
            return !sentence.wrongWord.empty() && word.front() == sentence.wrongWord.front();
        });
        if (place == words.end()) return {};
        *place = sentence.wrongWord;
        return text::Join(words, " ");
    }

    /// A line of a lesson said well, and once with each slip in each of its words that matter.
    void AddLesson(const Speaker& speaker, const Taught& line, std::vector<Trial>& trials, VoiceCounts& counts) {
        // The place of a word in this list is also its place in the score's ratings, which the
        // judges below count on.
        const std::vector<std::string> words = Cobalt::GetKey(line.text, true);
        CobaltRequest::Practice practised{line.sound, {}};
        for (const std::string& word : line.words) practised.words.push_back(Cobalt::GetTranscript(word, true));
        const auto add = [&](const std::function<Sound()>& voice, const std::function<void(const Score&)>& judge) {
            // Reading supplies the request and the judge; its voice would load a recording, so it
            // is replaced before anyone calls it.
            Trial trial = Reading("", line.text, judge);
            trial.voice = voice;
            trial.practised = practised;
            trials.push_back(std::move(trial));
        };
        // Judges keep this reference until the trials are heard. A map doesn't move its entries
        // when others are added, so it stays good.
        LessonCounts& lesson = lessons_[line.lesson];
        add([&speaker, text = line.text] { return speaker.Say(text); },
            [&counts, &lesson, count = words.size()](const Score& score) {
                // A rating that is set means that the word failed. A line that wasn't understood
                // has no score and adds nothing here.
                for (size_t i = 0; score && i < count; ++i) {
                    counts.failed.Add(score->ratings[i]);
                    lesson.failed.Add(score->ratings[i]);
                }
            });
        // As "a coffee, please" for "a tea, please"; each voice says another word.
        constexpr const char* kOthers[] = {"COFFEE", "MONDAY", "GREEN", "HOUSE", "SUGAR"};
        // With 12 trials so far and the second voice, (12 + 2) % 5 picks number 4, "SUGAR". The
        // first pronunciation in the dictionary is the one that is spoken.
        const std::string other = dictionary_.Said(kOthers[(trials.size() + voices_) % std::size(kOthers)]).front();
        // Only the first word that matters is exchanged, then the loop ends. It counts as bad when
        // the line is understood and the word passes all the same.
        for (size_t i = 0; i < words.size(); ++i) {
            if (std::ranges::count(practised.words, words[i]) == 0) continue;
            add([&speaker, text = line.text, word = words[i],
                 sounds = Spoken(recognizer::Split(other))] { return speaker.Say(text, word, sounds); },
                [&lesson, i](const Score& score) { lesson.passed.Add(score && !score->ratings[i]); });
            break;
        }
        // A sound may have several slips: a line for TH is said once with S and once with T, in
        // each of its words that has the sound.
        for (const auto& [right, said] : kSlips) {
            if (right != line.sound) continue;
            Count& unfound = lesson.unfound[engine::Format("{}>{}", right, said)];
            for (size_t i = 0; i < words.size(); ++i) {
                const auto known = dictionary_.Said(words[i]);
                const std::string sounds = known.empty() ? "" : WithSlip(known.front(), right, said);
                // Skips words that the dictionary doesn't know, that lack the sound, or that don't
                // matter in this line.
                if (sounds.empty() || std::ranges::count(practised.words, words[i]) == 0) continue;
                add([&speaker, text = line.text, word = words[i], sounds] { return speaker.Say(text, word, sounds); },
                    [&counts, &unfound, i](const Score& score) {
                        // Bad is a slip that passed. When the line isn't understood at all the
                        // slip counts as found, since the learner would have to say it again.
                        counts.unfound.Add(score && !score->ratings[i]);
                        unfound.Add(score && !score->ratings[i]);
                    });
            }
        }
    }

    /// Empty when the sound isn't there.
    static std::string WithSlip(const std::string& phonemes, std::string_view right, std::string_view said) {
        // Only the first place of the sound changes: TH IH NG K with S for TH becomes S IH NG K.
        std::vector<std::string> sounds = recognizer::Split(phonemes);
        const auto place = std::ranges::find(sounds, right);
        if (place == sounds.end()) return {};
        *place = said;
        return Spoken(sounds);
    }

    /// As a `Speaker` takes them, with the first vowel stressed.
    static std::string Spoken(std::vector<std::string> sounds) {
        // The exchange gives true once and false from then on. M AH N D EY gets AH1 and EY0, and
        // the consonants stay without a number.
        bool isStressed = true;
        for (std::string& sound : sounds)
            if (recognizer::IsVowel(sound)) sound += std::exchange(isStressed, false) ? '1' : '0';
        return text::Lower(recognizer::Join(sounds));
    }

    // Clears isGood_ when more went wrong than the bound allows. With a bound of 15 in a hundred
    // and 20 cases, three may be bad; when only a part is taken, twice the root of 3 is added,
    // which allows six. No cases at all are within any bound.
    void Check(const Count& count, double most) {
        // Of a few recordings, chance takes its part; a single one says nothing.
        const double expected = most / 100 * count.all, chance = every_ > 1 ? 2 * std::sqrt(expected) : 0;
        isGood_ &= count.bad <= expected + chance || count.bad == 1;
    }

    /// Without an option it should be taken for none.
    static Trial Answering(const std::vector<std::string>& options, const std::string& file, const std::string& option,
                           Count& right, Count& other) {
        // Transcripts are compared in the form that GetTranscript gives them, so the options and
        // the expected answer must both go through it.
        std::vector<std::string> transcripts;
        for (const std::string& each : options) transcripts.push_back(Cobalt::GetTranscript(each, true));
        const std::string expected = Cobalt::GetTranscript(option, true);
        return {transcripts, Recognizer_Type::CONSTRAINED, [file] { return Recorded(file); },
                [=, &right, &other](const Message* answer) {
                    std::string taken;
                    int score = 0;
                    if (answer && answer->results && !answer->results->empty()) {
                        score = answer->results->front().score;
                        if (score >= game::AdvVoiceRecorder::kHeard) taken = answer->results->front().transcript;
                    }
                    // When "tea" is expected, hearing nothing is bad for right alone, while
                    // hearing "coffee" is bad for both. Without an expected answer right isn't
                    // touched, so callers may pass the same count twice.
                    if (!expected.empty()) right.Add(taken != expected);
                    other.Add(!taken.empty() && taken != expected);
                    if (taken != expected) std::printf("  %s: \"%s\" %d\n", file.c_str(), taken.c_str(), score);
                }};
    }

    using Score = std::optional<game::pronunciation::LineScore>;

    // Makes a trial of a line that is read out. The judge gets an empty score when there is no
    // result, or when LineScore gives none, and must test for that before it looks at the ratings.
    static Trial Reading(const std::string& file, const std::string& text,
                         const std::function<void(const Score&)>& judge) {
        return {{Cobalt::GetTranscript(text, true)},
                Recognizer_Type::SPEECH_VERIFICATION,
                [file] { return Recorded(file); },
                [=](const Message* answer) {
                    const bool isAnswered = answer && answer->results && !answer->results->empty();
                    judge(isAnswered ? game::pronunciation::LineScore::Of(
                                           text, {}, *answer->results->front().token_correctness, 1)
                                     : std::nullopt);
                }};
    }
    /// A line that isn't understood is asked for again, none of its words is called wrong.
    static Trial ReadingWell(const Line& line, Count& unheard, Count& failed) {
        // The judge refers to the line and the counts, so both must outlive the hearing; the lines
        // are the ones kept in lines_.
        return Reading(line.file, line.text, [&](const Score& score) {
            unheard.Add(!score);
            if (!score) std::printf("  %s: not understood\n", line.file.c_str());
            const std::vector<std::string> words = Cobalt::GetKey(line.text, false);
            for (size_t i = 0; score && i < words.size(); ++i) {
                failed.Add(score->ratings[i]);
                if (score->ratings[i]) std::printf("  %s: \"%s\" failed\n", line.file.c_str(), words[i].c_str());
            }
        });
    }
    static Trial ReadingOtherWord(const std::string& file, const std::string& expected, int word, Count& passed) {
        // The word is a place in the expected text, not in what was said. A line that wasn't
        // understood doesn't count as passed.
        return Reading(file, expected, [=, &passed](const Score& score) {
            const bool hasPassed = score && !score->ratings[size_t(word)];
            passed.Add(hasPassed);
            if (hasPassed) std::printf("  %s: passed for \"%s\"\n", file.c_str(), expected.c_str());
        });
    }
    /// The only word of a line that another one has otherwise; -1 when they differ in more, or not at all.
    static int OtherWord(const std::string& line, const std::string& other) {
        const std::vector<std::string> words = Cobalt::GetKey(line, true), others = Cobalt::GetKey(other, true);
        int found = -1;
        for (size_t i = 0; i < words.size(); ++i) {
            if (words.size() != others.size()) return -1;
            if (Cobalt::Compare(words[i], others[i])) continue;
            if (found >= 0) return -1;
            found = int(i);
        }
        return found;
    }

    void Report(const char* what, const Count& count, double most) {
        // Without any cases the share is 0, which avoids dividing by zero.
        const double share = count.all > 0 ? 100.0 * count.bad / count.all : 0;
        std::printf("%s: %d of %d, %.2f of 100\n", what, count.bad, count.all, share);
        Check(count, most);
    }

    Listener listener_;
    // Measure raises voices_ for each voice; its start and the choice of the other word in
    // AddLesson depend on it.
    size_t every_, voices_ = 0;
    std::vector<Taught> taught_ = Lessons();
    // Collects over all voices of RunVoices, by the lesson's name, and is checked when the last
    // voice is through.
    std::map<std::string, LessonCounts> lessons_;
    recognizer::Words dictionary_;
    std::vector<Line> lines_;
    const Asked asked_ = Questions();
    // A shorter name for a part of asked_, which is declared before it and so is filled first.
    const std::vector<Question>& questions_ = asked_.questions;
    /// Of the player's voices, by text.
    std::map<std::string, std::vector<std::string>> filesOf_;
    bool isGood_ = true;
};

}  // namespace

int main(int count, char** values) {
    // atoi gives 0 for what isn't a number, so words as well as 0 and negative numbers end in the
    // usage text.
    const int every = count > 1 ? std::atoi(values[1]) : 1;
    if (every < 1) {
        std::fputs("hear [EVERY]\n", stderr);
        return 2;
    }
    // Lines come as they are known, also into a file.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // On 16 cores 120 minutes become 7.5, shown as 8; with EVERY 10 it is 0.75, shown as 1.
    std::printf("This takes about %.0f min where nothing else runs%s.\n",
                std::ceil(kMinutesOfOneCore / std::thread::hardware_concurrency() / every),
                every == 1 ? "; \"hear 10\" takes a tenth of that" : "");
    engine::Application application;
    Measurement measurement(application, size_t(every));
    // Comes first, so that the load it reads isn't the one this program makes with the other
    // measures.
    if (every == 1) measurement.Time();
    measurement.RunSentences();
    measurement.RunVoices();
    // Noise may cost many more answers, but hardly more words that are failed though said well:
    // that bound stays at 1.
    measurement.Run("Clean", Measurement::kClean, {.missed = 2, .taken = 1, .failed = 1, .passed = 15});
    measurement.Run("10 dB of noise", 10, {.missed = 10, .taken = 3, .failed = 1, .passed = 60});
    return measurement.IsGood() ? 0 : 1;
}
