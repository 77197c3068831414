#pragma once

#include <string>

#include "engine/core/callback.h"

namespace game {

/// The world map.
class IMapModel {
public:
    virtual ~IMapModel() = default;
    /// Goes to an activity and opens it if asked; calls back when it is there.
    virtual void SetSkillLevel(const std::string& activity, bool open, const engine::Callback<void()>& callback) = 0;
    // These open the page before an activity.
    virtual void ShowAdventurePlayConfirm(const std::string& adventure,
                                          const engine::Callback<void()>& callback = {}) = 0;
    virtual void ShowPronunciationPlayConfirm(const std::string& adventure,
                                              const engine::Callback<void()>& callback = {}) = 0;
};

}  // namespace game
