/*
 * Enters the contract in the shared library, and switches the gizmos that its object finds off or
 * on together by their enabled flag, without destroying them.
 */
#include "game/presentation/spots/art_code_contract.h"

#include "game/presentation/spots/art_code_contract_library.h"
#include "game/presentation/spots/gizmos.h"

namespace game {

void ArtCodeContract::Register() { ArtCodeContractLibrary::Instance().Register(*this); }

void ArtCodeContract::HideGizmos() {
    for (GizmoBase* gizmo : object().GetAll<GizmoBase>()) gizmo->SetEnabled(false);
}

void ArtCodeContract::ShowGizmos() {
    for (GizmoBase* gizmo : object().GetAll<GizmoBase>()) gizmo->SetEnabled(true);
}

}  // namespace game
