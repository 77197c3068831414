#include "game/menus/manager_model.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/text/text.h"
#include "game/core/i_analytics_service.h"
#include "game/core/provided.h"
#include "game/learning/game_config_model.h"
#include "game/ui/util.h"

namespace game {

ManagerModel& ManagerModel::Instance() { return engine::Single<ManagerModel>(); }

void ManagerModel::SetGender(bool isMale) {
    GameConfigModel::Instance().SetIsMale(isMale);
    Provided<IAnalyticsService>::Instance().LogEvent("SETTINGS", "CHANGE", "gender", isMale,
                                                     {{"gender", isMale ? "m" : "f"}});
}

void ManagerModel::PlayIntro() {
    Globals& globals = Globals::Instance();
    if (!globals.Get<bool>("env.playIntro")) return;
    const std::string language = engine::text::Lower(GameConfigModel::Instance().nativeLanguage());
    if (std::ranges::none_of(std::array{"spanish", "portuguese", "english"}, [&](auto id) { return language == id; }))
        return;
    Provided<IAnalyticsService>::Instance().LogScreen("Intro Video");
    Util::PlayVideo("videos/intro.mp4");
    globals.Set(Prefs::introWatched, true);
}

}  // namespace game
