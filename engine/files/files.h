#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The device's folders and safe ways to read and write in them. Paths are UTF-8.
class Files {
public:
    static Files& Instance();

    /// Per user, by the platform's convention; made when it is missing. Tests set one of their own. When it can't be
    /// written this is logged once, and those who write get the error.
    const std::string& Persistent() const;
    /// What ships with the game: the folder that BRAMBLE_ASSETS names, else `assets/` beside the program or above it.
    const std::string& BuiltIn() const;
    /// What the build adds to it: the folder `generated/` beside the program. Empty once `SetBuiltIn` said otherwise.
    const std::string& Generated() const;
    static std::string Working();
    void SetPersistent(std::string folder);
    void SetBuiltIn(std::string folder);

    /// `name` below `folder`; none for an absolute name, an empty one, or one that holds "..".
    static std::optional<std::string> Below(std::string_view folder, std::string_view name);

    /// None when there is no such file, or it can't be read.
    static std::optional<std::string> Read(const std::string& path);
    /// These make missing folders and throw `std::system_error` when it can't be done.
    static void Write(const std::string& path, std::string_view bytes);
    static void Append(const std::string& path, std::string_view bytes);
    /// Beside it, flushed, then renamed over it: at any moment either the old or the new file is whole.
    static void Replace(const std::string& path, std::string_view bytes);
    /// The same with a file that is written already.
    static void Place(const std::string& from, const std::string& to);
    /// False when the target exists or it fails; nothing has changed then.
    static bool Move(const std::string& from, const std::string& to);
    static bool Exists(const std::string& path);
    /// -1 when there is no such file.
    static int64_t Size(const std::string& path);
    /// A file or a whole folder; false when there was none, or when it can't be removed, which is logged.
    static bool Remove(const std::string& path);
    /// Names in a folder, sorted; empty when there is none.
    static std::vector<std::string> List(const std::string& folder);

    /// 32 lower-case hexadecimal digits.
    static std::string Md5(std::string_view bytes);
    /// Of a file read piece by piece; empty when it can't be read.
    static std::string Md5OfFile(const std::string& path);

private:
    mutable std::string persistent_, builtIn_;
    mutable std::optional<std::string> generated_;
    mutable bool persistentMade_ = false;
};

}  // namespace engine
