/*
 * Encodes samples with libsndfile into a temporary file, which vanishes when closed, and returns
 * its bytes, or an empty string if they can't be read back in full.
 */
#include "tests/engine/audio/sound_files.h"

#include <sndfile.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <memory>

std::string SoundFileOf(const std::vector<float>& samples, int channels, int rate, SoundFormat format) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::tmpfile(), std::fclose);
    SF_INFO info{};
    info.channels = channels;
    info.samplerate = rate;
    info.format = format == SoundFormat::Ogg ? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    // The final 0 leaves the descriptor open after sf_close, since the bytes are still to be read
    // through it.
    SNDFILE* sound = sf_open_fd(fileno(file.get()), SFM_WRITE, &info, 0);
    // All at once overflows the encoder's stack.
    constexpr size_t kPiece = 4096;
    const size_t count = samples.size() / size_t(channels);
    for (size_t from = 0; from < count; from += kPiece)
        sf_writef_float(sound, samples.data() + from * size_t(channels), sf_count_t(std::min(kPiece, count - from)));
    // Closing writes out what the encoder still holds, so it has to come before the size is taken.
    sf_close(sound);
    std::string bytes(size_t(lseek(fileno(file.get()), 0, SEEK_END)), 0);
    return pread(fileno(file.get()), bytes.data(), bytes.size(), 0) == ssize_t(bytes.size()) ? bytes : "";
}
