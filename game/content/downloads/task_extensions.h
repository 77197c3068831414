#pragma once

#include <functional>
#include <stdexcept>

#include "engine/core/task.h"
#include "game/core/store/collections.h"

namespace game {

namespace detail {

template <class Item>
struct SharedWork {
    List<Item> items;
    std::function<engine::Task<>(const Item&)> body;
    size_t next = 0;
};

template <class Item>
engine::Task<> WorkOff(std::shared_ptr<SharedWork<Item>> work) {
    while (work->next < work->items.size()) co_await work->body(work->items[work->next++]);
}

}  // namespace detail

struct TaskExtensions {
    /// Runs the body over all items, at most so many at once, beginning in their order. Each failure ends one of the
    /// lines of work; the others go on with what is left. The task then throws `std::runtime_error` with the texts of
    /// all failures.
    template <class Item>
    static engine::Task<> ParallelForEachAsync(List<Item> items, std::function<engine::Task<>(const Item&)> body,
                                               int maximumAtOnce) {
        if (maximumAtOnce < 1) throw std::invalid_argument("no item may be worked on");
        const auto work = std::make_shared<detail::SharedWork<Item>>(std::move(items), std::move(body));
        List<engine::Task<>> lines;
        for (int i = 0; i < maximumAtOnce; ++i) lines.push_back(detail::WorkOff(work));
        std::string failures;
        for (const engine::Task<>& line : lines) {
            try {
                co_await line;
            } catch (const std::exception& error) {
                failures += (failures.empty() ? "" : "\n") + std::string(error.what());
            }
        }
        if (!failures.empty()) throw std::runtime_error(failures);
    }
};

}  // namespace game
