/*
 * Reads the tags that tie a resource to its offers and its special roles, and finds the component
 * that hosts routines. When "_Loader_Root" isn't in the world, `Begin` leaves `root` as it was.
 */
#include "game/learning/qrt_model.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"
#include "engine/text/regex.h"
#include "engine/text/text.h"
#include "game/learning/resources/resource_model.h"

namespace game {

using engine::Log;
using engine::text::Empty;

QRTModel& QRTModel::Instance() { return engine::Single<QRTModel>(); }

void QRTModel::Begin() {
    if (const engine::Object* loader = engine::World::Instance().FindByName("_Loader_Root"))
        root = loader->Get<engine::Component>();
}

std::optional<std::string> QRTModel::GetParams(const std::string& tags, std::string_view tag) {
    // The match is lazy and ends at the first closing parenthesis: "purchasable(a|b) inventory()"
    // gives "a|b" for "purchasable". For "inventory" it gives an empty text, which still counts as
    // present. The tag becomes part of the pattern, so it must hold no special characters.
    const auto match = engine::Regex(engine::Format("{}\\s*[(](.*?)[)]", tag)).Match(tags);
    return match ? std::optional((*match)[1]) : std::nullopt;
}

void QRTModel::SetupResourceTags(const ResourceTagSet& set) const {
    const auto& [tags, resource] = set;
    if (!resource) return Log::Error("ResourceTagSet must contain valid ResourceVO");
    if (tags.empty()) return;
    ResourceModel& model = ResourceModel::Instance();
    // Cleared first, so that setting up the same resource again doesn't double its offers.
    resource->purchasables.clear();
    for (const std::string& piece : engine::text::Split(GetParams(tags, "purchasable").value_or(""), "|", Empty::Drop))
        if (const auto* offer = model.purchasables.Find(engine::text::Trim(piece)))
            resource->purchasables.push_back(*offer);
    if (GetParams(tags, "hard")) {
        if (model.hard)
            Log::Error("Cannot have 2 hard currencies. Existing: {} New: {}", model.hard->id(), resource->id());
        else
            model.hard = resource;
    }
    if (GetParams(tags, "inventory")) resource->isInventory = true;
}

}  // namespace game
