#pragma once

#include <string>
#include <string_view>

// All music and sound of the game goes through here. Paths are resource names; volumes run from 0 to 1.
namespace MusicDirector {

// What the session remembers of the music. A new session knows of none, also while the old one's still plays.
struct Playing {
    std::string curMusicName;
};

// One looped music at a time. Asking for the current one does nothing, also while it is paused.
void playMusic(std::string_view path);
void pauseMusic();
void resumeMusic();
void stopMusic();
void preloadMusic(std::string_view path);
std::string getMainCityMuisc();  // by the player's city theme

void playEffect(std::string_view path);
void stopAllEffects();
void playUIEffect(std::string_view name);     // of "sound/ui/"
void playFightEffect(std::string_view name);  // of "sound/fight/"
void playNorEffect(std::string_view name);    // of "otherRes/sound/effect/"

void playUISure();    // almost every button
void playUIClose();   // close buttons
void playUIRecall();  // cancel and back buttons
void playUIAward();   // claim buttons
void PlayeLvUpEffect();
void PlayeBtnEffect();
void PlayeBtnEffect1();
void PlayeBollFlyEffect();
void PlayeMcubeBomeEffect();
void PlayeEvolveEffect();
void PlayeWinEffect();
void PlayeFailEffect();

// Voices first stop all effects. The voice switch silences heroes, not companions.
void playEffectCV(std::string_view path);
void playBeautySayMuisc(std::string_view companionId);
void playBeautyTouchMuisc(std::string_view companionId, int area);

// The setters also store the volume on the device. Voices play at the effects' volume: theirs is only a switch.
void setMusicVolume(double);
void setSoundsVolume(double);
void setDubbingVolume(double);
double getMusicVolume();
double getSoundsVolume();
double getDubbingVolume();
void saveVolume();
void initSoundAndMuisc();  // on the first run, stores full volumes and switches the local pushes on
void initVolume();         // the same, then applies the stored volumes

}  // namespace MusicDirector
