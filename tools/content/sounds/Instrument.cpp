/*
 * Synthesizes single notes from a fixed table of instruments. play() works out the frequency,
 * renders the partials at a steady pitch, bends them by reading at a varying pace, mixes in
 * filtered noise and shapes both ends. Tone and noise are each brought to a peak of 1 before they
 * are mixed, so the noise's gain is its share against the tone. Random parts start from fixed
 * seeds or from the pitch, so that a note comes out the same each time.
 */
#include "tools/content/sounds/Instrument.h"

#include <numbers>

#include "engine/base/Random.h"
#include "engine/base/Result.h"

namespace {

using std::numbers::pi;
using Partials = std::vector<Instrument::Partial>;

constexpr double middleC = 261.626;

// A stiff string, plucked near its bridge: the higher a partial, the sharper and shorter it is.
Partials pluckedString() {
    Partials partials;
    // The root stretches the partials: the tenth stands at 10.05 times the base, not at 10. The
    // sine weakens those that have a node near the plucking point, such as the eighth (sin 1.04 pi
    // is about -0.13). The decay falls from 0.78 seconds for the first to 0.09 for the fourteenth.
    for (double n = 1; n <= 14; ++n)
        partials.push_back({n * std::sqrt(1 + 0.0001 * n * n), std::sin(n * pi * 0.13) / std::pow(n, 1.35),
                            0.8 / (1 + 0.3 * (n - 1) + 0.02 * n * n)});
    return partials;
}

// A bronze plate: crowded partials that stand in no harmony.
Partials plate(int count, double highest, double decay) {
    Random random(7);
    // Two partials so close together beat slowly: at 100 Hz, 1.2 times a second.
    Partials partials{{1, 1, decay}, {1.012, 0.4, decay}};
    for (int i = 1; i <= count; ++i) {
        // Each partial gets a random place in its own slot of `count` equal ones, so none of the
        // range stays bare. The power of 1.5 then crowds them towards the low end, 1.4.
        const double ratio = 1.4 + (highest - 1.4) * std::pow((i - random.real()) / count, 1.5);
        partials.push_back(
            {ratio, (i % 2 ? 1 : -1) * random.real(0.5, 1) / std::sqrt(ratio), decay / std::pow(ratio, 0.45)});
    }
    return partials;
}

// Fields that an entry leaves out keep the defaults of the struct. "swish" has no partials at all:
// its tone is silence, and only the noise is heard.
std::map<std::string, Instrument> orchestra() {
    return {
        {"zither",
         {.partials = pluckedString(), .noise = {8, 0.12, 0.006}, .attack = 0.002, .release = 1.3, .bend = 0.08}},
        {"flute",
         {.octave = 1,
          .partials = {{1, 1}, {2, 0.3}, {3, 0.2}, {4, 0.06}, {5, 0.045}, {7, 0.012}},
          .noise = {2, 0.11, 0.7, 0.6},
          .attack = 0.06,
          .release = 0.09,
          .bend = -0.3}},
        {"horn",
         {.octave = -1,
          .partials = {{1, 0.7},
                       {2, 1},
                       {3, -0.8},
                       {4, 0.6},
                       {5, -0.45},
                       {6, 0.3},
                       {7, -0.18},
                       {8, 0.1},
                       {9, -0.05},
                       {2.005, 0.25},
                       {3.008, 0.2}},
          .noise = {5, 0.06, 0.2},
          .attack = 0.07,
          .release = 0.16,
          .bend = -0.8}},
        {"bell",
         {.octave = 1,
          .partials = {{1, 1, 0.45}, {1.004, 0.3, 0.55}, {2.76, 0.35, 0.16}, {4.07, 0.14, 0.1}, {5.4, 0.12, 0.05}},
          .noise = {6, 0.06, 0.003},
          .release = 1.4}},
        {"block",
         {.octave = 1,
          .partials = {{1, 1, 0.024}, {1.58, 0.3, 0.012}, {2.57, 0.3, 0.008}, {4.1, 0.1, 0.004}},
          .noise = {3, 0.3, 0.003},
          .attack = 0.0005,
          .release = 0.15}},
        // Its upper partials are strong, for a phone's speaker gives nothing of the lowest.
        {"drum",
         {.octave = -2,
          .partials = {{1, 1, 0.17},
                       {1.59, 0.7, 0.12},
                       {2.14, 0.6, 0.09},
                       {2.65, 0.5, 0.08},
                       {3.5, 0.45, 0.06},
                       {4.6, 0.35, 0.045},
                       {6.2, 0.25, 0.03}},
          .noise = {9, 0.45, 0.02, 1.4},
          .release = 0.6,
          .bend = 5}},
        {"gong",
         {.octave = -1,
          .partials = plate(30, 22, 1.1),
          .noise = {12, 0.1, 0.3},
          .attack = 0.006,
          .release = 2.6,
          .bend = 0.6}},
        {"clash", {.octave = 2, .partials = plate(18, 8, 0.16), .noise = {4, 0.7, 0.06}, .release = 0.5}},
        {"swish", {.octave = 2, .noise = {1, 1, 0, 0.55}, .swells = true}},
    };
}

// The factor for each sample that leaves 1/e, about 0.37, after `decay` seconds. A decay of 0
// gives 1, which holds the level.
double fadePerSample(double decay) {
    return decay > 0 ? std::exp(-1 / (decay * sampleRate)) : 1;
}

void addPartial(Samples& sound, const Instrument::Partial& partial, double hertz) {
    const double turn = 2 * pi * hertz * partial.ratio / sampleRate, fade = fadePerSample(partial.decay);
    // The limit is 0.3 of the sample rate. The drum's bend of 5 semitones raises a partial by a
    // factor of 1.33, to 0.4 at most, still below the half at which it would fold back.
    if (turn > pi * 0.6) return;  // a bend could push it past what the samples can hold
    const double pull = 2 * fade * std::cos(turn), drag = fade * fade;
    // Each sample of a fading sine follows from the two before it, which saves a call of sin() per
    // sample. These starting values make sample n equal gain * fade^n * sin(n * turn), so it
    // begins at zero without a click.
    double now = 0, before = -partial.gain * std::sin(turn) / fade;
    // After ten decays the level is below 0.00005, so the rest is skipped. Partials that hold run
    // to the end.
    for (float& sample : std::span(sound).first(
             partial.decay > 0 ? std::min(sound.size(), samplesIn(partial.decay * 10)) : sound.size())) {
        sample += float(now);
        const double next = pull * now - drag * before;
        before = now;
        now = next;
    }
}

// In semitones.
double detuneAt(double time, const Instrument& instrument, const Note& note) {
    double detune = instrument.bend * std::exp(-time / 0.04);
    // Starts almost 2 semitones low, is 1 low at 0.09 seconds and soon settles. The cap keeps the
    // exponential from overflowing in long notes.
    if (note.slides) detune -= 2 / (1 + std::exp(std::min((time - 0.09) / 0.02, 30.0)));
    // The vibrato grows to its full 0.22 semitones over 0.6 seconds.
    if (note.trembles) detune += 0.22 * std::min(time / 0.6, 1.0) * std::sin(2 * pi * 5.2 * time);
    return detune;
}

// The partials at a steady pitch, then read faster and slower as the pitch moves.
Samples toneOf(const Instrument& instrument, const Note& note, double hertz, size_t length) {
    // A raised pitch reads ahead of the time that is written, so the steady tone is 0.1 seconds
    // longer.
    Samples steady(length + samplesIn(0.1)), tone(length);
    for (const auto& partial : instrument.partials) addPartial(steady, partial, hertz);
    double at = 0, pace = 1;
    for (size_t i = 0; i < length && size_t(at) + 1 < steady.size(); ++i, at += pace) {
        // The pace is renewed every 16 samples only, as it is costly to compute. A detune of 12
        // semitones would double it.
        if (i % 16 == 0) pace = std::exp2(detuneAt(double(i) / sampleRate, instrument, note) / 12);
        const auto whole = size_t(at);
        // `at` mostly falls between two samples, so they are blended; the loop's condition keeps
        // the second one in range.
        tone[i] = steady[whole] + (steady[whole + 1] - steady[whole]) * float(at - double(whole));
    }
    scaleToPeak(tone, 1);
    return tone;
}

Samples noiseOf(const Instrument& instrument, double hertz, size_t length) {
    const Instrument::Noise& noise = instrument.noise;
    Random random{uint64_t(hertz)};
    Samples sound(noise.decay > 0 ? std::min(length, samplesIn(noise.decay * 10)) : length);
    const double fade = fadePerSample(noise.decay);
    double low = 0, band = 0, dulled = 0, level = 1;
    for (size_t i = 0; i < sound.size(); ++i, level *= fade) {
        // The power of 1.4 puts the height of the swell late, at about 61% of the note.
        const double swell =
            instrument.swells ? std::pow(std::sin(pi * std::pow(double(i) / double(length), 1.4)), 2) : 1;
        // The band's middle moves from 40% of its pitch to all of it as the swell grows. The cap
        // keeps the filter below from running away at high notes.
        const double turn = std::min(2 * pi * hertz * noise.ratio * (0.4 + 0.6 * swell) / sampleRate, 0.9);
        // A resonant filter in two steps: `band` keeps what lies around the middle, and a larger
        // width damps it more and lets more through. `dulled` then softens the top.
        low += turn * band;
        band += turn * (random.real(-1, 1) - low - noise.width * band);
        dulled += (band - dulled) * turn;
        sound[i] = float(dulled * level * swell);
    }
    scaleToPeak(sound, 1);
    return sound;
}

// Goes from 0 to 1 with a level start and end, which avoids clicks: a quarter of the way gives
// 0.16. `steps` must not be 0; the loops in play() don't run then.
float eased(size_t step, size_t steps) {
    const float share = float(step) / float(steps);
    return share * share * (3 - 2 * share);
}

}  // namespace

