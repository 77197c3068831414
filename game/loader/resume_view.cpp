#include "game/loader/resume_view.h"

#include "engine/device/screen.h"
#include "game/loader/loader_model.h"

namespace game {

void ResumeView::Paused(bool paused) {
    if (paused) {
        LoaderModel::Instance().PauseApp();
        // Game time stands still meanwhile, so this comes two seconds after the return.
        engine::CallLater(*this, engine::Bind<&ResumeView::WaitToResetFPS>(this), 2);
    } else {
        LoaderModel::Instance().ResumeApp();
        engine::Screen::Instance().targetFrameRate = 30;
    }
}

void ResumeView::WaitToResetFPS() { engine::Screen::Instance().targetFrameRate = 60; }

}  // namespace game
