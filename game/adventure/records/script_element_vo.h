#pragma once

#include "game/adventure/records/cam_type.h"
#include "game/adventure/records/goal_vo.h"

namespace game {

class ScriptActionBase;

/// One step of a goal's script: an action by name, with up to five parameters.
class ScriptElementVO : public Adv::BaseVO {
public:
    std::string goalStr;
    /// The spot from which the camera looks.
    std::string cameraPosition;
    CamType cameraType = CamType::DEFAULT;
    std::string actorStr;
    std::string actionStr;
    std::string actionConditional;
    std::string actionParam1Str, actionParam2Str, actionParam3Str, actionParam4Str, actionParam5Str;
    std::string onCompleteActionExpr;
    /// The answer can't be spoken.
    bool disableSpeakup = false;

    std::weak_ptr<GoalVO> goal;
    std::shared_ptr<ActorVO> actor;
    /// The answer of a question, see `ScriptActionInputBase`; none before the first run.
    std::optional<int> actionData;

    /// Made at the first call, which reads the parameters, and kept. Never none: for a name that no action has it is
    /// one whose parameters are invalid.
    const std::shared_ptr<ScriptActionBase>& action();
    /// None before that call.
    const std::shared_ptr<ScriptActionBase>& actionSoFar() const { return action_; }
    /// Is it a question or a rating? Makes no action.
    bool actionIsInput() const;
    bool isValid() const;
    bool isComplete() const { return scalar.boolValue(); }
    void SetIsComplete(bool complete) { scalar.SetBoolValue(complete); }
    /// Only the first one counts until it is cleared.
    void DoAccuracyScore(bool pass);
    void ClearAccuracyScore();
    void performOnCompleteActions();
    /// Under which it saves; its goal gives it, with its id.
    void SetStatePrefix(std::string prefix) { scalar.statePrefix = std::move(prefix); }

    void ResolveData() override;
    std::string ToString() const override;

    static constexpr auto Fields();

private:
    std::shared_ptr<ScriptActionBase> action_;
};

}  // namespace game
