#pragma once

#include <string>

namespace game {

/// What the page at an adventure's end shows.
struct AdventureRewardPopupParameters {
    /// Too few stars to pass.
    bool failed = false;
    bool isTutorial = false;
    int newWordsNum = 0;
    int conversationsNum = 0;
    bool showAccuracy = false;
    bool showSpeed = false;
    bool showTrophy = false;
    bool showMods = false;
    int accuracyStarsCount = 0;
    int speedStarsCount = 0;
    int accuracyPercentage = 0;
    std::string speedElapsedTime;
    int trophyLevel = 0;
    std::string iconURL;
};

}  // namespace game
