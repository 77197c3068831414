/*
 * Works out the world-space vertices of meshes on the processor and keeps them in two buffers: one
 * for bodies at rest, written again only after a change, and one for moving bodies, filled anew
 * each frame. Update comes first in a frame and finds what has changed and what counts as moving.
 * Show then writes a body's vertices and the planes of its triangles, from which AddIndices picks
 * the triangles that face the eye. Upload sends the moving vertices once they are written. Take
 * and GiveBack manage the room in the resting buffer.
 */
#include "engine/render/world_meshes.h"

#include <cstring>
#include <numbers>

#include "engine/render/camera.h"

namespace engine {

namespace {

/// After so many frames without a change a body counts as standing still.
constexpr uint64_t kRest = 8;
/// Of a picture's height.
constexpr float kSmall = 0.45f;
/// Corners of triangles: fewer are quickly drawn as they are.
constexpr size_t kMany = 600;
// Turns a full angle in degrees into half of it in radians: 60 becomes pi / 6.
constexpr float kHalfRadian = std::numbers::pi_v<float> / 360;

using Float4 = float __attribute__((vector_size(16)));

// Copied with memcpy because a matrix column need not be aligned as the vector type asks.
Float4 Load(const float (&column)[4]) {
    Float4 loaded;
    std::memcpy(&loaded, column, sizeof loaded);
    return loaded;
}

struct Columns {
    Float4 x, y, z, w;

