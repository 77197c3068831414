#pragma once

#include "engine/core/callback.h"
#include "game/core/store/collections.h"
#include "game/ui/data/i_local_model.h"

namespace game {

/// Named values that menus show and that are no keys of the store: those that a part of the application has registered,
/// and, with "this." before their id, those that the menu itself answers. Letter case doesn't count.
class TempGlobalModel {
public:
    using MemberDelegate = engine::Callback<std::string()>;

    static constexpr std::string_view NO_VALUE = "$$$$ NO VALUE";

    static TempGlobalModel& main();

    /// Replaces the one that has the id.
    void addMember(std::string_view id, MemberDelegate member);
    std::string resolve(std::string_view id, ILocalModel& local) const;
    std::string getValue(std::string_view id) const;
    bool isValid(std::string_view id, ILocalModel& local) const { return resolve(id, local) != NO_VALUE; }

private:
    Dictionary<std::string, MemberDelegate> delegates_;
};

}  // namespace game
