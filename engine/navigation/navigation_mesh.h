#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/json.h"
#include "engine/core/math.h"

namespace engine {

/// The ground of a place that people can walk on, made for finding ways over it; see `MakeNavigationMesh`. The middle
/// of who follows a way stays `kRadius` away from walls and edges.
class NavigationMesh {
public:
    static constexpr float kRadius = 0.3f;

    /// None for what is no whole file of the kind, which is logged.
    static std::shared_ptr<NavigationMesh> FromFile(std::string_view bytes, std::string_view name);
    ~NavigationMesh();

    /// The names of what stops people until it goes. In a mask of them, bit n stands for the nth.
    const std::vector<std::string>& Barriers() const { return barriers_; }

    struct Place {
        Vec3 point;
        uint32_t polygon = 0;
    };
    /// The nearest ground whose distance along each axis is within the reach.
    std::optional<Place> Find(Vec3 point, Vec3 reach, uint32_t closed = 0) const;
    /// The nearest ground wherever it is.
    std::optional<Place> Find(Vec3 point, uint32_t closed = 0) const;
    /// The corners of the shortest way, both ends included; where no way leads to the target, to the nearest point.
    std::vector<Vec3> Path(const Place& from, const Place& to, uint32_t closed = 0) const;
    /// Is there ground all along the straight line?
    bool IsClear(const Place& from, Vec3 to, uint32_t closed = 0) const;

private:
    struct Ways;
    explicit NavigationMesh(std::unique_ptr<Ways> ways);

    std::unique_ptr<Ways> ways_;
    std::vector<std::string> barriers_;
};

/// A field of scene data: see `Resources::FindFor`.
void ReadJson(const Json& json, std::shared_ptr<NavigationMesh>& mesh);

}  // namespace engine
