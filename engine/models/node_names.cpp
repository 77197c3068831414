/*
 * Looks an object's name up in a short table of rules and gives the use of the first that fits,
 * else `Drawn`.
 */
#include "engine/models/node_names.h"

namespace engine {

namespace {

struct Rule {
    enum class Match { Whole, Beginning, End, Within } match;
    std::string_view text;
    MeshUse use;

    bool Fits(std::string_view name) const {
        switch (match) {
            case Match::Whole:
                return name == text;
            case Match::Beginning:
                return name.starts_with(text);
            case Match::End:
                return name.ends_with(text);
            case Match::Within:
                return name.contains(text);
        }
        return false;
    }
};

// Order counts, as the first fit wins: "door__a_col" is Solid, though it has "__" too. Case counts
// as well, and "ceiling2" is Drawn, since that rule wants the whole name.
constexpr Rule kRules[] = {
    {Rule::Match::End, "_col", MeshUse::Solid},
    // A mark with a shape.
    {Rule::Match::Within, "__", MeshUse::Trigger},
    {Rule::Match::Whole, "ceiling", MeshUse::Shadowless},
    {Rule::Match::Beginning, "roof", MeshUse::Shadowless},
};

}  // namespace

MeshUse MeshUseOf(std::string_view objectName) {
    for (const Rule& rule : kRules)
        if (rule.Fits(objectName)) return rule.use;
    return MeshUse::Drawn;
}

}  // namespace engine
