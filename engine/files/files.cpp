/*
 * Finds the folders that the game reads from and writes to, and does the file work in them. Each
 * folder is looked up at first use and then kept, unless a setter names another. Reading and
 * hashing a file share one loop that hands on its pieces; writing and appending share another that
 * makes the folder first and checks the closing too. `Replace` fills a temporary file and leaves
 * the flush and the rename to `Place`. Failed writes throw, while reading, moving and removing
 * tell of failure by their result.
 */
#include "engine/files/files.h"

#include <fcntl.h>
#include <openssl/evp.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <memory>
#include <system_error>

#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/program_folder.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr char kGameFolder[] = "bramble";

// The default is evaluated at each call, so call this right after what failed, before anything
// else can change `errno`.
[[noreturn]] void Fail(const std::string& path, int error = errno) {
    throw std::system_error(error, std::generic_category(), path);
}

/// An open file; closed at the end at the latest.
class Descriptor {
public:
    explicit Descriptor(int number) : number_(number) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() {
        // `Close` leaves -1 behind, so the number isn't closed a second time here, when it may
        // already belong to another file.
        if (number_ >= 0) close(number_);
    }
    int operator*() const { return number_; }
    explicit operator bool() const { return number_ >= 0; }
    /// Some errors of writing show only here.
    bool Close() { return close(std::exchange(number_, -1)) == 0; }

private:
    int number_;
};

void MakeFolderOf(const std::string& path) {
    const fs::path folder = fs::path(path).parent_path();
    // A bare file name has no folder to make.
    if (!folder.empty()) fs::create_directories(folder);
}

void WriteAll(int file, const std::string& path, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) Fail(path);
        // The system may take less than it was given: of 10 bytes it writes 4, and the next round
        // offers the other 6.
        bytes.remove_prefix(size_t(written));
    }
}

void WriteWith(const std::string& path, std::string_view bytes, int mode) {
    MakeFolderOf(path);
    Descriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | mode, 0644));
    if (!file) Fail(path);
    WriteAll(*file, path, bytes);
    if (!file.Close()) Fail(path);
}

/// Calls `take(bytes)` piece by piece; false when the file can't be read to its end.
template <class Take>
bool ReadPieces(const std::string& path, Take take) {
    const Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) return false;
    const auto buffer = std::make_unique<char[]>(1 << 16);
    for (;;) {
        const ssize_t got = read(*file, buffer.get(), 1 << 16);
        if (got < 0 && errno == EINTR) continue;
        // Some pieces may have been handed on by now, so callers must drop what they gathered when
        // they get false.
        if (got < 0) return false;
        if (got == 0) return true;
        take(std::string_view(buffer.get(), size_t(got)));
    }
}

class Md5Digest {
public:
    Md5Digest() : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
        if (!context_ || !EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr))
            throw std::runtime_error("no MD5 digest");
    }
    void Add(std::string_view bytes) { EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()); }
    // Finishes the digest, so it can be called once only. Each byte gives two digits, 10 becoming
    // "0a", and MD5's 16 bytes give 32.
    std::string Hex() {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned length = 0;
        EVP_DigestFinal_ex(context_.get(), digest, &length);
        std::string hex;
        for (unsigned i = 0; i < length; ++i) hex += Format("{:02x}", digest[i]);
        return hex;
    }

private:
    std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context_;
};

std::string Variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string UserFolder() {
    // A relative path counts as none, here and for HOME below.
    if (const std::string data = Variable("XDG_DATA_HOME"); data.starts_with('/')) return data + "/" + kGameFolder;
    std::string home = Variable("HOME");
    if (!home.starts_with('/')) {
        // Without a usable HOME the user database is asked, and the temporary folder is the last
        // resort.
        const passwd* user = getpwuid(getuid());
        home = user && user->pw_dir ? user->pw_dir : fs::temp_directory_path().string();
    }
    return home + "/.local/share/" + kGameFolder;
}

std::string AssetsFolder() {
    if (const std::string given = Variable("BRAMBLE_ASSETS"); !given.empty()) return given;
    std::error_code error;
    // Looks in the program's own folder and in up to three above it. The root's parent is the root
    // again and never empty, so near the root it is the count that ends the search.
    fs::path folder = ProgramFolder();
    // A build stands in a folder or two of the checkout.
    for (int up = 0; up < 4 && !folder.empty(); ++up, folder = folder.parent_path())
        if (fs::is_directory(folder / "assets", error)) return (folder / "assets").string();
    return Files::Working() + "/assets";
}

}  // namespace

std::string ProgramFolder() {
    std::error_code error;
    // Linux keeps a link to the running program here. If it can't be read, the result is empty.
    return fs::read_symlink("/proc/self/exe", error).parent_path().string();
}

Files& Files::Instance() { return Single<Files>(); }

const std::string& Files::Persistent() const {
    if (persistent_.empty()) persistent_ = UserFolder();
    if (!persistentMade_) {
        // Set before the attempt, so a failure is logged once and not tried again until
        // `SetPersistent` names a folder.
        persistentMade_ = true;
        std::error_code error;
        fs::create_directories(persistent_, error);
        // Making a folder that exists already is no error, even when the user may not write in it,
        // so that is asked separately.
        if (!error && access(persistent_.c_str(), W_OK) != 0) error = {errno, std::generic_category()};
        if (error)
            Log::Error("The folder {} can't be written, so nothing will be kept: {}", persistent_, error.message());
    }
    return persistent_;
}

