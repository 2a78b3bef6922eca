/*
 * Turns numbered notation into notes timed in beats. readTune() splits the text at blanks; each
 * word is one beat for addBeat(), or a bar line for endBar(). The reader carries the sounding note
 * from word to word, so a dash can lengthen a note of an earlier beat or bar.
 */
#include "tools/content/sounds/Notes.h"

#include <sstream>

#include "engine/base/Result.h"

namespace {

constexpr int majorScale[] = {0, 2, 4, 5, 7, 9, 11};

bool take(std::string_view& rest, char sign) {
    if (!rest.starts_with(sign)) return false;
    rest.remove_prefix(1);
    return true;
}

// The signs must stand in this order: "/1'~" slides, has pitch 12 and trembles.
Note takeNote(std::string_view& rest, const std::string& beat) {
    Note note;
    if (take(rest, '!')) note.force = 1.5f;
    if (take(rest, '_')) note.force = 0.5f;
    note.slides = take(rest, '/');
    if (rest.empty() || rest[0] < '1' || rest[0] > '7') throw DataError("can't read the beat \"" + beat + "\"");
    note.pitch = majorScale[rest[0] - '1'];
    rest.remove_prefix(1);
    while (take(rest, '\'')) note.pitch += 12;
    while (take(rest, ',')) note.pitch -= 12;
    note.trembles = take(rest, '~');
    return note;
}

class TuneReader {
public:
    void addBeat(const std::string& beat) {
        // Digits and dashes share the beat equally: in "-5" the earlier note lasts half a beat
        // more, then the 5 takes the other half.
        const auto shares = std::ranges::count_if(beat, [](char c) { return c == '-' || std::isdigit(uint8_t(c)); });
        const double share = 1.0 / double(std::max<ptrdiff_t>(shares, 1));
        double time = tune.beats++;
        for (std::string_view rest = beat; !rest.empty(); time += share) {
            if (take(rest, '0')) {
                sounding_ = false;
                continue;
            }
            if (!take(rest, '-')) {
                tune.notes.emplace_back(takeNote(rest, beat)).start = time;
                sounding_ = true;
            }
            // After a rest, or before the first note, a dash only lets time pass.
            if (sounding_) tune.notes.back().length += share;
        }
    }

    void endBar() {
        // The first bar sets the length; later ones are checked by the total of beats so far.
        if (++bars_ == 1) barLength_ = tune.beats;
        if (tune.beats != bars_ * barLength_)
            throw DataError("bar " + std::to_string(bars_) + " is not " + std::to_string(barLength_) + " beats long");
    }

    Tune tune;

private:
    bool sounding_ = false;
    int bars_ = 0, barLength_ = 0;
};

}  // namespace

Tune readTune(std::string_view text) {
    TuneReader reader;
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word;) word == "|" ? reader.endBar() : reader.addBeat(word);
    return reader.tune;
}
