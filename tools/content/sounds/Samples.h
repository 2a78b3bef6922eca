#pragma once

#include <string>
#include <vector>

// One channel of sound, and what is done to it as a whole. Full scale is 1.
using Samples = std::vector<float>;

inline constexpr int sampleRate = 44100;

size_t samplesIn(double seconds);

// Adds `sound` from the sample `at` on; `into` grows as needed.
void mixInto(Samples& into, const Samples& sound, size_t at, float gain);
// Silence stays silence.
void scaleToPeak(Samples&, float peak);
// Makes the loudest 0.3 seconds so many decibels of full scale, or less where its peaks would have to be squashed.
void scaleToLoudness(Samples&, double decibels);

// Adds that share of a wooden hall's echo, and takes out what is too deep to hear.
void addRoom(Samples&, float share);
// Ends it softly where it has died away.
void trim(Samples&);
// Lays what rings on after `length` over the start, so that it repeats without a seam.
void closeLoop(Samples&, size_t length);

std::string waveFile(const Samples&);
