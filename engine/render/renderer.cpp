/*
 * Draws what the cameras see, one after another, into the framebuffer that is bound at the call,
 * and screen pictures over it all. First it works out covers: flat rectangles that hide what is
 * drawn before them. They let cameras, meshes and pixels be left out, and narrow the stamp that
 * tells whether the picture would come out the same. For each camera, meshes, flat batches and the
 * sky become items, which are sorted, merged into calls and run. The covers have to stay in order
 * of camera and queue, as the searches and the drawing rely on it.
 */
#include "engine/render/renderer.h"

#include <bit>
#include <cstring>
#include <optional>
#include <span>

#include "engine/device/screen.h"
#include "engine/render/camera.h"
#include "engine/render/flat_points.h"
#include "engine/render/frustum.h"
#include "engine/render/light.h"
#include "engine/render/screen_picture.h"
#include "engine/render/shaders.h"
#include "engine/render/shadow_map.h"
#include "engine/render/skybox.h"
#include "engine/render/world_meshes.h"

namespace engine {

namespace {

/// After all that is opaque, so that only what is left of it is drawn.
constexpr int kSky = Material::kFirstBlended - 1;

/// The light on one layer.
struct Lighting {
    const Light* sun = nullptr;
    Vec3 sky, ambient;
    bool operator==(const Lighting&) const = default;
};

/// The screen's scale is taken as the square root of light: the shader turns it back with one quick step.
Vec3 Linear(const Color& color, float strength) {
    return Vec3{color.r * color.r, color.g * color.g, color.b * color.b} * strength;
}

// Skies and ambient lights add up, while suns compete: the strongest wins, and of equal ones the
// first.
Lighting LightingOf(int layer) {
    Lighting lighting;
    for (const Light* light : Light::All()) {
        if (!(light->mask & (1u << layer))) continue;
        if (light->kind == Light::Kind::Sky)
            lighting.sky += Linear(light->color, light->strength);
        else if (light->kind == Light::Kind::Ambient)
            lighting.ambient += Linear(light->color, light->strength);
        else if (!lighting.sun || light->strength > lighting.sun->strength)
            lighting.sun = light;
    }
    // A scene without lights is shown evenly bright. Lights that all miss this layer don't count
    // as none: it then stays dark.
    if (Light::All().empty()) lighting.ambient = Vec3::One();
    return lighting;
}

/// An orthographic camera would see a single spot of the sky; it gets its background instead.
bool HasSky(const Camera& camera) {
    return camera.clear == Camera::Clear::Skybox && !camera.orthographic && Skybox::Current();
}

/// How far a box reaches from the eye. What is drawn in this order hides most of what comes after it: the ground, which
/// begins at one's feet, lies behind all that stands on it.
float Furthest(const Bounds& bounds, Vec3 eye, Vec3 forward) {
    // Half the size is laid along the view: a box of size 2 whose centre is 5 ahead reaches to 6,
    // while ground 100 wide around the eye reaches to 50 and is drawn later.
    const Vec3 half = bounds.Size() * 0.5f;
    return Dot(bounds.Center() - eye, forward) + std::abs(half.x * forward.x) + std::abs(half.y * forward.y) +
           std::abs(half.z * forward.z);
}

enum class Shader { Lit, Unlit, Flat };

/// Everything that must agree for triangles to be drawn by one call.
struct Look {
    Shader shader = Shader::Lit;
    std::shared_ptr<Texture> texture;
    bool blends = false;
    bool isDoubleSided = false;
    bool hasShadows = false;
    /// Drawn at the depth of the far plane.
    bool isBehind = false;
    float cutoff = 0;
    // A place in `lightings_`. Only lit looks set it; the others keep 0, so that layers don't
    // split their calls.
    int lighting = 0;
    bool operator==(const Look&) const = default;
};

// Names the buffer that something is drawn from. `kFlat` has to come last, as it is also the count
// of the mesh sources in `indices_`.
enum Source { kStill, kMoving, kFlat };

struct Item {
    int queue = 0;
    int order = 0;
    float distance = 0;
    int look = 0;
    Source source = kStill;
    const WorldMeshes::Body* body = nullptr;
    const WorldMeshes::Piece* piece = nullptr;
    const FlatBatch* batch = nullptr;
};

struct Call {
    int look = 0;
    Source source = kStill;
    size_t first = 0, count = 0;
    /// Drawn once so many of the covers have been reached.
    size_t covers = 0;
};

/// What is drawn before it can't be seen here.
struct Cover {
    size_t camera = 0;
    int queue = 0;
    /// Whole pixels.
    int left = 0, bottom = 0, right = 0, top = 0;

