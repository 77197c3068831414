#pragma once

#include "game/presentation/conversation/conversation_ui_helper.h"
#include "game/presentation/conversation/conversation_ui_params.h"

namespace game {

class ConversationUIView;

/// A kind of question on the conversation's page: its widgets, and what it keeps of the question that shows. The page's
/// view has one of each, in `ConversationUIView::Start`, and is all that knows them.
///
/// The answer's event runs the adventure on, maybe to the next question on this very page: all that is to be known of
/// the answer is written before it, and nothing of the question is touched after it.
class QuestionMode : public engine::Component {
public:
    using Line = std::shared_ptr<ScriptContentVO>;
    using Lines = ConversationUIParams::Lines;

    /// Once, before anything else: `ui` is whole.
    void Join(ConversationUIView& view, const ConversationUIHelper& ui);

    /// In sight while such a question shows.
    virtual const engine::Ref<engine::Object>& Page() const = 0;
    /// Its words need the room that the question could take.
    virtual bool HasWords() const { return false; }

    /// Puts a question on the page, which is empty and in sight.
    virtual void SetUp(const ConversationUIParams& record, bool cheatShowAnswer) = 0;
    /// Takes it off again, and whatever still waited for it.
    virtual void Reset() = 0;
    virtual void SetButtonsEnabled(bool) {}
    /// Lays its words out afresh.
    virtual void RefreshGrids() {}

    // What the player said. False when it isn't an answer to this question.
    virtual bool OnVoiceRecognitionResult(const std::string&) { return false; }
    virtual bool OnWSVoiceResult(const List<std::string>&) { return false; }
    /// What the player has laid so far stays, for when the question comes again.
    virtual void KeepAttempt() {}
    /// Who comes back begins anew.
    virtual void ForgetAttempt() {}

protected:
    using Button = engine::Button;
    using Label = engine::Label;
    using Object = engine::Object;

    /// Listens to its own widgets.
    virtual void Bind() = 0;

    ConversationUIView& View() const { return *view_; }
    const ConversationUIHelper& Ui() const { return *ui_; }

    std::string AskedText(const ScriptContentVO& line) const;
    /// In the player's language where there is a translation.
    std::string AskedInNative(const ScriptContentVO& line) const;
    /// How the question is answered. When it can't be answered aloud, it is the text of the strings that speaks of no
    /// microphone, if there is one of that id.
    std::string Instructions(const ScriptContentVO& line, std::string_view silentId) const;
    /// In the language that the line is meant for.
    std::string AskedByKind(const ScriptContentVO& line) const;
    /// What the player says and reads on answers and words.
    std::string AnswerText(const ScriptContentVO& line) const;
    std::string AnswerByKind(const ScriptContentVO& line) const;
    std::string AnswerInNative(const ScriptContentVO& line) const;
    /// Is this what the line says, as heard or as read?
    bool Says(const ScriptContentVO& line, const std::string& text) const;

    /// Puts a question's text on its label, and the same in the other language behind the bubble's button.
    void ShowQuestion(const engine::Ref<Label>& label, const ScriptContentVO& line, const std::string& text,
                      int maxCharactersInLine = -1);
    /// As the label shows it, see `ILanguageService`.
    static std::string Prepare(const std::string& text, Label& label, int maxCharactersInLine = -1);
    /// An empty text leaves the label as it is.
    void SetPrepared(const engine::Ref<Label>& label, const std::string& text, int maxCharactersInLine = -1);
    /// A word of the player's, as last child. It is turned round where the page is.
    static Object& AddWord(Object& holder, const engine::Ref<Object>& original, const std::string& text);

    void SendAnswer(int code);
    /// Seen, heard and read, until the page is reset.
    static void ShowVerdict(const Button& button, bool isRight);

private:
    engine::Ref<ConversationUIView> view_;
    engine::Ref<const ConversationUIHelper> ui_;
};

}  // namespace game
