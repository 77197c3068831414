/*
 * Makes noises from random numbers, repeatable from a seed. Room runs white noise through three
 * smoothing sums, while Cough and Rumble take their lengths, pitches and noise from one Chance,
 * shape them with Resonance filters and scale the result with ToFullVolume last. Those draws share
 * one sequence, so adding or reordering one changes what comes after it for the same seed.
 */
#include "tools/voices/noises.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr int kRate = 16000;
constexpr double kTurn = 2 * std::numbers::pi / kRate;

/// Lets through what lies round a pitch.
class Resonance {
public:
    // A greater width gives a smaller radius and a shorter ringing: 150 gives about 0.971, 300
    // about 0.943. A width above 0 keeps the radius below 1, so the ringing dies out.
    Resonance(double pitch, double width)
        : radius_(std::exp(-std::numbers::pi * width / kRate)), cosine_(std::cos(kTurn * pitch)) {}
    double operator()(double in) {
        const double out = (1 - radius_) * in + 2 * radius_ * cosine_ * last_ - radius_ * radius_ * before_;
        before_ = last_;
        return last_ = out;
    }

private:
    double radius_, cosine_, last_ = 0, before_ = 0;
};

/// The same for the same seed.
class Chance {
public:
    // The engine turns a state of 0 into 1, so without the addition seeds 0 and 1 would sound
    // alike.
    explicit Chance(uint32_t seed) : random_(seed + 1) {}
    double White() { return white_(random_); }
    double Between(double least, double most) { return std::uniform_real_distribution<double>(least, most)(random_); }

private:
    std::minstd_rand random_;
    std::normal_distribution<double> white_;
};

void ToFullVolume(std::vector<float>& sound) {
    float most = 0;
    for (const float sample : sound) most = std::max(most, std::abs(sample));
    for (float& sample : sound) sample *= 0.7f / most;
}

}  // namespace

std::vector<float> Noises::Room(size_t count, uint32_t seed) {
    std::minstd_rand random(seed);
    std::normal_distribution<double> white;
    std::vector<float> noise(count);
    double low = 0, middle = 0, high = 0;
    for (float& sample : noise) {
        const double next = white(random);
        low = 0.99765 * low + 0.0990460 * next;
        middle = 0.96300 * middle + 0.2965164 * next;
        high = 0.57000 * high + 1.0526913 * next;
        sample = float(low + middle + high + 0.1848 * next);
    }
    return noise;
}

std::vector<float> Noises::Cough(uint32_t seed) {
    Chance chance(seed);
    const double size = chance.Between(0.85, 1.2), pitch = chance.Between(110, 260);
    std::vector<float> sound;
    for (int burst = 0, bursts = 1 + int(seed % 3); burst < bursts; ++burst) {
        Resonance throat[] = {{650 * size, 150}, {1300 * size, 200}, {2600 * size, 300}};
        const double air = chance.Between(0.12, 0.25), voice = chance.Between(0.05, 0.2);
        double phase = 0;
        for (int i = 0; i < int((air + voice) * kRate); ++i) {
            // Stays 0 while the air lasts, then climbs towards 1 at the end of the burst, taking
            // the pitch down by up to 30 percent, such as from 200 to 140.
            const double time = double(i) / kRate, fall = std::max(0.0, time - air) / voice;
            // The air bursts out, then the throat closes with a groan.
            double breath = chance.White() * (time < 0.01 ? time / 0.01 : std::exp(-(time - 0.01) / (0.6 * air)));
            phase += pitch * (1 - 0.3 * fall) / kRate;
            if (phase >= 1) {
                // Keeping the remainder holds the pitch true between whole samples.
                phase -= 1;
                if (time > air) breath += 12 * (1 - fall);
            }
            double heard = 0.1 * breath;
            for (Resonance& each : throat) heard += each(breath);
            sound.push_back(float(heard));
        }
        // Adds zeros, a silence of 1280 to 4000 samples, after the last burst too.
        sound.resize(sound.size() + size_t(chance.Between(0.08, 0.25) * kRate));
    }
    ToFullVolume(sound);
    return sound;
}

std::vector<float> Noises::Rumble(uint32_t seed) {
    Chance chance(seed);
    std::vector<float> sound(size_t(chance.Between(1.2, 2.2) * kRate));
    Resonance floor(chance.Between(70, 140), 60), legs(chance.Between(350, 900), 120);
    const double shaking = chance.Between(9, 25);
    for (size_t i = 0; i < sound.size(); ++i) {
        const double next = chance.White(), shake = 0.5 + 0.5 * std::sin(kTurn * shaking * double(i));
        sound[i] = float(floor(next) + 0.4 * shake * legs(next));
    }
    for (int blow = 0; blow < 3; ++blow) {
        const auto start = size_t(chance.Between(0, 0.8) * double(sound.size()));
        const double pitch = chance.Between(80, 220);
        for (size_t i = start; i < sound.size(); ++i) {
            const double time = double(i - start) / kRate;
            // Counting from start lets each sine begin at 0, without a jump. It fades to about 37
            // percent in 50 ms and adds to blows still sounding.
            sound[i] += float(0.5 * std::sin(kTurn * pitch * double(i - start)) * std::exp(-time / 0.05));
        }
    }
    ToFullVolume(sound);
    return sound;
}
