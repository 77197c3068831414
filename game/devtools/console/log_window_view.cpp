/*
 * Shows those log records whose level is switched on. New records, changed toggles and a change of
 * visibility all end in OnLogChanged(), which asks for a rebuild only while the window is shown;
 * LateFrame() carries it out at the pace of RebuildPace. Without a helper Start() adds no
 * listeners, so no rebuild is ever wanted and Rebuild() may use the helper unchecked.
 */
#include "game/devtools/console/log_window_view.h"

#include <utility>

#include "engine/core/log.h"
#include "game/core/console/qrt_log.h"
#include "game/core/env_model.h"
#include "game/core/events/dispatcher.h"
#include "game/loader/loader_model.h"

namespace game {

using engine::Bind;

void LogWindowView::Start() {
    logWindowHelper_ = Get<LogWindowHelper>();
    if (!logWindowHelper_) return engine::Log::Error("{} has no LogWindowHelper", Name());
    for (const auto& toggle : {logWindowHelper_->info, logWindowHelper_->warning, logWindowHelper_->error})
        if (toggle) toggle->onChange.Add(Bind<&LogWindowView::OnLogChanged>(this));
    Dispatcher& dispatcher = Dispatcher::Instance();
    dispatcher.AddListener(QRTLogEvents::MODEL_LOG_CHANGED, Bind<&LogWindowView::OnLogChanged>(this));
    dispatcher.AddListener(LoaderModelEvents::MODEL_LOG_WINDOW_VISIBILITY_CHANGE,
                           Bind<&LogWindowView::OnVisibilityChanged>(this));
    // Takes over the present state, since the event tells only of later changes.
    OnVisibilityChanged();
}

void LogWindowView::OnVisibilityChanged() {
    const bool isVisible = LoaderModel::Instance().showLogWindow();
    // Switches the children and not its own object, so that the view itself isn't turned off with
    // them.
    for (engine::Object* child : object().Children()) child->SetActive(isVisible);
    OnLogChanged();
}

void LogWindowView::OnLogChanged() {
    if (LoaderModel::Instance().showLogWindow()) rebuild_.Want();
}

void LogWindowView::LateFrame() {
    if (rebuild_.IsDue()) Rebuild();
}

void LogWindowView::Rebuild() {
    std::string text;
    for (const LogVO& record : QRTLog::Instance().getLogs()) Add(record, text);
    if (logWindowHelper_->label)
        logWindowHelper_->label->SetText(LastLines(text, EnvModel::Instance().maxLogSize));
    if (logWindowHelper_->scrollView) logWindowHelper_->scrollView->ResetPosition();
}

void LogWindowView::Add(const LogVO& record, std::string& text) const {
    const auto [toggle, color] = [&] -> std::pair<const engine::Toggle*, std::string_view> {
        switch (record.errorLevel) {
            case LogVO::ErrorLevel::WARNING:
                return {logWindowHelper_->warning.Get(), "[0000CC]"};
            case LogVO::ErrorLevel::ERROR:
                return {logWindowHelper_->error.Get(), "[CC0000]"};
            default:
                return {logWindowHelper_->info.Get(), "[000000]"};
        }
    }();
    // A level without a toggle is always shown.
    if (toggle && !toggle->IsSet()) return;
    text.append(color).append(record.message);
    // Ends each message with exactly one added feed where it has none; LastLines() copes with the
    // feed at the very end.
    if (!record.message.empty() && !record.message.ends_with('\n')) text += '\n';
}

}  // namespace game
