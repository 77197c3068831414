/*
 * Turns a tap into what it was meant for. Of asks for a script's thing first; after that it goes
 * to WhichWord while words are looked for, and to WhereTo otherwise. Both also try four points
 * around the tap, as a finger is less exact than a ray, but the tap's own point comes first and
 * they differ in when a neighbour may replace it.
 */
#include "game/presentation/cameras/tap_meaning.h"

#include <algorithm>

#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "game/characters/actor_view.h"
#include "game/core/store/globals.h"
#include "game/presentation/cameras/sight.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Physics;
using engine::Ray;
using engine::Vec2;
using Kind = TapMeaning::Kind;

namespace {

constexpr float kTapReach = 100, kSkyDistance = 1000;
/// What is farther from all ground, in metres, lies beyond the place.
constexpr float kOffGround = 2.5f;
/// In metres.
constexpr float kBehindPost = 0.5f;

using Seen = std::optional<engine::RayHit>;

const ActorView* PersonAt(const Seen& seen) { return seen ? seen->collider->object().GetAbove<ActorView>() : nullptr; }

// Followers are looked through unless a goal's mark belongs to them, as those can be talked to.
Seen Meet(const Ray& ray) {
    return Sight::First(
        ray, [](const ActorView& person) { return Sight::GoesAlong(person) && !GoalIndicatorView::Of(person); });
}

TapMeaning WhereTo(const engine::Camera& camera, Vec2 tap) {
    // It stands for who waits there.
    if (const auto* mark = GoalIndicatorView::ShownAt(tap)) return {.kind = Kind::Person, .place = mark->TalkPlace()};
    const auto points = Sight::UnderFinger(tap);
    std::array<Seen, points.size()> seen;
    std::ranges::transform(points, seen.begin(), [&](Vec2 point) { return Meet(camera.ScreenRay(point)); });
    // These are references into `seen`: when `here` is replaced below, the loop sees the new value
    // as its first entry. With `here` at 4 metres, left at 4.6 and right at 5, both sides lie more
    // than 0.5 behind it, so left takes over.
    auto& [here, left, right, below, above] = seen;
    // Nobody walks to a post: the tap was for what is behind it.
    if (here && !PersonAt(here) && left && right &&
        std::min(left->distance, right->distance) > here->distance + kBehindPost)
        here = left;
    // If the tap itself met a person, the first round returns. The neighbours therefore count only
    // when it didn't, and then only if they bear a mark.
    for (const Seen& one : seen) {
        const ActorView* person = PersonAt(one);
        if (GoalIndicatorView* mark = person ? GoalIndicatorView::Of(*person) : nullptr)
            return {.kind = Kind::Talk, .place = one->point, .mark = mark};
        // Not whoever stands beside them.
        if (PersonAt(here)) return {.kind = Kind::Person, .place = here->point};
    }
    // Far houses and the sky lead to the place's edge, which isn't drawn.
    if (!here || !engine::Navigation::Instance().Nearest(here->point, kOffGround)) {
        // Looks no farther than what was seen, or 100 metres where that was nothing. Hits come
        // nearest first, so the last is the farthest solid in that reach.
        const auto solids = Physics::Instance().RaycastAll(camera.ScreenRay(tap), here ? here->distance : kTapReach,
                                                           Physics::kDefaultMask, Physics::Triggers::Ignore);
        if (!solids.empty()) return {.kind = Kind::Ground, .place = solids.back().point};
    }
    // Reached with an empty `here` if no solid was found either: the default meaning is the sky.
    return here ? TapMeaning{.kind = Kind::Ground, .place = here->point} : TapMeaning();
}

/// What is seen somewhere, with its words.
struct Tagged {
    TapMeaning meaning;
    bool isPerson = false;
    /// It has no shape of its own, and something thin may stand before it.
    bool isArea = false;
};

std::vector<std::string> WordsOf(const engine::Collider& seen) {
    std::vector<std::string> words;
    if (const auto* shape = dynamic_cast<const DrawnShape*>(&seen)) words = shape->words;
    // Words come from two places, the drawn shape's own list and the labelled spots on the same
    // object, and are joined.
    for (const ArtCodeContract* spot : seen.object().GetAll<ArtCodeContract>())
        if (spot->label == ArtLabels::Touchtag) words.push_back(spot->id);
    return words;
}

/// None where the sky is.
std::optional<Tagged> TaggedAlong(const Ray& ray) {
    // Sight::Along would drop the areas, but one that bears words counts here. Those without words
    // are looked through, while a shape ends the search even if it has none.
    for (const engine::RayHit& hit : Physics::Instance().RaycastAll(ray, INFINITY, Sight::kMask)) {
        Tagged met{{.kind = Kind::Word, .place = hit.point, .words = WordsOf(*hit.collider)},
                   hit.collider->object().GetAbove<ActorView>() != nullptr,
                   !Sight::IsSeen(hit)};
        if (!met.isArea || !met.meaning.words.empty()) return met;
    }
    return std::nullopt;
}

TapMeaning WhichWord(const engine::Camera& camera, Vec2 tap) {
    const Ray ray = camera.ScreenRay(tap);
    std::optional<Tagged> tagged;
    for (const Vec2 point : Sight::UnderFinger(tap)) {
        auto met = TaggedAlong(camera.ScreenRay(point));
        const auto far = [&](const Tagged& one) { return Distance(ray.origin, one.meaning.place); };
        // With an area met at 10 metres, a neighbour's word at 8 stands before it and wins; one at
        // 12 lies behind and is left out.
        const bool isBehind = met && tagged && tagged->isArea && far(*met) > far(*tagged);
        // The tap's own result is taken even without words. After that a neighbour needs words to
        // replace it.
        if (point == tap || (met && !met->meaning.words.empty() && !isBehind)) tagged = std::move(met);
        // A person or a shape with words is final. An area isn't, so the search goes on for
        // something thin before it.
        if (tagged && (tagged->isPerson || (!tagged->meaning.words.empty() && !tagged->isArea))) break;
    }
    if (tagged) return std::move(tagged->meaning);
    return {.kind = Kind::Sky, .place = ray.At(kSkyDistance), .words = {"sky_n"}};
}

}  // namespace

TapMeaning TapMeaning::Of(const engine::Camera& camera, Vec2 tap) {
    const bool isForWords = Globals::Instance().Get<bool>("runtime.touchtag.enabled");
    const Ray ray = camera.ScreenRay(tap);
    if (const auto* thing = ScriptItemView::Meant(ray)) {
        TapMeaning meaning{.kind = Kind::Thing, .thing = thing};
        // Lies on the ray, as far away as the thing's origin, and so under the finger rather than
        // at the origin.
        meaning.place = ray.At(Distance(ray.origin, thing->object().Position()));
        if (isForWords) meaning.words = {thing->itemID};
        return meaning;
    }
    return isForWords ? WhichWord(camera, tap) : WhereTo(camera, tap);
}

}  // namespace game