    // Equal edges count as held, so of two covers over the same pixels the later one takes the
    // earlier one's place.
    bool Holds(const Cover& other) const {
        return left <= other.left && bottom <= other.bottom && right >= other.right && top >= other.top;
    }
};

Cover PixelsOf(const Camera& camera) {
    const Rect rect = camera.PixelRect();
    // Place and size are rounded apart, as for the viewport in `Draw`, so both mean the same
    // pixels: from 10.5 with a width of 20.5 it goes from 11 to 11 + 21 = 32.
    const int left = int(std::lround(rect.x)), bottom = int(std::lround(rect.y));
    return {.left = left,
            .bottom = bottom,
            .right = left + int(std::lround(rect.width)),
            .top = bottom + int(std::lround(rect.height))};
}

/// The pixels that a cover fills; none when it stands askew or too little lies behind it.
std::optional<Cover> PixelsOf(const FlatCover& cover, const Matrix& toClip, const Cover& viewport) {
    // In clip units, where the picture is 2 wide: on 2000 pixels it comes to a tenth of one.
    constexpr float kUpright = 1e-4f;
    /// A part of the picture from which on it is worth the way.
    constexpr int kLeastPart = 16;
    // The corners go round: 0 and 2 lie opposite, 1 shares its x with 0 and its y with 2, and 3
    // the other way about. Whatever fails that stands askew.
    const Vec3 low = toClip.Point(cover.corners[0]), high = toClip.Point(cover.corners[2]);
    const Vec3 left = toClip.Point(cover.corners[1]), right = toClip.Point(cover.corners[3]);
    if (std::abs(left.x - low.x) > kUpright || std::abs(left.y - high.y) > kUpright ||
        std::abs(right.x - high.x) > kUpright || std::abs(right.y - low.y) > kUpright)
        return std::nullopt;
    // What lies before the near plane or behind the far one is cut off and hides nothing.
    if (std::abs(low.z) > 1 || std::abs(high.z) > 1) return std::nullopt;
    // A pixel at the edge may be only half covered.
    constexpr float kEdge = 0.1f;
    // Shrinks inwards to whole pixels: 10.0 to 20.5 becomes 11 to 20. Ends on or beyond the
    // viewport's edge get no margin, or else no cover could ever hold the whole screen.
    const auto along = [](float from, float to, int first, int end) {
        const auto size = float(end - first);
        const float low = (std::min(from, to) + 1) * 0.5f * size, high = (std::max(from, to) + 1) * 0.5f * size;
        return std::pair(first + int(std::ceil(std::clamp(low + (low > 0 ? kEdge : 0), 0.0f, size))),
                         first + int(std::floor(std::clamp(high - (high < size ? kEdge : 0), 0.0f, size))));
    };
    Cover pixels;
    std::tie(pixels.left, pixels.right) = along(low.x, high.x, viewport.left, viewport.right);
    std::tie(pixels.bottom, pixels.top) = along(low.y, high.y, viewport.bottom, viewport.top);
    pixels.queue = cover.queue;
    const int width = pixels.right - pixels.left, height = pixels.top - pixels.bottom;
    const Screen& screen = Screen::Instance();
    // A screen of 1920 by 1080 asks for 129600 pixels, which is a square of 360; smaller covers
    // are dropped.
    if (width <= 0 || height <= 0 || width * height * kLeastPart < screen.Width() * screen.Height())
        return std::nullopt;
    return pixels;
}

/// Which ends of a range around 0 a value lies beyond, a bit each. A triangle whose corners lie beyond the same one
/// doesn't reach into the range.
uint32_t Beyond(float value, float reach) { return uint32_t(value < -reach) | uint32_t(value > reach) << 1; }

}  // namespace

class Renderer::Work {
public:
    /// With `onlyChanged` false, and nothing drawn, when it would be the picture of the last such call.
    bool Draw(bool drawsHidden, bool onlyChanged);
    // A known stamp is at least 1, so after this the next `DrawChanged` draws for certain.
    void Forget() { shown_ = 0; }
    Counts counts;

private:
    struct MeshProgram {
        explicit MeshProgram(const std::vector<const char*>& defines)
            : program(shaders::kMeshVertex, shaders::kMeshFragment, defines) {
            // Uniforms go to the program in use, so this comes before the texture units are set: 0
            // for the picture, 1 for the shadow map.
            program.Use();
            glUniform1i(program.Place("picture"), 0);
            glUniform1i(program.Place("shadows"), 1);
            toClip = program.Place("toClip");
            toSun = program.Place("toSun");
            sun = program.Place("sun");
            sky = program.Place("sky");
            ambient = program.Place("ambient");
            toShadow = program.Place("toShadow");
            lift = program.Place("lift");
            texel = program.Place("texel");
            cutoff = program.Place("cutoff");
        }
        gpu::Program program;
        GLint toClip, toSun, sun, sky, ambient, toShadow, lift, texel, cutoff;
    };
    struct FlatProgram {
        FlatProgram() : program(shaders::kFlatVertex, shaders::kFlatFragment), toClip(program.Place("toClip")) {
            program.Use();
            glUniform1i(program.Place("picture"), 0);
        }
        gpu::Program program;
        GLint toClip;
    };
    /// The first camera that isn't wholly covered by what comes after it.
    size_t FindCovers(const std::vector<Camera*>& cameras);
    void Draw(const Camera& camera, size_t number);
    /// Of all that a picture is made from, without what nobody can see; 0 when that can't be told.
    uint64_t StampOf(const std::vector<Camera*>& cameras, size_t first);
    /// The corners of a batch's triangles, but for those that lie behind a cover, beside the picture or beside their
    /// clip.
    void CollectSeen(const FlatBatch& batch, const Camera& camera, const Matrix& toClip, size_t number);
    /// From what a camera shows to the part that isn't covered; none when all is.
    std::optional<Matrix> ToSeenPart(const Camera& camera, size_t number) const;
    /// Nothing gets through a covered place until its cover is reached.
    void Hide(size_t firstCover);
    /// Of those that lie over what a camera begins with.
    size_t FirstCover(size_t camera) const;
    void Reach(size_t cover);
    void CollectMeshes(const Camera& camera, const Frustum& frustum);
    void CollectFlat(const Camera& camera);
    void Clear(const Camera& camera, const Rect& pixels);
    void CollectSky(const Camera& camera);
    void DrawItems(const Camera& camera, const Matrix& toClip, size_t number);
    void DrawPictures();

