/*
 * Ties the component classes of the user interface to text names, so that a component can be asked
 * for by a string instead of its C++ type. It is one flat function without state of its own: it
 * fills the engine's table of component types, then binds one interface to the class that
 * implements it. Since it needs each class by type, it includes the headers of them all, while
 * other code can stay free of them.
 */
#include "game/ui/ui_types.h"

#include "game/core/store/provided.h"
#include "game/ui/data/progress_view.h"
#include "game/ui/data/reference_holders.h"
#include "game/ui/data/state_view.h"
#include "game/ui/data/ui_data_provider_parent.h"
#include "game/ui/data/ui_data_provider_test.h"
#include "game/ui/data/visible_view.h"
#include "game/ui/effect_view.h"
#include "game/ui/input/button_row.h"
#include "game/ui/input/click_and_hold_view.h"
#include "game/ui/input/command_view.h"
#include "game/ui/input/input_view.h"
#include "game/ui/input/scroll_bar_helper.h"
#include "game/ui/input/url_check.h"
#include "game/ui/loading_screen.h"
#include "game/ui/menus/destroy_view.h"
#include "game/ui/menus/focus_direction_view.h"
#include "game/ui/menus/menu_view.h"
#include "game/ui/menus/tween_container.h"
#include "game/ui/menus/tween_view.h"
#include "game/ui/pictures/arrow_view.h"
#include "game/ui/pictures/local_image_view.h"
#include "game/ui/pictures/mirror_view.h"
#include "game/ui/pictures/particle_view.h"
#include "game/ui/pictures/remote_image_view.h"
#include "game/ui/pictures/rotate_set_degrees.h"
#include "game/ui/pictures/ui_track_3d_position.h"
#include "game/ui/popups/block_clicks_view.h"
#include "game/ui/popups/choice_window_view.h"
#include "game/ui/popups/confirm_cancel_view.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/popups/fatal_message_window.h"
#include "game/ui/popups/full_screen_collider.h"
#include "game/ui/popups/modal_view.h"
#include "game/ui/popups/popup_shade.h"
#include "game/ui/popups/reset_message_list.h"
#include "game/ui/texts/auto_adjust_ui_label_background.h"
#include "game/ui/texts/font_view.h"
#include "game/ui/texts/hyper_link.h"
#include "game/ui/texts/number_format_view.h"
#include "game/ui/texts/string_expression_view.h"
#include "game/ui/texts/string_view.h"
#include "game/ui/texts/tally_counter.h"
#include "game/ui/texts/tally_counter_positions.h"
#include "game/ui/texts/text_view.h"
#include "game/ui/tutorial/tutorial_root.h"
#include "game/ui/tutorial/tutorial_test_view.h"
#include "game/ui/video/video_view.h"
#include "game/ui/widget_tool_view.h"

