#pragma once

#include <array>

#include "engine/audio/audio_clip.h"
#include "engine/core/enums.h"
#include "game/speech/cobalt_request.h"
#include "game/speech/lessons/line_score.h"
#include "game/speech/microphone_data.h"

namespace game::pronunciation {

/// Records the line that the player says, from "START_RECORDING" to "STOP_RECORDING", and tells the content state
/// machine how well it was said. All else is silent meanwhile. The recording can be heard again.
///
/// When the recognizer fails twice in a row for a line, the lesson ends with "RECOGNIZER_ERROR".
class Recorder {
public:
    /// See "runtime.pronunciation.recording.state".
    enum class State { idle, recording, processing };

    static Recorder& Instance() { return engine::Single<Recorder>(); }
    void Begin();

    /// For the next line.
    void Reset();
    /// Drops the recording or its result that is awaited, if there is one: nobody hears of it.
    void Abort();

private:
    void OnStartRecording();
    void OnStopRecording();
    void OnFrames(const MicrophoneStream::Chunks& chunks);
    void OnResult(CobaltRequest& request, const std::shared_ptr<Message>& message);
    void OnError(CobaltRequest& request, const std::string& error);
    /// Of the request that is awaited, and of no other.
    bool IsAwaited(const CobaltRequest& request) const { return &request == request_.get(); }

    void KeepReplay();
    void ReportFailure();
    std::optional<LineScore> ScoreOf(const std::shared_ptr<Message>& message) const;
    static void Publish(const LineScore& score);
    static void AddToStats(const LineScore& score);

    MicrophoneStream microphoneStream_{5000};
    std::vector<std::vector<float>> recordbuffer_;
    /// Until its result or an error is there.
    std::shared_ptr<CobaltRequest> request_;
    std::shared_ptr<engine::AudioClip> previousClip_;
};

constexpr auto EnumMembers(Recorder::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"idle", 0}, EnumMember{"recording", 1}, EnumMember{"processing", 2}};
}

}  // namespace game::pronunciation
