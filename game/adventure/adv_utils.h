#pragma once

#include "engine/core/fields.h"
#include "engine/scene/object.h"

namespace game {

/// What several adventure scenes need.
class AdvUtils {
public:
    /// Gives an object a trigger from which it can be engaged: `size.x` to each side of it, `size.y` up, `size.z`
    /// ahead, less where scenery is nearer. Called again, it measures afresh.
    static void AddEngageZone(engine::Object& actor, engine::Vec3 size);
    /// The corner, or where something stands between it and the centre.
    static engine::Vec3 FindCornerLimit(engine::Vec3 center, engine::Vec3 corner);

    struct Reach {
        /// From the centre.
        engine::Vec3 offset;
        /// Nothing was in the way.
        bool clear = true;
    };
    static Reach FarthestPoint(engine::Vec3 center, engine::Vec3 corner);

    /// 32 lower-case hexadecimal digits.
    static std::string Md5Sum(std::string_view text);

    /// Gives each field of `dest` the value of the field of `source` that has the same name and type; the others stay.
    template <engine::HasFields Source, engine::HasFields Dest>
    static void CopyFieldsTo(const Source& source, Dest& dest) {
        engine::ForEachField<Dest>([&](const auto& to) {
            engine::ForEachField<Source>([&](const auto& from) {
                using From = std::decay_t<decltype(from)>;
                using To = std::decay_t<decltype(to)>;
                if constexpr (std::same_as<typename From::Type, typename To::Type>)
                    if (from.name == to.name) to.In(dest) = from.In(source);
            });
        });
    }
};

}  // namespace game
