/*
 * Tells where the enabled HUD parts lie and finds room beside them. The parts keep themselves in
 * one shared list, from which Places makes rectangles. The other methods compare these with a
 * widget or a wanted rectangle and answer with an offset or a new place, moving nothing
 * themselves.
 */
#include "game/presentation/displays/hud_part.h"

#include "engine/core/instances.h"
#include "engine/widgets/ui_root.h"

namespace game {

using engine::Rect;
using engine::Vec3;

namespace {

struct HudParts {
    // Not owned. Each part adds itself in Enabled and must leave in Disabled, or its pointer would
    // outlive it.
    std::vector<HudPart*> all;
};

Rect PlaceOf(const engine::Widget& widget) {
    const auto corners = widget.Corners();
    const auto* root = widget.object().GetAbove<engine::UiRoot>();
    // Brings two opposite corners into the root's own space, so that parts and widgets under it
    // can be compared. Without a root the corners are used as they are.
    const Vec3 low = root ? root->object().ToLocal(corners[0]) : corners[0];
    const Vec3 high = root ? root->object().ToLocal(corners[2]) : corners[2];
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Overlap(const Rect& one, const Rect& other) {
    // Both directions must overlap by more than kSlight: spans 0 to 100 and 95 to 200 share only 5
    // and don't count.
    return std::min(one.Right(), other.Right()) - std::max(one.x, other.x) > HudPart::kSlight &&
           std::min(one.Top(), other.Top()) - std::max(one.y, other.y) > HudPart::kSlight;
}

}  // namespace

void HudPart::Enabled() { engine::Single<HudParts>().all.push_back(this); }
void HudPart::Disabled() { std::erase(engine::Single<HudParts>().all, this); }

std::vector<Rect> HudPart::Places() {
    std::vector<Rect> places;
    for (const HudPart* part : engine::Single<HudParts>().all)
        if (const auto* widget = part->Get<engine::Widget>(); widget && widget->IsShown() && widget->FinalAlpha() > 0)
            places.push_back(PlaceOf(*widget));
    return places;
}

bool HudPart::Hides(const std::vector<Rect>& places, const engine::Widget& widget) {
    const Rect place = PlaceOf(widget);
    return std::ranges::any_of(places, [&](const Rect& other) { return Overlap(place, other); });
}

float HudPart::WayDown(std::vector<Rect> places, const engine::Widget& widget) {
    const Rect place = PlaceOf(widget);
    Rect lower = place;
    // One after another from the top, as the way down may lead behind the next.
    std::ranges::sort(places, std::greater(), &Rect::Top);
    for (const Rect& other : places)
        if (other.y + other.Top() > 0 && Overlap(lower, other)) lower.y = other.y - lower.height;
    return place.y - lower.y;
}

engine::Vec2 HudPart::WayClear(std::vector<Rect> places, const engine::Widget& widget, float edge) {
    const Rect place = PlaceOf(widget);
    Rect clear = place;
    clear.y -= WayDown(places, widget);
    // From right to left, so that each step to the left meets the next part in turn.
    std::ranges::sort(places, std::greater(), &Rect::Right);
    for (const Rect& other : places)
        if (Overlap(clear, other)) clear.x = other.x - clear.width;
    if (clear.x < edge) {
        // Going left has left the screen, so the search starts again from the first place, or the
        // edge if that is further right, and goes right. The way down is kept.
        clear.x = std::max(place.x, edge);
        std::ranges::sort(places, {}, &Rect::x);
        for (const Rect& other : places)
            if (Overlap(clear, other)) clear.x = other.Right();
    }
    return {clear.x - place.x, clear.y - place.y};
}

Rect HudPart::Free(const Rect& wanted, const Rect& screen) {
    const std::vector<Rect> places = Places();
    const auto isFree = [&](const Rect& one) {
        return std::ranges::none_of(places, [&](const Rect& other) { return Overlap(one, other); });
    };
    if (isFree(wanted)) return wanted;
    for (float size = 1; size > 0.5f; size -= 0.05f) {
        const float width = wanted.width * size, height = wanted.height * size;
        // Keeps a smaller rectangle centred on the wanted one: at 0.8 a width of 100 becomes 80
        // and x moves by 10.
        const float x = wanted.x + (wanted.width - width) / 2, y = wanted.y + (wanted.height - height) / 2;
        std::vector<Rect> free;
        for (const Rect& place : places) {
            free.emplace_back(place.x - width, y, width, height);
            free.emplace_back(x, place.Top(), width, height);
            free.emplace_back(x, place.y - height, width, height);
        }
        std::erase_if(free, [&](const Rect& one) {
            return one.x < screen.x || one.y < screen.y || one.Top() > screen.Top() || !isFree(one);
        });
        const auto way = [&](const Rect& one) { return std::abs(one.x - x) + std::abs(one.y - y); };
        // The first size with a free place wins, even if a smaller one would lie nearer; among
        // equals in size the shortest way counts.
        if (!free.empty()) return std::ranges::min(free, {}, way);
    }
    // With no free place at these sizes the wanted one comes back though it is covered, so callers
    // can't take the result as proof of being free.
    return wanted;
}

}  // namespace game
