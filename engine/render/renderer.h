#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

/// Draws what the scene shows with the OpenGL ES 3.0 context that is current, at the size of `Screen`. It reads the
/// cameras, mesh renderers, lights, the sky, flat sources and screen pictures; nothing has to tell it of changes.
class Renderer {
public:
    Renderer();
    /// While the context is still there.
    ~Renderer();
    Renderer(const Renderer&) = delete;

    /// Into the frame buffer that is bound.
    void Draw();

    /// Of the last frame.
    struct Counts {
        int drawCalls = 0;
        int triangles = 0;
        /// Vertices whose place was worked out anew.
        int movedVertices = 0;
    };
    const Counts& LastFrame() const;

private:
    class Work;
    std::unique_ptr<Work> work_;
};

}  // namespace engine
