/*
 * Enters the toolkit's component classes in `ComponentTypes`, each under a fixed string, so that
 * scene data can name them. It has to run before such data is read. The strings are written out by
 * hand and don't follow the class: renaming a class leaves its string as it was, while changing a
 * string cuts off the data that uses it.
 */
#include "engine/widgets/widget_types.h"

#include "engine/widgets/bitmap_font.h"
#include "engine/widgets/button.h"
#include "engine/widgets/entrance.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/popup_list.h"
#include "engine/widgets/layout/scroll_bar.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/layout/table.h"
#include "engine/widgets/layout/upright.h"
#include "engine/widgets/layout/wheel.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/touch/drag.h"
#include "engine/widgets/touch/event_camera.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/tween.h"
#include "engine/widgets/ui_root.h"

namespace engine {

// Each class must be complete here, hence the long list of includes. Calls made by hand don't
// depend on the order in which static objects of different source files are set up, and a linker
// can't drop them unnoticed.
void RegisterWidgetTypes() {
    // The base class is of use by itself: its `Fill` adds no shapes, so a bare `Widget` is an
    // unseen box that others can be anchored to or sized by.
    ComponentTypes::Register<Widget>("Widget");
    ComponentTypes::Register<Panel>("Panel");
    ComponentTypes::Register<UiRoot>("UiRoot");
    ComponentTypes::Register<Sprite>("Sprite");
    ComponentTypes::Register<TextureView>("TextureView");
    ComponentTypes::Register<Label>("Label");
    ComponentTypes::Register<InputField>("InputField");
    ComponentTypes::Register<BitmapFont>("BitmapFont");
    ComponentTypes::Register<EventCamera>("EventCamera");
    ComponentTypes::Register<TouchArea>("TouchArea");
    ComponentTypes::Register<Button>("Button");
    ComponentTypes::Register<KeyFocus>("KeyFocus");
    ComponentTypes::Register<FocusStart>("FocusStart");
    ComponentTypes::Register<FocusEnd>("FocusEnd");
    ComponentTypes::Register<BackKey>("BackKey");
    ComponentTypes::Register<OwnTab>("OwnTab");
    ComponentTypes::Register<Entrance>("Entrance");
    ComponentTypes::Register<DragItem>("DragItem");
    ComponentTypes::Register<DropContainer>("DropContainer");
    ComponentTypes::Register<ProgressBar>("ProgressBar");
    ComponentTypes::Register<Slider>("Slider");
    ComponentTypes::Register<ScrollBar>("ScrollBar");
    ComponentTypes::Register<Toggle>("Toggle");
    ComponentTypes::Register<ScrollView>("ScrollView");
    ComponentTypes::Register<DragScroll>("DragScroll");
    ComponentTypes::Register<Wheel>("Wheel");
    ComponentTypes::Register<WheelGround>("WheelGround");
    ComponentTypes::Register<Grid>("Grid");
    ComponentTypes::Register<Table>("Table");
    ComponentTypes::Register<Upright>("Upright");
    ComponentTypes::Register<PopupList>("PopupList");
    ComponentTypes::Register<PopupRow>("PopupRow");
    // A new kind of tween needs a line of its own here; registering one class does nothing for its
    // relatives.
    ComponentTypes::Register<TweenAlpha>("TweenAlpha");
    ComponentTypes::Register<TweenColor>("TweenColor");
    ComponentTypes::Register<TweenFill>("TweenFill");
    ComponentTypes::Register<TweenWidth>("TweenWidth");
    ComponentTypes::Register<TweenHeight>("TweenHeight");
    ComponentTypes::Register<TweenPosition>("TweenPosition");
    ComponentTypes::Register<TweenRotation>("TweenRotation");
    ComponentTypes::Register<TweenScale>("TweenScale");
    ComponentTypes::Register<TweenTransform>("TweenTransform");
}

}  // namespace engine