    int LookPlace(Look look);
    void Use(const Look& look, const Matrix& toClip);
    void Run(const Call& call);

    WorldMeshes meshes_;
    FlatPoints flat_;
    gpu::Textures textures_;
    std::optional<FlatProgram> flatProgram_;
    /// By lit, shadows, cutoff and picture; made when they are first needed.
    std::array<std::optional<MeshProgram>, 16> meshPrograms_;
    std::optional<ShadowMap> shadows_;
    /// The last frame that had any.
    uint32_t shadowsIn_ = 0;

    // The framebuffer that was bound when `Draw` was called. Each camera binds it again, as a
    // shadow map may have been drawn before.
    GLint target_ = 0;
    std::vector<Lighting> lightings_;
    std::array<int, 32> lightingOf_{};
    /// The strongest of those that cast shadows.
    const Light* shadowSun_ = nullptr;
    // Items and calls name a look by its place here, so the list may grow but not be reordered
    // while a camera is drawn.
    std::vector<Look> looks_;
    std::vector<Item> items_;
    std::vector<const FlatBatch*> batches_;
    /// As they are reached.
    std::vector<Cover> covers_;
    std::vector<FlatCover> flatCovers_;
    /// Of the batch that `CollectSeen` was last asked for, and where in the picture all of them lie.
    std::vector<FlatVertex> seen_;
    struct Place {
        float x = 0, y = 0;
        /// The sides that it lies beyond, a bit each; the first two are those of the depth.
        uint32_t beyond = 0;
    };
    std::vector<Place> places_;
    /// What the last picture for a screen was made from.
    uint64_t shown_ = 0;
    std::vector<Call> calls_;
    // Kept here because the items point to them until they are drawn.
    std::array<FlatBatch, 6> sky_;
    /// Of the meshes that stand still and of those that move.
    std::vector<uint32_t> indices_[kFlat];
    uint32_t frame_ = 0;
};

Renderer::Renderer() : work_(std::make_unique<Work>()) {}
// Stands here because the pointer can only delete `Work` where its definition is known.
Renderer::~Renderer() = default;
void Renderer::Draw() { work_->Draw(drawsHidden, false); }
bool Renderer::DrawChanged() { return work_->Draw(drawsHidden, true); }
void Renderer::Forget() { work_->Forget(); }
const Renderer::Counts& Renderer::LastFrame() const { return work_->counts; }

bool Renderer::Work::Draw(bool drawsHidden, bool onlyChanged) {
    meshes_.Update();
    const std::vector<Camera*> cameras = Camera::All();
    // With `drawsHidden` they stay empty, and then nothing below is left out for being covered.
    covers_.clear();
    const size_t first = drawsHidden ? 0 : FindCovers(cameras);
    if (onlyChanged) {
        const uint64_t stamp = StampOf(cameras, first);
        // The new stamp is stored in any case. A 0 never counts as equal, so a picture that can't
        // be told is drawn each time.
        if (std::exchange(shown_, stamp) == stamp && stamp != 0) return false;
    }
    counts = {};
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target_);
    if (!flatProgram_) flatProgram_.emplace();
    glFrontFace(GL_CW);
    // Equal depth must pass: the sky is drawn at exactly the depth that a clear leaves.
    glDepthFunc(GL_LEQUAL);
    // Premultiplied colours.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE0);

    lightings_.clear();
    // Layers with the same light share one entry, and so looks and calls: where all lights reach
    // all layers, a single one serves the 32.
    for (int layer = 0; layer < 32; ++layer) {
        const Lighting lighting = LightingOf(layer);
        const auto known = std::ranges::find(lightings_, lighting);
        lightingOf_[size_t(layer)] = int(known - lightings_.begin());
        if (known == lightings_.end()) lightings_.push_back(lighting);
    }

    // Chosen over all layers. Only layers whose own strongest sun is this one get shadows.
    shadowSun_ = nullptr;
    for (const Light* light : Light::All())
        if (light->kind == Light::Kind::Sun && light->shadows &&
            (!shadowSun_ || light->strength > shadowSun_->strength))
            shadowSun_ = light;

    // No camera may fill the whole screen.
    glDepthMask(GL_TRUE);
    // `glClear` obeys the depth mask, which the last look of the picture before may have turned
    // off.
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (size_t i = first; i < cameras.size(); ++i) Draw(*cameras[i], i);
    DrawPictures();
    counts.movedVertices = meshes_.WrittenVertices();
    // Looks share ownership of their textures, so they are let go before the sweep.
    looks_.clear();
    if (++frame_ % 64 != 0) return true;
    textures_.Sweep();
    // A map last used at 10 survives the tidying at 64, as 54 isn't above 64, and goes at 128. The
    // unsigned difference also holds when the counter starts over.
    if (frame_ - shadowsIn_ > 64) shadows_.reset();
    return true;
}

