#pragma once

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/net/web.h"
#include "game/core/env.h"
#include "game/core/env_model.h"
#include "tests/support/game_test.h"

/// The services, and in the place of the net a server that notes every request and says what `reply` holds.
class ServicesTest : public GameTest {
public:
    ServicesTest() {
        engine::Clock::Instance().SetWallClock(engine::DateTime::From({.year = 2024, .month = 5, .day = 6, .hour = 10}));
        // The sample names no server.
        const std::string server = "http://localhost:8080/";
        game::EnvModel& env = game::EnvModel::Instance();
        env.reviewURL = server;
        env.reviewDivertURL = server + "reports/feedback";
        globals.Set(game::Env::authenticateURL, server + "account/sign-in");
        globals.Set(game::Env::logoutURL, server + "account/sign-out");
        globals.Set(game::Env::registerURL, server + "account/register");
        engine::Web::Instance().answer = [this](const engine::WebCall& call) -> std::optional<engine::WebResponse> {
            requests.push_back(call);
            return reply;
        };
    }
    /// The addresses that were asked since the last time, by their last part.
    std::vector<std::string> TakeRequests() {
        std::vector<std::string> asked;
        for (const engine::WebCall& call : std::exchange(requests, {}))
            asked.push_back(call.address.substr(call.address.rfind('/') + 1));
        return asked;
    }
    void Count(std::string_view event) {
        dispatcher.AddListener(event, game::Globals::BlindOnChange::Of([this, event] { events.emplace_back(event); }));
    }

    std::vector<engine::WebCall> requests;
    engine::WebResponse reply{.status = 200, .body = "{}"};
    std::vector<std::string> events;
};
