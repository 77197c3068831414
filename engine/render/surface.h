#pragma once

#include <string>
#include <string_view>

namespace engine {

/// How materials are drawn that name a shader, and what they call the properties that all have. The renderer's own ones
/// are there from the start, see `Material`; a game adds names of its own for its content.
struct Surface {
    /// With sun, sky and shadows.
    bool isLit = false;
    /// Whatever its place in the queue.
    bool isBlended = false;
    bool isDoubleSided = false;
    std::string color = "color", texture = "texture";

    /// Adding a name again replaces it.
    static void Add(std::string_view shader, Surface surface);
    /// None for a name that was never added; such materials are drawn as "unlit".
    static const Surface* Find(std::string_view shader);
};

}  // namespace engine
