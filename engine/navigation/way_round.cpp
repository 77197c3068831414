#include "engine/navigation/way_round.h"

namespace engine {

namespace {

constexpr int kSides = 8;
/// What turning right round costs, as a length. Without it somebody between two ways would turn to and fro.
constexpr float kTurn = 0.4f;
/// Where a wall or a tree stands near somebody, one goes round both.
constexpr float kWider = 0.45f;
/// How near people come to each other in narrow places, of what they keep from walls.
constexpr float kSqueeze = 0.97f;

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
float Apart(Vec3 a, Vec3 b) { return Flat(a - b).Length(); }

/// Does a straight walk lead through where somebody stands? One that begins or ends there may, but no nearer.
bool Meets(const Standing& other, Vec3 from, Vec3 to, bool isFirst, bool isLast) {
    float passing = other.passing;
    if (isFirst) passing = std::min(passing, 0.98f * Apart(from, other.position));
    if (isLast) passing = std::min(passing, 0.98f * Apart(to, other.position));
    const Vec3 way = to - from;
    const float length = Flat(way).SquaredLength();
    const float part = length > 0 ? Clamp01(Dot(other.position - from, Flat(way)) / length) : 0;
    const Vec3 nearest = from + way * part;
    return std::abs(nearest.y - other.position.y) < other.height && Apart(nearest, other.position) < passing;
}

/// The points that a way may turn at, and the shortest way from the first to the last of them.
class Turns {
public:
    Turns(const std::vector<Vec3>& way, const std::vector<Standing>& others, const NavigationMesh& mesh,
          uint32_t closed, Vec3 facing)
        : others_(others), mesh_(mesh), closed_(closed), facing_(Flat(facing).Normalized()) {
        for (size_t i = 0; i < way.size(); ++i) Add(way[i], int(i));
        // So far out that the straight lines between them stay clear.
        const float out = 1.01f / std::cos(std::numbers::pi_v<float> / kSides);
        for (const Standing& other : others)
            for (const float farther : {0.0f, kWider})
                for (int side = 0; side < kSides; ++side)
                    Add(other.position +
                            Quat::AroundAxis(Vec3::Up(), float(side) * 360 / kSides) *
                                Vec3(0, 0, std::max(other.passing, other.touching) * out + farther),
                        -1);
        last_ = way.size() - 1;
    }

    /// Empty when there is none.
    std::vector<Vec3> Shortest() {
        if (points_.empty() || points_.front().corner != 0) return {};
        points_.front().length = 0;
        while (true) {
            Point* from = nullptr;
            for (Point& point : points_)
                if (!point.isDone && point.length < INFINITY && (!from || point.length < from->length)) from = &point;
            if (!from) return {};
            from->isDone = true;
            if (from->corner == int(last_)) return WayTo(*from);
            for (Point& to : points_) {
                const float length = from->length + Distance(from->place.point, to.place.point) + Turn(*from, to);
                if (to.isDone || length >= to.length || !IsOpen(*from, to)) continue;
                to.length = length;
                to.from = from;
            }
        }
    }

private:
    struct Point {
        NavigationMesh::Place place;
        /// Its number in the way, or -1.
        int corner = -1;
        float length = INFINITY;
        const Point* from = nullptr;
        bool isDone = false;
    };

    void Add(Vec3 point, int corner) {
        if (const auto place = mesh_.Find(point, {0.1f, 1, 0.1f}, closed_)) points_.push_back({*place, corner});
    }

    float Turn(const Point& from, const Point& to) const {
        if (from.corner != 0 || facing_ == Vec3()) return 0;
        return kTurn / 2 * (1 - Dot(facing_, Flat(to.place.point - from.place.point).Normalized()));
    }

    bool IsOpen(const Point& from, const Point& to) const {
        for (const Standing& other : others_)
            if (Meets(other, from.place.point, to.place.point, from.corner == 0, to.corner == int(last_))) return false;
        if (from.corner >= 0 && to.corner == from.corner + 1) return true;
        // Corners of the way touch the ground's edge, where a look along it begins badly.
        const bool back = from.corner > 0;
        return back ? mesh_.IsClear(to.place, from.place.point, closed_)
                    : mesh_.IsClear(from.place, to.place.point, closed_);
    }

    static std::vector<Vec3> WayTo(const Point& end) {
        std::vector<Vec3> way;
        for (const Point* point = &end; point; point = point->from) way.push_back(point->place.point);
        std::ranges::reverse(way);
        return way;
    }

    const std::vector<Standing>& others_;
    const NavigationMesh& mesh_;
    uint32_t closed_;
    Vec3 facing_;
    std::vector<Point> points_;
    size_t last_ = 0;
};

/// Ends a way before those who stand on its end.
void MakeRoom(std::vector<Vec3>& way, const std::vector<Standing>& others, const NavigationMesh& mesh,
              uint32_t closed) {
    Vec3& end = way.back();
    for (const Standing& other : others) {
        if (std::abs(end.y - other.position.y) >= other.height || Apart(end, other.position) >= other.touching)
            continue;
        const Vec3 before = other.position + Flat(way[way.size() - 2] - other.position).Normalized() * other.touching;
        if (const auto place = mesh.Find(before, {0.1f, 1, 0.1f}, closed)) end = place->point;
    }
}

}  // namespace

std::vector<Vec3> LeadRound(std::vector<Vec3> way, std::vector<Standing> others, const NavigationMesh& mesh,
                            uint32_t closed, Vec3 facing) {
    if (way.size() < 2 || others.empty()) return way;
    MakeRoom(way, others, mesh, closed);
    // Two who meet both see the shorter way on their right.
    for (Standing& other : others)
        other.position += Cross(Flat(other.position - way.front()).Normalized(), Vec3::Up()) * 0.05f;

    std::vector<Standing> met;
    std::vector<Vec3> round = way;
    while (true) {
        const size_t before = met.size();
        std::erase_if(others, [&](const Standing& other) {
            for (size_t i = 1; i < round.size(); ++i)
                if (Meets(other, round[i - 1], round[i], i == 1, i + 1 == round.size())) {
                    met.push_back(other);
                    return true;
                }
            return false;
        });
        if (met.size() == before) return round;
        round = Turns(way, met, mesh, closed, facing).Shortest();
        if (!round.empty()) continue;
        // Where it is narrow they come as near to each other as they can.
        for (Standing& other : met) other.passing = kSqueeze * other.touching;
        for (Standing& other : others) other.passing = kSqueeze * other.touching;
        round = Turns(way, met, mesh, closed, facing).Shortest();
        if (round.empty()) return way;
    }
}

}  // namespace engine
