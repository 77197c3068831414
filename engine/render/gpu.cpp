/*
 * Wraps the OpenGL objects that the renderer needs: shader programs, vertex buffers and a cache of
 * uploaded textures. Everything here needs a current context, and much of it leaves its object
 * bound. `Textures::Bind` finds the entry of a texture, uploads the rows that changed since the
 * entry's version, and then sets the sampling if that differs. Smaller copies are computed here
 * from the pixels as uploaded, and `Sweep` drops entries that have gone unused.
 */
#include "engine/render/gpu.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "engine/core/format.h"

namespace engine::gpu {

namespace {

// One bit for each setting, so repeat with mipmaps but without smooth gives 5. The -1 of a new
// entry equals none of the sums.
int SamplingOf(const Texture& texture) { return texture.repeat + 2 * texture.smooth + 4 * texture.mipmaps; }

/// From a length to half of it: where each place is looked up, in 256ths of the way between two neighbours.
struct Look {
    int first, second, part;
};
std::vector<Look> LooksFor(int from, int to) {
    std::vector<Look> looks(static_cast<size_t>(to));
    for (int i = 0; i < to; ++i) {
        // The middle of the new pixel, measured from the middle of the first old one, in 256ths.
        // From 5 to 2, pixel 0 gives 192, three quarters of the way from 0 to 1, and pixel 1 gives
        // 832, a quarter of the way from 3 to 4. The wide type keeps the product from overflowing.
        const int at = int((2 * int64_t(i) + 1) * from * 128 / to) - 128;
        // The second neighbour is held at the last pixel, which matters for a side of length 1,
        // where both are 0.
        looks[size_t(i)] = {at >> 8, std::min((at >> 8) + 1, from - 1), at & 255};
    }
    return looks;
}

/// The same picture in half of its size, each side at least 1.
template <size_t kBytes>
std::vector<uint8_t> Halved(const uint8_t* pixels, int width, int height) {
    const int newWidth = std::max(width / 2, 1), newHeight = std::max(height / 2, 1);
    std::vector<uint8_t> half(size_t(newWidth) * size_t(newHeight) * kBytes);
    const std::vector<Look> columns = LooksFor(width, newWidth), rows = LooksFor(height, newHeight);
    const size_t line = size_t(width) * kBytes;
    // One row mixed from two, not yet divided by 256. The largest value is 255 * 256 = 65280,
    // which still fits 16 bits.
    std::vector<uint16_t> mixed(line);
    uint8_t* to = half.data();
    for (const Look& row : rows) {
        const uint8_t* above = pixels + size_t(row.first) * line;
        const uint8_t* below = pixels + size_t(row.second) * line;
        const auto part = uint16_t(row.part), rest = uint16_t(256 - row.part);
        for (size_t i = 0; i < line; ++i) mixed[i] = uint16_t(above[i] * rest + below[i] * part);
        for (const Look& column : columns) {
            const uint16_t* left = &mixed[size_t(column.first) * kBytes];
            const uint16_t* right = &mixed[size_t(column.second) * kBytes];
            // Both mixes together scale by 256 * 256, hence the shift by 16, with half of that
            // added to round. Halfway between 0 and 255 comes out as 128.
            const auto across = uint32_t(column.part);
            for (size_t k = 0; k < kBytes; ++k)
                *to++ = uint8_t((left[k] * (256 - across) + right[k] * across + (1 << 15)) >> 16);
        }
    }
    return half;
}

template <class T>
T Make(void (*generate)(GLsizei, GLuint*)) {
    GLuint id = 0;
    generate(1, &id);
    return T(id);
}

// The head goes first because `#version` must precede all other code. The log has to be read
// before the shader is deleted; words beyond the buffer are cut off.
GLuint Compile(GLenum kind, const std::string& head, const char* source) {
    const GLuint shader = glCreateShader(kind);
    const char* parts[] = {head.c_str(), source};
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint done = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
    if (done) return shader;
    char words[2000] = "";
    glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    glDeleteShader(shader);
    throw std::runtime_error(Format("A shader can't be compiled: {}", words));
}
}  // namespace

bool IsSoftware() {
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.contains("llvmpipe") || name.contains("softpipe") || name.contains("SwiftShader");
}

BufferName MakeBuffer() { return Make<BufferName>([](GLsizei n, GLuint* id) { glGenBuffers(n, id); }); }
ArrayName MakeArray() { return Make<ArrayName>([](GLsizei n, GLuint* id) { glGenVertexArrays(n, id); }); }
PictureName MakePicture() { return Make<PictureName>([](GLsizei n, GLuint* id) { glGenTextures(n, id); }); }
FrameName MakeFrame() { return Make<FrameName>([](GLsizei n, GLuint* id) { glGenFramebuffers(n, id); }); }
SurfaceName MakeSurface() { return Make<SurfaceName>([](GLsizei n, GLuint* id) { glGenRenderbuffers(n, id); }); }

Program::Program(const char* vertex, const char* fragment, const std::vector<const char*>& defines)
    : program_(glCreateProgram()) {
    // GLSL ES gives fragment shaders no default precision for floats, and shadow samplers have
    // none in either kind, so shaders without these lines would not compile.
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp sampler2DShadow;\n";
    for (const char* define : defines) head += Format("#define {} 1\n", define);
    const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, head, vertex), Compile(GL_FRAGMENT_SHADER, head, fragment)};
    for (const GLuint shader : shaders) glAttachShader(program_, shader);
    glLinkProgram(program_);
    // This only marks them: attached shaders live on until the program goes.
    for (const GLuint shader : shaders) glDeleteShader(shader);
    GLint done = 0;
    glGetProgramiv(program_, GL_LINK_STATUS, &done);
    if (done) return;
    char words[2000] = "";
    glGetProgramInfoLog(program_, sizeof words, nullptr, words);
    // `program_` is complete by now, so its destructor deletes the program although this
    // constructor throws.
    throw std::runtime_error(Format("A shader program can't be linked: {}", words));
}

