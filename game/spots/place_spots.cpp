/*
 * Walks a place's objects from the top down and gives those with "__" in their name a contract.
 * Children are visited below spots too, so spots may be nested.
 */
#include "game/spots/place_spots.h"

#include "engine/physics/collider.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

namespace {

void MarkBelow(engine::Object& object) {
    const std::string& name = object.Name();
    // The first "__" splits: "vocab__bench__2" gives the label "vocab" and the id "bench__2".
    const size_t split = name.find("__");
    // A contract that is already there keeps its label and id.
    if (split != name.npos && !object.Get<ArtCodeContract>()) {
        auto& contract = object.Add<ArtCodeContract>();
        contract.label = name.substr(0, split);
        contract.id = name.substr(split + 2);
        if (contract.label == ArtLabels::Boundaries) {
            // Nobody sees barriers: one taps what is behind them.
            object.SetLayer(engine::Layers::kIgnoreRaycast);
            if (auto* shape = object.Get<engine::Collider>()) shape->isTrigger = false;
        }
    }
    for (engine::Object* child : object.Children()) MarkBelow(*child);
}

}  // namespace

void PlaceSpots::Created() { MarkBelow(object()); }

}  // namespace game
