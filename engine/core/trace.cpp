#include "engine/core/trace.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <mutex>
#include <unordered_map>

#include "engine/core/demangle.h"

namespace engine {

namespace {

constexpr int kMaxDepth = 24;

/// Empty for what has none. Looking one up goes through all names of the program, and errors come in swarms.
const std::string& NameAt(void* address) {
    static std::mutex mutex;
    static std::unordered_map<void*, std::string> names;
    const std::lock_guard lock(mutex);
    const auto [place, isNew] = names.try_emplace(address);
    Dl_info info{};
    if (isNew && dladdr(address, &info) && info.dli_sname) place->second = Demangle(info.dli_sname);
    return place->second;
}

}  // namespace

std::string TraceOf(void* const* frames, int depth) {
    std::string text;
    for (int i = 0; i < depth; ++i)
        if (const std::string& name = NameAt(frames[i]); !name.empty()) text.append(name).append("\n");
    return text;
}

[[gnu::noinline]] std::string CurrentTrace() {
    void* frames[kMaxDepth];
    std::string text = TraceOf(frames, backtrace(frames, kMaxDepth));
    // This function itself; a sanitizer has one more before it.
    if (const size_t own = text.find("engine::CurrentTrace"); own != text.npos) text.erase(0, text.find('\n', own) + 1);
    return text;
}

}  // namespace engine