    // Starts from zero rather than from the identity, so that weighted bones can be summed up with
    // Add.
    Columns() : x{}, y{}, z{}, w{} {}
    explicit Columns(const Matrix& matrix)
        : x(Load(matrix.m[0])), y(Load(matrix.m[1])), z(Load(matrix.m[2])), w(Load(matrix.m[3])) {}
    void Add(const Columns& o, float weight) {
        x += o.x * weight;
        y += o.y * weight;
        z += o.z * weight;
        w += o.w * weight;
    }
    Vec3 Point(Vec3 p) const {
        const Float4 result = x * p.x + y * p.y + z * p.z + w;
        return {result[0], result[1], result[2]};
    }
    Vec3 Direction(Vec3 p) const {
        const Float4 result = x * p.x + y * p.y + z * p.z;
        return {result[0], result[1], result[2]};
    }
};

// Packs a normal as three signed 10-bit numbers, x lowest, as GL_INT_2_10_10_10_REV reads them.
// Any length will do, as it is scaled to 511 here; one of nearly no length becomes 0. The half
// added makes the cast round to the nearest: -1 gives -511.5, then -511, kept as 513 in 10 bits.
uint32_t Pack(Vec3 normal) {
    const float squared = normal.SquaredLength();
    const float scale = squared > 1e-12f ? 511.0f / std::sqrt(squared) : 0.0f;
    const auto part = [&](float value) { return uint32_t(int(value * scale + (value < 0 ? -0.5f : 0.5f))) & 1023u; };
    return part(normal.x) | part(normal.y) << 10 | part(normal.z) << 20;
}

/// Turns normals right under uneven scales too, and mirrored ones outwards.
Matrix ForNormals(const Matrix& place) {
    const auto column = [&](int i) { return Vec3{place.m[i][0], place.m[i][1], place.m[i][2]}; };
    const Vec3 x = column(0), y = column(1), z = column(2);
    const float sign = Dot(Cross(x, y), z) < 0 ? -1.0f : 1.0f;
    // These cross products are the inverse transpose times the determinant, got without a division
    // that a scale of 0 would break. With a scale of (2, 1, 1) the factors are (1, 2, 2), so
    // normals lean away from the stretched axis; Pack evens out the length.
    const Vec3 columns[3] = {Cross(y, z) * sign, Cross(z, x) * sign, Cross(x, y) * sign};
    Matrix result;
    for (int i = 0; i < 3; ++i) {
        result.m[i][0] = columns[i].x;
        result.m[i][1] = columns[i].y;
        result.m[i][2] = columns[i].z;
    }
    return result;
}

// The sign of the determinant: one negated axis mirrors, two together are only a turn.
bool IsMirroring(const Matrix& place) {
    return Dot(Cross(place.Direction({1, 0, 0}), place.Direction({0, 1, 0})), place.Direction({0, 0, 1})) < 0;
}

// Asks for an influence for each position, as Write reads them by vertex number without a further
// check.
bool HasBones(const Mesh& mesh, const MeshRenderer& renderer) {
    return !renderer.bones.empty() && !mesh.bindPoses.empty() && mesh.influences.size() >= mesh.positions.size();
}

/// Of those who consist of many pieces and triangles: they take up little of every camera's picture.
bool IsFarAway(const WorldMeshes::Body& body, const MeshRenderer& renderer) {
    if (renderer.bones.empty() || body.bounds.IsEmpty() || renderer.mesh->indices.size() < kMany) return false;
    // The bounds are those of the last picture, and whoever it shows may have walked a long way since.
    const Object* bone = renderer.bones.front().Get();
    const Vec3 middle = bone ? bone->Position() : body.bounds.Center();
    const float size = body.bounds.Size().Length();
    // Every camera that sees the layer must agree, as they share one set of vertices. At 60
    // degrees and a distance of 10 the picture is about 11.5 high, so a body below about 5.2
    // across counts as far away. Without cameras the answer is yes.
    return std::ranges::all_of(Camera::All(), [&](const Camera* camera) {
        if (!camera->Sees(renderer.object().Layer())) return true;
        if (camera->orthographic) return false;
        const float height =
            2 * Distance(camera->object().Position(), middle) * std::tan(camera->SeenAngle() * kHalfRadian);
        return size < height * kSmall;
    });
}

// Mixes in which object it is as well as its version, so that swapping one bone for another shows
// even when both have the same version. The order of the calls matters to the result too.
void AddToStamp(size_t& stamp, const Object* object) {
    if (object) object->World();
    stamp = (stamp ^ size_t(reinterpret_cast<uintptr_t>(object))) * 0x9E3779B97F4A7C15u +
            (object ? object->PlaceVersion() : 0);
    stamp ^= stamp >> 29;
}

}  // namespace

WorldMeshes::WorldMeshes()
    : still_(sizeof(WorldVertex), {{3, GL_FLOAT, false, offsetof(WorldVertex, position)},
                                   {4, GL_INT_2_10_10_10_REV, true, offsetof(WorldVertex, normal)},
                                   {2, GL_FLOAT, false, offsetof(WorldVertex, uv)},
                                   {4, GL_UNSIGNED_BYTE, true, offsetof(WorldVertex, color)}}),
      moving_(sizeof(WorldVertex), {{3, GL_FLOAT, false, offsetof(WorldVertex, position)},
                                    {4, GL_INT_2_10_10_10_REV, true, offsetof(WorldVertex, normal)},
                                    {2, GL_FLOAT, false, offsetof(WorldVertex, uv)},
                                    {4, GL_UNSIGNED_BYTE, true, offsetof(WorldVertex, color)}}) {}

void WorldMeshes::Update() {
    ++frame_;
    written_ = 0;
    movingVertices_.clear();
    uploadedMoving_ = 0;
    bodies_.clear();
    for (MeshRenderer* renderer : MeshRenderer::All()) {
        if (!renderer->mesh || renderer->mesh->positions.empty()) continue;
        Body& body = all_[&renderer->GetIdentity()];
        const bool isNew = !body.renderer.IsSet();
        if (isNew) body.renderer = renderer;
        body.seenIn = frame_;
        bodies_.push_back(&body);

        const std::shared_ptr<Mesh> shown = IsFarAway(body, *renderer) ? renderer->mesh->Coarse() : renderer->mesh;
        const Mesh& mesh = *shown;
        bool changed = false;
        if (body.mesh != shown || body.meshVersion != mesh.Version()) {
            // The slot fits the old vertex count; kept, it could be too small for the new mesh
            // when Show writes into it.
            GiveBack(body);
            body.mesh = shown;
            body.meshVersion = mesh.Version();
            Lay(body);
            changed = true;
        }
        for (size_t i = 0; i < body.pieces.size(); ++i) {
            Piece& piece = body.pieces[i];
            const auto& materials = renderer->materials;
            // Pieces beyond the last material share that one: three pieces with two materials use
            // 0, 1 and 1.
            piece.material = materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)];
            const Color tint = piece.material ? piece.material->MainColor() : Color();
            const auto placement =
                piece.material ? piece.material->GetPlacement(piece.material->GetSurface().texture) : Material::Placement();
            // Tint and placement are worked into the vertices, so a change of either means writing
            // them again.
            if (piece.tint == tint && piece.placement == placement) continue;
            piece.tint = tint;
            piece.placement = placement;
            changed = true;
        }
        // Lay has cleared the weights of a new mesh, so any the renderer has are applied again
        // here.
        if (body.weights != renderer->morphWeights) {
            body.weights = renderer->morphWeights;
            Morph(body);
            changed = true;
        }
        size_t stamp = 1;
        if (HasBones(mesh, *renderer))
            for (const Ref<Object>& bone : renderer->bones) AddToStamp(stamp, bone.Get());
        else
            AddToStamp(stamp, &renderer->object());
        if (body.placeStamp != stamp) {
            body.placeStamp = stamp;
            body.isMirrored = IsMirroring(renderer->object().World());
            changed = true;
        }
        if (changed) {
            body.bounds = renderer->WorldBounds();
            body.isStale = true;
            // Turning up is not a change: a new body that stays where it is goes straight to the
            // resting buffer.
            if (!isNew) body.changedIn = frame_;
        }
        // A change in frame 100 keeps the body moving up to frame 107; from 108 on it rests. It
        // gave its slot back meanwhile, so Show takes a new one then.
        body.isMoving = body.changedIn > 0 && frame_ - body.changedIn < kRest;
        if (body.isMoving) GiveBack(body);
    }
    for (auto entry = all_.begin(); entry != all_.end();) {
        // The slot goes back before the entry is erased, or its room in the buffer would be lost.
        if (entry->second.seenIn != frame_) GiveBack(entry->second);
        entry = entry->second.seenIn == frame_ ? std::next(entry) : all_.erase(entry);
    }
}

