/*
 * Resolves ids to texts, through registered callbacks or the local model. Ids are lowered both
 * when stored and when looked up, which is why case doesn't count.
 */
#include "game/ui/data/temp_global_model.h"

#include "engine/core/instances.h"
#include "engine/text/text.h"

namespace game {

TempGlobalModel& TempGlobalModel::main() { return engine::Single<TempGlobalModel>(); }

void TempGlobalModel::addMember(std::string_view id, MemberDelegate member) {
    delegates_.insert_or_assign(engine::text::Lower(id), std::move(member));
}

std::string TempGlobalModel::resolve(std::string_view id, ILocalModel& local) const {
    constexpr std::string_view kLocal = "this.";
    const std::string lower = engine::text::Lower(id);
    // "This.Title" asks the local model for "title"; "Title" goes to the registered members as
    // "title".
    return lower.starts_with(kLocal) ? local.GetValue(lower.substr(kLocal.size())) : getValue(lower);
}

std::string TempGlobalModel::getValue(std::string_view id) const {
    const MemberDelegate* member = delegates_.Find(engine::text::Lower(id));
    return member ? (*member)() : std::string(NO_VALUE);
}

}  // namespace game
