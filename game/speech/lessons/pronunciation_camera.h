#pragma once

#include "engine/render/camera.h"
#include "game/presentation/cameras/face_light.h"

namespace game::pronunciation {

/// The lesson's camera: shows the head of whoever speaks, or was named by "FOCUS_ACTOR", where the screen has its place
/// for it, see `Face`, in the light below it. It stays where it is while that can't be done.
class PronunciationCamera : public engine::Component {
protected:
    void Created() override;
    void Start() override { light_ = object().GetBelow<FaceLight>(); }
    void LateFrame() override;

private:
    void OnFocus(const std::string& id) { target_ = id; }
    void Show(engine::Object& body);

    engine::Ref<engine::Camera> cam_;
    engine::Ref<FaceLight> light_;
    std::string target_;
    bool threwException_ = false;
};

}  // namespace game::pronunciation
