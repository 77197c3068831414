/*
 * Measures words, breaks them into rows and moves them to their places. Reposition gathers the
 * words, and RepositionCloud takes their bounds, has Rows split them and sets the positions; the
 * height methods share the measuring and breaking but move nothing. Rows are computed in the
 * cloud's own units, with y growing downwards, and a scale enters only through WidthAt and the
 * final height. A word may have a place here while its parent is another object, so IsHere is
 * asked before a word is moved.
 */
#include "game/ui/texts/ui_word_cloud.h"

#include "engine/widgets/panel.h"
#include "game/ui/texts/word_scramble_overlap_check.h"

namespace game {

using engine::Object;
using engine::Rect;
using engine::Widget;

void UIWordCloud::Reposition() {
    BeginLayout();
    if (const std::vector<Object*> words = Words(); !words.empty()) RepositionCloud(words);
    // The check runs even when there are no words, but only below a panel.
    if (boundsCheckObject && object().GetAbove<engine::Panel>())
        if (auto* check = boundsCheckObject->Get<WordScrambleOverlapCheck>()) check->CheckForOverlap();
    EndLayout();
}

std::vector<Object*> UIWordCloud::Words() const {
    std::vector<Object*> words;
    // Kept words come first, in the order in which KeepPlace got them and whatever their parent is
    // now. Destroyed and doomed ones lose their place.
    for (const auto& word : kept_)
        if (word && !word->IsDoomed()) words.push_back(word.Get());
    // A kept word that is still a child here would otherwise be listed twice.
    for (Object* child : Sorted())
        if (std::ranges::find(words, child) == words.end()) words.push_back(child);
    return words;
}

void UIWordCloud::OnItemPlaced(Object& word) {
    // Set before the base class is told, since BoundsOf multiplies by the scale of a word that
    // lies here.
    word.SetLocalScale(engine::Vec3::One());
    Table::OnItemPlaced(word);
}

Rect UIWordCloud::BoundsOf(const Object& child) const {
    engine::Bounds bounds;
    const auto add = [&](const Rect& rect) {
        bounds.Add({rect.x, rect.y, 0});
        bounds.Add({rect.Right(), rect.Top(), 0});
    };
    if (const std::optional<Rect> shown = engine::WidgetBounds(child, child)) add(*shown);
    // Unless inactive widgets are hidden, they need room as well.
    if (!hideInactive)
        for (const Widget* widget : child.GetAllBelow<Widget>(true))
            for (const engine::Vec3 corner : widget->Corners()) bounds.Add(child.ToLocal(corner));
    // A child without widgets has no size and takes up only its padding.
    if (bounds.IsEmpty()) return {};
    // In the player's hand it may be of any size.
    const engine::Vec3 scale = IsHere(child) ? child.LocalScale() : engine::Vec3::One();
    // The corner is scaled like the size, as both are measured from the child's origin: x -50 and
    // width 100 at a scale of 0.5 become -25 and 50.
    return {bounds.min.x * scale.x, bounds.min.y * scale.y, bounds.Size().x * scale.x, bounds.Size().y * scale.y};
}

float UIWordCloud::WidthAt(float scale) const {
    const engine::Panel* panel = object().GetAbove<engine::Panel>();
    const Widget* widget = Get<Widget>();
    // A smaller scale leaves room for more: a widget 600 wide holds 1200 units at 0.5. With
    // neither widget nor panel the width is 0.
    return float(widget ? widget->Width() : panel ? panel->Width() : 0) / scale;
}

bool UIWordCloud::IsElsewhere(const Object& word) const {
    // A word whose parent is no cloud, such as one being dragged, isn't elsewhere, so CloseGaps
    // leaves its gap open.
    const auto* cloud = word.Parent() ? word.Parent()->Get<UIWordCloud>() : nullptr;
    return cloud && cloud != this;
}

std::vector<UIWordCloud::Row> UIWordCloud::LongRows(const std::vector<Rect>& words) const {
    float all = 0;
    for (const Rect& word : words) all += word.width + 2 * padding.x;
    std::vector<Row> found(1);
    for (size_t i = 0; i < words.size(); ++i) {
        const float width = words[i].width + 2 * padding.x, height = words[i].height + 2 * padding.y;
        // A word moves on when more than half of it would lie beyond an equal share of the total.
        // With two rows and words of 100, 60, 100 and 100 without padding, the share is 180; the
        // third word would reach 210 at its middle, so the rows become 160 and 200 long.
        const bool isFull = found.back().width + width / 2 > all / float(longRows);
        // The last row takes whatever is left, and the first one gets at least one word.
        if (isFull && i > 0 && int(found.size()) < longRows)
            found.push_back({.begin = i, .top = found.back().top + height});
        found.back().width += width;
        // The last word sets the row's height, so the rows count on words of equal height.
        found.back().height = height;
        found.back().end = i + 1;
    }
    return found;
}

void UIWordCloud::CloseGaps(std::vector<Row>& rows, std::vector<Rect>& words,
                            const std::vector<Object*>& children) const {
    for (Row& row : rows)
        for (size_t i = row.begin; i < row.end; ++i) {
            // Runs after the rows are broken with the full widths, so that the remaining words
            // stay in their rows and only move up.
            if (!IsElsewhere(*children[i])) continue;
            row.width -= words[i].width + 2 * padding.x;
            // RepositionCloud adds the padding twice, so this width makes the room exactly 0: with
            // a padding of 5 it is -10 + 10.
            words[i].width = -2 * padding.x;
        }
}

std::vector<UIWordCloud::Row> UIWordCloud::Rows(const std::vector<Rect>& words, float width) const {
    return longRows > 0 ? LongRows(words) : BrokenRows(words, width);
}

bool UIWordCloud::BeginsRow(const Rect& word, float filled, float width) const {
    // What has filled the row includes both paddings of the earlier words, but only one of the new
    // word must fit. At a width of 300, a padding of 10 and 200 filled, a word of 90 stays and one
    // of 91 begins a row.
    return filled + word.width + padding.x > width;
}

std::vector<UIWordCloud::Row> UIWordCloud::BrokenRows(const std::vector<Rect>& words, float width) const {
    std::vector<Row> rows(1);
    for (size_t i = 0; i < words.size(); ++i) {
        const float height = words[i].height + 2 * padding.y;
        if (BeginsRow(words[i], rows.back().width, width))
            rows.push_back({.begin = i, .top = rows.back().top + height});
        rows.back().width += words[i].width + 2 * padding.x;
        rows.back().height = height;
        rows.back().end = i + 1;
    }
    return rows;
}

float UIWordCloud::HeightOf(const std::vector<Rect>& words, float scale) const {
    // There is a last row even without words, since both ways of breaking begin with one.
    const Row last = Rows(words, WidthAt(scale)).back();
    return (last.top + last.height) * scale;
}

std::vector<Rect> UIWordCloud::BoundsOfWords() const {
    std::vector<Rect> bounds;
    for (const Object* word : Words()) bounds.push_back(BoundsOf(*word));
    return bounds;
}

// Nothing is moved, so several scales can be compared before one is set.
float UIWordCloud::HeightAt(float scale) const { return HeightOf(BoundsOfWords(), scale); }

float UIWordCloud::RowHeight() const {
    float most = 0;
    for (const Rect& word : BoundsOfWords()) most = std::max(most, word.height + 2 * padding.y);
    return most;
}

// Breaks at the width even when longRows is set.
int UIWordCloud::BrokenRows(float scale) const { return int(BrokenRows(BoundsOfWords(), WidthAt(scale)).size()); }

float UIWordCloud::RoomFor(const std::vector<engine::Ref<Object>>& words, float scale) const {
    std::vector<Rect> bounds;
    float widest = 0, highest = 0;
    for (const auto& word : words) {
        if (!word) continue;
        const Rect& one = bounds.emplace_back(BoundsOf(*word));
        widest = std::max(widest, one.width);
        highest = std::max(highest, one.height + 2 * padding.y);
    }
    constexpr size_t kMostToTry = 12;
    // The table below doubles with each word, 4096 entries for 12, so more words get a coarser
    // estimate.
    if (bounds.size() > kMostToTry) {
        // A row holds at least as many as it would of the widest one.
        for (Rect& word : bounds) word.width = widest;
        return HeightOf(bounds, scale);
    }
    // By which of the words are laid, a bit each: so many rows they take at most, and so much of the last one.
    std::vector<std::pair<int, float>> most(size_t(1) << bounds.size());
    // With nothing laid there is one row, still empty.
    most.front().first = 1;
    const float width = WidthAt(scale);
    // Adding a word sets a bit and so gives a larger number; each entry is therefore final before
    // it is read.
    for (size_t laid = 0; laid < most.size(); ++laid)
        for (size_t i = 0; i < bounds.size(); ++i) {
            const size_t withThis = laid | size_t(1) << i;
            if (withThis == laid) continue;
            auto [rows, filled] = most[laid];
            if (BeginsRow(bounds[i], filled, width)) {
                ++rows;
                filled = 0;
            }
            // Pairs compare by rows first and then by what is filled. Keeping the largest is
            // enough, because the same next word can't make a smaller pair overtake a larger one.
            // At a width of 100, words of 40, 60, 70 and 30 without padding fit two rows in this
            // order, but take three as 40, 70, 30, 60.
            most[withThis] = std::max(most[withThis], {rows, filled + bounds[i].width + 2 * padding.x});
        }
    // The last entry has every word laid; each row counts as high as the highest word.
    return float(most.back().first) * highest * scale;
}

void UIWordCloud::RepositionCloud(const std::vector<Object*>& children) {
    std::vector<Rect> words;
    for (const Object* child : children) words.push_back(BoundsOf(*child));
    const float width = WidthAt(object().LocalScale().x);
    std::vector<Row> rows = Rows(words, width);
    if (longRows > 0) CloseGaps(rows, words, children);
    for (const Row& row : rows) {
        float x = 0;
        for (size_t i = row.begin; i < row.end; ++i) {
            const Rect& word = words[i];
            // In a mirrored list the first word lies at the row's right end: in a row of 300, a
            // word with a room of 100 begins at 200.
            const float room = word.width + 2 * padding.x, left = mirrored && isList ? row.width - x - room : x;
            // The word's drawn corner, not its origin, goes to the place: with x -50, a padding of
            // 10 and left 0 the origin lands at 60. Words that lie elsewhere aren't moved, but
            // still use up their room.
            if (IsHere(*children[i]))
                children[i]->SetLocalPosition(
                    {left + padding.x - word.x, -row.top - padding.y - word.Top(), children[i]->LocalPosition().z});
            x += room;
        }
        // Mirrored, the object's place is the upper right corner.
        const bool isCentered = centerCloudChildren && longRows == 0;
        // Of a width of 400 and a row of 300, centring leaves 50 in front and a mirrored page 100.
        const float free = isCentered ? (width - row.width) / 2 : mirrored ? width - row.width : 0;
        // Mirrored, the whole width is taken off, as the origin is the right edge: the centred row
        // above then runs from -350 to -50.
        for (size_t i = row.begin; i < row.end; ++i)
            if (IsHere(*children[i])) CenterWords(children, i, i, mirrored ? free - width : free);
    }
}

void UIWordCloud::CenterWords(const std::vector<Object*>& children, size_t startId, size_t endId, float centerAmount) {
    // Adds to the present position, so the words must have been placed before.
    for (size_t i = startId; i <= endId; ++i)
        children[i]->SetLocalPosition(children[i]->LocalPosition() + engine::Vec3{centerAmount, 0, 0});
}

}  // namespace game
