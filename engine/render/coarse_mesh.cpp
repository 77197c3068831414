#include <meshoptimizer.h>

#include "engine/render/mesh.h"

namespace engine {

namespace {

constexpr float kTriangles = 0.2f;
/// Of the mesh's size: how far its surface may move.
constexpr float kError = 0.03f;

/// Those of a list that are left, in their new order.
template <class T>
std::vector<T> Taken(const std::vector<T>& all, const std::vector<uint32_t>& vertices) {
    std::vector<T> taken;
    if (all.empty()) return taken;
    taken.reserve(vertices.size());
    for (const uint32_t vertex : vertices) taken.push_back(vertex < all.size() ? all[vertex] : T());
    return taken;
}

}  // namespace

std::shared_ptr<Mesh> Mesh::Coarse() const {
    if (coarse_ && coarseVersion_ == version_) return coarse_;
    coarseVersion_ = version_;
    coarse_ = std::make_shared<Mesh>();
    std::vector<uint32_t> vertices, places(positions.size(), UINT32_MAX), left;
    const Part whole{0, uint32_t(indices.size())};
    for (const Part& part : parts.empty() ? std::vector{whole} : parts) {
        const size_t first = std::min<size_t>(part.firstIndex, indices.size());
        left.assign(indices.begin() + ptrdiff_t(first),
                    indices.begin() + ptrdiff_t(std::min<size_t>(first + part.indexCount, indices.size())));
        left.resize(left.size() / 3 * 3);
        if (std::ranges::any_of(left, [&](uint32_t index) { return index >= positions.size(); })) left.clear();
        if (!left.empty())
            left.resize(meshopt_simplify(left.data(), left.data(), left.size(), &positions.front().x, positions.size(),
                                         sizeof(Vec3), size_t(float(left.size()) * kTriangles), kError));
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
