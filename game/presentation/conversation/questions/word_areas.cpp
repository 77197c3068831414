/*
 * Divides the height of one widget between two areas of words and picks the scale at which the
 * words fit. LateFrame watches the size, the orientation and the word clouds, and each cloud calls
 * Share whenever it is laid out anew. Share sets the heights first and then the scale, as ScaleOf
 * measures against the upper area's new height. Layout and sharing set each other off, so the
 * setters return early when nothing changes, and that ends the circle.
 */
#include "game/presentation/conversation/questions/word_areas.h"

#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace game {

using engine::Widget;

namespace {
constexpr float kStep = 0.05f;
}  // namespace

void WordAreas::LateFrame() {
    // The room changes with the question above it, and each question has its own categories.
    const Widget* room = Get<Widget>();
    const int height = room ? room->Height() : 0, width = room ? room->Width() : 0;
    // The exchanges stand in statements of their own or behind |=, so that each new value is
    // stored even if an earlier one has already changed.
    bool isNew = std::exchange(height_, height) != height;
    const bool isWider = std::exchange(width_, width) != width;
    const auto* screen = object().GetAbove<engine::UiRoot>();
    const bool isUpright = !upperWords && screen && screen->IsUpright();
    isNew |= std::exchange(isUpright_, isUpright) != isUpright;
    const auto share = engine::Bind<&WordAreas::Share>(this);
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        // A new width breaks the rows elsewhere. The clouds are laid out first and then call Share
        // themselves.
        if (isWider) words->RepositionSoon();
        if (words->onReposition.Has(share)) continue;
        words->onReposition.Add(share);
        isNew = true;
    }
    if (isNew) Share();
}

void WordAreas::SetGroups(std::vector<std::vector<engine::Ref<engine::Object>>> groups) {
    groups_ = std::move(groups);
    // LateFrame then finds another height and shares again with the new groups.
    height_ = 0;
}

// Measures each group as if it lay in the first part, and takes the highest. With a head of 40, an
// edge of 10 and groups that need 60 and 95.2, that is 40 + 96 + 10 = 146.
int WordAreas::UpperNeeds(float scale) const {
    // All parts are equally wide.
    const UIWordCloud* part = upper->object().GetBelow<UIWordCloud>();
    float most = 0;
    for (const auto& group : groups_)
        if (part) most = std::max(most, part->RoomFor(group, scale));
    return upperHead + WithEdge(most);
}

int WordAreas::LowerNeeds(float scale) const { return lowerWords ? WithEdge(lowerWords->HeightAt(scale)) : 0; }

// Tries 1, 0.95, 0.9 and so on. leastScale is returned without a test, so at that scale the words
// may still need more than the height.
float WordAreas::ScaleFor(int height) const {
    for (float scale = 1; scale > leastScale; scale -= kStep)
        if (std::max(UpperNeeds(scale), upperLeast) + LowerNeeds(scale) <= height) return scale;
    return leastScale;
}

float WordAreas::ScaleOf(const UIWordCloud& words, float scale) const {
    if (!upperWords && !isUpright_ && words.object().IsBelow(upper->object()))
        while (scale > leastScale && upperHead + WithEdge(words.HeightAt(scale)) > upper->Height()) scale -= kStep;
    return scale;
}

void WordAreas::Scale(float scale) {
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) {
        const float own = ScaleOf(*words, scale);
        // Without this, each layout would call Share, which would ask for the next layout, without
        // end.
        if (words->object().LocalScale().x == own) continue;
        words->object().SetLocalScale({own, own, 1});
        words->RepositionSoon();
    }
    if (std::exchange(scale_, scale) == scale) return;
    // Saved once, while the scale is still 1. Places are always worked out from these: 100 becomes
    // 90 at 0.9 and then 80 at 0.8, not 72.
    if (rulePlaces_.empty())
        for (const auto& rule : rules) rulePlaces_.push_back(rule ? rule->topAnchor.absolute : 0);
    for (size_t i = 0; i < rules.size(); ++i)
        if (rules[i]) rules[i]->topAnchor.absolute = rulePlaces_[i] * scale;
}

void WordAreas::SetLongRows(UIWordCloud& words, int rows) {
    // The new value is stored before the layout below, so that a call coming back from it ends
    // here.
    if (std::exchange(words.longRows, rows) == rows) return;
    // At once: the list begins where its words lie.
    words.Reposition();
    auto* list = words.object().GetAbove<engine::ScrollView>();
    if (!list) return;
    // Once while the list still moves the old way, and once more below, after the change.
    list->ResetPosition();
    list->movement = rows > 0 ? engine::Scrolling::Horizontal : engine::Scrolling::Vertical;
    // What had gone to the side lies in the middle again.
    const engine::Vec3 place = list->object().LocalPosition();
    if (rows == 0) list->object().SetLocalPosition({0, place.y, place.z});
    list->ResetPosition();
    // What is in focus stays in sight.
    engine::Object* focused = engine::TouchEvents::Instance().Selected();
    if (focused && focused->Parent() == &words.object()) words.OnItemPlaced(*focused);
}

// Each part gets one row, and the lower list as many as still fit. With 600 to share, three parts,
// rows of 40, an edge of 10 and a partGap of 6, a part takes 40 + 10 + 6 = 56 and the upper area
// 168. That leaves 600 - 178 = 422, room for 10 rows, but no more than the words would break into.
void WordAreas::ShareUpright() {
    const auto parts = upper->object().GetAllBelow<UIWordCloud>();
    if (parts.empty() || !lowerWords) return;
    const float height = float(Get<Widget>()->Height() - gap), row = lowerWords->RowHeight();
    if (row <= 0) return;
    const float others = float(int(parts.size()) * (edge + partGap) + edge);
    // They are smaller only where not even one row in each list has room.
    const float scale = std::min((height - others) / (float(parts.size() + 1) * row), 1.0f);
    const int partHeight = WithEdge(row * scale) + partGap;
    const float rest = height - float(int(parts.size()) * partHeight + edge);
    // The 0.01 keeps a quotient such as 2.999 from losing a row to rounding.
    const int rows = std::clamp(int(rest / (row * scale) + 0.01f), 1, lowerWords->BrokenRows(scale));
    upper->SetHeight(int(parts.size()) * partHeight);
    lower->SetHeight(WithEdge(float(rows) * row * scale));
    for (UIWordCloud* part : parts) SetLongRows(*part, 1);
    SetLongRows(*lowerWords, rows);
    Scale(scale);
}

void WordAreas::Share() {
    const Widget* room = Get<Widget>();
    if (!room || !upper || !lower) return;
    if (isUpright_) return ShareUpright();
    for (UIWordCloud* words : object().GetAllBelow<UIWordCloud>()) SetLongRows(*words, 0);
    const int height = room->Height() - gap;
    const float scale = ScaleFor(height);
    // The inner max keeps the upper bound from falling below the lower one, which clamp requires.
    // With a height of 300 and leasts of 88 and 82, the lower area may take 82 to 212. If it needs
    // 130, 170 are left for the upper one.
    const int lowerHeight = std::clamp(LowerNeeds(scale), lowerLeast, std::max(height - upperLeast, lowerLeast));
    const int rest = std::max(height - lowerHeight, upperLeast);
    upper->SetHeight(upperFills ? rest : std::min(std::max(UpperNeeds(scale), upperWanted), rest));
    lower->SetHeight(lowerHeight);
    Scale(scale);
}

}  // namespace game
