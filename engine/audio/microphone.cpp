/*
 * Records sound into buffers of fixed size, from OpenAL capture devices when the system is
 * connected and otherwise from devices in memory that Speak feeds. Start picks a name from Devices
 * and hands the caller the owning pointer, while captures_ keeps a weak one. Step runs in the
 * input phase of a frame and passes new samples to the captures through Write. LookUp lists the
 * system's devices on another thread, and Devices collects its answer. Begin comes first, as it
 * chooses between the two kinds and adds Step to the frame.
 */
#include "engine/audio/microphone.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <stdexcept>

#include "engine/audio/resample.h"
#include "engine/audio/system_look.h"
#include "engine/core/clock.h"
#include "engine/core/frame.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/device/device.h"

namespace engine {

namespace {
/// The system's devices take no lower rate.
constexpr int kLowestRate = 8000;
constexpr double kSecondsBetweenLooks = 1;
// Serves twice when a device is tried: as its rate and as the length of its buffer, which makes
// one second.
constexpr int kTriedRate = 16000;
/// The least that a device can tell from nothing.
constexpr float kRoom = 1.0f / 32768;
/// The system lists the sound of each loudspeaker among the microphones, under this name.
constexpr std::string_view kLoudspeaker = "Monitor of ";

ALCdevice* SystemOf(void* device) { return static_cast<ALCdevice*>(device); }
}  // namespace

MicrophoneCapture::MicrophoneCapture(std::string device, bool loops, int seconds, int rate)
    : device_(std::move(device)), loops_(loops), rate_(rate), samples_(size_t(seconds) * size_t(rate)) {}

MicrophoneCapture::~MicrophoneCapture() {
    if (system_) alcCaptureCloseDevice(SystemOf(system_));
}

// Tests isRecording_ before each sample. With a Count of 4 and position 3, two samples land in
// places 3 and 0 when it loops; otherwise the second is dropped and the position stays at 4.
void MicrophoneCapture::Write(std::span<const float> samples) {
    for (const float sample : samples) {
        if (!isRecording_) return;
        samples_[size_t(position_++)] = sample;
        if (position_ < Count()) continue;
        if (loops_)
            position_ = 0;
        else
            isRecording_ = false;
    }
}

Microphone& Microphone::Instance() { return Single<Microphone>(); }
Microphone::~Microphone() = default;

void Microphone::Begin() {
    isOnSystem_ = Device::Instance().IsSystemConnected();
    time_ = Clock::Instance().SinceStart();
    FrameSteps::Add(FramePhase::Input, Bind<&Microphone::Step>(this));
}

const std::vector<std::string>& Microphone::Devices() {
    const double now = Clock::Instance().SinceStart();
    if (!isOnSystem_) return devices_;
    // lookedUp_ is -1 until the first look. That call blocks on the answer, since there is no
    // earlier list to give; later ones poll and return the last list meanwhile.
    const bool isFirst = lookedUp_ < 0;
    if (!look_.valid() && (isFirst || now >= lookedUp_ + kSecondsBetweenLooks)) {
        lookedUp_ = now;
        look_ = SystemLook::Begin([before = found_] { return LookUp(before); });
    }
    if (look_.valid() && (isFirst || look_.wait_for(std::chrono::seconds(0)) == std::future_status::ready)) {
        found_ = look_.get();
        devices_ = found_.usable;
    }
    return devices_;
}

Microphone::Found Microphone::LookUp(const Found& before) {
    Found found;
    // Names one after another, each ended by a zero; an empty one ends the list.
    const char* name = alcGetString(nullptr, ALC_CAPTURE_DEVICE_SPECIFIER);
    for (; name && *name; name += std::strlen(name) + 1)
        if (!std::string_view(name).starts_with(kLoudspeaker)) found.listed.emplace_back(name);
    const char* first = alcGetString(nullptr, ALC_CAPTURE_DEFAULT_DEVICE_SPECIFIER);
    const auto place = std::ranges::find(found.listed, std::string_view(first ? first : ""));
    // Brings the default device to the front and keeps the order of the others: A, B, C with C as
    // default becomes C, A, B.
    if (place != found.listed.end()) std::rotate(found.listed.begin(), place, place + 1);
    // A fresh Found has -1 here and the count starts at 0, so the first look can't take the
    // shortcut below.
    found.timesOpened = SystemLook::TimesOpened();
    // One that couldn't be opened may be a name without a device: it has another chance when others come or go.
    if (found.listed == before.listed && found.timesOpened == before.timesOpened) return before;
    for (const std::string& each : found.listed) {
        // One that is known may be recording.
        const bool isKnown = std::ranges::count(before.usable, each) > 0;
        ALCdevice* device =
            isKnown ? nullptr : alcCaptureOpenDevice(each.c_str(), kTriedRate, AL_FORMAT_MONO16, kTriedRate);
        if (isKnown || device) found.usable.push_back(each);
        if (device) alcCaptureCloseDevice(device);
    }
    return found;
}

Task<bool> Microphone::AskPermission() { co_return isPermitted_; }

std::shared_ptr<MicrophoneCapture> Microphone::Start(const std::string& device, bool loops, int seconds, int rate) {
    if (seconds <= 0 || rate <= 0) throw std::invalid_argument("a recording needs a length and a rate");
    const std::vector<std::string>& devices = Devices();
    const bool isThere = device.empty() ? !devices.empty() : std::ranges::count(devices, device) > 0;
    if (!isPermitted_ || !isThere) return nullptr;
    if (isOnSystem_) rate = std::max(rate, kLowestRate);
    const std::shared_ptr<MicrophoneCapture> capture(
        new MicrophoneCapture(device.empty() ? devices.front() : device, loops, seconds, rate));
    if (isOnSystem_) {
        // The last argument is the size of the device's buffer in samples, here one second's worth
        // to bridge the time between steps.
        ALCdevice* system = alcCaptureOpenDevice(capture->device_.c_str(), ALCuint(rate), AL_FORMAT_MONO16, rate);
        if (!system) {
            Log::Warning("The microphone \"{}\" can't be opened", capture->device_);
            return nullptr;
        }
        capture->system_ = system;
        alcCaptureStart(system);
    }
    captures_.push_back(capture);
    return capture;
}

void Microphone::SetDevices(std::vector<std::string> devices) {
    devices_ = std::move(devices);
    for (const auto& held : captures_)
        if (const auto capture = held.lock(); capture && std::ranges::count(devices_, capture->device_) == 0)
            capture->isRecording_ = false;
}

void Microphone::Speak(std::span<const float> samples, int rate) {
    const std::vector<float> heard = Resampled(samples, rate, kRate);
    spoken_.insert(spoken_.end(), heard.begin(), heard.end());
}

void Microphone::Step() {
    const double now = Clock::Instance().SinceStart();
    const double seconds = now - std::exchange(time_, now);
    // Has to come before the loops below, which use the result of lock() without testing it.
    std::erase_if(captures_, [](const auto& held) { return held.expired(); });
    if (isOnSystem_) {
        // During a look a call on an open device would wait, so the samples stay in the device's
        // buffer for a later step.
        if (!SystemLook::IsUnderWay())
            for (const auto& held : captures_) ReadSystem(*held.lock());
        return;
    }
    // The fraction is carried over, so that rounding loses no time: a step of 1/60 second owes
    // 266.67 samples, gives 266 and leaves 0.67, and the next gives 267.
    due_ += seconds * kRate;
    const auto count = size_t(due_);
    due_ -= double(count);
    std::vector<float> heard(count, kRoom);
    const size_t spoken = std::min(count, spoken_.size());
    std::copy_n(spoken_.begin(), spoken, heard.begin());
    spoken_.erase(spoken_.begin(), spoken_.begin() + ptrdiff_t(spoken));
    // Comes after the speech was taken from the queue, so what is said while mute is used up and
    // lost.
    if (isMute_) std::ranges::fill(heard, 0.0f);
    for (const auto& held : captures_) {
        const auto capture = held.lock();
        std::vector<float> samples;
        // Every sample of the device that begins one of the recording's.
        for (const float sample : heard) {
            // due_ gains the recording's rate per sample heard and pays out one sample per 16000:
            // at 8000 every second sample is kept, at 48000 each is written three times. The
            // remainder stays in due_ for the next step.
            for (capture->due_ += capture->rate_; capture->due_ >= kRate; capture->due_ -= kRate)
                samples.push_back(sample);
        }
        capture->Write(samples);
    }
}

void Microphone::ReadSystem(MicrophoneCapture& capture) const {
    if (!capture.isRecording_) return;
    ALCdevice* device = SystemOf(capture.system_);
    ALCint isConnected = 1, count = 0;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected) {
        Log::Warning("The microphone \"{}\" is gone", capture.device_);
        capture.isRecording_ = false;
        return;
    }
    alcGetIntegerv(device, ALC_CAPTURE_SAMPLES, 1, &count);
    if (count <= 0) return;
    std::vector<int16_t> read(size_t(count), 0);
    alcCaptureSamples(device, read.data(), count);
    std::vector<float> samples(read.size());
    std::ranges::transform(read, samples.begin(), [](int16_t sample) { return float(sample) / 32768; });
    capture.Write(samples);
}

}  // namespace engine
