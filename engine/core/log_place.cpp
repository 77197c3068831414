/*
 * Keeps one place text per thread; each object saves the outer text and its destructor restores
 * it, so lifetimes must nest.
 */
#include "engine/core/log_place.h"

#include <utility>

namespace engine {

namespace {
thread_local std::string place;
}  // namespace

LogPlace::LogPlace(std::string innermost) : outer_(place) {
    if (!innermost.empty()) place = std::move(innermost);
}

LogPlace::~LogPlace() { place = std::move(outer_); }

std::string LogPlace::AddTo(std::string text) {
    if (!place.empty() && !text.contains(place)) text.append(" (").append(place).append(")");
    return text;
}

}  // namespace engine
