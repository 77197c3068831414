/*
 * Draws the sun's shadow map in two layers of depth: one keeps what stands still, the other is a
 * copy of it with the moving casters drawn on top. Each frame fits the map round the camera's
 * view, gathers the casters and compares a stamp of the still ones with the last. The still layer
 * is drawn again only when the stamp or the map's place has changed; otherwise just the areas that
 * moving casters covered last time are copied back. The fit has to come first, since the gathering
 * measures against it.
 */
#include "engine/render/shadow_map.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/shaders.h"

namespace engine {

ShadowMap::Layer::Layer() {
    glBindTexture(GL_TEXTURE_2D, picture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, kSize, kSize);
    for (const auto& [name, value] :
         std::initializer_list<std::pair<GLenum, GLint>>{{GL_TEXTURE_MIN_FILTER, GL_LINEAR},
                                                         {GL_TEXTURE_MAG_FILTER, GL_LINEAR},
                                                         {GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE},
                                                         {GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE},
                                                         {GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE},
                                                         {GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL}})
        glTexParameteri(GL_TEXTURE_2D, name, value);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, picture, 0);
    const GLenum none = GL_NONE;
    glDrawBuffers(1, &none);
}

ShadowMap::ShadowMap()
    : program_(shaders::kDepthVertex, shaders::kDepthFragment), toClipPlace_(program_.Place("toClip")) {}

// Leaves the map's frame buffer bound and the viewport at kSize, so the caller has to set its own
// again.
void ShadowMap::Draw(const Camera& camera, const Light& sun, WorldMeshes& meshes, Renderer::Counts& counts) {
    const std::vector<Area> before = std::exchange(movingAreas_, {});
    const bool isElsewhere = Place(camera, sun);
    CollectCasters(camera, sun, meshes);
    const size_t stamp = StampOfStill();
    glViewport(0, 0, kSize, kSize);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    // The exchange stands first so that the new stamp is stored even when the map has moved;
    // behind the || it would be skipped and could cause another redraw next frame.
    if (std::exchange(stamp_, stamp) != stamp || isElsewhere) {
        // What stands nearer to the sun than the rest casts shadows too, and so does what may yet come there.
        nearest_ = center_.z - radius_;
        for (const WorldMeshes::Body* body : casters_)
            nearest_ = std::min(nearest_, body->bounds.Transformed(toSun_).min.z);
        // The depth range stays until the still layer is drawn again, so this leaves moving
        // casters 10 units to come nearer to the sun.
        nearest_ -= 10;
        Matrix shift, half;
        shift.m[3][0] = -center_.x;
        shift.m[3][1] = -center_.y;
        for (int i = 0; i < 3; ++i) half.m[i][i] = half.m[3][i] = 0.5f;
        toClip_ = Matrix::Orthographic(radius_, 1, nearest_, center_.z + radius_) * shift * toSun_;
        toMap_ = half * toClip_;

        glBindFramebuffer(GL_FRAMEBUFFER, still_.frame);
        glClear(GL_DEPTH_BUFFER_BIT);
        DrawCasters(sun, meshes, false, counts);
        Restore({0, 0, kSize, kSize});
    } else {
        for (const Area& area : before) Restore(area);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, map_.frame);
    DrawCasters(sun, meshes, true, counts);
}

bool ShadowMap::Place(const Camera& camera, const Light& sun) {
    // A ball round what the camera sees: it keeps its size when the camera turns.
    const float far = std::min({camera.far, camera.shadowDistance, sun.shadowDistance});
    const std::array<Vec3, 4> nearCorners = camera.Corners(camera.near), farCorners = camera.Corners(far);
    const float nearSide = ((nearCorners[0] - nearCorners[2]) * 0.5f).SquaredLength();
    const float farSide = ((farCorners[0] - farCorners[2]) * 0.5f).SquaredLength();
    const float length = std::max(far - camera.near, 1e-3f);
    // The point on the view's axis that is equally far from near and far corners. With length 10,
    // nearSide 1 and farSide 21 it is 120 / 20 = 6, and both squared distances are 37. A wide view
    // is held to the far end.
    const float middle = std::clamp((length * length + farSide - nearSide) / (2 * length), 0.0f, length);
    const float radius =
        std::sqrt(std::max(middle * middle + nearSide, (length - middle) * (length - middle) + farSide));

    const Quat turn = Quat::Look(sun.object().Forward());
    const Matrix toSun = Matrix::Place({}, turn, Vec3::One()).Inverse();
    const Vec3 center = toSun.Point(camera.object().Position() + camera.object().Forward() * (camera.near + middle));
    const Vec3 way = center - center_;
    const float reach = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)}) + radius;
    // The old place will do while the sun has not turned, the ball still fits and the map is not
    // far too large. A radius of 10 is stored as 11.5, so the centre may move 1.5 along an axis; a
    // radius below about 7.7 makes a new, finer map.
    if (turn == turn_ && reach <= radius_ && radius * 1.5f > radius_) return false;
    turn_ = turn;
    toSun_ = toSun;
    center_ = center;
    radius_ = radius * 1.15f;
    return true;
}

