/*
 * Turns the adventure's events and the player's touches into camera views, hints and walks. Goal,
 * script and focus events end in `Show()`, which passes actor, spot and type to `CamControl` and
 * remembers the actor and type for later comparison. Each frame it also finds a place for the face
 * on the screen and counts how long the player has been quiet. Taps are sorted by `TapMeaning` and
 * count only in the default and follow views; drags go to the orbit.
 */
#include "game/presentation/cameras/cam_view.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/text_ids.h"
#include "game/core/store/vars.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/presentation/cameras/rigs/face_cam.h"
#include "game/presentation/cameras/rigs/orbital_cam.h"
#include "game/presentation/cameras/tap_meaning.h"
#include "game/presentation/conversation/conversation_page.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

/// A face with its hair, in units round the point that the camera looks at.
constexpr engine::Rect kFace{-137, -20, 274, 251};
/// The microphone on a page that lies below the face makes it go so far aside and up, in units.
constexpr engine::Vec2 kMicrophone{96, 125};
/// On a screen that is so high.
constexpr float kFaceScreen = 720;
constexpr const char* kZoom = "Camera Zoom";
constexpr std::string_view kTagId = "runtime.touchtag.id", kTagPlace = "runtime.touchtag.3dpos",
                           kTagSeen = "runtime.touchtag.first", kTagWords = "runtime.touchtag.state";

// An empty id means that no spot is wanted and gives null silently, while an unknown one is
// logged. With null, `CamControl` keeps its last spot.
const engine::Object* FindSpot(const std::string& id) {
    if (id.empty()) return nullptr;
    if (const auto* found = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::GoalCameraPosition, id))
        return &found->object();
    Log::Warning("Could not find ArtCodeContract goal camera position for {}", id);
    return nullptr;
}

/// To who has tapped somebody that has nothing to say. A mark is named only while it is seen.
void TellWhoTalks() {
    if (ScriptActionItemPickupTrigger::IsSearchOn()) return HintView::Show(TextIds::nobodyKnows);
    const auto marks = engine::World::Instance().FindAll<GoalIndicatorView>();
    // Without marks there is nobody to point out, and with an active goal the player is already
    // busy, so no hint is shown.
    if (marks.empty() || AdvModel::Instance().activeGoal()) return;
    const bool isInPicture =
        std::ranges::any_of(marks, [](const auto* mark) { return mark->IsPresent() && mark->Seen(); });
    HintView::Show(isInPicture ? TextIds::whoTalks : TextIds::flagTells);
}

}  // namespace

