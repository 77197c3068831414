#pragma once

#include "game/presentation/conversation/questions/question_mode.h"

namespace game {

/// A sentence is made of its words, maybe with some too many. A word is known by its place in the unshuffled list,
/// since a sentence may hold the same one twice.
class WordScrambleMode : public QuestionMode {
public:
    const engine::Ref<Object>& Page() const override { return Ui().wordScramblePanel; }
    bool HasWords() const override { return true; }
    void SetUp(const ConversationUIParams& record, bool cheatShowAnswer) override;
    void Reset() override;
    void SetButtonsEnabled(bool enabled) override;
    void RefreshGrids() override;
    bool OnWSVoiceResult(const List<std::string>& words) override;
    void KeepAttempt() override;
    void ForgetAttempt() override { SetAttempt(""); }

protected:
    /// Words are dragged in and out without a press.
    void LateFrame() override { ShowButtons(); }

private:
    struct Tile {
        engine::Ref<Object> object;
        Line word;
    };
    void Bind() override;
    /// Takes a word to the sentence's end, or out of it.
    void wordButtonClicked(int place);
    void onWSClearButtonClicked();
    void onWSSubmitButtonClicked();
    /// -1 when all words of this text have their tiles.
    int FindUniqueIndexOfText(const std::string& text, const Lines& words) const;
    /// The laid words as they are read.
    List<int> Sentence() const;
    bool IsInSentence(int place) const;
    /// Is a tile's word what was heard, however it is written?
    bool SoundsLike(const ScriptContentVO& line, const std::string& word) const;
    /// What the player has put together, for the next time that this question comes; empty for nothing.
    void SetAttempt(const std::string& places);
    /// There is something to check or to clear once a word is laid.
    void ShowButtons();

    Dictionary<int, Tile> tiles_;
    Line wsCorrectAnswer_;
    /// The sentence that the last attempt was made at; empty for none.
    std::string wsAttemptedId_;
    engine::LaterCall spokenSubmit_;
    bool isEnabled_ = true;
};

}  // namespace game
