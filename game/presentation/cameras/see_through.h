#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Below something that is drawn, beside its shape: lets it vanish softly and come back. Its shadow stays.
class SeeThrough : public engine::Component {
public:
    void Hide(bool hidden) { isHidden_ = hidden; }

protected:
    void Frame() override;

private:
    void MakeVeil(const engine::MeshRenderer& drawn);

    bool isHidden_ = false;
    float alpha_ = 1;
    /// Stands in for what is drawn while that is neither there nor gone.
    engine::Ref<engine::MeshRenderer> veil_;
};

}  // namespace game