VertexBuffer::VertexBuffer(size_t stride, std::initializer_list<VertexField> fields)
    : stride_(stride), fields_(fields), array_(MakeArray()), vertices_(MakeBuffer()), indices_(MakeBuffer()) {
    glBindVertexArray(array_);
    // The vertex array remembers its index buffer, so this must follow the binding of `array_`.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    Describe();
}

void VertexBuffer::Describe() const {
    // Each attribute pointer takes over the buffer bound here at the moment it is set. Callers
    // must have bound `array_`, which stores the result.
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    for (size_t i = 0; i < fields_.size(); ++i) {
        const VertexField& field = fields_[i];
        glEnableVertexAttribArray(GLuint(i));
        glVertexAttribPointer(GLuint(i), field.size, field.type, field.normalized, GLsizei(stride_),
                              reinterpret_cast<const void*>(field.offset));
    }
}

void VertexBuffer::Upload(const void* vertices, size_t count) {
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    // The buffer keeps its name and only gets new storage, so the attributes needn't be described
    // again.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count * stride_), vertices, GL_STREAM_DRAW);
    capacity_ = count;
}

void VertexBuffer::Grow(size_t count) {
    if (count <= capacity_) return;
    BufferName larger = MakeBuffer();
    glBindBuffer(GL_COPY_WRITE_BUFFER, larger);
    // The new storage holds nothing defined beyond the copied vertices until `Write` fills it.
    glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(count * stride_), nullptr, GL_STATIC_DRAW);
    if (capacity_ > 0) {
        glBindBuffer(GL_COPY_READ_BUFFER, vertices_);
        glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, GLsizeiptr(capacity_ * stride_));
    }
    // The move swaps the two names, so the old buffer is deleted when `larger` goes out of scope,
    // after its contents were copied.
    vertices_ = std::move(larger);
    capacity_ = count;
    // The attributes still point to the old buffer and must be set again for the new one.
    glBindVertexArray(array_);
    Describe();
}

void VertexBuffer::Write(size_t first, const void* vertices, size_t count) {
    // The range must lie within the capacity, since this call can't enlarge the storage.
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(first * stride_), GLsizeiptr(count * stride_), vertices);
}

void VertexBuffer::UploadIndices(const uint32_t* indices, size_t count) {
    // Without this the indices would go to the index buffer of whatever array is bound.
    glBindVertexArray(array_);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(count * sizeof(uint32_t)), indices, GL_STREAM_DRAW);
}

// Textures

void Textures::Bind(const std::shared_ptr<Texture>& texture) {
    if (!texture || texture->Width() <= 0 || texture->Height() <= 0) {
        if (!white_) {
            white_ = MakePicture();
            glBindTexture(GL_TEXTURE_2D, white_);
            const uint8_t pixel[4] = {255, 255, 255, 255};
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
            // The default filter expects mipmaps; without them the texture would be incomplete and
            // wouldn't show white.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        }
        glBindTexture(GL_TEXTURE_2D, white_);
        return;
    }
    Entry& entry = entries_[texture.get()];
    // Entries are found by address, which a later texture may get again after the first is gone.
    // The expired pointer tells, and it covers new entries too, as theirs starts out empty.
    if (entry.texture.expired()) entry = {.texture = texture, .picture = MakePicture()};
    entry.drawnBefore = sweeps_;
    glBindTexture(GL_TEXTURE_2D, entry.picture);
    // Taken before `Upload`, which brings the entry's version up to date.
    const bool isChanged = entry.version != texture->Version();
    if (isChanged) Upload(entry, *texture);

    const int sampling = SamplingOf(*texture);
    // OpenGL keeps these settings with the texture, so they are set only when they differ.
    if (std::exchange(entry.sampling, sampling) == sampling) return;
    const GLint wrap = texture->repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint filter = texture->smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture->mipmaps ? GL_LINEAR_MIPMAP_NEAREST : filter);
    // It may be drawn smaller only now.
    if (texture->mipmaps && !isChanged) {
        // Copies are made here only if the pixels were already up to date; otherwise `Upload` has
        // just made them.
        const bool isPlain = texture->GetFormat() == Texture::Format::Coverage || texture->IsOpaque();
        UploadCopies(*texture, isPlain ? texture->Pixels().data() : Multiplied(texture->Pixels()));
        texture->Release();
    }
}