// Marks each corner with the sides it lies beyond, then keeps the triangles that may show. Corners
// are handed on as they are in the batch, so the caller adds the batch's place to the stamp
// itself.
void Renderer::Work::CollectSeen(const FlatBatch& batch, const Camera& camera, const Matrix& toClip, size_t number) {
    const std::span covers = std::span(covers_).subspan(FirstCover(number));
    // A later camera's cover hides anything of this one; a cover of the camera itself hides only
    // batches with a lower queue, since those are drawn before it.
    const auto hides = [&](const Cover& cover) { return cover.camera > number || cover.queue > batch.queue; };
    const Rect pixels = camera.PixelRect();
    const Matrix way = toClip * batch.place;
    const FlatBatch::Clip clip = batch.clip.value_or(FlatBatch::Clip());
    const Matrix toArea = clip.toClip * batch.place;
    places_.clear();
    for (const FlatVertex& vertex : batch.vertices) {
        const Vec3& p = vertex.position;
        const Vec4 at = way * Vec4{p.x, p.y, p.z, 1};
        // Two bits each for depth, x and y, measured against w before dividing by it, then two
        // each for the clip's width and height.
        uint32_t beyond = Beyond(at.z, at.w) | Beyond(at.x, at.w) << 2 | Beyond(at.y, at.w) << 4;
        if (batch.clip) {
            const Vec2 inArea = toArea.Point(p).XY() - clip.area.Center();
            beyond |= Beyond(inArea.x, clip.area.width / 2) << 6 | Beyond(inArea.y, clip.area.height / 2) << 8;
        }
        // What lies beside the picture needs no cover.
        places_.push_back({pixels.x + Clamp01((at.x / at.w + 1) * 0.5f) * pixels.width,
                           pixels.y + Clamp01((at.y / at.w + 1) * 0.5f) * pixels.height, beyond});
    }
    // One cover must hold all three corners; as a rectangle has no dents, it then holds the whole
    // triangle. One that lies across two neighbouring covers counts as seen.
    const auto isHidden = [&](const std::array<uint32_t, 3>& corners) {
        return std::ranges::any_of(covers, [&](const Cover& cover) {
            return hides(cover) && std::ranges::all_of(corners, [&](uint32_t corner) {
                       const Place& at = places_[corner];
                       // What reaches behind the eye has no place.
                       return !(at.beyond & 3) && at.x >= float(cover.left) && at.x <= float(cover.right) &&
                              at.y >= float(cover.bottom) && at.y <= float(cover.top);
                   });
        });
    };
    seen_.clear();
    for (size_t i = 0; i + 2 < batch.indices.size(); i += 3) {
        const std::array corners{batch.indices[i], batch.indices[i + 1], batch.indices[i + 2]};
        // An index without a vertex would read past the list.
        if (std::ranges::max(corners) >= places_.size()) continue;
        // A shared bit means that the triangle lies wholly beyond one side: 4, 4 and 20 share the
        // 4 and drop out, while 4 and 8 are opposite sides, share nothing and stay.
        const bool isBeside = places_[corners[0]].beyond & places_[corners[1]].beyond & places_[corners[2]].beyond;
        if (isBeside || isHidden(corners)) continue;
        for (const uint32_t corner : corners) seen_.push_back(batch.vertices[corner]);
    }
}

// Boils what can be seen down to one number, walking cameras, batches and pictures as the drawing
// does. Whatever changes the look of flat things has to be added here, or `DrawChanged` keeps the
// old picture.
uint64_t Renderer::Work::StampOf(const std::vector<Camera*>& cameras, size_t first) {
    uint64_t stamp = 1;
    const auto add = [&](const void* data, size_t size) {
        const auto* bytes = static_cast<const uint8_t*>(data);
        // Takes eight bytes at a time and fills the last word up with zeros: 12 bytes make two
        // words. `bytes` has to move on before `size` shrinks, as both steps use the old `size`.
        for (uint64_t word = 0; size > 0; bytes += std::min(size, sizeof word), size -= std::min(size, sizeof word)) {
            word = 0;
            std::memcpy(&word, bytes, std::min(size, sizeof word));
            stamp = std::rotl((stamp ^ word) * 0x9E3779B97F4A7C15u, 29);
        }
    };
    // Takes the bytes of the values themselves, so only plain ones belong here; of a pointer it
    // would be the address that counts, not what it leads to.
    const auto addAll = [&](const auto&... values) { (add(&values, sizeof values), ...); };
    // One that is still to be uploaded will be drawn differently.
    bool isKnown = true;
    const auto addTexture = [&](const std::shared_ptr<Texture>& texture) {
        const bool isDrawn = texture && texture->Width() > 0 && texture->Height() > 0;
        // No texture or an empty one counts as the number 0, which is known; only a real one
        // without a number spoils the stamp.
        const std::optional<GLuint> number = isDrawn ? textures_.Known(texture) : 0;
        isKnown = isKnown && number;
        addAll(number.value_or(0));
    };

    const Screen& screen = Screen::Instance();
    addAll(screen.Width(), screen.Height());
    for (size_t i = first; i < cameras.size(); ++i) {
        const Camera* camera = cameras[i];
        const std::optional<Matrix> toSeen = ToSeenPart(*camera, i);
        if (!toSeen) continue;
        const Matrix toClip = camera->Projection() * camera->View();
        const Frustum frustum(*toSeen * toClip);
        // Bodies and skies aren't taken into the stamp, so a camera that shows any gives it up and
        // the picture is drawn.
        if (HasSky(*camera) || std::ranges::any_of(meshes_.Bodies(), [&](const WorldMeshes::Body* body) {
                return camera->Sees(body->renderer->object().Layer()) && frustum.Touches(body->bounds);
            }))
            return 0;
        addAll(toClip, camera->PixelRect(), camera->clear, camera->background);
        batches_.clear();
        for (FlatSource* source : FlatSource::All()) source->Collect(*camera, batches_);
        for (const FlatBatch* batch : batches_) {
            if (!camera->Sees(batch->layer)) continue;
            CollectSeen(*batch, *camera, toClip, i);
            // A batch that is wholly covered leaves no trace, so it may change without causing a
            // new picture.
            if (seen_.empty()) continue;
            add(seen_.data(), seen_.size() * sizeof(FlatVertex));
            addAll(batch->place, batch->queue, batch->order);
            // The same choice as in `CollectFlat`: the batch's own texture, else that of its
            // material.
            addTexture(!batch->texture && batch->material ? batch->material->MainTexture() : batch->texture);
            if (batch->material) addAll(batch->material->MainColor());
            if (batch->clip) addAll(batch->clip->toClip, batch->clip->area, batch->clip->softness);
        }
    }
    for (const ScreenPicture* picture : ScreenPicture::All()) {
        if (!picture->picture || picture->color.a <= 0) continue;
        addTexture(picture->picture);
        addAll(picture->PixelRect(), picture->area, picture->color);
    }
    // 0 is kept for what can't be told, so a stamp that happens to be 0 becomes 1.
    return isKnown ? std::max<uint64_t>(stamp, 1) : 0;
}

