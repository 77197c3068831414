/*
 * Draws accuracy and speed progress as bars with three stars each, from the ActivityState that
 * AdvModel holds. The view hides itself on Start and waits for MODEL_LOAD_COMPLETE; OnReady then
 * shows it, starts the speed timer and hands the state to setState. That arranges the rows and
 * lights the stars, and Frame lights them again while a mod is active. Star places depend on
 * targets and text direction, so they are set apart from the lighting. PlaceStars and UpdateStars
 * read state_ and elements_ unchecked, so both must be there first.
 */
#include "game/presentation/displays/results/speed_accuracy_mod_view.h"

#include "engine/text/number.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/prefs.h"

namespace game {

using engine::Ref;

namespace {

// Where a bar begins, and how long it is.
constexpr float kBarStart = 59, kBarLength = 371;

using Stars = std::array<Ref<engine::Sprite>, 3>;

void Place(const Stars& stars, std::array<float, 3> parts) {
    const bool isMirrored =
        Globals::Instance().Get<int>(Prefs::nativeTextAlignment) == int(engine::TextAlignment::Right);
    for (size_t i = 0; i < stars.size(); ++i) {
        if (!stars[i]) continue;
        engine::Object& star = stars[i]->object();
        SpeedAccuracyModView::placeStar(star, parts[i]);
        // Then they are counted from the row's right end.
        const engine::Vec3 place = star.LocalPosition();
        // The sign is turned after placeStar has set x afresh, so placing again doesn't flip it
        // back: part 0.5 gives 244.5, mirrored -244.5.
        if (isMirrored) star.SetLocalPosition({-place.x, place.y, place.z});
    }
}
void Light(const Stars& stars, std::array<bool, 3> won) {
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i]) stars[i]->SetEnabled(won[i]);
}
void Show(const Ref<engine::ProgressBar>& bar, float part, const Ref<engine::Label>& label, const std::string& text) {
    if (bar) bar->SetValue(part);
    if (label) label->SetText(text);
}
// A whole of 0 counts as full, which avoids the division: without questions the accuracy bar
// stands at 1.
float PartOf(int part, int whole) { return whole == 0 ? 1 : float(part) / float(whole); }

}  // namespace

void SpeedAccuracyModView::Start() {
    init();
    Hide();
    Dispatcher::Instance().AddListener(AdvEvent::MODEL_LOAD_COMPLETE,
                                       engine::Bind<&SpeedAccuracyModView::OnReady>(this));
}

void SpeedAccuracyModView::init() {
    elements_ = Get<AdventureModElements>();
    if (!elements_) engine::Log::Error("Could Not find elements");
    BaseMenuView::init();
}

void SpeedAccuracyModView::OnReady() {
    const auto& state = AdvModel::Instance().activityState;
    // Without an activity the view stays hidden and no timer starts.
    if (!state) return;
    Show();
    state->StartSpeedTimer();
    setState(state);
}

// Needs a state that isn't null, since the rows ask it which modes are on.
void SpeedAccuracyModView::setState(std::shared_ptr<ActivityState> state) {
    state_ = std::move(state);
    if (!elements_) return;
    if (elements_->speedContainer) elements_->speedContainer->SetActive(state_->IsSpeedActive());
    if (elements_->accuracyContainer) elements_->accuracyContainer->SetActive(state_->IsAccActive());
    PlaceRows();
    // The rows turn round with the language, and have done so when this hears of it.
    Globals::Instance().AddListener(Prefs::nativeTextAlignment, engine::Bind<&SpeedAccuracyModView::PlaceStars>(this));
    UpdateStars();
}

void SpeedAccuracyModView::PlaceRows() {
    const auto widgetOf = [](const Ref<engine::Object>& row) { return row ? row->Get<engine::Widget>() : nullptr; };
    engine::Widget *first = widgetOf(elements_->accuracyContainer), *second = widgetOf(elements_->speedContainer);
    // Only the top anchor is taken over, so the speed row moves up into the place that the
    // inactive accuracy row leaves.
    if (first && second && !state_->IsAccActive()) second->topAnchor = first->topAnchor;
}

void SpeedAccuracyModView::placeStar(engine::Object& star, float part) {
    const engine::Vec3 place = star.LocalPosition();
    star.SetLocalPosition({kBarStart + kBarLength * part, place.y, place.z});
}

void SpeedAccuracyModView::PlaceStars() {
    const AdventureModElements& e = *elements_;
    const int questions = state_->GetNumberOfQuestions();
    if (state_->IsAccActive()) {
        const auto at = [&](int target) { return PartOf(target, questions); };
        // With no questions PartOf would give 1 for each target and pile the stars up at the bar's
        // end, hence the fixed places. Otherwise a target of 7 out of 10 stands at 0.7 of the
        // length.
        Place({e.accStar1, e.accStar2, e.accStar3},
              questions == 0 ? std::array{0.1f, 0.5f, 0.9f}
                             : std::array{at(state_->getAccuracyTarget1()), at(state_->getAccuracyTarget2()),
                                          at(state_->getAccuracyTarget3())});
    }
    if (state_->IsSpeedActive()) {
        const int longest = state_->getSpeedTarget1();
        // The speed bar runs backwards from full, so a star stands where the bar's end will be
        // when its time is up. With targets of 120, 90 and 60 the stars are at 0, 0.25 and 0.5.
        Place({e.speedStar1, e.speedStar2, e.speedStar3},
              {0, 1 - PartOf(state_->getSpeedTarget2(), longest), 1 - PartOf(state_->getSpeedTarget3(), longest)});
    }
}

void SpeedAccuracyModView::Frame() {
    if (state_ && elements_ && state_->IsModActive()) UpdateStars();
}

void SpeedAccuracyModView::UpdateStars() {
    const AdventureModElements& e = *elements_;
    if (state_->IsAccActive()) {
        const int right = state_->GetTotalCorrect(), questions = state_->GetNumberOfQuestions();
        // Of few questions a small part is none at all, but nobody has a star before the first answer.
        const bool hasBegun = right > 0 || questions == 0;
        Light({e.accStar1, e.accStar2, e.accStar3},
              {hasBegun && right >= state_->getAccuracyTarget1(), hasBegun && right >= state_->getAccuracyTarget2(),
               hasBegun && right >= state_->getAccuracyTarget3()});
        // The namespace is needed: inside the class a plain Show finds the menu's own method.
        game::Show(e.accuracybar, PartOf(right, questions), e.accuracyLabel, engine::Format("{}/{}", right, questions));
    }
    if (state_->IsSpeedActive()) {
        const int spent = state_->GetTimeSpent();
        // A star is still lit at exactly its target time and goes out after it, as the shrinking
        // bar passes its place.
        Light({e.speedStar1, e.speedStar2, e.speedStar3},
              {spent <= state_->getSpeedTarget1(), spent <= state_->getSpeedTarget2(),
               spent <= state_->getSpeedTarget3()});
        game::Show(e.speedBar, 1 - PartOf(spent, state_->getSpeedTarget1()), e.speedLabel,
                   ActivityState::GetTimeFormat(spent));
    }
}

}  // namespace game
