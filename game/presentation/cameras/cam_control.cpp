/*
 * Chooses which camera rig is enabled for an actor and a view type. `Switch()` stores actor and
 * spot, counts the view if it differs from the last, and then turns rigs off and on. The time of
 * that change drives `IsWaiting()`, during which the shadow distance is left alone.
 */
#include "game/presentation/cameras/cam_control.h"

#include "engine/core/clock.h"
#include "engine/physics/collider.h"
#include "game/presentation/cameras/collision_prevention.h"
#include "game/presentation/cameras/face_light.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/first_person_cam.h"
#include "game/presentation/cameras/rigs/follow_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/rigs/simple_cam.h"
#include "game/presentation/cameras/rigs/stationary_cam.h"

namespace game {

using engine::Object;

namespace {

constexpr float kFaceInCapsule = 0.8f, kFaceHeight = 1.63f;

// A capsule 2 high on a body of scale 1 gives 1.6; a body without a capsule gets the fixed height.
float LookHeight(const Object& body) {
    const auto* capsule = body.Get<engine::CapsuleCollider>();
    return capsule ? body.LocalScale().y * capsule->height * kFaceInCapsule : kFaceHeight;
}

}  // namespace

// Rigs that aren't there stay null, which the code below allows for. It may run more than once, as
// `CamView` calls it too.
void CamControl::init() {
    thirdPersonCam = Get<OrbitalCam>();
    firstPersonCam = Get<FirstPersonCam>();
    collisionPrevention = Get<CollisionPrevention>();
    faceCam = Get<FaceCam>();
    followCam = Get<FollowCam>();
    simpleCam = Get<SimpleCam>();
    stationaryCam = Get<StationaryCam>();
    faceLight = object().GetBelow<FaceLight>();
    cam_ = object().GetBelow<engine::Camera>();
    if (cam_) cam_->leastAspect = leastAspect;
}

void CamControl::Switch(const std::shared_ptr<ActorVO>& newActor, const Object* spot, CamType type) {
    if (spot) {
        camPosition = spot->Position();
        camRotation = spot->Rotation();
    }
    const auto turnOff = [](std::initializer_list<engine::Component*> rigs) {
        for (engine::Component* rig : rigs)
            if (rig) rig->SetEnabled(false);
    };
    const auto turnOn = [](engine::Component* rig) {
        if (rig) rig->SetEnabled(true);
    };
    if (newActor) {
        // Without a new actor these two are left as they are, so an orbit that is on goes on
        // without a break.
        turnOff({collisionPrevention.Get(), thirdPersonCam.Get()});
        actor = newActor;
    }
    const View view{target(), newActor ? type : CamType::DEFAULT, camPosition};
    // Only target, type and spot position make a view; another rotation alone doesn't count as a
    // new one.
    if (view != view_) {
        ++views_;
        viewSince_ = engine::Clock::Instance().GameTime();
    }
    // `IsTalk()` reads this, so it must be set before the light is.
    view_ = view;
    turnOff({faceCam.Get(), followCam.Get(), firstPersonCam.Get(), simpleCam.Get(), stationaryCam.Get()});

    if (faceLight) faceLight->Show(IsTalk() ? target() : nullptr);

    // The object and follow rigs keep the angle of the face shown before them. The face rig sets
    // its own below.
    if (view.type != CamType::OBJECT && view.type != CamType::FOLLOW) ofFace = 0;
    switch (view.type) {
        case CamType::DEFAULT:
            turnOn(collisionPrevention.Get());
            turnOn(thirdPersonCam.Get());
            break;
        case CamType::FACE:
            turnOn(faceCam.Get());
            if (Object* body = target(); body && faceCam) {
                faceCam->LookAt(*body, {0, LookHeight(*body), 0});
                if (faceCam->lookAtTarget) ofFace = faceCam->lookAtTarget->FOV;
            }
            break;
        case CamType::OBJECT: turnOn(firstPersonCam.Get()); break;
        case CamType::FOLLOW: turnOn(followCam.Get()); break;
        case CamType::SIMPLE: turnOn(simpleCam.Get()); break;
        case CamType::STATIONARY: turnOn(stationaryCam.Get()); break;
    }
}

void CamControl::LateFrame() {
    if (cam_ && !IsWaiting()) cam_->shadowDistance = IsTalk() ? shadowsInTalk : INFINITY;
}

bool CamControl::IsTalk() const {
    return view_.type == CamType::FACE || view_.type == CamType::SIMPLE || view_.type == CamType::STATIONARY;
}

bool CamControl::IsWaiting() const {
    // Each new view starts the time again: with a patience of 0.3, one from second 10 waits until
    // 10.3. Before the first change, and with a patience of 0, nothing waits.
    return views_ > 0 && engine::Clock::Instance().GameTime() < viewSince_ + patience;
}

void CamControl::SetFaceCamPosition(engine::Vec2 position, float size) {
    if (!faceCam) return;
    faceCam->faceScreenPosition = position;
    faceCam->faceSize = size;
}

}  // namespace game
