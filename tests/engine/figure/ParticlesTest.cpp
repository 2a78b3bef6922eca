/*
 * Checks how particles move, change, look and end, with emitters whose styles are written in the
 * tests as JSON members. The helper emitter wraps the members in braces, stores them as a file
 * with a new number and adds an emitter for it. Most checks then let time pass and read looks,
 * which gives the living particles as they would be drawn.
 */
#include <gtest/gtest.h>

#include "engine/figure/Particles.h"
#include "stage/Mutations.h"
#include "stage/Stage.h"

namespace {

struct ParticlesTest : testing::Test {
    Stage stage;
    int files = 0;

    Particles& emitter(const std::string& members) {
        const std::string file = std::to_string(++files) + ".plist";
        stage.addFile(file, "{" + members + "}");
        return stage.add<Particles>(file);
    }
};

TEST_F(ParticlesTest, AParticleFliesOrCirclesAndChangesOverItsLife) {
    // All are seen after 1 of their 2 seconds. Angle 90 points along x, and gravity adds -40 / 2 =
    // -20. The second flies up and is braked: 100 - 100 / 2 = 50, to which stepping by frames adds
    // a little. The third has half its radius left and has circled by 90 degrees, from the top to
    // the right.
    const std::pair<std::string, Point> cases[] = {
        {R"("angle": 90, "speed": 100, "gravity": [0, -40])", {100, -20}},
        {R"("speed": 100, "radialAcceleration": -100)", {0, 51}},
        {R"("radius": 100, "endRadius": 0, "orbit": 90)", {50, 0}},
    };
    for (const auto& [motion, place] : cases) {
        Particles& one = emitter(R"("count": 1, "duration": 0, "life": 2, "size": 10, "endSize": 30, "endSpin": 90,
                                    "color": "#c80000", "endColor": "#0000c8", )" +
                                 motion);
        stage.wait(1);
        const Particles::Look look = one.looks().at(0);
        EXPECT_LT(distance(look.pos, place), 1) << motion;
        EXPECT_NEAR(look.size, 20, 0.01);
        EXPECT_NEAR(look.spin, 45, 0.01);
        EXPECT_NEAR(look.color.b, 100, 1);
    }
}

TEST_F(ParticlesTest, ANewbornFadesInAroundTheOrigin) {
    Particles& one = emitter(R"("count": 1, "duration": 0, "life": 4, "origin": [30, 0], "radius": 10, "fadeIn": 1,
                                "endColor": "#ffffff")");
    stage.wait(0.5);
    EXPECT_EQ(one.looks().at(0).pos, Point(30, 10));
    // Half of the fadeIn second has passed, so alpha is half of 255.
    EXPECT_NEAR(one.looks().at(0).color.a, 128, 1);
    stage.wait(1);
    EXPECT_EQ(one.looks().at(0).color.a, 255);
}

TEST_F(ParticlesTest, FreeOnesStayBehindAndAttachedOnesGoAlong) {
    Particles& one = emitter(R"("count": 1, "duration": 0, "life": 2)");
    stage.frame();
    one.pos = {100, 0};
    // looks counts from the emitter, so a free particle that stays where it was born shifts by
    // -100 when the emitter moves by 100.
    EXPECT_EQ(one.looks().at(0).pos, Point(-100, 0));
    one.style.attached = true;
    EXPECT_EQ(one.looks().at(0).pos, Point());
}

TEST_F(ParticlesTest, AdditiveOnesAddUpWhereNormalOnesCover) {
    const std::string pair = R"("count": 2, "duration": 0, "life": 1, "color": "#400000", "endColor": "#400000")";
    emitter(pair).pos = {100, 100};
    emitter(pair + R"(, "additive": true)").pos = {200, 100};
    const Image shot = stage.frame().shot("particles");
    EXPECT_EQ(shot.colorAt({105, 105}).r, 0x40);
    // Two particles of 0x40 lie on each other and add 0x80 to the background, which is read 10 to
    // the right, outside them.
    EXPECT_EQ(shot.colorAt({205, 105}).r - shot.colorAt({215, 105}).r, 0x80);
}

TEST_F(ParticlesTest, EmitsAtItsRateForItsDurationAndThenRemovesItself) {
    const Weak<Particles> stream = emitter(R"("count": 100, "duration": 0.5, "life": 1)");
    const Weak<Particles> missing = stage.add<Particles>("absent.plist");
    stream->removesWhenFinished = missing->removesWhenFinished = true;
    stage.frame();
    EXPECT_FALSE(missing);
    stage.wait(0.9);
    // Without a rate, count / life applies: 100 a second for 0.5 seconds makes 50. The first is
    // born at 0 and the last near 0.5, so at about 0.92 none has died, at 1.42 some still live,
    // and at 1.57 all are gone.
    EXPECT_NEAR(stream->looks().size(), 50, 1);
    stage.wait(0.5);
    EXPECT_TRUE(stream);
    stage.wait(0.15);
    EXPECT_FALSE(stream);
}

TEST_F(ParticlesTest, StopsRestartsAndTakesChangesWithoutTouchingTheGamesGenerator) {
    Random untouched = the<Random>();
    Particles& stream = emitter(R"("count": 10, "life": 0.5, "rate": 6000, "angle": [0, 180], "speed": 100)");
    stage.wait(0.2);
    EXPECT_EQ(stream.looks().size(), 10u);
    stream.stop();
    // The rate fills all 10 places in the first frame, and stop only ends the births: at 0.4
    // seconds those ten still live, at 0.6 they are past their life of 0.5.
    stage.wait(0.2);
    EXPECT_FALSE(stream.finished());
    stage.wait(0.2);
    EXPECT_TRUE(stream.finished());

    stream.style.count = 300;
    stream.restart();
    stage.wait(0.2);
    EXPECT_EQ(stream.looks().size(), 300u);
    // The copy was taken before any angle was drawn at random, so equal next numbers show that the
    // particles use another generator.
    EXPECT_EQ(the<Random>().real(), untouched.real());
}

TEST_F(ParticlesTest, ADamagedFileIsRefusedByNameOrPlays) {
    const std::string sample =
        R"({"count":20,"life":[0.5,0.2],"area":[10,10],"speed":[99,10],"colorVariance":"#203040"})";
    EXPECT_EQ(ParticleStyle::read(R"({"count": 1e9, "life": 1})", "f").error().substr(0, 9), "f /count:");
    Particles& stream = stage.add<Particles>("absent.plist");
    size_t drawn = 0;
    for (const std::string& text : mutationsOf(sample, 3000)) {
        const auto read = ParticleStyle::read(text, "f");
        if (!read) {
            EXPECT_TRUE(read.error().starts_with("f")) << read.error();
            continue;
        }
        stream.style = *read;
        stream.restart();
        the<Director>().frame(0.1);
        drawn += stream.looks().size();
    }
    EXPECT_GT(drawn, 0u);
}

}  // namespace
