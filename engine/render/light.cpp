/*
 * Keeps the list of lights that are on: each enters when enabled and leaves when disabled.
 */
#include "engine/render/light.h"

namespace engine {

namespace {
std::vector<Light*>& On() {
    static std::vector<Light*> lights;
    return lights;
}
}  // namespace

void Light::Enabled() { On().push_back(this); }
void Light::Disabled() { std::erase(On(), this); }
const std::vector<Light*>& Light::All() { return On(); }

}  // namespace engine
