/*
 * Adds up, by type name, what `HeldSize` finds in the engine's registered instances and in the
 * fields of the world's components, then logs both lists from the largest down. The types have to
 * be learned before the search; when that fails, an error is logged and nothing is measured.
 */
#include "game/devtools/leaks/leak_finder.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/demangle.h"
#include "engine/core/instances.h"
#include "engine/scene/world.h"
#include "game/devtools/leaks/known_types.h"

namespace game {

using engine::HeldSize;

LeakFinder::Sizes LeakFinder::FindStaticFieldSizes(HeldSize& held) {
    constexpr std::string_view kOurs = "game::";
    Sizes sizes;
    for (const auto& entry : engine::Instances::All()) {
        const std::string type = engine::Demangle(entry.type->name());
        // Types outside `game::` are left out; "game::Shell" is listed as "Shell".
        if (type.starts_with(kOurs)) sizes[type.substr(kOurs.size())] += held.OfKnown(*entry.type, entry.instance);
    }
    return sizes;
}

LeakFinder::Sizes LeakFinder::FindComponentFieldSizes(HeldSize& held) {
    Sizes sizes;
    if (!engine::Instances::Exists<engine::World>()) return sizes;
    // Components of one type add up under its name. The cast gives the address of the whole
    // object, which is what `typeid` describes, even where the `Component` part lies further in.
    for (const engine::Component* component : engine::World::Instance().FindAll<engine::Component>())
        sizes[component->Type().name] += held.OfKnown(typeid(*component), dynamic_cast<const void*>(component));
    return sizes;
}

void LeakFinder::FindLeaks() {
    try {
        LearnTypes();
    } catch (const std::runtime_error& error) {
        return engine::Log::Error("Leaks can't be found until the program is built again: {}", error.what());
    }
    HeldSize held;
    const Sizes statics = FindStaticFieldSizes(held);
    const Sizes components = FindComponentFieldSizes(held);
    engine::Log::Info("{}", GetTop(statics, 20));
    engine::Log::Info("{}", GetTop(components, 20));
}

std::string LeakFinder::GetTop(const Sizes& sizes, int count) {
    // The size stands first since pairs compare by it first; equal sizes go by name, backwards.
    // The names are views into the keys of `sizes`, which outlives them.
    std::vector<std::pair<int64_t, std::string_view>> sorted;
    for (const auto& [type, size] : sizes) sorted.emplace_back(size, type);
    std::ranges::sort(sorted, std::greater());
    std::string text;
    for (const auto& [size, type] : sorted | std::views::take(count)) text += engine::Format("{}\t{}\n", type, size);
    return text;
}

}  // namespace game
