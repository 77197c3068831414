#include "engine/assets/asset_kinds.h"

#include <algorithm>
#include <set>

#include "engine/audio/audio_clip.h"
#include "engine/core/log.h"
#include "engine/models/model.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/render/texture.h"
#include "engine/scene/world.h"
#include "engine/text/font.h"

namespace engine {

template <>
const std::vector<std::string>& EndingsOf<std::string>() {
    static const std::vector<std::string> endings{"", ".txt", ".json", ".tsv", ".csv"};
    return endings;
}
template <>
const std::vector<std::string>& EndingsOf<Texture>() {
    static const std::vector<std::string> endings{".png", ".jpg"};
    return endings;
}
template <>
const std::vector<std::string>& EndingsOf<Font>() {
    static const std::vector<std::string> endings{".ttf", ".otf"};
    return endings;
}
template <>
const std::vector<std::string>& EndingsOf<AudioClip>() {
    static const std::vector<std::string> endings{".ogg", ".wav"};
    return endings;
}
template <>
const std::vector<std::string>& EndingsOf<Template>() {
    static const std::vector<std::string> endings{".json"};
    return endings;
}

template <>
const std::vector<std::string>& EndingsOf<Model>() {
    static const std::vector<std::string> endings{".glb"};
    return endings;
}
template <>
const std::vector<std::string>& EndingsOf<NavigationMesh>() {
    static const std::vector<std::string> endings{".ways"};
    return endings;
}

std::string_view EndingOf(std::string_view path) {
    const std::string_view name = path.substr(path.rfind('/') + 1);
    const size_t dot = name.rfind('.');
    return dot == name.npos ? std::string_view() : name.substr(dot);
}

std::string WithoutMark(std::string bytes) {
    if (bytes.starts_with("\uFEFF")) bytes.erase(0, 3);
    return bytes;
}

bool MayBeText(std::string_view path) {
    const std::string_view ending = EndingOf(path);
    for (const auto* endings : {&EndingsOf<Texture>(), &EndingsOf<Font>(), &EndingsOf<AudioClip>(), &EndingsOf<Model>(),
                                &EndingsOf<NavigationMesh>()})
        if (std::ranges::find(*endings, ending) != endings->end()) return false;
    return true;
}

template <>
std::shared_ptr<Texture> ReadAsset(std::string bytes, const std::string& name) {
    std::string why;
    auto texture = Texture::FromFile(std::move(bytes), &why);
    if (texture)
        texture->name = name;
    else
        Log::Error("The texture {} can't be read: {}", name, why);
    return texture;
}

template <>
std::shared_ptr<Font> ReadAsset(std::string bytes, const std::string& name) {
    auto font = Font::FromFile(std::move(bytes), name);
    if (!font) Log::Error("The font {} can't be read", name);
    return font;
}

template <>
std::shared_ptr<AudioClip> ReadAsset(std::string bytes, const std::string& name) {
    auto clip = AudioClip::FromFile(std::move(bytes), name);
    if (!clip) Log::Error("The clip {} can't be read", name);
    return clip;
}

template <>
std::shared_ptr<Template> ReadAsset(std::string bytes, const std::string& name) {
    // Those that it is made of are read meanwhile.
    static std::set<std::string> beingRead;
    const auto [entry, isNew] = beingRead.insert(name);
    if (!isNew) {
        Log::Error("The template {} holds itself", name);
        return nullptr;
    }
    struct Leave {
        std::set<std::string>::iterator entry;
        ~Leave() { beingRead.erase(entry); }
    } const leave{entry};
    try {
        return Template::Read(bytes, name);
    } catch (const std::exception& error) {
        Log::Error("The template {} can't be read: {}", name, error.what());
        return nullptr;
    }
}

template <>
std::shared_ptr<Model> ReadAsset(std::string bytes, const std::string& name) {
    return Model::FromFile(bytes, name);
}

template <>
std::shared_ptr<NavigationMesh> ReadAsset(std::string bytes, const std::string& name) {
    return NavigationMesh::FromFile(bytes, name);
}

}  // namespace engine