void WorldMeshes::Lay(Body& body) {
    const Mesh& mesh = *body.mesh;
    body.pieces.clear();
    body.vertexCount = 0;
    const auto add = [&](uint32_t first, uint32_t count) {
        Piece piece;
        piece.firstIndex = std::min(first, uint32_t(mesh.indices.size()));
        // Cut to what the mesh has and to whole triangles: of 10 indices, a part from 6 on with a
        // count of 9 gets 4, hence 3.
        piece.indexCount = std::min(count, uint32_t(mesh.indices.size()) - piece.firstIndex) / 3 * 3;
        uint32_t least = UINT32_MAX, most = 0;
        for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; ++i) {
            least = std::min(least, mesh.indices[i]);
            most = std::max(most, mesh.indices[i]);
        }
        // Indices beyond the vertices would read foreign memory.
        if (piece.indexCount == 0 || most >= mesh.positions.size()) {
            piece.indexCount = 0;
        } else {
            // A piece gets its own copy of the span of vertices it uses, as tint and placement may
            // differ between pieces: indices from 40 to 57 make 18 vertices.
            piece.least = least;
            piece.count = most - least + 1;
        }
        body.vertexCount += piece.count;
        body.pieces.push_back(std::move(piece));
    };
    if (mesh.parts.empty()) add(0, uint32_t(mesh.indices.size()));
    for (const Mesh::Part& part : mesh.parts) add(part.firstIndex, part.indexCount);
    body.weights.clear();
    Morph(body);
}

// Adds the weighted offsets to a copy of the mesh's positions and normals, always from the
// unmorphed ones, so that errors don't pile up. The copies stay empty when no weight counts, and
// Write then reads the mesh itself. A morph with fewer offsets than vertices is passed over.
void WorldMeshes::Morph(Body& body) {
    const Mesh& mesh = *body.mesh;
    body.morphedPositions.clear();
    body.morphedNormals.clear();
    const auto add = [](std::vector<Vec3>& to, const std::vector<Vec3>& base, const std::vector<Vec3>& ways,
                        float weight) {
        if (ways.size() < base.size() || base.empty()) return;
        if (to.empty()) to = base;
        for (size_t i = 0; i < to.size(); ++i) to[i] += ways[i] * weight;
    };
    for (size_t i = 0; i < body.weights.size() && i < mesh.morphs.size(); ++i) {
        if (body.weights[i] == 0) continue;
        add(body.morphedPositions, mesh.positions, mesh.morphs[i].positions, body.weights[i]);
        add(body.morphedNormals, mesh.normals, mesh.morphs[i].normals, body.weights[i]);
    }
}