void Textures::Upload(Entry& entry, const Texture& texture) {
    const bool isNew = entry.version == 0;
    const auto [first, end] = isNew ? std::pair(0, texture.Height()) : texture.ChangedRows(entry.version);
    // Set before the early return, so that a change without rows isn't looked at again.
    entry.version = texture.Version();
    if (first >= end) return;
    const bool isCoverage = texture.GetFormat() == Texture::Format::Coverage;
    const size_t row = size_t(texture.Width()) * (isCoverage ? 1 : 4);
    const GLenum format = isCoverage ? GL_RED : GL_RGBA;
    // By default rows start at multiples of 4 bytes, which would skew a coverage texture 5 pixels
    // wide.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (isNew) {
        glTexImage2D(GL_TEXTURE_2D, 0, isCoverage ? GL_R8 : GL_RGBA8, texture.Width(), texture.Height(), 0, format,
                     GL_UNSIGNED_BYTE, nullptr);
        // All four channels then read the coverage, which amounts to white already multiplied by
        // its alpha.
        if (isCoverage)
            for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
                glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    }
    const bool isPlain = isCoverage || texture.IsOpaque();
    // Piece by piece, so that the multiplied copy stays small, unless all of it is needed anyway.
    constexpr int kRowsAtOnce = 64;
    // Null means that each piece is multiplied on its own. With mipmaps it is never null, as the
    // copies need the whole picture even if one row changed.
    const uint8_t* whole = isPlain ? texture.Pixels().data() : texture.mipmaps ? Multiplied(texture.Pixels()) : nullptr;
    // Rows 10 to 149 go up as 64, 64 and 12. OpenGL has read a piece when the call returns, so the
    // next may overwrite it.
    for (int y = first; y < end; y += kRowsAtOnce) {
        const int rows = std::min(kRowsAtOnce, end - y);
        const size_t from = size_t(y) * row;
        const uint8_t* pixels = whole ? whole + from : Multiplied({texture.Pixels().data() + from, size_t(rows) * row});
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, texture.Width(), rows, format, GL_UNSIGNED_BYTE, pixels);
    }
    if (texture.mipmaps) UploadCopies(texture, whole);
    texture.Release();
}

void Textures::UploadCopies(const Texture& texture, const uint8_t* pixels) {
    // The driver could make them, but in software it compiles a program for it first, in the middle of a frame.
    const bool isCoverage = texture.GetFormat() == Texture::Format::Coverage;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    std::vector<uint8_t> copy;
    int width = texture.Width(), height = texture.Height();
    // A picture of 5 by 2 gets levels of 2 by 1 and 1 by 1. OpenGL expects just these sizes,
    // rounded down, or the texture is incomplete.
    for (int level = 1; width > 1 || height > 1; ++level) {
        // `pixels` may point into `copy`: the new level is finished before the assignment replaces
        // the old one.
        copy = isCoverage ? Halved<1>(pixels, width, height) : Halved<4>(pixels, width, height);
        pixels = copy.data();
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
        glTexImage2D(GL_TEXTURE_2D, level, isCoverage ? GL_R8 : GL_RGBA8, width, height, 0,
                     isCoverage ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    }
    // That of a large picture is large.
    multiplied_ = {};
}

// Neither binds nor uploads. It gives nothing for null or an empty picture, as `Bind` makes no
// entry for those.
std::optional<GLuint> Textures::Known(const std::shared_ptr<Texture>& texture) const {
    const auto found = entries_.find(texture.get());
    if (found == entries_.end()) return std::nullopt;
    const Entry& entry = found->second;
    if (entry.texture.expired() || entry.version != texture->Version() || entry.sampling != SamplingOf(*texture))
        return std::nullopt;
    return entry.picture;
}

const uint8_t* Textures::Multiplied(std::span<const uint8_t> pixels) {
    multiplied_.assign(pixels.begin(), pixels.end());
    // Without a question for each pixel the compiler takes many at once.
    for (size_t i = 0; i + 3 < multiplied_.size(); i += 4) {
        uint8_t* pixel = &multiplied_[i];
        const uint32_t alpha = pixel[3];
        // Rounded to the nearest: 200 at alpha 128 becomes 100, and at alpha 255 each colour stays
        // as it was.
        for (size_t k = 0; k < 3; ++k) pixel[k] = uint8_t((pixel[k] * alpha + 127) / 255);
    }
    return multiplied_.data();
}

void Textures::Sweep() {
    constexpr uint64_t kSweepsKept = 30;
    ++sweeps_;
    std::erase_if(entries_, [this](const auto& entry) {
        // A texture last bound at sweep 100 is kept through sweep 130 and dropped at 131; binding
        // it later uploads it afresh.
        return entry.second.texture.expired() || sweeps_ - entry.second.drawnBefore > kSweepsKept;
    });
}

}  // namespace engine::gpu
