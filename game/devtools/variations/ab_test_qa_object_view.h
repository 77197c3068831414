#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/layout/grid.h"
#include "game/core/store/collections.h"
#include "game/devtools/variations/ab_test_option_view.h"

namespace game {

/// An A/B test as the panel lists it; the languages of the content are listed as one, too.
struct ABTestQAObject {
    std::string title;
    /// The segments' ids, and what their buttons say.
    List<std::string> optionIDs, optionText;
    /// Which of them the device runs.
    int activeOption = 0;
};

/// A panel for testers: goes through the A/B tests and puts the device into other segments, from the next start on.
class ABTestQAObjectView : public engine::Component {
public:
    engine::Ref<engine::Grid> optionsGrid;
    engine::Ref<engine::Label> testTitleLabel, statusLabel;
    engine::Ref<engine::Button> resetAllTestsButton, nextTestButton, previousTestButton;
    /// Each with a button beside it. Options beyond their number aren't shown.
    std::vector<engine::Ref<ABTestOptionView>> AllOptionViews;

    /// Lists the tests anew, without the marks of what was chosen here.
    void setDataProvider();
    const List<ABTestQAObject>& tests() const { return tests_; }
    void SetTests(List<ABTestQAObject> tests);
    /// Of the test that is shown; 0 when there is none.
    size_t testIndex() const;
    const ABTestQAObject* currentTest() const { return tests_.empty() ? nullptr : &tests_[testIndex()]; }

    // Beyond the last test comes the first.
    void PreviousTest() { Go(-1); }
    void NextTest() { Go(1); }
    void DisplayCurrentTest();
    /// An object with an `ABTestOptionView`. Choosing what the device runs takes back what was chosen instead.
    void SelectOption(const engine::Object& option);
    void ResetAllTests();
    void remove();

    static constexpr auto Fields() {
        using engine::Field;
        using V = ABTestQAObjectView;
        return ListFields(Field("optionsGrid", &V::optionsGrid), Field("testTitleLabel", &V::testTitleLabel),
                          Field("statusLabel", &V::statusLabel), Field("resetAllTestsButton", &V::resetAllTestsButton),
                          Field("nextTestButton", &V::nextTestButton),
                          Field("previousTestButton", &V::previousTestButton),
                          Field("AllOptionViews", &V::AllOptionViews));
    }

protected:
    void Enabled() override;
    void Start() override;

private:
    void Go(int tests);
    void OnOption();
    void refreshStatusLabel();
    void refreshOptions();
    void SetStatus(std::string_view text);

    List<ABTestQAObject> tests_;
    /// For each test the option chosen here, or -1.
    List<int> overrideSelections_;
    /// Counts on beyond both ends of the list.
    int testIndex_ = 0;
};

}  // namespace game
