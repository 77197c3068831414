/*
 * Keeps one effect object for each highlighted widget and updates it in every frame. Follow fills
 * the configs, which say what is to be shown; Frame works through them, and ShowEffect makes the
 * missing effects, puts them on a panel of the right level and lets the derived class place them.
 * Widgets that are gone or whose effect fails are removed through TutorialService. The free
 * functions and the crossing of lines with edges serve the derived views' geometry.
 */
#include "game/ui/tutorial/tutorial_effect_view.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/widgets/button.h"
#include "engine/widgets/touch/activation.h"

namespace game {

using engine::Object;
using engine::Vec3;

namespace {
/// The depth of what explains the only widget that the mask leaves in reach.
constexpr int kOverMask = 500;
}  // namespace

const engine::Widget& FaceOf(const engine::Widget& widget) {
    const engine::Button* button = widget.Get<engine::Button>();
    // Without a button, or with one that has no target, the widget is its own face.
    return button && button->target ? *button->target : widget;
}

int ToUnits(float length, float scale) {
    // What is scaled to nothing would need an endless size.
    constexpr float kMost = 1e6f;
    // A whole number of units may have come out a little less.
    constexpr float kRounding = 1e-3f;
    // The fraction is cut off after 1 is added, so 2.5 gives 3 and so does an exact 2. The small
    // extra makes 1.9999 give 3 as well, so the size doesn't jump between frames. The limit keeps
    // the value within an int.
    return scale > 0 ? int(std::min(length / scale + 1 + kRounding, kMost)) : 0;
}

engine::Quat TurnUpTo(Vec3 direction) {
    // An object's up is at 90 degrees, hence the subtraction: (0, 1) gives no turn and (1, 0)
    // gives -90. The z of the direction is ignored.
    return engine::Quat::AroundAxis(Vec3::Forward(), std::atan2(direction.y, direction.x) * engine::kRadiansToDegrees - 90);
}

void TutorialEffectView::init() {
    for (Object* child : object().Children()) engine::Destroy(child);
}

void TutorialEffectView::SetButton(const Widget& widget, const HighlightSettings& settings) {
    // An effect that exists already is kept and gets the new settings in the next frame.
    configs.insert_or_assign(widget, settings);
}

void TutorialEffectView::RegisterObject(const Widget& widget, Object& effect) { effects.insert_or_assign(widget, effect); }

void TutorialEffectView::RemoveExcludedButtons(const Set<Widget>& widgets) {
    // Collected first, because Drop removes entries from the dictionary that this loop walks
    // through.
    std::vector<Widget> excluded;
    for (const auto& [widget, settings] : configs)
        if (!widgets.Has(widget)) excluded.push_back(widget);
    for (const Widget& widget : excluded) Drop(widget);
    // Comes after the drops, which may have emptied a panel; entries whose panel was destroyed
    // elsewhere go too.
    std::erase_if(panels, [](const auto& entry) {
        Object* panel = entry.second.Get();
        if (panel && panel->ChildCount() > 0) return false;
        engine::Destroy(panel);
        return true;
    });
}

void TutorialEffectView::Drop(const Widget& widget) {
    if (const auto* effect = effects.Find(widget); effect && *effect) {
        // Detached first, so that its panel no longer counts it as a child when the empty panels
        // are looked for.
        engine::Detach(**effect);
        engine::Destroy(effect->Get());
    }
    effects.Remove(widget);
    configs.Remove(widget);
}

void TutorialEffectView::Frame() {
    if (configs.empty()) return;
    std::vector<Widget> lost;
    // What is made here may highlight something itself.
    const Dictionary<Widget, HighlightSettings> now = configs;
    for (const auto& [widget, settings] : now) {
        // A widget that was destroyed counts as lost without an error in the log; one that is
        // still there is lost only when its effect fails.
        if (widget && engine::Guarded("a tutorial effect", [&] { ShowEffect(widget, settings); })) continue;
        if (widget)
            engine::Log::Error(
                "TUTORIAL: Failed to update a highlighted object. Disabling highlight out of precaution. THIS IS A REAL "
                "ERROR, the tutorial system is failing for some reason, FIX IT. However, it is fully recoverable :-)");
        lost.push_back(widget);
    }
    for (const Widget& widget : lost) {
        // Goes through the service, so that the widget's highlights of other styles end too.
        // Guarded, so that one failure doesn't keep the remaining widgets from being removed.
        engine::Guarded("removing a highlight", [&] { TutorialService::Instance().Remove(widget); });
        // Its event may have got lost inside another one.
        if (configs.Has(widget)) Drop(widget);
    }
}

void TutorialEffectView::ShowEffect(const Widget& widget, const HighlightSettings& settings) {
    const auto* known = effects.Find(widget);
    // An effect that was destroyed elsewhere is empty here and is made anew.
    Object* effect = known ? known->Get() : nullptr;
    if (effect) {
        effect->SetActive(widget->object().IsActive());
        // A hidden effect isn't placed; it catches up in the frame in which its widget is active
        // again.
        if (!effect->IsActiveSelf()) return;
    } else {
        effect = &CreateEffect(widget, settings);
        // Known before it is placed, so that it goes when that fails.
        RegisterObject(widget, *effect);
    }
    // The parent is settled before the effect is placed, since placing may depend on the panel
    // above it, as in TextView::KeepOnScreen.
    SetPanelDepth(*widget, *effect);
    ReconfigureEffect(widget, *effect, settings);
}

void TutorialEffectView::SetPanelDepth(const engine::Widget& widget, Object& effect) {
    const engine::Panel* drawnBy = widget.GetPanel();
    // A widget without a panel ends up with depth 0 in the scene's band, one on a panel of depth 3
    // with 4.
    auto [band, depth] = drawnBy ? drawnBy->GetLevel() : std::pair(engine::Band::Scene, -1);
    ++depth;
    const bool isMasked = std::ranges::any_of(TutorialService::Instance().highlights(HighlightStyle::MODAL),
                                              [&](const auto& entry) { return entry.first.Get() == &widget; });
    // Only widgets with a MODAL highlight are lifted to the mask's band; one that is already there
    // or higher keeps its own level plus one.
    if (isMasked && band < engine::Band::Mask) std::tie(band, depth) = std::pair(engine::Band::Mask, kOverMask);
    engine::Ref<Object>& panel = panels[{band, depth}];
    if (!panel) {
        // Made inactive, so that layer, band and depth are set before the panel comes to life.
        Object& made = Object::NewInactive(engine::Format("Panel at {}", depth), &object());
        made.SetLayer(object().Layer());
        engine::Panel& own = made.Add<engine::Panel>();
        own.SetBand(band);
        own.SetDepth(depth);
        made.SetActive(true);
        panel = made;
    }
    // The level is worked out anew in each frame, so an effect changes its panel when its widget
    // does.
    if (effect.Parent() != panel.Get()) effect.SetParent(panel.Get());
}

Object& TutorialEffectView::AddCopy(Object& parent, const engine::Ref<Object>& original) {
    // Frame catches this and removes the widget's highlights.
    if (!original) throw std::runtime_error("the template of a tutorial effect isn't set");
    return engine::widgets::AddChild(parent, *original);
}

std::optional<Vec3> TutorialEffectView::GetIntersection(const engine::Widget& widget, Vec3 start, Vec3 end) {
    const std::array<Vec3, 4> corners = widget.Corners();
    // The edges are tried in the order of the corners, the last one joining the last corner to the
    // first. A way from the middle of the widget to a point outside, as in TextView::UseArrow,
    // crosses its outline once.
    for (size_t i = 0; i < corners.size(); ++i)
        if (const auto point = EdgePoint(start, end, corners[(i + 1) % corners.size()], corners[i])) return point;
    return std::nullopt;
}

std::optional<Vec3> TutorialEffectView::EdgePoint(Vec3 center, Vec3 endPoint, Vec3 corner1, Vec3 corner2) {
    const Vec3 edge = corner2 - corner1, way = endPoint - center;
    const float den = way.y * edge.x - way.x * edge.y;
    // Zero when the way and the edge are parallel or one of them has no length.
    if (den == 0) return std::nullopt;
    const Vec3 from = center - corner1;
    // Both values are shares from 0 to 1. For a way from (0, 0) to (10, 0) and an edge from (1,
    // -1) to (1, 1), den is -20, alongEdge 0.5 and alongWay 0.1, which gives the point (1, 0).
    const float alongEdge = (way.y * from.x - way.x * from.y) / den;
    const float alongWay = (from.x * edge.y - from.y * edge.x) / den;
    // Written as a negation so that values that aren't numbers count as no crossing.
    if (!(alongEdge >= 0 && alongEdge <= 1 && alongWay >= 0 && alongWay <= 1)) return std::nullopt;
    return corner1 + edge * alongEdge;
}

}  // namespace game
