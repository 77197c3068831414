#pragma once

#include <optional>

#include "game/core/console/log_vo.h"
#include "game/devtools/console/console_helper.h"
#include "game/devtools/console/log_text.h"

namespace game {

/// The developer's console: shows the application's log and runs what is typed as command lines. It stands beside its
/// `ConsoleHelper` and is seen while the key "debug.console.show" is true.
///
/// New records bring the text up to date; opening the console alone leaves it as it is.
///
/// While the input has the focus, the up and down keys go through the lines submitted before, and tab completes the
/// name of a command, or logs all that it may become.
class ConsoleView : public engine::Component {
public:
    /// Off, the text isn't shown.
    bool visible = false;
    /// For controls on the screen: each does once what its key does.
    bool upPressed = false, downPressed = false, tabPressed = false;

    void Submit();
    void ScrollUp() { Scroll(-1); }
    void ScrollDown() { Scroll(1); }
    void Close();

    static constexpr auto Fields() { return ListFields(engine::Field("visible", &ConsoleView::visible)); }

protected:
    void Start() override;
    void Frame() override;
    void LateFrame() override;

private:
    void OnLogChanged();
    void Rebuild();
    static void Add(const LogVO& record, std::string& history);
    void ShowHistory(const std::string& history);

    void FilterInput();
    void BrowseBack();
    void BrowseForward();
    void ShowPreviousCommand();
    void Complete();
    void Scroll(float steps);

    engine::Ref<ConsoleHelper> helper_;
    RebuildPace rebuild_;

    /// The oldest first.
    List<std::string> previousCommands_;
    /// Which of them the input shows, 0 for the latest; -1 when it shows none.
    int commandIndex_ = -1;
    /// What was typed before.
    std::string currentCommand_;
    /// What the last completion left in the input.
    std::optional<std::string> autoCompleteCommand_;
};

}  // namespace game
