#pragma once

#include "engine/audio/audio_clip.h"
#include "game/speech/lessons/line_score.h"
#include "game/speech/voice_recording.h"

namespace game::pronunciation {

/// Records the line that the player says, from "START_RECORDING" to "STOP_RECORDING", and tells the content state
/// machine how well it was said. All else is silent meanwhile. The recording can be heard again.
///
/// When the recognizer fails twice in a row for a line, the lesson ends with "RECOGNIZER_ERROR".
class Recorder {
public:
    using State = VoiceRecording::State;

    static Recorder& Instance() { return engine::Single<Recorder>(); }
    void Begin();

    /// For the next line.
    void Reset();
    /// Drops the recording or its result that is awaited, if there is one: nobody hears of it.
    void Abort();
    /// The last recording was hardly more than a tap on the button: nobody says a line in that time.
    bool WasTap() const;

private:
    void OnStartRecording();
    void OnStopRecording();
    void OnChunk(const std::vector<float>& chunk) { recordbuffer_.push_back(chunk); }
    void OnResult(CobaltRequest& request, const std::shared_ptr<Message>& message);
    void OnError(CobaltRequest& request, const std::string& error);

    void KeepReplay();
    void ReportFailure();
    std::optional<LineScore> ScoreOf(const std::shared_ptr<Message>& message) const;
    static void Publish(const LineScore& score);
    static void AddToStats(const LineScore& score);

    VoiceRecording recording_;
    std::vector<std::vector<float>> recordbuffer_;
    std::shared_ptr<engine::AudioClip> previousClip_;
};

}  // namespace game::pronunciation
