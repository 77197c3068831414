#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Makes its object the middle of a screen: what is below it counts in units, 720 of them to the screen's height, and
/// is 2 high in the world whatever the resolution. Its width follows the screen's shape. On a screen that is narrower
/// than 4:3 its width counts: 960 units are to be seen, and more than 720 of the height. An upright screen has 1100 of
/// its height or more, and 640 of its width or more.
class UiRoot : public Component {
public:
    /// An object with a `UiRoot`, a panel, and a camera of its own that takes touches; all on layer UI.
    static Object& New(std::string_view name);

    UiRoot();

    int Height() const;
    void SetHeight(int height);
    float Width() const;
    /// So narrow that a page 960 units wide has no room: things lie on it as their `Upright` says.
    bool IsUpright() const;
    /// The screen in the object's own space.
    Rect LocalRect() const;
    /// Where a point of the screen, in pixels, lies in the world.
    Vec3 FromScreen(Vec2 point) const;

    static constexpr auto Fields() { return ListFields(Field("height", &UiRoot::height_)); }

protected:
    void Created() override { Fit(); }
    void Frame() override { Fit(); }

private:
    void Fit();

    int height_ = 720;
};

}  // namespace engine
