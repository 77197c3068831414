/*
 * Turns the A/B definition of the variation service into a list of tests, shows one of them on the
 * option buttons and turns a tap into a forced segment. A change of the definition or the patches
 * runs setDataProvider, SetTests and DisplayCurrentTest in that order; a tap goes through OnOption
 * to SelectOption. tests_ and overrideSelections_ run in parallel and are replaced together, and
 * testIndex() gives the place in both.
 */
#include "game/devtools/variations/ab_test_qa_object_view.h"

#include <algorithm>

#include "game/content/variations/variation_service.h"
#include "game/core/events/dispatcher.h"

namespace game {

using engine::Bind;

namespace {

constexpr int kNone = -1;

/// 0 for one that isn't there.
int IndexOf(const List<std::string>& ids, const std::string& id) {
    const auto found = std::ranges::find(ids, id);
    return found == ids.end() ? 0 : int(found - ids.begin());
}

ABTestQAObject Languages(const VariationVO& variations) {
    ABTestQAObject languages{.title = "Languages", .optionIDs = {}, .optionText = {}};
    for (const auto& [language, patches] : variations.Localization) languages.optionIDs.push_back(language);
    languages.optionText = languages.optionIDs;
    // IndexOf gives 0 for a language that isn't listed, so the first one is then shown as active.
    languages.activeOption = IndexOf(languages.optionIDs, GetPatchesHelper::getActiveLanguage());
    return languages;
}

ABTestQAObject Listed(const ABTestVO& test) {
    ABTestQAObject listed{.title = test.id, .optionIDs = {}, .optionText = {}};
    for (const TestSegmentVO& segment : test.segments) {
        listed.optionIDs.push_back(segment.id);
        listed.optionText.push_back(segment.id + " - " + std::to_string(segment.weight.value));
    }
    listed.activeOption = IndexOf(listed.optionIDs, GetPatchesHelper::GetActiveSegmentIDForTestID(test.id));
    return listed;
}

}  // namespace

void ABTestQAObjectView::Enabled() { SetStatus(""); }

void ABTestQAObjectView::Start() {
    if (resetAllTestsButton) resetAllTestsButton->onClick.AddOnce(Bind<&ABTestQAObjectView::ResetAllTests>(this));
    if (nextTestButton) nextTestButton->onClick.AddOnce(Bind<&ABTestQAObjectView::NextTest>(this));
    if (previousTestButton) previousTestButton->onClick.AddOnce(Bind<&ABTestQAObjectView::PreviousTest>(this));
    for (const auto& option : AllOptionViews)
        if (engine::Button* button = option ? option->Get<engine::Button>() : nullptr)
            button->onClick.AddOnce(Bind<&ABTestQAObjectView::OnOption>(this));
    // Either of the two may change first; setDataProvider does nothing until both the definition
    // and some patches are there.
    const auto rebuild = Bind<&ABTestQAObjectView::setDataProvider>(this);
    Dispatcher::Instance().AddListener(VariationServiceEvents::VARIATION_DEFINITION_CHANGED, rebuild);
    Globals::Instance().AddListener("variations.patches", rebuild);
    DisplayCurrentTest();
}

void ABTestQAObjectView::setDataProvider() {
    const VariationService& service = VariationService::Instance();
    // Leaves the present list as it is.
    if (!service.variationDefinition() || service.patches().empty()) return;
    const VariationVO& variations = service.variationDefinition()->variations;
    List<ABTestQAObject> tests;
    // A single language leaves nothing to choose, so it gets no entry.
    if (variations.Localization.size() > 1) tests.push_back(Languages(variations));
    for (const ABTestVO& test : variations.ABTests)
        if (!test.id.contains("mock") && !test.id.contains("Localization")) tests.push_back(Listed(test));
    SetTests(std::move(tests));
}

void ABTestQAObjectView::SetTests(List<ABTestQAObject> tests) {
    tests_ = std::move(tests);
    // One entry for each test, since refreshOptions and SelectOption index it by testIndex()
    // without a check.
    overrideSelections_.assign(tests_.size(), kNone);
    DisplayCurrentTest();
}

size_t ABTestQAObjectView::testIndex() const {
    const int count = int(tests_.size());
    // The remainder keeps the sign of testIndex_, so count is added before the second one. With 3
    // tests, -1 gives -1, then 2, the last test; 4 gives 1. An empty list must not get here, as it
    // would divide by zero.
    return count == 0 ? 0 : size_t((testIndex_ % count + count) % count);
}

void ABTestQAObjectView::Go(int tests) {
    testIndex_ += tests;
    DisplayCurrentTest();
}

void ABTestQAObjectView::DisplayCurrentTest() {
    const ABTestQAObject* test = currentTest();
    if (testTitleLabel) testTitleLabel->SetText(test && !test->title.empty() ? test->title : "Null Test");
    refreshStatusLabel();
    // Only the first button speaks for an empty list. The return also keeps refreshOptions from
    // following a null test.
    if (!test) {
        if (!AllOptionViews.empty() && AllOptionViews.front()) AllOptionViews.front()->SetText("No tests Loaded");
        return;
    }
    // Buttons are matched to options by place. With 2 options and 4 buttons, the last two are
    // hidden.
    for (size_t i = 0; i < AllOptionViews.size(); ++i) {
        ABTestOptionView* option = AllOptionViews[i].Get();
        if (!option) continue;
        const bool isThere = i < test->optionIDs.size();
        if (isThere) {
            option->Value = test->optionIDs[i];
            option->SetText(test->optionText[i]);
            option->index = int(i);
        }
        option->object().SetActive(isThere);
    }
    refreshOptions();
    // Comes last, when it is settled which buttons are shown.
    if (optionsGrid) optionsGrid->Reposition();
}

// Needs a current test; both callers check that first. With option 0 active and nothing chosen,
// button 0 is SelectedAndActive. Once 2 is chosen, button 0 becomes ActiveNotSelected, button 2
// SelectedNotActive and the others NotSelected.
void ABTestQAObjectView::refreshOptions() {
    using State = ABTestOptionView::State;
    const int active = currentTest()->activeOption, selected = overrideSelections_[testIndex()];
    for (size_t i = 0; i < AllOptionViews.size(); ++i) {
        if (!AllOptionViews[i]) continue;
        State state = State::NotSelected;
        if (int(i) == active)
            state = selected == kNone ? State::SelectedAndActive : State::ActiveNotSelected;
        else if (int(i) == selected)
            state = State::SelectedNotActive;
        AllOptionViews[i]->SetState(state);
    }
}

// All option buttons share this handler, so the pressed one has to be asked for.
void ABTestQAObjectView::OnOption() {
    if (const engine::Button* button = engine::Button::Current()) SelectOption(button->object());
}

void ABTestQAObjectView::SelectOption(const engine::Object& object) {
    const ABTestQAObject* test = currentTest();
    const auto* option = object.Get<ABTestOptionView>();
    if (!test || !option) return;
    const bool isActive = option->index == test->activeOption;
    // The active option is stored as kNone, never by its index. That is why refreshOptions can
    // take kNone to mean that the active one stays selected.
    overrideSelections_[testIndex()] = isActive ? kNone : option->index;
    if (isActive)
        GetPatchesHelper::dontForceABTestSegment(test->title);
    else
        GetPatchesHelper::forceABTestSegment(test->title, option->Value);
    refreshOptions();
    refreshStatusLabel();
}

void ABTestQAObjectView::ResetAllTests() {
    GetPatchesHelper::resetABTests();
    SetStatus("Restart App to Reset AB Tests");
    remove();
}

// Hides the grid's object; nothing in this class shows it again.
void ABTestQAObjectView::remove() {
    if (optionsGrid) optionsGrid->object().SetActive(false);
}

void ABTestQAObjectView::refreshStatusLabel() {
    // Looks at all tests, not just the shown one, so the notice stays while the tester goes on to
    // others.
    const bool isChanged = std::ranges::any_of(overrideSelections_, [](int option) { return option != kNone; });
    SetStatus(isChanged ? "You need to restart the app to see changes" : "");
}

void ABTestQAObjectView::SetStatus(std::string_view text) {
    if (statusLabel) statusLabel->SetText(text);
}

}  // namespace game
