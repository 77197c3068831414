#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/core/task.h"

namespace engine {

class AudioClip;
class Font;
class Model;
class Template;
class Texture;

namespace detail {
template <class T>
struct Loaded {
    using Type = std::shared_ptr<T>;
};
template <>
struct Loaded<std::string> {
    using Type = std::optional<std::string>;
};
template <>
struct Loaded<std::vector<uint8_t>> {
    using Type = std::optional<std::vector<uint8_t>>;
};
}  // namespace detail

/// Many files in one, made by `BundleWriter`. Opening reads its index only; each file is read when it is loaded.
///
/// The scenes of an open bundle can be loaded through the world, before built-in ones of the same name. One that was
/// asked for while the bundle was open still comes when it has been closed since.
class Bundle {
public:
    /// The same path gives the same object while that lives and is open. Throws `std::runtime_error` when there is no
    /// such file, or it is no bundle, cut off or damaged.
    static std::shared_ptr<Bundle> Open(const std::string& path);
    ~Bundle();
    Bundle(const Bundle&) = delete;

    /// In stored order, in lower case.
    const std::vector<std::string>& Names() const { return names_; }
    /// Those of `Names` that are scenes: JSON files in a folder "scenes", at any depth.
    std::vector<std::string> ScenePaths() const;

    /// T is `std::string` for a text, `std::vector<uint8_t>` for any file's bytes, or `Texture`, `Font`, `AudioClip`,
    /// `Template`, `Model`, `NavigationMesh`. Letter case doesn't matter, the extension and leading folders may be left
    /// out, and "//" is "/"; the nearest match counts. None for what is missing or of another kind. Objects are shared
    /// for as long as somebody holds them. Throws `std::runtime_error` when the file is damaged.
    template <class T>
    typename detail::Loaded<T>::Type Load(const std::string& name);

    /// As `Load` does, but a large picture is made on a worker, since that takes longer than a frame has. A small one is
    /// there at once.
    static Task<std::shared_ptr<Texture>> LoadPicture(std::shared_ptr<Bundle> bundle, std::string name);

    /// Closes the file. What was loaded stays with those who hold it, and can still be loaded from here for as long as
    /// they do; with `alsoLoadedObjects` nothing can.
    void Unload(bool alsoLoadedObjects = false);
    bool IsOpen() const { return file_.is_open(); }
    static std::vector<std::shared_ptr<Bundle>> AllOpen();

private:
    explicit Bundle(const std::string& path);
    void ReadIndex();
    std::string ReadPiece(uint64_t offset, uint64_t length);
    std::string Read(uint32_t place);
    std::optional<uint32_t> Find(const std::string& name, const std::vector<std::string>& endings,
                                 bool isScene = false) const;
    std::optional<std::string> SceneText(const std::string& name);

    std::string path_;
    std::ifstream file_;
    std::vector<std::string> names_;
    /// Where each file begins, and where the last one ends.
    std::vector<uint64_t> offsets_;
    /// By the last part of the name without its ending: the first such file, and from each the next.
    std::unordered_map<std::string_view, uint32_t> firsts_;
    std::vector<uint32_t> nexts_;
    std::unordered_map<uint32_t, std::weak_ptr<void>> loaded_;
};

template <>
std::optional<std::string> Bundle::Load<std::string>(const std::string& name);
template <>
std::optional<std::vector<uint8_t>> Bundle::Load<std::vector<uint8_t>>(const std::string& name);

/// Writes a bundle. Its file appears, or is replaced, when it is whole.
class BundleWriter {
public:
    explicit BundleWriter(std::string path);
    /// Removes what was not finished.
    ~BundleWriter();
    BundleWriter(const BundleWriter&) = delete;

    /// All of these throw `std::runtime_error`: when it can't be written, and for a name that is there already but for
    /// letter case, or that no look-up could find.
    void Add(std::string_view name, std::string_view bytes);
    void Finish();

private:
    void Write(std::string_view bytes);

    std::string path_;
    std::ofstream file_;
    std::string index_;
    std::unordered_set<std::string> names_;
};

}  // namespace engine
