#pragma once

#include "engine/render/camera.h"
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
    /// The rigs' fields of view are for a picture of this width by height: what it shows is in a narrower one, too.
    float leastAspect = 0;
    /// While people talk, shadows are drawn so far from the camera, in metres: near ones are seen from near.
    float shadowsInTalk = INFINITY;
    /// The field of view for the face that is shown, and for what a rig without one of its own shows next; 0 when
    /// another rig has chosen.
    float ofFace = 0;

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

    /// Finds the rigs, their light and their camera.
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

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("patience", &CamControl::patience), Field("leastAspect", &CamControl::leastAspect),
                          Field("shadowsInTalk", &CamControl::shadowsInTalk));
    }

protected:
    void Start() override { init(); }
    void LateFrame() override;

private:
    bool IsTalk() const;

    struct View {
        engine::Ref<engine::Object> target;
        CamType type = CamType::DEFAULT;
        engine::Vec3 spot;
        bool operator==(const View&) const = default;
    };
    engine::Ref<engine::Camera> cam_;
    View view_;
    uint32_t views_ = 0;
    double viewSince_ = 0;
};

}  // namespace game
