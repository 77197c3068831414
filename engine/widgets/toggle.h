#pragma once

#include "engine/core/callback.h"
#include "engine/widgets/touch/touch_target.h"
#include "engine/widgets/widget.h"

namespace engine {

/// On or off, turned by a click, or by Enter or the space bar while it is selected. Its object needs a `TouchArea`.
class Toggle : public Component, public TouchTarget {
public:
    /// Of the toggles with the same number, at most one is on: switching one on switches the others off first. 0 stands
    /// alone.
    int group = 0;
    /// The player can switch off the one that is on in its group.
    bool canBeNone = false;
    /// Objects that are active while it is on, and while it is off; may be none.
    Ref<Object> onLook;
    Ref<Object> offLook;

    bool IsSet() const { return on_; }
    void Set(bool on);
    /// Does a click turn it? Not the one that is on in its group.
    bool CanTurn() const { return !on_ || group == 0 || canBeNone; }

    /// After each change, from code too. A set made inside these notices doesn't raise them again.
    CallbackList<void()> onChange;
    /// The toggle whose notices run now.
    static Toggle* Current();

    void OnClick() override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }

    static constexpr auto Fields() {
        return ListFields(Field("on", &Toggle::on_), Field("group", &Toggle::group),
                          Field("canBeNone", &Toggle::canBeNone), Field("onLook", &Toggle::onLook),
                          Field("offLook", &Toggle::offLook));
    }

protected:
    void Created() override;

private:
    void Show();
    std::vector<Ref<Toggle>> Others() const;

    bool on_ = false;
    bool notifying_ = false;
};

}  // namespace engine
