#include "engine/render/gpu.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/format.h"

namespace engine::gpu {

namespace {
template <class T>
T Make(void (*generate)(GLsizei, GLuint*)) {
    GLuint id = 0;
    generate(1, &id);
    return T(id);
}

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

BufferName MakeBuffer() { return Make<BufferName>([](GLsizei n, GLuint* id) { glGenBuffers(n, id); }); }
ArrayName MakeArray() { return Make<ArrayName>([](GLsizei n, GLuint* id) { glGenVertexArrays(n, id); }); }
PictureName MakePicture() { return Make<PictureName>([](GLsizei n, GLuint* id) { glGenTextures(n, id); }); }
FrameName MakeFrame() { return Make<FrameName>([](GLsizei n, GLuint* id) { glGenFramebuffers(n, id); }); }
SurfaceName MakeSurface() { return Make<SurfaceName>([](GLsizei n, GLuint* id) { glGenRenderbuffers(n, id); }); }

Program::Program(const char* vertex, const char* fragment, const std::vector<const char*>& defines)
    : program_(glCreateProgram()) {
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp sampler2DShadow;\n";
    for (const char* define : defines) head += Format("#define {} 1\n", define);
    const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, head, vertex), Compile(GL_FRAGMENT_SHADER, head, fragment)};
    for (const GLuint shader : shaders) glAttachShader(program_, shader);
    glLinkProgram(program_);
    for (const GLuint shader : shaders) glDeleteShader(shader);
    GLint done = 0;
    glGetProgramiv(program_, GL_LINK_STATUS, &done);
    if (done) return;
    char words[2000] = "";
    glGetProgramInfoLog(program_, sizeof words, nullptr, words);
    throw std::runtime_error(Format("A shader program can't be linked: {}", words));
}

VertexBuffer::VertexBuffer(size_t stride, std::initializer_list<VertexField> fields)
    : stride_(stride), fields_(fields), array_(MakeArray()), vertices_(MakeBuffer()), indices_(MakeBuffer()) {
    glBindVertexArray(array_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    Describe();
}

void VertexBuffer::Describe() const {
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
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(count * stride_), vertices, GL_STREAM_DRAW);
    capacity_ = count;
}

void VertexBuffer::Grow(size_t count) {
    if (count <= capacity_) return;
    BufferName larger = MakeBuffer();
    glBindBuffer(GL_COPY_WRITE_BUFFER, larger);
    glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(count * stride_), nullptr, GL_STATIC_DRAW);
    if (capacity_ > 0) {
        glBindBuffer(GL_COPY_READ_BUFFER, vertices_);
        glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, GLsizeiptr(capacity_ * stride_));
    }
    vertices_ = std::move(larger);
    capacity_ = count;
    glBindVertexArray(array_);
    Describe();
}

void VertexBuffer::Write(size_t first, const void* vertices, size_t count) {
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(first * stride_), GLsizeiptr(count * stride_), vertices);
}

void VertexBuffer::UploadIndices(const uint32_t* indices, size_t count) {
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
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        }
        glBindTexture(GL_TEXTURE_2D, white_);
        return;
    }
    Entry& entry = entries_[texture.get()];
    if (entry.texture.expired()) entry = {.texture = texture, .picture = MakePicture()};
    entry.drawnBefore = sweeps_;
    glBindTexture(GL_TEXTURE_2D, entry.picture);
    if (entry.version != texture->Version()) Upload(entry, *texture);

    const int sampling = texture->repeat + 2 * texture->smooth + 4 * texture->mipmaps;
    if (std::exchange(entry.sampling, sampling) == sampling) return;
    const GLint wrap = texture->repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    const GLint filter = texture->smooth ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, texture->mipmaps ? GL_LINEAR_MIPMAP_NEAREST : filter);
    if (texture->mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void Textures::Upload(Entry& entry, const Texture& texture) {
    const bool isNew = entry.version == 0;
    const auto [first, end] = isNew ? std::pair(0, texture.Height()) : texture.ChangedRows(entry.version);
    entry.version = texture.Version();
    if (first >= end) return;
    const bool isCoverage = texture.GetFormat() == Texture::Format::Coverage;
    const size_t row = size_t(texture.Width()) * (isCoverage ? 1 : 4);
    const GLenum format = isCoverage ? GL_RED : GL_RGBA;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    if (isNew) {
        glTexImage2D(GL_TEXTURE_2D, 0, isCoverage ? GL_R8 : GL_RGBA8, texture.Width(), texture.Height(), 0, format,
                     GL_UNSIGNED_BYTE, nullptr);
        if (isCoverage)
            for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
                glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    }
    // Piece by piece, so that the multiplied copy stays small.
    constexpr int kRowsAtOnce = 64;
    for (int y = first; y < end; y += kRowsAtOnce) {
        const int rows = std::min(kRowsAtOnce, end - y);
        const uint8_t* pixels = texture.Pixels().data() + size_t(y) * row;
        if (!isCoverage) pixels = Multiplied({pixels, size_t(rows) * row});
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, texture.Width(), rows, format, GL_UNSIGNED_BYTE, pixels);
    }
    texture.Release();
    if (texture.mipmaps && entry.sampling >= 0) glGenerateMipmap(GL_TEXTURE_2D);
}

const uint8_t* Textures::Multiplied(std::span<const uint8_t> pixels) {
    multiplied_.assign(pixels.begin(), pixels.end());
    for (size_t i = 0; i < multiplied_.size(); i += 4) {
        const uint32_t alpha = multiplied_[i + 3];
        if (alpha == 255) continue;
        for (size_t k = i; k < i + 3; ++k) multiplied_[k] = uint8_t((multiplied_[k] * alpha + 127) / 255);
    }
    return multiplied_.data();
}

void Textures::Sweep() {
    constexpr uint64_t kSweepsKept = 30;
    ++sweeps_;
    std::erase_if(entries_, [this](const auto& entry) {
        return entry.second.texture.expired() || sweeps_ - entry.second.drawnBefore > kSweepsKept;
    });
}

}  // namespace engine::gpu