void WorldMeshes::Show(Body& body) {
    if (body.isMoving) {
        // Several passes may show the same body in a frame; only the first writes it.
        if (std::exchange(body.writtenIn, frame_) == frame_) return;
        const size_t first = movingVertices_.size();
        movingVertices_.resize(first + body.vertexCount);
        auto place = uint32_t(first);
        for (Piece& piece : body.pieces) {
            piece.place = place;
            place += piece.count;
        }
        // The pointer is taken after resizing, which may move the whole list.
        Write(body, movingVertices_.data() + first);
        written_ += body.vertexCount;
        return;
    }
    // At rest, a body that has its slot and no change costs nothing more here.
    if ((!body.isStale && body.slotSize > 0) || body.vertexCount == 0) return;
    if (body.slotSize == 0) {
        body.slotSize = body.vertexCount;
        body.slot = Take(body.slotSize);
    }
    uint32_t place = body.slot;
    for (Piece& piece : body.pieces) {
        piece.place = place;
        place += piece.count;
    }
    scratch_.resize(body.vertexCount);
    Write(body, scratch_.data());
    still_.Write(body.slot, scratch_.data(), scratch_.size());
    written_ += body.vertexCount;
    body.isStale = false;
}

void WorldMeshes::Write(Body& body, WorldVertex* to) {
    const MeshRenderer& renderer = *body.renderer;
    const Mesh& mesh = *body.mesh;
    const std::vector<Vec3>& positions = body.morphedPositions.empty() ? mesh.positions : body.morphedPositions;
    const std::vector<Vec3>& normals = body.morphedNormals.empty() ? mesh.normals : body.morphedNormals;
    const bool hasNormals = normals.size() >= positions.size();
    const bool hasUvs = mesh.uvs.size() >= positions.size();
    const bool hasColors = mesh.colors.size() >= positions.size();

    std::vector<Columns> bones;
    if (HasBones(mesh, renderer)) {
        bones.reserve(mesh.bindPoses.size());
        for (size_t i = 0; i < mesh.bindPoses.size(); ++i) {
            const Object* bone = i < renderer.bones.size() ? renderer.bones[i].Get() : nullptr;
            // A missing bone leaves its vertices where the renderer's own object is. The entry is
            // needed all the same, as influences name bones by their number.
            bones.emplace_back(bone ? bone->World() * mesh.bindPoses[i] : renderer.object().World());
        }
    }
    const Columns place(renderer.object().World());
    const Columns turn(ForNormals(renderer.object().World()));

    const float outwards = body.isMirrored ? -1.0f : 1.0f;
    body.planes.resize(mesh.indices.size() / 3);
    for (const Piece& piece : body.pieces) {
        // Moved back by the lowest index, so that the mesh's own indices find their vertices: with
        // a least of 40, index 43 is the fourth one written.
        const WorldVertex* first = to - piece.least;
        const uint32_t tint = gpu::Pack(piece.tint);
        for (uint32_t i = piece.least; i < piece.least + piece.count; ++i, ++to) {
            if (bones.empty()) {
                to->position = place.Point(positions[i]);
                to->normal = hasNormals ? Pack(turn.Direction(normals[i])) : 0;
            } else {
                Columns blended;
                const Mesh::Influence& influence = mesh.influences[i];
                for (size_t k = 0; k < 4; ++k)
                    if (influence.weights[k] > 0 && influence.bones[k] < bones.size())
                        blended.Add(bones[influence.bones[k]], influence.weights[k]);
                to->position = blended.Point(positions[i]);
                to->normal = hasNormals ? Pack(blended.Direction(normals[i])) : 0;
            }
            to->uv = hasUvs ? gpu::FromTop(mesh.uvs[i] * piece.placement.scale + piece.placement.offset) : Vec2{};
            to->color = hasColors ? gpu::Pack(mesh.colors[i] * piece.tint) : tint;
        }
        for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; i += 3) {
            const Vec3 a = first[mesh.indices[i]].position, b = first[mesh.indices[i + 1]].position,
                       c = first[mesh.indices[i + 2]].position;
            // Mirroring turns the winding round, and with it the cross product, so the sign is
            // turned back to point outwards. The length is left as it is, as AddIndices asks only
            // for the sign.
            const Vec3 out = Cross(b - a, c - a) * outwards;
            body.planes[i / 3] = {out.x, out.y, out.z, -Dot(out, a)};
        }
    }
}

