#pragma once

#include "game/spots/art_code_enforcer.h"

namespace game {

/// The rules of a place for whoever builds it; what breaks them is logged. The running game uses `ArtCodeRulesInfo`.
class ArtCodeRules : public engine::Component {
public:
    /// The path of their text. Without it nothing here does anything.
    std::string rules;

    void LoadRules();
    void CheckRules();
    List<std::string> LabelChoices();
    /// The one of the loaded scenes; logs when there is none or more than one.
    static ArtCodeRules* GetInstance();

    static constexpr auto Fields() { return ListFields(engine::Field("rules", &ArtCodeRules::rules)); }

private:
    std::optional<std::string> Text() const;
};

}  // namespace game
