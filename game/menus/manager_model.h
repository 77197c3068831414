#pragma once

#include "game/learning/i_manager_model.h"

namespace game {

class ManagerModel : public IManagerModel {
public:
    static ManagerModel& Instance();

    void SetGender(bool isMale) override;
    /// Where the setting "env.playIntro" is on and there is a video for speakers of the native language.
    void PlayIntro();
};

}  // namespace game
