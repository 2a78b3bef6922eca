/*
 * Checks that the particle files and the sounds can be used. The effects are laid out together in
 * a grid and looked at three times; the sounds go one by one to a MixerAudio, after which the
 * stage's log must be empty.
 */
#include <gmock/gmock.h>

#include "app/Content/Resources.h"
#include "app/TestStage.h"
#include "engine/device/MixerAudio.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Particles.h"

namespace {

TEST(Content, EveryParticleFileShowsItsPicture) {
    TestStage stage;
    stage.add<Sprite>("IMGUI/LogonRes/loginBg.jpg").pos = {667, 375};
    stage.add<ColorLayer>(Color{20, 20, 30, 150});
    const std::vector<std::string> files = resourcesEndingIn({".plist"});
    std::map<std::string, Particles*> effects;
    for (const std::string& file : files) {
        // Taken before effects[file] adds its entry, so the first place is 0. Place 10 is the
        // third in the second row, at 417, 550.
        const auto place = int(effects.size());
        Particles& effect = *(effects[file] = &stage.add<Particles>(file));
        effect.pos = {float(85 + place % 8 * 166), float(690 - place / 8 * 140)};
        if (effect.style.area.x > 150) effect.setScale(0.12f);
    }
    ASSERT_TRUE(effects.contains("Particle/touchScreen.plist"));
    std::set<std::string> seen;
    for (const int tenths : {2, 3, 25}) {
        // The waits add up to looks at 0.2, 0.5 and 3 seconds. Showing particles at one of them is
        // enough, so a short burst is not missed.
        stage.wait(tenths / 10.0).shot("particles" + std::to_string(tenths));
        for (const auto& [file, effect] : effects)
            if (effect->style.picture && !effect->looks().empty()) seen.insert(file);
    }
    // seen is a sorted set, so files must come sorted too.
    EXPECT_THAT(files, testing::ElementsAreArray(seen));
    EXPECT_TRUE(effects["Particle/touchScreen.plist"]->finished());
}

TEST(Content, ThePlayerReadsEverySound) {
    TestStage stage;
    MixerAudio audio;
    const std::vector<std::string> sounds = resourcesEndingIn({".mp3", ".wav"});
    ASSERT_THAT(sounds, testing::Contains("sound/main.mp3"));
    for (const std::string& sound : sounds) {
        ASSERT_TRUE(the<Files>().exists(sound));
        audio.playMusic(sound);
        audio.playEffect(sound);
    }
    EXPECT_EQ(stage.log(), "");
}

}  // namespace
