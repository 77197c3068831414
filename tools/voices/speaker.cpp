/*
 * Speaks text with a flite voice and brings the result to 16000 samples a second, changing the
 * pitch on the way. The constructor finds the voice or throws. The longer Say puts a pronunciation
 * into the voice's lexicon for the length of one call to the shorter one.
 */
#include "tools/voices/speaker.h"

extern "C" {
#include <flite/flite.h>
cst_voice* register_cmu_us_awb(const char*);
cst_voice* register_cmu_us_kal16(const char*);
cst_voice* register_cmu_us_rms(const char*);
cst_voice* register_cmu_us_slt(const char*);
}

#include <cctype>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "engine/audio/resample.h"

namespace {

constexpr int kRate = 16000;

cst_voice* Find(const std::string& name) {
    static const bool isReady = flite_init() >= 0;
    if (isReady && name == "awb") return register_cmu_us_awb(nullptr);
    if (isReady && name == "kal16") return register_cmu_us_kal16(nullptr);
    if (isReady && name == "rms") return register_cmu_us_rms(nullptr);
    if (isReady && name == "slt") return register_cmu_us_slt(nullptr);
    throw std::runtime_error("there is no voice " + name);
}

}  // namespace

Speaker::Speaker(const std::string& name, double pitch) : voice_(Find(name)), pitch_(pitch) {}

std::vector<float> Speaker::Say(const std::string& text) const {
    cst_wave* const wave = flite_text_to_wave(text.c_str(), static_cast<cst_voice*>(voice_));
    std::vector<float> samples(wave->samples, wave->samples + wave->num_samples);
    for (float& sample : samples) sample /= 32768;
    // Claiming a higher rate packs the speech closer: 16000 at a pitch of 1.25 counts as 20000, so
    // about a fifth fewer samples come out.
    const int rate = wave->sample_rate;
    delete_wave(wave);
    // Played faster it is higher.
    return engine::Resampled(samples, int(std::lround(rate * pitch_)), kRate);
}

std::vector<float> Speaker::Say(const std::string& text, std::string word, const std::string& sounds) const {
    for (char& c : word) c = char(std::tolower(uint8_t(c)));
    // An entry begins with the word behind its part of speech, 0 for any, and ends with nothing.
    std::vector<std::string> parts = {"0" + word};
    std::istringstream in(sounds);
    for (std::string sound; in >> sound;) parts.push_back(sound);
    std::vector<char*> entry;
    // These pointers lead into parts, which must neither grow nor go away while the lexicon uses
    // them. "Free" with "f r iy1" gives "0free", "f", "r", "iy1".
    for (std::string& part : parts) entry.push_back(part.data());
    entry.push_back(nullptr);
    char** table[] = {entry.data(), nullptr};
    cst_lexicon* const lexicon = val_lexicon(feat_val(static_cast<cst_voice*>(voice_)->features, "lexicon"));
    char*** const before = lexicon->addenda;
    lexicon->addenda = table;
    std::vector<float> samples = Say(text);
    // The table is local to this call, so the lexicon must let go of it before the return.
    lexicon->addenda = before;
    return samples;
}
