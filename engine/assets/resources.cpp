#include "engine/assets/resources.h"

#include <filesystem>
#include <set>
#include <unordered_map>

#include "engine/assets/asset_kinds.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"

namespace engine {

struct Resources::Held {
    /// By file, whose ending tells the type.
    std::unordered_map<std::string, std::weak_ptr<void>> loaded;
    std::set<std::string> beingRead;
};

Resources& Resources::Instance() { return Single<Resources>(); }

void Resources::Begin() {
    held_ = std::make_shared<Held>();
    World::Instance().AddSource(Bind<&Resources::SceneText>(this));
    Template::Finder() = [this](const std::string& name) { return LoadTemplate(name); };
}

Resources::~Resources() {
    Template::Finder() = nullptr;
    World::Instance().RemoveSource(Bind<&Resources::SceneText>(this));
}

std::optional<std::string> Resources::FileOf(const std::string& path, const std::vector<std::string>& kinds) const {
    const Files& files = Files::Instance();
    for (const std::string& folder : {files.BuiltIn(), files.Generated()}) {
        const auto file = folder.empty() ? std::nullopt : Files::Below(folder, path);
        if (!file) continue;
        const std::string normal = std::filesystem::path(*file).lexically_normal();
        for (const std::string& kind : kinds)
            if (Files::Size(normal + kind) >= 0) return normal + kind;
    }
    return std::nullopt;
}

std::optional<std::string> Resources::LoadText(const std::string& path) {
    const auto file = FileOf(path, EndingsOf<std::string>());
    return file && MayBeText(*file) ? Files::Read(*file) : std::nullopt;
}

template <class T>
std::shared_ptr<T> Resources::Load(const std::string& path) {
    const auto file = FileOf(path, EndingsOf<T>());
    if (!file) return nullptr;
    if (auto loaded = held_->loaded[*file].lock()) return std::static_pointer_cast<T>(loaded);
    if (!held_->beingRead.insert(*file).second) {
        Log::Error("The resource {} holds itself", path);
        return nullptr;
    }
    struct Leave {
        std::set<std::string>& files;
        const std::string& file;
        ~Leave() { files.erase(file); }
    } const leave{held_->beingRead, *file};
    auto bytes = Files::Read(*file);
    auto made = bytes ? ReadAsset<T>(std::move(*bytes), path) : nullptr;
    held_->loaded[*file] = made;
    return made;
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
