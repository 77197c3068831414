#include "engine/render/render_types.h"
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
    const std::string first = greeting->Get<Label>()->Text();
    EXPECT_NE(first, "");
    app.Run(3, 0.05);
    EXPECT_NE(greeting->Get<Label>()->Text(), first);
    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
        EXPECT_THAT(TakeLog(level), IsEmpty());
}

}  // namespace
