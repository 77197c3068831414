/*
 * Gives scene tags one spelling in code, as compile-time string views that compare by content.
 * Each text equals its member's name, but the two aren't linked: a tag renamed in the scene needs
 * its text changed here.
 */
#pragma once

#include <string_view>

namespace game {

/// Tags of well-known scene objects.
struct CommonTags {
    static constexpr std::string_view Player = "Player";
    static constexpr std::string_view LoadingScreen = "LoadingScreen";
    static constexpr std::string_view AvatarData = "AvatarData";
    static constexpr std::string_view GameController = "GameController";
    static constexpr std::string_view MainCamera = "MainCamera";
    static constexpr std::string_view Fade = "Fade";
    static constexpr std::string_view LogWindow = "LogWindow";
    static constexpr std::string_view UIRoot = "UIRoot";
    static constexpr std::string_view UILabelToggle = "UILabelToggle";
    static constexpr std::string_view Console = "Console";
    static constexpr std::string_view CharacterCreationMenuRoot = "CharacterCreationMenuRoot";
};

}  // namespace game
