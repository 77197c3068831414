#pragma once

#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "engine/core/callback.h"
#include "engine/vendor/vendor.h"

namespace engine {

/// A social network's app events, and the links by which its members come.
class SocialNetwork : public Vendor<SocialNetwork, class SocialNetworkStandIn> {
public:
    using Parameters = std::vector<std::pair<std::string, std::variant<std::string, int>>>;

    /// The network's own name as a source of players.
    static constexpr char kSource[] = "social";

    struct Events {
        static constexpr char TutorialCompleted[] = "tutorial_completed";
        static constexpr char LevelAchieved[] = "level_achieved";
        static constexpr char RegistrationCompleted[] = "registration_completed";
    };
    struct ParameterNames {
        static constexpr char Success[] = "success";
        static constexpr char Level[] = "level";
        static constexpr char Description[] = "description";
        static constexpr char ContentType[] = "content_type";
        static constexpr char RegistrationMethod[] = "registration_method";
    };

    virtual bool IsInitialized() const = 0;
    /// Is the player signed in there?
    virtual bool IsLoggedIn() const = 0;
    virtual void Initialize(Callback<void()> done) = 0;
    /// Whether the network logs events of its own accord.
    virtual void SetAutoLogging(bool on) = 0;
    virtual void ActivateApp() = 0;
    /// The link by which the player came to install the application, and the one that opened it now; empty for none.
    virtual void FetchDeferredLink(Callback<void(const std::string&)> done) = 0;
    virtual void GetAppLink(Callback<void(const std::string&)> done) = 0;
    virtual void LogEvent(const std::string& name, std::optional<double> valueToSum, const Parameters& parameters) = 0;
};

class SocialNetworkStandIn : public SocialNetwork {
public:
    struct Event {
        std::string name;
        std::optional<double> valueToSum;
        Parameters parameters;
    };
    std::vector<Event> events;
    std::string deferredLink, appLink;
    bool isInitialized = false;
    bool isLoggedIn = false;
    bool autoLogging = false;
    int activations = 0;

    bool IsInitialized() const override { return isInitialized; }
    bool IsLoggedIn() const override { return isLoggedIn; }
    void Initialize(Callback<void()> done) override;
    void SetAutoLogging(bool on) override { autoLogging = on; }
    void ActivateApp() override { ++activations; }
    void FetchDeferredLink(Callback<void(const std::string&)> done) override;
    void GetAppLink(Callback<void(const std::string&)> done) override;
    void LogEvent(const std::string& name, std::optional<double> valueToSum, const Parameters& parameters) override {
        Note(events, {name, valueToSum, parameters});
    }
};

}  // namespace engine
