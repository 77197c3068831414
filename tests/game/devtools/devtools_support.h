/*
 * Provides the common base for tests of developer screens: it instantiates a screen template under
 * the root and then reads or clicks its widgets by path. A test calls Open first and hands the
 * object it gets back to the other helpers. A template or path that cannot be found ends in an
 * exception, so the test stops there with a name instead of going on with null.
 */
#pragma once

#include "engine/assets/resources.h"
#include "engine/scene/world.h"
#include "engine/widgets/button.h"
#include "engine/widgets/widget_types.h"
#include "game/devtools/devtools_types.h"
#include "game/services/all_analytics_services.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"

/// The developer's screens, each by itself.
class DevtoolsTest : public ViewsTest {
public:
    DevtoolsTest() {
        // The types are registered here so that they are known before a test opens its first
        // template.
        engine::RegisterWidgetTypes();
        game::RegisterUiTypes();
        game::RegisterDevtoolsTypes();
    }
    engine::Object& Open(const std::string& name) {
        const auto screen = engine::Resources::Instance().LoadTemplate("devtools/" + name);
        if (!screen) throw std::runtime_error("there is no " + name);
        engine::Object& opened = screen->Instantiate(&root);
        app.Run(0.1);
        // An error logged during loading or the first 0.1 seconds fails the test but does not stop
        // it.
        EXPECT_THAT(TakeLog(engine::LogLevel::Error), testing::IsEmpty());
        return opened;
    }
    static engine::Object& At(const engine::Object& screen, const std::string& path) {
        engine::Object* found = screen.Child(path);
        if (!found) throw std::runtime_error("there is no " + path);
        return *found;
    }
    static const std::string& TextOf(const engine::Object& screen, const std::string& path) {
        return At(screen, path).Get<engine::Label>()->Text();
    }
    void Click(const engine::Object& screen, const std::string& path) {
        At(screen, path).Get<engine::Button>()->Click();
        // One short frame lets the screen react before the caller looks at it.
        app.Step(0.02);
    }
};
