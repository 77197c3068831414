/*
 * Draws the log into a label and turns typed lines into shell commands. Start() gets the
 * ConsoleHelper and hooks up the widgets, the commands "list" and "echo", and the log's change
 * event. A change only marks the text as due; LateFrame() then builds it anew from the records,
 * colours each by its level and cuts it to the size in EnvModel. Submit() hands lines to
 * ShellExecuter, while Frame() serves browsing and completion, which rely on its check that the
 * helper and the input exist.
 */
#include "game/devtools/console/console_view.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/device/input.h"
#include "game/core/console/console_service.h"
#include "game/core/console/qrt_log.h"
#include "game/core/console/shell_executer.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/loader/loader_model.h"

namespace game {

using engine::Bind;
using engine::Key;
using engine::Log;

namespace {

std::string_view ColorOf(LogVO::ErrorLevel level) {
    switch (level) {
        case LogVO::ErrorLevel::WARNING:
            return "[CCCC00]";
        case LogVO::ErrorLevel::ERROR:
            return "[CC0000]";
        default:
            return "[FFFFFF]";
    }
}

void ListCommands() { Log::Info("Available Commands:\n{}", ConsoleService::Instance().List()); }

// The command's own name is words[0], so only the first word after it is logged; without one
// nothing is.
void Echo(const std::vector<std::string>& words) {
    if (words.size() > 1) Log::Info("{}", words[1]);
}

/// As far as all names go on alike behind a text that they begin with.
std::string CommonBeginning(const std::vector<std::string>& names, size_t length) {
    // Needs at least one name, and all must agree on the first length characters already. For
    // "load_a" and "load_b" with length 2 the loop stops at 5 and gives "load_".
    const std::string& first = names.front();
    while (std::ranges::all_of(names, [&](const std::string& name) {
        return name.size() > length && first.size() > length && name[length] == first[length];
    }))
        ++length;
    return first.substr(0, length);
}

}  // namespace

void ConsoleView::Start() {
    helper_ = Get<ConsoleHelper>();
    if (!helper_) return Log::Error("{} has no ConsoleHelper", Name());
    const auto click = [](const engine::Ref<engine::Button>& button, engine::Callback<void()> operation) {
        if (button) button->onClick.AddOnce(std::move(operation));
    };
    if (engine::InputField* input = helper_->commandInput.Get()) {
        input->onSubmit.Add(Bind<&ConsoleView::Submit>(this));
        input->onChange.Add(Bind<&ConsoleView::FilterInput>(this));
    }
    click(helper_->submitButton, Bind<&ConsoleView::Submit>(this));
    click(helper_->scrollupButton, Bind<&ConsoleView::ScrollUp>(this));
    click(helper_->scrolldownButton, Bind<&ConsoleView::ScrollDown>(this));
    click(helper_->closeButton, Bind<&ConsoleView::Close>(this));

    ConsoleService::Instance().Register("list", Bind<&ListCommands>());
    ConsoleService::Instance().Register("echo", Bind<&Echo>());
    Dispatcher::Instance().AddListener(QRTLogEvents::MODEL_LOG_CHANGED, Bind<&ConsoleView::OnLogChanged>(this));
    // Brings in records from before the listener was added, if the console is shown already.
    OnLogChanged();
}

// The log

void ConsoleView::OnLogChanged() {
    // Changes are dropped while the console is closed, which saves the work of building a text
    // that nobody sees.
    if (LoaderModel::Instance().showConsole()) rebuild_.Want();
}

void ConsoleView::LateFrame() {
    if (rebuild_.IsDue()) Rebuild();
}

void ConsoleView::Rebuild() {
    std::string history;
    for (const LogVO& record : QRTLog::Instance().getLogs()) Add(record, history);
    ShowHistory(history);
}

void ConsoleView::Add(const LogVO& record, std::string& history) {
    if (!history.empty()) history += '\n';
    const std::string& message = record.message;
    // Line ends behind a message are cut, since the next record adds its own feed. "ok\r\n" keeps
    // 2 characters; for a message of nothing but line ends npos + 1 is 0, and only the colour is
    // added.
    history.append(ColorOf(record.errorLevel)).append(message, 0, message.find_last_not_of("\r\n") + 1);
}

void ConsoleView::ShowHistory(const std::string& history) {
    if (!visible || !helper_) return;
    if (helper_->historyLabel) helper_->historyLabel->SetText(LastLines(history, EnvModel::Instance().maxLogSize));
    if (helper_->historyScrollview) helper_->historyScrollview->ResetPosition();
}

void ConsoleView::Scroll(float steps) {
    constexpr float kPartOfView = 0.333f;
    if (!helper_ || !helper_->scrollbar || !helper_->historyPanel || !helper_->historyLabel) return;
    // A click moves by a third of the visible share of the text: a panel 300 high over a label
    // 1200 high gives 0.25 * 0.333, about 0.083 of the bar's value.
    const float step = helper_->historyPanel->LocalRect().height / float(helper_->historyLabel->Height()) * kPartOfView;
    helper_->scrollbar->SetValue(helper_->scrollbar->Value() + steps * step);
}

void ConsoleView::Close() { LoaderModel::Instance().CloseConsole(); }

// The input

void ConsoleView::Submit() {
    // A command may end the scene.
    const engine::Ref<engine::InputField> input = helper_ ? helper_->commandInput : nullptr;
    if (!input) return;
    const std::string line = input->Text();
    // An empty line isn't remembered, yet it is executed like the others.
    if (!line.empty()) previousCommands_.push_back(line);
    commandIndex_ = -1;
    // Past this call only the local reference is used, no member of the view, as the view may be
    // gone by then.
    ShellExecuter::Instance().Execute(line);
    if (input) input->SetText("");
}

/// The key that opens and closes the console types a character too.
void ConsoleView::FilterInput() {
    // Needs no check, since Start() adds this callback only where the input exists.
    engine::InputField& input = *helper_->commandInput;
    const std::string text = input.Text();
    if (text.ends_with('`') || text.ends_with('~')) input.SetText(text.substr(0, text.size() - 1));
}

void ConsoleView::Frame() {
    if (!helper_ || !helper_->commandInput || !helper_->commandInput->IsFocused()) return;
    const auto isAsked = [](Key key, bool& pressed) {
        // Clears the flag while reading it, so that one press on the screen acts once; a flag and
        // its key in the same frame count as one.
        return std::exchange(pressed, false) || engine::Input::Instance().WentDown(key);
    };
    if (isAsked(Key::Up, upPressed)) BrowseBack();
    if (isAsked(Key::Down, downPressed)) BrowseForward();
    if (isAsked(Key::Tab, tabPressed)) Complete();
}

void ConsoleView::BrowseBack() {
    if (previousCommands_.empty()) return;
    // Only the step away from the typed text saves it; further steps would save an old command in
    // its place.
    if (commandIndex_ == -1) currentCommand_ = helper_->commandInput->Text();
    // Stops at the oldest line: with three lines the index goes 0, 1, 2 and stays at 2.
    commandIndex_ = std::min(commandIndex_ + 1, int(previousCommands_.size()) - 1);
    ShowPreviousCommand();
}

void ConsoleView::BrowseForward() {
    if (commandIndex_ == -1) return;
    if (--commandIndex_ == -1)
        helper_->commandInput->SetText(currentCommand_);
    else
        ShowPreviousCommand();
}

void ConsoleView::ShowPreviousCommand() {
    // The list has the oldest first but the index counts from the latest: of three lines, index 0
    // shows element 2 and index 2 shows element 0.
    helper_->commandInput->SetText(previousCommands_[previousCommands_.size() - 1 - size_t(commandIndex_)]);
}

void ConsoleView::Complete() {
    engine::InputField& input = *helper_->commandInput;
    const std::string typed = input.Text();
    std::vector<std::string> names = ConsoleService::Instance().AvailableCommands();
    // Nothing typed is a beginning of every name, so tab in an empty input lists them all.
    std::erase_if(names, [&](const std::string& name) { return !name.starts_with(typed); });
    if (names.size() == 1) {
        input.SetText(names.front());
    } else if (names.size() > 1 && typed != autoCompleteCommand_) {
        input.SetText(CommonBeginning(names, typed.size()));
        std::string all;
        for (const std::string& name : names) all.append("\n").append(name);
        Log::Info("{}", all);
    }
    // A second tab on unchanged text finds it equal to this and doesn't log the names again. The
    // optional is empty at first, so that even an empty input counts as new then.
    autoCompleteCommand_ = input.Text();
}

}  // namespace game
