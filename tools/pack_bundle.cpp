// pack_bundle OUT.bundle FOLDER [PREFIX=FOLDER...]
//
// Packs all files of a folder, and of further ones below a prefix each. The same files give the same bundle.

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/assets/bundle.h"
#include "engine/files/files.h"

namespace fs = std::filesystem;

namespace {

// A file is named by its path relative to the folder, with forward slashes on every platform:
// sub/a.png under the prefix ui becomes ui/sub/a.png.
void PackFolder(engine::BundleWriter& bundle, const std::string& prefix, const fs::path& folder) {
    std::vector<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(folder).generic_string());
    // The iterator visits entries in an unspecified order, so sorting keeps the order of the Add
    // calls independent of the file system.
    std::ranges::sort(names);
    for (const std::string& name : names) {
        const auto bytes = engine::Files::Read((folder / name).string());
        if (!bytes) throw std::runtime_error((folder / name).string() + " can't be read");
        bundle.Add(prefix.empty() ? name : prefix + "/" + name, *bytes);
    }
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 3) {
        std::fputs("pack_bundle OUT.bundle FOLDER [PREFIX=FOLDER...]\n", stderr);
        return 2;
    }
    try {
        engine::BundleWriter bundle(argv[1]);
        PackFolder(bundle, {}, argv[2]);
        for (int i = 3; i < argc; ++i) {
            const std::string argument = argv[i];
            const size_t mark = argument.find('=');
            // The first '=' splits, so a=b=c means prefix a and folder b=c. An empty prefix is
            // refused, as its names would land beside those of the first folder.
            if (mark == 0 || mark == argument.npos) throw std::runtime_error(argument + " is no PREFIX=FOLDER");
            PackFolder(bundle, argument.substr(0, mark), argument.substr(mark + 1));
        }
        // Reached only once every folder was packed, since an unreadable file throws past it to
        // exit code 1.
        bundle.Finish();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_bundle: %s\n", error.what());
        return 1;
    }
}
