/*
 * Turns a loaded level into a playable adventure. StartWorldSetup queues SetupWorld, which waits
 * for level and audio, calls PrepareWorld, tells the finite controller that the world is set up
 * and a second later sends out the actors' ambient animations. PrepareWorld registers the scene's
 * labelled spots and, through the helpers before it, places actors, converts spots by a table,
 * restores saved positions and builds the camera and the goal marks. The order matters: spots are
 * registered before they are looked up, and restoring measures from where the actors were first
 * placed.
 */
#include <ranges>

#include "engine/animation/animator.h"
#include "engine/animation/clip_player.h"
#include "engine/audio/audio_listener.h"
#include "engine/core/clock.h"
#include "engine/core/main_queue.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/widget.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adv_root.h"
#include "game/adventure/level_setup.h"
#include "game/characters/actor_save_state.h"
#include "game/characters/actor_view.h"
#include "game/characters/animation/actor_animation_view.h"
#include "game/characters/movement/actor_movement.h"
#include "game/content/bundles/audio_manager.h"
#include "game/core/common_layers.h"
#include "game/core/common_tags.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/learning/activities/progress.h"
#include "game/presentation/cameras/backdrop/dynamic_skybox_camera.h"
#include "game/presentation/cameras/cam_control.h"
#include "game/presentation/cameras/cam_view.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/questions/keyboard_input_view.h"
#include "game/presentation/displays/fade_view.h"
#include "game/presentation/displays/place/cage_view.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/skybox_view.h"
#include "game/presentation/displays/place/teleport_view.h"
#include "game/presentation/displays/results/speed_accuracy_mod_view.h"
#include "game/presentation/displays/sound/ambient_audio_view.h"
#include "game/presentation/displays/words/vocab_label_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_code_rules_info.h"
#include "game/spots/art_labels.h"
#include "game/spots/gizmos.h"
#include "game/ui/loading_screen.h"

