#pragma once

#include <array>

#include "engine/core/enums.h"
#include "game/speech/cobalt_request.h"
#include "game/speech/microphone_data.h"

namespace game {

/// What the recorders of adventures and of lessons have in common: from the press of the microphone's button until it
/// is let go, the voice goes to a recognition as it comes.
///
///     if (!VoiceRecording::Begin()) return;
///     recording.Start(request);
///     …
///     if (!recording.Stop()) …  // nobody will answer
class VoiceRecording {
public:
    /// See `SpokenAnswers::STATE`.
    enum class State { idle, recording, processing };
    static State Now();
    static void SetNow(State state);
    /// False while one is under way, or when nobody is asked to speak. Else the state is `recording`.
    static bool Begin();

    /// Each piece of the voice, also when its recognition has failed meanwhile.
    engine::CallbackList<void(const std::vector<float>&)> OnChunk;

    void Start(std::shared_ptr<CobaltRequest> request);
    /// Sends the last pieces and waits for the result. False when there is no recognition any more, or the microphone
    /// hasn't heard all.
    bool Stop();
    /// False when the microphone has given no sound or was pulled out since the start: nobody can tell what was said.
    bool HasHeardAll() const { return hasHeardAll_; }
    /// Of the recognition that is awaited, and of no other.
    bool IsAwaited(const CobaltRequest& request) const { return &request == request_.get(); }
    /// Nobody awaits the recognition any more. Gives it.
    std::shared_ptr<CobaltRequest> Forget() { return std::exchange(request_, nullptr); }
    /// Hears no more.
    void Close();

private:
    void OnFrames(const MicrophoneStream::Chunks& chunks);

    MicrophoneStream microphoneStream_{5000};
    std::shared_ptr<const engine::MicrophoneCapture> capture_;
    bool isOpen_ = false;
    bool hasHeardAll_ = false;
    std::shared_ptr<CobaltRequest> request_;
};

constexpr auto EnumMembers(VoiceRecording::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"idle", 0}, EnumMember{"recording", 1}, EnumMember{"processing", 2}};
}

}  // namespace game
