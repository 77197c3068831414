#pragma once

#include "engine/scene/object.h"

namespace game {

/// Marks a spot for whoever builds a scene, with a colour that spots of one label share. Players never see it.
class GizmoBase : public engine::Component {
public:
    /// Red without a contract, magenta without a label.
    engine::Color GetColor() const;
    static engine::Color ColorFromLabel(std::string_view label);
    /// From its three lowest bytes.
    static engine::Color ColorFromInt(uint32_t value);
};

class GizmoLabel : public GizmoBase {};

}  // namespace game
