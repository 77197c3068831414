#pragma once

#include "engine/render/camera.h"
#include "game/adventure/records/actor_vo.h"

namespace game {

/// Keeps walls from coming between the player's head and the camera that circles them: pulls it in front of them.
class CollisionPrevention : public engine::Component {
public:
    /// After all that moves the camera and whom it follows.
    static constexpr int kLateOrder = 10;

    /// How fast the camera goes in, in metres a second; out it takes twice the time. It then sees walls coming, so that
    /// it needn't jump before them, and lets posts pass. 0 takes it where there is room at once.
    float speed = 0;

    // What follows counts with a `speed` only, in metres where nothing else is said.
    /// What is thinner on both sides doesn't hide who walks past, if the camera is so far from it.
    float post = 0, roomBehindPost = 0;
    /// The point beside the head comes nearer to it until the camera has this part of the room that it has behind the
    /// head; and it goes out again so fast, in metres a second.
    float enough = 0, speedAside = 0;
    /// Between the view and a wall beside it. A wall right beside the camera would stand large in the picture, and so
    /// would one that begins a little ahead, which needs more room for each metre.
    float roomAside = 0, roomBeside = 0, roomByMetre = 0;
    /// What `PlaceParts` names would hang into the picture from right before the camera.
    float roomBeforeStop = 0;
    /// While the view turns it looks where it will be in so many seconds. A wall that is so many degrees away may stand
    /// nearer by this much for each.
    float foresight = 0, roomByAngle = 0;

    /// How far along the ray the camera could be, up to this. Posts don't count, nor what can be seen through.
    float Room(const engine::Ray& ray, float wanted) const { return FreeAlong(ray, wanted, true); }

    static constexpr auto Fields() {
        using engine::Field;
        using Self = CollisionPrevention;
        return ListFields(Field("speed", &Self::speed), Field("post", &Self::post),
                          Field("roomBehindPost", &Self::roomBehindPost), Field("enough", &Self::enough),
                          Field("speedAside", &Self::speedAside), Field("roomAside", &Self::roomAside),
                          Field("roomBeside", &Self::roomBeside), Field("roomByMetre", &Self::roomByMetre),
                          Field("roomBeforeStop", &Self::roomBeforeStop), Field("foresight", &Self::foresight),
                          Field("roomByAngle", &Self::roomByAngle));
    }

protected:
    void Start() override;
    void Enabled() override;
    void LateFrame() override;

private:
    /// The head; with a `speed` it is the point beside it that the view turns round, so that the player doesn't hide
    /// what lies ahead when the camera comes near.
    engine::Vec3 Head(const engine::Object& body);
    /// How far from the head the camera may be.
    float FreeDistance(engine::Vec3 head, float wanted) const;
    float FreeAlong(const engine::Ray& ray, float wanted, bool pastPosts) const;
    bool IsPost(const engine::Ray& ray, float distance) const;
    /// With the point that the view turns round, and the head.
    void KeepOffWalls(engine::Vec3 center, engine::Vec3 head);
    /// How far it is best to be, with what the view turns to in mind.
    float RoomAhead(engine::Vec3 head, engine::Vec3 way);

    engine::Ref<engine::Camera> cam_;
    /// The player, whoever is followed later.
    std::shared_ptr<ActorVO> player_;
    float distance_ = INFINITY;
    /// From the head to that point.
    float aside_ = INFINITY;
    /// To the right, from a wall beside the camera.
    float push_ = 0;
    engine::Vec3 last_;
    /// Of the view, in degrees.
    float heading_ = 0;
};

}  // namespace game
