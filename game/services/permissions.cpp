/*
 * Keeps the player's answer on anonymized data as two flags in the store, one for granted and one
 * for stop asking. Granting sets both, declining sets only the second, and a reset clears both so
 * that the question may come up again. Read and Write are the one way to these flags, and they
 * ignore any other permission type.
 */
#include "game/services/permissions.h"

#include "game/core/persistence/persistence_shim.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"
#include "game/services/anonymized_data.h"

namespace game {

namespace {

using Persist = Vars::Permissions::Persist;

// A type without stored flags reads as false, so it counts as neither approved nor answered.
bool Read(Permissions::PermissionTypes permission, std::string_view key) {
    return permission == Permissions::PermissionTypes::ANONYMIZED_DATA && Globals::Instance().Get<bool>(key);
}

void Write(Permissions::PermissionTypes permission, bool isGranted, bool stopAsking) {
    if (permission != Permissions::PermissionTypes::ANONYMIZED_DATA) return;
    Globals::Instance().Set(Persist::ANONYMIZED_DATA_GRANTED, isGranted);
    Globals::Instance().Set(Persist::ANONYMIZED_DATA_STOP_ASKING, stopAsking);
}

}  // namespace

void Permissions::Init() {
    PersistenceShim::Instance().PersistAll(Persist());
    AnonymizedData::RegisterCommands();
    AnonymizedData::ChooseQuestion();
}

bool Permissions::UserHasApproved(PermissionTypes permission) {
    return Read(permission, Persist::ANONYMIZED_DATA_GRANTED);
}
bool Permissions::UserHasDeclined(PermissionTypes permission) {
    return Read(permission, Persist::ANONYMIZED_DATA_STOP_ASKING);
}
bool Permissions::ShouldRequestPermissions(PermissionTypes permission, bool force) {
    if (permission != PermissionTypes::ANONYMIZED_DATA) return false;
    // With force the question is asked even after an answer; otherwise either flag is enough to
    // suppress it.
    return force || (!UserHasApproved(permission) && !UserHasDeclined(permission));
}

void Permissions::PermissionGranted(PermissionTypes permission) { Write(permission, true, true); }
void Permissions::PermissionDeclined(PermissionTypes permission) { Write(permission, false, true); }
void Permissions::ResetPermission(PermissionTypes permission) { Write(permission, false, false); }

}  // namespace game
