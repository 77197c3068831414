/*
 * Keeps one looping capture of the chosen microphone open and lets many readers take samples from
 * it, each with a position of its own. Once a frame the script looks for silence, calls the
 * readers, checks the devices, tells the volume and last of all opens a newly chosen device. The
 * choice itself goes through the globals: whoever sets Persist::MICROPHONE causes the change, a
 * moment later. Positions are indexes into a ring, so all arithmetic on them wraps at the clip's
 * length.
 */
#include "game/speech/microphone_data.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"

namespace game {

using engine::Bind;
using engine::Microphone;

namespace {
constexpr double kSecondsBeforeChange = 0.3;
// At 16000 samples a second these are the last 62.5 milliseconds.
constexpr int kVolumeSamples = 1000;
constexpr float kSecondsBefore = 0.1f;

constexpr std::string_view kDevices = "device.microphones", kDefault = "device.microphone_default",
                           kVolume = "device.microphone_volume";

/// So many samples of a ring from a place on.
std::vector<float> Part(std::span<const float> ring, int from, int count) {
    // A negative count gives an empty part. The index wraps at the ring's end: from 15500 of
    // 16000, 1000 samples are 15500 to 15999 and then 0 to 499. The start must not be negative.
    std::vector<float> part(size_t(std::max(count, 0)));
    for (size_t i = 0; i < part.size(); ++i) part[i] = ring[(size_t(from) + i) % ring.size()];
    return part;
}
}  // namespace

void MicrophoneDataScript::Created() {
    CheckDevices();
    Globals::Instance().AddListener(Persist::MICROPHONE, Bind<&MicrophoneDataScript::OnDeviceChange>(this));
}

void MicrophoneDataScript::OnDeviceChange(const std::string& device) {
    // A further choice replaces the waiting one and starts the wait anew: after choices at 1.0 and
    // 1.2 seconds only the second is opened, once 1.5 has passed.
    nextDevice_ = device;
    nextTime_ = engine::Clock::Instance().SinceStart() + kSecondsBeforeChange;
}

int MicrophoneDataScript::Position() const { return mainRecordingClip_ ? mainRecordingClip_->Position() : 0; }

void MicrophoneDataScript::CheckDevices() {
    Globals& globals = Globals::Instance();
    const std::vector<std::string> devices = devicesSeen_ = Microphone::Instance().Devices();
    // The former default must be read before it is overwritten below, or a change of it would go
    // unnoticed.
    const std::string before = globals.Get<std::string>(kDefault);
    if (globals.Get<Array<std::string>>(kDevices)->size() != devices.size())
        globals.Set(kDevices, Share(Array<std::string>(devices.begin(), devices.end())));
    if (devices.empty()) {
        globals.Set(Persist::MICROPHONE, "");
        return;
    }
    globals.Set(kDefault, devices.front());
    const std::string chosen = globals.Get<std::string>(Persist::MICROPHONE);
    // The player's choice stands only while it is still connected and the first device is the same
    // as before. With B chosen from A and B, a new device C at the front takes over, though B is
    // still there.
    if (!chosen.empty() && devices.front() == before && std::ranges::count(devices, chosen) > 0) return;
    globals.Set(Persist::MICROPHONE, devices.front());
}

void MicrophoneDataScript::Frame() {
    if (suspiciouslySilent) WatchSilence();
    try {
        // A reader that throws is logged, and the rest of the frame's work still happens.
        onRead();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "a reader of the microphone");
    }
    const bool isHeard = !onRead.IsEmpty();
    if (ListenForDeviceChanges || LooksForAnother()) CheckDevices();
    if (ListenForDeviceChanges || isHeard) TellVolume();
    // Last, so that this frame's readers still get what the old recording holds.
    if (nextDevice_ && engine::Clock::Instance().SinceStart() > nextTime_) OpenNextDevice();
}

bool MicrophoneDataScript::LooksForAnother() const {
    const bool isRecording = mainRecordingClip_ && mainRecordingClip_->IsRecording();
    const bool isFree = !isRecording || onRead.IsEmpty();
    // CheckDevices renews devicesSeen_, so one change of the devices is answered once. A device
    // that is already waiting to be opened is left to its turn.
    return isFree && !nextDevice_ && Microphone::Instance().Devices() != devicesSeen_;
}

void MicrophoneDataScript::WatchSilence() {
    if (!mainRecordingClip_) return;
    const bool wasDead = IsDead();
    const std::span<const float> samples = mainRecordingClip_->Samples();
    // Catches up with the samples written since the last frame and stops for good at the first
    // that isn't 0, until another device is opened. Zeros count towards a dead microphone only
    // while there are readers; 8000 of them, half a second, are enough.
    while (suspiciouslySilent && silentCheckPosition_ != Position()) {
        suspiciouslySilent = samples[size_t(silentCheckPosition_)] == 0;
        silentCheckPosition_ = (silentCheckPosition_ + 1) % mainRecordingClip_->Count();
        if (!onRead.IsEmpty()) ++silentWhileHeard_;
    }
    if (IsDead() == wasDead) return;
    if (!wasDead) engine::Log::Warning("The microphone gives no sound");
    // The list is the same, but MicActive now answers differently, and its users listen to this
    // key.
    Globals::Instance().Notify(kDevices);
}

