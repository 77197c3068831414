#pragma once

#include <array>

#include "engine/core/enums.h"
#include "engine/core/instances.h"

namespace game {

/// Records what the player answers aloud. As long as nothing recognizes it, each recording ends as one that failed, and
/// the page takes a tap.
class AdvVoiceRecorder {
public:
    /// How the microphone's button looks, see "runtime.adv.error".
    enum class ButtonVisibility { enabled, error, disabled };
    /// See "runtime.pronunciation.recording.state".
    enum class State { idle, recording, processing };

    static AdvVoiceRecorder& Instance() { return engine::Single<AdvVoiceRecorder>(); }
    void Begin();

    /// Samples of the last recording.
    int clipLength = 0;

    /// Opens the microphone for the next answer, unless that can't be spoken.
    void Reset();

private:
    void OnStartRecording();
    void OnStopRecording();
};

constexpr auto EnumMembers(AdvVoiceRecorder::ButtonVisibility) {
    using engine::EnumMember;
    return std::array{EnumMember{"enabled", 0}, EnumMember{"error", 1}, EnumMember{"disabled", 2}};
}
constexpr auto EnumMembers(AdvVoiceRecorder::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"idle", 0}, EnumMember{"recording", 1}, EnumMember{"processing", 2}};
}

}  // namespace game
