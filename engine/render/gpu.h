#pragma once

#include <epoxy/gl.h>

#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <unordered_map>

#include "engine/render/texture.h"

/// The renderer's thin layer over OpenGL ES 3.0. No header outside of this folder's sources includes it.
namespace engine::gpu {

/// Owns one name of a kind of OpenGL object.
template <auto Delete>
class Name {
public:
    Name() = default;
    explicit Name(GLuint id) : id_(id) {}
    Name(Name&& o) noexcept : id_(std::exchange(o.id_, 0)) {}
    Name& operator=(Name&& o) noexcept {
        std::swap(id_, o.id_);
        return *this;
    }
    ~Name() {
        if (id_) Delete(id_);
    }
    operator GLuint() const { return id_; }

private:
    GLuint id_ = 0;
};
inline void DeleteBuffer(GLuint id) { glDeleteBuffers(1, &id); }
inline void DeleteArray(GLuint id) { glDeleteVertexArrays(1, &id); }
inline void DeletePicture(GLuint id) { glDeleteTextures(1, &id); }
inline void DeleteFrame(GLuint id) { glDeleteFramebuffers(1, &id); }
inline void DeleteSurface(GLuint id) { glDeleteRenderbuffers(1, &id); }
inline void DeleteProgram(GLuint id) { glDeleteProgram(id); }

using BufferName = Name<&DeleteBuffer>;
using ArrayName = Name<&DeleteArray>;
using PictureName = Name<&DeletePicture>;
using FrameName = Name<&DeleteFrame>;
using SurfaceName = Name<&DeleteSurface>;
using ProgramName = Name<&DeleteProgram>;

/// Where each pixel takes the processors' time.
bool IsSoftware();

BufferName MakeBuffer();
ArrayName MakeArray();
PictureName MakePicture();
FrameName MakeFrame();
SurfaceName MakeSurface();

/// Four bytes.
inline uint32_t Pack(const Color& color) {
    const auto part = [](float value) { return uint32_t(Clamp01(value) * 255.0f + 0.5f); };
    return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}
/// Pictures are uploaded with their top row first.
inline Vec2 FromTop(Vec2 uv) { return {uv.x, 1 - uv.y}; }

class Program {
public:
    /// `defines` are names, each set to 1 in both shaders. Throws `std::runtime_error` with the compiler's words.
    Program(const char* vertex, const char* fragment, const std::vector<const char*>& defines = {});

    void Use() const { glUseProgram(program_); }
    GLint Place(const char* uniform) const { return glGetUniformLocation(program_, uniform); }

private:
    ProgramName program_;
};

struct VertexField {
    GLint size;
    GLenum type;
    bool normalized;
    size_t offset;
};

/// Vertices of one kind with the way to read them; drawn with the indices given at each upload.
class VertexBuffer {
public:
    VertexBuffer(size_t stride, std::initializer_list<VertexField> fields);

    /// Replaces everything.
    void Upload(const void* vertices, size_t count);
    /// Makes room; what was there stays.
    void Grow(size_t count);
    void Write(size_t first, const void* vertices, size_t count);
    void UploadIndices(const uint32_t* indices, size_t count);
    size_t Capacity() const { return capacity_; }
    void Bind() const { glBindVertexArray(array_); }

private:
    void Describe() const;

    size_t stride_;
    std::vector<VertexField> fields_;
    ArrayName array_;
    BufferName vertices_, indices_;
    size_t capacity_ = 0;
};

/// The uploaded textures. Colours are multiplied by alpha on the way, so that edges filter cleanly.
class Textures {
public:
    /// Binds it to unit 0, uploaded afresh if it has changed; none binds a white one.
    void Bind(const std::shared_ptr<Texture>& texture);
    /// A number of its own for a texture that is uploaded as it is now; none before that.
    std::optional<GLuint> Known(const std::shared_ptr<Texture>& texture) const;
    /// Forgets those that nobody holds any more, and those that weren't drawn for many sweeps.
    void Sweep();

private:
    struct Entry {
        std::weak_ptr<Texture> texture;
        PictureName picture;
        uint32_t version = 0;
        int sampling = -1;
        uint64_t drawnBefore = 0;
    };
    void Upload(Entry& entry, const Texture& texture);
    /// Each half as large as the one before it, down to one pixel. `pixels` are the whole texture's, as uploaded.
    void UploadCopies(const Texture& texture, const uint8_t* pixels);
    /// The colours multiplied by their alpha; good until the next call.
    const uint8_t* Multiplied(std::span<const uint8_t> pixels);

    std::unordered_map<const Texture*, Entry> entries_;
    PictureName white_;
    std::vector<uint8_t> multiplied_;
    uint64_t sweeps_ = 0;
};

}  // namespace engine::gpu
