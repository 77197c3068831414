#include "game/presentation/conversation/questions/word_areas.h"

namespace game {

using engine::Widget;

void WordAreas::LateFrame() {
    // The room changes with the question above it, and each question has its own categories.
    const Widget* room = Get<Widget>();
    const int height = room ? room->Height() : 0, width = room ? room->Width() : 0;
    bool isNew = std::exchange(height_, height) != height;
    const bool isWider = std::exchange(width_, width) != width;
    const auto share = engine::Bind<&WordAreas::Share>(this);
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        if (isWider) words->RepositionSoon();
        if (words->onReposition.Has(share)) continue;
        words->onReposition.Add(share);
        isNew = true;
    }
    if (isNew) Share();
}

void WordAreas::SetGroups(std::vector<std::vector<engine::Ref<engine::Object>>> groups) {
    groups_ = std::move(groups);
    height_ = 0;
}

int WordAreas::UpperNeeds(float scale) const {
    // All the words below may come up, and none changes its size on the way.
    if (upperWords)
        return WithEdge(std::max(upperWords->HeightAt(scale), lowerWords ? lowerWords->HeightAt(scale) : 0));
    // All parts are equally wide.
    const UIWordCloud* part = upper->object().GetBelow<UIWordCloud>();
    float most = 0;
    for (const auto& group : groups_)
        if (part) most = std::max(most, part->RoomFor(group, scale));
    // Whoever sorts wrongly may need more.
    for (const UIWordCloud* words : upper->object().GetAllBelow<UIWordCloud>())
        most = std::max(most, words->HeightAt(scale));
    return upperHead + WithEdge(most);
}

int WordAreas::LowerNeeds(float scale) const { return lowerWords ? WithEdge(lowerWords->HeightAt(scale)) : 0; }

float WordAreas::ScaleFor(int height) const {
    constexpr float kStep = 0.05f;
    for (float scale = 1; scale > leastScale; scale -= kStep)
        if (std::max(UpperNeeds(scale), upperLeast) + LowerNeeds(scale) <= height) return scale;
    return leastScale;
}

void WordAreas::Scale(float scale) {
    if (scale == 1 && scale_ == 1) return;
    scale_ = scale;
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        if (words->object().LocalScale().x == scale) continue;
        words->object().SetLocalScale({scale, scale, 1});
        words->RepositionSoon();
    }
    if (rulePlaces_.empty())
        for (const auto& rule : rules) rulePlaces_.push_back(rule ? rule->topAnchor.absolute : 0);
    for (size_t i = 0; i < rules.size(); ++i)
        if (rules[i]) rules[i]->topAnchor.absolute = rulePlaces_[i] * scale;
}

void WordAreas::Share() {
    const Widget* room = Get<Widget>();
    if (!room || !upper || !lower) return;
    const int height = room->Height() - gap;
    const float scale = ScaleFor(height);
    Scale(scale);
    const int lowerHeight = std::clamp(LowerNeeds(scale), lowerLeast, std::max(height - upperLeast, lowerLeast));
    const int rest = std::max(height - lowerHeight, upperLeast);
    upper->SetHeight(upperFills ? rest : std::min(std::max(UpperNeeds(scale), upperWanted), rest));
    lower->SetHeight(lowerHeight);
}

}  // namespace game
