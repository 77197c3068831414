/*
 * Small, independent components that tie buttons to simple actions: ticking friends, loading a
 * level, moving a menu in and out, toggling objects and bringing a panel to the front. Most of
 * them connect their buttons in Start through Wire, and the objects they work on are optional, so
 * an empty reference mostly means that nothing happens.
 */
#include "game/devtools/scaffolding/temp_views.h"

#include <algorithm>

#include "engine/scene/world.h"
#include "engine/widgets/panel.h"

namespace game {

namespace {
constexpr std::string_view kCheckMark = "ChkMark";

// Accepts null, so callers can pass on the result of Get unchecked.
void Wire(engine::Button* button, engine::Callback<void()> onClick) {
    if (button) button->onClick.AddOnce(std::move(onClick));
}
}  // namespace

void Temp_SocialFriend::Start() {
    if (numOfInvitesNec > 0) ToggleSelectAll();
}

// Counts the entries that have an active check mark directly below them; an entry counts once,
// however many marks it has.
void Temp_SocialFriend::CheckInvites() {
    if (!friendGrid) return;
    totInvites = int(std::ranges::count_if(friendGrid->Children(), [](const engine::Object* entry) {
        return std::ranges::any_of(entry->Children(), [](const engine::Object* child) {
            return child->Name() == kCheckMark && child->IsActive();
        });
    }));
    // `isActive` remembers the last result, so the button is touched only when the answer changes.
    if (const bool isEnough = totInvites >= numOfInvitesNec; isEnough != isActive) {
        isActive = isEnough;
        if (auto* button = inviteButton ? inviteButton->Get<engine::Button>() : nullptr) button->SetEnabled(isEnough);
    }
    // Stops at zero: with 5 needed and 7 ticked it shows 0, not -2.
    if (numOfInvitesLeft) numOfInvitesLeft->SetText(std::to_string(std::max(numOfInvitesNec - totInvites, 0)));
}

// Gives all marks the same new state instead of flipping each one, so a mixed selection becomes
// uniform. It doesn't count again; that is left to CheckInvites.
void Temp_SocialFriend::ToggleSelectAll() {
    selectAll = !selectAll;
    if (!friendGrid) return;
    for (const engine::Object* entry : friendGrid->Children())
        if (engine::Object* mark = entry->Child(kCheckMark)) mark->SetActive(selectAll);
}

void Temp_LoadLevel::Start() { Wire(Get<engine::Button>(), engine::Bind<&Temp_LoadLevel::LoadLevel>(this)); }

void Temp_LoadLevel::LoadLevel() {
    if (!levelToLoad.empty()) engine::World::Instance().LoadSingle(levelToLoad).Drop();
}

void Temp_MenuNavigate::Start() {
    Wire(inButton.Get(), engine::Bind<&Temp_MenuNavigate::MenuIn>(this));
    Wire(outButton.Get(), engine::Bind<&Temp_MenuNavigate::MenuOut>(this));
    if (!tweenParent) return;
    tweens.clear();
    // The order found here decides the roles: the first tween brings the menu in, the second takes
    // it out. They are disabled so that they wait for Play.
    for (engine::Tween* tween : tweenParent->GetAll<engine::Tween>()) {
        tween->SetEnabled(false);
        tweens.emplace_back(tween);
    }
}

// `tween` must be below the size of the list, which both callers check. Going back to the
// beginning first lets it run again on each press.
void Temp_MenuNavigate::Play(size_t tween) {
    if (!tweens[tween]) return;
    tweens[tween]->ResetToBeginning();
    tweens[tween]->PlayForward();
}

void Temp_MenuNavigate::MenuIn() {
    // The object is made active before its tween starts.
    TurnOnMenu();
    if (!tweens.empty()) Play(0);
}

void Temp_MenuNavigate::MenuOut() {
    // Without a second tween there is nothing to play on the way out, so the menu is hidden at
    // once. Otherwise the tween runs and the object stays active.
    if (tweens.size() < 2)
        TurnOffMenu();
    else
        Play(1);
}

void Temp_MenuNavigate::TurnOnMenu() {
    if (tweenParent) tweenParent->SetActive(true);
}
void Temp_MenuNavigate::TurnOffMenu() {
    if (tweenParent) tweenParent->SetActive(false);
}

void Temp_ToggleObjects::Start() { Wire(Get<engine::Button>(), engine::Bind<&Temp_ToggleObjects::ToggleObj>(this)); }

void Temp_ToggleObjects::ToggleObj() {
    // Each object flips by itself, so a group with some on and some off swaps them.
    for (const auto& object : objectsToToggle)
        if (object) object->SetActive(!object->IsActive());
}

void Temp_TogglePanelDepth::Start() {
    for (const auto& panel : panelsInGroup)
        if (panel)
            Wire(panel->Get<engine::Button>(), engine::Bind<&Temp_TogglePanelDepth::BringPressedToFront>(this));
    if (panelInFrontAtStart) BringPanelToFront(*panelInFrontAtStart);
}

void Temp_TogglePanelDepth::BringPressedToFront() {
    // The callback gets no argument, so the pressed button has to be asked for.
    if (const engine::Button* pressed = engine::Button::Current()) BringPanelToFront(pressed->object());
}

// With a front depth of 10 and a back depth of 0, the chosen panel is drawn at 10, panels nested
// in it at 11, and everything in the other groups at 0. An object outside `panelsInGroup` would
// send them all to the back.
void Temp_TogglePanelDepth::BringPanelToFront(const engine::Object& panel) {
    for (const auto& object : panelsInGroup) {
        if (!object) continue;
        const bool isFront = object.Get() == &panel;
        for (engine::Panel* drawn : object->GetAllBelow<engine::Panel>(true)) {
            const int above = &drawn->object() == object.Get() ? 0 : 1;
            drawn->SetDepth(isFront ? frontPanelDepth + above : backPanelDepth);
        }
    }
}

}  // namespace game
