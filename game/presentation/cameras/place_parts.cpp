/*
 * Walks over everything below its object once, when created: it collects the spots' tap words,
 * moves solid colliders off the default layer, then hangs a DrawnShape with the same mesh under
 * each renderer. The lists of kinds decide which shapes stop cameras and which also get a
 * SeeThrough. Vanishing parts are tied to their house at the end.
 */
#include "game/presentation/cameras/place_parts.h"

#include <set>

#include "game/presentation/cameras/see_through.h"
#include "game/presentation/cameras/sight.h"
#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

using engine::Object;

namespace {

/// "tree" of "tree_2".
std::string Kind(const std::string& name) {
    // Only a number after an underscore is cut off: "tree2" stays whole, and so does "tree_".
    const size_t end = name.find_last_not_of("0123456789");
    return end + 1 < name.size() && name[end] == '_' ? name.substr(0, end) : name;
}

DrawnShape& Shape(const engine::MeshRenderer& drawn, int layer) {
    Object& object = Object::New("Shape", &drawn.object());
    object.SetLayer(layer);
    auto& shape = object.Add<DrawnShape>();
    shape.mesh = drawn.mesh;
    return shape;
}

}  // namespace

void PlaceParts::Created() {
    std::map<std::string, const Object*> words;
    for (const auto* spot : object().GetAllBelow<ArtCodeContract>(true))
        if (spot->label == ArtLabels::Touchtag) words.emplace(spot->id, &spot->object());
    // What people bump into is larger than what they see.
    for (const auto* solid : object().GetAllBelow<engine::Collider>(true))
        if (!solid->isTrigger && solid->object().Layer() == engine::Layers::kDefault)
            solid->object().SetLayer(engine::Layers::kTransparentFX);

    std::map<std::string, SeeThrough*> vanishing;
    for (const auto* drawn : object().GetAllBelow<engine::MeshRenderer>(true)) {
        const std::string &name = drawn->Name(), kind = Kind(name);
        const bool isHouse = std::ranges::count(houses, kind) > 0;
        const bool vanishes = isHouse || std::ranges::count(seeThrough, kind) > 0;
        const bool isStop = vanishes || std::ranges::count(cameraStops, kind) > 0;
        auto& shape = Shape(*drawn, isStop ? Sight::CameraStopLayer() : Sight::DrawnLayer());
        // Its own word comes last: that is the one that stays on the screen.
        for (const std::string& thing : {belongsTo.contains(kind) ? belongsTo.at(kind) : "", kind}) {
            // If belongsTo has "kiosk" for "awning", an awning gets the kiosk's words first and
            // then its own, if it has any.
            const auto word = words.find(thing);
            if (word == words.end()) continue;
            for (const auto* spot : word->second->GetAll<ArtCodeContract>())
                if (spot->label == ArtLabels::Touchtag) shape.words.push_back(spot->id);
            // The area around them all is for those that have no shape.
            auto* area = word->second->Get<engine::Collider>();
            // The drawn shapes carry the word now, so the trigger around them goes off, except for
            // frames, whose area stays in use.
            if (area && area->isTrigger && !std::ranges::count(frames, thing)) area->SetEnabled(false);
        }
        if (!vanishes) continue;
        const Object* place = drawn->object().Parent();
        auto& thing = shape.object().Add<SeeThrough>();
        thing.isHouse = isHouse;
        // For "tree_2" this is "tree_2_col" under the same parent.
        thing.solid = place ? place->Child(name + "_col") : nullptr;
        vanishing.emplace(name, &thing);
    }
    // Waits until all vanishing parts are known, as a house may come after its parts. The number
    // carries over: with "awning" belonging to "kiosk", "awning_2" is tied to "kiosk_2", if that
    // vanishes too.
    for (const auto& [part, house] : belongsTo)
        for (const auto& [name, thing] : vanishing)
            if (Kind(name) == part)
                if (const auto owner = vanishing.find(house + name.substr(part.size())); owner != vanishing.end())
                    thing->house = owner->second;
}

}  // namespace game
