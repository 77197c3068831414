#pragma once

#include <string>
#include <vector>

#include "engine/core/task.h"

namespace game {

/// Finds the server that is reached fastest.
class PickServer {
public:
    struct Host {
        /// The address as it was given.
        std::string id;
        std::string host;
        int port = 80;

        /// Without a port it is 80; one that is no number is 0, which nobody answers.
        static Host From(const std::string& address);
    };

    /// The fastest address over so many passes, the first one when none answers. The list must not be empty.
    static engine::Task<std::string> Pick(std::vector<std::string> addresses, int retry);
    /// Milliseconds until the connection stood; infinite when it was refused. A silent server costs two seconds.
    static engine::Task<double> Ping(std::string host, int port);
};

}  // namespace game
