#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"

namespace game {

/// The resource "build_settings": what a build knows beside its environment, where all addresses are.
struct BuildSettings {
    /// Identifiers of the devices on which the QA tools are on by default.
    List<std::string> qaDevices;

    /// What is missing or wrong there is logged, and stays empty.
    static BuildSettings Load();

    static constexpr auto Fields() {
        return ListFields(engine::Field("qaDevices", &BuildSettings::qaDevices));
    }
};

}  // namespace game
