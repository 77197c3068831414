#pragma once

#include "game/core/store/collections.h"
#include "game/learning/base_vo.h"

namespace game {

/// One step of a quest. It stands for the goal that has its id.
class QuestStepVO : public Common::BaseVO, public std::enable_shared_from_this<QuestStepVO> {
public:
    using BaseVO::BaseVO;

    /// The text as shown.
    std::string descriptionStr;
    /// Expressions; all must hold.
    std::string requirementsStr;
    List<std::string> requirements;
    std::string onFinishActionsList;
    bool displayMilestonePopupOnComplete = false;
    std::string questId;
    /// The player chose it in the status window, in this run.
    bool isStarted = false;

    /// The text that `descriptionStr` names among the strings.
    std::string description() const;
    bool requirementsMet() const;
    void performOnFinishActions() const;
    /// Saved.
    bool isComplete() const { return scalar.boolValue(); }
    void SetIsComplete(bool complete);

    /// Joins the steps of its quest.
    void ResolveData() override;
    std::string ToString() const;
};

}  // namespace game
