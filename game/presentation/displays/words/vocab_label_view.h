#pragma once

#include "engine/scene/object.h"

namespace engine {
class Camera;
}

namespace game {

/// On a thing's place in the scene: the thing can be labelled with its word. It knows how far the camera is, and
/// whether something stands between.
class VocabLabelView : public engine::Component {
public:
    /// Of the word.
    std::string id;
    // In metres. What is nearer to the place than the second is the thing itself, and hides nothing.
    float maxDistance = 10;
    float insideObjectsDistance = 0.25f;

    /// Takes the main camera.
    void init();
    // As they are in this frame. Without a camera the thing is near and in sight; beyond `maxDistance` nobody looks
    // whether it is hidden. One that itself has vanished before the camera counts as hidden.
    float distance();
    bool occluded();

protected:
    void Start() override;

private:
    void OnReady();
    void ReadSettings();
    void Measure();

    engine::Ref<engine::Camera> cam_;
    float distance_ = 0;
    bool occluded_ = false;
    uint64_t prevFrameCount_ = 0;
};

}  // namespace game
