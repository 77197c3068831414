/*
 * Polls two keys each frame and hands the label to TutorialService, without settings, so the views
 * use their own defaults. If both keys go down in one frame, the removal comes last and wins.
 */
#include "game/ui/tutorial/tutorial_test_view.h"

#include "engine/device/input.h"
#include "game/ui/tutorial/tutorial_service.h"

namespace game {

void TutorialTestView::Frame() {
    const engine::Input& input = engine::Input::Instance();
    TutorialService& tutorial = TutorialService::Instance();
    if (input.WentDown(engine::Key::Space))
        for (const HighlightStyle style :
             {HighlightStyle::MODAL, HighlightStyle::PARTICLES, HighlightStyle::ARROW, HighlightStyle::LABEL})
            tutorial.AddHighlight(style, label);
    if (input.WentDown(engine::Key::Escape)) tutorial.Remove(label);
}

}  // namespace game
