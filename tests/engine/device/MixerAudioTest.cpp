/*
 * Plays generated sounds through MixerAudio and asks SDL_mixer itself what is playing and how
 * loud. The sounds are silence, so only their lengths matter: the short one ends within a test,
 * the long one outlasts it. Effects are timed by the stage's clock, which the tests move by hand,
 * while the ends of sounds are waited for.
 */
#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include "engine/device/MixerAudio.h"
#include "stage/Stage.h"

namespace {

// Least significant byte first, as RIFF wants it. One word can fill two fields of 16 bits: 0x10001
// becomes the bytes 1, 0, 1, 0, which is format 1 and one channel.
std::string word(uint32_t value) {
    return {char(value), char(value >> 8), char(value >> 16), char(value >> 24)};
}

// One channel of 8 bits.
std::string waveOf(double seconds) {
    constexpr uint32_t rate = 11025;
    // Chunks must have an even length: 0.02 seconds give 220.5, cut to 220 bytes.
    const auto size = uint32_t(seconds * rate) & ~1u;
    // The 36 counts the header bytes after the first size field. The samples are unsigned, so 0x80
    // is the middle, which is silence.
    return "RIFF" + word(36 + size) + "WAVEfmt " + word(16) + word(0x10001) + word(rate) + word(rate) + word(0x80001) +
           "data" + word(size) + std::string(size, '\x80');
}

struct MixerAudioTest : testing::Test {
    Stage stage;
    MixerAudio audio;

    MixerAudioTest() {
        stage.addFile("short.mp3", waveOf(0.02));
        stage.addFile("long.mp3", waveOf(20));
        stage.addFile("broken.mp3", "no sound at all");
    }
};

TEST_F(MixerAudioTest, MusicLoopsPausesAndIsReplaced) {
    audio.setMusicVolume(0.5);
    audio.playMusic("short.mp3");
    EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    audio.playEffect("short.mp3");
    // The effect is as long as the music, so music that still plays after it must have started
    // over.
    stage.waitUntil([] { return Mix_Playing(-1) == 0; });
    EXPECT_TRUE(Mix_PlayingMusic());

    audio.pauseMusic();
    EXPECT_TRUE(Mix_PausedMusic());
    audio.resumeMusic();
    EXPECT_FALSE(Mix_PausedMusic());
    // Paused music still counts as playing for SDL_mixer, so the wait below ends only if the new
    // piece isn't held by the old pause.
    audio.pauseMusic();
    audio.playMusic("short.mp3", Audio::Play::once);
    stage.waitUntil([] { return !Mix_PlayingMusic(); });

    audio.playMusic("long.mp3");
    audio.playMusic("missing.mp3");
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(MixerAudioTest, EffectsPlayTogetherAtTheirVolumeUntilStopped) {
    for (int i = 0; i < 20; ++i) {
        audio.playEffect("long.mp3");
        // Enough time between the starts for the same effect to be played again. Twenty are more
        // than the eight channels SDL_mixer has by default.
        stage.clock().played += 0.04;
    }
    for (const char* name : {"missing.mp3", "broken.mp3"}) audio.playEffect(name);
    EXPECT_EQ(Mix_Playing(-1), 20);
    EXPECT_THAT(stage.log(), testing::HasSubstr("broken.mp3: "));
    audio.setEffectsVolume(-1);
    EXPECT_EQ(Mix_Volume(-1, -1), 0);
    audio.stopAllEffects();
    EXPECT_EQ(Mix_Playing(-1), 0);
}

TEST_F(MixerAudioTest, MutedItKeepsItsVolumesForLater) {
    const auto volumes = [] { return std::pair(Mix_VolumeMusic(-1), Mix_Volume(-1, -1)); };
    audio.setMuted(true);
    audio.playMusic("long.mp3");
    audio.playEffect("long.mp3");
    audio.setMusicVolume(0.5);
    EXPECT_EQ(volumes(), std::pair(0, 0));
    audio.setMuted(false);
    EXPECT_EQ(volumes(), std::pair(MIX_MAX_VOLUME / 2, MIX_MAX_VOLUME));
}

TEST_F(MixerAudioTest, AnEffectIsNotStartedAgainWhenItHasOnlyJustStarted) {
    stage.addFile("other.mp3", waveOf(20));
    for (const char* name : {"long.mp3", "long.mp3", "other.mp3"}) audio.playEffect(name);
    EXPECT_EQ(Mix_Playing(-1), 2);
    // The same sound is refused 0.02 seconds after its start and accepted after 0.04. Another
    // sound isn't held back, and stopping all effects forgets the recent starts.
    stage.clock().played += 0.02;
    audio.playEffect("long.mp3");
    EXPECT_EQ(Mix_Playing(-1), 2);
    stage.clock().played += 0.02;
    audio.playEffect("long.mp3");
    EXPECT_EQ(Mix_Playing(-1), 3);
    audio.stopAllEffects();
    audio.playEffect("long.mp3");
    EXPECT_EQ(Mix_Playing(-1), 1) << "a voice that cuts itself off";
}

TEST_F(MixerAudioTest, DroppedSoundsFallSilentAndAreReadAnew) {
    audio.playMusic("long.mp3");
    audio.playEffect("long.mp3");
    audio.playEffect("broken.mp3");
    // The file is whole from here on, but the failed reading is forgotten only by dropAll.
    stage.addFile("broken.mp3", waveOf(20));
    audio.dropAll();
    EXPECT_FALSE(Mix_PlayingMusic() || Mix_Playing(-1));
    audio.playEffect("broken.mp3");
    EXPECT_EQ(Mix_Playing(-1), 1);
}

TEST_F(MixerAudioTest, WithoutADeviceAllIsSilence) {
    // An unknown driver makes opening the device fail at the first sound. The usable one is named
    // again right after, so that later tests don't inherit the failure.
    setenv("SDL_AUDIODRIVER", "none-such", 1);
    audio.playMusic("short.mp3");
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    audio.playEffect("short.mp3");
    audio.pauseMusic();
    audio.setMusicVolume(7);
    EXPECT_EQ(audio.musicVolume(), 1);
    EXPECT_THAT(stage.log(), testing::HasSubstr("no sound"));
}

}  // namespace