namespace game {

using engine::Log;
using engine::Object;
using engine::Vec3;

namespace {

// Seconds.
constexpr double kLookAgain = 0.1;
// After this the setup goes on with whatever has loaded. If the level's LevelSetup is still
// missing then, PrepareWorld throws.
constexpr double kLongestWait = 50;
constexpr double kUntilAmbientAnimations = 1;

ArtCodeContract* FindSpot(std::string_view label, std::string_view id) {
    return ArtCodeContractLibrary::Instance().FindOne(label, id);
}

// Does nothing for an actor without a scene object or without ActorMovement.
void Place(const ActorVO& actor, Vec3 position, const engine::Quat& rotation) {
    auto* movement = actor.sceneObject ? actor.sceneObject->Get<ActorMovement>() : nullptr;
    if (movement) movement->Place(position, rotation);
}

void SetActorInfo(Object& body, const ActorVO& actor, bool isCompanion) {
    body.SetName(actor.id());
    body.SetTag(Tags::Conversable);
    body.SetLayer(Layers::Instance().Actor_int);
    body.Add<engine::AudioSource>();
    auto& view = body.Add<ActorView>();
    view.actorID = actor.id();
    view.isCompanion = isCompanion;
    body.Add<ActorAnimationView>().actorID = actor.id();
}

// Looks for the actor's spot among the actor positions, then among the conversables; the player
// alone may fall back on any actor position. An actor left without a spot is skipped whole: it is
// neither placed nor given a name, a tag or views.
void SetupWorldActor(ActorVO& actor, const AdvModel& model) {
    Log::Info("Setting up Actor: {}", actor.id());
    ArtCodeContract* spot = FindSpot(ArtLabels::ActorPosition, actor.currentPosition);
    if (!spot) spot = FindSpot(ArtLabels::Conversable, actor.currentPosition);
    if (!spot) Log::Error("Could not find position: {} for Actor: {}", actor.currentPosition, actor.id());
    // Without the player nothing could be played.
    if (!spot && actor.id() == model.playerActorId)
        spot = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::ActorPosition);
    if (!spot) return;
    spot->HideGizmos();
    // Values for everyone at first. SetPlayerSpecificSettings replaces the player's, so it has to
    // run after this.
    actor.maxSpeed = 1;
    actor.runDistance = model.configValues.avatar_run_distance;
    Place(actor, spot->object().Position(), ActorMovement::FacingOf(spot->object()));
    // A set, so that an actor whose male and female object are one and the same body gets its
    // components only once.
    for (const auto& body : Set<engine::Ref<Object>>{actor.maleObject, actor.femaleObject})
        if (body) SetActorInfo(*body, actor, actor.id() == model.companionId);
}

/// What a spot's own player shows begins here. What an actor is to do is given back, for when the actors are ready.
List<std::shared_ptr<ActorAnimateParams>> SetupAmbientAnimations(const AdvModel& model) {
    List<std::shared_ptr<ActorAnimateParams>> pending;
    // A spot with a ClipPlayer of its own plays here and adds nothing to pending. Otherwise the
    // first clip of its Animator is put aside for the actor, and a missing animator, controller or
    // clip only skips this animation with a warning.
    const auto setup = [&](const ArtCodeContract& spot, const std::shared_ptr<AmbientAnimationVO>& animation) {
        // UpdateAmbientAnimations finds the spot's player through this.
        animation->animationSpotObject = &spot.object();
        if (auto* player = spot.object().GetBelow<engine::ClipPlayer>()) {
            player->looped.Add(engine::Bind<&AmbientAnimationVO::performOnLoopActions>(animation));
            // An animation that isn't valid yet is held still; UpdateAmbientAnimations can start
            // it later if its player loops.
            animation->isValid() ? void(player->Play(player->clip)) : player->Stop();
            return;
        }
        const auto* animator = spot.Get<engine::Animator>();
        if (!animator) return Log::Warning("Art-code contract doesn't have an Animator component, skipping.");
        if (!animator->Controller())
            return Log::Warning("Could not find actual animation controller for name: {}, skipping.",
                                animation->animation);
        Log::Info("Setting up custom animation {} on actor: {}", animation->animation, animation->actorStr);
        const auto clips = animator->Clips();
        if (clips.empty())
            return Log::Warning("Could not find clip in controller: {}, skipping.", animation->animation);
        pending.push_back(Share(ActorAnimateParams{
            .actor = animation->actor, .clip = clips.front(), .ambientAnimVO = animation, .properties = {}}));
    };
    if (model.ambientAnimations.empty()) return pending;
    // A spot belongs to an animation when its id equals the animation's name. One animation may
    // match several spots; the last of them stays as its animationSpotObject.
    for (const ArtCodeContract* spot : ArtCodeContractLibrary::Instance().FindAll(ArtLabels::GoalAmbientAnimation))
        for (const auto& animation : model.ambientAnimations)
            if (animation->animation == spot->id) setup(*spot, animation);
    return pending;
}

/// Those that a goal still needs: of several goals with the same barrier, the first that is complete takes it away.
Set<std::string> StandingBoundaries(const AdvModel& model) {
    Set<std::string> standing;
    for (const auto& goal : model.goals)
        if (!goal->boundary.empty()) standing.Add(goal->boundary);
    // With two goals that both name "gate", one of them complete, "gate" is added once above and
    // removed here, so it no longer stands. A completed goal without a barrier asks to remove an
    // empty name, which was never added.
    for (const auto& goal : model.completedGoals()) standing.Remove(goal->boundary);
    return standing;
}

// Reads referencedBoundaries, so PrepareWorld has to fill that before it goes through the table. A
// barrier that no goal needs still gets its view and id, only with its colliders off.
void SetupBoundaries(ArtCodeContract& spot, AdvModel& model) {
    auto& cage = spot.object().Add<CageView>();
    cage.id = spot.id;
    if (!model.referencedBoundaries.Has(spot.id)) cage.DisableColliders();
}

void SetupTeleportSource(ArtCodeContract& spot, AdvModel&) { spot.object().Add<TeleportView>().teleportTag = spot.id; }

void SetupAmbientAudio(ArtCodeContract& spot, AdvModel& model) {
    // A spot below the test root moves under the adventure's own context, which is where
    // SetAmbientAudioLevels searches for sources.
    if (spot.object().GetAbove<AdventureTestRoot>()) spot.object().SetParent(model.context(), true);
    spot.object().Add<AmbientAudioView>().fadeTime = model.configValues.ambient_audio_fade_time;
}

void RemoveDebugObject(ArtCodeContract& spot, AdvModel&) { engine::Destroy(&spot.object()); }

// The spot only lends its position and id. The label is an object of its own under the context,
// and the spot's gizmos are hidden.
void SetupVocab(ArtCodeContract& spot, AdvModel& model) {
    Object& label = Object::New("vocab_" + spot.id, model.context());
    label.SetPosition(spot.object().Position());
    label.Add<VocabLabelView>().id = spot.id;
    label.Add<GizmoLabel>();
    spot.HideGizmos();
}

// Serves the skybox's objects and its sun alike. Their lights are confined to the skybox layer
// too, so that they don't brighten the scene the player walks in.
void SetupSkyboxObject(ArtCodeContract& spot, AdvModel&) {
    const CommonLayers& layers = CommonLayers::Instance();
    spot.object().SetLayer(layers.DynamicSkybox_int, true);
    for (engine::Light* light : spot.object().GetAllBelow<engine::Light>(true))
        light->mask = uint32_t(layers.DynamicSkybox_mask);
}

void SetCameraToSkybox(engine::Camera& camera) {
    camera.cullingMask = uint32_t(CommonLayers::Instance().DynamicSkybox_mask);
    camera.depth = -1;
}

// Prefers a camera that the scene itself marks, which stays where it stands. Otherwise the level's
// template is instantiated beside the context, at the given centre and turned like the main
// camera. Null when there is neither, or when the template carries no DynamicSkyboxCamera.
DynamicSkyboxCamera* MakeSkyboxCamera(Vec3 center, const engine::Camera& main, AdvModel& model) {
    if (const ArtCodeContract* spot = ArtCodeContractLibrary::Instance().FindOne(CommonArtLabels::SkyboxCamera)) {
        // The main camera's listener is the one to be heard, so this one is turned off.
        if (auto* listener = spot->Get<engine::AudioListener>()) listener->SetEnabled(false);
        return &spot->object().Add<DynamicSkyboxCamera>();
    }
    const auto* setup = engine::World::Instance().FindFirst<LevelSetup>();
    if (!setup || !setup->dynamicSkyboxCameraTemplate) return nullptr;
    Object& camera = setup->dynamicSkyboxCameraTemplate->Instantiate(model.context()->Parent());
    camera.SetPosition(center);
    camera.SetRotation(main.object().Rotation());
    return camera.Get<DynamicSkyboxCamera>();
}

// Needs a main camera, which PrepareWorld makes sure of before it goes through the table. The
// checks up to the skybox camera come before anything on the main camera is changed, so giving up
// there leaves its clearing as it was.
void SetupSkyboxCamera(ArtCodeContract& bounds, AdvModel& model) {
    const auto* sphere = bounds.Get<engine::SphereCollider>();
    if (!sphere) return Log::Error("Skybox bounds do not have a sphere collider.");
    engine::Camera* main = engine::Camera::Main();
    if (!main) return Log::Error("Main camera is null");
    const Vec3 center = bounds.object().ToWorld(sphere->center);
    DynamicSkyboxCamera* skybox = MakeSkyboxCamera(center, *main, model);
    if (!skybox) return Log::Error("There is no template for the skybox camera");

    // A child of the skybox camera, so it moves along with it. It has the same mask and depth but
    // stays disabled here.
    auto& screenshots = Object::New("ScreenShot Camera", &skybox->object()).Add<engine::Camera>();
    screenshots.SetEnabled(false);
    SetCameraToSkybox(screenshots);
    if (auto* camera = skybox->Get<engine::Camera>())
        SetCameraToSkybox(*camera);
    else
        Log::Error("Skybox Camera does not contain a camera!!!!");

    skybox->SkyboxCenter = center;
    // From now on the main camera clears depth only; clearing colour as well would wipe out the
    // skybox drawn before it.
    main->clear = engine::Camera::Clear::Depth;
    const ArtCodeContract* world = ArtCodeContractLibrary::Instance().FindOne(CommonArtLabels::WorldSkyboxBounds);
    if (const auto* worldSphere = world ? world->Get<engine::SphereCollider>() : nullptr) {
        skybox->trackingAlgorithm = DynamicSkyboxCamera::TrackingAlgorithm::SCALED_LINEAR;
        skybox->WorldCenter = world->object().ToWorld(worldSphere->center);
        // The ratio of the two spheres: a skybox radius of 5 against a world radius of 100 gives
        // 0.05.
        skybox->Scale = sphere->radius / worldSphere->radius;
        return;
    }
    if (world)
        Log::Error("{} configured incorrectly. No sphere collider attached", CommonArtLabels::WorldSkyboxBounds);
    Log::Warning("Defaulting to asymptotic tracking");
    // Without world bounds there is no ratio to form, so Scale holds the skybox sphere's radius
    // itself, 5 rather than 0.05. The tracking algorithm stays as the component has it.
    skybox->WorldCenter = {};
    skybox->Scale = sphere->radius;
}

/// What each kind of spot becomes, in this order.
constexpr std::array<std::pair<std::string_view, void (*)(ArtCodeContract&, AdvModel&)>, 8> kSpots{{
    {ArtLabels::Boundaries, &SetupBoundaries},
    {ArtLabels::TeleporterSource, &SetupTeleportSource},
    {ArtLabels::AmbientAudio, &SetupAmbientAudio},
    {CommonArtLabels::DebugObject, &RemoveDebugObject},
    {CommonArtLabels::SkyboxCameraBounds, &SetupSkyboxCamera},
    {CommonArtLabels::SkyboxObject, &SetupSkyboxObject},
    {CommonArtLabels::SkyboxSun, &SetupSkyboxObject},
    {ArtLabels::Vocab, &SetupVocab},
}};

// Has to follow SetupWorldActor, whose SetActorInfo gives each body the actor's id as its name and
// the tag and layer of someone to talk to. In the other order the player would end up as one of
// those. Either body may be missing.
void SetPlayerSpecificSettings(ActorVO& player, const Configs& settings) {
    player.maxSpeed = settings.avatar_run_speed;
    player.runDistance = settings.avatar_run_distance;
    if (player.maleObject) player.maleObject->SetName("Player male");
    if (player.femaleObject) player.femaleObject->SetName("Player female");
    for (const auto& body : {player.maleObject, player.femaleObject}) {
        if (!body) continue;
        body->SetTag(CommonTags::Player);
        body->SetLayer(CommonLayers::Instance().IgnoreRaycast_int);
    }
}

/// Can one get from there to a goal, or to where the actor stands at first? A place whose ground isn't known can't tell.
bool IsInPlace(Vec3 position, const ActorVO& actor, const AdvModel& model) {
    auto& navigation = engine::Navigation::Instance();
    // Still the first spot, because RestoreActorState asks before it moves the actor.
    const Vec3 start = actor.sceneObject->Position();
    if (!navigation.Nearest(start, 1) || navigation.IsReachable(position, start)) return true;
    // A place cut off from the start still counts if it connects to the spot of any cast member of
    // any goal. One such spot is enough; goals and members without one are passed over.
    for (const auto& goal : model.goals)
        for (const GoalVO::CastMember& member : goal->cast)
            if (const ArtCodeContract* spot = FindSpot(ArtLabels::ActorPosition, member.spot))
                if (navigation.IsReachable(position, spot->object().Position())) return true;
    return false;
}

// Restores two separate things, the position and whom the actor follows. A position that is turned
// down doesn't keep the actor from following. The model must have an activityState, which
// PrepareWorld checks before calling.
void RestoreActorState(const std::shared_ptr<ActorVO>& actor, const AdvModel& model) {
    ActorSaveState& state = actor->state(model.activityState->GetPersistencePrefix());
    if (state.hasModifiedPosition() && actor->sceneObject) {
        // What can't be read leaves the actor at its start.
        state.restoreState(actor->sceneObject->Position(), actor->sceneObject->Rotation());
        // If this fails, the actor keeps both its starting place and the name of that spot in
        // currentPosition.
        if (IsInPlace(state.pos, *actor, model)) {
            Place(*actor, state.pos, state.quat);
            // No longer at its first spot, so that leaving again at once saves where it stands.
            actor->currentPosition.clear();
        }
    }
    // A saved leader who isn't among this adventure's actors gives null, and the actor then
    // follows nobody.
    const auto leader = state.hasFollowTarget() ? model.getActorByID(state.followTarget()) : nullptr;
    if (!leader) return;
    actor->leader = leader;
    actor->follow = true;
    Dispatcher::Instance().Dispatch(ActorEvents::FOLLOW_CHANGED, actor);
}

// Tries the engine's main camera, then any camera that shares its object with an audio listener,
// and at last makes a new one with a listener. The latter two are tagged as the main camera. It
// therefore gives back a camera in every case, which PrepareWorld and SetupCamera rely on.
engine::Camera& GetMainCamera() {
    if (engine::Camera* main = engine::Camera::Main()) return *main;
    for (const auto* listener : engine::World::Instance().FindAll<engine::AudioListener>()) {
        engine::Camera* camera = listener->Get<engine::Camera>();
        if (!camera) continue;
        camera->object().SetTag(CommonTags::MainCamera);
        return *camera;
    }
    Object& made = Object::New("Camera");
    made.SetTag(CommonTags::MainCamera);
    made.Add<engine::AudioListener>();
    return made.Add<engine::Camera>();
}

// Hangs the main camera into a rig made from the level's template. Without a template the camera
// stays as it is and the other listeners stay on.
void SetupCamera(const LevelSetup& setup, AdvModel& model) {
    engine::Camera& main = GetMainCamera();
    if (!setup.cameraTemplate) return Log::Error("There is no template for the camera's rig");
    Object& rig = setup.cameraTemplate->Instantiate(model.context());
    // The template may bring one with settings of its own.
    if (!rig.Get<CamView>()) rig.Add<CamView>();
    Object& camera = main.object();
    camera.SetParent(&rig);
    // With its own offset, turn and scale neutral, the camera's view is determined by the rig
    // alone.
    camera.SetLocalPosition({});
    camera.SetLocalRotation({});
    camera.SetLocalScale(Vec3::One());
    // The skybox layer isn't among these, so its objects are left to the skybox camera.
    main.cullingMask = engine::Layers::Mask({"Default", "TransparentFX", "Ignore Raycast", "Water"});
    if (auto* control = rig.Get<CamControl>()) control->actor = model.getActorByID(model.playerActorId);
    // Switches off the whole object of every other listener found, with whatever else it carries,
    // not just the listener.
    for (const auto* listener : engine::World::Instance().FindAll<engine::AudioListener>())
        if (&listener->object() != &camera) listener->object().SetActive(false);
}

// A spot made for the indicator is taken exactly. Failing that, the place of the first cast member
// is used, then the goal's location, both raised by kAboveActor. With none of them the goal gets
// no mark, and the error names it.
void SetupGoalIndicator(const GoalVO& goal, const LevelSetup& setup) {
    Vec3 offset;
    const ArtCodeContract* spot = FindSpot(ArtLabels::GoalIndicatorPosition, goal.location);
    if (!spot) {
        offset = GoalIndicatorView::kAboveActor;
        if (!goal.cast.empty()) spot = FindSpot(ArtLabels::ActorPosition, goal.cast.front().spot);
        if (!spot) spot = FindSpot(ArtLabels::GoalLocation, goal.location);
    }
    if (!spot) return Log::Error("Could not find position for goal: {}", goal.id());
    // The mark follows this object rather than the spot itself, since the anchor may stand higher
    // than the spot.
    Object& anchor = Object::New("goal_" + goal.id(), spot->object().Parent());
    anchor.SetPosition(spot->object().Position() + offset);

    Object* panel = engine::World::Instance().FindWithTag(Tags::IndicatorPanel);
    if (!panel || !setup.goalIndicatorTemplate) return Log::Error("Could not instantiate new indicator for goal");
    Object& indicator = engine::widgets::AddChild(*panel, setup.goalIndicatorTemplate->Original());
    auto* view = indicator.GetBelow<GoalIndicatorView>();
    auto* widget = indicator.GetBelow<engine::Widget>();
    if (!view || !widget)
        return Log::Error("{} is missing on the goal indicator object", view ? "The widget" : "The indicator view");
    view->goalID = goal.id();
    view->anchor = &anchor;
    widget->FollowInScene(&anchor);
}

// Acts only in the one activity that the sheet names. A tutorial that is DONE stays so unless the
// sheet forces it; one left halfway isn't DONE and begins again at EXPLAIN.
void BeginTouchTagTutorial(const std::string& activity) {
    using Tutorials = Progress::Tutorials;
    using States = Tutorials::TagTutorialStates;
    Globals& globals = Globals::Instance();
    if (globals.Get<std::string>("sheet.config.touch_tag_tutorial_level.value") != activity) return;
    if (globals.Get<States>(Tutorials::touch_tag) == States::DONE &&
        !globals.Get<bool>("sheet.config.force_touch_tag_tutorial_ever_time.value"))
        return;
    globals.Set(Tutorials::touch_tag, States::EXPLAIN);
    globals.Set("runtime.touchtag.enabled", std::string("Tutorial"));
}

}  // namespace

