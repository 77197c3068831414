#pragma once

#include "engine/scene/object.h"

namespace game {

/// The module "FirstTimeMenu", with which every start ends: it brings what is missing of the content behind the loading
/// screen, then the objectives sheet, then the player's language, and hands over to the menus and the map.
class FTMModel {
public:
    static FTMModel& Instance();

    void Start(engine::Object& root);
    void Quit();

private:
    void ShowProgress(float progress);
    void OnContentOver();
    void LoadObjectives();
    void StartFinish();
    void Setup();
    void ApplyLanguage();

    /// Of the loading screen, for the content.
    int tokens_ = 0;
};

}  // namespace game
