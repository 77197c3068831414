#pragma once

#include "game/loader/loader_model.h"

namespace game {

/// On "_Loader_Root": starts the application.
class LoaderRoot : public engine::Component {
protected:
    void Created() override { LoaderModel::Instance().Start(); }
};

}  // namespace game
