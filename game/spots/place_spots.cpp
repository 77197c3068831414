#include "game/spots/place_spots.h"

#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

namespace {

void MarkBelow(engine::Object& object) {
    const std::string& name = object.Name();
    const size_t split = name.find("__");
    if (split != name.npos && !object.Get<ArtCodeContract>()) {
        auto& contract = object.Add<ArtCodeContract>();
        contract.label = name.substr(0, split);
        contract.id = name.substr(split + 2);
        // Nobody sees barriers: one taps what is behind them.
        if (contract.label == ArtLabels::Boundaries) object.SetLayer(engine::Layers::kIgnoreRaycast);
    }
    for (engine::Object* child : object.Children()) MarkBelow(*child);
}

}  // namespace

void PlaceSpots::Created() { MarkBelow(object()); }

}  // namespace game
