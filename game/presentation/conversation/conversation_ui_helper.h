#pragma once

#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/layout/scroll_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "game/ui/texts/ui_word_cloud.h"

namespace game {

/// The widgets that the conversation's page is made of, for `ConversationUIView`. The layout sets all of them.
///
/// A button's parent, or the button itself, may have the children "CorrectAnswer", with a
/// `ConversationCorrectAnswerDeactivate`, and "WrongAnswer": what plays when it was the answer.
struct ConversationUIHelper : engine::Component {
    using Button = engine::Ref<engine::Button>;
    using Label = engine::Ref<engine::Label>;
    using Object = engine::Ref<engine::Object>;

    Button button1, button2, button3, button4;
    Label button1Label, button2Label, button3Label, button4Label;

    // The two tabs and their pages.
    engine::Ref<engine::Toggle> questions, history;
    Object currentQuestionPanel, conversationHistoryPanel;
    engine::Ref<engine::ScrollView> scrollView;
    engine::Ref<engine::ScrollBar> scrollBar;
    engine::Ref<engine::Layout> messageGrid;
    /// Copied for each line of the history. Its first label shows the line.
    Object messageTemplate;

    Label questionProgressLabel, questionLabel;
    /// A page for each kind of question.
    Object choicePanel, wordScramblePanel, feedbackPanel, sortingPanel;
    Label choiceInstructionsLabel, wordScrambleInstructionsLabel, feedbackInstructionsLabel, sortingInstructionLabel;

    Button wordScrambleSubmitButton, wordScrambleClearButton;
    engine::Ref<UIWordCloud> wordScrambleSentenceTable, wordScrambleAvailableTable;
    /// Copied for each word.
    Object wordScrambleTextTemplate;

    Button sortingSubmitButton, sortingClearButton;
    engine::Ref<engine::Grid> sortingCategoryGrid;
    engine::Ref<engine::Layout> sortingAvailableTable;
    /// Copied for each category: its first label is the title, and its `UIWordCloud` takes the words.
    Object sortingCategoryTemplate;
    /// Copied for each word.
    Object sortingWordTemplate;

    engine::Ref<engine::Slider> ratingSlider;
    Button ratingNAButton;
    Label ratingQuestion;

    static constexpr auto Fields() {
        using engine::Field;
        using H = ConversationUIHelper;
        return ListFields(
            Field("button1", &H::button1), Field("button2", &H::button2), Field("button3", &H::button3),
            Field("button4", &H::button4), Field("button1Label", &H::button1Label),
            Field("button2Label", &H::button2Label), Field("button3Label", &H::button3Label),
            Field("button4Label", &H::button4Label), Field("questions", &H::questions), Field("history", &H::history),
            Field("currentQuestionPanel", &H::currentQuestionPanel),
            Field("conversationHistoryPanel", &H::conversationHistoryPanel), Field("scrollView", &H::scrollView),
            Field("scrollBar", &H::scrollBar), Field("messageGrid", &H::messageGrid),
            Field("messageTemplate", &H::messageTemplate), Field("questionProgressLabel", &H::questionProgressLabel),
            Field("questionLabel", &H::questionLabel), Field("choicePanel", &H::choicePanel),
            Field("wordScramblePanel", &H::wordScramblePanel), Field("feedbackPanel", &H::feedbackPanel),
            Field("sortingPanel", &H::sortingPanel), Field("choiceInstructionsLabel", &H::choiceInstructionsLabel),
            Field("wordScrambleInstructionsLabel", &H::wordScrambleInstructionsLabel),
            Field("feedbackInstructionsLabel", &H::feedbackInstructionsLabel),
            Field("sortingInstructionLabel", &H::sortingInstructionLabel),
            Field("wordScrambleSubmitButton", &H::wordScrambleSubmitButton),
            Field("wordScrambleClearButton", &H::wordScrambleClearButton),
            Field("wordScrambleSentenceTable", &H::wordScrambleSentenceTable),
            Field("wordScrambleAvailableTable", &H::wordScrambleAvailableTable),
            Field("wordScrambleTextTemplate", &H::wordScrambleTextTemplate),
            Field("sortingSubmitButton", &H::sortingSubmitButton), Field("sortingClearButton", &H::sortingClearButton),
            Field("sortingCategoryGrid", &H::sortingCategoryGrid),
            Field("sortingAvailableTable", &H::sortingAvailableTable),
            Field("sortingCategoryTemplate", &H::sortingCategoryTemplate),
            Field("sortingWordTemplate", &H::sortingWordTemplate), Field("ratingSlider", &H::ratingSlider),
            Field("ratingNAButton", &H::ratingNAButton), Field("ratingQuestion", &H::ratingQuestion));
    }
};

}  // namespace game
