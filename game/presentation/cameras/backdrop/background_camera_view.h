#pragma once

#include "engine/render/camera.h"
#include "engine/render/mesh.h"
#include "game/presentation/cameras/backdrop/background_scene_model.h"

namespace game {

/// On the background's camera: shows what `BackgroundSceneModel` has, and glides along its path.
class BackgroundCameraView : public engine::Component {
public:
    /// The shader that the picture's material names.
    static constexpr std::string_view kImageShader = "TARN/Lumbra/BackgroundImage";

    void SetPath(const BackgroundSceneModel::Path& path, bool loop);
    /// It covers the screen in its own shape; an aspect of 0 takes the picture's.
    void SetImage(std::shared_ptr<engine::Texture> image, const engine::Color& tint, float aspect);
    void SetImageVisible(bool visible);
    void SetColorVisible(bool visible);

protected:
    void Start() override;
    void Frame() override;

private:
    void OnPathChanged();
    void OnColorVisibilityChanged();
    void OnImageVisibilityChanged();
    void OnImageChanged();
    void OnDestroyObjects() { Destroy(&object()); }

    void ChooseClear();
    void BuildImage(float ratio);
    /// The picture fills what the camera sees, behind all else.
    void FitImage();
    void Place(const engine::Object& point);
    void PlaceBetween(float part);
    void PlaceBeyond(const engine::Object& end, const engine::Object& inner, float way);

    engine::Ref<engine::Camera> cam_;
    engine::Ref<engine::MeshRenderer> image_;
    bool imageVisible_ = false;
    BackgroundSceneModel::Path path_;
    /// How far each point of the path is, 0..1.
    std::vector<float> crits_;
    /// The point that ends the stretch where the camera is.
    size_t upperIndex_ = 1;
    float length_ = 0;
};

}  // namespace game
