/*
 * Sets up what the map's tests share: the registered types, a fixed date, a recorder in place of
 * the analytics service, and listeners that turn the map's events into short texts. A test calls
 * Open for the whole scene, or LoadCourse for the data alone, then changes the progress with
 * Complete or Command. The results are read from the notes, the globals or the scene's objects.
 */
#pragma once

#include "engine/animation/animator.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/scene/world.h"
#include "engine/widgets/widget_types.h"
#include "game/core/console/console_register_service.h"
#include "game/core/console/shell.h"
#include "game/core/modules/loading_service.h"
#include "game/core/modules/module_manager_service.h"
#include "game/core/store/provided.h"
#include "game/learning/activities/activity_state.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/activities/progress.h"
#include "game/learning/game_config_model.h"
#include "game/map/map_model.h"
#include "game/ui/tutorial/tutorial_service.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"
#include "tests/support/silent_analytics.h"

/// The sample course and the map's scene, with no other module. Notes the map's events: "focus adv_room".
class MapTest : public ViewsTest {
public:
    // Takes the place of the analytics service and keeps screens by their title and events as
    // "category/action/label". Values and parameters are dropped.
    struct Reports : SilentAnalytics {
        static Reports& Instance() { return engine::Single<Reports>(); }
        void LogScreen(const std::string& title, const Parameters&) override { all.push_back(title); }
        void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t,
                      const Parameters&) override {
            all.push_back(engine::Format("{}/{}/{}", category, action, label));
        }
        std::vector<std::string> all;
    };

    MapTest() {
        engine::RegisterRenderTypes();
        engine::RegisterSpaceTypes();
        engine::RegisterWidgetTypes();
        game::RegisterUiTypes();
        game::Provided<game::IAnalyticsService>::By<Reports>();
        // A fixed date, so that what depends on the time of day comes out the same in each run.
        engine::Clock::Instance().SetWallClock(engine::DateTime::FromUnixSeconds(1'700'000'000));
        Note(game::MapEvent::FOCUS, "focus ");
        Note(game::MapEvent::FOCUS_INSTANT, "at once ");
        // This event carries a list, whose first two ids are noted as "a to b".
        dispatcher.AddListener(game::MapEvent::TRANSITION,
                               engine::Callback<void(const std::shared_ptr<game::Array<std::string>>&)>::Of(
                                   [this](const auto& ids) { notes.push_back((*ids)[0] + " to " + (*ids)[1]); }));
    }
    // The listener runs long after this call has returned, so it holds its own copy of the prefix.
    void Note(std::string_view event, std::string what) {
        dispatcher.AddListener(event, engine::Callback<void(const std::string&)>::Of(
                                          [this, what](const std::string& id) { notes.push_back(what + id); }));
    }

    void LoadCourse() {
        game::ObjectivesModel::Instance().SetNewJSON(
            *engine::Files::Read(SOURCE_DIR "/assets/course/config/objectives.json"));
    }
    /// Until the first place is called.
    void Open() {
        // A test may have loaded the course and changed it already, and loading it again would
        // replace that.
        if (!game::ObjectivesModel::Instance().ready()) LoadCourse();
        engine::World::Instance().LoadAdditive("Map").Drop();
        app.Run(1);
        // What the opening itself announced is dropped, so a test finds just the events it causes.
        notes.clear();
    }
    // The activity has to exist in the course. State and reward are written before the event goes
    // out, because the listeners read both.
    void Complete(const std::string& activity) {
        const auto& vo = *game::ObjectivesModel::Instance().activities.Find(activity);
        game::ActivityState(vo).SetComplete();
        // The resource is the last word of the reward: "1 breakfast_done" gives breakfast_done.
        // Without a space rfind yields npos, and npos + 1 is 0, so the whole text is taken.
        globals.Set(game::Progress::Resource(vo->first_time_reward.substr(vo->first_time_reward.rfind(' ') + 1)), 1);
        dispatcher.Dispatch(game::ObjectiveEvents::MODEL_ACTIVITY_CHANGED);
    }
    void Command(const std::string& lines) {
        game::Shell::New()->Queue(lines);
        // The lines are merely queued until a step lets the shell work on them.
        app.Step(0.02);
    }
    std::string Highlighted() { return globals.Get<std::string>(game::Progress::Effects::highlighted); }
    // Empties the list as well, so the next call gives what came after this one.
    std::vector<std::string> Take() { return std::exchange(notes, {}); }
    static engine::Object* Find(std::string_view name) { return engine::World::Instance().FindByName(name); }

    game::MapModel& map = game::MapModel::Instance();
    game::ModuleManagerService& modules = game::ModuleManagerService::Instance();
    std::vector<std::string> notes;
};
