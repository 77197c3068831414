/*
 * Makes the conversation's components known to the engine under fixed names. A single function
 * pairs the classes with strings; it keeps nothing itself, as the engine's registry holds the
 * result.
 */
#include "game/presentation/conversation/conversation_types.h"

#include "game/presentation/conversation/bubble_tail.h"
#include "game/presentation/conversation/conversation_correct_answer_deactivate.h"
#include "game/presentation/conversation/conversation_page.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/presentation/conversation/history_line.h"
#include "game/presentation/conversation/microphone_view.h"
#include "game/presentation/conversation/questions/answer_column.h"
#include "game/presentation/conversation/questions/keyboard_input_view.h"
#include "game/presentation/conversation/questions/star_rating.h"
#include "game/presentation/conversation/questions/verdict_mark.h"
#include "game/presentation/conversation/questions/word_areas.h"
#include "game/presentation/conversation/questions/word_drag_drop.h"
#include "game/presentation/conversation/questions/word_scramble_element_auto_resize.h"
#include "game/presentation/conversation/questions/word_tile.h"
#include "game/presentation/conversation/tag_translation.h"
#include "game/ui/texts/word_scramble_overlap_check.h"

namespace game {

// Has to run before anything asks for one of these names. A new component of the conversation
// needs its own line here, and the lines are sorted by class name.
void RegisterConversationTypes() {
    using engine::ComponentTypes;
    // The name is a plain string that the compiler doesn't compare with the class. Renaming the
    // class leaves it as it was, and whatever refers to the string has to change along with it.
    ComponentTypes::Register<AnswerColumn>("AnswerColumn");
    ComponentTypes::Register<BubbleTail>("BubbleTail");
    ComponentTypes::Register<ConversationCorrectAnswerDeactivate>("ConversationCorrectAnswerDeactivate");
    ComponentTypes::Register<ConversationPage>("ConversationPage");
    // This class and UIWordCloud have no include of their own above and come in through another
    // header, so take care when removing one that looks unused.
    ComponentTypes::Register<ConversationUIHelper>("ConversationUIHelper");
    ComponentTypes::Register<ConversationUIView>("ConversationUIView");
    ComponentTypes::Register<HistoryLine>("HistoryLine");
    // The one name with a prefix: the class lies in the namespace Adv, written with a dot here.
    ComponentTypes::Register<Adv::KeyboardInputView>("Adv.KeyboardInputView");
    ComponentTypes::Register<MicrophoneView>("MicrophoneView");
    ComponentTypes::Register<StarRating>("StarRating");
    ComponentTypes::Register<TagTranslation>("TagTranslation");
    ComponentTypes::Register<UIWordCloud>("UIWordCloud");
    ComponentTypes::Register<VerdictMark>("VerdictMark");
    ComponentTypes::Register<WordAreas>("WordAreas");
    ComponentTypes::Register<WordDragDrop>("WordDragDrop");
    ComponentTypes::Register<WordScrambleElementAutoResize>("WordScrambleElementAutoResize");
    ComponentTypes::Register<WordScrambleOverlapCheck>("WordScrambleOverlapCheck");
    ComponentTypes::Register<WordTile>("WordTile");
}

}  // namespace game
