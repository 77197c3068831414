#pragma once

#include "game/core/i_routine_host.h"

namespace game {

class QRTModel : public IRoutineHost {
public:
    static QRTModel& Instance();
    void Begin();

    /// Its object stays active for the whole run. At first, the first component of "_Loader_Root".
    engine::Ref<engine::Component> root;

    engine::Component* RoutineHost() const override { return root.Get(); }
};

}  // namespace game
