#pragma once

#include "game/adventure/actions/questions/script_action_input_base.h"
#include "game/adventure/actions/script_action_base.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/core/modules/module_manager_service.h"
#include "game/learning/game_config_model.h"
#include "game/learning/resources/resource_model.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "game/ui/menus/menu_service.h"
#include "game/ui/widget_service.h"
#include "tests/game/adventure/script_support.h"
#include "tests/support/course_bundle.h"

/// All adventures of the sample course.
inline std::vector<std::string> CourseAdventures() {
    std::vector<std::string> names;
    for (const engine::Json& activity : ScriptTest::Sheet("objectives")["activities"].Items())
        if (activity["module"].Text() == "Adventure") names.push_back(activity["id"].Text());
    return names;
}

/// Plays whole adventures: the test stands in for the place, the page and the player.
class AdventurePlayer : public ScriptTest {
public:
    AdventurePlayer() {
        game::ObjectivesModel& course = game::ObjectivesModel::Instance();
        course.OverrideJSON(Sheet("objectives").Dump());
        game::GameConfigModel::Instance().skillLevels = course.skillLevels;
        game::GameConfigModel::Instance().SetSkillLevel(course.skillLevels.front());
        for (const char* item : {"wallet.bundle", "key.bundle", "basket.bundle", "flower.bundle", "notebook.bundle",
                                 "umbrella.bundle"})
            CopyCourseBundle(item, folder.Path());
        game::BundleManager::Instance().SetSourceAssetBundleURL("file://" + folder.Path() + "/");
        game::BundleManager::Instance().Initialize();
        // They outlive each adventure.
        engine::Object& map = engine::Object::New("Map_Root");
        modules.Add("Map", map, {}, {}, {});
        for (engine::Object* kept : {&map, &root}) kept->KeepAcrossScenes();
        for (const char* menu : {"lexicon", "bag"})
            game::MenuService::Instance().Add(menu, Make(menu).object().Add<game::BaseMenuView>());
        engine::Widget& button = Make("microphone_button");
        button.object().Add<engine::TouchArea>();
        game::WidgetService::Instance().Add("microphone_button", &button);
        engine::DestroyNow(&context);
        // It is set for each action that runs.
        globals.AddListener("runtime.adv.disableSpeakup", engine::Bind<&AdventurePlayer::OnRun>(this), false);
    }

    /// Reads the sheet as it is when the adventure starts. False when that ends the adventure.
    bool Begin(const std::string& name, const Json& sheet) {
        Enter("Loading");
        // They went with the adventure before.
        game::ExpressionEngine::Instance().UnregisterDomain(model.moduleName);
        game::ExpressionEngine::Instance().RegisterModel(model.moduleName, model);
        game::ExpressionEngine::Instance().RegisterExternalActions(model.moduleName, game::AdvEEActions::Table());
        Load(name, sheet);
        if (!modules.Contains(model.moduleName)) return false;
        // The place isn't loaded: it would take longer than all the rest.
        modules.Remove(model.moduleName);
        app.Run(0.1);
        Enter("Adventure_Root");
        Furnish();
        return true;
    }

    /// Plays on for so many seconds at most. True when the adventure has come to its end.
    bool PlayOn(double seconds, bool withMistakes) {
        const auto begin = engine::Clock::Instance().SinceStart();
        while (!model.complete && engine::Clock::Instance().SinceStart() < begin + seconds) {
            if (!model.activeGoal()) {
                const auto goal = NextGoal();
                if (!goal || goal->isComplete()) return false;
                model.SetActiveGoal(goal);
            }
            Act(withMistakes);
            app.Step(0.1);
        }
        return model.complete;
    }

    std::string Where() const {
        const auto& element = model.activeScriptElement();
        return element ? element->id() : model.activeGoal() ? model.activeGoal()->id() : "no goal";
    }

    /// Goals that are played before all others, in this order; one that is done is played again.
    std::vector<std::shared_ptr<game::GoalVO>> chosen;
    /// The ids of the elements that were played, not passed over.
    std::set<std::string> ran;
    game::ModuleManagerService& modules = game::ModuleManagerService::Instance();

private:
    void Enter(const char* root) {
        engine::Object& object = engine::Object::New(root);
        object.Add<engine::Widget>();
        modules.Add(model.moduleName, object, {}, {}, {});
        modules.Focus(model.moduleName);
    }
    std::shared_ptr<game::GoalVO> NextGoal() {
        if (!chosen.empty()) {
            const auto goal = chosen.front();
            chosen.erase(chosen.begin());
            if (goal->isComplete()) goal->reset(false);
            return goal;
        }
        // The one that is expected, else any that can be tapped.
        auto goal = model.currentGoal;
        for (const auto& other : model.goals)
            if (!goal || goal->isComplete()) goal = other;
        return goal;
    }
    void OnRun() { ran.insert(model.activeScriptElement()->id()); }

    /// What the running element waits for.
    void Act(bool withMistakes) {
        if (game::BaseMenuView* popup = Popup()) return popup->Close();
        const auto element = model.activeScriptElement();
        if (!element) return;
        if (element->actionIsInput()) {
            using Question = game::ScriptActionInputBase;
            if (element->actionData == Question::NOT_ANSWERED)
                Answer(withMistakes ? Next(*element) : Question::CORRECT);
        } else if (element->actionStr == "inventory_choice") {
            const bool isWrong = withMistakes && tried_[element->id()]++ == 0;
            globals.Set("runtime.inventory.added_item", isWrong ? "map" : element->actionParam3Str);
        } else if (element->actionStr == "item_pickup_trigger") {
            dispatcher.Dispatch(game::AdvEvent::SCRIPT_ITEM_TRIGGERED, element->actionParam1Str);
        } else if (element->actionStr == "menu") {
            game::MenuService::Instance().Hide(element->actionParam1Str);
        }
    }
    /// Every mistake that the question has, one after another, and then the right answer.
    int Next(const game::ScriptElementVO& element) {
        using Question = game::ScriptActionInputBase;
        std::vector<int> mistakes{0};
        if (element.actionStr == "input_choice") {
            for (size_t i = 1; i < shown->incorrectAnswers.size(); ++i) mistakes.push_back(int(i));
            if (!element.disableSpeakup)
                mistakes.insert(mistakes.end(), {Question::NOT_RECOGNIZED, Question::RECORDING_TOO_SHORT});
        }
        const size_t tried = tried_[element.id()]++;
        return tried < mistakes.size() ? mistakes[tried] : Question::CORRECT;
    }

    /// A spot for whatever the sheet names.
    void Furnish() {
        tried_.clear();
        const auto spot = [&](std::string_view label, const std::string& id) -> engine::Object& {
            engine::Object& object = engine::Object::New(id, model.context());
            auto& contract = object.Add<game::ArtCodeContract>();
            contract.label = label;
            contract.id = id;
            game::ArtCodeContractLibrary::Instance().Register(contract);
            return object;
        };
        for (const auto& item : model.scriptItems) spot(game::ArtLabels::ItemLocation, item->spawnLocation);
        for (const auto& element : model.scriptElements) {
            if (element->actionStr == "navigate") spot(game::ArtLabels::ActorPosition, element->actionParam1Str);
            if (element->actionStr == "play_animation")
                AddMovement(spot(game::ArtLabels::GoalTriggeredAnimation, element->actionParam1Str), "clip");
        }
        for (const auto& actor : model.actors) actor->sceneObject = engine::Object::New(actor->id(), model.context());
    }

    std::map<std::string, size_t> tried_;
};
