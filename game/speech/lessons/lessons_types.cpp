/*
 * Ties each component class of the lessons to a string in the engine's ComponentTypes, in one
 * function that takes no input and keeps no state of its own.
 */
#include "game/speech/lessons/lessons_types.h"

#include "game/speech/lessons/audio_players.h"
#include "game/speech/lessons/lesson_buttons.h"
#include "game/speech/lessons/lesson_screen.h"
#include "game/speech/lessons/lesson_views.h"
#include "game/speech/lessons/pronunciation.h"
#include "game/speech/lessons/pronunciation_camera.h"

namespace game::pronunciation {

// The strings match the class names today but are separate literals: renaming a class leaves its
// string as it was, and whatever looks a type up by string depends on that. A new component needs
// its header included above and a line here.
void RegisterLessonsTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<AckButton>("AckButton");
    ComponentTypes::Register<AcknowledgeInactiveMicButton>("AcknowledgeInactiveMicButton");
    ComponentTypes::Register<AudioFilePlayer>("AudioFilePlayer");
    ComponentTypes::Register<AudioRepeat>("AudioRepeat");
    ComponentTypes::Register<ConfirmChangeFocusButton>("ConfirmChangeFocusButton");
    ComponentTypes::Register<CorrectEffects>("CorrectEffects");
    ComponentTypes::Register<Face>("Face");
    ComponentTypes::Register<FocusedPhoneme>("FocusedPhoneme");
    ComponentTypes::Register<Instructions>("Instructions");
    ComponentTypes::Register<IntroCompleteButton>("IntroCompleteButton");
    ComponentTypes::Register<LabelBackground>("LabelBackground");
    ComponentTypes::Register<LeaveLessonButton>("LeaveLessonButton");
    ComponentTypes::Register<LessonScreen>("LessonScreen");
    ComponentTypes::Register<MatchFXToTransform>("MatchFXToTransform");
    // Phonemes and Prompt are entered, but their base PiecesView is not: its Listener is pure
    // virtual, so no object of it can be made.
    ComponentTypes::Register<Phonemes>("Phonemes");
    ComponentTypes::Register<PhonemeAudioPlayer>("PhonemeAudioPlayer");
    ComponentTypes::Register<PlayExampleButton>("PlayExampleButton");
    ComponentTypes::Register<PlayFocusedPhonemeButton>("PlayFocusedPhonemeButton");
    ComponentTypes::Register<PlayPromptButton>("PlayPromptButton");
    ComponentTypes::Register<PlayRepeatButton>("PlayRepeatButton");
    ComponentTypes::Register<PlayRepeatWordButton>("PlayRepeatWordButton");
    // Works only beside a LabelBackground on the same object, whose `piece` it reads when clicked.
    ComponentTypes::Register<PlaySound>("PlaySound");
    ComponentTypes::Register<Prompt>("Prompt");
    ComponentTypes::Register<PronunciationCamera>("PronunciationCamera");
    ComponentTypes::Register<PronunciationRoot>("PronunciationRoot");
    ComponentTypes::Register<RecordingButton>("RecordingButton");
    ComponentTypes::Register<RetryButton>("RetryButton");
}

}  // namespace game::pronunciation