// Goes through the cameras in drawing order. The result is the last one that paints the whole
// screen, be it by its clearing or by a cover, and 0 when none does.
size_t Renderer::Work::FindCovers(const std::vector<Camera*>& cameras) {
    const Screen& screen = Screen::Instance();
    const Cover whole{.right = screen.Width(), .top = screen.Height()};
    size_t first = 0;
    for (size_t i = 0; i < cameras.size(); ++i) {
        const Camera& camera = *cameras[i];
        const Cover viewport = PixelsOf(camera);
        const bool fills = camera.clear == Camera::Clear::Color || camera.clear == Camera::Clear::Skybox;
        if (fills && viewport.Holds(whole)) {
            first = i;
            covers_.clear();
        }
        // Things with depth may stand before what is flat.
        if (!camera.orthographic || camera.clear == Camera::Clear::Nothing) continue;
        const Matrix toClip = camera.Projection() * camera.View();
        flatCovers_.clear();
        for (FlatSource* source : FlatSource::All()) source->CollectCovers(camera, flatCovers_);
        if (flatCovers_.empty()) continue;
        // One mesh in view may stand before the flat things, so the camera then gives no covers at
        // all.
        const Frustum frustum(toClip);
        if (std::ranges::any_of(meshes_.Bodies(), [&](const WorldMeshes::Body* body) {
                return camera.Sees(body->renderer->object().Layer()) && frustum.Touches(body->bounds);
            }))
            continue;
        std::ranges::stable_sort(flatCovers_, {}, &FlatCover::queue);
        for (const FlatCover& flat : flatCovers_) {
            std::optional<Cover> cover = PixelsOf(flat, toClip, viewport);
            if (!cover) continue;
            cover->camera = i;
            // Those that it covers hide nothing that it doesn't.
            std::erase_if(covers_, [&](const Cover& other) { return cover->Holds(other); });
            // Put after those of earlier cameras, which the binary search in `FirstCover` relies
            // on.
            covers_.push_back(*cover);
            if (cover->Holds(whole)) first = i;
        }
    }
    return first;
}

size_t Renderer::Work::FirstCover(size_t camera) const {
    // For a camera without covers this is the first one of a later camera, or the end.
    return size_t(std::ranges::lower_bound(covers_, camera, {}, &Cover::camera) - covers_.begin());
}

std::optional<Matrix> Renderer::Work::ToSeenPart(const Camera& camera, size_t number) const {
    const Cover all = PixelsOf(camera);
    Cover seen = all;
    // Only covers of later cameras count. Each trims a side of what is still seen if it spans all
    // of the other direction: on 800 by 600, one over the full width from 0 to 200 leaves 200 to
    // 600. One in the middle trims nothing.
    for (size_t i = FirstCover(number + 1); i < covers_.size(); ++i) {
        const Cover& cover = covers_[i];
        if (cover.bottom <= seen.bottom && cover.top >= seen.top) {
            if (cover.left <= seen.left) seen.left = std::max(seen.left, cover.right);
            if (cover.right >= seen.right) seen.right = std::min(seen.right, cover.left);
        }
        if (cover.left <= seen.left && cover.right >= seen.right) {
            if (cover.bottom <= seen.bottom) seen.bottom = std::max(seen.bottom, cover.top);
            if (cover.top >= seen.top) seen.top = std::min(seen.top, cover.bottom);
        }
    }
    if (seen.left >= seen.right || seen.bottom >= seen.top) return std::nullopt;
    Matrix way;
    // Stretches the seen part to the full clip range. When 50 to 100 are seen of 0 to 100, the
    // scale is 2 and the shift 2 - 1 - 2 * 50 / 50 = -1, which takes 0 to -1 and 1 to 1.
    const auto stretch = [&](int axis, int from, int to, int first, int end) {
        const float scale = float(end - first) / float(to - from);
        way.m[axis][axis] = scale;
        way.m[3][axis] = scale - 1 - 2 * float(from - first) / float(to - from);
    };
    stretch(0, seen.left, seen.right, all.left, all.right);
    stretch(1, seen.bottom, seen.top, all.bottom, all.top);
    return way;
}

