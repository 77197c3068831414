/*
 * Fills the store with numbered scopes, then switches the parent below through them in every
 * frame.
 */
#include "game/ui/data/ui_data_provider_test.h"

namespace game {

namespace {
constexpr int kPaths = 10000, kChangesAFrame = 2457;
}  // namespace

void UIDataProviderTest::Start() {
    for (int i = 0; i < kPaths; ++i) {
        const std::string& path = providers.emplace_back(engine::Format("{}.provider{}", TEST_ROOT, i));
        Globals::Instance().Set(path + ".name", engine::Format("data{}", i));
    }
}

void UIDataProviderTest::Frame() {
    UIDataProviderParent* parent = object().GetBelow<UIDataProviderParent>();
    if (!parent) return;
    for (int i = 0; i < kChangesAFrame; ++i) {
        parent->SetPath(providers[current]);
        // Wraps after the last path: at 2457 changes a frame, the 10000 paths are through during
        // the fifth frame.
        current = (current + 1) % providers.size();
    }
}

}  // namespace game
