#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Beside the shape of something drawn, see `Sight`: lets it vanish softly and come back. Its shadow stays; its shape
/// is out of sight at once.
class SeeThrough : public engine::Component {
public:
    /// Vanishes only right before the camera of a walk, or while it hides whom that one shows: a house is missed, a
    /// tree isn't.
    bool isHouse = false;
    /// What people bump into there.
    engine::Ref<engine::Object> solid;
    /// That it goes with.
    engine::Ref<SeeThrough> house;

    void Hide(bool hidden, bool atOnce = false);
    bool IsHidden() const { return isHidden_; }
    /// Those that are enabled.
    static const std::vector<SeeThrough*>& All();
    /// To which of them an obstacle belongs, if to any.
    static SeeThrough* Of(const engine::Object& obstacle);

protected:
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    /// By a part of the way.
    void Fade(float step);
    void MakeVeil(const engine::MeshRenderer& drawn);

    bool isHidden_ = false;
    float alpha_ = 1;
    /// Stands in for what is drawn while that is neither there nor gone.
    engine::Ref<engine::MeshRenderer> veil_;
};

}  // namespace game
