#pragma once

#include "engine/core/fields.h"
#include "engine/scene/component.h"
#include "game/presentation/conversation/conversation_ui_params.h"

namespace game {

/// Asks questions on the conversation's page without an adventure, for a scene that shows what it looks like. F1 to F9
/// show one each, and an answer leads to the next; F10 goes on to another language,
/// F12 to another state of the microphone.
class SampleQuestions : public engine::Component {
public:
    /// In the language of the course and in the player's.
    struct Line {
        std::string text, native;
        static constexpr auto Fields() {
            return ListFields(engine::Field("text", &Line::text), engine::Field("native", &Line::native));
        }
    };
    struct Category {
        std::string title;
        std::vector<Line> words;
        static constexpr auto Fields() {
            return ListFields(engine::Field("title", &Category::title), engine::Field("words", &Category::words));
        }
    };
    struct Question {
        ConversationUIMode mode = ConversationUIMode::CHOICE;
        Line question, instructions, sentence;
        std::vector<Line> right, wrong;
        std::vector<Category> categories;
        bool isSpoken = true;
        static constexpr auto Fields() {
            using engine::Field;
            using Q = Question;
            return ListFields(Field("mode", &Q::mode), Field("question", &Q::question),
                              Field("instructions", &Q::instructions), Field("sentence", &Q::sentence),
                              Field("right", &Q::right), Field("wrong", &Q::wrong),
                              Field("categories", &Q::categories), Field("isSpoken", &Q::isSpoken));
        }
    };
    std::vector<Question> questions;
    /// Their ids; the first one at the start.
    std::vector<std::string> languages;
    /// The object that the page's view is to stand on.
    engine::Ref<engine::Object> page;

    static constexpr auto Fields() {
        return ListFields(engine::Field("questions", &SampleQuestions::questions),
                          engine::Field("languages", &SampleQuestions::languages),
                          engine::Field("page", &SampleQuestions::page));
    }

protected:
    void Created() override;
    void Start() override;
    void Frame() override;

private:
    void Show(int question);
    void ShowNext() { Show(shown_ + 1); }
    void OnAnswer(int answer);
    void ShowNextMicrophone();

    int shown_ = -1;
    size_t language_ = 0, microphone_ = 0;
    engine::LaterCall next_;
};

}  // namespace game