void CamView::Start() {
    camControl = Get<CamControl>();
    // The rigs must be found before `SetFaceCameraPosition()` below, which needs the face rig, and
    // the components' own `Start()` may not have run yet.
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

// `TouchEvents` is shared and would otherwise go on calling a component that is gone.
void CamView::Destroyed() { engine::TouchEvents::Instance().onPress.Remove(Bind<&CamView::OnAnyPress>(this)); }

void CamView::Frame() {
    // Takes back what `OnScroll()` fed, so that one turn of the wheel doesn't go on zooming. The
    // exchange clears the flag, and the axis is then left alone until the next scroll.
    if (std::exchange(isZooming_, false)) engine::Input::Instance().FeedAxis(kZoom, 0);
    // Placed anew each frame, because the page may open or close and the free room on the screen
    // may change.
    PlaceFace();
    CountIdle();
}

void CamView::SetInfo(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type) {
    if (camControl) camControl->Switch(target, spot, type);
    camType = type;
}

// Remembers what is shown, which `OnDisengage()` and `OnChangeFocus()` compare with. `SetInfo()`
// by itself leaves that memory as it was.
void CamView::Show(const std::shared_ptr<ActorVO>& target, const engine::Object* spot, CamType type) {
    SetInfo(target, spot, type);
    currentTarget_ = target;
    currentCamType_ = type;
}

void CamView::OnEngage() {
    const AdvModel& model = AdvModel::Instance();
    const auto& actor = model.activeActor();
    // The actor needs a body in the scene, since there would be nothing to look at; without one
    // the camera goes back to its orbit.
    if (!model.activeGoal() || !actor || !actor->sceneObject) return OnDisengage();
    const auto& element = model.activeScriptElement();
    // An actor whose script has no current step is shown by the face alone.
    if (!element) return Show(actor, nullptr, CamType::FACE);
    Show(actor, FindSpot(element->cameraPosition), element->cameraType);
}

void CamView::OnGoalChanged() {
    // The goal's first step is on already, and may have turned the camera itself.
    const AdvModel& model = AdvModel::Instance();
    // When the goal has gone, `OnEngage()` finds none and lets go of the actor.
    if (!model.activeGoal() || !model.activeScriptElement()) OnEngage();
}

void CamView::OnDisengage() {
    // `Show()` clears the target, so a second call does nothing until an actor is shown again.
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
    // Asking for the same actor in the same way is ignored; otherwise this switch would drop back
    // to a call without need.
    if (focus->actor != currentTarget_ || focus->camType != currentCamType_)
        Show(focus->actor, nullptr, focus->camType);
}

// Where a face shows

void CamView::SetFaceCameraPosition(engine::Vec2 center) {
    faceCenter_ = center;
    PlaceFace();
}

// Works out the face's centre, in parts of the screen, and its size. The size starts as 720
// divided by the screen's height in units, so one 1440 high gives 0.5. Then either the open page
// decides the place, or the wanted place is fitted into what the HUD leaves free. Without a screen
// the stored centre is used at size 1.
void CamView::PlaceFace() {
    engine::Vec2 center = faceCenter_;
    const auto* screen = page_ ? page_->object().GetAbove<engine::UiRoot>() : nullptr;
    // It keeps its size beside what lies on the screen, however high that one is.
    float size = screen ? kFaceScreen / screen->LocalRect().height : 1;
    if (screen && page_->IsOn()) {
        // On an upright screen the shift is 96 units in x and 125 / 2 - 105.5 = -43 in y, where
        // 105.5 is the middle of `kFace`. Dividing by the screen's size turns units into parts.
        center = ConversationPage::FaceOn(*screen);
        // Above a page there is room for the head alone.
        if (screen->IsUpright())
            center = center + engine::Vec2{kMicrophone.x / screen->Width(),
                                           (kMicrophone.y / 2 - kFace.Center().y) / float(screen->Height())};
    } else if (screen) {
        const engine::Rect whole = screen->LocalRect();
        // The face's rectangle in screen units: on a screen 1000 wide, a centre of 0.1 puts its
        // left edge at 100 - 137 = -37.
        const engine::Rect wanted{center.x * whole.width + kFace.x, center.y * whole.height + kFace.y, kFace.width,
                                  kFace.height};
        if (const engine::Rect free = HudPart::Free(wanted, whole); free != wanted) {
            // The width gives the scale, and the centre is solved back so that the corner of the
            // scaled face meets the corner of the free place. With a free x of 0 and width of 137,
            // the part is 0.5 and the centre lies 68.5 units in.
            const float part = free.width / kFace.width;
            center = {(free.x - kFace.x * part) / whole.width, (free.y - kFace.y * part) / whole.height};
            size *= part;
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

// Sends the idle event once per quiet stretch. Loading, walking, an active goal or an open menu or
// quest status sets the count back to zero, so the full time must pass after they end. The timer
// is checked before this frame's time is added.
void CamView::CountIdle() {
    const AdvModel& model = AdvModel::Instance();
    Globals& globals = Globals::Instance();
    if (LoadingService::Instance().visible() || model.isPlayerMoving || model.activeGoal() ||
        globals.Get<bool>(Vars::UI::Menu::GAME_MENU_VISIBLE) || globals.Get<bool>(Vars::Quest::UI::STATUS_VISIBLE))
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

void CamView::OnClick() { Tap(engine::TouchEvents::Instance().LastPosition()); }

void CamView::Tap(engine::Vec2 point) {
    // Any tap ends the quiet time, even one that the current view then ignores.
    ResetIdle();
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || (camType != CamType::DEFAULT && camType != CamType::FOLLOW)) return;
    const TapMeaning tap = TapMeaning::Of(*camera, point);
    // Comes before the switch, whose cases return: a thing or a person with words shows them and
    // is walked to as well.
    ShowTags(tap);
    switch (tap.kind) {
        case TapMeaning::Kind::Talk: return tap.mark->onClick();
        // Whoever has found what is looked for wants to have it, also while words are looked for.
        case TapMeaning::Kind::Thing: return GoTo(tap.thing->object().Position());
        // The hint doesn't replace the walk: the player still goes to the person.
        case TapMeaning::Kind::Person: TellWhoTalks(); [[fallthrough]];
        case TapMeaning::Kind::Ground: return GoTo(tap.place);
        case TapMeaning::Kind::Word:
            // Words were shown above already. With none left, a hint says so and the last tag is
            // hidden.
            if (!tap.words.empty()) return;
            HintView::Show(TextIds::tagsEnd);
            return Dispatcher::Instance().Dispatch("HIDE_TOUCH_TAG");
        case TapMeaning::Kind::Sky: return;
    }
}

void CamView::GoTo(engine::Vec3 place) {
    AdvModel& model = AdvModel::Instance();
    // Where free navigation is off, a tap on the ground, a thing or a person doesn't move the
    // player.
    if (model.configValues.free_navigation_enabled)
        model.MoveTo({.actorID = model.playerActorId, .position = place, .ignoreDirection = true});
}

void CamView::ShowTags(const TapMeaning& tap) {
    if (tap.words.empty()) return;
    for (const std::string& word : tap.words) ShowTag(word, tap.place);
    Globals& globals = Globals::Instance();
    // Must follow the loop, as the key is built from the id that `ShowTag()` sets: level "a" and
    // word "b" give "progress.exploreit.a.b.found".
    globals.Set("progress.exploreit." + globals.Get<std::string>("runtime.adv.level_name") + "." +
                    globals.Get<std::string>(kTagId) + ".found",
                true);
}

void CamView::ShowTag(const std::string& id, engine::Vec3 place) {
    Globals& globals = Globals::Instance();
    // Id and state are set before the event goes out, so that its listeners find this word and not
    // the one before.
    globals.Set(kTagId, id);
    // Whoever had the last one translated learns this one in English first.
    globals.Set(kTagWords, "w");
    Dispatcher::Instance().Dispatch("SHOW_TOUCH_TAG");
    globals.Set(kTagPlace, place);

    using Tutorials = Progress::Tutorials;
    using States = Tutorials::TagTutorialStates;
    // The first word tapped ends the explaining step of the tutorial; in any other state it is
    // left alone.
    if (globals.Get<States>(Tutorials::touch_tag) == States::EXPLAIN) globals.Set(Tutorials::touch_tag, States::CLOSE);

    // The flag stays in the globals, so the first touch is logged once and later words stop here.
    if (globals.Get<bool>(kTagSeen)) return;
    AdvAnalyticsService::Instance().LogScreen("TouchTagFirstTouch");
    globals.Set(kTagSeen, true);
}

}  // namespace game
