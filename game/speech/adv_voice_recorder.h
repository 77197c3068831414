#pragma once

#include <array>

#include "engine/core/enums.h"
#include "engine/core/instances.h"
#include "game/core/store/collections.h"
#include "game/speech/spoken_answers.h"
#include "game/speech/voice_recording.h"

namespace game {

/// Hears what the player answers aloud in an adventure. Between "ADV_START_RECORDING" and "ADV_STOP_RECORDING" the
/// voice goes to the recognizer, which is told the question's options; then one event says what came of it:
///
///     "ADV_VOICE_RESULT"        the option that was said
///     "ADV_SCRAMBLE_RESULT"     the words that were said, a list of options
///     "ADV_VOICE_UNRECOGNIZED"  none of the options
///     "ADV_VOICE_TOO_SHORT"     hardly anything
///     "ADV_RECOGNIZER_ERROR"    nobody could tell; also without a microphone or a recognizer
class AdvVoiceRecorder {
public:
    /// How the microphone's button looks, see `SpokenAnswers::VISIBILITY`.
    enum class ButtonVisibility { enabled, error, disabled };
    using State = VoiceRecording::State;

    static AdvVoiceRecorder& Instance() { return engine::Single<AdvVoiceRecorder>(); }
    void Begin();

    /// From this score on an option counts as said.
    static constexpr int kHeard = 100;

    /// Samples of the last recording.
    int clipLength = 0;

    /// Opens the microphone for the next answer, unless that can't be spoken.
    void Reset();

    /// The options of the question that the words say, in the order in which they are heard. The longest one counts.
    static List<std::string> MatchWordsToTokens(const std::vector<std::string>& words);

private:
    class ScrambleCorrelator;

    void OnMicrophones();
    static bool HasFailed();
    /// The failure of an earlier answer says nothing about the next one.
    static void ForgetFailure();
    void OnStartRecording();
    void OnStopRecording();
    void OnChunk(const std::vector<float>& chunk) { clipLength += int(chunk.size()); }
    void OnRecognizeComplete(CobaltRequest& request, const std::shared_ptr<Message>& message);
    void OnRecognizeError(CobaltRequest& request, const std::string& text);
    void ProcessResult(const Message* message);
    /// Raises the event of a result that answers the question; false when it answers nothing.
    static bool Answer(const Result& result, const std::string& mode);
    void Fail();
    bool CanListen();

    VoiceRecording recording_;
    List<std::string> askedOptions_;
    bool hasSaidWhyNot_ = false;
};

constexpr auto EnumMembers(AdvVoiceRecorder::ButtonVisibility) {
    using engine::EnumMember;
    return std::array{EnumMember{"enabled", 0}, EnumMember{"error", 1}, EnumMember{"disabled", 2}};
}

}  // namespace game
