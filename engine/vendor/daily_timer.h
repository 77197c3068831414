#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

namespace engine {

/// A notification that the user's own service manager shows once a day, whether the game runs or not. What the manager
/// reads lies in the game's folder for the player, and shows nothing once the game itself has gone.
class DailyTimer : public std::enable_shared_from_this<DailyTimer> {
public:
    struct Plan {
        int minuteOfDay = 0;
        std::string product, title, text;
        bool operator==(const Plan&) const = default;
    };

    explicit DailyTimer(std::string folder) : folder_(std::move(folder)) {}

    /// Takes the place of the one before; none takes it away. This returns at once, and the latest wish counts.
    void Want(std::optional<Plan> plan);
    /// Is there a manager? Known a moment after the first wish.
    bool IsOffered() const { return isOffered_; }
    /// Has it taken what is wanted?
    bool IsKept() const { return isKept_; }

private:
    void Apply();
    bool Keep(const Plan& plan) const;
    void Drop() const;
    std::string PathOf(const std::string& unit) const { return folder_ + "/" + unit; }

    const std::string folder_;
    std::mutex wish_, work_;
    std::optional<Plan> wanted_;
    std::atomic<bool> isOffered_ = false, isKept_ = false;
};

}  // namespace engine
