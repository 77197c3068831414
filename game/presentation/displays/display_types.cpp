/*
 * Registers the display components with the engine's table of component types, each under a string
 * equal to its class name. It holds no state and consists of one function that makes the calls one
 * after another.
 */
#include "game/presentation/displays/display_types.h"

#include "game/presentation/displays/disengage_view.h"
#include "game/presentation/displays/exploring_view.h"
#include "game/presentation/displays/hint_view.h"
#include "game/presentation/displays/hud_part.h"
#include "game/presentation/displays/layout_on_resize.h"
#include "game/presentation/displays/line_bubble.h"
#include "game/presentation/displays/place/goal_indicator_view.h"
#include "game/presentation/displays/place/shown_by_label.h"
#include "game/presentation/displays/place/trigger_detector.h"
#include "game/presentation/displays/prompt_bubble.h"
#include "game/presentation/displays/results/adventure_mod_elements.h"
#include "game/presentation/displays/results/adventure_reward_popup_view.h"
#include "game/presentation/displays/results/adventure_reward_star.h"
#include "game/presentation/displays/results/result_popup_view.h"
#include "game/presentation/displays/results/results_skip.h"
#include "game/presentation/displays/results/reveal_tween.h"
#include "game/presentation/displays/search_view.h"
#include "game/presentation/displays/sound/ambient_audio_initial_ramp.h"
#include "game/presentation/displays/sound/place_sound.h"
#include "game/presentation/displays/sound/player_steps.h"
#include "game/presentation/displays/sound/sound_now_and_then.h"
#include "game/presentation/displays/sound/sound_properties.h"
#include "game/presentation/displays/sound/subtitle_view.h"
#include "game/presentation/displays/sound/voice_clip_view.h"
#include "game/presentation/displays/words/naming_ring.h"
#include "game/presentation/displays/words/new_words_view.h"
#include "game/presentation/displays/words/touch_tag_list_view.h"
#include "game/presentation/displays/words/touch_tag_view.h"
#include "game/presentation/displays/words/vocab_label_tag.h"
#include "game/presentation/displays/words/vocab_manager_view.h"
#include "game/presentation/displays/words/vocab_toggle_view.h"
#include "game/presentation/displays/words/word_counter_view.h"
#include "game/presentation/displays/words/word_meter_word_list_view.h"

namespace game {

// The compiler doesn't compare a type with the string beside it, so a misspelled or swapped name
// still builds. Whoever renames a class must decide about its string separately, since that is the
// name by which the type is known in the table.
void RegisterDisplayTypes() {
    using engine::ComponentTypes;
    // The lines follow the alphabet by name, while the includes above follow the folders. A new
    // type needs both: its header, as the template is given the class itself, and its line here.
    ComponentTypes::Register<AdventureModElements>("AdventureModElements");
    ComponentTypes::Register<AdventureRewardPopupView>("AdventureRewardPopupView");
    ComponentTypes::Register<AdventureRewardStar>("AdventureRewardStar");
    ComponentTypes::Register<AmbientAudioInitialRamp>("AmbientAudioInitialRamp");
    ComponentTypes::Register<DisengageView>("DisengageView");
    // The key "runtime.adv.ui.exploring" is kept up to date by a component of this type, which
    // sets it to false when it is destroyed.
    ComponentTypes::Register<ExploringView>("ExploringView");
    ComponentTypes::Register<GoalIndicatorView>("GoalIndicatorView");
    // HintView::Show only writes a text's id to the store; it takes a component of this type,
    // listening to that key, to put the card on the screen.
    ComponentTypes::Register<HintView>("HintView");
    // Components of this type list themselves while they are enabled. The hint's card and the goal
    // marks ask that list what lies over the scene, so a button or card counts there only if it
    // carries one.
    ComponentTypes::Register<HudPart>("HudPart");
    ComponentTypes::Register<LayoutOnResize>("LayoutOnResize");
    ComponentTypes::Register<LineBubble>("LineBubble");
    ComponentTypes::Register<NamingRing>("NamingRing");
    ComponentTypes::Register<NewWordsView>("NewWordsView");
    ComponentTypes::Register<PlaceSound>("PlaceSound");
    ComponentTypes::Register<PlayerSteps>("PlayerSteps");
    ComponentTypes::Register<PromptBubble>("PromptBubble");
    ComponentTypes::Register<ResultPopupView>("ResultPopupView");
    ComponentTypes::Register<ResultsSkip>("ResultsSkip");
    ComponentTypes::Register<RevealTween>("RevealTween");
    ComponentTypes::Register<SearchView>("SearchView");
    ComponentTypes::Register<ShownByLabel>("ShownByLabel");
    ComponentTypes::Register<SoundNowAndThen>("SoundNowAndThen");
    ComponentTypes::Register<SoundProperties>("SoundProperties");
    ComponentTypes::Register<SubtitleView>("SubtitleView");
    ComponentTypes::Register<TouchTagListView>("TouchTagListView");
    ComponentTypes::Register<TouchTagView>("TouchTagView");
    ComponentTypes::Register<TriggerDetector>("TriggerDetector");
    ComponentTypes::Register<VocabLabelTag>("VocabLabelTag");
    ComponentTypes::Register<VocabManagerView>("VocabManagerView");
    ComponentTypes::Register<VocabToggleView>("VocabToggleView");
    ComponentTypes::Register<VoiceClipView>("VoiceClipView");
    ComponentTypes::Register<WordCounterView>("WordCounterView");
    ComponentTypes::Register<WordMeterWordListView>("WordMeterWordListView");
}

}  // namespace game
