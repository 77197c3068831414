#include "engine/assets/packed.h"

#include <zip.h>

#include <memory>
#include <stdexcept>

namespace engine {

namespace {

constexpr uint64_t kLargestFile = uint64_t(1) << 30;
/// No deflated byte holds more.
constexpr uint64_t kMostFromAByte = 1032;
constexpr size_t kPiece = 1 << 20;

/// Midnight, January 1, 1980: packing must not leave its time in the file.
constexpr zip_uint16_t kNoTime = 0, kNoDate = (1 << 5) | 1;

struct Error : zip_error_t {
    Error() { zip_error_init(this); }
    ~Error() { zip_error_fini(this); }
    Error(const Error&) = delete;
};

[[noreturn]] void Fail(zip_error_t& error) { throw std::runtime_error(zip_error_strerror(&error)); }

using Source = std::unique_ptr<zip_source_t, void (*)(zip_source_t*)>;
using Archive = std::unique_ptr<zip_t, void (*)(zip_t*)>;

Source MakeSource(std::string_view bytes) {
    Error error;
    Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), &zip_source_free);
    if (!source) Fail(error);
    return source;
}

/// The archive shares the source.
Archive OpenArchive(const Source& source, int flags) {
    Error error;
    zip_source_keep(source.get());
    Archive archive(zip_open_from_source(source.get(), flags, &error), &zip_discard);
    if (!archive) {
        zip_source_free(source.get());
        Fail(error);
    }
    return archive;
}

std::string PackBy(std::string_view bytes, zip_int32_t method) {
    const Source target = MakeSource({});
    Archive archive = OpenArchive(target, ZIP_TRUNCATE);
    Source content = MakeSource(bytes);
    const zip_int64_t index = zip_file_add(archive.get(), "file", content.get(), 0);
    if (index < 0) Fail(*zip_get_error(archive.get()));
    (void)content.release();
    zip_set_file_compression(archive.get(), zip_uint64_t(index), method, 9);
    zip_file_set_dostime(archive.get(), zip_uint64_t(index), kNoTime, kNoDate, 0);
    if (zip_close(archive.get()) != 0) Fail(*zip_get_error(archive.get()));
    (void)archive.release();

    zip_stat_t stat;
    if (zip_source_stat(target.get(), &stat) != 0 || zip_source_open(target.get()) != 0)
        Fail(*zip_source_error(target.get()));
    std::string packed(stat.size, '\0');
    const zip_int64_t read = zip_source_read(target.get(), packed.data(), packed.size());
    zip_source_close(target.get());
    if (read != zip_int64_t(packed.size())) throw std::runtime_error("the archive can't be read back");
    return packed;
}

}  // namespace

std::string Pack(std::string_view bytes) {
    if (bytes.size() > kLargestFile) throw std::runtime_error("the file is too large");
    std::string stored = PackBy(bytes, ZIP_CM_STORE);
    std::string deflated = PackBy(bytes, ZIP_CM_DEFLATE);
    return deflated.size() < stored.size() ? deflated : stored;
}

std::string Unpack(std::string_view packed) {
    const Source source = MakeSource(packed);
    const Archive archive = OpenArchive(source, ZIP_RDONLY | ZIP_CHECKCONS);
    zip_stat_t stat;
    if (zip_get_num_entries(archive.get(), 0) != 1 || zip_stat_index(archive.get(), 0, 0, &stat) != 0)
        throw std::runtime_error("it is no single file");
    if (stat.size > kLargestFile || stat.size > packed.size() * kMostFromAByte)
        throw std::runtime_error("it claims an absurd size");
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive.get(), 0, 0), &zip_fclose);
    if (!file) Fail(*zip_get_error(archive.get()));

    // The memory grows with what really comes. The checksum is compared once the end was read.
    std::string bytes;
    for (;;) {
        const size_t before = bytes.size();
        bytes.resize(before + std::min<size_t>(kPiece, stat.size - before + 1));
        const zip_int64_t read = zip_fread(file.get(), bytes.data() + before, bytes.size() - before);
        if (read < 0) Fail(*zip_file_get_error(file.get()));
        bytes.resize(before + size_t(read));
        if (read == 0) break;
        if (bytes.size() > stat.size) throw std::runtime_error("it holds more than it says");
    }
    if (bytes.size() != stat.size) throw std::runtime_error("it is cut off");
    return bytes;
}

}  // namespace engine
