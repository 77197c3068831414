/*
 * Keeps the spots in lists by lower-cased label. RegisterAll refills them from the world through
 * each contract's own Register, and the lookups build on one another: FindOne takes the front of
 * FindAll, whose id form filters the label form. Entries are references that don't own the
 * contracts.
 */
#include "game/spots/art_code_contract_library.h"

#include "engine/scene/world.h"
#include "engine/text/text.h"

namespace game {

void ArtCodeContractLibrary::RegisterAll() {
    const auto contracts = engine::World::Instance().FindAll<ArtCodeContract>();
    Clear();
    for (ArtCodeContract* contract : contracts) contract->Register();
    loaded_ = true;
}

void ArtCodeContractLibrary::Register(ArtCodeContract& contract) {
    viewObjects_[engine::text::Lower(contract.label)].push_back(contract);
}

void ArtCodeContractLibrary::UnRegister(ArtCodeContract& contract) {
    // The label must still be the one used in Register, or else another list is searched and the
    // entry stays. Of a contract registered twice, one entry goes.
    auto* contracts = viewObjects_.Find(engine::text::Lower(contract.label));
    if (!contracts) return;
    const auto found = std::ranges::find(*contracts, engine::Ref<ArtCodeContract>(contract));
    if (found != contracts->end()) contracts->erase(found);
}

void ArtCodeContractLibrary::Clear() {
    viewObjects_.clear();
    loaded_ = false;
}

List<ArtCodeContract*> ArtCodeContractLibrary::FindAll(std::string_view label) const {
    List<ArtCodeContract*> found;
    if (const auto* contracts = viewObjects_.Find(engine::text::Lower(label)))
        for (const auto& contract : *contracts)
            if (contract.Get()) found.push_back(contract.Get());
    return found;
}

List<ArtCodeContract*> ArtCodeContractLibrary::FindAll(std::string_view label, std::string_view id) const {
    List<ArtCodeContract*> found = FindAll(label);
    std::erase_if(found, [&](const ArtCodeContract* contract) { return contract->id != id; });
    return found;
}

ArtCodeContract* ArtCodeContractLibrary::FindOne(std::string_view label) const {
    const auto found = FindAll(label);
    return found.empty() ? nullptr : found.front();
}

ArtCodeContract* ArtCodeContractLibrary::FindOne(std::string_view label, std::string_view id) const {
    const auto found = FindAll(label, id);
    return found.empty() ? nullptr : found.front();
}

}  // namespace game
