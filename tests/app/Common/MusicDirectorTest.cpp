/*
 * Drives the static calls of MusicDirector and reads the results from the stage's audio, which
 * records the tracks started, the effects now playing and the volumes. Settings and the player's
 * data serve as further inputs. Order matters within each test, because the director remembers the
 * current track and its volumes from one call to the next.
 */
#include <gmock/gmock.h>

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"
#include "engine/base/Settings.h"

using testing::ElementsAre;

TEST(MusicDirector, TheCurrentTrackStartsAgainOnlyAfterAStopOrARestart) {
    TestStage stage;
    MusicDirector::playMusic("a.mp3");
    MusicDirector::pauseMusic();
    // Asking for the current track again neither restarts nor resumes it, so the music is still
    // paused afterwards.
    MusicDirector::playMusic("a.mp3");
    EXPECT_TRUE(stage.audio().musicPaused);
    MusicDirector::stopMusic();
    MusicDirector::playMusic("a.mp3");
    MusicDirector::playMusic("b.mp3");
    the<MyApp>().reLogin();
    stage.frame();
    MusicDirector::playMusic("b.mp3");
    // The second a.mp3 comes from the stop, the second b.mp3 from the new login; the request made
    // during the pause adds nothing.
    EXPECT_THAT(stage.audio().musicStarted, ElementsAre("a.mp3", "a.mp3", "b.mp3", "b.mp3"));
}

TEST(MusicDirector, VoicesStopAllEffectsAndOnlyHeroesObeyTheSwitch) {
    TestStage stage;
    // A reference to the live list, so each check below sees the state after the latest call.
    const auto& playing = stage.audio().effectsPlaying;
    MusicDirector::playEffectCV("early.mp3");
    EXPECT_THAT(playing, ElementsAre("early.mp3")) << "before the first run's defaults";

    MusicDirector::initVolume();
    MusicDirector::setDubbingVolume(0);
    MusicDirector::playUISure();
    EXPECT_THAT(playing, ElementsAre("early.mp3", "sound/ui/sureBtn.mp3"));
    // A hero's voice at volume 0 is not heard but still silences the button sound and the earlier
    // voice.
    MusicDirector::playEffectCV("muted.mp3");
    EXPECT_THAT(playing, ElementsAre());

    // Dubbing is still at 0 here, yet this voice plays. The touch number is padded to two digits,
    // 3 to 03.
    MusicDirector::playBeautyTouchMuisc("4", 3);
    EXPECT_THAT(playing, ElementsAre("sound/beauty/4_touch03.mp3"));
    std::set<std::string> said;
    // Each call picks one of two lines. With even odds, 20 calls miss one of them about once in
    // 500,000 runs.
    for (int i = 0; i < 20; ++i) {
        MusicDirector::playBeautySayMuisc("4");
        said.insert(playing.begin(), playing.end());
    }
    EXPECT_THAT(said, ElementsAre("sound/beauty/4_say01.mp3", "sound/beauty/4_say02.mp3"));
}

TEST(MusicDirector, DefaultsAreWrittenOnceAndChoicesOutliveTheRun) {
    // The folder outlives both stages, and the inner block ends the first run before the second
    // opens the same folder.
    TempFolder device;
    {
        TestStage stage({.stage = {.writable = device.path()}});
        MusicDirector::initVolume();
        EXPECT_TRUE(the<Settings>().getBool("bFullSaoDan"));
        the<Settings>().set("bFullSaoDan", false);
        MusicDirector::setMusicVolume(0);
        MusicDirector::setSoundsVolume(0.5);
    }
    TestStage stage({.stage = {.writable = device.path()}});
    MusicDirector::initVolume();
    EXPECT_EQ(stage.audio().musicVolume(), 0);
    EXPECT_EQ(stage.audio().effectsVolume(), 0.5);
    // Dubbing was left alone in the first run, so it still has its default, while the changed
    // values above survive the second initVolume.
    EXPECT_EQ(MusicDirector::getDubbingVolume(), 1);
    EXPECT_FALSE(the<Settings>().getBool("bFullSaoDan"));
}

TEST(MusicDirector, TheCityThemeChoosesTheMusic) {
    TestStage stage;
    // 12_fashion ends like 2_fashion but must get the default music, so the theme has to be
    // compared as a whole.
    const std::pair<std::string, std::string> cases[]{{"1_fashion", "sound/main_candy.mp3"},
                                                      {"2_fashion", "sound/main_eq.mp3"},
                                                      {"12_fashion", "sound/main.mp3"},
                                                      {"-1", "sound/main.mp3"}};
    for (const auto& [theme, music] : cases) {
        the<UserData>().getUserInfo().city_fashion_ = theme;
        EXPECT_EQ(MusicDirector::getMainCityMuisc(), music);
    }
}
