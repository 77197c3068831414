#include "game/services/messaging_service.h"

#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "engine/vendor/push_messages.h"
#include "game/content/language_service.h"
#include "game/core/globals.h"

namespace game {

MessagingService& MessagingService::Instance() { return engine::Single<MessagingService>(); }

std::string MessagingService::GetMessagingToken(bool requestTokenIfMissing) {
    const auto token = Globals::Instance().Get<std::string>("env.messaging.token");
    if (token.empty() && requestTokenIfMissing) engine::PushMessages::Instance().RequestPermission().Drop();
    return token;
}

void MessagingService::SubscribeToTopic(MessagingTopics topic, bool exclusive) {
    auto& messages = engine::PushMessages::Instance();
    const std::string name(engine::EnumInfoOf<MessagingTopics>().NameOf(int64_t(topic)));
    std::string_view base = name;
    if (base.starts_with("NOT_")) base.remove_prefix(4);
    if (exclusive)
        for (const char* prefix : {"", "NOT_", "UN_"})
            if (const std::string opposite = prefix + std::string(base); opposite != name)
                messages.Unsubscribe(opposite).Drop();
    messages.Subscribe(name).Drop();
}

void MessagingService::SubscribeToLanguage() {
    auto& messages = engine::PushMessages::Instance();
    const LanguageService& languages = LanguageService::Instance();
    for (const std::string& id : languages.GetLanguages()) messages.Unsubscribe("language_" + id).Drop();
    messages.Subscribe("language_" + engine::text::Lower(languages.language())).Drop();
}

}  // namespace game
