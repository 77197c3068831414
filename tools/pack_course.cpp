// pack_course ASSETS OUT
//
// Packs the sample course into bundles. OUT/downloads holds all of them as the game downloads them, and a package of
// them all; any web server can offer that folder. OUT/bundles holds those that ship with the game, and
// OUT/manifest.json says what there is; OUT/world has what was made for them and serves built-in scenes too. The same
// files give the same bundles. Those of the last time stay until the new ones are whole.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/assets/bundle.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/files/files.h"
#include "engine/models/model.h"
#include "engine/navigation/mesh_maker.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/content/downloads/content_manifest.h"
#include "game/core/store/collections.h"
#include "game/spots/place_ground.h"

namespace fs = std::filesystem;
using engine::Files;
using engine::Json;
using engine::JsonObject;

namespace {

/// The files of a bundle by their names in there.
using Contents = std::map<std::string, fs::path>;
/// In the order in which the game downloads them.
using Bundles = game::Dictionary<std::string, Contents>;

std::string ReadWhole(const fs::path& path) {
    auto bytes = Files::Read(path.string());
    if (!bytes) throw std::runtime_error(path.string() + " can't be read");
    return std::move(*bytes);
}

/// All files of a folder with this ending, or all.
void AddFolder(Contents& bundle, const std::string& prefix, const fs::path& folder, std::string_view ending = {}) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && entry.path().string().ends_with(ending))
            bundle[prefix + entry.path().lexically_relative(folder).generic_string()] = entry.path();
}

/// Each line's clip goes to the activities that speak it, and its movement of the lips to those of all lines. One that
/// isn't recorded yet stays silent.
void AddVoices(Bundles& bundles, const fs::path& assets) {
    std::istringstream lines(ReadWhole(assets / "course/lines.tsv"));
    std::string line;
    int silent = 0;
    std::getline(lines, line);
    while (std::getline(lines, line)) {
        std::istringstream cells(line);
        std::string file, look, gender, text, languages, language, activities, activity;
        for (std::string* cell : {&file, &look, &gender, &text, &languages, &activities})
            std::getline(cells, *cell, '\t');
        const fs::path voice = assets / "sound/voices" / file;
        const bool isRecorded = fs::exists(voice.string() + ".ogg") && fs::exists(voice.string() + ".txt");
        if (!isRecorded) ++silent;
        const auto add = [&](Contents& bundle, const std::string& folder, const std::string& ending) {
            for (std::istringstream all(languages); isRecorded && std::getline(all, language, ',');)
                bundle["assets/media/" + folder + "/" + language + "/adventure/" + file + ending] =
                    voice.string() + ending;
        };
        add(bundles["face_animations"], "animation", ".txt");
        for (std::istringstream ids(activities); std::getline(ids, activity, ',');)
            add(bundles[activity], "voice", ".ogg");
    }
    if (silent > 0) std::fprintf(stderr, "%d lines have no recording; assets/course/check.py names them\n", silent);
}

/// Makes what the ways through a place are found on, so that nobody waits for it later.
fs::path MakeWays(const fs::path& model, const fs::path& out) {
    const auto place = engine::Model::FromFile(ReadWhole(model), model.string());
    if (!place) throw std::runtime_error(model.string() + " is no model");
    const fs::path ways = out / model.stem().concat(".ways");
    Files::Write(ways.string(), engine::MakeNavigationMesh(game::GroundOf(*place)));
    return ways;
}

/// For a thing that has no template of its own: as much larger than it is as small things need to be seen in a place.
fs::path MakeTemplate(const std::string& thing, const fs::path& out) {
    constexpr std::string_view kTemplate =
        R"({{"name": "{0}", "components": [{{"type": "ModelView", "model": "world/things/{0}"}}],
 "children": [{{"name": "Room", "scale": 0.29, "components": [{{"type": "Widget", "width": 2, "height": 2}}]}}]}})";
    const fs::path made = out / (thing + ".json");
    Files::Write(made.string(), engine::Format(kTemplate, thing));
    return made;
}

