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

    /// Into the frame buffer that is bound. What lies wholly behind something else is left out.
    void Draw();
    /// The same for a screen that keeps what it shows: false, with nothing drawn, when it would only show the last one
    /// of these pictures again. That is known where all is flat; what has depth is always drawn.
    bool DrawChanged();
    /// The next `DrawChanged` draws in any case.
    void Forget();
    /// Draws what nobody can see too, to show that it makes no difference but for the work.
    bool drawsHidden = false;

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
