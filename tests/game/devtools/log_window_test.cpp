/*
 * Checks two overlays for developers, the log window and the frame statistics. Both are opened
 * from their templates and show themselves only when switched on, through the loader model or a
 * global. The tests let frames run before they read a text, since the views refresh over time.
 */
#include "game/devtools/console/log_window_view.h"

#include "game/core/console/qrt_log.h"
#include "game/loader/loader_model.h"
#include "tests/game/devtools/devtools_support.h"

using namespace engine;
using namespace game;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

TEST_F(DevtoolsTest, TheLogWindowShowsTheLevelsThatAreOn) {
    // The log keeper must exist before the first line is written, because a line logged while the
    // window is hidden has to appear once it is shown.
    QRTLog::Instance();
    Object& window = Open("LogWindow");
    const auto text = [&] {
        app.Run(0.15);
        return TextOf(window, "Shown/Log/View/Text");
    };
    Log::Info("hidden");
    EXPECT_EQ(text(), "");
    EXPECT_FALSE(At(window, "Shown").IsActive());

    LoaderModel::Instance().SetShowLogWindow(true);
    EXPECT_THAT(text(), HasSubstr("[000000]hidden\n"));
    // This text brings its own line break and the next one does not, yet each must end in exactly
    // one.
    Log::Warning("careful\n");
    Log::Error("broken");
    EXPECT_THAT(text(), EndsWith("[0000CC]careful\n[CC0000]broken\n"));
    Toggle& warnings = *At(window, "Shown/Warnings").Get<Toggle>();
    // The switch filters only what is shown; the warning is still kept and comes back when the
    // switch is on again.
    warnings.Set(false);
    EXPECT_THAT(text(), EndsWith("hidden\n[CC0000]broken\n"));
    warnings.Set(true);
    EXPECT_THAT(text(), HasSubstr("careful"));
}

TEST_F(DevtoolsTest, TheFrameRateFollowsTheFrames) {
    globals.Set("debug.stats.show", true);
    Object& stats = Open("Stats");
    // A frame of 0.0167 seconds gives 59.9 per second, shown as 59, and 0.05 gives 20. One less is
    // accepted for rounding. The 120 frames let the earlier rate fade from the reading.
    for (const auto& [frame, shown] : {std::pair(0.0167, "59"), {0.05, "20"}}) {
        for (int i = 0; i < 120; ++i) app.Step(frame);
        EXPECT_THAT(TextOf(stats, "Shown/Text"), testing::AnyOf(shown, std::to_string(std::stoi(shown) - 1)));
    }
    LoaderModel::Instance().ToggleStats();
    EXPECT_FALSE(At(stats, "Shown").IsActive());
}

}  // namespace