Bundles CourseIn(const fs::path& assets, const fs::path& out) {
    Bundles bundles;
    for (const std::string& file : Files::List((assets / "levels").string())) {
        if (!file.ends_with(".json")) continue;
        const std::string name = fs::path(file).stem();
        bundles[name]["scenes/" + file] = assets / "levels" / file;
        const std::string place = "world/places/" + name;
        if (!fs::exists(assets / (place + ".glb"))) continue;
        bundles[name][place + ".glb"] = assets / (place + ".glb");
        bundles[name][place + ".ways"] = MakeWays(assets / (place + ".glb"), out / "world/places");
        // What stands there only at times is a model of its own.
        const std::string parts = ReadWhole(assets / "levels/parts" / file);
        for (const std::string& thing : Files::List((assets / "world/things").string()))
            if (thing.ends_with(".glb") && parts.contains("things/" + fs::path(thing).stem().string() + '"'))
                bundles[name]["world/things/" + thing] = assets / "world/things" / thing;
    }
    // Things that an adventure puts into its place.
    std::string sheets;
    for (const std::string& file : Files::List((assets / "course/config").string()))
        if (file.ends_with(".json")) sheets += ReadWhole(assets / "course/config" / file);
    for (const std::string& file : Files::List((assets / "world/things").string())) {
        if (!file.ends_with(".glb")) continue;
        const std::string name = fs::path(file).stem(), model = "world/things/" + file;
        fs::path look = assets / "world/things" / (name + ".json");
        if (!fs::exists(look)) {
            if (!sheets.contains("\"pack_url\": \"things/" + name + '"')) continue;
            look = MakeTemplate(name, out / "world/things");
        }
        bundles[name][name + ".json"] = look;
        bundles[name][model] = assets / model;
    }
    AddFolder(bundles["sheets"], "config/", assets / "course/config");
    AddFolder(bundles["images"], "", assets / "course/pictures");
    AddFolder(bundles["images"], "icons/", assets / "theme/icons", ".png");
    AddFolder(bundles["avatars"], "assets/avatars/", assets / "characters/bodies", ".json");
    for (const std::string folder : {"world/people/", "world/clips/"})
        AddFolder(bundles["avatars"], folder, assets / folder, ".glb");
    AddFolder(bundles["avatars"], "assets/g/bd/looks/", assets / "world/looks");
    AddFolder(bundles["avatars"], "assets/g/bd/textures/", assets / "world/people/textures");
    AddFolder(bundles["phonemes"], "", assets / "sound/phonemes");
    AddVoices(bundles, assets);
    return bundles;
}

/// The manifest's record of a file, which moves to the downloads under a name that changes with its content.
JsonObject Publish(const std::string& id, const std::string& file, const fs::path& downloads) {
    const std::string md5 = Files::Md5OfFile(file);
    const fs::path name(id);
    const std::string published = name.stem().string() + "." + md5.substr(0, 8) + name.extension().string();
    fs::rename(file, downloads / published);
    return {{"id", id}, {"file", published}, {"md5", md5}, {"size", Files::Size((downloads / published).string())}};
}

/// What is done takes the place of what was there.
void Replace(const fs::path& old, const fs::path& done) {
    fs::remove_all(old);
    fs::rename(done, old);
}

void Pack(const fs::path& assets, const fs::path& out) {
    const fs::path making = out / "making";
    fs::remove_all(making);
    const fs::path downloads = making / "downloads" / game::ContentManifest::platformString();
    const fs::path shipped = making / "bundles";
    for (const fs::path& folder : {downloads, shipped}) fs::create_directories(folder);
    const std::string unfinished = (making / "unfinished").string(), package = (making / "package").string();
    Files::Write(package, {});
    JsonObject records;
    Json::Array ids;
    for (const auto& [name, contents] : CourseIn(assets, out)) {
        engine::BundleWriter writer(unfinished);
        for (const auto& [inside, path] : contents) writer.Add(inside, ReadWhole(path));
        writer.Finish();
        const std::string id = name + std::string(game::BundleManager::kExtension);
        if (game::BundleManager::IsStreamingAssetsBundle(id)) {
            // Nobody has to fetch what comes with the game.
            fs::rename(unfinished, shipped / id);
            continue;
        }
        Files::Append(package, ReadWhole(unfinished));
        records.At(id) = Publish(id, unfinished, downloads);
        ids.push_back(id);
    }
    JsonObject everything = Publish("everything.package", package, downloads);
    everything.At("bundles") = std::move(ids);
    const Json manifest = JsonObject{
        {"meta", JsonObject{{"platform", game::ContentManifest::platformString()}}},
        {"bundles", std::move(records)},
        {"packages", JsonObject{{"everything.package", std::move(everything)}}},
    };
    Replace(out / "downloads", making / "downloads");
    Replace(out / "bundles", making / "bundles");
    fs::remove_all(making);
    Files::Write((out / "manifest.json").string(), manifest.Dump(1));
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("pack_course ASSETS OUT\n", stderr);
        return 2;
    }
    try {
        Pack(argv[1], argv[2]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack_course: %s\n", error.what());
        return 1;
    }
}
