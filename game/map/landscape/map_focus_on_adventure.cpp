/*
 * Works out where the map has to stand for a place to come before the camera, then puts it there
 * or lets a routine ease it there over focusTime.
 */
#include "game/map/landscape/map_focus_on_adventure.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "game/map/landscape/map_easing.h"

namespace game {

using engine::Vec3;

void MapFocusOnAdventure::Focus(const engine::Object& place, bool instant) {
    if (!map || !mapCamera) return engine::Log::Error("{} needs a map and a camera", Name());
    // Measured on the first call only, since the map's own position changes with each focus.
    if (!std::exchange(inited_, true)) mapCamOffset_ = mapCamera->Position().z - map->Position().z;
    Vec3 target = map->Position();
    // With the map at 0, the camera at 5, a place at 8 and a distance of 0.2, the target is -2.8,
    // which carries the place to 5.2.
    target.z += focusDistance + mapCamOffset_ - place.Position().z;
    if (instant)
        map->SetPosition(target);
    else
        Run(MoveTo(target));
}

engine::Routine MapFocusOnAdventure::MoveTo(Vec3 target) {
    const Vec3 start = map->Position();
    for (float elapsed = 0; elapsed <= focusTime;) {
        elapsed += engine::Clock::Instance().Frame();
        if (map) map->SetPosition(engine::Lerp(start, target, Eased(elapsed / focusTime)));
        co_await engine::NextFrame{};
    }
    // The easing never quite reaches 1, so the last bit is set directly.
    if (map) map->SetPosition(target);
}

}  // namespace game
