#include "engine/models/color_chart.h"

namespace engine {

namespace {

/// How far a colour may be off, where nobody sees it: in the middle of a soft shade.
constexpr float kTolerance = 10.0f / 255;

class Chart {
public:
    explicit Chart(const Texture& picture) : picture_(picture) {}

    /// From the picture's lower left corner, in its pixels.
    Vec2 Place(Vec2 uv) const { return {uv.x * float(picture_.Width()), uv.y * float(picture_.Height())}; }

    /// Between the pixels that are nearest.
    Color At(Vec2 place) const {
        const float x = std::clamp(place.x - 0.5f, 0.0f, float(picture_.Width() - 1));
        const float y = std::clamp(float(picture_.Height()) - place.y - 0.5f, 0.0f, float(picture_.Height() - 1));
        const int left = int(x), top = int(y);
        const int right = std::min(left + 1, picture_.Width() - 1), bottom = std::min(top + 1, picture_.Height() - 1);
        return Lerp(Lerp(Pixel(left, top), Pixel(right, top), x - float(left)),
                    Lerp(Pixel(left, bottom), Pixel(right, bottom), x - float(left)), y - float(top));
    }

    /// Whether the way from one place to another shows an even change of colour.
    bool IsEven(Vec2 from, Vec2 to) const {
        const Color first = At(from), last = At(to);
        const auto steps = int((to - from).Length()) + 1;
        for (int i = 0; i <= steps; ++i) {
            const float part = float(i) / float(steps);
            const Color seen = At(from + (to - from) * part), meant = Lerp(first, last, part);
            const float off = std::max({std::abs(seen.r - meant.r), std::abs(seen.g - meant.g),
                                        std::abs(seen.b - meant.b)});
            if (off > kTolerance || seen.a < 1) return false;
        }
        return true;
    }

private:
    Color Pixel(int x, int y) const {
        const uint8_t* pixel = picture_.Pixels().data() + (size_t(y) * size_t(picture_.Width()) + size_t(x)) * 4;
        return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, float(pixel[3]) / 255};
    }

    const Texture& picture_;
};

}  // namespace

bool TakeColorsFromChart(Mesh& mesh, const Mesh::Part& part, const Texture& picture) {
    if (picture.GetFormat() != Texture::Format::Rgba || picture.Width() < 1 || picture.Height() < 1) return false;
    if (mesh.uvs.size() < mesh.positions.size()) return false;
    const Chart chart(picture);
    const auto corner = [&](size_t index) { return mesh.uvs[mesh.indices[index]]; };
    for (size_t i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
        std::array<Vec2, 3> corners{corner(i), corner(i + 1), corner(i + 2)};
        for (Vec2& at : corners) {
            // Beyond its edges a picture may be repeated.
            if (at.x < 0 || at.x > 1 || at.y < 0 || at.y > 1) return false;
            at = chart.Place(at);
        }
        // The longest side first.
        const auto side = [&](size_t a, size_t b) { return (corners[a] - corners[b]).Length(); };
        if (side(1, 2) > side(0, 1) && side(1, 2) >= side(0, 2))
            std::swap(corners[0], corners[2]);
        else if (side(0, 2) > side(0, 1))
            std::swap(corners[1], corners[2]);
        // All of a triangle lies on one line of a chart, and on an area of any other picture.
        const Vec2 way = corners[1] - corners[0], other = corners[2] - corners[0];
        if (std::abs(way.x * other.y - way.y * other.x) > 0.5f * std::max(way.Length(), 1.0f)) return false;
        if (!chart.IsEven(corners[0], corners[1])) return false;
    }
    mesh.colors.resize(mesh.positions.size());
    for (size_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i) {
        const uint32_t vertex = mesh.indices[i];
        mesh.colors[vertex] = chart.At(chart.Place(mesh.uvs[vertex]));
    }
    return true;
}

}  // namespace engine
