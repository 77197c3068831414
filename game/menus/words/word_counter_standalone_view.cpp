/*
 * Shows how many different families the stored dictionary holds, not the sum of their counts. The
 * listener follows changes, and enabling the view reads the current value.
 */
#include "game/menus/words/word_counter_standalone_view.h"

#include "game/core/store/globals.h"
#include "game/learning/activities/progress.h"

namespace game {

void WordCounterStandaloneView::Start() {
    Globals::Instance().AddListener(Progress::Words::dict,
                                    engine::Bind<&WordCounterStandaloneView::SetTallyToNumber>(this));
}

void WordCounterStandaloneView::Enabled() {
    SetTallyToNumber(Globals::Instance().Get<Dictionary<std::string, int>>(Progress::Words::dict));
}

}  // namespace game
