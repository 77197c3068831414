#pragma once

#include <map>

#include "engine/scene/object.h"

namespace engine {

/// Dresses a model that consists of pieces: says which of those below its object show, and in which colours.
class PieceSelection : public Component {
public:
    /// The names of the pieces that show; the others are switched off.
    std::vector<std::string> show;
    /// By a piece's name, a colour for each of its parts.
    std::map<std::string, std::vector<Color>> tints;

    /// Done by itself at the start; call it after a change.
    void Apply();

    static constexpr auto Fields() {
        return ListFields(Field("show", &PieceSelection::show), Field("tints", &PieceSelection::tints));
    }

protected:
    void Start() override { Apply(); }
};

}  // namespace engine
