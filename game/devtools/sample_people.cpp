/*
 * Fills a place with avatars and keeps them busy. Live makes every body first, waits a frame, and
 * then lets Begin hand each one a controller and start the routines that lead the player or the
 * strollers; Talk comes last. `actors_` has the order of `people`, so one index serves both. The
 * first entry has a special part: followers go after it, and LateFrame keeps the camera with it.
 */
#include "game/devtools/sample_people.h"

#include <algorithm>

#include "engine/animation/lip_sync_player.h"
#include "engine/assets/resources.h"
#include "engine/core/clock.h"
#include "engine/scene/world.h"
#include "game/characters/animation/eye_focus_view.h"
#include "game/characters/avatar/looks/appearance_json_dump.h"
#include "game/characters/avatar/looks/appearance_json_parser.h"
#include "game/characters/avatar/looks/avatar_data.h"
#include "game/characters/movement/click_controller.h"
#include "game/characters/movement/engaged_in_place.h"
#include "game/characters/movement/keyboard_controllers.h"
#include "game/characters/movement/movement_disabled.h"
#include "game/characters/movement/nav_follow.h"
#include "game/characters/movement/nav_hybrid.h"
#include "game/core/store/globals.h"

namespace game {

using engine::Object;
using ActorPtr = std::shared_ptr<ActorVO>;

namespace {
// A spot "door" is the object "actorPosition__door". The result is null when there is none, so
// callers test it.
Object* Spot(const std::string& name) { return engine::World::Instance().FindByName("actorPosition__" + name); }
}  // namespace

engine::Routine SamplePeople::Live() {
    co_await AvatarData::StartLoadingAvatarsAsync();
    for (const Person& person : people) actors_.push_back(Make(person));
    AvatarData::EndLoadingAvatars();
    // Controllers can take over once they have started.
    co_await engine::NextFrame();
    // A second loop, so that `actors_` is complete when Begin looks into it.
    for (size_t i = 0; i < people.size(); ++i) Begin(actors_[i], people[i]);
    if (!lines.empty()) Run(Talk());
}

// The look serves as the object's name and as the actor's id, and Talk finds speakers by that id.
// If two people share a look, the first of them speaks.
ActorPtr SamplePeople::Make(const Person& person) {
    Object& body = AvatarData::CreateAvatar(person.look);
    body.SetName(person.look);
    body.Add<EyeFocusView>();
    if (person.does == Does::Play) body.Add<KeyboardAnimator>().jump = 0;
    if (!person.wears.IsNull()) {
        auto& parser = body.Add<AppearanceJSONParser>();
        parser.InitializeAppearance(person.wears.Dump());
        parser.UpdateAppearance();
    }
    if (person.does == Does::Play) {
        body.Add<AppearanceJSONDump>().model = (*std::ranges::find_if(body.Children(), &Object::IsActive))->Name();
        body.Add<ManualJSONDump>();
    }
    // With an unknown spot the body stays where it was created.
    if (const Object* spot = Spot(person.spot)) body.Get<ActorMovement>()->Teleport(spot->Position(), spot->Rotation());
    auto actor = std::make_shared<ActorVO>();
    actor->SetId(person.look);
    // One body stands for all three, so it makes no difference which of them is asked for.
    actor->sceneObject = actor->maleObject = actor->femaleObject = body;
    return actor;
}

void SamplePeople::Begin(const ActorPtr& actor, const Person& person) {
    Object& body = *actor->sceneObject;
    auto& crossbar = *body.Get<ActorControllerCrossbar>();
    switch (person.does) {
        case Does::Play:
            body.Add<ClickController>();
            body.Get<NavHybrid>()->SetRunDistance(8);
            // The first target is the place where the body already stands.
            body.Get<NavHybrid>()->navInfo().NavigateTo(body.Position());
            crossbar.SetController(body.Get<NavHybrid>());
            Run(LeadByKeys(body));
            // Taken after Make has put the body on its spot, so the distance set up in the scene
            // is the one the camera keeps.
            if (camera) fromPlayer_ = camera->Position() - body.Position();
            break;
        case Does::Follow:
            // The one followed is the first entry of `people`, whatever that one does.
            body.Get<NavFollow>()->Follow(actors_.front());
            crossbar.SetController(body.Get<NavFollow>());
            break;
        case Does::Talk:
            crossbar.SetController(body.Get<EngagedInPlace>());
            break;
        case Does::Sit:
            body.Get<MovementDisabled>()->GetAnimatorContext()->sitOnChair = true;
            crossbar.SetController(body.Get<MovementDisabled>());
            break;
        case Does::Stroll:
            crossbar.SetController(body.Get<NavHybrid>());
            // The index comes from the address, so `person` has to be the element of `people`
            // itself, as it is in Live; a copy would give a meaningless number.
            Run(Stroll(actor, size_t(&person - people.data())));
    }
}

// Switches the player between keys and taps. `isLed` holds the state before the change waited for:
// in the first pass it is false, so the wait ends when a key leads, and the KeyboardAnimator takes
// over; in the next it is true, and letting go brings NavHybrid back.
engine::Routine SamplePeople::LeadByKeys(engine::Ref<Object> player) {
    for (bool isLed = false;; isLed = !isLed) {
        co_await engine::Until([=] { return !player || KeyboardController::IsGoing() != isLed; });
        if (!player) co_return;
        auto& taps = *player->Get<NavHybrid>();
        // Done at both changes, so that a route from an earlier tap is given up and not resumed
        // after the keys.
        taps.navInfo().StopHere();
        player->Get<ActorControllerCrossbar>()->SetController(
            isLed ? static_cast<engine::Component*>(&taps) : player->Get<KeyboardAnimator>());
    }
}

// `next` begins as the stroller's own index. With four people the step is 3, so the second one (1)
// goes to the spots 0, 3, 2 and then 1.
engine::Routine SamplePeople::Stroll(ActorPtr actor, size_t next) {
    while (actor->sceneObject) {
        NavCommon& way = actor->sceneObject->Get<NavHybrid>()->navInfo();
        // Each goes from spot to spot in an order of their own.
        next += people.size() / 2 + 1;
        if (const Object* spot = Spot(people[next % people.size()].spot)) way.NavigateTo(spot->Position());
        // Lets a frame pass before complete() is asked about the new target.
        co_await engine::NextFrame();
        const double start = engine::Clock::Instance().GameTime();
        // Twenty seconds are the limit, so a target that can't be reached doesn't hold anybody up.
        // The body is tested first because it may vanish during the wait.
        co_await engine::Until([actor, start] {
            return !actor->sceneObject || engine::Clock::Instance().GameTime() > start + 20 ||
                   actor->sceneObject->Get<NavHybrid>()->navInfo().complete();
        });
    }
}

// Needs at least one line, which Live checks before it starts this.
engine::Routine SamplePeople::Talk() {
    auto& resources = engine::Resources::Instance();
    for (size_t i = 0;; i = (i + 1) % lines.size()) {
        const std::string file = "sound/voices/" + lines[i];
        // "anna_hello" belongs to the actor "anna". The underscore keeps "ann" from matching as
        // well.
        const auto speaker = std::ranges::find_if(
            actors_, [&](const ActorPtr& actor) { return lines[i].starts_with(actor->id() + "_"); });
        // A line without a speaker ends the talk for good, not just that line.
        if (speaker == actors_.end()) co_return;
        Globals::Instance().Set("runtime.adv.speaker", *speaker);
        const engine::Ref<engine::LipSyncPlayer> player = (*speaker)->sceneObject->GetBelow<engine::LipSyncPlayer>();
        player->Play(resources.LoadText(file).value_or(""), resources.LoadClip(file));
        co_await engine::Until([player] { return !player || !player->IsPlaying(); });
        co_await engine::Seconds(0.7);
    }
}

void SamplePeople::LateFrame() {
    // `fromPlayer_` keeps its default until Begin has set up a player, so this test also keeps
    // front() from being called on an empty list. It has to stay before it.
    if (!camera || fromPlayer_ == engine::Vec3() || !actors_.front()->sceneObject) return;
    const engine::Vec3 place = actors_.front()->sceneObject->Position() + fromPlayer_;
    // Covers a share of what is left, so the camera trails and eases in: a frame time of 0.02
    // moves it by 0.06 of the way.
    camera->SetPosition(Lerp(camera->Position(), place, engine::Clock::Instance().Frame() * 3));
}

}  // namespace game
