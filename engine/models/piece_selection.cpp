/*
 * Tints the mesh renderers found below the object, part by part, and switches on just those whose
 * names are in `show`; an empty `show` hides them all.
 */
#include "engine/models/piece_selection.h"

#include "engine/render/mesh.h"

namespace engine {

void PieceSelection::Apply() {
    for (MeshRenderer* piece : object().GetAllBelow<MeshRenderer>(true)) {
        if (const auto colors = tints.find(piece->Name()); colors != tints.end())
            for (size_t part = 0; part < colors->second.size(); ++part)
                piece->OwnMaterial(part).Set("color", colors->second[part]);
        piece->object().SetActive(std::ranges::find(show, piece->Name()) != show.end());
    }
}

}  // namespace engine
