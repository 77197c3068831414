#pragma once

#include "game/ui/texts/tally_counter.h"

namespace game {

/// Rolls the counter beside it to the number of a key, for scenes that show what it does.
class SampleTally : public engine::Component {
public:
    std::string variable;

    static constexpr auto Fields() { return ListFields(engine::Field("variable", &SampleTally::variable)); }

protected:
    void Start() override;

private:
    void Listener(int number);
};

}  // namespace game
