/*
 * Holds event names as compile-time constants, nested by area, so that those who raise an event
 * and those who listen share one spelling.
 */
#pragma once

#include <string_view>

namespace game {

/// Events of the shared dispatcher, by area.
struct Events {
    struct App {
        // The text differs from the constant's name; search for both.
        static constexpr std::string_view LOADED = "APP_READY";
    };
    struct Account {
        static constexpr std::string_view AUTHENTICATED = "AUTHENTICATED";
    };
    struct Pronunciation {
        static constexpr std::string_view EXIT = "Pronunciation.EXIT_MODULE";
    };
    struct Downloads {
        struct Completed {
            static constexpr std::string_view AUDIO = "DOWNLOAD.COMPLETED.AUDIO";
        };
    };
};

}  // namespace game
