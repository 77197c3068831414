#include "game/devtools/answer_step.h"

#include "engine/app/script.h"
#include "engine/core/format.h"
#include "engine/scene/world.h"
#include "engine/text/number.h"
#include "engine/widgets/touch_events.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/presentation/conversation/conversation_ui_helper.h"
#include "game/presentation/conversation/conversation_ui_params.h"
#include "game/ui/confirm_view.h"

namespace game {

using engine::Label;
using engine::Object;
using engine::Script;
using Lines = ConversationUIParams::Lines;

namespace {

constexpr int kPatience = 30 * 60;

/// Hears what is asked, so that the answers are known.
class Asked {
public:
    static Asked& Instance() { return engine::Single<Asked>(); }
    void Begin() {
        Dispatcher::Instance().AddListener(AdvEvent::SHOW_CONVERSATION_UI, engine::Bind<&Asked::OnQuestion>(this));
        Dispatcher::Instance().AddListener(AdvEvent::HIDE_CONVERSATION_UI, engine::Bind<&Asked::OnHidden>(this));
    }
    std::shared_ptr<ConversationUIParams> question;

private:
    void OnQuestion(const std::shared_ptr<ConversationUIParams>& asked) { question = asked; }
    void OnHidden() { question = nullptr; }
};

/// Where a finger meets the object, if it does.
std::optional<engine::Vec2> Reach(const Object& object) {
    const auto place = Script::Shown(object);
    const auto hit = place ? engine::TouchEvents::Instance().At(*place) : std::nullopt;
    return hit && hit->object.Get() == &object ? place : std::nullopt;
}

void Tap(Script& script, const Object& object) {
    for (int i = 0; i < 120 && !Reach(object); ++i) script.Frames(1);
    const auto place = Reach(object);
    if (!place) throw Script::Error(engine::Format("\"{}\" can't be tapped", object.Name()));
    script.Tap(*place);
}

/// The word's tile or the answer's card: whatever below takes a finger and reads so.
Object* Reading(const Object& holder, const std::string& text) {
    for (Object* child : holder.Children()) {
        const Label* label = child->IsDoomed() ? nullptr : child->GetBelow<Label>();
        if (label && label->Text() == text) return child;
    }
    return nullptr;
}

Object& Find(const Object& holder, const std::string& text) {
    if (Object* found = Reading(holder, text)) return *found;
    throw Script::Error(engine::Format("there is no \"{}\"", text));
}

/// The player's own words as the page shows them.
struct Speaker {
    const ConversationUIParams& question;
    std::string operator()(const ScriptContentVO& line) const {
        return line.textInstructed(question.playerIsMale, !question.speaker || question.speaker->isMale());
    }
};

void Choose(Script& script, const ConversationUIHelper& page, const ConversationUIParams& question, bool isRight) {
    const Lines& answers = isRight ? question.correctAnswers : question.incorrectAnswers;
    const std::string text = answers.front()->textByKind(
        question.playerIsMale, !question.speaker || question.speaker->isMale());
    for (const auto& [button, label] : {std::pair(page.button1, page.button1Label), {page.button2, page.button2Label},
                                        {page.button3, page.button3Label}, {page.button4, page.button4Label}})
        if (button->object().IsActive() && label->Text() == text) return Tap(script, button->object());
    throw Script::Error(engine::Format("no answer reads \"{}\"", text));
}

void BuildSentence(Script& script, const ConversationUIHelper& page, const ConversationUIParams& question,
                   bool isRight) {
    if (!page.wordScrambleSentenceTable->object().Children().empty())
        Tap(script, page.wordScrambleClearButton->object());
    const Speaker text{question};
    for (const auto& word : question.correctAnswers) {
        Tap(script, Find(page.wordScrambleAvailableTable->object(), text(*word)));
        script.Frames(10);
        if (!isRight) break;
    }
    Tap(script, page.wordScrambleSubmitButton->object());
}

void Sort(Script& script, const ConversationUIHelper& page, const ConversationUIParams& question, bool isRight) {
    const Speaker text{question};
    for (const auto& [title, words] : question.sortingAnswers) {
        if (title == "distractors") continue;
        const Object& category = Find(page.sortingCategoryGrid->object(), title);
        for (const auto& word : words) {
            const Object* tile = Reading(page.sortingAvailableTable->object(), text(*word));
            // It lies there since the last attempt.
            if (!tile) continue;
            const auto from = Reach(*tile);
            if (!from) throw Script::Error(engine::Format("\"{}\" can't be taken", text(*word)));
            script.Drag(*from, *Script::Shown(category), 0.3);
            script.Frames(15);
            if (!isRight) return Tap(script, page.sortingSubmitButton->object());
        }
    }
    Tap(script, page.sortingSubmitButton->object());
}

void Rate(Script& script, const ConversationUIHelper& page, int stars) {
    if (stars == 0) return Tap(script, page.ratingNAButton->object());
    const engine::Object& row = page.ratingSlider->object();
    const engine::Rect area = row.Get<engine::Widget>()->LocalRect();
    const engine::Vec3 star = row.ToWorld({area.x + area.width * (float(stars) - 0.5f) / 5, area.y + area.height / 2, 0});
    for (const engine::Camera* camera : engine::Camera::All())
        if (camera->Sees(row.Layer())) return script.Tap(camera->WorldToScreen(star).XY());
}

/// Waits for a question that can be answered; none when nobody asks.
std::shared_ptr<ConversationUIParams> NextQuestion(Script& script) {
    for (int i = 0; i < kPatience; ++i) {
        const auto* page = engine::World::Instance().FindFirst<ConversationUIHelper>();
        const auto& question = Asked::Instance().question;
        if (question && page && page->button1->IsEnabled() && !question->correctAnswers.empty()) return question;
        for (const auto* prompt : engine::World::Instance().FindAll<ConfirmView>())
            if (prompt->confirmButton && Reach(prompt->confirmButton->object())) Tap(script, prompt->confirmButton->object());
        script.Frames(1);
    }
    throw Script::Error("nobody asks anything");
}

void Answer(Script& script, const std::string& how) {
    const auto stars = engine::text::ParseInt(how);
    const bool isRight = how == "right";
    if (!stars && !isRight && how != "wrong") throw Script::Error("expected \"right\", \"wrong\" or stars");
    const auto question = NextQuestion(script);
    // The page comes in.
    script.Frames(20);
    const auto* page = engine::World::Instance().FindFirst<ConversationUIHelper>();
    switch (question->mode) {
        case ConversationUIMode::CHOICE: Choose(script, *page, *question, isRight); break;
        case ConversationUIMode::WORDSCRAMBLE: BuildSentence(script, *page, *question, isRight); break;
        case ConversationUIMode::SORTING: Sort(script, *page, *question, isRight); break;
        case ConversationUIMode::FEEDBACK: Rate(script, *page, int(stars.value_or(5))); break;
    }
    if (Asked::Instance().question == question) Asked::Instance().question = nullptr;
}

}  // namespace

void AddAnswerStep(Script& script) {
    Asked::Instance();
    script.Add("answer", &Answer);
    script.Add("question", [](Script& player, const std::string&) { NextQuestion(player); });
}

}  // namespace game
