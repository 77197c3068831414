/*
 * Sets up a game that tests can drive frame by frame and catches what it would send to analytics.
 * The constructor registers the types and puts a recorder in place of the web analytics. Tests
 * then act through Command or the app, wait with RunUntil, and read the outcome with Find and
 * TakeReports.
 */
#pragma once

#include <thread>

#include "engine/audio/audio_types.h"
#include "engine/core/main_queue.h"
#include "engine/models/space_types.h"
#include "engine/render/render_types.h"
#include "engine/video/video_types.h"
#include "engine/widgets/widget_types.h"
#include "game/core/console/shell_executer.h"
#include "game/core/env_model.h"
#include "game/devtools/devtools_types.h"
#include "game/loader/loader_types.h"
#include "game/services/all_analytics_services.h"
#include "game/ui/ui_types.h"
#include "tests/support/game_test.h"
#include "tests/support/silent_analytics.h"

/// The whole game without a screen, with the commands of its console, and what it reports.
class LoaderTest : public GameTest {
public:
    LoaderTest() {
        engine::RegisterRenderTypes();
        engine::RegisterSpaceTypes();
        engine::RegisterAudioTypes();
        engine::RegisterVideoTypes();
        engine::RegisterWidgetTypes();
        game::RegisterUiTypes();
        game::RegisterLoaderTypes();
        game::RegisterDevtoolsTypes();
        game::EnvModel::Instance();
        globals.Set("env.useAnalytics", true);
        // The recorder exists already, although it is declared last: members with initializers are
        // made before this body runs.
        game::AllAnalyticsServices::Instance().analyticsWeb = reports;
    }

    /// Texts of what was reported; the label of an event comes behind its action.
    struct Reports : SilentAnalytics {
        void LogScreen(const std::string& title, const Parameters&) override { all.push_back(title); }
        void LogEvent(const std::string& category, const std::string& action, const std::string& label, int64_t value,
                      const Parameters&) override {
            // An empty label leaves two slashes side by side, as in "MAP/LOAD_START//1".
            all.push_back(engine::Format("{}/{}/{}/{}", category, action, label, value));
        }
        void LogException(const std::string& text, bool isFatal, const Parameters& parameters) override {
            all.push_back(text);
            // Set by exceptions alone and not cleared by TakeReports, so both describe the latest
            // exception.
            fatal = isFatal;
            latest = parameters;
        }
        void UpdateUser(const std::string& attribute, const std::string& value) override {
            all.push_back(attribute + "=" + value);
        }
        std::vector<std::string> all;
        Parameters latest;
        bool fatal = false;
    };
    // Hands over the list and leaves an empty one, so each call covers what came since the last.
    std::vector<std::string> TakeReports() { return std::exchange(reports->all, {}); }

    void Command(const std::string& line) {
        game::ShellExecuter::Instance().Execute(line);
        app.Step();
    }
    static engine::Object* Find(std::string_view name) { return engine::World::Instance().FindByName(name); }
    /// Steps frames until it is true; false after half a minute.
    template <class Condition>
    bool RunUntil(Condition condition) {
        // 30 * 60 is 1800 frames, half a minute at 60 a second.
        for (int i = 0; i < 30 * 60 && !condition(); ++i) {
            app.Step();
            // Frames run faster than real time. Without this pause they could be used up before a
            // worker thread has finished.
            if (engine::Workers::IsBusy()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Asked once more, as the last frame may have made it true.
        return condition();
    }

    std::shared_ptr<Reports> reports = std::make_shared<Reports>();
};
