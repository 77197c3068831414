/*
 * Connects widgets with the microphone's keys in the globals. Each view finds its widget in Start
 * and then follows the store, and the popup list also writes the player's choice back to
 * Persist::MICROPHONE. The views never touch the capture; only PermissionHelper speaks to the
 * microphone itself.
 */
#include "game/speech/microphone_views.h"

#include <cmath>

#include "engine/audio/microphone.h"
#include "engine/core/log.h"
#include "game/core/persistence/persist.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {
constexpr std::string_view kDevices = "device.microphones";

std::shared_ptr<Array<std::string>> Devices() { return Globals::Instance().Get<Array<std::string>>(kDevices); }
}  // namespace

void MicrophoneDevices::Start() {
    popup_ = Get<engine::PopupList>();
    // Without the widget no listener is added, so the handlers can use popup_ unchecked.
    if (!popup_) return Log::Error("{} has no list of microphones", Name());
    popup_->onChange.Add(Bind<&MicrophoneDevices::OnSelect>(this));
    Globals::Instance().AddListener(kDevices, Bind<&MicrophoneDevices::OnDevices>(this));
}

void MicrophoneDevices::OnDevices() { popup_->items = *Devices(); }

void MicrophoneDevices::OnSelect() {
    // An empty selection is ignored, so that it doesn't wipe out the stored choice.
    if (!popup_->Value().empty()) Globals::Instance().Set(Persist::MICROPHONE, popup_->Value());
}

void MicrophoneLabel::Start() {
    label_ = Get<engine::Label>();
    if (!label_) return Log::Error("{} has no label for the microphone", Name());
    // The message's key is followed as well, since its text is what the label shows while there is
    // no device.
    for (const std::string_view key : {Persist::MICROPHONE, kDevices, std::string_view(messageKey)})
        Globals::Instance().AddListener(key, Bind<&MicrophoneLabel::Update>(this));
}

void MicrophoneLabel::Update() {
    const std::string_view key = Devices()->empty() ? std::string_view(messageKey) : Persist::MICROPHONE;
    label_->SetText(Globals::Instance().Get<std::string>(key));
}

void MicrophoneVolume::Start() {
    bar_ = Get<engine::ProgressBar>();
    if (!bar_) return Log::Error("{} has no bar for the volume", Name());
    Globals::Instance().AddListener("device.microphone_volume", Bind<&MicrophoneVolume::OnVolume>(this));
}

// The root lifts quiet voices: a peak of 0.01 fills a tenth of the bar, 0.25 half of it.
void MicrophoneVolume::OnVolume(float volume) { bar_->SetValue(std::sqrt(volume)); }

engine::Routine PermissionHelper::Ask() {
    engine::Microphone& microphone = engine::Microphone::Instance();
    // Some systems ask only once somebody records.
    for (const std::string& device : std::vector(microphone.Devices())) {
        // The recording isn't kept, as only the attempt matters. The loop runs over a copy of the
        // list, which starting a device can't disturb.
        microphone.Start(device, false, 1, 1);
        Log::Info("Name: {}", device);
    }
    const bool isPermitted = co_await microphone.AskPermission();
    Log::Info("{}", isPermitted ? "Microphone found" : "Microphone not found");
}

}  // namespace game
