#pragma once

#include "engine/scene/object.h"

namespace game {

/// Stands in the picture's middle while words are looked for with the keyboard: Enter or the space bar does what a tap
/// there would do. It is there while the scene has the keys, and until the screen is touched.
class NamingRing : public engine::Component {
public:
    engine::Ref<engine::Object> ring;

    static constexpr auto Fields() { return ListFields(engine::Field("ring", &NamingRing::ring)); }

protected:
    void Start() override;
    void Frame() override;

private:
    void OnMode(bool isOn);
    /// Does Enter belong to what lies in the middle?
    bool IsFree() const;

    /// The player's last move was with the keyboard.
    bool isByKeys_ = false;
};

}  // namespace game