const std::string& Files::BuiltIn() const {
    if (builtIn_.empty()) builtIn_ = AssetsFolder();
    return builtIn_;
}

const std::string& Files::Generated() const {
    // An unset value means not looked up yet. An empty one, which `SetBuiltIn` leaves, is an
    // answer and stays.
    if (!generated_) generated_ = ProgramFolder() + "/generated";
    return *generated_;
}

std::string Files::Working() {
    std::error_code error;
    const fs::path folder = fs::current_path(error);
    return error ? "." : folder.string();
}

void Files::SetPersistent(std::string folder) {
    persistent_ = std::move(folder);
    persistentMade_ = false;
}

void Files::SetBuiltIn(std::string folder) {
    builtIn_ = std::move(folder);
    generated_ = "";
}

// Goes by the text alone and doesn't ask whether the file exists. Both kinds of slash separate
// parts, and a colon in second place, as in "C:", marks a drive.
std::optional<std::string> Files::Below(std::string_view folder, std::string_view name) {
    if (name.empty() || name.contains('\0') || name[0] == '/' || name[0] == '\\') return std::nullopt;
    if (name.size() > 1 && name[1] == ':') return std::nullopt;
    for (size_t from = 0; from <= name.size();) {
        const size_t end = std::min(name.find_first_of("/\\", from), name.size());
        // Only a whole part counts: "a/../b" is cut into "a" and ".." and refused there, while
        // "a..b" is one part and passes.
        if (name.substr(from, end - from) == "..") return std::nullopt;
        from = end + 1;
    }
    std::string path(folder);
    if (!path.empty() && !path.ends_with('/')) path += '/';
    return path.append(name);
}

std::optional<std::string> Files::Read(const std::string& path) {
    std::string bytes;
    if (!ReadPieces(path, [&](std::string_view piece) { bytes += piece; })) return std::nullopt;
    return bytes;
}

void Files::Write(const std::string& path, std::string_view bytes) { WriteWith(path, bytes, O_TRUNC); }
void Files::Append(const std::string& path, std::string_view bytes) { WriteWith(path, bytes, O_APPEND); }

void Files::Replace(const std::string& path, std::string_view bytes) {
    MakeFolderOf(path);
    // `mkostemp` writes the name it chose over the X's, so from then on this is the real path. It
    // lies in the target's folder because a rename can't cross file systems.
    std::string beside = path + ".XXXXXX";
    Descriptor file(mkostemp(beside.data(), O_CLOEXEC));
    if (!file) Fail(path);
    try {
        WriteAll(*file, path, bytes);
        if (!file.Close()) Fail(path);
        Place(beside, path);
    } catch (...) {
        // Whatever failed, no half-written file stays behind.
        unlink(beside.c_str());
        throw;
    }
}

void Files::Place(const std::string& from, const std::string& to) {
    MakeFolderOf(to);
    // The contents must reach the disk before the name does; otherwise a power cut after the
    // rename could leave the new name on an incomplete file.
    if (const Descriptor file(open(from.c_str(), O_RDONLY | O_CLOEXEC)); !file || fsync(*file) != 0) Fail(to);
    if (rename(from.c_str(), to.c_str()) != 0) Fail(to);
    // The new name lasts once the folder is flushed too; some file systems can't, and then it is in place all the same.
    const std::string folder = fs::path(to).parent_path().string();
    if (const Descriptor names(open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)); names)
        fsync(*names);
}

bool Files::Move(const std::string& from, const std::string& to) {
    // The system checks for the target and renames in one step, so a file that appears meanwhile
    // isn't overwritten.
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return true;
    // Not every file system has it.
    if (errno != EINVAL && errno != ENOSYS) return false;
    return !Exists(to) && rename(from.c_str(), to.c_str()) == 0;
}

bool Files::Exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

int64_t Files::Size(const std::string& path) {
    struct stat info {};
    // Folders, devices and the like give -1 too.
    return stat(path.c_str(), &info) == 0 && S_ISREG(info.st_mode) ? int64_t(info.st_size) : -1;
}

bool Files::Remove(const std::string& path) {
    std::error_code error;
    const auto count = fs::remove_all(path, error);
    if (error) Log::Warning("{} can't be removed: {}", path, error.message());
    // On failure `remove_all` returns the largest number there is, so the count alone would look
    // like success. It is 0 without an error when nothing was there.
    return !error && count > 0;
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // A folder that can't be opened sets the error at once and the loop never starts; an error on
    // the way ends it with the names found so far.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        names.push_back(entry->path().filename().string());
    std::sort(names.begin(), names.end());
    return names;
}

std::string Files::Md5(std::string_view bytes) {
    Md5Digest digest;
    digest.Add(bytes);
    return digest.Hex();
}

std::string Files::Md5OfFile(const std::string& path) {
    Md5Digest digest;
    return ReadPieces(path, [&](std::string_view piece) { digest.Add(piece); }) ? digest.Hex() : std::string();
}

}  // namespace engine
