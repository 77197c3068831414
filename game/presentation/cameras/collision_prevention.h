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

    /// How far along the ray the camera could be, up to this. Posts don't count, nor what can be seen through.
    float Room(const engine::Ray& ray, float wanted) const { return FreeAlong(ray, wanted, true); }

    static constexpr auto Fields() {
        return ListFields(engine::Field("speed", &CollisionPrevention::speed));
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