void Renderer::Work::Hide(size_t firstCover) {
    if (firstCover == covers_.size()) return;
    glDepthMask(GL_TRUE);
    glEnable(GL_SCISSOR_TEST);
    // The nearest depth there is; nothing that lies behind it passes the depth test.
    glClearDepthf(0);
    for (size_t i = firstCover; i < covers_.size(); ++i) {
        const Cover& cover = covers_[i];
        glScissor(cover.left, cover.bottom, cover.right - cover.left, cover.top - cover.bottom);
        glClear(GL_DEPTH_BUFFER_BIT);
    }
    // The other clears here count on the far depth.
    glClearDepthf(1);
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::Work::Reach(size_t number) {
    const Cover& cover = covers_[number];
    glDepthMask(GL_TRUE);
    glEnable(GL_SCISSOR_TEST);
    glScissor(cover.left, cover.bottom, cover.right - cover.left, cover.top - cover.bottom);
    glClear(GL_DEPTH_BUFFER_BIT);
    // The clear may have opened part of a later cover: with 0 to 400 and 300 to 700, reaching the
    // first opens 300 to 400, which has to be shut again.
    Hide(number + 1);
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::Work::Draw(const Camera& camera, size_t number) {
    const Rect pixels = camera.PixelRect();
    if (pixels.width < 1 || pixels.height < 1) return;
    const Matrix toClip = camera.Projection() * camera.View();
    items_.clear();
    looks_.clear();
    const std::optional<Matrix> toSeen = ToSeenPart(camera, number);
    // Wholly covered by later cameras, so it isn't even cleared.
    if (!toSeen) return;
    CollectMeshes(camera, Frustum(*toSeen * toClip));

    // The target and the viewport are set only after the map is drawn. `shadowSun_` can't be null
    // inside, as no look has shadows without it.
    if (std::ranges::any_of(looks_, &Look::hasShadows)) {
        if (!shadows_) shadows_.emplace();
        shadowsIn_ = frame_;
        shadows_->Draw(camera, *shadowSun_, meshes_, counts);
        glActiveTexture(GL_TEXTURE1);
        shadows_->Bind();
        glActiveTexture(GL_TEXTURE0);
    }

    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(target_));
    glViewport(GLint(std::lround(pixels.x)), GLint(std::lround(pixels.y)), GLsizei(std::lround(pixels.width)),
               GLsizei(std::lround(pixels.height)));
    Clear(camera, pixels);
    // After `Clear`, which would wipe it, and before anything is drawn.
    Hide(FirstCover(number));
    CollectFlat(camera);
    if (HasSky(camera)) CollectSky(camera);
    DrawItems(camera, toClip, number);
}

void Renderer::Work::Clear(const Camera& camera, const Rect& pixels) {
    GLbitfield what = 0;
    if (camera.clear != Camera::Clear::Nothing) what = GL_DEPTH_BUFFER_BIT;
    // The background also stands in for a sky that can't be shown.
    if (camera.clear == Camera::Clear::Color || (camera.clear == Camera::Clear::Skybox && !HasSky(camera)))
        what |= GL_COLOR_BUFFER_BIT;
    if (!what) return;
    glDepthMask(GL_TRUE);
    glClearColor(camera.background.r, camera.background.g, camera.background.b, camera.background.a);
    // `glClear` heeds the scissor but not the viewport, so a camera with only part of the screen
    // would wipe the rest.
    const bool isPart = camera.viewport != Rect{0, 0, 1, 1};
    if (isPart) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(GLint(std::lround(pixels.x)), GLint(std::lround(pixels.y)), GLsizei(std::lround(pixels.width)),
                  GLsizei(std::lround(pixels.height)));
    }
    glClear(what);
    if (isPart) glDisable(GL_SCISSOR_TEST);
}

int Renderer::Work::LookPlace(Look look) {
    // What is drawn together mostly comes together.
    for (size_t i = looks_.size(); i-- > 0;)
        if (looks_[i] == look) return int(i);
    looks_.push_back(std::move(look));
    return int(looks_.size()) - 1;
}

void Renderer::Work::CollectMeshes(const Camera& camera, const Frustum& frustum) {
    const Vec3 eye = camera.object().Position(), forward = camera.object().Forward();
    for (WorldMeshes::Body* body : meshes_.Bodies()) {
        const MeshRenderer& renderer = *body->renderer;
        const int layer = renderer.object().Layer();
        if (renderer.isOnlyShadow || !camera.Sees(layer) || !frustum.Touches(body->bounds)) continue;
        meshes_.Show(*body);
        for (const WorldMeshes::Piece& piece : body->pieces) {
            if (piece.indexCount == 0) continue;
            const Material* material = piece.material.get();
            Look look;
            // Without a material a piece is drawn as opaque geometry, with the lit shader and no
            // picture.
            Item item{.queue = material ? material->queue : Material::kGeometry};
            if (material) {
                const Surface& surface = material->GetSurface();
                look.shader = surface.isLit ? Shader::Lit : Shader::Unlit;
                look.texture = material->MainTexture();
                look.isDoubleSided = material->IsDoubleSided();
                look.cutoff = material->Get<float>("cutoff");
                // Either is enough: a queue from 2500 on, or a shader that blends at whatever
                // queue.
                look.blends = item.queue >= Material::kFirstBlended || surface.isBlended;
            }
            if (look.shader == Shader::Lit) {
                look.lighting = lightingOf_[size_t(layer)];
                look.hasShadows =
                    renderer.receivesShadow && shadowSun_ && lightings_[size_t(look.lighting)].sun == shadowSun_;
            }
            item.look = LookPlace(std::move(look));
            item.distance = item.queue < Material::kFirstBlended ? Furthest(body->bounds, eye, forward)
                                                                 : Dot(body->bounds.Center() - eye, forward);
            item.source = body->isMoving ? kMoving : kStill;
            item.body = body;
            item.piece = &piece;
            items_.push_back(item);
        }
    }
}

