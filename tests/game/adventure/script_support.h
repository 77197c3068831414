/*
 * Runs an adventure's script in a test without a scene around it. The constructor registers types
 * and popup templates, sets starting variables and subscribes the fixture to the conversation's
 * events. Play builds a small sheet around the given elements, Load hands it to the model, and the
 * goal g is then engaged. What the script does comes back through the dispatcher, where the
 * handlers turn events into short words in notes; Answer and ClosePopup take the player's part.
 * Model, variables and popup service are singletons, so whatever is set here is what the game's
 * code sees.
 */
#pragma once

#include "engine/animation/animator.h"
#include "engine/render/render_types.h"
#include "engine/text/text.h"
#include "engine/widgets/widget_types.h"
#include "game/adventure/adv_analytics_service.h"
#include "game/adventure/adv_ee_actions.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_globals.h"
#include "game/adventure/adv_model.h"
#include "game/content/variations/patches_service.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/expressions/expression_engine.h"
#include "game/learning/expressions/global_var_service.h"
#include "game/adventure/quest/quest_model.h"
#include "game/presentation/conversation/conversation_ui_params.h"
#include "game/ui/popups/confirm_view.h"
#include "game/ui/popups/popup_factory_service.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"

/// An adventure without its place and its people: the sheet is read as always, and then its script runs. The test is
/// the conversation's page, and closes the popups.
class ScriptTest : public ViewsTest {
public:
    using Row = engine::JsonObject;
    using Json = engine::Json;

