#include "engine/video/media_file.h"

#include <dlfcn.h>

#include <stdexcept>

#include "engine/files/program_folder.h"

namespace engine {

namespace {

using OpenFilm = MediaFile*(const std::string& path, const std::atomic<bool>& isEnding);

/// Of the module "films", which stays loaded from its first use on. None when it can't be.
OpenFilm* FindOpener() {
    void* films = dlopen((ProgramFolder() + "/films.so").c_str(), RTLD_NOW | RTLD_LOCAL);
    return films ? reinterpret_cast<OpenFilm*>(dlsym(films, "OpenFilm")) : nullptr;
}

}  // namespace

std::unique_ptr<MediaFile> MediaFile::Open(const std::string& path, const std::atomic<bool>& isEnding) {
    static OpenFilm* const open = FindOpener();
    if (!open) throw std::runtime_error("the module for films is missing");
    return std::unique_ptr<MediaFile>(open(path, isEnding));
}

}  // namespace engine
