#pragma once

#include "game/adventure/records/actor_vo.h"
#include "game/core/store/bool_converter.h"

namespace game {

class ScriptElementVO;
class ScriptItemVO;
struct ITestGoalVO;

/// A task of the adventure: a talk with its cast at a place, or a search on foot.
class GoalVO : public Adv::BaseVO {
public:
    struct CastMember {
        std::shared_ptr<ActorVO> actor;
        /// The actor's spot for this goal; empty for none.
        std::string spot;
    };

    std::string name_foreign;
    std::string name_native;
    /// Empty for a goal that begins wherever the player is.
    std::string location;
    std::string castList;
    std::string onCompleteActions;
    bool disableOnComplete = false;
    std::string nextGoalStr;
    /// The barrier that goes once the goal is complete.
    std::string boundary;

    /// In the order of the cell.
    List<CastMember> cast;
    std::weak_ptr<GoalVO> nextGoal;
    /// Each of its script elements ends as soon as it has begun.
    bool skipGoal = false;
    std::weak_ptr<ScriptItemVO> currentItemTrigger;
    /// What the script knew of the player's last answer when the goal was left.
    struct LastAnswer {
        bool isCorrect = false;
        int incorrectIndex = 0;
    };
    std::optional<LastAnswer> lastAnswer;
    List<std::shared_ptr<ScriptElementVO>> scriptElements;

    /// See `test_builders.h`.
    static ITestGoalVO ID(std::string id);

    /// The actor's part in the cast, or none.
    const CastMember* FindCast(const ActorVO& actor) const;

    /// Saved: which element runs, or runs next. -1 for a goal without elements.
    int currentScriptElementIndex() const { return scalar.value(); }
    void SetCurrentScriptElementIndex(int index) { scalar.SetValue(index); }
    /// All its elements are; also without any.
    bool isComplete() const;
    void SetIsComplete(bool complete);
    void reset(bool clearAccuracyScore);
    void performOnCompleteActions();

    void ResolveData() override;
    std::string ToString() const override;

    static constexpr auto Fields();
};

}  // namespace game
