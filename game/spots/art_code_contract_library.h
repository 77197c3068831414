#pragma once

#include "engine/core/instances.h"
#include "game/core/store/collections.h"
#include "game/spots/rules_parser.h"

namespace game {

/// Finds the spots of the loaded scenes, in the order in which they were registered. Labels are compared without regard
/// to case, ids exactly. A spot whose object is gone is not found.
class ArtCodeContractLibrary {
public:
    static ArtCodeContractLibrary& Instance() { return engine::Single<ArtCodeContractLibrary>(); }

    /// Forgets all, then takes those of active objects.
    void RegisterAll();
    void Register(ArtCodeContract& contract);
    void UnRegister(ArtCodeContract& contract);
    void Clear();
    bool Ready() const { return loaded_; }

    List<ArtCodeContract*> FindAll(std::string_view label) const;
    List<ArtCodeContract*> FindAll(std::string_view label, std::string_view id) const;
    /// None when there is none.
    ArtCodeContract* FindOne(std::string_view label) const;
    ArtCodeContract* FindOne(std::string_view label, std::string_view id) const;

    /// Whether the spots are what the rules say.
    bool CheckRules(const RulesParser& parser) const { return parser.Check(viewObjects_); }

    /// By lower-cased label.
    const SpotsByLabel& viewObjects() const { return viewObjects_; }

private:
    SpotsByLabel viewObjects_;
    bool loaded_ = false;
};

}  // namespace game
