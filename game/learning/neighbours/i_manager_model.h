#pragma once

namespace game {

/// The game's menus.
class IManagerModel {
public:
    virtual ~IManagerModel() = default;
    virtual void SetGender(bool isMale) = 0;
    virtual void ToggleGameMenu(bool visible) = 0;
    virtual void PlayIntro() = 0;
};

}  // namespace game
