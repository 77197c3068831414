/*
 * Turns names into files and files into shared assets. `FileOf` maps a path to a file, and that
 * file is the key under which `loaded_` remembers an asset weakly, so that a second request gets
 * the same object while somebody holds it. `Find` looks among the game's own files first and then
 * in the open bundles; fields of scene data come in through `FindFor`. `ReadAhead` fills `loaded_`
 * with what workers have read, and the ordinary loads find it there as long as its result is kept.
 */
#include "engine/assets/resources.h"

#include <filesystem>

#include "engine/assets/asset_kinds.h"
#include "engine/assets/bundle.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"

namespace engine {

Resources& Resources::Instance() { return Single<Resources>(); }

void Resources::Begin() {
    World::Instance().AddSource(Bind<&Resources::SceneText>(this));
    Template::Finder() = [this](const std::string& name) { return Find<Template>(name); };
}

// Undoes `Begin`: the finder and the source both hold `this` and mustn't be called once it is
// gone.
Resources::~Resources() {
    Template::Finder() = nullptr;
    World::Instance().RemoveSource(Bind<&Resources::SceneText>(this));
}

std::optional<std::string> Resources::FileOf(const std::string& path, const std::vector<std::string>& kinds) const {
    const Files& files = Files::Instance();
    // The built-in folder wins over the generated one. Within a folder the kinds are tried in
    // their order, so the last kind in the first folder still comes before the first kind in the
    // second.
    for (const std::string& folder : {files.BuiltIn(), files.Generated()}) {
        const auto file = folder.empty() ? std::nullopt : Files::Below(folder, path);
        if (!file) continue;
        // Normalized because the result serves as a key: "a/./b" and "a/b" have to lead to the
        // same asset.
        const std::string normal = std::filesystem::path(*file).lexically_normal();
        for (const std::string& kind : kinds)
            if (Files::Size(normal + kind) >= 0) return normal + kind;
    }
    return std::nullopt;
}

std::optional<std::string> Resources::LoadText(const std::string& path) {
    const auto file = FileOf(path, EndingsOf<std::string>());
    return file && MayBeText(*file) ? Files::Read(*file).transform(&WithoutMark) : std::nullopt;
}

template <class T>
std::shared_ptr<T> Resources::Load(const std::string& path) {
    const auto file = FileOf(path, EndingsOf<T>());
    if (!file) return nullptr;
    // The cast holds because the ending, which is part of the key, settles the type.
    if (auto loaded = loaded_[*file].lock()) return std::static_pointer_cast<T>(loaded);
    auto bytes = Files::Read(*file);
    auto made = bytes ? ReadAsset<T>(std::move(*bytes), path) : nullptr;
    // A failed read leaves an entry that counts as expired, so the next request tries the file
    // again.
    loaded_[*file] = made;
    return made;
}

template <class T>
std::shared_ptr<T> Resources::Find(const std::string& name) {
    if (auto builtIn = Load<T>(name)) return builtIn;
    for (const auto& bundle : Bundle::AllOpen())
        if (auto found = bundle->Load<T>(name)) return found;
    return nullptr;
}

template <class T>
std::shared_ptr<T> Resources::FindFor(const Json& field, std::string_view kind) {
    std::string name;
    ReadJson(field, name);
    if (name.empty()) return nullptr;
    auto found = Find<T>(name);
    if (!found) throw JsonError(Format("there is no {} \"{}\"", kind, name));
    return found;
}
// `FindFor` is defined here and not in the header, so a type that other files ask for needs its
// line here, or linking fails.
template std::shared_ptr<Texture> Resources::FindFor<Texture>(const Json&, std::string_view);
template std::shared_ptr<Font> Resources::FindFor<Font>(const Json&, std::string_view);
template std::shared_ptr<AudioClip> Resources::FindFor<AudioClip>(const Json&, std::string_view);
template std::shared_ptr<Model> Resources::FindFor<Model>(const Json&, std::string_view);
template std::shared_ptr<NavigationMesh> Resources::FindFor<NavigationMesh>(const Json&, std::string_view);

void Resources::CollectFiles(const Json& data, std::map<std::string, std::string>& files) const {
    for (const Json& item : data.Items()) CollectFiles(item, files);
    for (const auto& [member, value] : data.Members()) {
        const std::string& name = value.Text();
        // Most texts are no paths.
        if (!name.contains('/')) {
            CollectFiles(value, files);
        } else if (member == "template") {
            const auto file = FileOf(name, EndingsOf<Template>());
            // `emplace` tells whether the file is new. One that was seen before isn't read again,
            // which also ends the recursion when templates name each other.
            const auto text = file && files.emplace(*file, name).second ? Files::Read(*file) : std::nullopt;
            if (text) Guarded(name, [&] { CollectFiles(Json::Parse(*text), files); });
        } else {
            // The field doesn't tell which of the two a path means, so both are tried, and one
            // path can add a model as well as a picture.
            for (const auto* endings : {&EndingsOf<Model>(), &EndingsOf<Texture>()})
                if (const auto file = FileOf(name, *endings)) files.emplace(*file, name);
        }
    }
}

Task<Resources::Kept> Resources::ReadAhead(std::vector<std::string> sceneTexts) {
    std::map<std::string, std::string> files;
    for (const std::string& text : sceneTexts) CollectFiles(Json::Parse(text), files);
    std::vector<std::pair<std::string, Task<std::shared_ptr<void>>>> reads;
    for (const auto& [file, name] : files) {
        // Templates are in the map so that `CollectFiles` enters each once; they aren't read here.
        // What somebody still holds needs no reading either.
        if (file.ends_with(EndingsOf<Template>().front()) || !loaded_[file].expired()) continue;
        // The worker gets its own copies of the names and leaves `loaded_` alone, which has no
        // lock; results are entered only after the `co_await` below.
        reads.emplace_back(file, RunOnWorker([file, name]() -> std::shared_ptr<void> {
                               auto bytes = Files::Read(file);
                               if (!bytes) return nullptr;
                               if (file.ends_with(EndingsOf<Model>().front()))
                                   return ReadAsset<Model>(std::move(*bytes), name);
                               return ReadAsset<Texture>(std::move(*bytes), name);
                           }));
    }
    Kept kept;
    for (const auto& [file, task] : reads) {
        std::shared_ptr<void> made = co_await task;
        std::weak_ptr<void>& loaded = loaded_[file];
        // Somebody may have needed it meanwhile.
        if (loaded.expired()) loaded = made;
        // Kept even if another load came first. It is null for a file that couldn't be read.
        kept.push_back(std::move(made));
    }
    co_return kept;
}

void ReadJson(const Json& json, std::shared_ptr<Template>& made) {
    made = Resources::Instance().FindFor<Template>(json, "template");
}

std::shared_ptr<Texture> Resources::LoadTexture(const std::string& path) { return Load<Texture>(path); }
std::shared_ptr<Font> Resources::LoadFont(const std::string& path) { return Load<Font>(path); }
std::shared_ptr<AudioClip> Resources::LoadClip(const std::string& path) { return Load<AudioClip>(path); }
std::shared_ptr<Template> Resources::LoadTemplate(const std::string& path) { return Load<Template>(path); }
std::shared_ptr<Model> Resources::LoadModel(const std::string& path) { return Load<Model>(path); }

std::optional<std::string> Resources::SceneText(const std::string& name) const {
    const auto path = Files::Below("scenes", name);
    const auto file = path ? FileOf(*path, {".json"}) : std::nullopt;
    return file ? Files::Read(*file) : std::nullopt;
}

}  // namespace engine
