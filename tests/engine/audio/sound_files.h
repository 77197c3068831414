#pragma once

#include <string>
#include <vector>

enum class SoundFormat { Ogg, Wav };

/// The bytes of a sound file with these samples, channel beside channel.
std::string SoundFileOf(const std::vector<float>& samples, int channels, int rate, SoundFormat format);
