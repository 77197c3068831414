#pragma once

#include "engine/particles/particles.h"

namespace game {

/// What plays at a right answer. Switching its object on starts it; once its particles have gone it switches the object
/// off and says so, as it does when it is switched off from outside meanwhile.
class ConversationCorrectAnswerDeactivate : public engine::Component {
public:
    /// Called once, at the end. That comes in the third frame after the start at the earliest, unless the object or
    /// what it stands in is switched off: then it comes within that call.
    engine::Callback<void()> effectComplete;
    std::vector<engine::Ref<engine::ParticleSystem>> fx;
    /// Can't be seen while it plays.
    std::vector<engine::Ref<engine::Object>> objToHideTemporarily;

    static constexpr auto Fields() {
        using Effect = ConversationCorrectAnswerDeactivate;
        return ListFields(engine::Field("fx", &Effect::fx),
                          engine::Field("objToHideTemporarily", &Effect::objToHideTemporarily));
    }

protected:
    void Enabled() override;
    void Disabled() override;

private:
    engine::Routine WaitForFXToDie();
    void ToggleObjectsOff();
    void ToggleObjectsOn();

    /// Those that this run has hidden.
    std::vector<engine::Ref<engine::Object>> objToRestore_;
    bool isRunning_ = false;
};

}  // namespace game
