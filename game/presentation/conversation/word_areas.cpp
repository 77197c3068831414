/*
 * Divides a room's height between an upper and a lower area of words, and shrinks the words when
 * they do not fit. LateFrame calls Share when the height changes or a new cloud appears, and each
 * cloud calls it after its own layout. Share picks the scale first, since the heights that both
 * areas need depend on it.
 */
#include "game/presentation/conversation/word_areas.h"

namespace game {

using engine::Widget;

void WordAreas::LateFrame() {
    // The room changes with the question above it, and each question has its own categories.
    const Widget* room = Get<Widget>();
    const int height = room ? room->Height() : 0;
    bool isNew = std::exchange(height_, height) != height;
    const auto share = engine::Bind<&WordAreas::Share>(this);
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        // Each cloud gets the callback only once, however often this runs.
        if (words->onReposition.Has(share)) continue;
        words->onReposition.Add(share);
        isNew = true;
    }
    if (isNew) Share();
}

int WordAreas::NeededBy(const UIWordCloud& words, float scale) const {
    return int(std::ceil(words.HeightAt(scale))) + edge;
}

// Without a single upper cloud, the highest one below upper decides, with the head added.
int WordAreas::UpperNeeds(float scale) const {
    if (upperWords) return NeededBy(*upperWords, scale);
    int most = 0;
    for (const UIWordCloud* words : upper->object().GetAllBelow<UIWordCloud>())
        most = std::max(most, NeededBy(*words, scale));
    return upperHead + most;
}

int WordAreas::LowerNeeds(float scale) const { return lowerWords ? NeededBy(*lowerWords, scale) : 0; }

float WordAreas::ScaleFor(int height) const {
    constexpr float kStep = 0.1f;
    // Tries 1, 0.9 and so on, and takes the first scale that fits. The least scale is used even if
    // the words are still too high.
    for (float scale = 1; scale > leastScale; scale -= kStep)
        if (std::max(UpperNeeds(scale), upperLeast) + LowerNeeds(scale) <= height) return scale;
    return leastScale;
}

void WordAreas::Scale(float scale) {
    if (scale == 1 && scale_ == 1) return;
    scale_ = scale;
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        // Without this, every layout would ask for another one, since a cloud's layout calls Share
        // again.
        if (words->object().LocalScale().x == scale) continue;
        words->object().SetLocalScale({scale, scale, 1});
        words->RepositionSoon();
    }
}

void WordAreas::Share() {
    const Widget* room = Get<Widget>();
    if (!room || !upper || !lower) return;
    const int height = room->Height() - gap;
    const float scale = ScaleFor(height);
    Scale(scale);
    // The lower area gets what it needs, as long as the upper one keeps its least height. With 600
    // to share, an upper least of 200 and a need of 450, it gets 400. The inner max keeps the
    // limits in order when the room is too small for both.
    const int lowerHeight = std::clamp(LowerNeeds(scale), lowerLeast, std::max(height - upperLeast, lowerLeast));
    const int rest = std::max(height - lowerHeight, upperLeast);
    upper->SetHeight(upperFills ? rest : std::min(std::max(UpperNeeds(scale), upperWanted), rest));
    lower->SetHeight(lowerHeight);
}

}  // namespace game
