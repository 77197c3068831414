#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"

namespace game {

/// What differs between builds of the game and isn't an environment setting: the resource "build_settings".
struct BuildSettings {
    /// Identifiers of the devices on which the QA tools are on by default.
    List<std::string> qaDevices;
    std::string productPage;
    /// The application's identifier goes behind it.
    std::string androidStorePage;
    std::string iosReviewPage;
    std::string feedbackEndpoint;
    std::string logEndpoint;
    /// Answers whenever there is an internet connection.
    std::string connectionCheckPage;
    /// Where the bundles lie that don't ship with the game, in a folder for each platform: an address, or a folder of the
    /// built-in files.
    std::string bundleHost;

    /// What is missing or wrong there is logged, and stays empty.
    static BuildSettings Load();

    static constexpr auto Fields() {
        return ListFields(engine::Field("qaDevices", &BuildSettings::qaDevices),
                          engine::Field("productPage", &BuildSettings::productPage),
                          engine::Field("androidStorePage", &BuildSettings::androidStorePage),
                          engine::Field("iosReviewPage", &BuildSettings::iosReviewPage),
                          engine::Field("feedbackEndpoint", &BuildSettings::feedbackEndpoint),
                          engine::Field("logEndpoint", &BuildSettings::logEndpoint),
                          engine::Field("connectionCheckPage", &BuildSettings::connectionCheckPage),
                          engine::Field("bundleHost", &BuildSettings::bundleHost));
    }
};

}  // namespace game
