#pragma once

#include <array>

#include "engine/core/enums.h"
#include "engine/core/instances.h"

namespace game::pronunciation {

/// The way of one line: it is asked for, the player says it, and hears how it was. A line that was said wrongly goes on
/// with its worst word alone. The next line begins with `FULL_PROMPT_1`.
///
/// The recorder reports what it heard; the screen raises "ACK" to go on and "RETRY" to say it once more. What doesn't
/// fit the state is logged and changes nothing.
class ContentStateMachine {
public:
    enum class ContentState {
        FULL_PROMPT_1,
        CORRECT,
        UNREGOGNIZED_1,
        FULL_PROMPT_2,
        UNRECOGNIZED_2,
        INCORRECT_1,
        WORD_PROMPT_1,
        INCORRECT_2,
        UNRECOGNIZED_WORD_1,
        WORD_PROMPT_2
    };
    /// What the screen shows.
    enum class State { SentencePrompt, Incorrect, IncorrectSkip, Unrecognized, UnrecognizedSkip, WordPrompt };

    static ContentStateMachine& Instance() { return engine::Single<ContentStateMachine>(); }
    void Begin();

    /// Before a lesson's first line. That one is published by the session.
    void Reset();

    void Unrecognized();
    void Correct();
    void Incorrect();
    void Ack();
    void Retry();
    /// On to the next line, whatever became of this one.
    void Skip();

    ContentState contentState() const { return contentState_; }
    /// Is the player asked to say something?
    bool IsPrompt() const;
    /// Does going on lead to anything else than trying again?
    bool LeadsOn() const;
    /// First does what the new state begins with. Its listeners still see the old one then.
    void contentState(ContentState state);

private:
    enum Input { kUnrecognized, kCorrect, kIncorrect, kAck, kRetry, kInputs };
    struct Row;

    /// False when the state doesn't take it.
    bool Take(Input input);
    void Enter(ContentState state);
    void NextLine();
    void PromptWord();

    ContentState contentState_ = ContentState::FULL_PROMPT_1;
};

constexpr auto EnumMembers(ContentStateMachine::ContentState) {
    using engine::EnumMember;
    return std::array{EnumMember{"FULL_PROMPT_1", 0},  EnumMember{"CORRECT", 1},
                      EnumMember{"UNREGOGNIZED_1", 2}, EnumMember{"FULL_PROMPT_2", 3},
                      EnumMember{"UNRECOGNIZED_2", 4}, EnumMember{"INCORRECT_1", 5},
                      EnumMember{"WORD_PROMPT_1", 6},  EnumMember{"INCORRECT_2", 7},
                      EnumMember{"UNRECOGNIZED_WORD_1", 8}, EnumMember{"WORD_PROMPT_2", 9}};
}
constexpr auto EnumMembers(ContentStateMachine::State) {
    using engine::EnumMember;
    return std::array{EnumMember{"SentencePrompt", 0}, EnumMember{"Incorrect", 1},
                      EnumMember{"IncorrectSkip", 2},  EnumMember{"Unrecognized", 3},
                      EnumMember{"UnrecognizedSkip", 4}, EnumMember{"WordPrompt", 5}};
}

}  // namespace game::pronunciation
