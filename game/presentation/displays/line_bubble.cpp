/*
 * Shapes a bubble around a line and its translation, and lets a tap switch the second one on and
 * off. Texts come in through Translate, from a caller or from the listeners on the stored subtitle
 * and its translation. LateFrame then sets the bubble's width, limits both labels' heights,
 * measures them, and last sets the bubble's height and puts the labels in it.
 */
#include "game/presentation/displays/line_bubble.h"

#include "engine/widgets/ui_root.h"
#include "game/adventure/adv_event.h"
#include "game/core/events/dispatcher.h"
#include "game/core/store/vars.h"
#include "game/learning/prefs.h"
#include "game/ui/popups/confirm_view.h"

namespace game {

using engine::Bind;

namespace {

constexpr float kGap = 6, kButtonGap = 12;
/// Between the bubble and the screen's sides.
constexpr int kMargin = 30;

/// So high is the text with its smallest letters.
int LeastHeight(const engine::Label& label) {
    // A copy, so the label keeps its own style. The min keeps a least size above the normal one
    // from enlarging the letters.
    engine::TextStyle style = label.Style();
    style.size = std::min(style.size, style.leastSize);
    return int(std::ceil(engine::TextLayout(label.Text(), label.GetFont().get(), style).height));
}

void SetHeight(engine::Label& label, float y) {
    const engine::Vec3 place = label.object().LocalPosition();
    label.object().SetLocalPosition({place.x, y, place.z});
}

}  // namespace

void LineBubble::Start() {
    // Read before the first LateFrame, because Limit::Fit writes the labels' greatest heights and
    // their own values would be lost.
    if (message) message_.most = message->MostHeight();
    if (translation) translation_.most = translation->MostHeight();
    Globals& globals = Globals::Instance();
    if (translate) translate->onClick.AddOnce(Bind<&LineBubble::OnTranslate>(this));
    if (replay) {
        replay->onClick.AddOnce(Bind<&LineBubble::OnReplay>(this));
        globals.AddListener(Vars::Adventure::UI::SHOW_REPLAY, Bind<&LineBubble::UpdateReplay>(this));
        globals.AddListener(Prefs::voiceEnabled, Bind<&LineBubble::UpdateReplay>(this));
    }
    if (!followsSubtitle) return;
    globals.AddListener(Vars::Adventure::Current::SUBTITLE, Bind<&LineBubble::OnSubtitle>(this));
    globals.AddListener(Vars::Adventure::Current::TRANSLATION, Bind<&LineBubble::OnTranslation>(this), false);
}

void LineBubble::OnSubtitle(const std::string& text) {
    const auto* prompt = object().GetAbove<ConfirmView>();
    // On its way out it keeps its words.
    if ((prompt && !prompt->Showing()) || text.empty()) return;
    // In a prompt, a subtitle other than the given message goes into the second label and shows at
    // once, without a button.
    if (prompt && text != prompt->GivenMessage()) return Translate(text, true);
    const auto other = Globals::Instance().Get<std::string>(Vars::Adventure::Current::TRANSLATION);
    // A translation that equals the line counts as none, so the button goes.
    Translate(other == text ? "" : other);
}

void LineBubble::OnTranslation() {
    const auto isShown = [this] { return translation && translation->object().IsActiveSelf(); };
    // Read first, because OnSubtitle ends in Translate, which closes the second label again.
    // OnTranslate then reopens it if it was open and still has words.
    const bool wasShown = isShown();
    OnSubtitle(Globals::Instance().Get<std::string>(Vars::Adventure::Current::SUBTITLE));
    // Whoever reads it goes on in their new language.
    if (wasShown && !isShown() && !translation->Text().empty()) OnTranslate();
}

void LineBubble::Translate(const std::string& other, bool isShown) {
    if (!message || !translation) return;
    text_.Show(translation.Get(), other);
    // A tap may have hidden the first label where the two take turns, so a new line brings it
    // back.
    message->object().SetActive(true);
    translation->object().SetActive(isShown);
    if (translate) translate->object().SetActive(!isShown && !other.empty());
}

void LineBubble::OnTranslate() {
    const bool isShown = translation->object().IsActiveSelf();
    translation->object().SetActive(!isShown);
    // The state from before the tap: if the translation was open, it closes and the line returns,
    // and the other way round.
    if (inTurns) message->object().SetActive(isShown);
}

void LineBubble::OnReplay() { Dispatcher::Instance().Dispatch(AdvEvent::PLAY_LAST_AUDIO); }

void LineBubble::UpdateReplay() {
    Globals& globals = Globals::Instance();
    // Only called for a bubble that has this button, since Start adds the listeners under that
    // condition.
    replay->SetEnabled(globals.Get<bool>(Vars::Adventure::UI::SHOW_REPLAY) && globals.Get<bool>(Prefs::voiceEnabled));
}

void LineBubble::Limit::Fit(engine::Label& label, int other) {
    const bool isSameWidth = std::exchange(width, label.Width()) == label.Width();
    // The text's exchange stands left of the ||, so the new text is stored even if the width
    // changed as well. Only such a change measures the text again.
    if (std::exchange(text, label.Text()) != label.Text() || !isSameWidth) least = LeastHeight(label);
    // With a limit of 120 and a text that needs 150 even in its smallest letters, the label may
    // take 150, so nothing is cut off.
    label.SetMostHeight(std::max(other > 0 ? other : most, least));
}

void LineBubble::LateFrame() {
    auto* bubble = Get<engine::Widget>();
    if (!bubble || !message) return;
    const auto* screen = object().GetAbove<engine::UiRoot>();
    // On a screen 800 wide, a greatest width of 900 becomes 740: the margin of 30 goes off on both
    // sides.
    if (screen && mostWidth > 0) bubble->SetWidth(std::min(mostWidth, int(screen->Width()) - 2 * kMargin));
    const int foot = screen && screen->IsUpright() ? uprightFoot : 0;
    // A window of another shape has the buttons elsewhere.
    if (replay && translate)
        replay->Get<engine::Widget>()->rightAnchor = translate->object().IsActiveSelf()
                                                         ? engine::Anchor{&translate->object(), 0, -kButtonGap}
                                                         : translate->Get<engine::Widget>()->rightAnchor;
    message_.Fit(*message, inTurns ? mostInTurns : 0);
    if (translation) translation_.Fit(*translation, 0);
    text_.Update();
    const float first = float(message->Height());
    // Where they take turns, the hidden text counts too, so a tap doesn't change the bubble's
    // height.
    const float second = translation && !translation->Text().empty() ? float(translation->Height()) : 0;
    const bool isBelow = !inTurns && translation && translation->object().IsActiveSelf();
    const float height = isBelow ? first + kGap + second : inTurns ? std::max(first, second) : first;
    // Lines of 60 and 50 one below the other give 60 + 6 + 50 = 116, and with an edge of 26 on
    // both sides 168. Shorter ones stop at the least height.
    bubble->SetHeight(foot + (inTurns ? std::max(leastInTurns, int(height) + 2 * edgeInTurns)
                                      : std::max(least, int(height) + 2 * edge)));
    // Read after SetHeight, so that it is the new box's middle. Half the foot is added because the
    // lines share only the part above it.
    const float middle = bubble->LocalRect().Center().y + float(foot) / 2;
    // In the example of 60 and 50 the first goes up by 28 and the second down by 33, which leaves
    // the gap of 6 between them.
    SetHeight(*message, middle + (isBelow ? (height - first) / 2 : 0));
    if (translation) SetHeight(*translation, middle + (isBelow ? (second - height) / 2 : 0));
}

}  // namespace game
