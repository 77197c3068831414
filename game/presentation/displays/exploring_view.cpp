/*
 * Keeps one flag in the store that turns false at once when a talk begins, and true only after the
 * player has been free for longer than LONGEST_PAUSE. Update does the first when a watched key
 * changes, Frame counts the time for the second, and both go by IsFree.
 */
#include "game/presentation/displays/exploring_view.h"

#include "engine/core/clock.h"
#include "game/core/store/globals.h"
#include "game/core/store/vars.h"

namespace game {

namespace {

constexpr std::string_view kExploring = "runtime.adv.ui.exploring";
constexpr std::string_view kIsFree = Vars::Adventure::UI::SHOW_GOAL_INDICATORS;

bool IsFree() { return Globals::Instance().Get<bool>(kIsFree) && !ExploringView::IsTalkOn(); }

}  // namespace

bool ExploringView::IsTalkOn() {
    Globals& globals = Globals::Instance();
    return globals.Get<bool>(CONVERSATION) || globals.Get<int>(PROMPTS) > 0;
}

void ExploringView::Start() {
    for (const std::string_view key : {kIsFree, CONVERSATION, PROMPTS})
        Globals::Instance().AddListener(key, engine::Bind<&ExploringView::Update>(this), false);
    Globals::Instance().Set(kExploring, IsFree());
}

void ExploringView::Destroyed() { Globals::Instance().Set(kExploring, false); }

void ExploringView::Update() {
    if (IsFree()) return;
    // Starts the count again, so that short pauses between pages don't add up.
    freeFor_ = 0;
    Globals::Instance().Set(kExploring, false);
}

void ExploringView::Frame() {
    // Once past the limit the count stands still and the flag isn't written again each frame. With
    // frames of 0.06 seconds it turns true in the fourth, at 0.24.
    if (freeFor_ > LONGEST_PAUSE || !IsFree()) return;
    freeFor_ += engine::Clock::Instance().Frame();
    if (freeFor_ > LONGEST_PAUSE) Globals::Instance().Set(kExploring, true);
}

}  // namespace game
