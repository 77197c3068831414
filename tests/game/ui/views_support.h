#pragma once

#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/ui_root.h"
#include "tests/support/game_test.h"

/// A screen of 1280 by 720 with a UI root, for views. A unit is a pixel; (0, 0) is the middle.
class ViewsTest : public GameTest {
public:
    ViewsTest() { engine::Screen::Instance().Resize(1280, 720); }

    /// An object with a widget of this kind, 400 by 100 units.
    template <class T = engine::Widget>
    T& Make(std::string_view name = "widget", engine::Object* parent = nullptr) {
        T& widget = engine::Object::New(name, parent ? parent : &root).Add<T>();
        widget.SetSize(400, 100);
        return widget;
    }
    /// Adds a view beside something, with its fields set before it starts.
    template <class View>
    View& With(engine::Object& object, const std::function<void(View&)>& set = nullptr) {
        View& view = object.Add<View>();
        if (set) set(view);
        return view;
    }

    void Touch(engine::Touch::Phase phase, engine::Vec2 units) {
        engine::Input::Instance().FeedTouch({0, phase, units + engine::Vec2{640, 360}});
        app.Step(0.02);
    }
    void Press(engine::Vec2 units) { Touch(engine::Touch::Phase::Began, units); }
    void Move(engine::Vec2 units) { Touch(engine::Touch::Phase::Moved, units); }
    void Release(engine::Vec2 units) { Touch(engine::Touch::Phase::Ended, units); }
    void Tap(engine::Vec2 units) {
        Press(units);
        Release(units);
    }
    void Key(engine::Key key) {
        engine::Input::Instance().FeedKey(key, true);
        app.Step(0.02);
        engine::Input::Instance().FeedKey(key, false);
        app.Step(0.02);
    }

    engine::Object& root = engine::UiRoot::New("UI");
};
