#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/render/texture.h"
#include "engine/scene/world.h"

namespace engine {

class Font;
class AudioClip;
class Model;

/// What ships with the game, by its path below `assets/` without extension: "Fonts/BrambleSans-Medium", "env". Absolute
/// paths and ones with ".." give none, as does a resource that is missing or of another kind. What is loaded is shared
/// for as long as somebody holds it.
class Resources {
public:
    static Resources& Instance();
    ~Resources();
    /// From here on scenes and templates are found by name: "town" is `scenes/town.json`.
    void Begin();

    std::optional<std::string> LoadText(const std::string& path);
    std::shared_ptr<Texture> LoadTexture(const std::string& path);
    std::shared_ptr<Font> LoadFont(const std::string& path);
    std::shared_ptr<AudioClip> LoadClip(const std::string& path);
    /// A tree of objects to instantiate: "Popups/ConfirmWindow".
    std::shared_ptr<Template> LoadTemplate(const std::string& path);
    std::shared_ptr<Model> LoadModel(const std::string& path);
    /// What a field of scene data names: also one in an open bundle, for scenes that come with theirs. None for an
    /// empty name; throws `JsonError` when there is no such thing. `kind` is what that calls it.
    template <class T>
    std::shared_ptr<T> FindFor(const Json& field, std::string_view kind);
    /// Reads on workers the models and pictures that the texts of scenes and templates name, those of their templates
    /// included, so that making them won't hold up a frame. Keep what it gives until they are made.
    using Kept = std::vector<std::shared_ptr<void>>;
    Task<Kept> ReadAhead(std::vector<std::string> sceneTexts);
    /// The file behind a path; none when there is none. `kinds` are extensions with their dot, in order of preference;
    /// an empty one stands for the path as it is.
    std::optional<std::string> FileOf(const std::string& path, const std::vector<std::string>& kinds) const;

private:
    std::optional<std::string> SceneText(const std::string& name) const;
    /// The files of the models, pictures and templates that scene data names, with their names.
    void CollectFiles(const Json& data, std::map<std::string, std::string>& files) const;
    template <class T>
    std::shared_ptr<T> Load(const std::string& path);

    template <class T>
    std::shared_ptr<T> Find(const std::string& name);

    /// By file, whose ending tells the type.
    std::unordered_map<std::string, std::weak_ptr<void>> loaded_;
};

/// A field of scene data: see `Resources::FindFor`.
void ReadJson(const Json& json, std::shared_ptr<Template>& made);

}  // namespace engine
