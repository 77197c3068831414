#pragma once

#include "engine/navigation/navigation_surface.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/adventure/adv_commands.h"
#include "game/characters/movement/actor_controller_crossbar.h"
#include "game/core/console/console_register_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/modules/preserve.h"
#include "game/adventure/quest/quest_model.h"
#include "game/map/map_model.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "tests/game/adventure/script_support.h"

/// An adventure with a place: a floor, spots, and bodies that stand where the test puts them. The test says when
/// somebody has arrived, and when the screen has faded. "talk" is a goal at a place with the player and TOM, "search"
/// one without.
class PlaceTest : public ScriptTest {
public:
    PlaceTest() {
        auto& floor = engine::Object::New("floor").Add<engine::BoxCollider>();
        floor.object().SetPosition({0, -0.5f, 0});
        floor.size = {60, 1, 60};
        engine::Object::New("place").Add<engine::NavigationSurface>();
        // From here on it goes with the frames.
        engine::Clock::Instance().SetWallClock(engine::Clock::Instance().UtcNow());
        Spot("player_spot", {0, 0, 0});
        Spot("tom_spot", {0, 0, 2});
        dispatcher.AddListener(game::AdvEvent::TELEPORT_FADE_OUT, engine::Bind<&PlaceTest::OnFadeOut>(this));
    }

    void Spot(const std::string& id, engine::Vec3 position) {
        auto& spot = engine::Object::New(id).Add<game::ArtCodeContract>();
        spot.object().SetPosition(position);
        spot.label = game::ArtLabels::ActorPosition;
        spot.id = id;
        spot.Register();
    }

    /// Each goal has these elements.
    void LoadGoals(const std::vector<Row>& elements, const std::string& cast = "PLAYER(player_spot),TOM(tom_spot)",
                   const std::string& mode = "NORMAL") {
        Json sheet = Sheet("adv_breakfast");
        sheet.At("Goals") = Json::Array{
            Row{{"id", "talk"}, {"name_native", "Talk"}, {"location", "here"}, {"cast@Actors", cast}},
            Row{{"id", "search"}, {"name_native", "Search"}},
            Row{{"id", "last"}, {"name_native", "Last"}},
        };
        Json::Array rows;
        for (const char* goal : {"talk", "search", "last"})
            for (Row element : elements) {
                element.At("goal@Goals") = goal;
                rows.emplace_back(std::move(element));
            }
        sheet.At("ScriptElements") = std::move(rows);
        sheet.At("ScriptContent") = Json::Array{Line("q", "Yes?"), Line("yes", "Yes."), Line("no", "No.")};
        Load("adv", sheet, mode);
        Body("PLAYER", {8, 0, 0});
        Body("TOM", {3, 0, 3});
        app.Step();
        reports->all.clear();
        TakeLog(engine::LogLevel::Error);
    }
    engine::Object& Body(const std::string& actor, engine::Vec3 position) {
        engine::Object& body = engine::Object::New(actor);
        body.SetPosition(position);
        auto& capsule = body.Add<engine::CapsuleCollider>();
        capsule.center = {0, 0.925f, 0};
        capsule.radius = 0.25f;
        capsule.height = 1.85f;
        body.Add<engine::RigidBody>();
        body.Add<game::ActorControllerCrossbar>();
        model.getActorByID(actor)->sceneObject = &body;
        return body;
    }

    /// From here on it can be quit, which brings the player back to the map.
    void Enter() {
        auto& modules = game::ModuleManagerService::Instance();
        engine::Object& map = engine::Object::New("Map_Root");
        map.Add<game::Preserve>();
        modules.Add("Map", map, {}, engine::Bind<&game::MapModel::OnFocus>(&game::MapModel::Instance()), {});
        modules.Add(model.moduleName, context, {}, {}, {});
        modules.Focus(model.moduleName);
        game::ConsoleRegisterService::Instance().RegisterAll(game::AdvCommands());
    }

    void Arrive(const std::string& actor) { dispatcher.Dispatch(game::AdvEvent::NAVIGATION_COMPLETE, actor); }
    /// The screen is dark, and then light again.
    void Fade() {
        dispatcher.Dispatch(game::AdvEvent::TELEPORT_FADE_OUT_COMPLETE);
        app.Step();
        dispatcher.Dispatch(game::AdvEvent::TELEPORT_FADE_IN_COMPLETE);
    }
    /// Walks to the goal "talk" until its cast gathers.
    void Approach() {
        model.StartGoal("talk");
        model.ActorGoalEntered("PLAYER");
    }
    /// Plays "talk" from the way there on.
    void Talk() {
        Approach();
        Arrive("PLAYER");
        Arrive("TOM");
    }
    std::string Playing() const { return model.activeGoal() ? model.activeGoal()->id() : ""; }
    long Reported(const std::string& report) const {
        return std::ranges::count_if(reports->all, [&](const auto& line) { return line.starts_with(report); });
    }

    int fades = 0;

private:
    void OnFadeOut() { ++fades; }
};