void ShadowMap::CollectCasters(const Camera& camera, const Light& sun, WorldMeshes& meshes) {
    casters_.clear();
    for (WorldMeshes::Body* body : meshes.Bodies()) {
        const MeshRenderer& renderer = *body->renderer;
        const int layer = renderer.object().Layer();
        if (!renderer.castsShadow || !camera.Sees(layer) || !(sun.mask & (1u << layer))) continue;
        const Bounds seen = body->bounds.Transformed(toSun_);
        // No test for what lies nearer to the sun than the ball, because its shadow still falls
        // into it.
        if (seen.max.x < center_.x - radius_ || seen.min.x > center_.x + radius_ || seen.max.y < center_.y - radius_ ||
            seen.min.y > center_.y + radius_ || seen.min.z > center_.z + radius_)
            continue;
        meshes.Show(*body);
        casters_.push_back(body);
        if (!body->isMoving) continue;
        const auto texel = [&](float at, float middle) { return int(std::floor((at - middle + radius_) / Texel())); };
        // Right and top are exclusive, so this leaves two spare texels on each side: 10.4 to 12.6
        // becomes 8 to 15.
        AddMovingArea({texel(seen.min.x, center_.x) - 2, texel(seen.min.y, center_.y) - 2,
                       texel(seen.max.x, center_.x) + 3, texel(seen.max.y, center_.y) + 3});
    }
}

// Changes when a still caster comes, goes, is altered or starts to move. Moving ones are left out,
// or they would force a full redraw each frame.
size_t ShadowMap::StampOfStill() const {
    size_t stamp = 1;
    for (const WorldMeshes::Body* body : casters_)
        if (!body->isMoving)
            stamp = (stamp ^ size_t(reinterpret_cast<uintptr_t>(body->renderer.Id())) ^ body->changedIn) *
                    0x9E3779B97F4A7C15u;
    return stamp;
}

void ShadowMap::DrawCasters(const Light& sun, WorldMeshes& meshes, bool moving, Renderer::Counts& counts) {
    const Vec3 toLight = -sun.object().Forward();
    indices_.clear();
    for (const WorldMeshes::Body* body : casters_)
        for (const WorldMeshes::Piece& piece : body->pieces)
            if (body->isMoving == moving && (!piece.material || piece.material->queue < Material::kFirstBlended))
                WorldMeshes::AddIndices(*body, piece, {toLight.x, toLight.y, toLight.z, 0}, indices_);
    if (indices_.empty()) return;
    meshes.Upload();
    meshes.Buffer(moving).UploadIndices(indices_.data(), indices_.size());
    program_.Use();
    glUniformMatrix4fv(toClipPlace_, 1, GL_FALSE, &toClip_.m[0][0]);
    // Pushes the stored depth away from the sun, so that lit surfaces do not shade themselves.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    glDrawElements(GL_TRIANGLES, GLsizei(indices_.size()), GL_UNSIGNED_INT, nullptr);
    glDisable(GL_POLYGON_OFFSET_FILL);
    ++counts.drawCalls;
    counts.triangles += int(indices_.size() / 3);
}

// Leaves different frame buffers bound for reading and drawing. Depth can only be copied with
// GL_NEAREST and between equal formats.
void ShadowMap::Restore(const Area& area) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, still_.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, map_.frame);
    glBlitFramebuffer(area.left, area.bottom, area.right, area.top, area.left, area.bottom, area.right, area.top,
                      GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

void ShadowMap::AddMovingArea(Area area) {
    area = {std::max(area.left, 0), std::max(area.bottom, 0), std::min(area.right, kSize), std::min(area.top, kSize)};
    if (area.left >= area.right || area.bottom >= area.top) return;
    // The pieces of one person overlap; one copy does for all.
    for (size_t i = movingAreas_.size(); i-- > 0;) {
        const Area& other = movingAreas_[i];
        if (other.left > area.right || other.right < area.left || other.bottom > area.top || other.top < area.bottom)
            continue;
        area = {std::min(area.left, other.left), std::min(area.bottom, other.bottom), std::max(area.right, other.right),
                std::max(area.top, other.top)};
        movingAreas_.erase(movingAreas_.begin() + ptrdiff_t(i));
        // The grown area may now touch ones already passed, so the search starts again; it ends
        // because each merge removes one.
        i = movingAreas_.size();
    }
    movingAreas_.push_back(area);
}

}  // namespace engine
