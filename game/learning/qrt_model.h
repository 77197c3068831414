#pragma once

#include <memory>
#include <string>

#include "game/core/events/i_routine_host.h"

namespace game {

class ResourceVO;

/// The cell "tags" of a resource's row.
struct ResourceTagSet {
    /// As in "purchasable(coins10|coins50) inventory()".
    std::string tags;
    std::shared_ptr<ResourceVO> vo;
};

class QRTModel : public IRoutineHost {
public:
    static QRTModel& Instance();
    void Begin();

    /// Its object stays active for the whole run. At first, the first component of "_Loader_Root".
    engine::Ref<engine::Component> root;

    engine::Component* RoutineHost() const override { return root.Get(); }

    /// Gives the resource its offers, which must be in `ResourceModel` by then, and makes it the hard currency or a
    /// part of the inventory.
    void SetupResourceTags(const ResourceTagSet& set) const;
    /// What stands between the parentheses of a tag; none when the tag isn't there.
    static std::optional<std::string> GetParams(const std::string& tags, std::string_view tag);
};

}  // namespace game
