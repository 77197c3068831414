#include "game/presentation/cameras/cam_view.h"

#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "engine/device/screen.h"
#include "engine/physics/physics.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_view.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/menus/manager_model.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/seen_along.h"
#include "game/presentation/conversation/conversation_page.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

constexpr float kTapReach = 100, kSkyDistance = 1000;
/// On a screen that is narrower for its height, the open bag has no room for a face beside it, only above.
constexpr float kRoomBesideBag = 1.7f;
constexpr engine::Vec2 kAboveBag{0.05f, 0.255f};
constexpr float kSizeAboveBag = 0.75f;
/// The bag with its margin, and half a head with hair, in heights of the screen.
constexpr float kBagWidth = 1.085f, kHalfHead = 0.19f;
constexpr const char* kZoom = "Camera Zoom";
constexpr std::string_view kTagId = "runtime.touchtag.id", kTagPlace = "runtime.touchtag.3dpos",
                           kTagSeen = "runtime.touchtag.first";

/// Past what has vanished before the camera, where a point lies in the room of such a thing.
engine::Vec3 BehindHidden(engine::Vec3 point, engine::Vec3 way) {
    // Tags reach a little further than their things.
    constexpr float kMargin = 0.6f, kStep = 0.25f;
    const auto isHidden = [&](const SeeThrough* thing) {
        auto* shape = thing->Get<engine::Collider>();
        if (!shape || !thing->IsHidden()) return false;
        const engine::Bounds room = shape->WorldBounds();
        const engine::Vec3 margin = engine::Vec3::One() * kMargin, low = room.min - margin, high = room.max + margin;
        return point.x > low.x && point.y > low.y && point.z > low.z && point.x < high.x && point.y < high.y &&
               point.z < high.z;
    };
    while (std::ranges::any_of(SeeThrough::All(), isHidden)) point += way * kStep;
    return point;
}

/// What the player sees there: a trunk right beside the camera, or the corner of a box round a thing, stops no tap on
/// the ground behind.
std::optional<engine::RayHit> SeenAlong(const engine::Ray& ray, bool isPastPeople = false) {
    const auto isUnseen = [&](const engine::RayHit& hit) {
        constexpr float kLevel = 0.7f;
        const engine::Object& met = hit.collider->object();
        if (isPastPeople && met.GetAbove<ActorView>()) return true;
        // One stands on level ground that isn't drawn, but not on the box round a swing.
        return (hit.normal.y < kLevel || SeeThrough::Of(met)) && (IsAir(ray, met) || SeeThrough::IsGone(met));
    };
    const auto hits =
        engine::Physics::Instance().RaycastAll(ray, kTapReach, kInSight, engine::Physics::Triggers::Ignore);
    const auto seen = std::ranges::find_if_not(hits, isUnseen);
    return seen == hits.end() ? std::nullopt : std::optional(*seen);
}

/// The thing put there by a script that a tap is meant for, if any. Taps go through what lies about, to the ground far
/// behind it. People's hulls are wider than they are: who taps a thing beside somebody means the thing.
const ScriptItemView* ThingAlong(const engine::Ray& ray) {
    const auto behind = SeenAlong(ray, true);
    const auto things = engine::World::Instance().FindAll<ScriptItemView>();
    const auto meant = std::ranges::find_if(things, [&](const ScriptItemView* thing) {
        return thing->IsMeant(ray, behind ? behind->distance : kTapReach);
    });
    return meant == things.end() ? nullptr : *meant;
}

/// What of the place is seen there, and how far away: the shapes round things reach over each other.
std::pair<const engine::Object*, float> PartSeenAlong(const engine::Ray& ray) {
    std::pair<const engine::Object*, float> seen{nullptr, kTapReach};
    const auto* tag = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::Touchtag);
    const engine::Object* place = tag ? tag->object().Parent() : nullptr;
    if (!place) return seen;
    for (engine::Object* part : place->Children()) {
        const auto* veil = part->GetBelow<SeeThrough>();
        if (veil && veil->IsHidden()) continue;
        if (const auto distance = SeenAt(ray, *part); distance && *distance < seen.second) seen = {part, *distance};
    }
    return seen;
}

/// The word that a tap on it gives: "tree_2" is a tree, and so is "backdrop_tree" beyond the place's edge. Empty when
/// there is none.
std::string WordOf(const engine::Object& part) {
    constexpr std::string_view kFar = "backdrop_";
    std::string_view kind = part.Name();
    if (kind.starts_with(kFar)) kind.remove_prefix(kFar.size());
    kind = kind.substr(0, kind.find_last_not_of("0123456789_") + 1);
    const auto* tag = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::Touchtag, kind);
    return tag ? tag->id : "";
}

