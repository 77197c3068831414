/*
 * Gets a pack's bare name from its address, as "cat" from "a/cat.zip".
 */
#include "game/learning/activities/vocab_vo.h"

namespace game {

std::string VocabVO::packFileName() const {
    // Without a slash, npos + 1 wraps to 0 and the whole text is kept.
    const std::string name = packURL.substr(packURL.find_last_of("/\\") + 1);
    return name.substr(0, name.rfind('.'));
}

}  // namespace game
