#pragma once

#include "engine/scene/object.h"

namespace game {

/// The module "FirstTimeMenu", with which every start ends: it brings what is missing of the content behind the loading
/// screen, then the objectives sheet, then the player's language. It asks what isn't known of the player yet, one page
/// at a time, and hands over to the menus and the map. After a reset of the save it starts again in the same run.
class FTMModel {
public:
    static FTMModel& Instance();

    void Start(engine::Object& root);
    /// The questions. Each step goes on to the next one, at once when its answer is known, else when its page has gone.
    void Step1();
    void Step2();
    void Step3();
    void Step4();
    void Step5();
    void Step6();
    void Quit();

private:
    void ShowProgress(float progress);
    void OnContentOver();
    void LoadObjectives();
    void StartFinish();
    void Setup();
    void ReportFirstTime();
    void DelayedSetup();
    void QueueMenus();
    void OnToken(const std::string& token);

    /// Of the loading screen, for the content.
    int tokens_ = 0;
    /// The questions come once the player's language is applied. It calls back at every later change too.
    bool isWaitingForLanguage_ = false;
};

}  // namespace game
