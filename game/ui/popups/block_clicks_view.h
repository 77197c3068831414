#pragma once

#include "engine/scene/object.h"

namespace game {

/// Switches an object that takes all touches on and off with `TutorialService::blockClicks`. It has no holes: highlighted
/// widgets can't be touched either.
class BlockClicksView : public engine::Component {
public:
    engine::Ref<engine::Object> blocker;

    void OnBlockClicksChanged();
    void SetBlocking(bool block);

    static constexpr auto Fields() { return ListFields(engine::Field("blocker", &BlockClicksView::blocker)); }

protected:
    void Start() override;
};

}  // namespace game
