#pragma once

#include "game/learning/resources/resource_vo.h"

namespace game {

/// A milestone: enough of one resource leads to another.
class ProgressionVO : public Common::BaseVO {
public:
    using BaseVO::BaseVO;

    /// Ids of resources.
    std::string targetResourceValue;
    int targetThreshold = 0;
    std::string sourceResourceValue;
    int sourceThreshold = 0;
    bool displayMilestonePopupOnComplete = false;
    /// Expressions.
    std::string onCompleteActions;
    std::string validCriteria;
    /// They may change counts, which must not begin it again.
    bool isUnderWay = false;

    /// None when there is no such resource.
    std::shared_ptr<ResourceVO> targetResource() const;
    std::shared_ptr<ResourceVO> sourceResource() const;
    bool isValid() const;
    /// Saved under the id.
    bool isAchieved() const { return scalar.boolValue(); }
    void SetIsAchieved(bool achieved) { scalar.SetBoolValue(achieved); }
    void performOnCompleteActions() const;
    std::string ToString() const;
};

}  // namespace game
