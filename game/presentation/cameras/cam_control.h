#pragma once

#include "game/adventure/records/payloads.h"

namespace game {

class CollisionPrevention;
class FaceCam;
class FaceLight;
class FirstPersonCam;
class FollowCam;
class OrbitalCam;
class SimpleCam;
class StationaryCam;

/// On the camera's rig: whom the camera follows, and which of the rigs beside it moves it. Rigs go on from where the
/// one before left the camera.
class CamControl : public engine::Component {
public:
    /// Where the last camera spot is.
    engine::Vec3 camPosition;
    engine::Quat camRotation;
    std::shared_ptr<ActorVO> actor;
    /// Seconds that a view must last before the camera moves for it: what a script passes through between two lines
    /// isn't shown.
    float patience = 0;

    engine::Ref<OrbitalCam> thirdPersonCam;
    engine::Ref<FirstPersonCam> firstPersonCam;
    engine::Ref<CollisionPrevention> collisionPrevention;
    engine::Ref<FaceCam> faceCam;
    engine::Ref<FollowCam> followCam;
    engine::Ref<SimpleCam> simpleCam;
    engine::Ref<StationaryCam> stationaryCam;
    engine::Ref<FaceLight> faceLight;

    /// The body that it follows; may be none.
    engine::Object* target() const { return actor ? actor->sceneObject.Get() : nullptr; }

    /// Finds the rigs and their light.
    void init();
    /// Without an actor it goes back to the orbit round the last one. Without a spot the last one holds.
    void Switch(const std::shared_ptr<ActorVO>& newActor, const engine::Object* spot, CamType type);
    /// Where a face shows: from the middle of the screen, in parts of its width and height. And how large, of its own
    /// size.
    void SetFaceCamPosition(engine::Vec2 position, float size = 1);

    /// Another number once the camera shows somebody or something else, or in another way.
    uint32_t ViewNumber() const { return views_; }
    CamType ViewType() const { return view_.type; }
    /// The view is too new for anything to move.
    bool IsWaiting() const;

    static constexpr auto Fields() { return ListFields(engine::Field("patience", &CamControl::patience)); }

protected:
    void Start() override { init(); }

private:
    struct View {
        engine::Ref<engine::Object> target;
        CamType type = CamType::DEFAULT;
        engine::Vec3 spot;
        bool operator==(const View&) const = default;
    };
    View view_;
    uint32_t views_ = 0;
    double viewSince_ = 0;
};

}  // namespace game
