#pragma once

#include <string_view>
#include <vector>

// One note of a tune. Times are in beats.
struct Note {
    double start = 0, length = 0;
    int pitch = 0;  // semitones above the key's first degree
    float force = 1;
    bool slides = false;    // into its pitch from a tone below
    bool trembles = false;  // with a vibrato
};

struct Tune {
    std::vector<Note> notes;
    int beats = 0;
};

// Reads the numbered notation that content/README.md describes: "3 -5 6 56 | /1'~ - - 0 |". Throws a DataError for a
// sign that it doesn't know, and for a bar that is not as long as the first.
Tune readTune(std::string_view);