const Instrument& Instrument::named(const std::string& name) {
    // Built at the first call and kept, so the references handed out stay valid.
    static const auto all = orchestra();
    const auto found = all.find(name);
    return found != all.end() ? found->second : throw DataError("unknown instrument '" + name + "'");
}

Samples Instrument::play(const Note& note, int key, double secondsPerBeat) const {
    // Twelve semitones double the frequency. Octave 1, key 2 and pitch 7 make 21 semitones above
    // middle C: 880 Hz.
    const double hertz = middleC * std::exp2(octave + (key + note.pitch) / 12.0);
    const size_t rise = samplesIn(attack), fall = samplesIn(release);
    // Even the shortest note has room for its whole attack, and the release comes on top, so the
    // two ramps never overlap or leave the sound.
    const size_t length = std::max(rise, samplesIn(note.length * secondsPerBeat)) + fall;
    Samples sound = toneOf(*this, note, hertz, length);
    mixInto(sound, noiseOf(*this, hertz, length), 0, float(noise.gain));
    for (size_t i = 0; i < rise; ++i) sound[i] *= eased(i, rise);
    for (size_t i = 0; i < fall; ++i) sound[length - 1 - i] *= eased(i, fall);
    // The noise and the ramps have moved the peak, so it is set again.
    scaleToPeak(sound, 1);
    return sound;
}