// Appends the triangles that face the eye, and all of them for a double-sided material. An eye
// with w = 1 is a point, one with w = 0 a direction. Needs the places and planes that Show has
// left.
void WorldMeshes::AddIndices(const Body& body, const Piece& piece, const Vec4& eye, std::vector<uint32_t>& to) {
    const bool showsAll = piece.material && piece.material->IsDoubleSided();
    const size_t first = to.size();
    to.resize(first + piece.indexCount);
    const uint32_t* from = body.mesh->indices.data();
    uint32_t* out = to.data() + first;
    // May wrap below zero, which unsigned sums undo: with a least of 40 and a place of 10, index
    // 43 still becomes 13.
    const uint32_t shift = piece.place - piece.least;
    // Swaps the last two corners of mirrored triangles, so that their winding is the same as that
    // of others.
    const uint32_t second = body.isMirrored ? 2 : 1;
    for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; i += 3) {
        const Vec4& plane = body.planes[i / 3];
        const bool faces = plane.x * eye.x + plane.y * eye.y + plane.z * eye.z + plane.w * eye.w > 0;
        out[0] = from[i] + shift;
        out[1] = from[i + second] + shift;
        out[2] = from[i + 3 - second] + shift;
        // Each triangle is written, but the next one overwrites it unless it counts; this spares a
        // jump in the loop. What is left over at the end is cut off below.
        out += faces || showsAll ? 3 : 0;
    }
    to.resize(size_t(out - to.data()));
}

void WorldMeshes::Upload() {
    // Within a frame the list only grows, so its size alone tells whether something was added
    // since the last upload.
    if (uploadedMoving_ == movingVertices_.size()) return;
    uploadedMoving_ = movingVertices_.size();
    moving_.Upload(movingVertices_.data(), movingVertices_.size());
}

// Takes the first gap that is large enough, from its front, which keeps the gaps sorted. With
// none, the buffer at least doubles: from 65536 with 100000 wanted it grows to 165536. The new
// room holds the size in any case, so the second call finds it.
uint32_t WorldMeshes::Take(uint32_t size) {
    for (size_t i = 0; i < gaps_.size(); ++i) {
        Gap& gap = gaps_[i];
        if (gap.size < size) continue;
        const uint32_t first = gap.first;
        gap.first += size;
        gap.size -= size;
        if (gap.size == 0) gaps_.erase(gaps_.begin() + ptrdiff_t(i));
        return first;
    }
    const auto before = uint32_t(still_.Capacity());
    const uint32_t after = std::max(before * 2, std::max(before + size, 1u << 16));
    still_.Grow(after);
    // A gap that reaches the old end is lengthened, so that no two gaps touch.
    if (!gaps_.empty() && gaps_.back().first + gaps_.back().size == before)
        gaps_.back().size += after - before;
    else
        gaps_.push_back({before, after - before});
    return Take(size);
}

void WorldMeshes::GiveBack(Body& body) {
    if (body.slotSize == 0) return;
    // A size of 0 marks a body without a slot, so giving back twice does nothing.
    const Gap freed{body.slot, std::exchange(body.slotSize, 0)};
    auto next = std::ranges::lower_bound(gaps_, freed.first, {}, &Gap::first);
    next = gaps_.insert(next, freed);
    // Joined with the gap behind first, then with the one before: with gaps at 0 and 30, both 10
    // long, freeing 20 from 10 on leaves a single one of 40.
    if (next + 1 != gaps_.end() && next->first + next->size == (next + 1)->first) {
        next->size += (next + 1)->size;
        gaps_.erase(next + 1);
    }
    if (next != gaps_.begin() && (next - 1)->first + (next - 1)->size == next->first) {
        (next - 1)->size += next->size;
        gaps_.erase(next);
    }
}

}  // namespace engine
