#pragma once

#include "game/adventure/records/script_content_vo.h"

namespace game {

enum class ConversationUIMode { CHOICE, WORDSCRAMBLE, FEEDBACK, SORTING };
constexpr auto EnumMembers(ConversationUIMode) {
    using engine::EnumMember;
    return std::array{EnumMember{"CHOICE", 0}, EnumMember{"WORDSCRAMBLE", 1}, EnumMember{"FEEDBACK", 2},
                      EnumMember{"SORTING", 3}};
}

/// One question for the conversation's page.
struct ConversationUIParams {
    using Lines = List<std::shared_ptr<ScriptContentVO>>;

    ConversationUIMode mode = ConversationUIMode::CHOICE;
    std::shared_ptr<ScriptContentVO> question;
    std::shared_ptr<ScriptContentVO> instructions;
    /// The whole sentence.
    std::shared_ptr<ScriptContentVO> wordScrambleCorrectAnswer;
    /// By the category's title, then the entry "distractors".
    Dictionary<std::string, Lines> sortingAnswers;
    /// The categories themselves, by title.
    Dictionary<std::string, std::shared_ptr<ScriptContentVO>> sortingTitles;
    /// Empty: there is nothing to ask.
    Lines correctAnswers;
    Lines incorrectAnswers;
    /// From 0.
    int inputIndex = 0;
    int inputCount = 0;
    std::string conversationHistory;
    std::shared_ptr<ActorVO> speaker;
    bool playerIsMale = false;
    bool shuffle = false;
    /// What the last attempt had put into the sentence; the page fills it.
    std::string wordScramblePreviousAnswerIndices;
    int randomSeed = 0;
};

}  // namespace game
