/*
 * Builds a scene from a place's name, then marks what the art contracts in it name. `Open`
 * registers the source that answers to "place:" names and loads the scene, whose "Builder" object
 * carries the rules and this view. `Start` then gives the main camera its two ways to move, checks
 * the rules, and makes the texts and one mesh of all marks. From then on `Frame` flies between the
 * cameras found, and `LateFrame` keeps the texts turned to the viewer.
 */
#include "game/devtools/places/place_view.h"

#include "engine/core/format.h"
#include "engine/device/input.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/widgets/label.h"
#include "engine/widgets/panel.h"
#include "game/devtools/places/fly_camera.h"
#include "game/presentation/cameras/rigs/bezier_cam.h"
#include "game/spots/art_code_rules.h"
#include "game/spots/art_labels.h"
#include "game/spots/gizmos.h"

namespace game {

using engine::Object;
using engine::Vec3;

namespace {

// Keeps these scenes apart from others: a name without it gets no answer from `SceneOf`.
constexpr char kScene[] = "place:";

std::optional<std::string> SceneOf(const std::string& name) {
    if (!name.starts_with(kScene)) return std::nullopt;
    // The array's size counts the closing zero, hence the 1: "place:park" leaves "park", which is
    // put in for {0} twice. Doubled braces stand for single ones in the format.
    const std::string place = name.substr(std::size(kScene) - 1);
    return engine::Format(R"({{"objects": [{{"template": "levels/parts/{0}"}}, {{"name": "Builder", "components": [
        {{"type": "ArtCodeRules", "rules": "course/rules/{0}"}}, {{"type": "PlaceView"}}]}}]}})",
                          place);
}

// Picks the mark by label. A teleporter's source without a box collider gets the standard mark, as
// do labels not named here.
void Mark(Object& spot, const std::string& label) {
    if (label == ArtLabels::ActorPosition || label == ArtLabels::Conversable)
        spot.Add<GizmoHuman>();
    else if (label == ArtLabels::TeleporterSource && spot.Get<engine::BoxCollider>())
        spot.Add<GizmoTeleportSource>();
    else if (label == ArtLabels::Vocab || label == ArtLabels::Touchtag || label == ArtLabels::Boundaries)
        spot.Add<GizmoLabel>();
    else
        spot.Add<GizmoStandard>();
}

}  // namespace

void PlaceView::Open(const std::string& place) {
    static const auto source = engine::World::Source::Of(SceneOf);
    engine::World& world = engine::World::Instance();
    // Taken out before it is added, so that opening several places in turn doesn't pile the same
    // source up.
    world.RemoveSource(source);
    world.AddSource(source);
    world.LoadSingle(kScene + place).Drop();
}

void PlaceView::Start() {
    if (engine::Camera* camera = engine::Camera::Main()) {
        camera->object().Add<FlyCamera>();
        // `Frame` looks for this on the camera and does nothing without it.
        auto& flight = camera->object().Add<BezierCam>();
        // Places are small.
        flight.PullAwaySpeed = 1;
        flight.MoveSpeed = 0.7f;
    }
    if (ArtCodeRules* rules = ArtCodeRules::GetInstance()) rules->CheckRules();

    Object& texts = Object::New("Names", &object());
    texts.Add<engine::Panel>();
    for (const ArtCodeContract* contract : engine::World::Instance().FindAll<ArtCodeContract>()) {
        Object& spot = contract->object();
        // A spot that brings a gizmo of its own keeps it.
        if (!spot.Get<GizmoBase>()) Mark(spot, contract->label);
        if (contract->label == ArtLabels::GoalCameraPosition || contract->label == CommonArtLabels::Waypoint)
            cameras_.push_back(spot);
        Object& name = Object::New("Name", &texts);
        // Above the head of a human mark, close over the others. This needs the mark to be there
        // already, so it comes after `Mark`.
        name.SetPosition(spot.Position() + Vec3::Up() * (spot.Get<GizmoHuman>() ? 2.1f : 0.4f));
        name.SetLocalScale(Vec3::One() * 0.006f);
        auto& label = name.Add<engine::Label>();
        label.SetText(contract->label + "\n" + contract->id);
        label.SetFontSize(14);
        label.SetOverflow(engine::TextOverflow::Resize);
        label.SetAlignment(engine::TextAlignment::Center);
        label.SetColor(engine::Color::Hex(0x17324D));
        names_.push_back(name);
    }
    // Drawn once, after all spots have their marks, into one shared mesh. A gizmo that is switched
    // on or moved later doesn't change it.
    GizmoCanvas canvas;
    for (GizmoBase* gizmo : engine::World::Instance().FindAll<GizmoBase>())
        if (gizmo->IsOn()) gizmo->Draw(canvas);
    auto& marks = Object::New("Marks", &object()).Add<engine::MeshRenderer>();
    marks.mesh = std::make_shared<engine::Mesh>(std::move(canvas.mesh));
    marks.castsShadow = false;
    auto material = std::make_shared<engine::Material>();
    material->queue = engine::Material::kTransparent;
    marks.materials = {material};
}

void PlaceView::Frame() {
    const engine::Camera* camera = engine::Camera::Main();
    auto* flight = camera ? camera->Get<BezierCam>() : nullptr;
    if (!flight || cameras_.empty() || !engine::Input::Instance().WentDown(engine::Key::Space)) return;
    // Goes round in the order in which the spots were found: with three cameras 0, 1, 2, then 0
    // again. A spot that is gone by now uses up its turn without a flight.
    if (const Object* spot = cameras_[next_++ % cameras_.size()].Get()) flight->MoveToWaypoint(*spot);
}

// Copies the camera's rotation to the names after the frame's movement, so they stay upright and
// readable from wherever it has flown.
void PlaceView::LateFrame() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    for (const auto& name : names_)
        if (name) name->SetRotation(camera->object().Rotation());
}

}  // namespace game
