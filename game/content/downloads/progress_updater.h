#pragma once

#include <functional>

#include "engine/net/web.h"
#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Tells a receiver how far a request has come, from 0 to 1.
struct WebRequestProgressNotifier {
    engine::WebRequest request;
    std::function<void(float)> progress;

    /// Whether the request is done.
    bool NotifyProgress() const;
};

/// Keeps the receivers of running requests informed, once a frame. One that fails hears no more.
class ProgressUpdater : public engine::Component {
public:
    static ProgressUpdater& Instance();

    /// Tells the receiver at once, too.
    void AddItem(WebRequestProgressNotifier notifier);

protected:
    void Frame() override;

private:
    static inline engine::Ref<ProgressUpdater> instance_;
    List<WebRequestProgressNotifier> items_;
};

struct AwaitExtensions {
    /// To wait for a request and hear of its progress meanwhile:
    ///
    ///     co_await AwaitExtensions::ConfigureAwait(Web::Instance().Get(address), [](float part) { … });
    static engine::WebRequest ConfigureAwait(engine::WebRequest request, std::function<void(float)> progress);
};

}  // namespace game
