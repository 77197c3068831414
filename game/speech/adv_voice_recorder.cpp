/*
 * Takes a spoken answer from the start event to the event that tells its outcome. The start builds
 * a request from the question's options in Globals and hands it to recording_, the stop closes it,
 * and the request's callbacks bring either a message to compare with the options or an error.
 * Callbacks count only while recording_ still awaits their request, and the state of
 * VoiceRecording decides whether a start, a stop or an error has an effect. Begin makes the
 * subscriptions, so nothing is heard before it has run.
 */
#include "game/speech/adv_voice_recorder.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/system_event_service.h"
#include "game/speech/cobalt.h"

namespace game {

using engine::Bind;
namespace text = engine::text;

namespace {

using Keys = SpokenAnswers;
constexpr std::string_view kWords = "scramble", kWordsOfOneSentence = "scrambleAssessment";

constexpr int kShortest = 2400;
/// A sentence that is tested must be above this score.
constexpr int kHeardWell = 500;

List<std::string> Options() { return *Globals::Instance().Get<List<std::string>>(Keys::OPTIONS); }
std::string Mode() { return Globals::Instance().Get<std::string>(Keys::MODE); }

std::vector<std::string> Words(std::string_view transcript) {
    return text::Split(transcript, " ", text::Empty::Drop);
}

}  // namespace

void AdvVoiceRecorder::Begin() {
    VoiceRecording::SetNow(State::idle);
    recording_.OnChunk.Add(Bind<&AdvVoiceRecorder::OnChunk>(this));
    // It raises the event of the application's return.
    SystemEventService::Instance();
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(Keys::START, Bind<&AdvVoiceRecorder::OnStartRecording>(this));
    dispatcher.AddListener(Keys::STOP, Bind<&AdvVoiceRecorder::OnStopRecording>(this));
    dispatcher.AddListener("OnApplicationResume", Bind<&AdvVoiceRecorder::Reset>(this));
    Globals::Instance().AddListener("device.microphones", Bind<&AdvVoiceRecorder::OnMicrophones>(this), false);
    Globals::Instance().Set(Keys::IS_ENABLED, true);
}

// A microphone that turns up takes back the error look, but only while idle, so that a running
// recording or recognition isn't disturbed.
void AdvVoiceRecorder::OnMicrophones() {
    if (HasFailed() && VoiceRecording::Now() == State::idle && MicrophoneData::Instance().MicActive()) ForgetFailure();
}

bool AdvVoiceRecorder::HasFailed() {
    return Globals::Instance().Get<ButtonVisibility>(Keys::VISIBILITY) == ButtonVisibility::error;
}
// Changes the error look only; a button that is disabled stays so.
void AdvVoiceRecorder::ForgetFailure() {
    if (HasFailed()) Globals::Instance().Set(Keys::VISIBILITY, ButtonVisibility::enabled);
}

// Unlike ForgetFailure this overwrites whatever look there was, and IS_OFF decides between the two
// that are possible.
void AdvVoiceRecorder::Reset() {
    Globals& globals = Globals::Instance();
    const bool isDisabled = globals.Get<bool>(Keys::IS_OFF);
    globals.Set(Keys::VISIBILITY, isDisabled ? ButtonVisibility::disabled : ButtonVisibility::enabled);
    globals.Set(Keys::IS_ENABLED, true);
}

bool AdvVoiceRecorder::CanListen() {
    const char* why = !MicrophoneData::Instance().MicActive()       ? "there is no microphone"
                      : Cobalt::Instance().BaseUrl().empty() ? "there is no recognizer"
                                                             : nullptr;
    // Warns at the first refusal only. The flag falls as soon as listening is possible again, so a
    // later loss is logged anew.
    if (why && !hasSaidWhyNot_) engine::Log::Warning("Answers can't be spoken: {}", why);
    hasSaidWhyNot_ = why;
    return !why;
}

void AdvVoiceRecorder::OnStartRecording() {
    if (!VoiceRecording::Begin()) return;
    clipLength = 0;
    // From here on the previous request isn't awaited any more: its late result or error can't be
    // taken for this answer's.
    recording_.Forget();
    // No request is started then. The failure is raised at the stop, when recording_.Stop()
    // returns false.
    if (!CanListen()) return;

    // Kept so that ProcessResult can tell whether the question has changed in the meantime.
    askedOptions_ = Options();
    const std::string mode = Mode();
    std::vector<std::string> transcripts;
    const std::string sentence = Cobalt::GetTranscript(Globals::Instance().Get<std::string>(Keys::SENTENCE), true);
    // Here the whole sentence is the one transcript; otherwise each option is one of its own.
    if (mode == kWordsOfOneSentence)
        transcripts.push_back(sentence);
    else
        for (const std::string& option : askedOptions_) transcripts.push_back(Cobalt::GetTranscript(option, true));
    const auto request = std::make_shared<CobaltRequest>(
        transcripts, mode == kWords ? Recognizer_Type::LIMITED_VOCAB : Recognizer_Type::CONSTRAINED);
    if (mode == kWords) request->sentence = sentence;
    // Both listeners are added before the request starts, so that neither outcome can be missed.
    request->OnCompleteFull.Add(Bind<&AdvVoiceRecorder::OnRecognizeComplete>(this));
    request->OnError.Add(Bind<&AdvVoiceRecorder::OnRecognizeError>(this));
    recording_.Start(request);
    AdvVoiceAnalytics::Instance().RecordingStart();
}

void AdvVoiceRecorder::OnStopRecording() {
    if (VoiceRecording::Now() == State::recording && !recording_.Stop()) Fail();
}

void AdvVoiceRecorder::Fail() {
    Dispatcher::Instance().Dispatch(Keys::FAILED);
    Globals::Instance().Set(Keys::VISIBILITY, ButtonVisibility::error);
    VoiceRecording::SetNow(State::idle);
}

void AdvVoiceRecorder::OnRecognizeError(CobaltRequest& request, const std::string& error) {
    engine::Log::Error("{}", error);
    if (recording_.IsAwaited(request)) {
        recording_.Forget();
        // While the player still speaks the error isn't shown yet. The request is forgotten, and
        // the failure is left to OnStopRecording.
        if (VoiceRecording::Now() == State::processing) Fail();
    }
    AdvVoiceAnalytics::Instance().RecordingError();
}

void AdvVoiceRecorder::OnRecognizeComplete(CobaltRequest& request, const std::shared_ptr<Message>& message) {
    if (!recording_.IsAwaited(request)) {
        engine::Log::Info("An answer came too late to count");
        return;
    }
    // An error that the same request raises after its result, for instance when its last message
    // isn't answered, now finds it no longer awaited and can't spoil the answer.
    recording_.Forget();
    Globals& globals = Globals::Instance();
    // Listeners can read this during the event. Both ways out below set it back.
    globals.Set(Keys::IS_DELIVERED, true);
    try {
        ProcessResult(message.get());
    } catch (...) {
        // Whoever should have taken the answer hasn't: the player gives it again.
        engine::Log::Exception(std::current_exception(), "a listener of a spoken answer");
        globals.Set(Keys::IS_DELIVERED, false);
        return Fail();
    }
    globals.Set(Keys::IS_DELIVERED, false);
}

void AdvVoiceRecorder::ProcessResult(const Message* message) {
    // Idle comes before any event, so that listeners already find the recording finished.
    VoiceRecording::SetNow(State::idle);
    ForgetFailure();
    // Meanwhile another question is there.
    if (Options() != askedOptions_) return;
    const std::string mode = Mode();
    Dispatcher& dispatcher = Dispatcher::Instance();
    // Exactly 2400 samples are enough. Scrambled words skip this check: a short clip still gets
    // its list, perhaps an empty one.
    if (clipLength < kShortest && mode != kWords) return dispatcher.Dispatch(Keys::TOO_SHORT);
    // The results are tried in their order, and the first that raises an event ends the search.
    if (message && message->results)
        for (const Result& result : *message->results)
            if (Answer(result, mode)) return;
    if (mode == kWords)
        dispatcher.Dispatch(Keys::WORDS, Share(List<std::string>()));
    else
        dispatcher.Dispatch(Keys::UNRECOGNIZED);
}

// The two limits differ at their edge: a score of 100 counts as heard, but a tested sentence needs
// 501, since 500 itself is refused.
bool AdvVoiceRecorder::Answer(const Result& result, const std::string& mode) {
    Dispatcher& dispatcher = Dispatcher::Instance();
    if (result.cobalt_object == "constrained_results") {
        if (result.score < kHeard) return false;
        if (mode == kWordsOfOneSentence) {
            if (result.score <= kHeardWell) return false;
            dispatcher.Dispatch(Keys::WORDS, Share(MatchWordsToTokens(Words(result.transcript))));
            return true;
        }
        // Both sides are compared in the recognizer's form, while the event carries the option as
        // the question writes it. Of two options with the same transcript the first is reported.
        for (const std::string& option : Options()) {
            if (Cobalt::GetTranscript(option, true) != result.transcript) continue;
            dispatcher.Dispatch(Keys::RESULT, option);
            return true;
        }
        engine::Log::Warning("The recognizer heard \"{}\", which is none of the answers", result.transcript);
        return false;
    }
    const bool hasWords = result.cobalt_object == "limited_vocab_results" && result.stt_results;
    // The order matters: hasWords makes sure that stt_results is there before nbest is read from
    // it.
    if (mode != kWords || !hasWords || !result.stt_results->nbest) {
        engine::Log::Warning("The recognizer's result, \"{}\", isn't what was asked for", result.cobalt_object);
        return false;
    }
    dispatcher.Dispatch(Keys::WORDS, Share(MatchWordsToTokens(result.Words())));
    return true;
}

/// Follows one option through the words.
class AdvVoiceRecorder::ScrambleCorrelator {
public:
    // The option is split after its conversion, so "3D" is followed as the two words THREE and D.
    explicit ScrambleCorrelator(const std::string& option)
        : keys(Words(Cobalt::GetTranscript(option, true))), text(option) {
        Reset();
    }

