/*
 * Names the category and the actions under which `VideoView` logs what happens to a video, each
 * together with the video's source.
 */
#pragma once

namespace game {

/// What is reported of videos.
struct VideoAnalytics {
    static constexpr const char* CATEGORY = "Video";
    struct Actions {
        static constexpr const char* SETUP = "setup";
        static constexpr const char* FINISHED = "finished";
        static constexpr const char* STOPPED = "stopped";
        static constexpr const char* SKIPPED = "skipped";
        static constexpr const char* ERROR = "error";
    };
};

}  // namespace game
