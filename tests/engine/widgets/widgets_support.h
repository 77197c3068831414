/*
 * Gives widget tests a fixed screen, a UI root and a simulated finger. Make builds a widget under
 * the root or a given parent, and the touch helpers feed input in units from the middle of the
 * screen. Each touch is followed by a step of the app, so a test can check its effect straight
 * after the call.
 */
#pragma once

#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/widgets/panel_list.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "tests/support/engine_test.h"

/// A screen of 1280 by 720 with a UI root, and a finger. A unit is a pixel; (0, 0) is the middle.
class WidgetsTest : public EngineTest {
public:
    WidgetsTest() { engine::Screen::Instance().Resize(1280, 720); }

    template <class T = engine::Widget>
    T& Make(std::string_view name, engine::Vec2 place, int width, int height, engine::Object* parent = nullptr) {
        engine::Object& object = engine::Object::New(name, parent ? parent : &root);
        object.SetLocalPosition(place);
        T& widget = object.Add<T>();
        widget.SetSize(width, height);
        return widget;
    }
    // Moves the origin from the middle to the corner: (0, 0) becomes (640, 360), half of 1280 by
    // 720.
    static engine::Vec2 Pixel(engine::Vec2 units) { return units + engine::Vec2{640, 360}; }

    // Steps 0.02 s after feeding, so a Tap's press and release fall into separate steps.
    void Touch(engine::Touch::Phase phase, engine::Vec2 units, int id = 0) {
        engine::Input::Instance().FeedTouch({id, phase, Pixel(units)});
        app.Step(0.02);
    }
    void Press(engine::Vec2 units, int id = 0) { Touch(engine::Touch::Phase::Began, units, id); }
    void Move(engine::Vec2 units, int id = 0) { Touch(engine::Touch::Phase::Moved, units, id); }
    void Release(engine::Vec2 units, int id = 0) { Touch(engine::Touch::Phase::Ended, units, id); }
    void Tap(engine::Vec2 units, int id = 0) {
        Press(units, id);
        Release(units, id);
    }

    engine::Object& root = engine::UiRoot::New("UI");
};
