#include "engine/assets/bundle.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <filesystem>
#include <map>
#include <stdexcept>

#include "engine/assets/asset_kinds.h"
#include "engine/assets/packed.h"
#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"

// A bundle is its files one after the other, each packed by itself, then the index, packed alike: a line "LENGTH NAME"
// for each file in their order. The last 16 bytes are a mark and the index's length, lowest byte first.

namespace engine {

namespace {

constexpr std::string_view kMark = "bundle 1";
constexpr uint64_t kEndSize = kMark.size() + 8;
constexpr uint32_t kNone = ~0u;
/// Bytes as packed: smaller pictures are made in a moment.
constexpr uint64_t kLargePicture = 32 * 1024;

struct OpenBundles {
    std::map<std::string, std::weak_ptr<Bundle>> byPath;
};

std::string_view LastPart(std::string_view name) { return name.substr(name.rfind('/') + 1); }
std::string_view WithoutEnding(std::string_view name) { return name.substr(0, name.size() - EndingOf(name).size()); }

/// Lower case, single slashes; none for a name that can't be inside.
std::optional<std::string> Normal(std::string_view name) {
    if (!Files::Below("", name)) return std::nullopt;
    std::string normal = text::Lower(name);
    const auto twice = std::ranges::unique(normal, [](char a, char b) { return a == '/' && b == '/'; });
    normal.erase(twice.begin(), twice.end());
    return normal;
}

bool IsScene(std::string_view name) {
    return name.ends_with(".json") && (name.starts_with("scenes/") || name.contains("/scenes/"));
}

bool EndsWithPath(std::string_view name, std::string_view end) {
    return name.ends_with(end) && (name.size() == end.size() || name[name.size() - end.size() - 1] == '/');
}

}  // namespace

std::shared_ptr<Bundle> Bundle::Open(const std::string& path) {
    std::error_code error;
    const std::filesystem::path whole = std::filesystem::weakly_canonical(path, error);
    auto& known = Single<OpenBundles>().byPath[error ? path : whole.string()];
    if (auto bundle = known.lock()) return bundle;
    std::shared_ptr<Bundle> bundle(new Bundle(error ? path : whole.string()));
    known = bundle;
    return bundle;
}

Bundle::Bundle(const std::string& path) : path_(path), file_(path, std::ios::binary) {
    if (Files::Size(path) < 0 || !file_) throw std::runtime_error(Format("The bundle {} can't be opened", path));
    try {
        ReadIndex();
    } catch (const std::exception& error) {
        throw std::runtime_error(Format("The bundle {} can't be opened: {}", path, error.what()));
    }
    World::Instance().AddSource(Bind<&Bundle::SceneText>(this));
}

Bundle::~Bundle() { Unload(); }

void Bundle::Unload(bool alsoLoadedObjects) {
    if (file_.is_open()) {
        file_.close();
        // It may be held beyond the application's end.
        if (Instances::Exists<World>()) World::Instance().RemoveSource(Bind<&Bundle::SceneText>(this));
        if (Instances::Exists<OpenBundles>()) Single<OpenBundles>().byPath.erase(path_);
    }
    if (alsoLoadedObjects) loaded_.clear();
}

void Bundle::ReadIndex() {
    const auto size = uint64_t(Files::Size(path_));
    if (size < kEndSize) throw std::runtime_error("it is no bundle");
    const std::string end = ReadPiece(size - kEndSize, kEndSize);
    if (!end.starts_with(kMark)) throw std::runtime_error("it is no bundle, or cut off");
    uint64_t length = 0;
    for (size_t i = end.size(); i-- > kMark.size();) length = length << 8 | uint8_t(end[i]);
    if (length > size - kEndSize) throw std::runtime_error("its index is damaged");
    const uint64_t indexOffset = size - kEndSize - length;
    const std::string index = Unpack(ReadPiece(indexOffset, length));

    offsets_.push_back(0);
    for (size_t from = 0; from < index.size();) {
        const size_t lineEnd = std::min(index.find('\n', from), index.size());
        uint64_t fileLength = 0;
        const auto [blank, error] = std::from_chars(index.data() + from, index.data() + lineEnd, fileLength);
        if (error != std::errc() || *blank != ' ' || fileLength > indexOffset - offsets_.back())
            throw std::runtime_error("its index is damaged");
        names_.emplace_back(blank + 1, index.data() + lineEnd);
        offsets_.push_back(offsets_.back() + fileLength);
        from = lineEnd + 1;
    }
    if (offsets_.back() != indexOffset) throw std::runtime_error("a part of it is missing");

    nexts_.resize(names_.size());
    firsts_.reserve(names_.size());
    for (size_t i = names_.size(); i-- > 0;) {
        uint32_t& first = firsts_.try_emplace(WithoutEnding(LastPart(names_[i])), kNone).first->second;
        nexts_[i] = std::exchange(first, uint32_t(i));
    }
}

std::string Bundle::ReadPiece(uint64_t offset, uint64_t length) {
    std::string piece(length, '\0');
    file_.clear();
    file_.seekg(std::streamoff(offset));
    if (!file_.read(piece.data(), std::streamsize(length))) throw std::runtime_error("it can't be read to its end");
    return piece;
}

std::string Bundle::Read(uint32_t place) {
    try {
        return Unpack(ReadPiece(offsets_[place], offsets_[place + 1] - offsets_[place]));
    } catch (const std::exception& error) {
        throw std::runtime_error(Format("\"{}\" in the bundle {} is damaged: {}", names_[place], path_, error.what()));
    }
}

std::optional<uint32_t> Bundle::Find(const std::string& name, const std::vector<std::string>& endings,
                                     bool isScene) const {
    const std::optional<std::string> asked = Normal(name);
    if (!asked) return std::nullopt;
    uint32_t best = kNone;
    size_t bestRank = ~size_t(0);
    const auto consider = [&](uint32_t place) {
        const std::string_view file = names_[place];
        const bool isNamedWhole = EndsWithPath(file, *asked);
        if (!isNamedWhole && !EndsWithPath(WithoutEnding(file), *asked)) return;
        if (isScene && !IsScene(file)) return;
        size_t kind = 0;
        if (!endings.empty()) {
            kind = size_t(std::ranges::find(endings, EndingOf(file)) - endings.begin());
            // A text may have any ending when it is asked for by it.
            if (kind == endings.size() && !(isNamedWhole && endings.front().empty() && MayBeText(file))) return;
        }
        const bool isShort = file.size() != asked->size() + (isNamedWhole ? 0 : EndingOf(file).size());
        const size_t rank = (isShort * 2u + !isNamedWhole) * 16 + kind;
        if (rank >= bestRank) return;
        best = place;
        bestRank = rank;
    };
    const std::string_view last = LastPart(*asked);
    for (const std::string_view key : {last, WithoutEnding(last)}) {
        const auto first = firsts_.find(key);
        for (uint32_t place = first == firsts_.end() ? kNone : first->second; place != kNone; place = nexts_[place])
            consider(place);
    }
    return best == kNone ? std::nullopt : std::optional(best);
}

std::vector<std::string> Bundle::ScenePaths() const {
    std::vector<std::string> paths;
    std::ranges::copy_if(names_, std::back_inserter(paths), &IsScene);
    return paths;
}

std::optional<std::string> Bundle::SceneText(const std::string& name) {
    const auto place = Find(name, EndingsOf<Template>(), true);
    if (!place) return std::nullopt;
    try {
        return Read(*place);
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        return std::nullopt;
    }
}

template <>
std::optional<std::string> Bundle::Load<std::string>(const std::string& name) {
    const auto place = Find(name, EndingsOf<std::string>());
    return place && file_.is_open() ? std::optional(WithoutMark(Read(*place))) : std::nullopt;
}

template <>
std::optional<std::vector<uint8_t>> Bundle::Load<std::vector<uint8_t>>(const std::string& name) {
    const auto place = Find(name, {});
    if (!place || !file_.is_open()) return std::nullopt;
    const std::string bytes = Read(*place);
    return std::vector<uint8_t>(bytes.begin(), bytes.end());
}

template <class T>
typename detail::Loaded<T>::Type Bundle::Load(const std::string& name) {
    const auto place = Find(name, EndingsOf<T>());
    if (!place) return nullptr;
    if (const auto there = loaded_.find(*place); there != loaded_.end())
        if (auto object = there->second.lock()) return std::static_pointer_cast<T>(object);
    if (!file_.is_open()) return nullptr;
    auto object = ReadAsset<T>(Read(*place), names_[*place]);
    loaded_[*place] = object;
    return object;
}
template std::shared_ptr<Texture> Bundle::Load<Texture>(const std::string&);
template std::shared_ptr<Font> Bundle::Load<Font>(const std::string&);
template std::shared_ptr<AudioClip> Bundle::Load<AudioClip>(const std::string&);
template std::shared_ptr<Template> Bundle::Load<Template>(const std::string&);
template std::shared_ptr<Model> Bundle::Load<Model>(const std::string&);
template std::shared_ptr<NavigationMesh> Bundle::Load<NavigationMesh>(const std::string&);

Task<std::shared_ptr<Texture>> Bundle::LoadPicture(std::shared_ptr<Bundle> bundle, std::string name) {
    const auto place = bundle->Find(name, EndingsOf<Texture>());
    const auto isThere = [&] { return !bundle->loaded_[*place].expired(); };
    if (!place || !bundle->IsOpen() || isThere() ||
        bundle->offsets_[*place + 1] - bundle->offsets_[*place] < kLargePicture)
        co_return bundle->Load<Texture>(name);
    const Task<std::shared_ptr<Texture>> making =
        RunOnWorker([bytes = bundle->Read(*place), file = bundle->names_[*place]]() mutable {
            return ReadAsset<Texture>(std::move(bytes), file);
        });
    const std::shared_ptr<Texture> made = co_await making;
    // Somebody may have needed it meanwhile.
    if (isThere()) co_return bundle->Load<Texture>(name);
    if (bundle->IsOpen()) bundle->loaded_[*place] = made;
    co_return made;
}

std::vector<std::shared_ptr<Bundle>> Bundle::AllOpen() {
    std::vector<std::shared_ptr<Bundle>> all;
    for (const auto& [path, held] : Single<OpenBundles>().byPath)
        if (auto bundle = held.lock()) all.push_back(std::move(bundle));
    return all;
}

BundleWriter::BundleWriter(std::string path) : path_(std::move(path)), file_(path_ + ".part", std::ios::binary) {
    if (!file_) throw std::runtime_error(Format("{} can't be written", path_));
}

BundleWriter::~BundleWriter() {
    if (file_.is_open()) std::remove((path_ + ".part").c_str());
}

void BundleWriter::Write(std::string_view bytes) {
    if (!file_.write(bytes.data(), std::streamsize(bytes.size())))
        throw std::runtime_error(Format("{} can't be written", path_));
}

void BundleWriter::Add(std::string_view name, std::string_view bytes) {
    const std::optional<std::string> normal = Normal(name);
    if (!normal || normal->contains('\n'))
        throw std::runtime_error(Format("\"{}\" is no name for a file in a bundle", name));
    if (!names_.insert(*normal).second) throw std::runtime_error(Format("two files have the name \"{}\"", *normal));
    const std::string packed = Pack(bytes);
    Write(packed);
    index_ += Format("{} {}\n", packed.size(), *normal);
}

void BundleWriter::Finish() {
    const std::string index = Pack(index_);
    Write(index);
    std::string end(kMark);
    for (int i = 0; i < 8; ++i) end += char(uint64_t(index.size()) >> (8 * i));
    Write(end);
    file_.close();
    if (!file_ || std::rename((path_ + ".part").c_str(), path_.c_str()) != 0)
        throw std::runtime_error(Format("{} can't be written", path_));
}

}  // namespace engine
