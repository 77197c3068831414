/*
 * Turns the objects below a page left to right by changing anchors, pivots, positions and layouts
 * in place. Update compares the direction wanted now with the one last applied and, if they
 * differ, sends each child through the static Mirror, which works down the tree. Each step is its
 * own inverse, so one function both turns a page and turns it back, and isMirrored_ has to tell
 * which state the children are in.
 */
#include "game/ui/pictures/mirror_view.h"

#include <array>

#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/layout/upright.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"
#include "game/core/store/globals.h"
#include "game/ui/menus/last_look.h"
#include "game/ui/texts/label_text.h"

namespace game {

using engine::Anchor;
using engine::BarDirection;
using engine::Pivot;
using engine::Sprite;
using engine::TextAlignment;
using engine::Widget;

namespace {

/// They point along the line of reading, or trail behind what they lie on. Clocks, check marks and signs for sound
/// don't.
constexpr std::array<std::string_view, 11> kPointing{"icons/back",  "icons/forward", "icons/next", "icons/previous",
                                                     "icons/leave", "tag",           "tag_down",   "tag_small",
                                                     "tab_left",    "leaf_left",     "postmark"};

// The distance from the left edge becomes that from the right: relative 0.25 with absolute 10
// turns into 0.75 with -10, and the target stays.
Anchor OtherSide(const Anchor& anchor) { return {anchor.target, 1 - anchor.relative, -anchor.absolute}; }

// Pivots count in rows of three, so only the column changes: 5 is in column 2 and becomes 5 - 2 +
// 2 - 2 = 3, while a middle column stays as it is.
Pivot OtherSide(Pivot pivot) {
    const int column = int(pivot) % 3;
    return Pivot(int(pivot) - column + 2 - column);
}

// The pair holds both new anchors before either is assigned, so neither is worked out from one
// that is already overwritten.
void SwapSides(Anchor& left, Anchor& right) { std::tie(left, right) = std::pair(OtherSide(right), OtherSide(left)); }

void Mirror(Widget& widget) {
    SwapSides(widget.leftAnchor, widget.rightAnchor);
    widget.SetPivot(OtherSide(widget.GetPivot()));
    Sprite* sprite = dynamic_cast<Sprite*>(&widget);
    // The exclusive or toggles just the horizontal bit: a vertical flip survives, and a second
    // call restores the picture.
    if (sprite && std::ranges::find(kPointing, sprite->SpriteName()) != kPointing.end())
        sprite->SetFlip(Sprite::Flip(int(sprite->GetFlip()) ^ int(Sprite::Flip::Horizontal)));
}

void Mirror(engine::ProgressBar& bar) {
    if (bar.Direction() == BarDirection::LeftToRight)
        bar.SetDirection(BarDirection::RightToLeft);
    else if (bar.Direction() == BarDirection::RightToLeft)
        bar.SetDirection(BarDirection::LeftToRight);
}

}  // namespace

void MirrorView::Mirror(engine::Object& root) {
    // Read before the anchors and the pivot change, so that the negated x is that of the old place
    // even if those changes move the object.
    const engine::Vec3 place = root.LocalPosition();
    if (Widget* widget = root.Get<Widget>()) game::Mirror(*widget);
    root.SetLocalPosition({-place.x, place.y, place.z});
    if (auto* upright = root.Get<engine::Upright>()) {
        SwapSides(upright->left, upright->right);
        upright->ownPlace.x = -upright->ownPlace.x;
    }
    if (auto* label = root.Get<engine::Label>(); label && root.Get<MirroredText>()) LabelText::Mirror(*label);
    if (auto* layout = root.Get<engine::Layout>()) {
        layout->mirrored = !layout->mirrored;
        layout->pivot = OtherSide(layout->pivot);
        layout->RepositionSoon();
    }
    if (auto* list = root.Get<engine::ScrollView>()) list->start = OtherSide(list->start);
    // The object itself has changed sides by now; KeepsOrder only stops the way down to its
    // children.
    if (!root.Get<KeepsOrder>())
        for (engine::Object* child : root.Children()) Mirror(*child);
    // It places its own parts, wherever they went just now.
    if (auto* bar = root.Get<engine::ProgressBar>()) game::Mirror(*bar);
}

void MirrorView::Start() {
    Globals& globals = Globals::Instance();
    const auto update = engine::Bind<&MirrorView::Update>(this);
    if (!language.empty()) globals.AddListener(language, update, false);
    globals.AddListener("prefs.nativeTextAlignment", update);
}

void MirrorView::Update() {
    // Leaves before isMirrored_ is touched, so a later call still sees the difference and catches
    // up.
    if (LastLook::IsKept(*this)) return;
    Globals& globals = Globals::Instance();
    // For a part with its own language the two directions are combined by exclusive or. If both
    // run right to left the result is false, as the page round it has already turned this part; if
    // only the player's does, the part is turned a second time and so reads from left to right
    // again.
    bool isRightToLeft = globals.Get<int>("prefs.nativeTextAlignment") == int(TextAlignment::Right);
    // The page round it has turned for the player's language.
    if (!language.empty())
        isRightToLeft ^= globals.Get<bool>("languages." + globals.Get<std::string>(language) + ".isRightToLeft");
    // Mirror toggles, so a second run for the same direction would undo the first.
    if (std::exchange(isMirrored_, isRightToLeft) == isRightToLeft) return;
    for (engine::Object* child : object().Children()) Mirror(*child);
}

}  // namespace game
