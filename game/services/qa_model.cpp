/*
 * Holds the testers' switches and tells listeners through the dispatcher when one is set. Begin
 * fills them from the environment and the device's preferences, and UnlockQA opens the tools when
 * a typed password matches a setting.
 */
#include "game/services/qa_model.h"

#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/preferences.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/settings_commands.h"
#include "game/services/all_analytics_services.h"

namespace game {

using engine::Log;
using engine::Preferences;

namespace {

bool IsPassword(const std::string& typed, std::string_view setting) {
    // Refusing empty input also covers an empty setting, which would otherwise match it and unlock
    // the tools.
    return !typed.empty() && typed == Globals::Instance().Get<std::string>(setting);
}

}  // namespace

QAModel& QAModel::Instance() { return engine::Single<QAModel>(); }

void QAModel::Begin() {
    // Writes the member directly instead of assigning to the switch, so the starting value raises
    // no event.
    allowQATools.on_ = EnvModel::Instance().defaultQAToolsEnabled();
    ForceStagingManifest = Preferences::Instance().GetInt(std::string(FORCE_STAGING_KEY)) != 0;
}

QAModel::AllowSwitch& QAModel::AllowSwitch::operator=(bool on) {
    on_ = on;
    Dispatcher::Instance().Dispatch(QAModelEvents::ALLOW_QA_TOOLS_CHANGED, on);
    return *this;
}

void QAModel::UnlockQA(const std::string& password) {
    if (IsPassword(password, "env.qaPassword")) {
        allowQATools = true;
        Log::Info("Unlocking QA Tools");
    } else if (IsPassword(password, "env.qaInternalPassword")) {
        // Reached only when the first password did not match, so if both settings held the same
        // text, the user would not be marked as internal.
        allowQATools = true;
        Log::Info("Blacklist analytics for device");
        AllAnalyticsServices::Instance().UpdateUser("SOURCE", "internal");
    } else {
        Log::Info("Incorrect QA Tools password");
    }
}

void QAModel::SetQaUIVisible(bool visible) {
    // Set before the event, which has no payload, so listeners have to read the new value through
    // qaUIVisible().
    qaUIVisible_ = visible;
    Dispatcher::Instance().Dispatch(QAModelEvents::QA_UI_VISIBLE_CHANGED);
}

void QAModel::SetStagingManifest(int forceStaging) {
    Preferences::Instance().SetInt(std::string(FORCE_STAGING_KEY), forceStaging);
    Dispatcher::Instance().Dispatch(QAModelEvents::FORCE_STAGING_CHANGED);
}

void QAModel::ToggleUnlockAllLevelsAndGoals() { ToggleUnlockAll(); }

}  // namespace game
