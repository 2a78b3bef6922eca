#pragma once

#include <string>
#include <vector>

#include "engine/device/Audio.h"

// Notes what would be heard: `stage.audio()`.
struct RecordingAudio final : Audio {
    std::string music;  // on the music channel now; empty: none
    bool musicPaused = false;
    std::vector<std::string> musicStarted, musicPreloaded;
    std::vector<std::string> effects;         // all that were played
    std::vector<std::string> effectsPlaying;  // those since all were last stopped

    void playMusic(std::string_view name, Play = Play::looped) override {
        music = musicStarted.emplace_back(name);
        musicPaused = false;
    }
    void preloadMusic(std::string_view name) override { musicPreloaded.emplace_back(name); }
    void pauseMusic() override { musicPaused = true; }
    void resumeMusic() override { musicPaused = false; }
    void stopMusic() override { music.clear(); }
    void playEffect(std::string_view name) override { effectsPlaying.push_back(effects.emplace_back(name)); }
    void stopAllEffects() override { effectsPlaying.clear(); }
};