const engine::Object* FindSpot(const std::string& id) {
    if (id.empty()) return nullptr;
    if (const auto* found = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::GoalCameraPosition, id))
        return &found->object();
    Log::Warning("Could not find ArtCodeContract goal camera position for {}", id);
    return nullptr;
}

}  // namespace

void CamView::Start() {
    camControl = Get<CamControl>();
    if (camControl) camControl->init();
    orbCam = Get<OrbitalCam>();
    engine::TouchEvents& touches = engine::TouchEvents::Instance();
    touches.fallback = &object();
    touches.onPress.Add(Bind<&CamView::OnAnyPress>(this));

    Dispatcher& events = Dispatcher::Instance();
    for (std::string_view event :
         {AdvEvent::MODEL_ACTOR_CHANGED, AdvEvent::MODEL_SCRIPT_ELEMENT_CHANGED, AdvEvent::MODEL_GOAL_CHANGED})
        events.AddListener(event, Bind<&CamView::OnEngage>(this));
    events.AddListener(AdvEvent::GOAL_DISENGAGED, Bind<&CamView::OnDisengage>(this));
    events.AddListener(AdvEvent::CHANGE_FOCUS, Bind<&CamView::OnChangeFocus>(this));
    events.AddListener(AdvEvent::CONTINUE_GOAL, Bind<&CamView::OnEngage>(this));
    Globals::Instance().AddListener(Vars::Adventure::Current::FACE_CAM_POSITION,
                                    Bind<&CamView::SetFaceCameraPosition>(this), false);
    SetFaceCameraPosition({});
    if (const engine::Object* root = AdvModel::Instance().context()) page_ = root->GetBelow<ConversationPage>(true);
}

void CamView::Destroyed() { engine::TouchEvents::Instance().onPress.Remove(Bind<&CamView::OnAnyPress>(this)); }

void CamView::Frame() {
    if (std::exchange(isZooming_, false)) engine::Input::Instance().FeedAxis(kZoom, 0);
    PlaceFace();
    CountIdle();
}

void CamView::SetInfo(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type) {
    if (camControl) camControl->Switch(target, spot, type);
    camType = type;
}

void CamView::Show(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type) {
    SetInfo(target, spot, type);
    currentTarget_ = target;
    currentCamType_ = type;
}

void CamView::OnEngage() {
    const AdvModel& model = AdvModel::Instance();
    const auto& actor = model.activeActor();
    if (!model.activeGoal() || !actor || !actor->sceneObject) return OnDisengage();
    const auto& element = model.activeScriptElement();
    if (!element) return Show(actor, nullptr, CamType::FACE);
    Show(actor, FindSpot(element->cameraPosition), element->cameraType);
}

void CamView::OnDisengage() {
    if (currentTarget_) Show(nullptr, nullptr, CamType::DEFAULT);
}

void CamView::OnChangeFocus(const engine::Value& payload) {
    const auto focus = payload.Object<FocusParams>();
    if (!focus) return Log::Error("CamMediator: onChangeFocus: could not get FocusParams");
    if (!focus->actor) {
        // A thing doesn't move the camera.
        if (!focus->item) OnEngage();
        return;
    }
    if (focus->actor != currentTarget_ || focus->camType != currentCamType_)
        Show(focus->actor, nullptr, focus->camType);
}

// Where a face shows

void CamView::SetFaceCameraPosition(engine::Vec2 center) {
    faceCenter_ = center;
    PlaceFace();
}

void CamView::PlaceFace() {
    engine::Vec2 center = faceCenter_;
    float size = 1;
    const auto* screen = page_ && page_->IsOn() ? page_->object().GetAbove<engine::UiRoot>() : nullptr;
    if (screen) {
        center = {-ConversationPage::WidthFor(screen->Width()) / screen->Width() / 2, 0};
    } else if (ManagerModel::Instance().showInventoryPanel()) {
        const engine::Screen& device = engine::Screen::Instance();
        const float width = float(device.Width()) / float(device.Height());
        if (width < kRoomBesideBag) {
            center = kAboveBag;
            size = kSizeAboveBag;
        } else {
            center.x = std::min(center.x, (width - kBagWidth - kHalfHead) / width - 0.5f);
        }
    }
    if (camControl) camControl->SetFaceCamPosition(center, size);
}

// A quiet player

void CamView::ResetIdle() {
    idleTriggered_ = false;
    timer_ = 0;
}

void CamView::OnAnyPress(engine::Object*, bool down) {
    if (down) ResetIdle();
}

