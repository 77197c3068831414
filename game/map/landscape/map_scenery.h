#pragma once

#include "engine/widgets/widget.h"

/// What the scenery of a map in three dimensions does by itself. Types that begin with a small letter are named as
/// scenes name them.
namespace engine {
class Animator;
class Label;
class MeshRenderer;
}  // namespace engine

namespace game {

/// Keeps its object between bounds, in the world. `x` of each pair is the lower one.
class mapcameralimitdolly : public engine::Component {
public:
    bool limitX = false, limitY = false, limitZ = false;
    engine::Vec2 xLimits, yLimits, zLimits;

    static constexpr auto Fields() {
        using Limit = mapcameralimitdolly;
        return ListFields(engine::Field("limitX", &Limit::limitX), engine::Field("limitY", &Limit::limitY),
                          engine::Field("limitZ", &Limit::limitZ), engine::Field("xLimits", &Limit::xLimits),
                          engine::Field("yLimits", &Limit::yLimits), engine::Field("zLimits", &Limit::zLimits));
    }

protected:
    void LateFrame() override;
};

/// Moves a background towards `endPos` while the map goes from one of its bounds to the other.
class MapBackgroundVertScroll : public engine::Component {
public:
    /// With a `mapcameralimitdolly`.
    engine::Ref<engine::Object> mapParent;
    engine::Vec3 endPos;
    float endPosAt = 1;

    static constexpr auto Fields() {
        return ListFields(engine::Field("mapParent", &MapBackgroundVertScroll::mapParent),
                          engine::Field("endPos", &MapBackgroundVertScroll::endPos),
                          engine::Field("endPosAt", &MapBackgroundVertScroll::endPosAt));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    engine::Vec3 startPos_;
    engine::Ref<mapcameralimitdolly> mapCamLimitDolly_;
};

/// Hides objects while its own one is beyond the bounds along z.
class MapCullObjectsByDepth : public engine::Component {
public:
    engine::Vec2 zCullBoundaries;
    std::vector<engine::Ref<engine::Object>> cullObjects;
    bool cullOn = false;
    /// Logs where it is, in each frame.
    bool debugPos = false;

    static constexpr auto Fields() {
        using Cull = MapCullObjectsByDepth;
        return ListFields(engine::Field("zCullBoundaries", &Cull::zCullBoundaries),
                          engine::Field("cullObjects", &Cull::cullObjects), engine::Field("cullOn", &Cull::cullOn),
                          engine::Field("debugPos", &Cull::debugPos));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    bool isCulling_ = false;
};

/// Lets the animators below it pop up one after another, in any order, once `popupDecor` is set.
class MapDecorPopup : public engine::Component {
public:
    /// Seconds until the last one.
    float duration = 1;
    bool popupDecor = false;

    static constexpr auto Fields() {
        return ListFields(engine::Field("duration", &MapDecorPopup::duration),
                          engine::Field("popupDecor", &MapDecorPopup::popupDecor));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    engine::Routine PopUp();

    std::vector<engine::Ref<engine::Animator>> animators_;
    std::vector<float> delays_;
    bool isWorking_ = false;
};

/// Draws the widgets of its object in their order: earlier ones over later ones.
class MapWidgetSetChildDepth : public engine::Component {
public:
    void SetTextureDepth();

protected:
    void Start() override { SetTextureDepth(); }
};

/// Drifts to the left and comes back from the right. It waits while a page lies over it, so that the picture can stay
/// as it is.
class mapcloudscroll : public engine::Component {
public:
    float scrollSpeed = 1;
    /// The left and the right end, below its parent.
    engine::Vec2 resetBounds;
    /// Other than 1, all clouds beside this one go so much faster.
    float scrollMultiplier = 1;

    void ChangeAllCloudSpeeds();

    static constexpr auto Fields() {
        return ListFields(engine::Field("scrollSpeed", &mapcloudscroll::scrollSpeed),
                          engine::Field("resetBounds", &mapcloudscroll::resetBounds),
                          engine::Field("scrollMultiplier", &mapcloudscroll::scrollMultiplier));
    }

protected:
    void Start() override;
    void Frame() override;
};

/// Lets the light of its surface come and go.
class mapcomingsoonlight : public engine::Component {
public:
    engine::Color fullDark = engine::Color::Hex(0x000000);
    engine::Color fullBright = engine::Color::Hex(0xFFFFFF);
    /// From the one to the other, in seconds.
    float cycleTime = 1;
    bool isCycling = true;

    static constexpr auto Fields() {
        using Light = mapcomingsoonlight;
        return ListFields(engine::Field("fullDark", &Light::fullDark), engine::Field("fullBright", &Light::fullBright),
                          engine::Field("cycleTime", &Light::cycleTime), engine::Field("isCycling", &Light::isCycling));
    }

protected:
    void Frame() override;
};

/// Turns to the camera, about the chosen axes, while it is before it.
class mapiconlookatcam : public engine::Component {
public:
    /// None takes the map's camera.
    engine::Ref<engine::Object> cam;
    float minDistance = 0.01f;
    bool lookXAxis = false, lookYAxis = true, lookZAxis = false;

    static constexpr auto Fields() {
        using Icon = mapiconlookatcam;
        return ListFields(engine::Field("cam", &Icon::cam), engine::Field("minDistance", &Icon::minDistance),
                          engine::Field("lookXAxis", &Icon::lookXAxis), engine::Field("lookYAxis", &Icon::lookYAxis),
                          engine::Field("lookZAxis", &Icon::lookZAxis));
    }

protected:
    void Start() override;
    void Frame() override;
};

/// Moves, shrinks or fades a widget by its distance from the map's camera. Each change begins at its start distance and
/// takes the end distance from there on.
class mapwidgetdistanceoffset : public engine::Component {
public:
    bool transformOut = false, scaleOut = false, fadeOut = false;
    engine::Vec3 transAmount;
    float startTransAt = 1, endTransAt = 1.1f;
    float startScaleAt = 1, endScaleAt = 2;
    float startFadeAt = 0.5f, endFadeAt = 1;

    void Init();
    void TransformMe(float distance);
    void ScaleMe(float distance);
    void FadeMe(float distance);
    void SetColor(const engine::Color& color);

    static constexpr auto Fields() {
        using engine::Field;
        using Offset = mapwidgetdistanceoffset;
        return ListFields(Field("transformOut", &Offset::transformOut), Field("scaleOut", &Offset::scaleOut),
                          Field("fadeOut", &Offset::fadeOut), Field("transAmount", &Offset::transAmount),
                          Field("startTransAt", &Offset::startTransAt), Field("endTransAt", &Offset::endTransAt),
                          Field("startScaleAt", &Offset::startScaleAt), Field("endScaleAt", &Offset::endScaleAt),
                          Field("startFadeAt", &Offset::startFadeAt), Field("endFadeAt", &Offset::endFadeAt));
    }

protected:
    void Start() override { Init(); }
    void LateFrame() override;

private:
    engine::Vec3 firstPosition_, targetPosition_, firstScale_;
    engine::Ref<engine::Widget> widget_;
    engine::Color firstColor_;
    engine::Ref<engine::Object> camera_;
};

}  // namespace game
