#pragma once

#include "engine/particles/particles.h"

namespace game {

/// What plays at a right answer. Switching its object on starts it; once its particles have gone it switches the object
/// off and says so. An object that is switched off from outside meanwhile says nothing any more.
class ConversationCorrectAnswerDeactivate : public engine::Component {
public:
    /// Called once, at the end; not before the third frame after the start.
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
