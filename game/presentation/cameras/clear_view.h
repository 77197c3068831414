#pragma once

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "game/presentation/cameras/cam_control.h"

namespace game {

class SeeThrough;

/// On the camera's rig: what would fill the picture before whom the camera shows isn't drawn. Those are people right
/// beside the camera, and things that can be seen through.
class ClearView : public engine::Component {
public:
    /// After all that moves the camera.
    static constexpr int kLateOrder = 15;
    // Metres from the camera to the middle of who isn't drawn: on a walk, and in a talk, where they would only be a
    // shape at the picture's edge; and the same in a talk face to face.
    float besideWalk = 0, besideTalk = 0, besideFace = 0;
    /// So far may they be on a walk whose head is lower in the picture than `low`, in a part of its height: they would
    /// only pass as hair and a backpack.
    float cutWalk = 0, low = 0;
    /// So far may they be in a talk whom the picture's edge would cut, in a part of its width.
    float cutTalk = 0, edge = 0;
    /// Between a wall and the player there is so little room that their head would fill the picture.
    float inFace = 0;

    /// Of `kAcross` times `kUp` points in the picture: a thing that covers so many is in the way. What covers as many
    /// as the second would be a veil while it vanishes softly: it goes at once.
    float many = INFINITY, veil = INFINITY;
    /// What is so near to the camera counts twice.
    float rightBefore = 0;
    /// A house vanishes for what it covers only on a walk, and so near. Others are looked at: what they cover counts by
    /// this part.
    float houseBefore = 0, ofHouse = 0;
    /// So near, a lantern's post or a trunk would be a strip across the picture.
    float strip = 0;
    /// What is right beside who is shown stays, unless it hides them.
    float roomBefore = 0;

    static constexpr int kAcross = 16, kUp = 4;

    /// Whether this person isn't drawn now.
    static bool LeavesOut(const engine::Object& body);

    static constexpr auto Fields() {
        using engine::Field;
        using View = ClearView;
        return ListFields(Field("besideWalk", &View::besideWalk), Field("besideTalk", &View::besideTalk),
                          Field("besideFace", &View::besideFace), Field("cutWalk", &View::cutWalk),
                          Field("low", &View::low), Field("cutTalk", &View::cutTalk), Field("edge", &View::edge),
                          Field("inFace", &View::inFace), Field("many", &View::many), Field("veil", &View::veil),
                          Field("rightBefore", &View::rightBefore), Field("houseBefore", &View::houseBefore),
                          Field("ofHouse", &View::ofHouse), Field("strip", &View::strip),
                          Field("roomBefore", &View::roomBefore));
    }

protected:
    void Start() override;
    void LateFrame() override;
    void Disabled() override;

private:
    bool IsLeftOut(const engine::Object& body) const;
    bool IsBeside(const engine::Object& body) const;
    /// Whom a walk shows, when the camera had to come too near.
    bool IsInFace(const engine::Object& shown) const;
    void HidePeople();
    void ShowPeople();
    /// Between its left and its right edge.
    bool IsInPicture(engine::Vec3 point) const;
    void HideThings();

    engine::Ref<CamControl> control_;
    engine::Ref<engine::Camera> cam_;
    std::vector<engine::Ref<engine::Object>> people_;
    std::vector<engine::Ref<engine::MeshRenderer>> notDrawn_;
    std::vector<engine::Ref<SeeThrough>> things_;
    engine::Vec3 eye_;
    int frame_ = 0;
};

}  // namespace game
