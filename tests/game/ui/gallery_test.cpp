/*
 * Runs the Gallery scene as a player would, pressing its buttons, leaving it and coming back, and
 * expects nothing in the log at the end. The types are registered before the scene is loaded, and
 * the checks share one running app, so their order matters.
 */
#include "engine/render/render_types.h"
#include "engine/widgets/button.h"
#include "engine/widgets/widget_types.h"
#include "game/devtools/devtools_types.h"
#include "game/ui/ui_types.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::IsEmpty;

namespace {

TEST_F(ViewsTest, TheGalleryShowsEveryViewWithoutAComplaint) {
    RegisterRenderTypes();
    RegisterWidgetTypes();
    RegisterUiTypes();
    RegisterDevtoolsTypes();
    World::Instance().LoadSingle("Gallery").Drop();
    app.Run(0.5);
    const Object* greeting = World::Instance().FindByName("Value?text=gallery_greeting");
    ASSERT_NE(greeting, nullptr);
    // A copy, because the label's text is expected to change before the two are compared.
    const std::string first = greeting->Get<Label>()->Text();
    EXPECT_NE(first, "");
    app.Run(3, 0.05);
    EXPECT_NE(greeting->Get<Label>()->Text(), first);
    const auto click = [&](const char* button) {
        World::Instance().FindByName(button)->Get<Button>()->Click();
        app.Run(0.5);
    };
    click("Names");
    click("Point?exec=tut_arrow line 180 1.1");
    EXPECT_NE(World::Instance().FindByName("Line?var=this.line&tool=line")->Get<Label>()->Text(), "");
    click("Done?exech=tut_clear line");
    EXPECT_EQ(World::Instance().FindByName("Done?exech=tut_clear line"), nullptr);
    // It can be left and come back.
    for (const char* scene : {"DemoTutorial", "Gallery"}) {
        World::Instance().LoadSingle(scene).Drop();
        app.Run(0.5);
    }
    // The log is read last, so that complaints from the clicks and from both scene changes count
    // as well.
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
        EXPECT_THAT(TakeLog(level), IsEmpty());
}

}  // namespace
