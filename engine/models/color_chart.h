#pragma once

#include "engine/render/mesh.h"

namespace engine {

/// Many models take their colours from a picture that is a chart of them. Where it shows nothing between the corners of
/// a part's triangles that lies not between the corners' colours too, the vertices get these colours: the part looks the
/// same without the picture and is drawn faster. Gives false, and changes nothing, for any other picture.
bool TakeColorsFromChart(Mesh& mesh, const Mesh::Part& part, const Texture& picture);

}  // namespace engine
