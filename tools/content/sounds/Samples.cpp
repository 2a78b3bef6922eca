/*
 * Works on finished sounds: mixing, loudness, room, trimming, looping and writing them as wave
 * files. Sounds are changed in place, and those that grow do so by resizing. Levels are floats
 * around zero, where 1 is the full scale of the file.
 */
#include "tools/content/sounds/Samples.h"

#include <numbers>

namespace {

constexpr double echoSeconds = 1.5;  // until it has fallen by 60 decibels
constexpr float highestPeak = 0.7f;  // leaves room for sounds that play together
constexpr float knee = 0.45f;        // peaks above it are rounded off

float peakOf(const Samples& sound) {
    float peak = 0;
    for (const float sample : sound) peak = std::max(peak, std::abs(sample));
    return peak;
}

void scale(Samples& sound, float gain) {
    for (float& sample : sound) sample *= gain;
}

// Repeats that grow fainter and duller.
Samples echoes(Samples sound, size_t delay) {
    // The gain of one repeat, chosen so that all those within echoSeconds multiply to 0.001, which
    // is 60 decibels. A delay of 0.15 seconds makes ten repeats of about 0.5 each.
    const auto feedback = float(std::pow(0.001, double(delay) / sampleRate / echoSeconds));
    float dulled = 0;
    for (size_t i = delay; i < sound.size(); ++i) {
        // The sample read here already holds earlier echoes, so each repeat is filtered again and
        // gets duller.
        dulled += (sound[i - delay] - dulled) * 0.55f;
        sound[i] += dulled * feedback;
    }
    return sound;
}

// Smears single echoes without colouring them.
void diffuse(Samples& sound, size_t delay) {
    Samples line(delay);
    for (size_t i = 0; i < sound.size(); ++i) {
        // `line` is a ring: before it is overwritten, the slot holds what was fed in `delay`
        // samples ago. Using 0.6 with opposite signs is what leaves all frequencies equally
        // strong.
        const float delayed = line[i % delay], fed = sound[i] + delayed * 0.6f;
        line[i % delay] = fed;
        sound[i] = delayed - fed * 0.6f;
    }
}

void dropRumble(Samples& sound) {
    constexpr auto pace = float(2 * std::numbers::pi * 30 / sampleRate);
    float deep = 0;
    for (float& sample : sound) {
        // `deep` follows only what moves slower than about 30 Hz, and taking it away leaves the
        // rest.
        deep += (sample - deep) * pace;
        sample -= deep;
    }
}

std::string littleEndian(size_t value, int bytes) {
    std::string text;
    // The lowest byte comes first: 300 in two bytes is 44, 1.
    for (int i = 0; i < bytes; ++i) text += char(value >> 8 * i);
    return text;
}

}  // namespace

size_t samplesIn(double seconds) {
    return size_t(std::llround(seconds * sampleRate));
}

void mixInto(Samples& into, const Samples& sound, size_t at, float gain) {
    if (into.size() < at + sound.size()) into.resize(at + sound.size());
    float* target = into.data() + at;
    for (const float sample : sound) *target++ += sample * gain;
}

void scaleToPeak(Samples& sound, float peak) {
    // Silence has no peak to divide by and stays as it is.
    if (const float now = peakOf(sound); now > 0) scale(sound, peak / now);
}

void scaleToLoudness(Samples& sound, double decibels) {
    const size_t window = samplesIn(0.3);
    double energy = 0, most = 0;
    for (size_t i = 0; i < sound.size(); ++i) {
        energy += double(sound[i]) * sound[i];
        // Keeps the energy of the last 0.3 seconds only, so the loudest stretch counts and not the
        // average. A shorter sound is still measured against the whole window.
        if (i >= window) energy -= double(sound[i - window]) * sound[i - window];
        most = std::max(most, energy);
    }
    if (most == 0) return;
    // -20 decibels ask for a level of 0.1; a sound measured at 0.05 is doubled.
    const auto wanted = float(std::pow(10, decibels / 20) / std::sqrt(most / double(window)));
    // Short, sharp sounds would need a huge gain, so their peak may reach 1.05 at most before it
    // is rounded off.
    scale(sound, std::min(wanted, 1.5f * highestPeak / peakOf(sound)));
    // The curve leaves the knee without a kink and stays below highestPeak: 1.05 becomes about
    // 0.696.
    constexpr float room = highestPeak - knee;
    for (float& sample : sound)
        if (const float over = std::abs(sample) - knee; over > 0)
            sample = std::copysign(knee + room * std::tanh(over / room), sample);
}

void addRoom(Samples& sound, float share) {
    // Makes space for the echoes to ring out, as echoes() keeps the length it is given.
    sound.resize(sound.size() + samplesIn(echoSeconds));
    Samples hall;
    // None of the delays is a multiple of another, so the repeats interleave rather than pile up.
    // Each is mixed in late by its own delay, as a reflection would arrive.
    for (const size_t delay : {1123, 1277, 1423, 1559, 1709, 1871}) mixInto(hall, echoes(sound, delay), delay, 0.2f);
    for (const size_t delay : {557, 337, 113}) diffuse(hall, delay);
    mixInto(sound, hall, 0, share);
    dropRumble(sound);
}

void trim(Samples& sound) {
    // About 48 decibels below the peak. A silent sound is emptied entirely.
    const float faint = peakOf(sound) * 0.004f;
    while (!sound.empty() && std::abs(sound.back()) <= faint) sound.pop_back();
    const size_t fade = sound.size() / 5;
    // The last sample becomes 0, and the fade reaches back over a fifth of the sound.
    for (size_t i = 0; i < fade; ++i) sound[sound.size() - 1 - i] *= float(i) / float(fade);
}

void closeLoop(Samples& sound, size_t length) {
    // What rings past the end is laid over the beginning: with a length of 4, sample 9 goes to 1.
    // `length` must not be 0 for a sound that holds samples.
    for (size_t i = length; i < sound.size(); ++i) sound[i % length] += sound[i];
    sound.resize(length);
}

std::string waveFile(const Samples& sound) {
    constexpr size_t plainSamples = 1, channels = 1, bytesEach = 2;
    const std::string format = littleEndian(plainSamples, 2) + littleEndian(channels, 2) + littleEndian(sampleRate, 4) +
                               littleEndian(sampleRate * bytesEach, 4) + littleEndian(bytesEach, 2) +
                               littleEndian(bytesEach * 8, 2);
    std::string data(sound.size() * bytesEach, 0);
    char* byte = data.data();
    for (const float sample : sound) {
        // Samples must lie within -1 and 1, since only the low 16 bits are kept.
        const long level = std::lround(sample * 32767);
        *byte++ = char(level);
        *byte++ = char(level >> 8);
    }
    const auto chunk = [](const char* tag, const std::string& body) {
        return tag + littleEndian(body.size(), 4) + body;
    };
    // The inner chunks are built first, so the outer size counts them with their headers.
    return chunk("RIFF", "WAVE" + chunk("fmt ", format) + chunk("data", data));
}