    ScriptTest() {
        engine::RegisterRenderTypes();
        engine::RegisterWidgetTypes();
        game::RegisterUiTypes();
        // The three popups share one bare template with a ConfirmView, the type that Popup
        // searches for, so ClosePopup works for whichever of them was opened.
        for (const char* popup : {"SubtitlePromptPopup", "SystemMessageWindow", "AdvConfirmWindow"})
            popups.RegisterPrefab(popup, engine::Template::Read(R"({"components": [{"type": "ConfirmView"}]})", popup));
        context.Add<engine::Widget>();
        // A fixed moment, so that what reads the wall clock doesn't depend on the day of the run.
        engine::Clock::Instance().SetWallClock(engine::DateTime::FromUnixSeconds(1'700'000'000));
        // The model and the table of actions are registered under the same module name, so both
        // have to be there before a script's expressions are evaluated.
        game::ExpressionEngine::Instance().RegisterModel(model.moduleName, model);
        game::ExpressionEngine::Instance().RegisterExternalActions(model.moduleName, game::AdvEEActions::Table());
        using game::AdvGlobals;
        // Set before any script runs, so that a condition or a text that reads one of these finds
        // a value.
        variables.Set(AdvGlobals::ScriptElementIndexChanged, false);
        variables.Set(AdvGlobals::LastIncorrectAnswerIndex, 0);
        variables.Set(AdvGlobals::LastCorrectAnswer, false);
        variables.Set(AdvGlobals::PlayerName, std::string("Robin"));
        game::AdvAnalyticsService::SetInstance(reports);

        using game::AdvEvent;
        // These three events carry a payload that their handler takes. The four below carry none
        // and go through Note.
        dispatcher.AddListener(AdvEvent::SHOW_CONVERSATION_UI, engine::Bind<&ScriptTest::OnShow>(this));
        dispatcher.AddListener(AdvEvent::ANSWER_RECORDED, engine::Bind<&ScriptTest::OnRecorded>(this));
        dispatcher.AddListener(AdvEvent::ADD_MESSAGE_TO_HISTORY_UI, engine::Bind<&ScriptTest::OnHistory>(this));
        Note<&ScriptTest::OnHide>(AdvEvent::HIDE_CONVERSATION_UI);
        Note<&ScriptTest::OnPause>(AdvEvent::PAUSE_CONVERSATION);
        Note<&ScriptTest::OnUnpause>(AdvEvent::UNPAUSE_CONVERSATION);
        Note<&ScriptTest::OnPrompt>(AdvEvent::PROMPT_COMPLETE);
    }

    /// The sample course's sheet of this name, or another file of its folder.
    static Json Sheet(const std::string& name) {
        // The file must exist, as the result of the read is dereferenced without a test.
        // Sheet("fr_adv_breakfast") reads fr_adv_breakfast.json of that folder.
        return Json::Parse(*engine::Files::Read(SOURCE_DIR "/assets/course/config/" + name + ".json"));
    }

    /// Makes it the adventure that is played, in this play mode.
    void Load(const std::string& name, const Json& sheet, const std::string& mode = "NORMAL") {
        // The id, the activity with its state, and the data provider are in place before the sheet
        // is parsed. The sheet goes in as text, so it takes the whole way through the parser, even
        // when a test has built it in memory.
        model.id = name;
        model.sheet = name;
        model.activity = std::make_shared<game::ActivityVO>(name);
        model.activityState = std::make_shared<game::ActivityState>(model.activity);
        model.activityState->SetActiveMod(mode);
        // Short prefixes for the paths of this adventure: with the name adv, mysheet stands for
        // sheet.adventure_activities.adv.data.
        model.dataProvider = std::make_shared<game::AggregateDataProvider>(game::Dictionary<std::string, std::string>{
            {"progress", "progress.activities." + name},
            {"sheet", "sheet.activities." + name},
            {"runtime", "runtime.activities." + name},
            {"mysheet", "sheet.adventure_activities." + name + ".data"}});
        // The quest model outlives a single Load, so it is emptied before the next sheet is
        // parsed.
        game::QuestModel::Instance().Clear();
        model.ParseSheet(sheet.Dump());
    }

    /// A goal with these elements, played at once. Every line that they name is there, and says its id with a full
    /// stop.
    void Play(std::vector<Row> elements, const std::string& mode = "NORMAL") {
        // The shipped sheet supplies the pages that aren't replaced below, such as Config and
        // Actors.
        Json sheet = Sheet("adv_breakfast");
        std::set<std::string> lines;
        Json::Array rows;
        for (Row& element : elements) {
            element.At("goal@Goals") = "g";
            // Gathers the lines to be made: a cell with "c1|c2|TOM@actors" gives c1 and c2, since
            // empty parts and references with an @ are passed over. The set keeps an id once,
            // however many cells name it.
            for (const char* cell : {"param1", "param2", "param3", "param4", "param5"})
                if (const Json* value = element.Find(cell))
                    for (const std::string& id : engine::text::SplitAtAny(value->Text(), "|"))
                        if (!id.empty() && !id.contains('@')) lines.insert(id);
            rows.emplace_back(std::move(element));
        }
        sheet.At("ScriptElements") = std::move(rows);
        // The second goal has no elements; it gives a script another goal to refer to.
        sheet.At("Goals") = Json::Array{Row{{"id", "g"}}, Row{{"id", "other"}}};
        sheet.At("Quest") = Json::Array();
        Json::Array content;
        // The id serves as the recording's name too, so recorded has to be filled before Play is
        // called. The text of distractors stays without a full stop.
        for (const std::string& id : lines)
            content.emplace_back(Line(id, id == "distractors" ? id : id + ".", recorded.contains(id) ? id : ""));
        sheet.At("ScriptContent") = std::move(content);
        Load("adv", sheet, mode);
        // Nobody is there to load the place for.
        app.Run(0.1);
        // Goal and quests start afresh. This comes after the run above, which lets the load
        // settle, and before the goal is engaged.
        model.getGoalByID("g")->reset(true);
        game::QuestModel::Instance().ClearState();
        Engage();
    }
    /// A line with this text for everybody, and a recording if it has one.
    static Row Line(const std::string& id, const std::string& text, const std::string& audio = {}) {
        // Each of the four pairs of speaker and addressee gets its own text, translation and audio
        // cell. For "First." the translation is "(First.)", so a test can tell the two apart.
        Row line{{"id", id}};
        for (const char* speaker : {"male", "female"})
            for (const char* addressee : {"male", "female"}) {
                const std::string variant = engine::Format("_spkr_{}_to_addressee_{}", speaker, addressee);
                line.At("text_IL" + variant) = text;
                line.At("text_L1_translation" + variant) = "(" + text + ")";
                line.At("audio_IL" + variant) = audio;
            }
        return line;
    }

    void Engage() { model.SetActiveGoal(model.getGoalByID("g")); }
    /// The player leaves the goal, and comes back to it.
    void LeaveAndReturn() {
        model.DisengageGoal();
        Engage();
    }
    /// The element that runs, from 0; -1 while none does.
    int Running() const {
        // An element that isn't in the active goal's list would give the size of the list, not -1.
        const auto& element = model.activeScriptElement();
        if (!model.activeGoal() || !element) return -1;
        const auto& elements = model.activeGoal()->scriptElements;
        return int(std::ranges::find(elements, element) - elements.begin());
    }
    // True whenever no goal is active, so it can't tell a finished goal from one that was not
    // engaged yet.
    bool IsOver() const { return !model.activeGoal(); }
    std::shared_ptr<game::ScriptElementVO> Element(size_t place) {
        return model.getGoalByID("g")->scriptElements[place];
    }

    void Answer(int code) { dispatcher.Dispatch(game::AdvEvent::ANSWER_CHOSEN, code); }
    /// The popup that is shown; none when there is none.
    static game::ConfirmView* Popup() {
        // A closed view may still be in the world for a while, so hidden and doomed ones are
        // passed over.
        for (auto* view : engine::World::Instance().FindAll<game::ConfirmView>())
            if (view->Showing() && !view->object().IsDoomed()) return view;
        return nullptr;
    }
    // Tells whether there was a popup to close. The step is made either way; after it the pointer
    // is only compared with null, because the view may be gone by then.
    bool ClosePopup() {
        game::ConfirmView* popup = Popup();
        if (popup) popup->Close();
        app.Step();
        return popup != nullptr;
    }
    /// Makes it a spot with a movement to play.
    static void AddMovement(engine::Object& spot, const std::string& clip) {
        // One layer with one state. The state refers to its clip by name, so the clip set has to
        // hold a clip of the same name.
        auto clips = std::make_shared<engine::ClipSet>();
        clips->clips.emplace_back().name = clip;
        auto controller = std::make_shared<engine::AnimatorController>();
        controller->layers.emplace_back().states.emplace_back().clip = clip;
        auto& animator = spot.Add<engine::Animator>();
        animator.clips = clips;
        animator.SetController(controller);
    }
    // Gives the value as text to compare: "none" if it isn't there, "true" or "false" for a Bool,
    // otherwise its string, or its integer in digits if it has no string.
    std::string Variable(std::string_view name) const {
        const game::GlobalVar* variable = variables.Get(name);
        if (!variable) return "none";
        if (variable->theType == game::GlobalVar::Type::Bool) return variable->boolVar ? "true" : "false";
        return variable->stringVar.value_or(std::to_string(variable->intVar));
    }
    // Empties the list as it hands it over, so each call gives only what was heard since the one
    // before.
    std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }

    // Keeps each event as one line: category a, action b, label c, value 1 and a parameter x of 2
    // become "a/b/c/1 x=2". Timings are dropped.
    struct Reports : game::IAdvAnalyticsService {
        void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value,
                      const Parameters& parameters) override {
            std::string line = engine::Format("{}/{}/{}/{}", category, action, label, value);
            for (const auto& [name, text] : parameters) line += engine::Format(" {}={}", name, text);
            all.push_back(line);
        }
        void LogTiming(const std::string&, int64_t, const std::string&, const std::string&,
                       const Parameters&) override {}
        void LogScreen(const std::string& title, const Parameters&) override { all.push_back("screen " + title); }
        std::vector<std::string> all;
    };

