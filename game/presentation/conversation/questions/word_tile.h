#pragma once

#include "engine/widgets/touch/drag.h"

namespace game {

/// A word that goes to the other list as soon as it is pressed. Who holds on to it can take it from there to any place
/// in either list.
class WordTile : public engine::DragItem {
public:
    /// Moves it to the other list.
    engine::CallbackList<void()> onPress;

    void OnPress(bool pressed) override;
    void OnDrag(engine::Vec2 delta) override;
    /// Its button has them.
    KeyUse UseOfKeys() const override { return KeyUse::None; }

private:
    /// A finger that trembles on the spot only presses.
    bool HasLeft() const;

    engine::Ref<engine::Object> list_;
    /// Where it lay in its list when it was pressed.
    engine::Rect place_;
};

}  // namespace game
