#pragma once

#include "engine/scene/object.h"

namespace game {

/// Sounds each time its object comes on, as a stamp does that comes down; not for one that is switched off again before
/// it is seen, as a popup that has to wait.
class EffectView : public engine::Component {
public:
    /// See `EffectSounds`.
    std::string thing;

    static constexpr auto Fields() { return ListFields(engine::Field("thing", &EffectView::thing)); }

protected:
    void Enabled() override { isNew_ = true; }
    void Frame() override;

private:
    bool isNew_ = false;
};

/// Gives the `AudioSource` beside it the sound of a thing, for the view that plays it.
class EffectClip : public engine::Component {
public:
    /// See `EffectSounds`.
    std::string thing;

    static constexpr auto Fields() { return ListFields(engine::Field("thing", &EffectClip::thing)); }

protected:
    void Created() override;
};

}  // namespace game
