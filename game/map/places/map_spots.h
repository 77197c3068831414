#pragma once

#include "engine/scene/object.h"

namespace game {

/// Where a map shows what: the place of an activity stands at the object below `spots` that has the activity's id for a
/// name, or stays where its path has it when there is none. The component lies above the places.
class MapSpots : public engine::Component {
public:
    engine::Ref<engine::Object> spots;

    /// None for an activity without a spot.
    const engine::Object* Of(const std::string& activity) const { return spots ? spots->Child(activity) : nullptr; }

    static constexpr auto Fields() { return ListFields(engine::Field("spots", &MapSpots::spots)); }
};

}  // namespace game
