/*
 * Keeps a rolling counter in step with the size of the stored word dictionary. Start shows the
 * whole size; after that each increment event raises the count by one, and a check event sets it
 * right if the two still differ.
 */
#include "game/presentation/displays/words/word_counter_view.h"

#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/progress.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {
int CountWords() {
    const auto words = Globals::Instance().Get<Dictionary<std::string, int>>(Progress::Words::dict);
    return int(words->size());
}
}  // namespace

void WordCounterView::Start() {
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(AdvEvent::INCREMENT_WORD_METER, Bind<&WordCounterView::IncrementTally>(this));
    events.AddListener(AdvEvent::CHECK_WORD_METER, Bind<&WordCounterView::OnFixScore>(this));
    SetScore(CountWords());
}

void WordCounterView::Enabled() {
    // The strips stood still while it was off.
    if (currentCount > 0) SetScore(currentCount);
}

void WordCounterView::SetScore(int count) {
    // The count is kept only when Roll accepts it, so after a refusal the next increment starts
    // from the old number.
    if (Roll(count)) currentCount = count;
}

void WordCounterView::IncrementTally() {
    // With 12 words stored and 11 shown, one event gives 12 and a second changes nothing.
    if (CountWords() > currentCount) SetScore(currentCount + 1);
}

void WordCounterView::OnFixScore() { SetTallyToNumber(CountWords()); }

void WordCounterView::SetTallyToNumber(int count) {
    if (count == currentCount) return;
    Log::Warning("This shouldn't happen!");
    SetScore(count);
}

}  // namespace game