void AdvModel::addComponentByTag(std::string_view tag) {
    // Each row holds a function, not the type itself, so the table can be constant and a type is
    // asked for only when its row matches.
    static constexpr std::array<std::pair<std::string_view, engine::ComponentType& (*)()>, 6> kViews{{
        {Tags::ConversationUI, &engine::TypeOf<ConversationUIView>},
        {Tags::RulesCheck, &engine::TypeOf<RulesCheckView>},
        {Tags::LevelSetup, &engine::TypeOf<SkyboxView>},
        {CommonTags::GameController, &engine::TypeOf<Adv::KeyboardInputView>},
        {CommonTags::Fade, &engine::TypeOf<FadeView>},
        {Tags::SpeedAccuracyModUI, &engine::TypeOf<SpeedAccuracyModView>},
    }};
    // The view is added to every object found with the tag. A tag without a row changes nothing.
    for (const auto& [viewTag, type] : kViews)
        if (viewTag == tag)
            for (Object* object : engine::World::Instance().FindAllWithTag(tag)) object->Add(type());
}

// Brings the spots' own players in line with whether their animation is valid at the moment. Only
// a looping player is started again; one that plays once stays still after its end. Animations
// whose spot is gone or has no ClipPlayer are passed over.
void AdvModel::UpdateAmbientAnimations() const {
    for (const auto& animation : ambientAnimations) {
        const Object* spot = animation->animationSpotObject.Get();
        auto* player = spot ? spot->GetBelow<engine::ClipPlayer>() : nullptr;
        if (!player) continue;
        if (!animation->isValid())
            player->Stop();
        else if (player->loop && !player->IsPlaying())
            player->Play(player->clip);
    }
}

