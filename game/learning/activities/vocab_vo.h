#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// A word of the vocabulary. The word itself is in the store: "sheet.vocab." + id + ".foreign" and ".native".
struct VocabVO {
    std::string id;
    std::string imageURL;
    /// The bundle that the word's things are in.
    std::string packURL;
    std::string audioURL;
    /// None until somebody loads it.
    engine::Ref<engine::Object> wordObject;
    List<std::string> errors;

    /// Without folder and extension.
    std::string packFileName() const;
};

}  // namespace game
