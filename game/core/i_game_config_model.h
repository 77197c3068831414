#pragma once

#include <string>

namespace game {

/// The player's settings, as far as the folders below them change any.
class IGameConfigModel {
public:
    virtual ~IGameConfigModel() = default;

    /// The id of the language that help and translations come in; empty until the player has chosen.
    virtual std::string nativeLanguage() const = 0;
    virtual void SetNativeLanguage(const std::string& id) = 0;
};

}  // namespace game
