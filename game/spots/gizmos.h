#pragma once

#include "game/spots/art_code_contract.h"
#include "game/spots/gizmo_canvas.h"

namespace game {

/// Marks a spot for whoever builds a scene, with a colour that spots of one label share. Players never see it: it is
/// drawn only where somebody asks for it, see `PlaceView`.
class GizmoBase : public engine::Component {
public:
    /// A red cube in place of the mark where the object has no contract.
    void Draw(GizmoCanvas& canvas);

    /// Red without a contract, magenta without a label.
    engine::Color GetColor() const;
    static engine::Color ColorFromLabel(std::string_view label);
    /// From its three lowest bytes.
    static engine::Color ColorFromInt(uint32_t value);

    static void DrawGizmoArrow(GizmoCanvas& canvas, engine::Vec3 tip, engine::Vec3 end, engine::Vec3 right, float size);
    static void DrawError(GizmoCanvas& canvas, engine::Vec3 position, float size);

protected:
    virtual void DrawMark(GizmoCanvas& canvas) const = 0;
    /// Green, one unit ahead, so high above the spot.
    void DrawForward(GizmoCanvas& canvas, float height) const;

private:
    engine::Ref<ArtCodeContract> artCodeContract_;
};

/// A small ball.
class GizmoLabel : public GizmoBase {
protected:
    void DrawMark(GizmoCanvas& canvas) const override;
};

/// A ball that shows where the spot looks.
class GizmoStandard : public GizmoBase {
protected:
    void DrawMark(GizmoCanvas& canvas) const override;
};

/// Somebody who stands there.
class GizmoHuman : public GizmoBase {
protected:
    void DrawMark(GizmoCanvas& canvas) const override;
};

/// The box that takes people elsewhere.
class GizmoTeleportSource : public GizmoBase {
protected:
    void DrawMark(GizmoCanvas& canvas) const override;
};

}  // namespace game
