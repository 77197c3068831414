#include "game/menus/words/word_counter_standalone_view.h"

#include "engine/core/log.h"
#include "game/core/globals.h"
#include "game/learning/progress.h"

namespace game {

void WordCounterStandaloneView::Start() {
    Globals::Instance().AddListener(Progress::Words::dict,
                                    engine::Bind<&WordCounterStandaloneView::SetTallyToNumber>(this));
}

void WordCounterStandaloneView::Enabled() {
    SetTallyToNumber(Globals::Instance().Get<Dictionary<std::string, int>>(Progress::Words::dict));
}

void WordCounterStandaloneView::SetScore(int count) {
    const std::array digits{onesCounter, tensCounter, hundredsCounter, thousandsCounter};
    for (const auto& digit : digits)
        if (!digit) return engine::Log::Error("TallyCounter missing assignments!");
    int rest = count;
    for (const auto& digit : digits) {
        digit->SetToPosition(rest % 10);
        rest /= 10;
        if (rest == 0) break;
    }
}

}  // namespace game
