/*
 * Leads a line through its prompts and results by means of a table. An input goes through `Take`,
 * which looks up the next state in `Row` and hands it to `contentState`. That runs `Enter`, which
 * sets what the screen shows, allows recording or raises events, and then stores and publishes the
 * state. Entering `FULL_PROMPT_1` moves on to the next line, so the table uses it as the way out
 * of a finished one.
 */
#include "game/speech/lessons/content_state_machine.h"

#include <optional>

#include "engine/core/log.h"
#include "game/core/events/dispatcher.h"
#include "game/speech/lessons/data.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/speech/lessons/recorder.h"

namespace game::pronunciation {

using engine::Bind;
using engine::Log;
using Vars = PronunciationVars;

/// Where each input leads from a state; none where it is refused.
struct ContentStateMachine::Row {
    std::array<std::optional<ContentState>, kInputs> to;

    static const Row& Of(ContentState state) {
        using enum ContentState;
        constexpr std::nullopt_t no = std::nullopt;
        // Rows are found by the state's number and columns by the `Input` number, so both must
        // keep the order of their enums. A new state needs its row at the same place.
        static const std::array<Row, 10> rows{{
            // Unrecognized, Correct, Incorrect, "ACK", "RETRY"
            {{UNREGOGNIZED_1, CORRECT, INCORRECT_1, no, no}},        // FULL_PROMPT_1
            {{no, no, no, FULL_PROMPT_1, no}},                       // CORRECT
            {{no, no, no, FULL_PROMPT_2, FULL_PROMPT_2}},            // UNREGOGNIZED_1
            {{UNRECOGNIZED_2, CORRECT, INCORRECT_1, no, no}},        // FULL_PROMPT_2
            {{no, no, no, FULL_PROMPT_1, FULL_PROMPT_2}},            // UNRECOGNIZED_2
            {{no, no, no, WORD_PROMPT_1, FULL_PROMPT_2}},            // INCORRECT_1
            {{UNRECOGNIZED_WORD_1, CORRECT, INCORRECT_2, no, no}},   // WORD_PROMPT_1
            {{no, no, no, FULL_PROMPT_1, WORD_PROMPT_2}},            // INCORRECT_2
            {{no, no, no, WORD_PROMPT_2, WORD_PROMPT_2}},            // UNRECOGNIZED_WORD_1
            {{UNRECOGNIZED_WORD_1, CORRECT, INCORRECT_2, no, no}},   // WORD_PROMPT_2
        }};
        return rows[size_t(state)];
    }
};

void ContentStateMachine::Begin() {
    Dispatcher::Instance().AddListener("ACK", Bind<&ContentStateMachine::Ack>(this));
    Dispatcher::Instance().AddListener("RETRY", Bind<&ContentStateMachine::Retry>(this));
}

void ContentStateMachine::Reset() {
    Globals::Instance().Set(Vars::GAMEPLAY_STATE, State::SentencePrompt);
    // Set directly and not through `contentState`, because entering `FULL_PROMPT_1` calls
    // `NextLine`, which would pass over the first line.
    contentState_ = ContentState::FULL_PROMPT_1;
}

// A wrong line runs like this: `kIncorrect` leads from `FULL_PROMPT_1` to `INCORRECT_1`, `kAck` to
// `WORD_PROMPT_1`, `kCorrect` to `CORRECT`, and `kAck` to `FULL_PROMPT_1` with the next line.
bool ContentStateMachine::Take(Input input) {
    const auto next = Row::Of(contentState_).to[input];
    if (next) contentState(*next);
    return next.has_value();
}

void ContentStateMachine::Unrecognized() {
    if (!Take(kUnrecognized)) Log::Error("Calling Unrecognized at the worng time.");
}

void ContentStateMachine::Correct() {
    if (!Take(kCorrect)) Log::Error("Calling Correct at the worng time.");
}

void ContentStateMachine::Incorrect() {
    if (!Take(kIncorrect)) Log::Error("Calling Incorrect at the worng time.");
}

void ContentStateMachine::Ack() {
    if (!Take(kAck)) Log::Error("Calling Ack at the worng time.");
}

void ContentStateMachine::Retry() {
    if (!Take(kRetry)) Log::Error("There is nothing to try again.");
}

void ContentStateMachine::Skip() {
    // Its result would be taken for the next line's.
    Recorder::Instance().Abort();
    // Goes past the table, so it works from states where "ACK" is refused or leads elsewhere.
    contentState(ContentState::FULL_PROMPT_1);
}

// The table itself tells prompts apart: the two full and the two word prompts are the states that
// accept `kCorrect`.
bool ContentStateMachine::IsPrompt() const { return Row::Of(contentState_).to[kCorrect].has_value(); }

bool ContentStateMachine::LeadsOn() const {
    const Row& row = Row::Of(contentState_);
    // After `UNREGOGNIZED_1` both inputs lead to `FULL_PROMPT_2`, so going on is just another try
    // and the answer is false. In a prompt both are refused and hence equal too, which is why
    // `IsPrompt` is asked first.
    return IsPrompt() || row.to[kAck] != row.to[kRetry];
}

void ContentStateMachine::contentState(ContentState state) {
    if (engine::EnumInfoOf<ContentState>().NameOf(int(state)).empty())
        Log::Error("Unhandled state transistion");
    else
        Enter(state);
    // Stored after `Enter`, so a listener called from there must not change the state itself: this
    // line would overwrite it. It is stored before it is published, so listeners of
    // `CONTENT_STATE` read the new one.
    contentState_ = state;
    Globals::Instance().Set(Vars::CONTENT_STATE, state);
}

void ContentStateMachine::Enter(ContentState state) {
    using enum ContentState;
    Globals& globals = Globals::Instance();
    const auto show = [&](State shown) { globals.Set(Vars::GAMEPLAY_STATE, shown); };
    const auto prompt = [&](State shown) {
        show(shown);
        globals.Set(Vars::RECORDING_ENABLED, true);
    };
    switch (state) {
        case FULL_PROMPT_1:
            show(State::SentencePrompt);
            return NextLine();
        // Sets no `GAMEPLAY_STATE` of its own. The event alone tells that the line was right.
        case CORRECT: return Dispatcher::Instance().Dispatch("CORRECT");
        case UNREGOGNIZED_1: return show(State::Unrecognized);
        case FULL_PROMPT_2: return prompt(State::SentencePrompt);
        // The second failure shows another screen because "ACK" now leads to the next line, while
        // after the first it repeats this one.
        case UNRECOGNIZED_2: return show(State::UnrecognizedSkip);
        case INCORRECT_1: return show(State::Incorrect);
        case WORD_PROMPT_1:
            // Done on the first word prompt only. `WORD_PROMPT_2` asks for the word that is
            // already set.
            PromptWord();
            return prompt(State::WordPrompt);
        case INCORRECT_2: return show(State::IncorrectSkip);
        case UNRECOGNIZED_WORD_1: return show(State::UnrecognizedSkip);
        case WORD_PROMPT_2: return prompt(State::WordPrompt);
    }
}

void ContentStateMachine::NextLine() {
    Recorder::Instance().Reset();
    Dispatcher& dispatcher = Dispatcher::Instance();
    // Asked before `Advance`: on the last line the lesson is reported complete and the position
    // stays where it is.
    if (Data::Last()) return dispatcher.Dispatch("GAMEPLAY_COMPLETE");
    Data::Advance();
    // From here on `Data` speaks of the new line. A phoneme gets its own event, with neither an
    // actor in focus nor a prompt played.
    if (Data::IsPhoneme()) return dispatcher.Dispatch("CHANGING_FOCUS_PHONEME");
    dispatcher.Dispatch("FOCUS_ACTOR", Data::Actor());
    dispatcher.Dispatch("PLAY_PROMPT_AUDIO");
}

void ContentStateMachine::PromptWord() {
    // The worst word has to be picked before `WORST` is set to 0. After that the word stands
    // alone, so its index is 0 and the ratings shrink to a single entry.
    Data::Set(Data::Worst(), "");
    Globals::Instance().Set(Vars::WORST, 0);
    Globals::Instance().Set(Vars::RATINGS, Share(Array<bool>{true}));
}

}  // namespace game::pronunciation
