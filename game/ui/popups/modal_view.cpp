/*
 * Builds a mask of four sides around one highlighted widget, and a fifth piece for what the
 * widget's picture leaves clear. The MODAL event leads through OnModal to SetButton, which drops
 * the old mask and lays out a new one from the widget's corners. Frame watches the result: a
 * changed screen version rebuilds the mask, and a lost widget removes it and its entry in the
 * tutorial service. `current` holds the mask in place, and while it is empty Frame has nothing to
 * do.
 */
#include "game/ui/popups/modal_view.h"

#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/touch_area.h"
#include "game/core/events/dispatcher.h"
#include "game/ui/tutorial/tutorial_effect_view.h"
#include "game/ui/tutorial/tutorial_service_event.h"

namespace game {

using engine::Object;
using engine::Pivot;
using engine::Vec3;

namespace {

/// White where the picture is clear, and clear where it isn't.
std::shared_ptr<engine::Texture> AroundPicture(const engine::Picture& picture) {
    // Texture coordinates count from the bottom, rows of pixels from the top, hence `1 - Top()`.
    // With Top() at 0.75 in a texture 64 high, the first row is 16.
    const engine::Texture& source = *picture.texture;
    const auto pixels = [](float part, int whole) { return int(std::lround(part * float(whole))); };
    const int left = pixels(picture.uv.x, source.Width()), top = pixels(1 - picture.uv.Top(), source.Height());
    const int width = pixels(picture.uv.width, source.Width()), height = pixels(picture.uv.height, source.Height());
    // Every byte starts at 255, which makes the colour white; the loop then replaces only the
    // fourth byte of each pixel. An alpha of 200 becomes 55.
    std::vector<uint8_t> around(size_t(width) * size_t(height) * 4, 255);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            around[size_t(y * width + x) * 4 + 3] =
                uint8_t(255 - source.Pixels()[size_t((top + y) * source.Width() + left + x) * 4 + 3]);
    return engine::Texture::FromPixels(width, height, std::move(around));
}

/// A part of the mask lies over all that it makes dead, which is everything but dialogs; for a widget on a dialog, just
/// over that.
void Raise(Object& part, const engine::Widget& widget) {
    const engine::Panel* drawnBy = widget.GetPanel();
    const auto [band, depth] = drawnBy ? drawnBy->GetLevel() : std::pair(engine::Band::Scene, 0);
    for (engine::Panel* panel : part.GetAllBelow<engine::Panel>()) {
        panel->SetBand(std::max(band, engine::Band::Mask));
        // The widget's depth counts only if its band is `Mask` or higher. Below that, the band
        // alone lifts the part over the widget's panel, and the template's own depth stays.
        if (band >= engine::Band::Mask) panel->SetDepth(panel->Depth() + depth);
    }
}

}  // namespace

void ModalView::Start() {
    init();
    Dispatcher::Instance().AddListener(TutorialServiceEvent::MODAL, engine::Bind<&ModalView::OnModal>(this));
}

void ModalView::init() {
    for (Object* child : object().Children()) engine::Destroy(child);
}

void ModalView::Frame() {
    if (!current) return;
    if (!widget_) {
        // Nothing could be reached any more. The next one has its turn.
        const TutorialService::Widget lost = widget_;
        // The mask goes before the entry is removed. If the removal leads to a new mask, `current`
        // is set again and OnModal needn't run; the copy in `lost` still names the old entry even
        // if `widget_` has changed.
        Clear();
        engine::Guarded("removing a highlight", [&] { TutorialService::Instance().Remove(lost); });
        if (!current) OnModal();
    } else if (builtFor_ != engine::Screen::Instance().Version()) {
        SetButton(widget_);
    }
}

void ModalView::OnModal() {
    const TutorialService::Highlights& widgets = TutorialService::Instance().highlights(HighlightStyle::MODAL);
    // Entries whose widget is gone are passed over, so a dead one in front doesn't hide a live one
    // behind it.
    const auto first = std::ranges::find_if(widgets, [](const auto& entry) { return bool(entry.first); });
    if (first == widgets.end())
        Clear();
    else
        SetButton(first->first);
}

void ModalView::SetButton(const TutorialService::Widget& widget) {
    Clear();
    widget_ = widget;
    // Noted for the mask about to be built, so that Frame rebuilds it only after the next change
    // of the screen.
    builtFor_ = engine::Screen::Instance().Version();
    if (widget) SetTransform(*widget);
}

void ModalView::Clear() {
    engine::Destroy(current.Get());
    current = nullptr;
}

void ModalView::SetTransform(const engine::Widget& widget) {
    if (!blocker) {
        engine::Log::Error("{} has no template for its mask", Name());
        return;
    }
    const auto [bottomLeft, topLeft, topRight, bottomRight] = widget.Corners();
    const float high = Distance(topLeft, bottomLeft), wide = Distance(topRight, topLeft);
    // The corners are in world measure. Dividing by the view's own scale turns them into the units
    // in which the mask's children are sized.
    const Vec3 scale = object().Scale();

    Object& mask = Object::New("Blocker", &object());
    mask.SetLayer(object().Layer());
    current = mask;

    // More than the screen, whichever side of it the widget is on.
    const int reach = 2 * ToUnits(1 / scale.y + engine::Screen::Instance().Aspect() / scale.x, 1);
    // The left and right sides also cover the areas above and below the widget's corners, since
    // top and bottom are only as wide as the widget. With 50 units for the widget and a reach of
    // 400 they are 850 high.
    const int width = ToUnits(wide, scale.x), height = ToUnits(high, scale.y) + 2 * reach;
    // Each pivot is on the edge that touches the widget, so a side grows outwards from the middle
    // of the widget's edge. The stretch takes back the rounding of the width: 100.4 units made 101
    // give about 0.994.
    const struct {
        const char* name;
        Pivot pivot;
        int width, height;
        Vec3 position;
        /// Whole units reach a little over the widget's corners, where two sides would lie on each other.
        float stretch;
    } sides[] = {
        {"top", Pivot::Bottom, width, reach, (topLeft + topRight) * 0.5f, wide / scale.x / float(width)},
        {"bottom", Pivot::Top, width, reach, (bottomLeft + bottomRight) * 0.5f, wide / scale.x / float(width)},
        {"right", Pivot::Left, reach, height, (topRight + bottomRight) * 0.5f, 1},
        {"left", Pivot::Right, reach, height, (bottomLeft + topLeft) * 0.5f, 1},
    };
    for (const auto& side : sides) {
        Object& made = engine::widgets::AddChild(mask, *blocker);
        made.SetName(side.name);
        if (engine::Widget* rectangle = made.Get<engine::Widget>()) {
            rectangle->SetPivot(side.pivot);
            rectangle->SetSize(side.width, side.height);
        }
        made.SetLocalScale({side.stretch, 1, 1});
        Raise(made, widget);
        made.SetPosition(side.position);
        // The sides turn with the widget, so the opening still fits one that is rotated.
        made.SetRotation(widget.object().Rotation());
    }
    ShadeCorners(widget, mask);
}

void ModalView::ShadeCorners(const engine::Widget& widget, Object& mask) {
    // Only a sprite has a picture to shade around. With another kind of face the picture stays
    // empty and the method returns before it makes anything.
    const auto* face = dynamic_cast<const engine::Sprite*>(&FaceOf(widget));
    const engine::Picture picture = face ? face->GetPicture() : engine::Picture();
    if (!corners || !picture.texture) return;
    Object& made = engine::widgets::AddChild(mask, *corners);
    made.SetName("corners");
    Raise(made, widget);
    engine::Sprite* shade = made.Get<engine::Sprite>();
    if (!shade) return;
    // The picture's own pixels count as units there.
    const std::shared_ptr<engine::Texture> around = AroundPicture(picture);
    // Texture pixels for each unit of the picture's size. A picture 50 wide with 100 pixels gives
    // 2: a border of 10 becomes 20, a face 80 wide becomes 160, and the local scale below divides
    // by 2 again, so the shade ends up as large as the face.
    const float pixels = float(around->Width()) / picture.size.x;
    const auto& [left, top, right, bottom] = picture.borders;
    shade->SetTexture(around, {left * pixels, top * pixels, right * pixels, bottom * pixels});
    shade->SetSize(int(std::lround(float(face->Width()) * pixels)), int(std::lround(float(face->Height()) * pixels)));
    const Vec3 own = object().Scale(), scale = face->object().Scale();
    made.SetLocalScale({scale.x / own.x / pixels, scale.y / own.y / pixels, 1});
    made.SetPosition(face->WorldCenter());
    made.SetRotation(face->object().Rotation());
}

}  // namespace game
