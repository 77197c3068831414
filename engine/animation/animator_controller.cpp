/*
 * Reads an animator controller from a scene field: one given in place is made anew each time, a
 * named one is shared for as long as somebody holds it.
 */
#include "engine/animation/animator_controller.h"

#include "engine/assets/resources.h"
#include "engine/core/instances.h"

namespace engine {

namespace {

/// Those that somebody holds, by name.
struct Controllers {
    std::unordered_map<std::string, std::weak_ptr<const AnimatorController>> loaded;
};

std::shared_ptr<AnimatorController> Read(const Json& json, std::string_view name) {
    auto controller = std::make_shared<AnimatorController>(FromJson<AnimatorController>(json));
    controller->name = name;
    return controller;
}

}  // namespace

void ReadJson(const Json& json, std::shared_ptr<const AnimatorController>& controller) {
    if (json.IsObject()) {
        controller = Read(json, {});
        return;
    }
    std::string name;
    ReadJson(json, name);
    controller = nullptr;
    if (name.empty()) return;
    auto& loaded = Single<Controllers>().loaded[name];
    // The weak entry lets a controller go with its last holder; the next read of its name loads it
    // again.
    if ((controller = loaded.lock())) return;
    const auto text = Resources::Instance().LoadText(name);
    if (!text) throw JsonError(Format("there is no animator controller \"{}\"", name));
    // "characters/Person" is named "Person"; without a slash, npos + 1 is 0 and the whole name
    // stays.
    loaded = controller = Read(Json::Parse(*text), std::string_view(name).substr(name.rfind('/') + 1));
}

}  // namespace engine
