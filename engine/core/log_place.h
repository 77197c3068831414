#pragma once

#include <string>

namespace engine {

/// While one lives, the warnings and errors that its thread writes to the error output say where they come from, such as
/// the row of a sheet that is being played. The innermost counts; an empty one changes nothing.
class LogPlace {
public:
    explicit LogPlace(std::string place);
    ~LogPlace();
    LogPlace(const LogPlace&) = delete;
    LogPlace& operator=(const LogPlace&) = delete;

    /// The text with the place behind it, unless it names it already.
    static std::string AddTo(std::string text);

private:
    std::string outer_;
};

}  // namespace engine
