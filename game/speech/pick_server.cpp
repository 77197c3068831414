/*
 * Measures how long a connection to each server takes and picks the one with the smallest sum over
 * several passes. Pick splits each address with Host::From and awaits one Ping after the other, so
 * three silent servers and two passes take about twelve seconds.
 */
#include "game/speech/pick_server.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <limits>

#include "engine/net/web.h"

namespace game {

namespace {
constexpr double kSeconds = 2;
constexpr double kNever = std::numeric_limits<double>::infinity();
}  // namespace

PickServer::Host PickServer::Host::From(const std::string& address) {
    std::string_view rest = address;
    for (const std::string_view scheme : {"http://", "https://"})
        if (rest.starts_with(scheme)) rest.remove_prefix(scheme.size());
    rest = rest.substr(0, rest.find('/'));
    const size_t colon = rest.find(':');
    // "name:8080/path" gives "name" and 8080; id keeps the whole address, path included.
    if (colon == rest.npos) return {address, std::string(rest), 80};
    const std::string_view digits = rest.substr(colon + 1);
    int port = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), port);
    // The digits must be read to their end: "80x", an empty port and 70000 all become 0.
    if (error != std::errc() || end != digits.data() + digits.size() || port < 0 || port > 65535) port = 0;
    return {address, std::string(rest.substr(0, colon)), port};
}

engine::Task<double> PickServer::Ping(std::string host, int port) {
    if (port == 0) co_return kNever;
    const auto start = std::chrono::steady_clock::now();
    const std::optional<double> milliseconds = co_await engine::Web::Instance().Connect(host, port, kSeconds);
    if (milliseconds) co_return *milliseconds;
    // Connect gives no value both for a refusal and for a timeout, so the time that passed tells
    // them apart.
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - start;
    co_return waited.count() < kSeconds ? kNever : kSeconds * 1000;
}

engine::Task<std::string> PickServer::Pick(std::vector<std::string> addresses, int retry) {
    std::vector<double> sums(addresses.size());
    for (int pass = 0; pass < retry; ++pass) {
        for (size_t i = 0; i < addresses.size(); ++i) {
            const Host host = Host::From(addresses[i]);
            const double milliseconds = co_await Ping(host.host, host.port);
            // One refusal makes the sum infinite, which puts the server behind all that have a
            // finite one, even those that only timed out.
            sums[i] += milliseconds;
        }
    }
    // The first of equal sums wins, which is also the answer when all are infinite.
    co_return addresses[size_t(std::ranges::min_element(sums) - sums.begin())];
}

}  // namespace game
