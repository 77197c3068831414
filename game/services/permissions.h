#pragma once

#include "engine/core/enums.h"

namespace game {

/// What the player allows. The answers are saved; see `Vars::Permissions`.
class Permissions {
public:
    enum class PermissionTypes { ANONYMIZED_DATA };

    /// Once, when the save is loaded. From then on the commands of `AnonymizedData` are there too.
    static void Init();

    static bool UserHasApproved(PermissionTypes permission);
    /// Has the player answered, whatever the answer was?
    static bool UserHasDeclined(PermissionTypes permission);
    static bool ShouldRequestPermissions(PermissionTypes permission, bool force);

    static void PermissionGranted(PermissionTypes permission);
    static void PermissionDeclined(PermissionTypes permission);
    /// The player will be asked again.
    static void ResetPermission(PermissionTypes permission);
};

}  // namespace game
