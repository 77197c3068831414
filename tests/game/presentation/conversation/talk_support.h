/*
 * Builds the conversation page from its template under the test's root, puts questions to it and
 * reads back what it answers. A question goes in as a record sent with SHOW_CONVERSATION_UI, and
 * what the page dispatches in return is appended to one list by three listeners. Taking the events
 * empties that list, so a check sees what has happened since the one before. An active goal is in
 * place before the page is made, and time passes only when a test runs the app by hand.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/widgets/widget_types.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/presentation/conversation/conversation_ui_view.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"

/// The conversation's page in an adventure whose goal is being played. Its events are written down in their order:
/// "begin" and "complete" of an effect, and the answers' numbers.
class TalkTest : public ViewsTest {
public:
    using Params = game::ConversationUIParams;
    using Mode = game::ConversationUIMode;
    using Line = std::shared_ptr<game::ScriptContentVO>;

    // The listeners are added last, after the page's first frames, so nothing dispatched while the
    // page starts gets into the list of events.
    TalkTest() {
        engine::RegisterRenderTypes();
        engine::RegisterSpaceTypes();
        engine::RegisterWidgetTypes();
        game::RegisterUiTypes();
        game::AdvVoiceRecorder::Instance().Reset();
        StartGoal();
        engine::Object& made =
            engine::Resources::Instance().LoadTemplate("adventure/Conversation")->Instantiate(&root);
        view = made.Add<game::ConversationUIView>();
        ui = made.Get<game::ConversationUIHelper>();
        app.Run(0.1);
        dispatcher.AddListener(game::AdvEvent::FEEDBACK_BEGIN_EVENT, engine::Bind<&TalkTest::OnBegin>(this));
        dispatcher.AddListener(game::AdvEvent::FEEDBACK_COMPLETE_EVENT, engine::Bind<&TalkTest::OnComplete>(this));
        dispatcher.AddListener(game::AdvEvent::ANSWER_CHOSEN, engine::Bind<&TalkTest::OnAnswer>(this));
    }

    /// Says the same to everybody.
    static Line Say(const std::string& text, const std::string& native = "") {
        // The text is also the id, so two lines with equal text are separate objects that share an
        // id. Sentences in which a word stands twice rely on this.
        const auto line = std::make_shared<game::ScriptContentVO>();
        line->SetId(text);
        line->text_IL.fill(text);
        line->text_L1.fill(native);
        return line;
    }
    static Params::Lines Say(std::initializer_list<std::string> texts) {
        Params::Lines lines;
        for (const std::string& text : texts) lines.push_back(Say(text));
        return lines;
    }
    static std::shared_ptr<Params> Choice(std::initializer_list<std::string> wrong = {"I am tea.", "Tea is Monday."}) {
        const auto record = std::make_shared<Params>();
        record->question = Say("What would you like?", "¿Qué te apetece?");
        record->correctAnswers = Say({"A tea, please."});
        record->incorrectAnswers = Say(wrong);
        return record;
    }
    /// Shows it, and waits until it can be answered.
    void Show(const std::shared_ptr<Params>& record) {
        dispatcher.Dispatch(game::AdvEvent::SHOW_CONVERSATION_UI, record);
        app.Run(0.7);
    }
    // The exchange leaves an empty list behind, so a second call without a new event in between
    // returns nothing.
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    // The middle is turned from world space into the root's space, in which the touches are given.
    // The base class has to be named in the call, because the overloads here hide its own Tap.
    void Tap(const engine::Object& object) {
        const engine::Vec3 middle = object.Get<engine::Widget>()->WorldCenter();
        ViewsTest::Tap(root.ToLocal(middle).XY());
    }
    void Tap(const engine::Ref<engine::Button>& button) { Tap(button->object()); }

    /// The texts of a holder's words, in their order.
    static std::vector<std::string> Words(const engine::Object& holder) {
        std::vector<std::string> words;
        // Children that are doomed still hang under the holder for a while. Without the check,
        // words of the previous question would be counted too.
        for (const engine::Object* word : holder.Children())
            if (!word->IsDoomed()) words.push_back(word->GetBelow<engine::Label>(true)->Text());
        return words;
    }
    // Gives the first match, so of two equal words the one that stands earlier. A missing word
    // throws with its text, and the test fails there and not later on a null pointer.
    static engine::Object& Word(const engine::Object& holder, const std::string& text) {
        for (engine::Object* word : holder.Children())
            if (!word->IsDoomed() && word->GetBelow<engine::Label>(true)->Text() == text) return *word;
        throw std::runtime_error("there is no word " + text);
    }

    engine::Ref<game::ConversationUIView> view;
    engine::Ref<game::ConversationUIHelper> ui;
    std::vector<std::string> events;
    /// Runs inside the answer's event, as the adventure does.
    std::function<void()> onAnswer;

private:
    void OnBegin() { events.push_back("begin"); }
    void OnComplete() { events.push_back("complete"); }
    void OnAnswer(int answer) {
        // The number is written down before the callback runs, so events that the callback causes
        // come after it in the list.
        events.push_back(std::to_string(answer));
        if (onAnswer) onAnswer();
    }
    /// One that lasts.
    static void StartGoal() {
        // As each adventure begins.
        game::GlobalVarService::Instance().Set(game::AdvGlobals::LastCorrectAnswer, false);
        game::GlobalVarService::Instance().Set(game::AdvGlobals::LastIncorrectAnswerIndex, 0);
        const auto goal = std::make_shared<game::GoalVO>();
        const auto element = std::make_shared<game::ScriptElementVO>();
        goal->SetId("goal");
        goal->scriptElements.push_back(element);
        element->SetId("element");
        element->goal = goal;
        // The goal's one element is a delay far longer than a test runs, so the goal is still
        // being played whenever a question is shown.
        element->actionStr = "delay";
        element->actionParam1Str = "1000000";
        game::AdvModel::Instance().SetActiveGoal(goal);
    }
};
