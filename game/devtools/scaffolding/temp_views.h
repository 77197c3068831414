#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/tween.h"

namespace game {

// Small parts for screens that are only tried out. Nothing happens by itself but what is said here; buttons of the scene
// do the rest.

/// Lets the player invite friends once enough are chosen. An entry counts while an active "ChkMark" lies below it.
class Temp_SocialFriend : public engine::Component {
public:
    engine::Ref<engine::Object> friendGrid;
    int numOfInvitesNec = 0;
    engine::Ref<engine::Object> inviteButton;
    /// Shows how many are missing.
    engine::Ref<engine::Label> numOfInvitesLeft;
    int totInvites = 0;
    bool isActive = true;
    bool selectAll = true;

    void CheckInvites();
    /// Chooses all or none in turn, none first.
    void ToggleSelectAll();

    static constexpr auto Fields() {
        using engine::Field;
        using T = Temp_SocialFriend;
        return ListFields(Field("friendGrid", &T::friendGrid), Field("numOfInvitesNec", &T::numOfInvitesNec),
                          Field("inviteButton", &T::inviteButton), Field("numOfInvitesLeft", &T::numOfInvitesLeft));
    }

protected:
    void Start() override;
    void Frame() override { CheckInvites(); }
};

/// The button beside it goes to another scene.
class Temp_LoadLevel : public engine::Component {
public:
    std::string levelToLoad;

    /// In place of the loaded scenes.
    void LoadLevel();

    static constexpr auto Fields() { return ListFields(engine::Field("levelToLoad", &Temp_LoadLevel::levelToLoad)); }

protected:
    void Start() override;
};

/// Shows a menu with its first tween and lets it go with its second.
class Temp_MenuNavigate : public engine::Component {
public:
    engine::Ref<engine::Object> tweenParent;
    std::vector<engine::Ref<engine::Tween>> tweens;
    // Either may be none.
    engine::Ref<engine::Button> inButton, outButton;

    void MenuIn();
    /// The menu stays active behind its tween; without one it is hidden at once.
    void MenuOut();
    void TurnOnMenu();
    void TurnOffMenu();

    static constexpr auto Fields() {
        using T = Temp_MenuNavigate;
        return ListFields(engine::Field("tweenParent", &T::tweenParent), engine::Field("inButton", &T::inButton),
                          engine::Field("outButton", &T::outButton));
    }

protected:
    void Start() override;

private:
    void Play(size_t tween);
};

/// The button beside it shows what is hidden, and hides what is shown.
class Temp_ToggleObjects : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> objectsToToggle;

    /// One below a hidden parent counts as hidden.
    void ToggleObj();

    static constexpr auto Fields() {
        return ListFields(engine::Field("objectsToToggle", &Temp_ToggleObjects::objectsToToggle));
    }

protected:
    void Start() override;
};

/// Brings one of several panels to the front, and what lies below it one higher. One that is a button comes by a tap.
class Temp_TogglePanelDepth : public engine::Component {
public:
    int frontPanelDepth = 0, backPanelDepth = 0;
    std::vector<engine::Ref<engine::Object>> panelsInGroup;
    engine::Ref<engine::Object> panelInFrontAtStart;

    void BringPanelToFront(const engine::Object& panel);

    static constexpr auto Fields() {
        using engine::Field;
        using T = Temp_TogglePanelDepth;
        return ListFields(Field("frontPanelDepth", &T::frontPanelDepth), Field("backPanelDepth", &T::backPanelDepth),
                          Field("panelsInGroup", &T::panelsInGroup),
                          Field("panelInFrontAtStart", &T::panelInFrontAtStart));
    }

protected:
    void Start() override;

private:
    void BringPressedToFront();
};

}  // namespace game
