#include "game/presentation/displays/hud_part.h"

#include "engine/core/instances.h"
#include "engine/widgets/ui_root.h"

namespace game {

using engine::Rect;
using engine::Vec3;

namespace {

struct HudParts {
    std::vector<HudPart*> all;
};

Rect PlaceOf(const engine::Widget& widget) {
    const auto corners = widget.Corners();
    const auto* root = widget.object().GetAbove<engine::UiRoot>();
    const Vec3 low = root ? root->object().ToLocal(corners[0]) : corners[0];
    const Vec3 high = root ? root->object().ToLocal(corners[2]) : corners[2];
    return {low.x, low.y, high.x - low.x, high.y - low.y};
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

bool HudPart::Hides(const std::vector<Rect>& places, const engine::Widget& widget, float slight) {
    const Rect place = PlaceOf(widget);
    return std::ranges::any_of(places, [&](const Rect& other) {
        return std::min(place.Right(), other.Right()) - std::max(place.x, other.x) > slight &&
               std::min(place.Top(), other.Top()) - std::max(place.y, other.y) > slight;
    });
}

}  // namespace game
