/*
 * Maps shader names to how they are drawn; lookups compare a string_view directly, without
 * building a string.
 */
#include "engine/render/surface.h"

#include <map>

namespace engine {

namespace {
std::map<std::string, Surface, std::less<>>& Known() {
    // Filled on first use, so Add works even while other static objects are being set up.
    static std::map<std::string, Surface, std::less<>> known{
        {"lit", {.isLit = true}}, {"unlit", {}}, {"particle", {.isBlended = true}}, {"widget", {.isBlended = true}}};
    return known;
}
}  // namespace

void Surface::Add(std::string_view shader, Surface surface) {
    Known().insert_or_assign(std::string(shader), std::move(surface));
}

const Surface* Surface::Find(std::string_view shader) {
    const auto found = Known().find(shader);
    return found == Known().end() ? nullptr : &found->second;
}

}  // namespace engine
