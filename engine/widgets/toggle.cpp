/*
 * Finds the rivals of a toggle through one shared list, which each toggle joins when it is
 * created. Set switches the rivals off, then changes its own state and looks, and raises the
 * notice last. Clicks and keys ask CanTurn first; Set itself doesn't.
 */
#include "engine/widgets/toggle.h"

#include "engine/core/instances.h"
#include "engine/widgets/notifying.h"
#include "engine/widgets/touch/key_focus.h"

namespace engine {

namespace {
/// Those in a group, hidden ones too: a page that comes back must not bring a second one that is on.
struct Grouped {
    std::vector<Ref<Toggle>> toggles;
};
}  // namespace

Toggle* Toggle::Current() { return Notifying<Toggle>::Now(); }

void Toggle::Created() {
    auto& toggles = Single<Grouped>().toggles;
    std::erase_if(toggles, [](const Ref<Toggle>& toggle) { return !toggle; });
    toggles.emplace_back(this);
    // Whoever was there first stays on, and this one gives way without a notice.
    if (on_)
        for (const Ref<Toggle>& other : Others())
            if (other->on_) on_ = false;
    Show();
}

std::vector<Ref<Toggle>> Toggle::Others() const {
    std::vector<Ref<Toggle>> others;
    if (group != 0)
        for (const Ref<Toggle>& toggle : Single<Grouped>().toggles)
            if (toggle && toggle->group == group && toggle.Get() != this && !toggle->IsDoomed())
                others.push_back(toggle);
    return others;
}

void Toggle::Set(bool on) {
    if (on == on_) return;
    // Their notices run in here, while this one is still off, and may destroy toggles: hence a
    // copied list and the check.
    if (on)
        for (const Ref<Toggle>& other : Others())
            if (other) other->Set(false);
    on_ = on;
    Show();
    if (notifying_) return;
    // The assignment yields notifying_ itself, so one expression sets the flag and binds it for
    // the reset.
    struct Restore {
        bool& notifying;
        ~Restore() { notifying = false; }
    } const restore{notifying_ = true};
    const Notifying<Toggle> now(*this);
    onChange();
}

void Toggle::Show() {
    if (onLook) onLook->SetActive(on_);
    if (offLook) offLook->SetActive(!on_);
}

void Toggle::OnClick() {
    if (CanTurn()) Set(!on_);
}
void Toggle::OnKey(Key key) {
    if (KeyFocus::IsPress(key)) OnClick();
}

}  // namespace engine