    void Reset() {
        wordsMatched = 0;
        // An option without words never takes part, which keeps GetCurrentKey from reading an
        // empty list.
        stillIn = !keys.empty();
        match = false;
    }
    const std::string& GetCurrentKey() const { return keys[wordsMatched]; }
    // Once the last key is matched, match stays set until the next Reset, even while longer
    // options go on through the following words.
    void Mathed(size_t index) {
        if (++wordsMatched < keys.size()) return;
        matchEndIndex = index;
        stillIn = false;
        match = true;
    }

    std::vector<std::string> keys;
    std::string text;
    size_t wordsMatched = 0;
    /// The next words may complete it.
    bool stillIn = false;
    bool match = false;
    size_t matchEndIndex = 0;
};

// Follows all options at once from a common starting word and settles when none can go on. With
// the options "the" and "the cat", THE CAT SAT completes "the" at index 0 and "the cat" at 1; SAT
// advances neither, so "the cat" is taken and the search resumes at index 2 with SAT.
List<std::string> AdvVoiceRecorder::MatchWordsToTokens(const std::vector<std::string>& words) {
    std::vector<ScrambleCorrelator> correlators;
    for (const std::string& option : Options()) correlators.emplace_back(option);
    List<std::string> said;
    for (size_t i = 0; i < words.size(); ++i) {
        bool hasAdvanced = false;
        for (ScrambleCorrelator& correlator : correlators) {
            if (correlator.stillIn && Cobalt::Compare(words[i], correlator.GetCurrentKey())) {
                correlator.Mathed(i);
                hasAdvanced = true;
            } else {
                correlator.stillIn = false;
            }
        }
        // After the last word no other can bring the decision, so it is made even though an option
        // has just advanced.
        if (hasAdvanced && i + 1 < words.size()) continue;
        const ScrambleCorrelator* longest = nullptr;
        // Length is counted in words, and between equals the earlier option stays.
        for (const ScrambleCorrelator& correlator : correlators)
            if (correlator.match && (!longest || correlator.keys.size() > longest->keys.size())) longest = &correlator;
        if (longest) {
            said.push_back(longest->text);
            // Goes back to the last word of the match; the loop's increment then moves to the one
            // after it. Words read ahead for a longer option that failed are looked at again.
            i = longest->matchEndIndex;
        }
        for (ScrambleCorrelator& correlator : correlators) correlator.Reset();
    }
    return said;
}

}  // namespace game
