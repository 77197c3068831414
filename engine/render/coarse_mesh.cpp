/*
 * Makes a copy of a mesh with about a fifth of its triangles, or more where the error limit stops
 * it, and keeps it until the mesh's version changes. Each part is simplified alone, on positions
 * that its bones have pushed aside and that serve only to measure the error. The vertices still in
 * use are then numbered afresh, and the vertex lists are copied from the unbent mesh in that one
 * order, so that the new indices fit them all.
 */
#include <meshoptimizer.h>

#include "engine/render/mesh.h"

namespace engine {

namespace {

constexpr float kTriangles = 0.2f;
/// Of the mesh's size: how far its surface may move, and how far bones move it for the time being.
constexpr float kError = 0.015f, kBend = 0.05f;

/// Those of a list that are left, in their new order.
template <class T>
std::vector<T> Taken(const std::vector<T>& all, const std::vector<uint32_t>& vertices) {
    std::vector<T> taken;
    if (all.empty()) return taken;
    taken.reserve(vertices.size());
    // A list shorter than the positions is filled up with default values, while an empty one stays
    // empty.
    for (const uint32_t vertex : vertices) taken.push_back(vertex < all.size() ? all[vertex] : T());
    return taken;
}

/// Each bone takes its vertices aside, so that a straight sleeve keeps the corners at which it bends.
std::vector<Vec3> Bent(const Mesh& mesh) {
    std::vector<Vec3> bent = mesh.positions;
    const float aside = mesh.GetBounds().Size().Length() * kBend;
    for (size_t i = 0; i < std::min(bent.size(), mesh.influences.size()); ++i)
        for (size_t k = 0; k < 4; ++k) {
            const float bone = mesh.influences[i].bones[k];
            // Vertices with the same bones and weights move alike, so flat pieces stay flat, while
            // a change of bones makes a step that costs error. With a size of 2, bone 0 at full
            // weight moves a vertex by about (0, 0.084, 0.091).
            bent[i] += Vec3{std::sin(bone * 1.7f), std::sin(bone * 2.9f + 1), std::sin(bone * 4.3f + 2)} *
                       (aside * mesh.influences[i].weights[k]);
        }
    return bent;
}

}  // namespace

std::shared_ptr<Mesh> Mesh::Coarse() const {
    if (coarse_ && coarseVersion_ == version_) return coarse_;
    coarseVersion_ = version_;
    coarse_ = std::make_shared<Mesh>();
    std::vector<uint32_t> vertices, places(positions.size(), UINT32_MAX), left;
    const Part whole{0, uint32_t(indices.size())};
    const std::vector<Vec3> bent = Bent(*this);
    for (const Part& part : parts.empty() ? std::vector{whole} : parts) {
        const size_t first = std::min<size_t>(part.firstIndex, indices.size());
        left.assign(indices.begin() + ptrdiff_t(first),
                    indices.begin() + ptrdiff_t(std::min<size_t>(first + part.indexCount, indices.size())));
        left.resize(left.size() / 3 * 3);
        // One bad index empties the whole part, because the simplifier and `places` would be read
        // out of bounds. What passes also proves that `bent` has a front.
        if (std::ranges::any_of(left, [&](uint32_t index) { return index >= positions.size(); })) left.clear();
        if (!left.empty())
            left.resize(meshopt_simplify(left.data(), left.data(), left.size(), &bent.front().x, bent.size(),
                                         sizeof(Vec3), size_t(float(left.size()) * kTriangles), kError));
        // Added even when nothing is left, so that part numbers match the source's.
        coarse_->parts.push_back({uint32_t(coarse_->indices.size()), uint32_t(left.size())});
        for (const uint32_t index : left) {
            if (places[index] == UINT32_MAX) {
                places[index] = uint32_t(vertices.size());
                vertices.push_back(index);
            }
            coarse_->indices.push_back(places[index]);
        }
    }
    coarse_->name = name;
    coarse_->bindPoses = bindPoses;
    coarse_->positions = Taken(positions, vertices);
    coarse_->normals = Taken(normals, vertices);
    coarse_->uvs = Taken(uvs, vertices);
    coarse_->colors = Taken(colors, vertices);
    coarse_->influences = Taken(influences, vertices);
    for (const Morph& morph : morphs)
        coarse_->morphs.push_back({morph.name, Taken(morph.positions, vertices), Taken(morph.normals, vertices)});
    return coarse_;
}

}  // namespace engine
