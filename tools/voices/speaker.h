#pragma once

#include <string>
#include <vector>

/// A synthetic voice that the recognizer wasn't built with. Samples are from -1 to 1, 16000 a second.
class Speaker {
public:
    /// "awb", "kal16", "rms" or "slt". From a `pitch` above 1 on a voice is higher, as of somebody smaller.
    Speaker(const std::string& name, double pitch);

    std::vector<float> Say(const std::string& text) const;
    /// With one word said by these sounds, as "f r iy1".
    std::vector<float> Say(const std::string& text, std::string word, const std::string& sounds) const;

private:
    void* voice_;
    double pitch_;
};
