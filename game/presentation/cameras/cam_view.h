#pragma once

#include "engine/widgets/touch/touch_target.h"
#include "game/presentation/cameras/cam_control.h"

namespace game {

class ConversationPage;
class OrbitalCam;
struct TapMeaning;

/// Leads the camera through an adventure: it shows the player while they explore, and whom a script element names while
/// a goal is played. Touches that no widget takes come here: a drag turns the camera, a tap sends the player there or,
/// while touch tags are looked for, picks one. After a quiet while it tells that the player does nothing.
class CamView : public engine::Component, public engine::TouchTarget {
public:
    CamType camType = CamType::DEFAULT;
    engine::Ref<OrbitalCam> orbCam;
    engine::Ref<CamControl> camControl;
    /// Seconds without a touch.
    float idleTime = 8;

    void SetInfo(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type);
    /// From the screen's middle, in parts of its width and height. While a conversation's page is there, the face keeps
    /// to the middle of what that one leaves free.
    void SetFaceCameraPosition(engine::Vec2 center);

    /// Does what a tap there, in pixels, is meant to. While a talk has the camera it does nothing.
    void Tap(engine::Vec2 point);

    void OnClick() override;
    void OnDrag(engine::Vec2 delta) override;
    void OnDragEnd() override;
    void OnScroll(float steps) override;

    static constexpr auto Fields() { return ListFields(engine::Field("idleTime", &CamView::idleTime)); }

protected:
    void Start() override;
    void Frame() override;
    void Destroyed() override;

private:
    void OnEngage();
    void OnGoalChanged();
    void OnDisengage();
    void OnChangeFocus(const engine::Value& payload);
    void Show(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type);
    void OnAnyPress(engine::Object*, bool down);
    void ResetIdle();
    void CountIdle();
    void PlaceFace();

    void GoTo(engine::Vec3 place);
    void ShowTags(const TapMeaning& tap);
    void ShowTag(const std::string& id, engine::Vec3 place);

    std::shared_ptr<ActorVO> currentTarget_;
    CamType currentCamType_ = CamType::DEFAULT;
    float timer_ = 0;
    bool idleTriggered_ = false;
    bool isZooming_ = false;
    engine::Vec2 faceCenter_;
    engine::Ref<ConversationPage> page_;
};

}  // namespace game
