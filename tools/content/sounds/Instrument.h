#pragma once

#include "tools/content/sounds/Notes.h"
#include "tools/content/sounds/Samples.h"

// What plays a note: partial tones that die away, each at its own pace, and a band of noise for the breath or the blow.
// Times are seconds; a `decay` is the time in which a level falls to about a third, and 0 holds it.
struct Instrument {
    struct Partial {
        double ratio = 1, gain = 1, decay = 0;
    };
    struct Noise {
        double ratio = 1, gain = 0, decay = 0;
        double width = 1;  // of the band, as a share of its middle
    };

    int octave = 0;  // counted from that of middle C
    std::vector<Partial> partials;
    Noise noise;
    double attack = 0.001;
    double release = 0;   // how long it rings on after the note's end
    double bend = 0;      // semitones above the note at which it starts, before it settles
    bool swells = false;  // the noise grows and fades over the note, and its band rises and falls with it

    // Throws a DataError for an unknown name.
    static const Instrument& named(const std::string&);

    // `key` is in semitones above C. The peak is 1, whatever the note's force.
    Samples play(const Note&, int key, double secondsPerBeat) const;
};