void CamView::CountIdle() {
    const AdvModel& model = AdvModel::Instance();
    if (LoadingService::Instance().visible() || model.isPlayerMoving || model.activeGoal() ||
        Globals::Instance().Get<bool>(Vars::UI::Menu::GAME_MENU_VISIBLE))
        return ResetIdle();
    if (timer_ > idleTime && !idleTriggered_) {
        idleTriggered_ = true;
        Dispatcher::Instance().Dispatch(BramblewickEvent::UI_IDLE);
    }
    timer_ += engine::Clock::Instance().Frame();
}

// Touches

void CamView::OnDrag(engine::Vec2 delta) {
    ResetIdle();
    if (orbCam) orbCam->ProcessDrag(delta);
}

void CamView::OnDragEnd() {
    ResetIdle();
    if (orbCam) orbCam->ProcessDragEnd();
}

void CamView::OnScroll(float steps) {
    ResetIdle();
    // For this frame: a wheel that turns a list doesn't come here.
    engine::Input::Instance().FeedAxis(kZoom, steps);
    isZooming_ = true;
}

void CamView::OnClick() {
    ResetIdle();
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || (camType != CamType::DEFAULT && camType != CamType::FOLLOW)) return;
    const engine::Ray ray = camera->ScreenRay(engine::TouchEvents::Instance().LastPosition());
    if (Globals::Instance().Get<bool>("runtime.touchtag.enabled"))
        PickTag(ray);
    else
        Walk(ray);
}

void CamView::Walk(const engine::Ray& ray) {
    AdvModel& model = AdvModel::Instance();
    const auto hit = SeenAlong(ray);
    std::optional<engine::Vec3> place;
    if (hit) place = hit->point;
    if (const auto* thing = ThingAlong(ray)) place = thing->object().Position();
    if (place && model.configValues.free_navigation_enabled)
        model.MoveTo({.actorID = model.playerActorId, .position = *place, .ignoreDirection = true});
}

void CamView::PickTag(const engine::Ray& ray) {
    engine::Physics& physics = engine::Physics::Instance();
    const engine::Vec3 way = ray.direction.Normalized();
    // From within a crown no other tree is met.
    auto hit = physics.Raycast({BehindHidden(ray.origin, way), way});
    while (hit) {
        const engine::Vec3 behind = BehindHidden(hit->point, way);
        if (behind == hit->point) break;
        hit = physics.Raycast({behind, way});
    }
    const engine::Object* met = hit ? &hit->collider->object() : nullptr;
    const bool isPerson = met && met->GetAbove<ActorView>();
    const auto [part, distance] = PartSeenAlong(ray);
    if (const auto* thing = ThingAlong(ray)) {
        ShowTag(thing->itemID, ray.origin + way * Distance(ray.origin, thing->object().Position()));
    } else if (const std::string word = part && !isPerson ? WordOf(*part) : ""; !word.empty()) {
        ShowTag(word, ray.origin + way * distance);
    } else if (met && met->Get<ArtCodeContract>()) {
        bool isTag = false;
        for (const ArtCodeContract* spot : met->GetAll<ArtCodeContract>()) {
            if (spot->label != ArtLabels::Touchtag) continue;
            isTag = true;
            ShowTag(spot->id, hit->point);
        }
        if (!isTag) return Dispatcher::Instance().Dispatch("HIDE_TOUCH_TAG");
    } else if (part || isPerson) {
        return Dispatcher::Instance().Dispatch("HIDE_TOUCH_TAG");
    } else {
        // Also past the walls at a place's edge, which aren't drawn.
        ShowTag("sky_n", ray.origin + way * kSkyDistance);
    }
    Globals& globals = Globals::Instance();
    globals.Set("progress.exploreit." + globals.Get<std::string>("runtime.adv.level_name") + "." +
                    globals.Get<std::string>(kTagId) + ".found",
                true);
}

void CamView::ShowTag(const std::string& id, engine::Vec3 place) {
    Globals& globals = Globals::Instance();
    globals.Set(kTagId, id);
    Dispatcher::Instance().Dispatch("SHOW_TOUCH_TAG");
    globals.Set(kTagPlace, place);

    using Tutorials = Progress::Tutorials;
    using States = Tutorials::TagTutorialStates;
    if (globals.Get<States>(Tutorials::touch_tag) == States::EXPLAIN) globals.Set(Tutorials::touch_tag, States::CLOSE);

    if (globals.Get<bool>(kTagSeen)) return;
    AdvAnalyticsService::Instance().LogScreen("TouchTagFirstTouch");
    globals.Set(kTagSeen, true);
}

}  // namespace game
