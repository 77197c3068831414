#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/microphone.h"
#include "engine/core/instances.h"
#include "engine/scene/object.h"

namespace game {

/// The capture behind `MicrophoneData`: the last second of the chosen device, over and over.
class MicrophoneDataScript : public engine::Component {
public:
    static constexpr int RECORDING_LENGTH = 1;
    static constexpr int RECORDING_FREQ = 16000;

    /// Once a frame.
    engine::CallbackList<void()> onRead;
    /// Follow devices that come and go, and tell the voice's level. That is told to who records, too.
    bool ListenForDeviceChanges = false;
    /// Until the microphone that is open gives its first sample that isn't 0.
    bool suspiciouslySilent = true;

    /// The next sample that will be written.
    int Position() const;
    const std::shared_ptr<engine::MicrophoneCapture>& Recording() const { return mainRecordingClip_; }
    /// Somebody has spoken into it, and it gave nothing but zeros, which no room is quiet enough for.
    bool IsDead() const { return suspiciouslySilent && silentWhileHeard_ >= kSilentSamples; }

protected:
    void Created() override;
    void Frame() override;

private:
    void OnDeviceChange(const std::string& device);
    void CheckDevices();
    /// Others have come or gone, and nobody speaks into the one that is open.
    bool LooksForAnother() const;
    void TellVolume();
    void WatchSilence();
    void OpenNextDevice();

    std::shared_ptr<engine::MicrophoneCapture> mainRecordingClip_;
    std::vector<std::string> devicesSeen_;
    std::optional<std::string> nextDevice_;
    double nextTime_ = 0;
    static constexpr int kSilentSamples = RECORDING_FREQ / 2;
    int silentCheckPosition_ = 0, silentWhileHeard_ = 0;
};

/// The one microphone that all recorders listen to. It opens with the first use and stays open.
class MicrophoneData {
public:
    using OnRead = engine::Callback<void()>;
    using Chunks = std::vector<std::vector<float>>;

    static MicrophoneData& Instance() { return engine::Single<MicrophoneData>(); }
    void Begin();

    int RecordingPosition() const { return script_->Position(); }
    /// The position that many seconds ago.
    int PastRecordingPosition(float seconds) const;
    /// There is a microphone that works, and the player lets the game use it. "device.microphones" tells when that
    /// changes.
    bool MicActive() const;
    /// The recording under way; another one after a change of the device, and none without one.
    std::shared_ptr<const engine::MicrophoneCapture> Recording() const { return script_->Recording(); }
    bool ListenForDeviceChanges() const { return script_->ListenForDeviceChanges; }
    void SetListenForDeviceChanges(bool listen) { script_->ListenForDeviceChanges = listen; }

    /// What came since the position, which moves on. What fills no chunk waits, unless the last odd one is wanted.
    Chunks GetChunks(int& recordingPosition, int frameSize, bool includeLastOddChunk) const;

    void AddOnRead(OnRead callback) { script_->onRead.Add(std::move(callback)); }
    void RemoveOnRead(const OnRead& callback) { script_->onRead.Remove(callback); }
    void Reset() {}

private:
    /// Kept across scenes.
    engine::Hold<MicrophoneDataScript> script_;
};

/// One reader of the microphone, with a place of its own:
///
///     stream.Start();
///     stream.AddOnReadCallback(Bind<&Recorder::OnFramesReady>(this));
///     …
///     OnFramesReady(stream.GetChunks(true));
///     stream.RemoveOnReadCallback(Bind<&Recorder::OnFramesReady>(this));
class MicrophoneStream {
public:
    using Chunks = MicrophoneData::Chunks;
    using OnRead = engine::Callback<void(const Chunks&)>;

    explicit MicrophoneStream(int chunkSize) : chunkSize_(chunkSize) {}
    ~MicrophoneStream();
    MicrophoneStream(const MicrophoneStream&) = delete;

    /// Begins a moment ago: who speaks presses the button a bit late.
    void Start();
    Chunks GetChunks(bool includeLastOddChunk);
    /// Called once a frame with the chunks that are full, also when there are none.
    void AddOnReadCallback(OnRead callback);
    void RemoveOnReadCallback(const OnRead& callback);

private:
    void OnDataReady() { onRead_(GetChunks(false)); }

    int recordingPosition_ = 0;
    int chunkSize_;
    engine::CallbackList<void(const Chunks&)> onRead_;
};

}  // namespace game
