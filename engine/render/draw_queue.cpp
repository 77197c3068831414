/*
 * Keeps the program's one list of flat sources, as plain pointers: a source must be removed before
 * it is destroyed.
 */
#include "engine/render/draw_queue.h"

namespace engine {

namespace {
std::vector<FlatSource*>& Sources() {
    static std::vector<FlatSource*> sources;
    return sources;
}
}  // namespace

void FlatSource::Add(FlatSource& source) { Sources().push_back(&source); }
void FlatSource::Remove(FlatSource& source) { std::erase(Sources(), &source); }
const std::vector<FlatSource*>& FlatSource::All() { return Sources(); }

}  // namespace engine
