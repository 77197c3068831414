/*
 * Draws a text box beside each highlighted widget and an arrow between the two. OnText only hands
 * the widgets and their settings to the base class; its Frame then calls CreateEffect once for a
 * widget and ReconfigureEffect while the effect is shown. A TextElements component on the box
 * keeps the prepared texts and the arrow's parts from one frame to the next, so they are reused
 * rather than made again.
 */
#include "game/ui/texts/text_view.h"

#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/ui_root.h"
#include "game/core/events/dispatcher.h"
#include "game/core/i_language_service.h"
#include "game/core/store/provided.h"
#include "game/ui/tutorial/tutorial_service_event.h"

namespace game {

using engine::Object;
using engine::Vec3;

// init() destroys the children of this object, so it runs before an event can lead to effects
// below it.
void TextView::Start() {
    init();
    Dispatcher::Instance().AddListener(TutorialServiceEvent::LABEL, engine::Bind<&TextView::OnText>(this));
}

// Settings that hold no TextBoxVO arrive as empty ones, for which ReconfigureEffect takes
// GetDefaultConfig().
void TextView::OnText() { Follow<TextBoxVO>(HighlightStyle::LABEL); }

Object& TextView::CreateEffect(const Widget&, const HighlightSettings&) {
    Object& box = AddCopy(object(), textBoxPrefab);
    // SetText and ConfigureArrow dereference this component without a check, so each box needs it
    // from the start.
    box.Add<TextElements>();
    return box;
}

void TextView::ReconfigureEffect(const Widget& widget, Object& effect, const HighlightSettings& settings) {
    const TextBoxVO config = SettingsOr(settings, GetDefaultConfig());
    SetText(effect, config);
    // The box must lie in its final place before the arrow is made, since the arrow ends at the
    // box's edge.
    SetPosition(*widget, effect, config);
    ConfigureArrow(*widget, effect);
}

void TextView::SetText(Object& box, const TextBoxVO& settings) {
    const float multiplier = Globals::Instance().Get<float>("sheet.config.arabic_line_width_multiplier.value");
    TextElements& elements = *box.Get<TextElements>();
    for (engine::Label* label : box.GetAllBelow<engine::Label>()) {
        TextElements::Prepared& prepared = elements.labels[label];
        // HandleText runs only when the text or the multiplier differs from what was prepared for
        // this label; in other frames the stored result is shown again.
        if (prepared.text != settings.text || prepared.multiplier != multiplier)
            prepared = {settings.text, multiplier,
                        Provided<ILanguageService>::Instance().HandleText(settings.text, *label, -1, multiplier)};
        label->SetText(prepared.shown);
    }
}

void TextView::SetPosition(const engine::Widget& widget, Object& box, const TextBoxVO& settings) {
    // The angle is in radians. The default of 2 with an offset of 0.5 moves the box by about
    // (-0.21, 0.45) from the widget's place.
    const Vec3 way{std::cos(settings.angle), std::sin(settings.angle), 0};
    box.SetPosition(widget.object().Position() + way * settings.offset);
    KeepOnScreen(box);
}

void TextView::KeepOnScreen(Object& box) {
    const engine::Widget* frame = box.GetBelow<engine::Widget>();
    const engine::Panel* panel = box.GetAbove<engine::Panel>();
    // In a 3D scene there is no edge.
    if (!frame || !panel || !box.GetAbove<engine::UiRoot>()) return;
    constexpr float kMargin = 12;
    engine::Bounds bounds;
    // The corners are measured in the panel's space, as WayInside expects the rectangle there.
    for (const Vec3 corner : frame->Corners()) bounds.Add(panel->object().ToLocal(corner));
    const Vec3 size = bounds.Size();
    // The margin is added on both sides: a frame from 0 to 200 is tested as one from -12 to 212.
    const engine::Vec2 inwards = panel->WayInside(
        {bounds.min.x - kMargin, bounds.min.y - kMargin, size.x + 2 * kMargin, size.y + 2 * kMargin});
    // The way inside is in the panel's axes and has to be turned into the world's before it is
    // added to a world position.
    if (inwards != engine::Vec2{}) box.SetPosition(box.Position() + panel->object().World().Direction(inwards));
}

// The arrow

void TextView::ConfigureArrow(const engine::Widget& widget, Object& box) const {
    const engine::Widget* frame = box.GetBelow<engine::Widget>();
    if (!frame) return;
    TextElements& elements = *box.Get<TextElements>();
    if (const std::optional<Way> way = UseArrow(widget, *frame)) return CreateArrow(*way, box, elements);
    // While the widgets overlap too far for an arrow, both parts go. The cleared references let
    // CreateArrow make new ones once there is a way again.
    engine::Destroy(elements.arrowTip.Get());
    engine::Destroy(elements.arrowShaft.Get());
    elements.arrowTip = elements.arrowShaft = nullptr;
}

std::optional<TextView::Way> TextView::UseArrow(const engine::Widget& widget1, const engine::Widget& widget2) {
    const Vec3 from = widget1.WorldCenter(), to = widget2.WorldCenter();
    // Both points lie on the line between the centres. For widgets 2 wide, centred at x 0 and x
    // 10, the way runs from 1 to 9.
    const auto start = GetIntersection(widget1, from, to), end = GetIntersection(widget2, from, to);
    if (!start || !end) return std::nullopt;
    return Way{*start, *end};
}

void TextView::CreateArrow(const Way& way, Object& parent, TextElements& elements) const {
    const Vec3 direction = way.end - way.start;
    if (!elements.arrowTip) elements.arrowTip = AddCopy(parent, arrowTipPrefab);
    Object& tip = *elements.arrowTip;
    tip.SetPosition(way.start);
    const engine::Sprite* sprite = tip.GetBelow<engine::Sprite>();
    const bool liesAlong = sprite && sprite->GetPivot() == engine::Pivot::Left;
    // The direction turned a quarter to the left becomes the up, so that the right points along
    // the way: for (1, 0) the up is (0, 1), which is no turn.
    tip.SetRotation(TurnUpTo(liesAlong ? Vec3{-direction.y, direction.x, 0} : direction));
    Way rest = way;
    if (liesAlong) {
        // Read only after the tip has been placed and turned, because the corners move with it.
        const std::array<Vec3, 4> corners = sprite->Corners();
        rest.start = (corners[2] + corners[3]) * 0.5f;
    }
    CreateShaft(rest, parent, elements);
}

void TextView::CreateShaft(const Way& way, Object& parent, TextElements& elements) const {
    const Vec3 direction = way.end - way.start;
    if (!elements.arrowShaft) elements.arrowShaft = AddCopy(parent, arrowShaftPrefab);
    Object& shaft = *elements.arrowShaft;
    // The shaft is placed by its middle, so it reaches both ends only if its picture is centred on
    // its place.
    shaft.SetPosition((way.start + way.end) * 0.5f);
    shaft.SetRotation(TurnUpTo(direction));
    // A sprite gets its size in its own units, a length of 3 at a scale of 0.01 giving 301;
    // without one the object itself is stretched.
    if (engine::Sprite* sprite = shaft.GetBelow<engine::Sprite>())
        sprite->SetHeight(ToUnits(direction.Length(), shaft.Scale().y));
    else
        shaft.SetLocalScale({1, direction.Length(), 1});
}

}  // namespace game