    // The references are bound before the constructor's body runs, which already uses them.
    game::AdvModel& model = game::AdvModel::Instance();
    game::GlobalVarService& variables = game::GlobalVarService::Instance();
    game::PopupFactoryService& popups = game::PopupFactoryService::Instance();
    engine::Object& context = engine::Object::New("Adventure_Root");
    std::shared_ptr<Reports> reports = std::make_shared<Reports>();
    /// What the page was asked to show last.
    std::shared_ptr<game::ConversationUIParams> shown;
    /// What the page and the talk's history have heard.
    std::vector<std::string> notes;
    /// The lines that have a recording.
    std::set<std::string> recorded;

private:
    template <auto Operation>
    void Note(std::string_view event) {
        dispatcher.AddListener(event, engine::Bind<Operation>(this));
    }
    void OnShow(const std::shared_ptr<game::ConversationUIParams>& params) {
        shown = params;
        notes.push_back("show");
    }
    void OnRecorded(bool isRight) { notes.push_back(isRight ? "right" : "wrong"); }
    // Noted as the bare text. The full stop that Play adds keeps such a line apart from words like
    // "show" and "hide".
    void OnHistory(const std::string& line) { notes.push_back(line); }
    void OnHide() { notes.push_back("hide"); }
    void OnPause() { notes.push_back("pause"); }
    void OnUnpause() { notes.push_back("unpause"); }
    void OnPrompt() { notes.push_back("prompt complete"); }
};
