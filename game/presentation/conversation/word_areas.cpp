#include "game/presentation/conversation/word_areas.h"

#include "engine/widgets/panel.h"

namespace game {

using engine::Layout;
using engine::Ref;
using engine::Widget;

void WordAreas::Start() {
    for (const Ref<Layout>& words : {upperWords, lowerWords})
        if (words) words->onReposition.Add(engine::Bind<&WordAreas::Share>(this));
}

// The room changes with the question above it.
void WordAreas::LateFrame() { Share(); }

int WordAreas::NeededBy(const Ref<Layout>& words) const {
    if (!words) return 0;
    float lowest = 0;
    for (const engine::Object* word : words->Sorted())
        if (const auto rect = engine::WidgetBounds(*word, words->object())) lowest = std::min(lowest, rect->y);
    return int(-lowest) + edge;
}

void WordAreas::Share() {
    const Widget* room = Get<Widget>();
    if (!room || !upper || !lower) return;
    const int height = room->Height() - gap;
    const int lowerHeight = std::clamp(NeededBy(lowerWords), lowerLeast, std::max(height - upperLeast, lowerLeast));
    const int rest = std::max(height - lowerHeight, upperLeast);
    upper->SetHeight(upperFills ? rest : std::min(std::max(NeededBy(upperWords), upperWanted), rest));
    lower->SetHeight(lowerHeight);
}

}  // namespace game
