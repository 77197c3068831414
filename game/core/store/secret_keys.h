#pragma once

#include "game/core/persistence/persist.h"
#include "game/core/store/vars.h"

namespace game {

/// Does the key hold a credential? What a script names is never read from such a key, so that no command can show it.
inline bool IsSecretKey(std::string_view key) {
    return key == Persist::ACCOUNT_TOKEN || key == Vars::Account::PASSWORD_INPUT || key == "env.messaging.token";
}

}  // namespace game
