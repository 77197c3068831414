#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/render/texture.h"

namespace engine {

/// Lengths at the four sides, in units.
struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Borders&) const = default;
    static constexpr auto Fields() {
        return ListFields(Field("left", &Borders::left), Field("top", &Borders::top), Field("right", &Borders::right),
                          Field("bottom", &Borders::bottom));
    }
};

/// A picture of the theme: where it lies in a texture, and how it stretches.
struct Picture {
    std::shared_ptr<Texture> texture;
    /// 0..1, from the lower left corner.
    Rect uv{0, 0, 1, 1};
    /// In units, as it was drawn.
    Vec2 size;
    /// These parts keep their size.
    Borders borders;
    /// How far it reaches beyond the rectangle that it belongs to.
    Borders outset;
    /// It stretches in width only.
    bool fixedHeight = false;
    /// Repeated whole along x, never cut.
    bool tiles = false;
    /// So many units in from all sides nothing shows through it; none for one that is never whole.
    std::optional<float> opaqueFrom;
};

/// The theme's pictures by name: "card" from `assets/theme/sprites/` with what `sprites.json` says of it, "icons/bag"
/// from `assets/theme/icons/`. They are loaded when they are first asked for, and share textures, so that widgets with
/// different ones are drawn together.
class Atlas {
public:
    static Atlas& Instance();
    void Begin();

    /// None for a name that it doesn't know, which is logged once. A picture stays where it is for the whole run.
    const Picture* Find(const std::string& name);

private:
    void Place(const Texture& source, Picture& picture);

    std::map<std::string, Picture> pictures_;
    std::shared_ptr<Texture> page_;
    int x_ = 0, y_ = 0, rowHeight_ = 0;
};

}  // namespace engine