bool AdvModel::IsAdventureDataLoaded() const {
    return IsCurrentLevelLoaded && AudioManager::Instance().IsAudioReady();
}

void AdvModel::StartWorldSetup() {
    // Nobody awaits the task, so SetupWorld has to deal with failures itself; an exception from
    // PrepareWorld goes to FailLoading.
    engine::MainQueue::Post([this] { SetupWorld().Drop(); });
}

engine::Task<> AdvModel::SetupWorld() {
    // The adventure may be left or launched anew during any wait. This number tells the runs
    // apart, and IsRunning is asked after the waiting loop and after each later wait, before the
    // world is touched again.
    const int launch = launch_;
    // Recordings that can't be had are not waited for.
    const double latest = engine::Clock::Instance().SinceStart() + kLongestWait;
    // Ends in one of three ways: level and audio are ready, the level is ready and the audio load
    // is over even without success, or the time is up.
    while (!IsAdventureDataLoaded() && !(IsCurrentLevelLoaded && audioLoad_.IsDone()) &&
           engine::Clock::Instance().SinceStart() < latest)
        co_await engine::Delay(kLookAgain * 1000);
    if (!IsRunning(launch)) co_return;
    List<std::shared_ptr<ActorAnimateParams>> animations;
    try {
        animations = PrepareWorld();
        // The first picture of a place takes longest. It is drawn while nothing moves.
        co_await engine::Delay(0);
        if (!IsRunning(launch)) co_return;
        AdvFiniteController::main().state().WorldIsSetUp();
        BeginTouchTagTutorial(id);
    } catch (...) {
        co_return FailLoading(std::current_exception(), "the world");
    }
    co_await engine::Delay(kUntilAmbientAnimations * 1000);
    if (!IsRunning(launch)) co_return;
    for (const auto& animation : animations) Dispatcher::Instance().Dispatch(AdvEvent::ACTOR_ANIMATE, animation);
}

