#pragma once

#include "engine/render/texture.h"
#include "game/core/store/collections.h"
#include "game/learning/base_vo.h"

namespace game {

class PurchasableVO;

/// Something that the player has a number of: coins, keys, flags, points. The number is saved under the id.
class ResourceVO : public Common::BaseVO {
public:
    /// Those that the menus have counters for. Their ids are these names.
    enum class ResourceType { SOFT, HARD, ACCRUE };

    static constexpr std::string_view HIDDEN = "hidden";
    static constexpr std::string_view PROGRESSION = "progression";
    static constexpr std::string_view NORMAL = "normal";

    /// The event that tells of a new count, with the resource's id.
    static constexpr std::string_view COUNT_CHANGED = "ResourceVO.COUNT_CHANGED";

    using BaseVO::BaseVO;

    /// Ids of texts.
    std::string nameStr;
    std::string descriptionStr;
    std::string iconURL;
    /// For a resource that is locked, or that the player has none of.
    std::string disabledIconURL;
    bool isInventory = false;
    /// What it can be bought with.
    List<std::shared_ptr<PurchasableVO>> purchasables;
    /// None until a view loads it.
    std::shared_ptr<engine::Texture> icon;
    std::string displayType;

    int currentCount() const { return scalar.value(); }
    /// Tells it with `COUNT_CHANGED`.
    void SetCurrentCount(int count);
    std::string name() const;
    std::string description() const;
    bool isPurchasable() const { return !purchasables.empty(); }
    std::string ToString() const;
};

constexpr auto EnumMembers(ResourceVO::ResourceType) {
    return std::array{engine::EnumMember{"SOFT", 0}, engine::EnumMember{"HARD", 1}, engine::EnumMember{"ACCRUE", 2}};
}

}  // namespace game