namespace game {

// A new component has to be entered here by hand; nothing in this function finds classes by
// itself. The type and the string are separate, and the compiler doesn't compare them: a misspelt
// string still builds, and renaming a class leaves its string as it was. Data that uses the old
// string depends on that, so change a string only together with whatever refers to it.
void RegisterUiTypes() {
    using engine::ComponentTypes;
    // The entries are sorted by character code, where capitals come before small letters. Keeping
    // to that makes a double entry easy to spot.
    ComponentTypes::Register<ArrowView>("ArrowView");
    ComponentTypes::Register<AutoAdjustUILabelBackground>("AutoAdjustUILabelBackground");
    ComponentTypes::Register<BlockClicksView>("BlockClicksView");
    ComponentTypes::Register<ButtonRow>("ButtonRow");
    ComponentTypes::Register<ChoiceWindowView>("ChoiceWindowView");
    ComponentTypes::Register<ClickAndHoldView>("ClickAndHoldView");
    ComponentTypes::Register<CommandView>("CommandView");
    ComponentTypes::Register<ConfirmCancelView>("ConfirmCancelView");
    ComponentTypes::Register<ConfirmView>("ConfirmView");
    ComponentTypes::Register<DestroyView>("DestroyView");
    // No header above is named after this class, nor after KeepsOrder, MirroredText, TextBinder,
    // TweenReferences, UILabelPrefabContainer, UIRotateSetDegrees or UIScriptHelper. They come in
    // through headers with other names, so an include that seems to have no entry here may still
    // be needed.
    ComponentTypes::Register<EffectClip>("EffectClip");
    ComponentTypes::Register<EffectView>("EffectView");
    ComponentTypes::Register<FocusDirectionView>("FocusDirectionView");
    ComponentTypes::Register<FontView>("FontView");
    ComponentTypes::Register<FullScreenCollider>("FullScreenCollider");
    ComponentTypes::Register<HyperLink>("HyperLink");
    ComponentTypes::Register<InputView>("InputView");
    ComponentTypes::Register<KeepsOrder>("KeepsOrder");
    ComponentTypes::Register<LoadingScreen>("LoadingScreen");
    ComponentTypes::Register<LocalImageView>("LocalImageView");
    ComponentTypes::Register<MenuView>("MenuView");
    ComponentTypes::Register<MirrorView>("MirrorView");
    // Stands after MirrorView because "V" sorts before "e".
    ComponentTypes::Register<MirroredText>("MirroredText");
    ComponentTypes::Register<ModalView>("ModalView");
    ComponentTypes::Register<NumberFormatView>("NumberFormatView");
    ComponentTypes::Register<ParticleView>("ParticleView");
    ComponentTypes::Register<PopupShade>("PopupShade");
    ComponentTypes::Register<ProgressView>("ProgressView");
    ComponentTypes::Register<RemoteImageView>("RemoteImageView");
    ComponentTypes::Register<ResetMessageList>("ResetMessageList");
    ComponentTypes::Register<RotateSetDegrees>("RotateSetDegrees");
    ComponentTypes::Register<ScrollBarHelper>("ScrollBarHelper");
    ComponentTypes::Register<StateView>("StateView");
    ComponentTypes::Register<StringExpressionView>("StringExpressionView");
    ComponentTypes::Register<StringView>("StringView");
    ComponentTypes::Register<TallyCounter>("TallyCounter");
    ComponentTypes::Register<TallyCounterPositions>("TallyCounterPositions");
    ComponentTypes::Register<TextBinder>("TextBinder");
    ComponentTypes::Register<TextView>("TextView");
    // Creating this component starts the tutorial module, and destroying it takes the module's
    // console commands away.
    ComponentTypes::Register<TutorialRoot>("TutorialRoot");
    ComponentTypes::Register<TutorialTestView>("TutorialTestView");
    ComponentTypes::Register<TweenContainer>("TweenContainer");
    ComponentTypes::Register<TweenReferences>("TweenReferences");
    ComponentTypes::Register<TweenView>("TweenView");
    ComponentTypes::Register<UIDataProviderParent>("UIDataProviderParent");
    ComponentTypes::Register<UIDataProviderTest>("UIDataProviderTest");
    ComponentTypes::Register<UILabelPrefabContainer>("UILabelPrefabContainer");
    // A separate entry from RotateSetDegrees; the two strings differ only in the prefix, so take
    // care which one is meant.
    ComponentTypes::Register<UIRotateSetDegrees>("UIRotateSetDegrees");
    ComponentTypes::Register<UIScriptHelper>("UIScriptHelper");
    ComponentTypes::Register<UITrack3DPosition>("UITrack3DPosition");
    // The underscore belongs to the string, though the other names here have none.
    ComponentTypes::Register<URL_Check>("URL_Check");
    ComponentTypes::Register<VideoView>("VideoView");
    ComponentTypes::Register<VisibleView>("VisibleView");
    ComponentTypes::Register<WidgetToolView>("WidgetToolView");
    // This binds an interface, not a string: code that asks Provided for IFatalMessageWindow gets
    // a FatalMessageWindow without knowing that class.
    Provided<IFatalMessageWindow>::By<FatalMessageWindow>();
}

}  // namespace game
