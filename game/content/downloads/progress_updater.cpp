/*
 * Polls running web requests once a frame and passes on how far they are. ConfigureAwait gives a
 * request and its receiver to AddItem, which reports at once and keeps the pair only if the
 * request is unfinished; Frame reports again until it is done.
 */
#include "game/content/downloads/progress_updater.h"

namespace game {

bool WebRequestProgressNotifier::NotifyProgress() const {
    const bool isDone = request.IsDone();
    const int64_t total = request.BytesTotal().value_or(0);
    // 50 of 200 bytes give 0.25. With an unknown total it stays 0 until the request is done.
    progress(isDone ? 1.0f : total > 0 ? float(double(request.BytesSoFar()) / double(total)) : 0.0f);
    return isDone;
}

ProgressUpdater& ProgressUpdater::Instance() {
    if (!instance_) {
        engine::Object& object = engine::Object::New("ProgressUpdater");
        object.KeepAcrossScenes();
        instance_ = &object.Add<ProgressUpdater>();
    }
    return *instance_;
}

void ProgressUpdater::AddItem(WebRequestProgressNotifier notifier) {
    if (!notifier.NotifyProgress()) items_.push_back(std::move(notifier));
}

void ProgressUpdater::Frame() {
    // A receiver may add one meanwhile.
    const auto isDone = [](const WebRequestProgressNotifier& notifier) {
        // Stays true when the receiver throws, so that erase_if drops it.
        bool done = true;
        engine::Guarded("a receiver of progress", [&] { done = notifier.NotifyProgress(); });
        return done;
    };
    List<WebRequestProgressNotifier> items = std::exchange(items_, {});
    std::erase_if(items, isDone);
    // By now items_ holds what receivers added meanwhile; the older ones go back in front.
    items_.insert(items_.begin(), items.begin(), items.end());
}

engine::WebRequest AwaitExtensions::ConfigureAwait(engine::WebRequest request, std::function<void(float)> progress) {
    ProgressUpdater::Instance().AddItem({request, std::move(progress)});
    return request;
}

}  // namespace game
