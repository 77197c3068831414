#pragma once

#include <future>
#include <string>
#include <vector>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {

class Voice;

/// Everything the player hears. Sounds belong to an `AudioSource`; here are the volume of all and the device.
///
/// In a window the sound goes to the system's device and follows when that becomes another one, anywhere else it is
/// mixed frame by frame and goes nowhere. While the system has no device, which is logged, sounds last as long as ever.
class Audio {
public:
    static Audio& Instance();
    Audio() = default;
    Audio(const Audio&) = delete;
    ~Audio();
    void Begin();

    /// 0..1.
    float volume = 1;

    /// For tests: keeps what is mixed from now on, left and right by turns at `kRate`.
    void KeepMix() { keepsMix_ = true; }
    /// What was mixed since the last call.
    std::vector<float> TakeMix();
    static constexpr int kRate = 44100;

private:
    friend class Voice;
    void Add(Voice& voice);
    void Remove(Voice& voice);

    void Step();
    /// False when there is no such device.
    bool Open(bool onSystemDevice);
    void Close();
    bool IsDeviceLost() const;
    /// Goes over to the system's device of now. What plays goes on there.
    void Reopen();
    void FollowSystem();
    /// Their names, each ended by a zero; first the one that the system plays on.
    static std::string SystemDevices();
    /// The same for whoever has none: empty until others than `before`, or a sound server, can be opened.
    static std::string UsableDevices(const std::string& before);
    void SetPaused(bool paused);
    void PlaceListener() const;
    void MakeRoomForSpeech(double seconds);
    void Mix(double seconds);

    std::vector<Voice*> voices_;
    ALCdevice_struct* device_ = nullptr;
    ALCcontext_struct* context_ = nullptr;
    bool isOnSystemDevice_ = false;
    /// Those that there were when the device was opened.
    std::string systemDevices_;
    std::future<std::string> look_;
    double nextLook_ = 0;
    bool isPaused_ = false;
    bool isOneAlone_ = false;
    /// What is left of the voices that give way.
    float besideSpeech_ = 1;
    double time_ = 0;
    /// Samples that are due.
    double due_ = 0;
    bool keepsMix_ = false;
    std::vector<float> mix_;
};

}  // namespace engine
