/*
 * Keeps boxes around a mesh and its moving parts, builds simple bodies, and looks after the
 * materials, morph weights and world box of each renderer. A mesh measures itself only when asked
 * and only if its version has moved on, so whoever writes to its lists has to call `Changed`, or
 * the old boxes stay. Renderers stand in one shared list from `Enabled` to `Disabled`. World boxes
 * are put together from the mesh's stored boxes, without going through the vertices again.
 */
#include "engine/render/mesh.h"

#include "engine/core/lists.h"
#include "engine/core/log.h"

namespace engine {

// Mesh

void Mesh::Changed() { ++version_; }

void Mesh::MeasureBounds() const {
    if (boundsVersion_ == version_) return;
    boundsVersion_ = version_;
    bounds_ = {};
    for (const Vec3 position : positions) bounds_.Add(position);

    // Indexed like the bind poses; a weight for a bone beyond them is passed over.
    boneBounds_.assign(bindPoses.size(), {});
    for (size_t i = 0; i < influences.size() && i < positions.size(); ++i)
        for (size_t k = 0; k < 4; ++k)
            if (influences[i].weights[k] > 0 && influences[i].bones[k] < boneBounds_.size())
                boneBounds_[influences[i].bones[k]].Add(positions[i]);

    morphBounds_.assign(morphs.size(), {});
    for (size_t i = 0; i < morphs.size(); ++i) {
        // Vertices that the morph leaves alone belong in the box too: moves of 1 to 2 give 0 to 2.
        morphBounds_[i].Add(Vec3{});
        for (const Vec3 way : morphs[i].positions) morphBounds_[i].Add(way);
    }
}

const Bounds& Mesh::GetBounds() const {
    MeasureBounds();
    return bounds_;
}

std::shared_ptr<Mesh> Mesh::Box(Vec3 size) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Box";
    for (int side = 0; side < 6; ++side) {
        const float sign = side % 2 ? -1.0f : 1.0f;
        // Sides 0 and 1 face along x, 2 and 3 along y, 4 and 5 along z; side 3 gives (0, -1, 0).
        const Vec3 out = Vec3{side / 2 == 0 ? sign : 0, side / 2 == 1 ? sign : 0, side / 2 == 2 ? sign : 0};
        const Vec3 up = side / 2 == 1 ? Vec3{0, 0, 1} : Vec3::Up();
        const Vec3 right = Cross(out, up);
        const auto first = uint32_t(mesh->positions.size());
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
            mesh->positions.push_back((out + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1)) * size * 0.5f);
            mesh->normals.push_back(out);
            mesh->uvs.push_back(corner);
        }
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) mesh->indices.push_back(first + index);
    }
    mesh->parts = {{0, uint32_t(mesh->indices.size())}};
    return mesh;
}

std::shared_ptr<Mesh> Mesh::Quad(float width, float height) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Quad";
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
        mesh->positions.push_back({(corner.x - 0.5f) * width, (corner.y - 0.5f) * height, 0});
        mesh->normals.push_back({0, 0, -1});
        mesh->uvs.push_back(corner);
    }
    mesh->indices = {0, 1, 2, 0, 2, 3};
    mesh->parts = {{0, 6}};
    return mesh;
}

// MeshRenderer

namespace {
std::vector<MeshRenderer*>& On() {
    static std::vector<MeshRenderer*> renderers;
    return renderers;
}
}  // namespace

void MeshRenderer::Enabled() {
    SettleMaterials();
    On().push_back(this);
}
void MeshRenderer::Disabled() { TakeOut(On(), this); }
const std::vector<MeshRenderer*>& MeshRenderer::All() { return On(); }

void MeshRenderer::SettleMaterials() {
    // The address is this renderer's own unless it is new or was copied; only then are those
    // materials copied that are still in use as its own.
    if (std::exchange(owner_, this) == this) return;
    for (size_t i = 0; i < own_.size() && i < materials.size(); ++i)
        if (own_[i] && own_[i] == materials[i]) own_[i] = materials[i] = std::make_shared<Material>(*materials[i]);
}

Material& MeshRenderer::OwnMaterial(size_t part) {
    SettleMaterials();
    // The last one may serve other parts, which keep it.
    const size_t count = std::max(part + 1, mesh ? mesh->parts.size() : 0);
    if (materials.size() < count) materials.resize(count, materials.empty() ? nullptr : materials.back());
    if (own_.size() < count) own_.resize(count);
    // A material that was put in this place since then is not the renderer's own, so it is copied
    // anew.
    if (!own_[part] || own_[part] != materials[part])
        own_[part] = materials[part] =
            materials[part] ? std::make_shared<Material>(*materials[part]) : std::make_shared<Material>();
    return *materials[part];
}

void MeshRenderer::SetMorph(std::string_view name, float weight) {
    if (!mesh) return;
    // Every morph of that name gets the weight, while `GetMorph` reads the first.
    for (size_t i = 0; i < mesh->morphs.size(); ++i) {
        if (mesh->morphs[i].name != name) continue;
        if (morphWeights.size() <= i) morphWeights.resize(i + 1);
        morphWeights[i] = weight;
    }
}

float MeshRenderer::GetMorph(std::string_view name) const {
    for (size_t i = 0; mesh && i < mesh->morphs.size() && i < morphWeights.size(); ++i)
        if (mesh->morphs[i].name == name) return morphWeights[i];
    return 0;
}

Bounds MeshRenderer::WorldBounds() const {
    if (!mesh || mesh->positions.empty()) return {};
    if (localBounds_) return localBounds_->Transformed(object().World());
    mesh->MeasureBounds();
    // Begins as a point at zero, not as an empty box, so that the reach of each morph can be added
    // to it.
    Bounds morphed{{}, {}};
    for (size_t i = 0; i < morphWeights.size() && i < mesh->morphBounds_.size(); ++i) {
        if (morphWeights[i] == 0) continue;
        // A weight below 0 swaps the ends: a box from 0 to 2 at -0.5 reaches from -1 to 0.
        const Vec3 a = mesh->morphBounds_[i].min * morphWeights[i], b = mesh->morphBounds_[i].max * morphWeights[i];
        morphed.min += {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
        morphed.max += {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
    }
    const auto grown = [&](const Bounds& bounds) { return Bounds{bounds.min + morphed.min, bounds.max + morphed.max}; };
    if (mesh->influences.empty() || bones.empty()) return grown(mesh->bounds_).Transformed(object().World());

    Bounds all;
    // With weights that add up to 1, a vertex lies between the places its bones give it, so the
    // joined boxes hold it.
    for (size_t i = 0; i < mesh->boneBounds_.size(); ++i) {
        if (mesh->boneBounds_[i].IsEmpty()) continue;
        const Object* bone = i < bones.size() ? bones[i].Get() : nullptr;
        all.Add(grown(mesh->boneBounds_[i]).Transformed(bone ? bone->World() * mesh->bindPoses[i] : object().World()));
    }
    return all;
}

}  // namespace engine
