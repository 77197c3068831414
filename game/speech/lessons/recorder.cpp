/*
 * Takes one spoken line from the press of the button to its score. Starting opens a request and
 * mutes the game; stopping keeps the samples as a replay clip and waits for the recognizer. Its
 * answer is scored against the line in the globals, published there for the screen, added to the
 * statistics and passed to the content state machine. Answers to a request that is no longer
 * awaited change nothing in the lesson.
 */
#include "game/speech/lessons/recorder.h"

#include "engine/audio/audio.h"
#include "game/core/audio_clip_container.h"
#include "game/core/events/dispatcher.h"
#include "game/speech/lessons/content_state_machine.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation_analytics.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/spoken_answers.h"

namespace game::pronunciation {

using engine::Bind;
using engine::Log;
using Vars = PronunciationVars;

namespace {

constexpr int kRate = MicrophoneDataScript::RECORDING_FREQ;
/// Samples; whoever says less said nothing.
constexpr int64_t kShortest = 2400;
/// Seconds, with those that are kept from before the press.
constexpr double kTap = 0.5;
/// A quiet recording is made louder for its replay, up to this.
constexpr float kLoudest = 4;

}  // namespace

void Recorder::Begin() {
    Dispatcher::Instance().AddListener("START_RECORDING", Bind<&Recorder::OnStartRecording>(this));
    Dispatcher::Instance().AddListener("STOP_RECORDING", Bind<&Recorder::OnStopRecording>(this));
    recording_.OnChunk.Add(Bind<&Recorder::OnChunk>(this));
    Globals::Instance().Set(Vars::RECORDING_ENABLED, true);
}

void Recorder::Reset() {
    Globals& globals = Globals::Instance();
    globals.Set(Vars::WORST, -1);
    for (const auto key : {Vars::RATINGS, Vars::PHONEMES, Vars::PHONEME_SCORES, Vars::RECORDED_AUDIO})
        globals.Set(key, 0);
    globals.Set(Vars::PHRASE_DATA, nullptr);
    globals.Set(Vars::RECORDING_ENABLED, true);
    globals.Set(Vars::PREVIOUS_REQUEST_ERROR, false);
    engine::Audio::Instance().volume = 1;
}

void Recorder::Abort() {
    // The volume is 0 only while recording, so in other states there is nothing to restore.
    if (VoiceRecording::Now() == State::recording) engine::Audio::Instance().volume = 1;
    recording_.Close();
    recordbuffer_.clear();
    if (const auto request = recording_.Forget()) {
        // Without its handlers, a request that still finishes can't reach the recorder.
        request->OnCompleteFull.Clear();
        request->OnError.Clear();
        // The server needn't wait for more.
        if (VoiceRecording::Now() == State::recording) request->End();
    }
    // Comes last, because the steps above still ask whether a recording was under way.
    VoiceRecording::SetNow(State::idle);
}

// False before the first recording. A clip of 0.4 seconds is a tap, one of exactly 0.5 is not.
bool Recorder::WasTap() const { return previousClip_ && previousClip_->Seconds() < kTap; }

void Recorder::OnStartRecording() {
    if (!VoiceRecording::Begin()) return;
    const auto request = std::make_shared<CobaltRequest>(Data::Transcripts(), Recognizer_Type::SPEECH_VERIFICATION);
    request->practised = {Data::Taught(), Data::TaughtIds()};
    // The handlers are attached before the recording starts, so that an early answer or error
    // isn't missed.
    request->OnCompleteFull.Add(Bind<&Recorder::OnResult>(this));
    request->OnError.Add(Bind<&Recorder::OnError>(this));
    recordbuffer_.clear();
    recording_.Start(request);
    // OnStopRecording, Abort and Reset each bring the volume back.
    engine::Audio::Instance().volume = 0;
}

void Recorder::OnStopRecording() {
    // Done before the state is checked, so the sound returns even when the recording has already
    // ended in another way.
    engine::Audio::Instance().volume = 1;
    if (VoiceRecording::Now() != State::recording) return;
    const bool isAwaited = recording_.Stop();
    // Needed on every path below: the clip serves the replay, and ScoreOf takes its length from
    // it.
    KeepReplay();
    if (isAwaited) return;
    // Only a recording that was heard in full and wasn't too long counts as a failure of the
    // recognizer. The other cases leave the count of failures alone.
    if (recording_.HasHeardAll() && !Globals::Instance().Get<bool>(SpokenAnswers::IS_TOO_LONG)) return ReportFailure();
    // With another microphone, or in fewer words, the next attempt may be heard.
    VoiceRecording::SetNow(State::idle);
    ContentStateMachine::Instance().Unrecognized();
}

void Recorder::KeepReplay() {
    std::vector<float> samples;
    for (const std::vector<float>& chunk : recordbuffer_) samples.insert(samples.end(), chunk.begin(), chunk.end());
    recordbuffer_.clear();
    float peak = 0;
    for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    // A peak of 0.5 is doubled to 1. A peak of 0.1 would need 10 but gets 4 and ends at 0.4.
    // Silence keeps a factor of 1, which avoids a division by zero.
    const float louder = peak > 0 ? std::min(1 / peak, kLoudest) : 1;
    for (float& sample : samples) sample *= louder;
    // Gives the clip at least one sample; ScoreOf still refuses it as too short.
    if (samples.empty()) samples.push_back(0);
    previousClip_ = engine::AudioClip::FromSamples(std::move(samples), 1, kRate, "playerReplay");
    Globals& globals = Globals::Instance();
    globals.Set(Vars::RECORDED_AUDIO, Share(AudioClipContainer{previousClip_}));
    // All of it, until a result tells where the worst word is.
    globals.Set(Vars::REPLAY_START_TIME, 0.0f);
    globals.Set(Vars::REPLAY_STOP_TIME, float(previousClip_->Seconds()));
}

void Recorder::ReportFailure() {
    Globals& globals = Globals::Instance();
    VoiceRecording::SetNow(State::idle);
    // The first failure reads false here, leaves true behind and lets the line be tried again. A
    // second one in a row reads true and sends the event. An awaited result or Reset clears the
    // flag in between.
    const bool isSecond = globals.Get<bool>(Vars::PREVIOUS_REQUEST_ERROR);
    globals.Set(Vars::PREVIOUS_REQUEST_ERROR, true);
    if (isSecond)
        Dispatcher::Instance().Dispatch("RECOGNIZER_ERROR");
    else
        ContentStateMachine::Instance().Unrecognized();
}

void Recorder::OnError(CobaltRequest& request, const std::string& error) {
    Log::Error("{}", error);
    PronunciationAnalytics::Instance().RecordingError(error);
    // Late errors are logged and reported above, but must not disturb a newer attempt.
    if (!recording_.IsAwaited(request)) return;
    recording_.Forget();
    // If the player is still speaking, the state stays as it is, and OnStopRecording settles the
    // attempt.
    if (VoiceRecording::Now() == State::processing) ReportFailure();
}

void Recorder::OnResult(CobaltRequest& request, const std::shared_ptr<Message>& message) {
    if (!recording_.IsAwaited(request)) {
        constexpr const char* kLate = "A result came that nobody awaits";
        Log::Warning(kLate);
        return PronunciationAnalytics::Instance().RecordingError(kLate);
    }
    // The request is let go and the state is idle before the content state machine hears anything,
    // so its reaction doesn't meet a recording that seems unfinished.
    recording_.Forget();
    Globals::Instance().Set(Vars::PREVIOUS_REQUEST_ERROR, false);
    VoiceRecording::SetNow(State::idle);
    std::optional<LineScore> score;
    // The line goes on, whatever is wrong with its result.
    engine::Guarded("scoring a line", [&] {
        // The score is kept outside the guard. If scoring throws, it stays empty and the line
        // counts as unrecognized; if only publishing or the statistics throw, the score still
        // decides what follows.
        score = ScoreOf(message);
        if (!score) return;
        Publish(*score);
        AddToStats(*score);
    });
    engine::Guarded("what follows a line", [&] {
        ContentStateMachine& content = ContentStateMachine::Instance();
        if (!score) return content.Unrecognized();
        score->IsCorrect() ? content.Correct() : content.Incorrect();
    });
}

std::optional<LineScore> Recorder::ScoreOf(const std::shared_ptr<Message>& message) const {
    // A clip of 2399 samples is refused, one of 2400 is scored.
    if (!message || !message->results || !previousClip_ || previousClip_->Count() < kShortest) return std::nullopt;
    const std::vector<PhonemeResult>* verdicts = nullptr;
    // The last fitting result wins. The pointer leads into the message, which the caller keeps
    // alive during the call.
    for (const Result& result : *message->results)
        if (result.cobalt_object == "speech_verification_results" && result.token_correctness)
            verdicts = &*result.token_correctness;
    if (!verdicts) {
        if (!message->results->empty()) Log::Warning("The recognizer's result has no sounds of a line");
        return std::nullopt;
    }
    Globals& globals = Globals::Instance();
    const std::string line = globals.Get<std::string>(Vars::TEXT);
    auto score = LineScore::Of(line, *globals.Get<Set<std::string>>(Vars::HIGHLIGHT), *verdicts,
                               float(previousClip_->Seconds()));
    if (!score)
        Log::Warning("The recognizer's result doesn't have sounds between <s> and </s> for each word of \"{}\"", line);
    return score;
}

void Recorder::Publish(const LineScore& score) {
    Globals& globals = Globals::Instance();
    globals.Set(Vars::WORST, score.worst);
    globals.Set(Vars::RATINGS, Share(score.ratings));
    if (score.IsCorrect()) {
        // What was wrong in the last attempt is right now.
        const auto scores = globals.Get<Array<float>>(Vars::PHONEME_SCORES);
        // As many ones as there were scores: 0.4, 0.9, 0.2 become 1, 1, 1. The sounds themselves
        // stay, so their key has to be notified by hand. The replay times also stay as KeepReplay
        // set them, over the whole recording.
        globals.Set(Vars::PHONEME_SCORES, Share(Array<float>(scores->size(), 1.0f)));
        return globals.Notify(Vars::PHONEMES);
    }
    globals.Set(Vars::PHONEMES, Share(score.phonemes));
    globals.Set(Vars::PHRASE_DATA, Share(engine::Json(score.phraseData)));
    globals.Set(Vars::PHONEME_SCORES, Share(score.phonemeScores));
    globals.Set(Vars::REPLAY_START_TIME, score.replayStart);
    globals.Set(Vars::REPLAY_STOP_TIME, score.replayStop);
}

// Lines that failed are listed too, but only correct ones raise the count. For a correct line the
// worst place is -1, which gives no word and a null in the entry.
void Recorder::AddToStats(const LineScore& score) {
    Globals& globals = Globals::Instance();
    if (score.IsCorrect()) globals.Set(Vars::LINES_SAID, globals.Get<int>(Vars::LINES_SAID) + 1);
    const std::string line = globals.Get<std::string>(Vars::TEXT);
    const auto worst = LineScore::WordAt(line, score.worst);
    const auto lines = globals.Get<List<engine::Json>>(Vars::LINE_STATS);
    lines->push_back(engine::JsonObject{{"phrase", line},
                                        {"worst_word", worst ? engine::Json(*worst) : engine::Json()},
                                        {"phrase_data", score.phraseData},
                                        {"passed", score.IsCorrect()}});
    globals.Set(Vars::LINE_STATS, lines);
}

}  // namespace game::pronunciation
