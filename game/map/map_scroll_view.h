#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "engine/scene/object.h"

namespace game {

/// Moves a map in three dimensions, or the camera over it, with the finger's drags that no widget takes. Let go, it
/// slides on for a moment.
class MapScrollView : public engine::Component, public engine::TouchTarget {
public:
    /// The one that was started last; may be none.
    static MapScrollView* Scroller();

    void GetCameraEvents();
    void OnDrag(engine::Vec2 delta) override;
    void OnDragEnd() override;

    /// What is moved, along its own forward.
    engine::Ref<engine::Object> dolly;
    /// Units a pixel.
    float sensitivity = 0.01f;
    /// Seconds that it slides.
    float slideTime = 0.5f;

    /// In units a frame.
    float speed = 0;
    float deceleration = 0;
    bool direction = false;
    bool dragging = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("dolly", &MapScrollView::dolly),
                          engine::Field("sensitivity", &MapScrollView::sensitivity),
                          engine::Field("slideTime", &MapScrollView::slideTime));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void Move(float way);
};

/// Hands the drags of a widget on to the map under it.
class MapScrollForwarder : public engine::Component, public engine::TouchTarget {
public:
    void OnDrag(engine::Vec2 delta) override;
    void OnDragEnd() override;
};

}  // namespace game
