#include "game/presentation/displays/exploring_view.h"

#include "game/core/store/globals.h"
#include "game/core/store/vars.h"

namespace game {

namespace {
constexpr std::string_view kExploring = "runtime.adv.ui.exploring";
constexpr std::string_view kIsFree = Vars::Adventure::UI::SHOW_GOAL_INDICATORS;
}  // namespace

void ExploringView::Start() {
    for (const std::string_view key : {kIsFree, CONVERSATION, PROMPTS})
        Globals::Instance().AddListener(key, engine::Bind<&ExploringView::Update>(this), false);
    Update();
}

void ExploringView::Destroyed() { Globals::Instance().Set(kExploring, false); }

void ExploringView::Update() {
    Globals& globals = Globals::Instance();
    globals.Set(kExploring,
                globals.Get<bool>(kIsFree) && !globals.Get<bool>(CONVERSATION) && globals.Get<int>(PROMPTS) <= 0);
}

}  // namespace game
