/*
 * Keeps the skies that are on in the order they were switched on, so the newest is current.
 */
#include "engine/render/skybox.h"

namespace engine {

namespace {
std::vector<Skybox*>& On() {
    static std::vector<Skybox*> skies;
    return skies;
}
}  // namespace

void Skybox::Enabled() { On().push_back(this); }
void Skybox::Disabled() { std::erase(On(), this); }
Skybox* Skybox::Current() { return On().empty() ? nullptr : On().back(); }

}  // namespace engine
