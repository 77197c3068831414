#pragma once

#include <string_view>

#include "engine/scene/component.h"

namespace game {

/// Events of the shared dispatcher.
struct SystemEvents {
    static constexpr std::string_view PAUSE = "System.PAUSE";
    static constexpr std::string_view RESUME = "System.RESUME";
};

class SystemEventCapturer : public engine::Component {
public:
    engine::CallbackList<void()> OnPause, OnResume;

protected:
    void Paused(bool paused) override { (paused ? OnPause : OnResume)(); }
};

/// Raises "System.PAUSE" and "OnApplicationPause" when the device sends the application to the background, and
/// "System.RESUME" and "OnApplicationResume" when it comes back: from its first use on, which the start of the
/// application sees to.
class SystemEventService {
public:
    static SystemEventService& Instance();
    void Begin();

    void OnPause();
    void OnResume();
};

}  // namespace game
