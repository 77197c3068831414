/*
 * Draws the marks of spots onto a canvas. Draw looks for the contract and picks either the mark of
 * the derived class or the error cube, and the marks take their colour from a hash of the label,
 * so that equal labels look alike.
 */
#include "game/spots/gizmos.h"

#include "engine/physics/collider.h"
#include "game/spots/text_hash.h"

namespace game {

using engine::Color;
using engine::Vec3;

namespace {
constexpr Color kGreen{0, 1, 0, 1}, kRed{1, 0, 0, 1}, kMagenta{1, 0, 1, 1};
}

void GizmoBase::Draw(GizmoCanvas& canvas) {
    // Looked up again at each Draw until one is found, so a contract added later still counts.
    if (!artCodeContract_) artCodeContract_ = Get<ArtCodeContract>();
    if (artCodeContract_)
        DrawMark(canvas);
    else
        DrawError(canvas, object().Position(), 0.25f);
}

Color GizmoBase::GetColor() const {
    const ArtCodeContract* contract = Get<ArtCodeContract>();
    return contract ? ColorFromLabel(contract->label) : kRed;
}

Color GizmoBase::ColorFromLabel(std::string_view label) {
    return label.empty() ? kMagenta : ColorFromInt(TextHash(label));
}

Color GizmoBase::ColorFromInt(uint32_t value) {
    // The shift comes before the mask. 0x00FF8000 gives red 0, green 128 / 255, about 0.5, and
    // blue 1; the highest byte plays no part.
    const auto part = [&](int shift) { return float(value >> shift & 0xFF) / 255; };
    return {part(0), part(8), part(16), 1};
}

void GizmoBase::DrawGizmoArrow(GizmoCanvas& canvas, Vec3 tip, Vec3 end, Vec3 right, float size) {
    // The head's base lies size behind the tip. For DrawForward that is 0.9 ahead of the start,
    // with a head 0.2 wide.
    const Vec3 base = engine::MoveTowards(tip, end, size);
    const Vec3 side = right.Normalized() * size;
    canvas.Line(end, base, kGreen);
    canvas.Line(tip, base + side, kGreen);
    canvas.Line(tip, base - side, kGreen);
    canvas.Line(base + side, base - side, kGreen);
}

void GizmoBase::DrawError(GizmoCanvas& canvas, Vec3 position, float size) {
    canvas.Box({}, position, Vec3::One() * size, kRed);
}

void GizmoBase::DrawForward(GizmoCanvas& canvas, float height) const {
    const Vec3 from = object().Position() + Vec3::Up() * height;
    DrawGizmoArrow(canvas, from + object().Forward(), from, object().Right(), 0.1f);
}

void GizmoLabel::DrawMark(GizmoCanvas& canvas) const { canvas.Sphere(object().Position(), 0.07f, GetColor()); }

void GizmoStandard::DrawMark(GizmoCanvas& canvas) const {
    canvas.Sphere(object().Position(), 0.25f, GetColor());
    // Raised by the ball's radius, so the arrow starts at its top.
    DrawForward(canvas, 0.25f);
}

void GizmoHuman::DrawMark(GizmoCanvas& canvas) const {
    const Vec3 up = object().Up();
    // Three balls that overlap, from 0 to 1, 0.875 to 1.535 and 1.4525 to 1.9525, make a figure
    // just under 2 units tall.
    for (const auto [height, radius] : {std::pair{0.5f, 0.5f}, {1.205f, 0.33f}, {1.7025f, 0.25f}})
        canvas.Sphere(object().Position() + up * height, radius, GetColor());
    DrawForward(canvas, 0);
}

void GizmoTeleportSource::DrawMark(GizmoCanvas& canvas) const {
    // The object's world matrix moves, turns and scales the box as it does the object. Without a
    // box collider nothing is drawn.
    if (const auto* box = Get<engine::BoxCollider>())
        canvas.Box(object().World(), box->center, box->size, GetColor().WithAlpha(0.5f));
}

}  // namespace game
