/*
 * Runs the sound output once a frame. `Step` first settles which device there is, then the pause,
 * the listener and how far other voices sink beside speech; after that the voices apply their
 * settings and are fed. The output is either the system's device, which plays by itself, or a
 * loopback device, from which `Mix` pulls as many samples as time has passed. A change of device
 * goes through `Close` and `Open`, which disconnect the voices from the old context and connect
 * them to the new one, so that voices outlive a device.
 */
#include "engine/audio/audio.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <utility>

#include "engine/audio/audio_listener.h"
#include "engine/audio/system_look.h"
#include "engine/audio/voice.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/device/device.h"

namespace engine {

namespace {
constexpr double kSecondsBetweenLooks = 2;

/// What is left of a sound that gives way while somebody speaks: 14 dB less.
constexpr float kBesideSpeech = 0.2f;
/// Seconds from all to nothing, and back. A line's first word comes later than the sounds have sunk.
constexpr double kSinking = 0.1, kRising = 1;

/// Else each look in vain fills the error output.
void IgnoreReport(const char*, int, const char*, int, const char*, ...) {}
}

Audio& Audio::Instance() { return Single<Audio>(); }

void Audio::Begin() {
    // Set before the first `Step`, which would otherwise count the time since the start as one
    // long frame.
    time_ = Clock::Instance().SinceStart();
    FrameSteps::Add(FramePhase::Finished, Bind<&Audio::Step>(this));
    if (Device::Instance().IsSystemConnected()) return Reopen();
    if (!Open(false)) Log::Error("Sounds can't be mixed");
}

Audio::~Audio() { Close(); }

bool Audio::Open(bool onSystemDevice) {
    isOnSystemDevice_ = onSystemDevice;
    const ALCint mixed[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, kRate, 0};
    device_ = onSystemDevice ? alcOpenDevice(nullptr) : alcLoopbackOpenDeviceSOFT(nullptr);
    if (device_) context_ = alcCreateContext(device_, onSystemDevice ? nullptr : mixed);
    // Reached without a device as well as without a context; `Close` copes with either and leaves
    // both pointers null.
    if (!context_) {
        Close();
        return false;
    }
    // The thread's own: calls for another would wait for each `SystemLook`.
    alcSetThreadContext(context_);
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    // A new device runs. Forgetting the pause lets the next `SetPaused` stop it again if the game
    // is still paused.
    isPaused_ = false;
    // Only now, as the voices need the new context to be current.
    for (Voice* voice : voices_) voice->Connect();
    return true;
}

void Audio::Close() {
    if (context_) {
        // The voices let go while their context still exists; the context goes before its device,
        // as OpenAL demands.
        for (Voice* voice : voices_) voice->Disconnect();
        alcSetThreadContext(nullptr);
        alcDestroyContext(context_);
    }
    if (device_) alcCloseDevice(device_);
    context_ = nullptr;
    device_ = nullptr;
}

void Audio::Add(Voice& voice) {
    // Not owned: a voice has to be removed before it dies.
    voices_.push_back(&voice);
    voice.Connect();
}
void Audio::Remove(Voice& voice) {
    voice.Disconnect();
    std::erase(voices_, &voice);
}

void Audio::Step() {
    const Clock& clock = Clock::Instance();
    const double seconds = clock.SinceStart() - time_;
    // Brought up to date even when the pause ends the step below, so that paused time is never
    // mixed afterwards.
    time_ = clock.SinceStart();
    // Before `SetPaused`, so that a device opened during a pause is paused in the same step.
    if (IsDeviceLost()) Reopen();
    if (Device::Instance().IsSystemConnected()) FollowSystem();
    SetPaused(clock.IsPaused());
    if (isPaused_) return;
    alListenerf(AL_GAIN, std::clamp(volume, 0.0f, 1.0f));
    PlaceListener();
    isOneAlone_ = std::ranges::any_of(voices_, [](Voice* v) { return v->isAlone && v->IsPlaying(); });
    MakeRoomForSpeech(seconds);
    for (Voice* voice : voices_) voice->Apply();
    if (!isOnSystemDevice_) Mix(seconds);
    for (Voice* voice : voices_) voice->Feed();
}

void Audio::MakeRoomForSpeech(double seconds) {
    const bool isSpoken = std::ranges::any_of(voices_, [](Voice* v) { return v->isSpeech && v->IsPlaying(); });
    // At 60 frames a second speech takes off about 0.17 a frame, so the way from 1 down to 0.2
    // lasts 0.08 seconds and the way back 0.8.
    const double change = isSpoken ? -seconds / kSinking : seconds / kRising;
    besideSpeech_ = float(std::clamp(besideSpeech_ + change, double(kBesideSpeech), 1.0));
}

bool Audio::IsDeviceLost() const {
    if (!isOnSystemDevice_ || SystemLook::IsUnderWay()) return false;
    // Starts as connected, so that a query without an answer isn't taken for a loss.
    ALCint isConnected = 1;
    alcGetIntegerv(device_, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

void Audio::Reopen() {
    Close();
    // Drops a look that began under the old device: its answer would be compared with the new
    // list.
    look_ = {};
    systemDevices_ = SystemDevices();
    if (Open(true)) return SystemLook::TellOpened();
    Log::Warning("There is no sound: no device for it can be opened");
    // The loopback device stands in, so that sounds go on and end in time though nobody hears
    // them.
    if (!Open(false)) Log::Error("Sounds can't be mixed");
}

void Audio::FollowSystem() {
    if (look_.valid()) {
        // Asks without waiting; a frame never stands still for a look.
        if (look_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        const std::string devices = look_.get();
        // `c_str` cuts both lists at the first zero, so just the first names are compared: "A",
        // "B" against "A", "C" is no change, against "B", "A" it is.
        const bool isAnother = !isOnSystemDevice_ || std::string_view(devices.c_str()) != systemDevices_.c_str();
        if (isAnother && !devices.empty()) Reopen();
    } else if (time_ >= nextLook_) {
        nextLook_ = time_ + kSecondsBetweenLooks;
        // Works on copies, since the members may change while the look is under way.
        look_ = SystemLook::Begin([isOpen = isOnSystemDevice_, before = systemDevices_] {
            return isOpen ? SystemDevices() : UsableDevices(before);
        });
    }
}

std::string Audio::SystemDevices() {
    const char* names = alcGetString(nullptr, ALC_ALL_DEVICES_SPECIFIER);
    // Ends up behind the zero of the last name: for the names "A" and "B" the result has four
    // characters, both zeros included. Without a list it is empty.
    const char* end = names;
    // An empty name ends the list.
    while (end && *end) end += std::strlen(end) + 1;
    return {names, end};
}

std::string Audio::UsableDevices(const std::string& before) {
    const char* const folder = std::getenv("XDG_RUNTIME_DIR");
    const bool hasServer = folder && access((std::string(folder) + "/pulse/native").c_str(), F_OK) == 0;
    // Nothing new has turned up, which spares the attempt to open a device.
    if (!hasServer && SystemDevices() == before) return {};
    // What the system plays on was settled when it was first asked for. Once that is forgotten, a server that came later
    // is found.
    if (void* const alsa = dlopen("libasound.so.2", RTLD_LAZY | RTLD_NOLOAD)) {
        using Forget = int (*)();
        using Report = void (*)(const char*, int, const char*, int, const char*, ...);
        using SetReport = int (*)(Report);
        if (const auto setReport = reinterpret_cast<SetReport>(dlsym(alsa, "snd_lib_error_set_handler")))
            setReport(&IgnoreReport);
        if (const auto forget = reinterpret_cast<Forget>(dlsym(alsa, "snd_config_update_free_global"))) forget();
        dlclose(alsa);
    }
    // Opened as a trial: a device that is listed need not open, and one that doesn't must not make
    // `FollowSystem` reopen.
    ALCdevice* const device = alcOpenDevice(nullptr);
    if (!device) return {};
    alcCloseDevice(device);
    return SystemDevices();
}

void Audio::SetPaused(bool paused) {
    // The loopback device needs no pausing, since `Step` doesn't reach `Mix` during a pause.
    if (std::exchange(isPaused_, paused) == paused || !isOnSystemDevice_) return;
    (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(device_);
}

void Audio::PlaceListener() const {
    const AudioListener* listener = AudioListener::Current();
    if (!listener) return;
    const Object& ears = listener->object();
    const Vec3 at = ears.Position(), forward = ears.Forward(), up = ears.Up();
    // The device's z points backwards.
    alListener3f(AL_POSITION, at.x, at.y, -at.z);
    const float directions[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListenerfv(AL_ORIENTATION, directions);
}

void Audio::Mix(double seconds) {
    const bool isSilent = std::ranges::none_of(voices_, &Voice::IsPlaying);
    // With nothing to hear and nobody collecting, mixing is spared, and no debt of samples builds
    // up for the next sound.
    if (isSilent && !keepsMix_) {
        due_ = 0;
        return;
    }
    // A tenth of a second at most is mixed at once, so that voices are fed in between. A frame of
    // 0.25 seconds makes 11025 samples, in pieces of 4410, 4410 and 2205.
    constexpr size_t kMost = kRate / 10;
    std::vector<float> samples(kMost * 2);
    // Half a sample of tolerance: frames that add up to a clip's length end it.
    for (due_ += seconds * kRate; due_ >= 0.5;) {
        const size_t count = std::min(size_t(due_ + 0.5), kMost);
        // May fall to -0.5 after rounding up. The remainder stays for the next frame, so rounding
        // errors don't add up.
        due_ -= double(count);
        alcRenderSamplesSOFT(device_, samples.data(), ALCsizei(count));
        if (keepsMix_) mix_.insert(mix_.end(), samples.begin(), samples.begin() + ptrdiff_t(count * 2));
        for (Voice* voice : voices_) voice->Feed();
    }
}

std::vector<float> Audio::TakeMix() { return std::exchange(mix_, {}); }

}  // namespace engine
