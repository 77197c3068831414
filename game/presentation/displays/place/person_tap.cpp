#include "game/presentation/displays/place/person_tap.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/widgets/touch/touch_events.h"
#include "game/adventure/actions/script_action_item_pickup_trigger.h"
#include "game/adventure/adv_model.h"
#include "game/characters/actor_view.h"
#include "game/core/common_tags.h"
#include "game/core/store/globals.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/script_item_view.h"

namespace game {

namespace {

/// A thing that a script has put there may lie before somebody, or be seen past them: people's hulls are wider than
/// they are.
bool IsForThing(const engine::Ray& ray, const engine::Object& person) {
    constexpr float kHalfHead = 0.15f;
    const bool isBeside = Sight::Beside(ray, person) > kHalfHead;
    return ScriptItemView::Meant(ray, isBeside ? INFINITY : engine::Distance(ray.origin, person.Position()));
}

/// Where several goals share a place, the one whose mark is seen: the one to do now, or else the last in the panel.
GoalIndicatorView* MarkOf(const ActorView& person) {
    GoalIndicatorView* mark = nullptr;
    for (GoalIndicatorView* one : engine::World::Instance().FindAll<GoalIndicatorView>()) {
        if (one->IsTalkWith(person.actorID)) return one;
        if (one->StandsOver(person.object().Position()) && !(mark && mark->IsPresent())) mark = one;
    }
    return mark;
}

/// Before the quest's page was seen there are no marks, and while a search is on either.
void TellWhoTalks() {
    if (ScriptActionItemPickupTrigger::IsSearchOn()) return HintView::Show("nobody_knows");
    const auto marks = engine::World::Instance().FindAll<GoalIndicatorView>();
    if (marks.empty() || AdvModel::Instance().activeGoal()) return;
    const bool isInPicture = std::ranges::any_of(marks, [](const auto* mark) { return mark->Seen() != nullptr; });
    HintView::Show(isInPicture ? "who_talks" : "flag_tells");
}

}  // namespace

void PersonTap::OnClick() {
    const engine::Camera* camera = engine::Camera::Main();
    // Who looks for words wants to know what the person is called.
    if (!camera || Globals::Instance().Get<bool>("runtime.touchtag.enabled")) return;
    const engine::Vec2 tap = engine::TouchEvents::Instance().LastPosition();
    for (const engine::Vec2 point : Sight::UnderFinger(tap)) {
        const auto seen = Sight::First(camera->ScreenRay(point));
        const ActorView* person = seen ? seen->collider->object().GetAbove<ActorView>() : nullptr;
        if (!person || person->object().Tag() == CommonTags::Player) continue;
        if (IsForThing(camera->ScreenRay(tap), person->object())) return;
        if (GoalIndicatorView* mark = MarkOf(*person)) return mark->onClick();
        // Beside somebody it was meant for the ground.
        if (point == tap) TellWhoTalks();
    }
}

}  // namespace game
