#pragma once

#include "game/presentation/conversation/questions/question_mode.h"

namespace game {

/// Words are dragged to their categories; some belong to none.
class SortingMode : public QuestionMode {
public:
    const engine::Ref<Object>& Page() const override { return Ui().sortingPanel; }
    bool HasWords() const override { return true; }
    void SetUp(const ConversationUIParams& record, bool cheatShowAnswer) override;
    void Reset() override;
    void SetButtonsEnabled(bool enabled) override;
    void RefreshGrids() override;

protected:
    /// Words are dragged by many hands: their own, a key's, a script's.
    void LateFrame() override;

private:
    void Bind() override;
    /// The categories share the width, or the height on an upright screen.
    void FitCells();
    /// There is something to check or to clear once a word is sorted.
    void ShowButtons();
    void onSortingSubmitButtonClicked();
    void onSortingClearButtonClicked();
    bool WordSortedCorrectly(std::string_view word, std::string_view category) const;

    Dictionary<std::string, Lines> sortingWords_;
    List<engine::Ref<Object>> wordsToSort_;
    bool isEnabled_ = true;
};

}  // namespace game
