#pragma once

#include "game/adventure/records/payloads.h"

namespace game {

/// Puts up the adventure's own sky, if it has one.
class SkyboxView : public engine::Component {
public:
    void SetSkybox();
    static void Show(const SkyboxVO& faces);

protected:
    void Start() override;
};

}  // namespace game
