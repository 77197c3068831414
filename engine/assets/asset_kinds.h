#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class AudioClip;
class Font;
class Model;
class NavigationMesh;
class Template;
class Texture;

/// The endings of the files that hold a kind of resource, in order of preference. T is `std::string` for texts, or the
/// resource's class. An empty ending stands for the file that is named exactly.
template <class T>
const std::vector<std::string>& EndingsOf();
template <>
const std::vector<std::string>& EndingsOf<std::string>();
template <>
const std::vector<std::string>& EndingsOf<Texture>();
template <>
const std::vector<std::string>& EndingsOf<Font>();
template <>
const std::vector<std::string>& EndingsOf<AudioClip>();
template <>
const std::vector<std::string>& EndingsOf<Template>();
template <>
const std::vector<std::string>& EndingsOf<Model>();
template <>
const std::vector<std::string>& EndingsOf<NavigationMesh>();

/// ".png" of "a/b.png"; empty when the last part has none.
std::string_view EndingOf(std::string_view path);

/// Whether a file named exactly may be a text: it has none of the endings of other kinds.
bool MayBeText(std::string_view path);

/// A text's bytes without the mark that some editors put before them.
std::string WithoutMark(std::string bytes);

/// Makes a resource of a file's bytes. None when they hold none, which is logged with the name.
template <class T>
std::shared_ptr<T> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<Texture> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<Font> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<AudioClip> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<Template> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<Model> ReadAsset(std::string bytes, const std::string& name);
template <>
std::shared_ptr<NavigationMesh> ReadAsset(std::string bytes, const std::string& name);

}  // namespace engine