void Renderer::Work::CollectFlat(const Camera& camera) {
    const Vec3 eye = camera.object().Position(), forward = camera.object().Forward();
    batches_.clear();
    for (FlatSource* source : FlatSource::All()) source->Collect(camera, batches_);
    for (const FlatBatch* batch : batches_) {
        if (batch->indices.empty() || !camera.Sees(batch->layer)) continue;
        // Flat things always blend, so `Use` keeps them from writing depth, and among themselves
        // their order decides what is on top.
        Look look{.shader = Shader::Flat, .texture = batch->texture, .blends = true, .isDoubleSided = true};
        if (!look.texture && batch->material) look.texture = batch->material->MainTexture();
        Item item{.queue = batch->queue,
                  .order = batch->order,
                  .look = LookPlace(std::move(look)),
                  .source = kFlat,
                  .batch = batch};
        // Rounded, so that what lies in one plane stays in the order in which it was handed over.
        item.distance = std::round(Dot(batch->place.Translation() - eye, forward) * 4096) / 4096;
        items_.push_back(item);
    }
}

void Renderer::Work::CollectSky(const Camera& camera) {
    // `Draw` comes here only after `HasSky`, so there is one.
    const Skybox& sky = *Skybox::Current();
    const struct {
        const std::shared_ptr<Texture>& texture;
        Vec3 out, right, up;
    } faces[] = {{sky.front, {0, 0, 1}, {1, 0, 0}, {0, 1, 0}},  {sky.back, {0, 0, -1}, {-1, 0, 0}, {0, 1, 0}},
                 {sky.right, {1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {sky.left, {-1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
                 {sky.up, {0, 1, 0}, {1, 0, 0}, {0, 0, -1}},    {sky.down, {0, -1, 0}, {1, 0, 0}, {0, 0, 1}}};
    // Drawn at the depth of the far plane, whatever its size.
    const float size = std::max(camera.near * 4, camera.far * 0.5f);
    // The cube moves with the eye, so no step brings a face nearer. With a far plane at 1000 and a
    // near one close by, it reaches 500 out and its corners 866, short of being cut off.
    const Matrix place = Matrix::Place(camera.object().Position(), {}, {size, size, size});
    for (size_t i = 0; i < sky_.size(); ++i) {
        const auto& [texture, out, right, up] = faces[i];
        FlatBatch& batch = sky_[i];
        batch.vertices.clear();
        batch.indices = {0, 1, 2, 0, 2, 3};
        batch.place = place;
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}})
            batch.vertices.push_back({out + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1), corner, sky.tint});
        const Look look{.shader = Shader::Flat, .texture = texture, .isDoubleSided = true, .isBehind = true};
        items_.push_back({.queue = kSky, .look = LookPlace(look), .source = kFlat, .batch = &batch});
    }
}

void Renderer::Work::DrawItems(const Camera& camera, const Matrix& toClip, size_t number) {
    const Vec3 place = camera.orthographic ? -camera.object().Forward() : camera.object().Position();
    // The fourth number tells the two apart: 1 with the eye's place, 0 with the direction towards
    // the eye, as parallel rays come from no single place.
    const Vec4 eye{place.x, place.y, place.z, camera.orthographic ? 0.0f : 1.0f};
    // A cover over the camera's whole picture makes its items with a lower queue needless.
    for (const Cover& cover : covers_)
        if (cover.camera == number && cover.Holds(PixelsOf(camera)))
            std::erase_if(items_, [&](const Item& item) { return item.queue < cover.queue; });
    std::ranges::stable_sort(items_, [](const Item& a, const Item& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        // Opaque items are grouped by look and source first, which makes for fewer calls, and go
        // front to back within a group.
        if (a.queue < Material::kFirstBlended)
            return std::tie(a.look, a.source, a.distance) < std::tie(b.look, b.source, b.distance);
        // The distances are crossed over, which puts the farthest first; equal ones keep the order
        // of collecting.
        return std::tie(a.order, b.distance) < std::tie(b.order, a.distance);
    });
    // `reached` counts while the calls are made, `done` while they are run.
    size_t reached = FirstCover(number), done = reached;
    calls_.clear();
    flat_.Clear();
    for (auto& indices : indices_) indices.clear();
    for (const Item& item : items_) {
        // A cover is reached before the first item of its own queue or a later one.
        while (reached < covers_.size() && covers_[reached].camera == number && covers_[reached].queue <= item.queue)
            ++reached;
        const auto count = [&] { return item.source == kFlat ? flat_.IndexCount() : indices_[item.source].size(); };
        const size_t first = count();
        if (item.batch)
            flat_.Add(*item.batch);
        else
            WorldMeshes::AddIndices(*item.body, *item.piece, eye, indices_[item.source]);
        // Merging with the call before works because the indices of each source lie in the order
        // of the items: 6 and then 12 of the same look become one call of 18. A cover reached in
        // between splits them.
        if (calls_.empty() || calls_.back().look != item.look || calls_.back().source != item.source ||
            calls_.back().covers != reached)
            calls_.push_back({item.look, item.source, first, 0, reached});
        calls_.back().count += count() - first;
    }
    flat_.Upload();
    meshes_.Upload();
    for (const Source source : {kStill, kMoving})
        if (!indices_[source].empty())
            meshes_.Buffer(source == kMoving).UploadIndices(indices_[source].data(), indices_[source].size());

    glEnable(GL_DEPTH_TEST);
    for (const Call& call : calls_) {
        // Opens the covers that this call waits for. Those that no item follows stay shut.
        for (; done < call.covers; ++done) Reach(done);
        Use(looks_[size_t(call.look)], toClip);
        Run(call);
    }
    // The sky may have been last and left a range of 1 to 1.
    glDepthRangef(0, 1);
}

