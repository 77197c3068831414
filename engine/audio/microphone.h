#pragma once

#include <deque>
#include <future>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/task.h"

namespace engine {

/// A recording under way. It ends when nobody holds it any more.
class MicrophoneCapture {
public:
    ~MicrophoneCapture();
    MicrophoneCapture(const MicrophoneCapture&) = delete;

    int Rate() const { return rate_; }
    int Count() const { return int(samples_.size()); }
    /// The sample that is written next. One that doesn't loop stands at its end when it is full.
    int Position() const { return position_; }
    /// From -1 to 1. Where nothing was written yet they are 0.
    std::span<const float> Samples() const { return samples_; }
    /// False when it is full or its device is gone; what was recorded stays.
    bool IsRecording() const { return isRecording_; }

private:
    friend class Microphone;
    MicrophoneCapture(std::string device, bool loops, int seconds, int rate);
    void Write(std::span<const float> samples);

    std::string device_;
    bool loops_;
    int rate_;
    std::vector<float> samples_;
    int position_ = 0;
    bool isRecording_ = true;
    /// How far a device in memory is on its way to the next sample.
    int due_ = 0;
    /// The system's device; none for one in memory.
    void* system_ = nullptr;
};

/// What the player says. In a window the system's devices are heard, anywhere else devices in memory that a test or a
/// script names and speaks into.
class Microphone {
public:
    static Microphone& Instance();
    void Begin();
    ~Microphone();

    /// Those that can be opened; the system's first one is first. What loudspeakers play is no microphone. The system
    /// is asked beside the game, so one that comes or goes is seen a second or two later.
    const std::vector<std::string>& Devices();
    bool IsPermitted() const { return isPermitted_; }
    /// Asks the player, where the system does so.
    Task<bool> AskPermission();

    /// Records so many seconds, with `loops` over and over. An empty name is the system's own choice. Others that
    /// record from the device go on. None when it can't be opened, which is logged.
    std::shared_ptr<MicrophoneCapture> Start(const std::string& device, bool loops, int seconds, int rate);

    // For devices in memory.
    void SetDevices(std::vector<std::string> devices);
    void SetPermitted(bool isPermitted) { isPermitted_ = isPermitted; }
    /// From now on they give nothing but zeros, as broken ones do. Others hear at least the room.
    void SetMute(bool isMute) { isMute_ = isMute; }
    /// Is heard from the next frame on, as fast as time goes, behind what was said before; then all is quiet.
    void Speak(std::span<const float> samples, int rate);
    bool IsSpeaking() const { return !spoken_.empty(); }

    /// Of what is spoken into devices in memory.
    static constexpr int kRate = 16000;

private:
    void Step();
    void ReadSystem(MicrophoneCapture& capture) const;
    /// What the system lists, and what of it can be opened.
    struct Found {
        std::vector<std::string> listed, usable;
        /// `SystemLook::TimesOpened` then.
        int timesOpened = -1;
    };
    static Found LookUp(const Found& before);

    std::vector<std::string> devices_;
    std::vector<std::weak_ptr<MicrophoneCapture>> captures_;
    std::deque<float> spoken_;
    bool isOnSystem_ = false;
    bool isPermitted_ = true;
    bool isMute_ = false;
    Found found_;
    std::future<Found> look_;
    double lookedUp_ = -1;
    double time_ = 0;
    /// Samples that devices in memory owe.
    double due_ = 0;
};

}  // namespace engine