void MicrophoneDataScript::TellVolume() {
    float volume = 0;
    if (mainRecordingClip_) {
        // The clip's length is added so that the start doesn't get negative: at position 200 of
        // 16000 it is 15200.
        const int from = (Position() - kVolumeSamples + mainRecordingClip_->Count()) % mainRecordingClip_->Count();
        for (const float sample : Part(mainRecordingClip_->Samples(), from, kVolumeSamples))
            volume = std::max(volume, std::abs(sample));
    }
    Globals::Instance().Set(kVolume, volume);
}

void MicrophoneDataScript::OpenNextDevice() {
    Microphone& microphone = Microphone::Instance();
    const std::vector<std::string>& devices = microphone.Devices();
    // A device that was unplugged during the wait gives an empty name. The name is copied here
    // because nextDevice_ is cleared next.
    const std::string device = std::ranges::count(devices, *nextDevice_) > 0 ? *nextDevice_ : std::string();
    nextDevice_.reset();
    // Lets go of the old recording before the new one starts; the assignment alone would do so
    // only afterwards.
    mainRecordingClip_ = nullptr;
    mainRecordingClip_ = microphone.Start(device, true, RECORDING_LENGTH, RECORDING_FREQ);
    suspiciouslySilent = true;
    silentCheckPosition_ = silentWhileHeard_ = 0;
    Globals::Instance().Notify(kDevices);
}

void MicrophoneData::Begin() {
    engine::Object& object = engine::Object::New("MicrophoneData");
    object.KeepAcrossScenes();
    script_ = engine::Hold(&object.Add<MicrophoneDataScript>());
}

int MicrophoneData::PastRecordingPosition(float seconds) const {
    // At position 500, 0.1 seconds ago is 500 - 1600 = -1100, which wraps to 14900. It wraps only
    // once, so the time must not exceed the one second that the ring holds.
    const int position =
        int(std::nearbyint(float(RecordingPosition()) - seconds * MicrophoneDataScript::RECORDING_FREQ));
    return position < 0 ? position + MicrophoneDataScript::RECORDING_FREQ : position;
}

bool MicrophoneData::MicActive() const {
    return Microphone::Instance().IsPermitted() && !Microphone::Instance().Devices().empty() && !script_->IsDead();
}

MicrophoneData::Chunks MicrophoneData::GetChunks(int& recordingPosition, int frameSize,
                                                 bool includeLastOddChunk) const {
    Chunks chunks;
    const auto& clip = script_->Recording();
    if (!clip) return chunks;
    const int count = clip->Count();
    // Equal positions mean that nothing is new. A reader has to come back within one round of the
    // ring, or the rounds it missed are lost to it. The frame size must be above 0, or the loop
    // below wouldn't end.
    int available = (clip->Position() - recordingPosition + count) % count;
    const auto take = [&](int size) {
        chunks.push_back(Part(clip->Samples(), recordingPosition, size));
        recordingPosition = (recordingPosition + size) % count;
        available -= size;
    };
    while (available > frameSize) take(frameSize);
    // With 3500 samples and frames of 1600 two chunks are taken and 300 samples are left for this.
    // A rest of exactly one frame waits, too.
    if (includeLastOddChunk && available > 0) take(available);
    return chunks;
}

MicrophoneStream::~MicrophoneStream() {
    // At the end of the game MicrophoneData may be gone before the stream.
    if (!onRead_.IsEmpty() && engine::Instances::Exists<MicrophoneData>())
        MicrophoneData::Instance().RemoveOnRead(Bind<&MicrophoneStream::OnDataReady>(this));
}

void MicrophoneStream::Start() { recordingPosition_ = MicrophoneData::Instance().PastRecordingPosition(kSecondsBefore); }

MicrophoneStream::Chunks MicrophoneStream::GetChunks(bool includeLastOddChunk) {
    return MicrophoneData::Instance().GetChunks(recordingPosition_, chunkSize_, includeLastOddChunk);
}

void MicrophoneStream::AddOnReadCallback(OnRead callback) {
    // Subscribed once for all callbacks: reading moves the position, so a second subscription
    // would find the samples already taken. OnDataReady gives the same chunks to each callback.
    if (onRead_.IsEmpty()) MicrophoneData::Instance().AddOnRead(Bind<&MicrophoneStream::OnDataReady>(this));
    onRead_.Add(std::move(callback));
}

void MicrophoneStream::RemoveOnReadCallback(const OnRead& callback) {
    if (onRead_.Remove(callback) && onRead_.IsEmpty())
        MicrophoneData::Instance().RemoveOnRead(Bind<&MicrophoneStream::OnDataReady>(this));
}

}  // namespace game
