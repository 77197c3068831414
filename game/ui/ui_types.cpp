#include "game/ui/ui_types.h"

#include "engine/scene/measured_types.h"
#include "game/core/provided.h"
#include "game/ui/arrow_view.h"
#include "game/ui/auto_adjust_ui_label_background.h"
#include "game/ui/block_clicks_view.h"
#include "game/ui/button_row.h"
#include "game/ui/choice_window_view.h"
#include "game/ui/click_and_hold_view.h"
#include "game/ui/command_view.h"
#include "game/ui/confirm_cancel_view.h"
#include "game/ui/confirm_view.h"
#include "game/ui/destroy_view.h"
#include "game/ui/effect_view.h"
#include "game/ui/fatal_message_window.h"
#include "game/ui/focus_direction_view.h"
#include "game/ui/font_view.h"
#include "game/ui/full_screen_collider.h"
#include "game/ui/hyper_link.h"
#include "game/ui/input_view.h"
#include "game/ui/loading_screen.h"
#include "game/ui/local_image_view.h"
#include "game/ui/menu_view.h"
#include "game/ui/mirror_view.h"
#include "game/ui/modal_view.h"
#include "game/ui/number_format_view.h"
#include "game/ui/particle_view.h"
#include "game/ui/popup_shade.h"
#include "game/ui/progress_view.h"
#include "game/ui/reference_holders.h"
#include "game/ui/remote_image_view.h"
#include "game/ui/reset_message_list.h"
#include "game/ui/rotate_set_degrees.h"
#include "game/ui/scroll_bar_helper.h"
#include "game/ui/state_view.h"
#include "game/ui/string_expression_view.h"
#include "game/ui/string_view.h"
#include "game/ui/tally_counter.h"
#include "game/ui/tally_counter_positions.h"
#include "game/ui/text_view.h"
#include "game/ui/tutorial_root.h"
#include "game/ui/tutorial_test_view.h"
#include "game/ui/tween_container.h"
#include "game/ui/tween_view.h"
#include "game/ui/ui_data_provider_parent.h"
#include "game/ui/ui_data_provider_test.h"
#include "game/ui/ui_track_3d_position.h"
#include "game/ui/url_check.h"
#include "game/ui/video_view.h"
#include "game/ui/visible_view.h"
#include "game/ui/widget_tool_view.h"

namespace game {

void RegisterUiTypes() {
    using ComponentTypes = engine::MeasuredTypes;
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
    ComponentTypes::Register<TutorialRoot>("TutorialRoot");
    ComponentTypes::Register<TutorialTestView>("TutorialTestView");
    ComponentTypes::Register<TweenContainer>("TweenContainer");
    ComponentTypes::Register<TweenReferences>("TweenReferences");
    ComponentTypes::Register<TweenView>("TweenView");
    ComponentTypes::Register<UIDataProviderParent>("UIDataProviderParent");
    ComponentTypes::Register<UIDataProviderTest>("UIDataProviderTest");
    ComponentTypes::Register<UILabelPrefabContainer>("UILabelPrefabContainer");
    ComponentTypes::Register<UIRotateSetDegrees>("UIRotateSetDegrees");
    ComponentTypes::Register<UIScriptHelper>("UIScriptHelper");
    ComponentTypes::Register<UITrack3DPosition>("UITrack3DPosition");
    ComponentTypes::Register<URL_Check>("URL_Check");
    ComponentTypes::Register<VideoView>("VideoView");
    ComponentTypes::Register<VisibleView>("VisibleView");
    ComponentTypes::Register<WidgetToolView>("WidgetToolView");
    Provided<IFatalMessageWindow>::By<FatalMessageWindow>();
}

}  // namespace game
