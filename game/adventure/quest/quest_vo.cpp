/*
 * Settles which of a quest's two names is shown and describes the quest for messages. ResolveData
 * must run after the fields are read: title has no column and is empty until then.
 */
#include "game/adventure/quest/quest_vo.h"

#include "engine/core/log.h"

namespace game {

using engine::Log;

void QuestVO::ResolveData() {
    title = use_native_title ? title_native : title_foreign;
    if (title.empty()) {
        if (use_native_title)
            Log::Warning("Quest does not have a native name: {}", id());
        else
            Log::Warning("Goal does not have a foreign name: {}", id());
        title = use_native_title ? title_foreign : title_native;
    }
    if (!title.empty()) return;
    Log::Warning("Goal does not have any names set: {}", id());
    // The last resort, so title stays empty only if the id is empty too.
    title = id();
}

std::string QuestVO::ToString() const {
    return engine::Format("[Quest id={}, description = {}, onFinishActionsList = {}]", id(), description,
                          onFinishActionsList);
}

}  // namespace game
