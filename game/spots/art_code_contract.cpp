/*
 * Enters a spot into the shared library under its current label, and switches all the gizmos of
 * its object on or off together.
 */
#include "game/spots/art_code_contract.h"

#include "game/spots/art_code_contract_library.h"
#include "game/spots/gizmos.h"

namespace game {

void ArtCodeContract::Register() { ArtCodeContractLibrary::Instance().Register(*this); }

void ArtCodeContract::HideGizmos() {
    for (GizmoBase* gizmo : object().GetAll<GizmoBase>()) gizmo->SetEnabled(false);
}

void ArtCodeContract::ShowGizmos() {
    for (GizmoBase* gizmo : object().GetAll<GizmoBase>()) gizmo->SetEnabled(true);
}

}  // namespace game