// Runs without a pause, so no other work on the main queue sees a half-built world. It returns the
// animations meant for actors, which SetupWorld sends out later.
List<std::shared_ptr<ActorAnimateParams>> AdvModel::PrepareWorld() {
    TimingService& timing = TimingService::Instance();
    timing.Restart("Prepare World");
    const Object* holder = engine::World::Instance().FindWithTag(Tags::LevelSetup);
    const auto* setup = holder ? holder->Get<LevelSetup>() : nullptr;
    // SetupWorld catches this and reports that the world failed to load.
    if (!setup) throw std::runtime_error("the module's scene has no LevelSetup");
    // Comes before the table of spots, because SetupSkyboxCamera gives up when there is no main
    // camera.
    GetMainCamera().SetEnabled(true);
    ArtCodeContractLibrary& spots = ArtCodeContractLibrary::Instance();
    spots.RegisterAll();
    for (const auto& actor : actors) SetupWorldActor(*actor, *this);
    auto animations = SetupAmbientAnimations(*this);
    // Has to be known before the table runs, as SetupBoundaries decides by it which colliders stay
    // on.
    referencedBoundaries = StandingBoundaries(*this);
    for (const auto& [label, make] : kSpots)
        for (ArtCodeContract* spot : spots.FindAll(label)) make(*spot, *this);
    if (const auto player = getActorByID(playerActorId)) SetPlayerSpecificSettings(*player, configValues);
    for (const auto& actor : actors) {
        // Without an activityState there is nothing to restore and everyone stays at the first
        // spot. The actors count as placed either way.
        if (activityState) RestoreActorState(actor, *this);
        actor->isPlaced = true;
    }
    HandOutThings();
    SetupCamera(*setup, *this);
    // Of two goals in one place the earlier one's mark lies on top: who goes there out of turn skips nothing.
    for (const auto& goal : goals | std::views::reverse) SetupGoalIndicator(*goal, *setup);
    LetClicksThrough();
    timing.Stop("Prepare World");
    timing.Stop("Adventure Full Load");

    // A set, so several spots with the same id count as one tag: "door", "door" and "lamp" make
    // two entries.
    Set<std::string> tags;
    for (const ArtCodeContract* spot : spots.FindAll(ArtLabels::Touchtag)) tags.Add(spot->id);
    Globals::Instance().Set("runtime.adv.level_name", configValues.level_name);
    Globals::Instance().Set("runtime.adv.available_tags", Share(std::move(tags)));
    return animations;
}

// Does nothing when no object has the tag or that object has no LoadingScreen.
void AdvModel::RemoveLoadingScreen() {
    const Object* object = engine::World::Instance().FindWithTag(CommonTags::LoadingScreen);
    if (auto* screen = object ? object->Get<LoadingScreen>() : nullptr) screen->FadeOut();
}

}  // namespace game
