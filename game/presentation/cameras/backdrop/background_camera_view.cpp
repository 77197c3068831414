/*
 * Draws what lies behind the scene, a color, an image or a skybox, and moves its camera along a
 * path. Events only say that something changed; the handlers read the values from the background
 * model. Frame fits the image to the view and places the camera by the model's camPosition, where
 * 0 is the start of the path and 1 its end, and values outside run on in a straight line.
 */
#include "game/presentation/cameras/backdrop/background_camera_view.h"

#include "engine/audio/audio_listener.h"
#include "engine/device/screen.h"
#include "game/core/events/dispatcher.h"

namespace game {

using engine::Bind;
using engine::Camera;
using engine::Log;
using engine::Object;
using engine::Vec3;

namespace {

/// Of the way to where the camera's sight ends.
constexpr float kBehindScene = 0.98f;

}  // namespace

void BackgroundCameraView::Start() {
    cam_ = Get<Camera>();
    // Without a camera no listener is added, so the path stays empty and Frame does nothing.
    if (!cam_) return Log::Error("Must be attached to a Camera object");
    if (const Camera* main = Camera::Main()) cam_->viewport = main->viewport;
    Destroy(Get<engine::AudioListener>());

    using Event = BackgroundSceneEvent;
    using View = BackgroundCameraView;
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(Event::MODEL_PATH_CHANGED, Bind<&View::OnPathChanged>(this));
    events.AddListener(Event::MODEL_BACKGOUND_COLOR_VISIBILITY_CHANGED, Bind<&View::OnColorVisibilityChanged>(this));
    events.AddListener(Event::MODEL_BACKGOUND_IMAGE_VISIBILITY_CHANGED, Bind<&View::OnImageVisibilityChanged>(this));
    events.AddListener(Event::MODEL_BACKGOUND_IMAGE_CHANGED, Bind<&View::OnImageChanged>(this));
    events.AddListener(Event::VIEW_DESTORY_BACKGROUND_OBJECTS, Bind<&View::OnDestroyObjects>(this));
    // The handlers run once by hand to take in what the model already holds. The image's
    // visibility comes first, because the color's handler chooses the clear mode by it and
    // BuildImage enables the renderer by it.
    OnImageVisibilityChanged();
    OnColorVisibilityChanged();
    OnImageChanged();
    OnPathChanged();
}

void BackgroundCameraView::OnPathChanged() {
    const BackgroundSceneModel& model = BackgroundSceneModel::Instance();
    SetPath(model.path(), model.camLoop);
}
void BackgroundCameraView::OnColorVisibilityChanged() {
    SetColorVisible(BackgroundSceneModel::Instance().showBackgroundColor());
}
void BackgroundCameraView::OnImageVisibilityChanged() {
    SetImageVisible(BackgroundSceneModel::Instance().showBackgroundImage());
}
void BackgroundCameraView::OnImageChanged() {
    const BackgroundSceneModel& model = BackgroundSceneModel::Instance();
    SetImage(model.backgroundImage(), model.backgroundImageTint, model.backgroundAspect);
}

// What lies behind

void BackgroundCameraView::SetImageVisible(bool visible) {
    imageVisible_ = visible;
    if (image_) image_->SetEnabled(visible);
    ChooseClear();
}

void BackgroundCameraView::SetColorVisible(bool visible) {
    if (!cam_) return;
    // Nothing is only a step on the way: it removes the old Color, which ChooseClear would
    // otherwise keep while the image is visible. It then becomes Skybox with an image and Color
    // without one.
    cam_->clear = visible ? Camera::Clear::Color : Camera::Clear::Nothing;
    if (!visible) ChooseClear();
}

void BackgroundCameraView::ChooseClear() {
    if (!cam_ || (imageVisible_ && cam_->clear == Camera::Clear::Color)) return;
    cam_->clear = imageVisible_ ? Camera::Clear::Skybox : Camera::Clear::Color;
}

void BackgroundCameraView::SetImage(std::shared_ptr<engine::Texture> image, const engine::Color& tint, float aspect) {
    if (!cam_) return;
    // An aspect of 0 means the image's own, or 1 when there is no image or it has no height.
    if (aspect == 0) aspect = image && image->Height() > 0 ? float(image->Width()) / float(image->Height()) : 1;
    const engine::Screen& screen = engine::Screen::Instance();
    // Compares the image's shape with the screen's: an aspect of 1.5 on a screen of 1600 by 800
    // gives 0.75.
    BuildImage(aspect * float(screen.Height()) / float(screen.Width()));
    if (image_->materials.empty()) return Log::Error("BG image object does not have a material?");
    image_->materials[0]->Set("texture", std::move(image));
    image_->materials[0]->Set("color", tint);
}

void BackgroundCameraView::BuildImage(float ratio) {
    if (!image_) {
        Object& holder = Object::New("Image", &object());
        holder.SetLayer(object().Layer());
        image_ = holder.Add<engine::MeshRenderer>();
    }
    // The shorter side is 1 and the other at least 1, so the image covers the view without being
    // stretched. A ratio of 0.75 gives a width of 1 and a height of 1.33, which reaches past the
    // top and bottom.
    const float width = std::max(ratio, 1.0f), height = ratio > 1 ? 1 : 1 / ratio;
    auto mesh = std::make_shared<engine::Mesh>();
    // The corners lie at a depth of 1, so the scale set by FitImage is also the distance from the
    // camera.
    mesh->positions = {{-width, -height, 1}, {-width, height, 1}, {width, -height, 1}, {width, height, 1}};
    mesh->normals.assign(4, -Vec3::Forward());
    mesh->uvs = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
    mesh->indices = {0, 1, 2, 2, 1, 3};
    mesh->parts = {{0, 6}};
    mesh->Changed();
    image_->mesh = std::move(mesh);
    auto material = std::make_shared<engine::Material>();
    material->shader = kImageShader;
    image_->materials = {std::move(material)};
    image_->castsShadow = image_->receivesShadow = false;
    image_->SetEnabled(imageVisible_);
    FitImage();
}

void BackgroundCameraView::FitImage() {
    // Slightly nearer than the far plane, which would otherwise cut the image off.
    const float distance = cam_->far * kBehindScene;
    // Half the height of the view at that distance, as the mesh reaches from -1 to 1. With an
    // angle of 90 degrees and a distance of 98 it is 98.
    const float height = std::tan(cam_->SeenAngle() / 2 * engine::kDegreesToRadians) * distance;
    image_->object().SetLocalScale({height * cam_->Aspect(), height, distance});
}

// The path

void BackgroundCameraView::SetPath(const BackgroundSceneModel::Path& path, bool loop) {
    path_.clear();
    crits_.clear();
    for (const auto& point : path)
        if (point) path_.push_back(point);
    if (path_.empty()) return;
    // Repeating the first point makes the way back a stretch like the others.
    if (loop) path_.push_back(path_.front());
    length_ = 0;
    for (size_t i = 0; i < path_.size(); ++i) {
        if (i > 0) length_ += Distance(path_[i - 1]->Position(), path_[i]->Position());
        // Holds the way up to each point, later divided by the whole length. Points at 0, 3 and 4
        // on a line give 0, 0.75 and 1.
        crits_.push_back(length_);
    }
    // All in one place: there is no way to go.
    if (length_ <= 0) path_.resize(1);
    for (float& crit : crits_) crit /= std::max(length_, 1e-6f);
    // Names the far end of the current stretch, so it starts at the second point.
    upperIndex_ = 1;
    Place(*path_.front());
}

void BackgroundCameraView::Frame() {
    // Done each frame, as the camera's angle and aspect can change.
    if (image_ && cam_) FitImage();
    // If a point no longer holds an object, the camera stays where it is.
    if (path_.empty() || !std::ranges::all_of(path_, [](const auto& point) { return bool(point); })) return;
    const float part = BackgroundSceneModel::Instance().camPosition;
    const size_t last = path_.size() - 1;
    // A single point has no neighbor to give a direction, so it is handled before the cases that
    // need two.
    if (last == 0)
        Place(*path_[0]);
    else if (part > 1)
        PlaceBeyond(*path_[last], *path_[last - 1], (part - 1) * length_);
    else if (part < 0)
        PlaceBeyond(*path_[0], *path_[1], -part * length_);
    else
        PlaceBetween(part);
}

void BackgroundCameraView::Place(const Object& point) {
    object().SetPosition(point.Position());
    object().SetRotation(point.Rotation());
}

// Goes on in the direction of the last stretch and leaves the rotation as it was. On a path of
// length 4, a part of 1.25 lies 1 unit past the end.
void BackgroundCameraView::PlaceBeyond(const Object& end, const Object& inner, float way) {
    object().SetPosition(end.Position() + (end.Position() - inner.Position()).Normalized() * way);
}

// Starts from the stretch found last time and steps forward or back from there. The index stays
// between 1 and the last point, so the point before it exists. With marks at 0, 0.75 and 1, a part
// of 0.9 picks the second stretch and lies 0.15 / 0.25 = 0.6 along it.
void BackgroundCameraView::PlaceBetween(float part) {
    while (part >= crits_[upperIndex_] && upperIndex_ + 1 < path_.size()) ++upperIndex_;
    while (upperIndex_ > 1 && part < crits_[upperIndex_ - 1]) --upperIndex_;
    const Object &from = *path_[upperIndex_ - 1], &to = *path_[upperIndex_];
    const float begin = crits_[upperIndex_ - 1], way = crits_[upperIndex_] - begin;
    // Two points in one place leave no way between them; the camera then takes the second.
    const float along = way > 0 ? (part - begin) / way : 1;
    object().SetPosition(Lerp(from.Position(), to.Position(), along));
    object().SetRotation(Slerp(from.Rotation(), to.Rotation(), along));
}

}  // namespace game
