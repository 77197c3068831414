/*
 * Writes the session, the version and the state of the save's remote copy into three labels. Start
 * fills them all once; afterwards four events of the remote copy rewrite the server label alone.
 */
#include "game/menus/hud/bram_ui_info_view.h"

#include "engine/core/log.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_model.h"
#include "game/core/version_service.h"

namespace game {

void BramUIInfoView::init() {
    const auto check = [](bool isThere, std::string_view name) {
        // A missing label is only logged, and the view goes on: each label is tested again before
        // it is written.
        if (!isThere) engine::Log::Error("Must provide an {} reference to BramUIInfoView", name);
    };
    check(bool(idLabel), "idLabel");
    check(bool(versionLabel), "versionLabel");
    check(bool(serverLabel), "serverLabel");
    BaseMenuView::init();
}

void BramUIInfoView::Start() {
    init();
    SetupInfo(EnvModel::Instance().sessionID, VersionService::Instance().Version);
    // Failure and success lead to the same handler, which reads the status afresh from the model.
    for (const std::string_view event : {PersistenceModel::REMOTE_FAIL, PersistenceModel::REMOTE_LOAD_COMPLETE,
                                         PersistenceModel::REMOTE_READY, PersistenceModel::REMOTE_SAVE_COMPLETE})
        Dispatcher::Instance().AddListener(event, engine::Bind<&BramUIInfoView::UpdateServerText>(this));
}

void BramUIInfoView::SetupInfo(const std::string& deviceId, const std::string& versionString) {
    if (idLabel) idLabel->SetText(deviceId);
    if (versionLabel) versionLabel->SetText(versionString);
    UpdateServerText();
}

void BramUIInfoView::UpdateServerText() {
    if (serverLabel) serverLabel->SetText(PersistenceModel::main().GetRemoteStatus());
}

}  // namespace game