void Renderer::Work::Run(const Call& call) {
    if (call.count == 0) return;
    (call.source == kFlat ? flat_.Buffer() : meshes_.Buffer(call.source == kMoving)).Bind();
    // With a bound index buffer the last argument is an offset in bytes: 6 indices in, it is 24.
    glDrawElements(GL_TRIANGLES, GLsizei(call.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.first * sizeof(uint32_t)));
    ++counts.drawCalls;
    counts.triangles += int(call.count / 3);
}

void Renderer::Work::Use(const Look& look, const Matrix& toClip) {
    const auto set = [](GLenum state, bool on) { on ? glEnable(state) : glDisable(state); };
    set(GL_BLEND, look.blends);
    set(GL_CULL_FACE, !look.isDoubleSided);
    // Blended things and the sky are tested against the depth but leave none.
    glDepthMask(!look.blends && !look.isBehind);
    // A range from 1 to 1 puts every corner at the far plane.
    glDepthRangef(look.isBehind ? 1 : 0, 1);
    textures_.Bind(look.texture);
    if (look.shader == Shader::Flat) {
        flatProgram_->program.Use();
        glUniformMatrix4fv(flatProgram_->toClip, 1, GL_FALSE, &toClip.m[0][0]);
        return;
    }

    const bool isLit = look.shader == Shader::Lit;
    const bool hasPicture = look.texture != nullptr;
    // Four yes-or-no answers make a place from 0 to 15: lit with shadows and a picture is 1 + 2 +
    // 8 = 11. One more answer would double the array.
    std::optional<MeshProgram>& made =
        meshPrograms_[size_t(isLit + 2 * look.hasShadows + 4 * (look.cutoff > 0) + 8 * hasPicture)];
    if (!made) {
        std::vector<const char*> defines;
        if (hasPicture) defines.push_back("PICTURE");
        if (isLit) defines.push_back("LIT");
        if (look.hasShadows) defines.push_back("SHADOWS");
        if (look.cutoff > 0) defines.push_back("CUTOFF");
        if (gpu::IsSoftware()) defines.push_back("QUICK");
        made.emplace(defines);
    }
    const MeshProgram& mesh = *made;
    mesh.program.Use();
    glUniformMatrix4fv(mesh.toClip, 1, GL_FALSE, &toClip.m[0][0]);
    glUniform1f(mesh.cutoff, look.cutoff);
    if (!isLit) return;
    const Lighting& lighting = lightings_[size_t(look.lighting)];
    // A sun shines along its forward direction, so the way to it is the opposite. Without one the
    // way is up and its light is black.
    const Vec3 toSun = lighting.sun ? -lighting.sun->object().Forward() : Vec3::Up();
    const Vec3 sun = lighting.sun ? Linear(lighting.sun->color, lighting.sun->strength) : Vec3{};
    glUniform3f(mesh.toSun, toSun.x, toSun.y, toSun.z);
    glUniform3f(mesh.sun, sun.x, sun.y, sun.z);
    glUniform3f(mesh.sky, lighting.sky.x, lighting.sky.y, lighting.sky.z);
    glUniform3f(mesh.ambient, lighting.ambient.x, lighting.ambient.y, lighting.ambient.z);
    if (!look.hasShadows) return;
    glUniformMatrix4fv(mesh.toShadow, 1, GL_FALSE, &shadows_->ToMap().m[0][0]);
    glUniform1f(mesh.lift, shadows_->Texel() * 1.5f);
    glUniform1f(mesh.texel, 1.0f / float(ShadowMap::kSize));
}

void Renderer::Work::DrawPictures() {
    const std::vector<ScreenPicture*> pictures = ScreenPicture::All();
    if (pictures.empty()) return;
    const Screen& screen = Screen::Instance();
    const auto width = float(screen.Width()), height = float(screen.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(target_));
    glViewport(0, 0, screen.Width(), screen.Height());
    glDisable(GL_DEPTH_TEST);
    glEnable(GL_SCISSOR_TEST);
    // From pixels into the clip space.
    Matrix toClip;
    // On a width of 800, pixel 0 goes to -1, 400 to 0 and 800 to 1.
    toClip.m[0][0] = 2 / width;
    toClip.m[1][1] = 2 / height;
    toClip.m[3][0] = toClip.m[3][1] = -1;
    for (const ScreenPicture* picture : pictures) {
        if (!picture->picture || picture->color.a <= 0) continue;
        const Rect at = picture->PixelRect();
        const Rect& area = picture->area;
        // `area` is given in parts of the screen: 0.5 on a width of 800 is pixel 400. Nothing of
        // the picture shows outside it.
        glScissor(GLint(std::lround(area.x * width)), GLint(std::lround(area.y * height)),
                  GLsizei(std::lround(area.width * width)), GLsizei(std::lround(area.height * height)));
        FlatBatch batch;
        batch.indices = {0, 1, 2, 0, 2, 3};
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}})
            batch.vertices.push_back(
                {{at.x + corner.x * at.width, at.y + corner.y * at.height, 0}, corner, picture->color});
        // The cameras' calls have been run by now, so the shared points can be filled anew for
        // each picture.
        flat_.Clear();
        flat_.Add(batch);
        flat_.Upload();
        Use({.shader = Shader::Flat, .texture = picture->picture, .blends = true, .isDoubleSided = true}, toClip);
        Run({.source = kFlat, .count = 6});
    }
    // The clear at the start of the next picture would otherwise be cut to the last area.
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
