/*
 * Passes numbers set under `variable` to the TallyCounter on the same object, if there is one.
 */
#include "game/devtools/sample_tally.h"

#include "game/core/store/globals.h"

namespace game {

void SampleTally::Start() { Globals::Instance().AddListener(variable, engine::Bind<&SampleTally::Listener>(this)); }

void SampleTally::Listener(int number) {
    if (auto* counter = Get<TallyCounter>()) counter->setValue = number;
}

}  // namespace game
