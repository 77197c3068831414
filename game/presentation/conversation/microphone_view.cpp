#include "game/presentation/conversation/microphone_view.h"

#include "game/core/i_language_service.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/speech/microphone_data.h"
#include "game/speech/spoken_answers.h"
#include "game/ui/texts/string_key.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

using engine::Bind;
using ButtonVisibility = AdvVoiceRecorder::ButtonVisibility;

namespace {

constexpr std::string_view kVisibility = SpokenAnswers::VISIBILITY;
constexpr std::string_view kRecording = SpokenAnswers::STATE;
constexpr std::string_view kIsOpen = SpokenAnswers::IS_ENABLED;
constexpr std::string_view kIsDelivered = SpokenAnswers::IS_DELIVERED;
constexpr std::string_view kVolume = "device.microphone_volume";
enum RecordingState { kIdle, kListening, kThinking };

/// Between the button and its word, and the room that the page's tabs take.
constexpr float kGap = 21, kTabs = 68;
/// Over the button: where the word is clear of the button, and of the tabs too.
constexpr float kOverButton = 18, kOverTabs = 100;
/// From the button's left side to a word over it.
constexpr float kOutwards = -9;

}  // namespace

void MicrophoneView::Start() {
    Globals& globals = Globals::Instance();
    globals.AddListener(kIsDelivered, Bind<&MicrophoneView::OnResult>(this));
    globals.AddListener(kIsOpen, Bind<&MicrophoneView::OnNextQuestion>(this));
    globals.AddListener(kVisibility, Bind<&MicrophoneView::Update>(this));
    globals.AddListener(kRecording, Bind<&MicrophoneView::Update>(this));
    globals.AddListener(SpokenAnswers::IS_TOO_LONG, Bind<&MicrophoneView::Update>(this));
    globals.AddListener("device.microphones", Bind<&MicrophoneView::Update>(this));
    globals.AddListener("language.native.code", Bind<&MicrophoneView::Update>(this));
}

void MicrophoneView::OnResult(bool isDelivered) {
    isHeard_ = isHeard_ || isDelivered;
    Update();
}

void MicrophoneView::OnNextQuestion(bool isOpen) {
    isHeard_ = isHeard_ && !isOpen;
    Update();
}

const MicrophoneView::Look& MicrophoneView::LookNow() const {
    Globals& globals = Globals::Instance();
    const int recording = globals.Get<int>(kRecording);
    const bool isTooLong = globals.Get<bool>(SpokenAnswers::IS_TOO_LONG);
    if (recording == kListening) return isTooLong ? tooLong : listening;
    if (recording == kThinking) return thinking;
    if (isHeard_) return heard;
    const auto visibility = globals.Get<ButtonVisibility>(kVisibility);
    const bool isThere = MicrophoneData::Instance().MicActive();
    // In a lesson it is off because there is none.
    if (!isThere && !globals.Get<bool>(SpokenAnswers::IS_OFF)) return missing;
    if (visibility == ButtonVisibility::error) return isTooLong ? tooLong : error;
    return visibility == ButtonVisibility::disabled ? disabled : ready;
}

void MicrophoneView::Update() {
    const Look& look = LookNow();
    button->normal = button->hover = button->pressed = button->disabled = look.face;
    button->SetEnabled(look.canBePressed);
    button->ShowState();
    sign->SetSprite(look.sign);
    sign->SetColor(look.signColor);
    rings->SetActive(&look == &listening || &look == &heard);
    const std::string text = Globals::Instance().Get<std::string>(StringKey(look.text));
    word->SetText(Provided<ILanguageService>::Instance().HandleText(text, *word, 0, 1));
    PlaceWord();
}

void MicrophoneView::LateFrame() {
    PlaceWord();
    // Nobody is sent to a button that does nothing.
    if (&LookNow() == &missing) TutorialService::Instance().RemoveHighlight(button->Get<engine::Widget>());
    if (!level || !rings->IsActive()) return;
    // A voice is heard by its square root: a quiet one moves the ring too.
    const float voice = std::sqrt(engine::Clamp01(Globals::Instance().Get<float>(kVolume)));
    const float now = level->LocalScale().x;
    const float scale = engine::Lerp(now, 1 + 0.35f * voice, 0.3f);
    level->SetLocalScale({scale, scale, 1});
}

void MicrophoneView::PlaceWord() {
    const auto corner = [&](const engine::Widget& widget, int index) {
        return object().ToLocal(widget.Corners()[size_t(index)]).x;
    };
    const engine::Widget& face = *button->Get<engine::Widget>();
    // The page's tabs stand out beside it, or below the word when the page lies there.
    const bool isOver = corner(*page, 0) < corner(face, 0);
    const float tabs = isOver ? corner(*page, 3) - kGap : corner(*page, 0) - kTabs;
    const float width = float(wordFrame->Width());
    const bool isBeside = corner(face, 3) + kGap + width < tabs;
    engine::Object* at = &button->object();
    wordFrame->leftAnchor = isBeside ? engine::Anchor{at, 1, kGap} : engine::Anchor{at, 0, kOutwards};
    const float over = corner(face, 0) + kOutwards + width < tabs ? kOverButton : kOverTabs;
    wordFrame->bottomAnchor = {at, isBeside ? 0.5f : 1.0f, isBeside ? float(-wordFrame->Height()) / 2 + 5 : over};
}

}  // namespace game
