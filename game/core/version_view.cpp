/*
 * Puts the environment's name and the version into one label, at the start and again at each
 * COLOR_CHANGED event.
 */
#include "game/core/version_view.h"

#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/version_service.h"

namespace game {

void VersionView::Start() {
    Dispatcher::Instance().AddListener(VersionEvents::COLOR_CHANGED, engine::Bind<&VersionView::OnVersionSet>(this));
    // Fills the label at once, since the event may not come for a while.
    OnVersionSet();
}

void VersionView::OnVersionSet() {
    const EnvModel& env = EnvModel::Instance();
    SetVersion(env.name() + VersionService::Instance().ColoredVersion(), env.showVersion());
}

void VersionView::SetVersion(const std::string& text, bool visible) {
    if (!label_version) return;
    label_version->SetText(text);
    label_version->object().SetActive(visible);
}

}  // namespace game
