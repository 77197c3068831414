/*
 * Holds the fixed strings from which reports on the content download are put together, as
 * compile-time constants without any state.
 */
#pragma once

#include <string_view>

namespace game {

/// How the download of content is reported.
struct DownloadAnalytics {
    static constexpr std::string_view Category = "KZR";
    // Ends in an underscore, unlike Category, so that a screen's name can follow directly: with
    // Screens::download it gives "KZR_dl".
    static constexpr std::string_view ScreenPrefix = "KZR_";

    struct Actions {
        static constexpr std::string_view CheckConnection = "check_connection";
        static constexpr std::string_view Connection = "connection";
        static constexpr std::string_view firstTimeSeen = "first_time_seen";
        // What happened goes right behind these.
        static constexpr std::string_view ButtonActionPrefix = "dl";
        static constexpr std::string_view md5Prefix = "md5";
        static constexpr std::string_view downloaderPrefix = "download";
    };
    struct Screens {
        static constexpr std::string_view download = "dl";
        static constexpr std::string_view update = "ud";
    };
};

}  // namespace game
