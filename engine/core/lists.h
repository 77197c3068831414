#pragma once

#include <algorithm>

namespace engine {

/// Takes one thing out of a list that holds it once, if it is there. Quick for the first ones of a list, since many
/// things that go together mostly go in the order in which they came.
template <class List, class T>
void TakeOut(List& list, const T& thing) {
    const auto place = std::ranges::find(list, thing);
    if (place != list.end()) list.erase(place);
}

}  // namespace engine
