/*
 * Switches child objects by comparing their names with a text from the store. Start either listens
 * at once or, with precharge, shows the children first and leaves the listening to LateFrame.
 */
#include "game/ui/data/state_view.h"

#include "game/ui/util.h"

namespace game {

namespace {
// A copy, so that a walk over it stays sound when switching a child changes the list.
std::vector<engine::Ref<engine::Object>> ChildrenOf(const engine::Object& object) {
    return {object.Children().begin(), object.Children().end()};
}
}  // namespace

void StateView::Start() {
    Util::InjectProvider(*this);
    if (!precharge) return Follow();
    precharging_ = true;
    for (const auto& child : ChildrenOf(object()))
        if (child) child->SetActive(true);
}

void StateView::LateFrame() {
    if (std::exchange(precharging_, false)) Follow();
}

void StateView::Follow() { dataProvider->AddListener(variable, engine::Bind<&StateView::Listener>(this)); }

void StateView::Listener(const std::string& state) {
    const auto children = ChildrenOf(object());
    bool isKnown = false;
    for (const auto& child : children) {
        if (!child) continue;
        const bool isShown = child->Name() == state;
        isKnown |= isShown;
        child->SetActive(isShown);
    }
    // With children "open" and "default", the text "closed" has hidden both by now, and the next
    // loop shows "default" again.
    if (isKnown) return;
    for (const auto& child : children)
        if (child && child->Name() == defaultState) child->SetActive(true);
}

}  // namespace game
