/*
 * Lists the listeners in the order they were switched on; when the last goes off, the one before
 * it counts again.
 */
#include "engine/audio/audio_listener.h"

namespace engine {

namespace {
std::vector<AudioListener*>& On() {
    static std::vector<AudioListener*> listeners;
    return listeners;
}
}  // namespace

AudioListener* AudioListener::Current() { return On().empty() ? nullptr : On().back(); }

void AudioListener::Enabled() { On().push_back(this); }
void AudioListener::Disabled() { std::erase(On(), this); }

}  // namespace engine
