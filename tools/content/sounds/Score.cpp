/*
 * Turns one row of JSON into finished samples. perform reads every part first, because a loop is
 * as many beats long as its longest part. A Performance then mixes the notes of all parts into one
 * buffer, and the echo, the ending and the loudness are applied to that buffer as a whole. Wrong
 * input ends in an exception, not in a partial sound.
 */
#include "tools/content/sounds/Score.h"

#include "engine/base/Random.h"
#include "engine/figure/Fields.h"
#include "tools/content/sounds/Instrument.h"

namespace {

using namespace Fields;

struct Part {
    const Instrument& instrument;
    float gain;
    Tune tune;
};

// [instrument, gain, notes, more notes...]
Part readPart(const Json& json, const Json& swaps) {
    const std::vector<Json> items = list(json);
    if (items.size() < 3) json.fail("a part is [instrument, gain, notes...]");
    std::string notes;
    // The space keeps the last note of one text apart from the first note of the next.
    for (const Json& line : std::span(items).subspan(2)) notes += line.needText() + " ";
    const Tune tune = readTune(notes);
    if (tune.notes.empty()) json.fail("the part has no notes");
    const std::string name = items[0].needText();
    // The row's "swap" can put another instrument in place of the one a part names; a name it
    // doesn't list stands for itself.
    return {Instrument::named(swaps[name].toText(name)), number(items[1], 1, 0, 10), tune};
}

// The place of the letter in the string is its distance from C in semitones, and the underscores
// fill the places between. Above 7 it drops an octave, so keys run from -3 to 7: G is 7, A is 9 -
// 12 = -3, B is 11 - 12 = -1. A missing key is D, 2.
int readKey(const Json& json) {
    const std::string letter = json.toText("D");
    const size_t semitones = letter.size() == 1 ? std::string_view("C_D_EF_G_A_B").find(letter) : letter.npos;
    if (semitones == letter.npos || letter == "_") json.fail("a key is a letter from A to G");
    return semitones > 7 ? int(semitones) - 12 : int(semitones);
}

// Plays parts into one sound.
class Performance {
public:
    explicit Performance(const Json& row)
        : key_(readKey(row["key"])), secondsPerBeat_(60.0 / number(row["tempo"], 300, 20, 3000)) {}

    size_t samplesUpTo(double beat) const { return samplesIn(beat * secondsPerBeat_); }

    void play(const Part& part, int firstBeat) {
        for (const Note& note : part.tune.notes) {
            // One draw for each note, in the order of playing, so an added note changes the force
            // of those after it.
            const auto unevenness = float(random_.real(0.88, 1));
            mixInto(sound, soundOf(part.instrument, note), samplesUpTo(firstBeat + note.start),
                    part.gain * note.force * unevenness);
        }
    }

    Samples sound;

private:
    const Samples& soundOf(const Instrument& instrument, const Note& note) {
        // Start and force stay out of the map's key, since play applies them while mixing. Key and
        // tempo are fixed for a Performance, so they aren't needed either.
        Samples& known = played_[{&instrument, note.pitch, note.length, note.slides, note.trembles}];
        if (known.empty()) known = instrument.play(note, key_, secondsPerBeat_);
        return known;
    }

    int key_;
    double secondsPerBeat_;
    // The fixed seed is what gives the same row the same samples each time.
    Random random_{1};
    std::map<std::tuple<const Instrument*, int, double, bool, bool>, Samples> played_;
};

}  // namespace

Samples perform(const Json& row) {
    allowOnly(row, {"parts", "swap", "key", "tempo", "room", "loudness", "loop"});
    std::vector<Part> parts;
    int beats = 0;
    for (const Json& part : list(row.need("parts")))
        beats = std::max(beats, parts.emplace_back(readPart(part, row["swap"])).tune.beats);
    if (parts.empty()) throw DataError("the sound has no parts");

    const bool loops = flag(row["loop"]);
    Performance performance(row);
    for (const Part& part : parts) {
        // Shorter parts are repeated until the loop is full. In a loop of 16 beats a part of 4
        // starts at 0, 4, 8 and 12, while one of 6 is refused.
        if (loops && beats % part.tune.beats != 0)
            throw DataError("a part of " + std::to_string(part.tune.beats) + " beats can't fill a loop of " +
                            std::to_string(beats));
        for (int beat = 0; beat < (loops ? beats : 1); beat += part.tune.beats) performance.play(part, beat);
    }

    Samples sound = std::move(performance.sound);
    addRoom(sound, number(row["room"], 0.2f, 0, 1));
    // After the echo, so that its tail too is laid over the start of a loop. The loudness comes
    // last, since both steps before it change the level.
    loops ? closeLoop(sound, performance.samplesUpTo(beats)) : trim(sound);
    scaleToLoudness(sound, number(row["loudness"], -19, -60, 0));
    return sound;
}
