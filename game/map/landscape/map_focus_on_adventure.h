#pragma once

#include "engine/scene/object.h"

namespace game {

/// Slides a map in three dimensions along z until a place of it stands before the camera.
class MapFocusOnAdventure : public engine::Component {
public:
    void Focus(const engine::Object& place, bool instant);

    engine::Ref<engine::Object> mapCamera;
    /// What moves.
    engine::Ref<engine::Object> map;
    /// How far before the camera, from where the map was at first.
    float focusDistance = 0.2f;
    /// In seconds.
    float focusTime = 1;

    static constexpr auto Fields() {
        return ListFields(engine::Field("mapCamera", &MapFocusOnAdventure::mapCamera),
                          engine::Field("map", &MapFocusOnAdventure::map),
                          engine::Field("focusDistance", &MapFocusOnAdventure::focusDistance),
                          engine::Field("focusTime", &MapFocusOnAdventure::focusTime));
    }

private:
    engine::Routine MoveTo(engine::Vec3 target);

    float mapCamOffset_ = 0;
    bool inited_ = false;
};

}  // namespace game
