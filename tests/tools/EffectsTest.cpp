/*
 * Checks how rows of particles and sounds become resource files, and how scores become samples.
 * The first tests go through files, as `built` writes a small content folder and reads back the
 * output; the others call the tune reader and the player directly.
 */
#include <complex>
#include <numbers>

#include "stage/TempFolder.h"
#include "tools/content/Steps.h"
#include "tools/content/sounds/Notes.h"
#include "tools/content/sounds/Score.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Builds rows that start on the second line of `folder`/all.json, and gives the file "a".
std::string built(const std::string& folder, const std::string& rows) {
    const TempFolder content;
    content.write("palette.json", R"({"jade": "#00aa00"})");
    content.write(folder + "/all.json", "[\n" + rows + "]");
    Output output({.res = content / "res"});
    Workshop workshop{content.path(), content / "code", output};
    addParticles(workshop);
    addSounds(workshop);
    output.write();
    return readFile(content / "res/a").value();
}

// One term of a Fourier transform: a tone at `hertz` adds up while others mostly cancel out, and
// the absolute value makes its phase irrelevant.
double strengthOf(const Samples& sound, double hertz) {
    std::complex<double> sum;
    for (size_t i = 0; i < sound.size(); ++i)
        sum += std::polar(1.0, 2 * std::numbers::pi * hertz * double(i) / sampleRate) * double(sound[i]);
    return std::abs(sum);
}

TEST(ContentEffects, AParticleRowLiesOverItsTemplate) {
    // The row's count of 9 beats the template's 1, while life and color come from the template.
    EXPECT_EQ(Json::parse(built("particles", R"({"name": "{n}", "each": {"n": ["a"]}, "template": "fire", "count": 9},
                                               {"template": "fire", "count": 1, "life": [2, 1], "color": "{jade}80"})")),
              Json::parse(R"({"count": 9, "life": [2, 1], "color": "#00aa0080"})"));
}

TEST(ContentEffects, WrongRowsNameTheirLine) {
    // Folder, the row's members after its name, and part of the message. In "1 2 | 3 |" the second
    // bar has 1 beat instead of 2; in the last case 2 beats don't go evenly into 3.
    const std::array<std::string, 3> cases[] = {
        {"particles", R"("template": "fier")", "unknown template 'fier'"},
        {"particles", R"("count": 1, "life": 1, "sped": 2)", R"(unknown member "sped")"},
        {"particles", R"("count": 1, "life": 1, "color": "{jaed}")", "unknown name 'jaed'"},
        {"sounds", R"("parts": [["tuba", 1, "1"]])", "unknown instrument 'tuba'"},
        {"sounds", R"("parts": [["block", 1, "1 8"]])", R"(can't read the beat "8")"},
        {"sounds", R"("parts": [["block", 1, "1 2 | 3 |"]])", "bar 2 is not 2 beats long"},
        {"sounds", R"("parts": [["block", 1, "0"]])", "the part has no notes"},
        {"sounds", R"("key": "H", "parts": [["block", 1, "1"]])", "a key is a letter"},
        {"sounds", R"("loop": true, "parts": [["block", 1, "1 2"], ["block", 1, "1 2 3"]])", "can't fill a loop of 3"},
    };
    for (const auto& wrong : cases)
        EXPECT_THAT([&] { built(wrong[0], R"({"name": "a", )" + wrong[1] + "}"); },
                    ThrowsMessage<DataError>(
                        testing::AllOf(testing::StartsWith(wrong[0] + "/all.json:2: "), HasSubstr(wrong[2]))));
}

TEST(ContentEffects, NotesShareTheirBeatAndAreHeld) {
    using testing::FieldsAre;
    // The hold in "-5," takes half of the second beat, so the 3 lasts 1.5 beats; the 5, an octave
    // down, is 7 - 12 = -5 semitones. The 0 is a rest through the third beat, so the last note
    // starts at 3.
    EXPECT_THAT(readTune("!3 -5, | 0- _/1'~ |").notes,
                testing::ElementsAre(FieldsAre(0, 1.5, 4, 1.5, false, false), FieldsAre(1.5, 0.5, -5, 1, false, false),
                                     FieldsAre(3, 1, 12, 0.5, true, true)));
}

TEST(ContentEffects, ANoteIsInTuneStartsAndEndsInSilenceAndNeverClips) {
    for (const auto& [instrument, hertz] : {std::pair{"zither", 440}, {"flute", 880}, {"bell", 880}}) {
        const Samples sound =
            perform({{"loudness", 0}, {"parts", Json::array({Json::array({instrument, 1, "5 - -"})})}});
        // 3 % is about half a semitone, so even a slightly mistuned note fails.
        for (const double off : {0.97, 1.03})
            EXPECT_GT(strengthOf(sound, hertz), 10 * strengthOf(sound, hertz * off)) << instrument;
        EXPECT_EQ(sound.front(), 0);
        EXPECT_EQ(sound.back(), 0);
        EXPECT_THAT(std::ranges::max(sound), testing::FloatNear(0.7f, 0.1f));
    }
}

TEST(ContentEffects, ALoopRingsOnOverItsSeam) {
    const Samples loop = perform(Json::parse(R"({"loop": true, "tempo": 120, "parts": [["zither", 1, "0 1,"]]})"));
    ASSERT_EQ(loop.size(), sampleRate);
    // Two beats at 120 are one second, and the first of them is a rest, so sound in these samples
    // can only be the note's tail wrapped around.
    const auto start = std::span(loop).first(1000);
    EXPECT_GT(std::ranges::max(start), 0.02);
    // The first sample must continue the straight line through the last two, so that the seam
    // makes no click.
    EXPECT_NEAR(loop[0], 2 * loop.back() - loop[loop.size() - 2], 0.001);
}

}  // namespace
