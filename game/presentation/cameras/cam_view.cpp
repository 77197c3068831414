#include "game/presentation/cameras/cam_view.h"

#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "engine/navigation/navigation.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_view.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/conversation/conversation_page.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;
using engine::Log;
using engine::Physics;

namespace {

constexpr float kTapReach = 100, kSkyDistance = 1000;
/// What is farther from all ground, in metres, lies beyond the place.
constexpr float kOffGround = 2.5f;
/// In metres.
constexpr float kBehindPost = 0.5f;
/// A face with its hair, in units round the point that the camera looks at.
constexpr engine::Rect kFace{-137, -20, 274, 251};
constexpr const char* kZoom = "Camera Zoom";
constexpr std::string_view kTagId = "runtime.touchtag.id", kTagPlace = "runtime.touchtag.3dpos",
                           kTagSeen = "runtime.touchtag.first", kTagWords = "runtime.touchtag.state";

/// What is seen somewhere, with the words that a tap on it gives.
struct Tagged {
    std::vector<std::string> words;
    engine::Vec3 place;
    bool isPerson = false;
    /// It has no shape of its own, and something thin may stand before it.
    bool isArea = false;
};

std::vector<std::string> WordsOf(const engine::Collider& seen) {
    std::vector<std::string> words;
    if (const auto* shape = dynamic_cast<const DrawnShape*>(&seen); shape && !shape->word.empty())
        words.push_back(shape->word);
    for (const ArtCodeContract* spot : seen.object().GetAll<ArtCodeContract>())
        if (spot->label == ArtLabels::Touchtag) words.push_back(spot->id);
    return words;
}

/// None where the sky is.
std::optional<Tagged> TaggedAlong(const engine::Ray& ray) {
    for (const engine::RayHit& hit : Physics::Instance().RaycastAll(ray, INFINITY, Sight::kMask)) {
        Tagged met{WordsOf(*hit.collider), hit.point, hit.collider->object().GetAbove<ActorView>() != nullptr,
                   !Sight::IsSeen(hit)};
        if (!met.isArea || !met.words.empty()) return met;
    }
    return std::nullopt;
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
    for (std::string_view event : {AdvEvent::MODEL_ACTOR_CHANGED, AdvEvent::MODEL_SCRIPT_ELEMENT_CHANGED})
        events.AddListener(event, Bind<&CamView::OnEngage>(this));
    events.AddListener(AdvEvent::MODEL_GOAL_CHANGED, Bind<&CamView::OnGoalChanged>(this));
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

void CamView::OnGoalChanged() {
    // The goal's first step is on already, and may have turned the camera itself.
    const AdvModel& model = AdvModel::Instance();
    if (!model.activeGoal() || !model.activeScriptElement()) OnEngage();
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
    const auto* screen = page_ ? page_->object().GetAbove<engine::UiRoot>() : nullptr;
    if (screen && page_->IsOn()) {
        center = {-ConversationPage::WidthFor(screen->Width()) / screen->Width() / 2, 0};
    } else if (screen) {
        const engine::Rect whole = screen->LocalRect();
        const engine::Rect wanted{center.x * whole.width + kFace.x, center.y * whole.height + kFace.y, kFace.width,
                                  kFace.height};
        if (const engine::Rect free = HudPart::Free(wanted, whole); free != wanted) {
            size = free.width / kFace.width;
            center = {(free.x - kFace.x * size) / whole.width, (free.y - kFace.y * size) / whole.height};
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
    const engine::Vec2 tap = engine::TouchEvents::Instance().LastPosition();
    if (Globals::Instance().Get<bool>("runtime.touchtag.enabled"))
        PickTag(*camera, tap);
    else
        Walk(*camera, tap);
}

void CamView::Walk(const engine::Camera& camera, engine::Vec2 tap) {
    const engine::Ray ray = camera.ScreenRay(tap);
    if (const auto* thing = ScriptItemView::Meant(ray)) return GoTo(thing->object().Position());
    auto seen = Sight::First(ray);
    if (const ActorView* person = seen ? seen->collider->object().GetAbove<ActorView>() : nullptr) {
        // Who goes along stands in the way again and again.
        const auto actor = AdvModel::Instance().getActorByID(person->actorID);
        if (actor && actor->follow)
            seen = Sight::First(ray, true);
        else if (ScriptActionItemPickupTrigger::IsSearchOn())
            return;  // Who looks for something only asks.
    } else if (seen) {
        // Nobody walks to a post: the tap was for the ground behind it.
        const engine::Vec2 finger{engine::TouchEvents::DragThreshold(), 0};
        const auto left = Sight::First(camera.ScreenRay(tap - finger));
        const auto right = Sight::First(camera.ScreenRay(tap + finger));
        if (left && right && std::min(left->distance, right->distance) > seen->distance + kBehindPost) seen = left;
    }
    // Far houses and the sky lead to the place's edge, which isn't drawn.
    if (!seen || !engine::Navigation::Instance().Nearest(seen->point, kOffGround)) {
        const auto solids = Physics::Instance().RaycastAll(ray, seen ? seen->distance : kTapReach,
                                                           Physics::kDefaultMask, Physics::Triggers::Ignore);
        if (!solids.empty()) return GoTo(solids.back().point);
    }
    if (seen) GoTo(seen->point);
}

void CamView::GoTo(engine::Vec3 place) {
    AdvModel& model = AdvModel::Instance();
    if (model.configValues.free_navigation_enabled)
        model.MoveTo({.actorID = model.playerActorId, .position = place, .ignoreDirection = true});
}

void CamView::PickTag(const engine::Camera& camera, engine::Vec2 tap) {
    const engine::Ray ray = camera.ScreenRay(tap);
    std::optional<Tagged> tagged;
    if (const auto* thing = ScriptItemView::Meant(ray)) {
        tagged = {{thing->itemID}, ray.At(Distance(ray.origin, thing->object().Position()))};
        // Whoever has found what is looked for wants to have it as well.
        GoTo(thing->object().Position());
    } else {
        for (const engine::Vec2 point : Sight::UnderFinger(tap)) {
            auto met = TaggedAlong(camera.ScreenRay(point));
            const auto far = [&](const Tagged& one) { return Distance(ray.origin, one.place); };
            const bool isBehind = met && tagged && tagged->isArea && far(*met) > far(*tagged);
            if (point == tap || (met && !met->words.empty() && !isBehind)) tagged = std::move(met);
            if (tagged && (tagged->isPerson || (!tagged->words.empty() && !tagged->isArea))) break;
        }
    }
    if (!tagged) tagged = {{"sky_n"}, ray.At(kSkyDistance)};
    if (tagged->words.empty()) {
        HintView::Show("tags_end");
        return Dispatcher::Instance().Dispatch("HIDE_TOUCH_TAG");
    }
    for (const std::string& word : tagged->words) ShowTag(word, tagged->place);
    Globals& globals = Globals::Instance();
    globals.Set("progress.exploreit." + globals.Get<std::string>("runtime.adv.level_name") + "." +
                    globals.Get<std::string>(kTagId) + ".found",
                true);
}

void CamView::ShowTag(const std::string& id, engine::Vec3 place) {
    Globals& globals = Globals::Instance();
    globals.Set(kTagId, id);
    // Whoever had the last one translated learns this one in English first.
    globals.Set(kTagWords, "w");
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
