/*
 * Runs a script when a button is clicked or an event comes, and closes the menu above if asked to.
 * Start finds the script and what sets it off. Each click that is let through gets a shell of its
 * own, and the menu goes either right after the script is queued or when that shell reports its
 * end.
 */
#include "game/ui/input/command_view.h"

#include "engine/core/log.h"
#include "engine/widgets/button.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/expressions.h"
#include "game/ui/menus/base_menu_view.h"
#include "game/ui/menus/last_look.h"
#include "game/ui/util.h"

namespace game {

void CommandView::Start() {
    Util::InjectProvider(*this);
    if (command.empty()) command = Util::GetParameter("exec", Name());
    // A command that is set already, or found under exec, skips this and leaves closeOnClick as it
    // was.
    for (const char* closing : {"exech", "execf"}) {
        if (!command.empty()) break;
        command = Util::GetParameter(closing, Name());
        closeOnClick = true;
    }
    const auto run = engine::Bind<&CommandView::OnButtonClicked>(this);
    if (!event.empty())
        Dispatcher::Instance().AddListener(event, run);
    else if (engine::Button* button = Get<engine::Button>())
        button->onClick.Add(run);
    else
        engine::Log::Error("There is no button for the commands of \"{}\"", Name());
}

void CommandView::OnButtonClicked() {
    // The buttons of a menu stay in sight while it goes: a second tap would answer once more.
    const BaseMenuView* menu = closeOnClick ? object().GetAbove<BaseMenuView>() : nullptr;
    if (menu && !menu->Showing()) return;
    // It goes once its commands are done.
    const bool isWaiting = closeOnClick && waitForCommandBeforeClose;
    // The menu still shows while it waits, so the check above lets a second click through; this
    // one stops it.
    if (isWaiting && shell_ && shell_->HasWork()) return;
    const std::string script = Expressions::Instance().Evaluate(command, dataProvider.get());
    shell_ = Shell::New();
    // Listens before the script is queued, so that the end of one that is done at once isn't
    // missed.
    if (isWaiting)
        shell_->GoodDispatcher.AddListener(Shell::FINISHED, engine::Bind<&CommandView::CloseMenu>(this));
    if (menu && menu->CloseOnExit && !waitForCommandBeforeClose) LastLook::Keep(menu->object());
    shell_->Queue(script);
    if (closeOnClick && !isWaiting) CloseMenu();
}

void CommandView::CloseMenu() {
    if (shell_) shell_->GoodDispatcher.RemoveListener(Shell::FINISHED, engine::Bind<&CommandView::CloseMenu>(this));
    // The script may have destroyed this component before the shell reports its end.
    if (!IsAlive()) return;
    BaseMenuView* menu = object().GetAbove<BaseMenuView>();
    if (!menu) return;
    if (menu->CloseOnExit)
        menu->Close();
    else
        menu->Hide();
}

}  // namespace game
