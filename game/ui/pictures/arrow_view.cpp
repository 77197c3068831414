/*
 * Places a copy of the arrow prefab at each highlighted widget, on the line that leaves the
 * widget's middle at the angle of the settings, or of the default ones.
 */
#include "game/ui/pictures/arrow_view.h"

#include "game/core/events/dispatcher.h"
#include "game/ui/tutorial/tutorial_service_event.h"

namespace game {

using engine::Vec3;

void ArrowView::Start() {
    init();
    Dispatcher::Instance().AddListener(TutorialServiceEvent::ARROW, engine::Bind<&ArrowView::OnArrows>(this));
}

void ArrowView::OnArrows() { Follow<ArrowVO>(HighlightStyle::ARROW); }

engine::Object& ArrowView::CreateEffect(const Widget&, const HighlightSettings&) { return AddCopy(object(), arrowPrefab); }

void ArrowView::ReconfigureEffect(const Widget& widget, engine::Object& effect, const HighlightSettings& settings) {
    ConfigureArrow(*widget, effect, SettingsOr(settings, GetDefaultConfig()));
}

void ArrowView::ConfigureArrow(const engine::Widget& widget, engine::Object& arrow, const ArrowVO& settings) {
    const Vec3 center = widget.WorldCenter();
    const std::array<Vec3, 4> corners = widget.Corners();
    // From the middle, no point of the widget is as far away as its diagonal is long.
    const float far = Distance(corners[0], corners[2]);
    // The angle is in radians and counts from the right: 0 looks for the right edge, half of pi
    // for the upper one.
    const Vec3 end = center + Vec3{std::cos(settings.angle), std::sin(settings.angle), 0} * far;
    const Vec3 edge = GetIntersection(widget, center, end).value_or(center);
    arrow.SetRotation(engine::Quat::AroundAxis(Vec3::Forward(), settings.angle * engine::kRadiansToDegrees));
    // The offset is a share of the way from middle to edge: 0 is the middle, 1 the edge, 1.5 half
    // as far again. Without an intersection the arrow stays in the middle.
    arrow.SetPosition(center + (edge - center) * settings.offset);
}

}  // namespace game
