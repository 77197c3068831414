#pragma once

// Read once for all sources of the engine. Each source still includes what it uses.
#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/task.h"
#include "engine/render/draw_queue.h"
#include "engine/scene/object.h"
