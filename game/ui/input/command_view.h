#pragma once

#include "engine/scene/object.h"
#include "game/core/console/shell.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Makes the button on its object run a script of commands, and may close the button's menu. Without a script of its
/// own it takes that of the object's name: "Terms?exec=terms_of_use", or exech or execf, which close the menu. Set
/// `command` before it starts.
class CommandView : public engine::Component, public IDataListener {
public:
    /// May hold text expressions, which are evaluated at each click.
    std::string command;
    /// Where it is named, its event runs the script, and no button does.
    std::string event;
    /// The first click counts: while the menu goes, others are ignored.
    bool closeOnClick = false;
    /// Close only when the last command is done.
    bool waitForCommandBeforeClose = false;

    void OnButtonClicked();
    /// Closes the nearest menu above when that is a popup, else hides it.
    void CloseMenu();

    static constexpr auto Fields() {
        return ListFields(engine::Field("command", &CommandView::command), engine::Field("event", &CommandView::event),
                          engine::Field("closeOnClick", &CommandView::closeOnClick),
                          engine::Field("waitForCommandBeforeClose", &CommandView::waitForCommandBeforeClose));
    }

protected:
    void Start() override;

private:
    /// Of the last click.
    std::shared_ptr<Shell> shell_;
};

}  // namespace game
