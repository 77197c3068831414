#include "game/devtools/leaks/known_types.h"

#include <dlfcn.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>

#include "engine/files/program_folder.h"
// Made by the build.
#include "known_types/digest.h"

/// The library asks for it by this name, which changes with the headers.
extern "C" void MADE_OF_HEADERS() {}

namespace game {

namespace {

void* Load() { return dlopen((engine::ProgramFolder() + "/known_types.so").c_str(), RTLD_NOW | RTLD_LOCAL); }

/// One program at a time, since builds of the same folder get into each other's way.
void Build() {
    const std::string folder = engine::ProgramFolder(), lock = folder + "/known_types/lock";
    const char* const arguments[] = {"flock",        lock.c_str(), "cmake",       "--build",
                                     folder.c_str(), "--target",   "known_types", nullptr};
    pid_t build = 0;
    if (posix_spawnp(&build, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ) == 0)
        waitpid(build, nullptr, 0);
}

}  // namespace

void LearnTypes() {
    static void* types = nullptr;
    if (types) return;
    types = Load();
    if (!types) {
        Build();
        types = Load();
    }
    if (!types) throw std::runtime_error(dlerror());
    reinterpret_cast<void (*)()>(dlsym(types, "LearnAllTypes"))();
}

}  // namespace game
