/*
 * Sends music and effects to the audio service and keeps the volumes in the settings. Short names
 * are turned into paths by small helpers, and every effect ends up in `playEffect`. The name of
 * the current music is kept in `Playing`, which is how a repeated request is told from a new one.
 * Music and effect volumes live in both the audio service and the settings, the voice volume in
 * the settings alone. `initVolume` brings the stored values to the audio service and has to run
 * before they are heard.
 */
#include "app/Common/Sound/MusicDirector.h"

#include "app/Data/Player/PushSwitches.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "config.h"
#include "engine/base/Format.h"
#include "engine/base/Settings.h"
#include "engine/device/Audio.h"

namespace MusicDirector {
namespace {

// The mark that the defaults have been stored. While it is unset, `initSoundAndMuisc` writes them
// and voices play whatever the stored voice volume.
constexpr std::string_view defaultsWrittenKey = "setting";
constexpr std::string_view musicKey = "musicVolume";
constexpr std::string_view soundsKey = "soundsVolume";
constexpr std::string_view dubbingKey = "dubbingVolume";

void playOther(std::string_view file) {
    playEffect(formatText("%sotherRes/sound/%s", COMFILEPATH, file));
}

void playCompanion(std::string_view companionId, std::string_view kind, int64_t number) {
    // Cuts off a line that is still being spoken, along with all other effects.
    stopAllEffects();
    // The 0 is part of the pattern: kind "touch" and number 3 end in "_touch03.mp3", while 10
    // would give "_touch010.mp3".
    playEffect(formatText("sound/beauty/%s_%s0%d.mp3", companionId, kind, number));
}

}  // namespace

void playMusic(std::string_view path) {
    // The new name is stored in any case, and the old one is compared with it; only a different
    // path reaches the audio service.
    if (std::exchange(the<Playing>().curMusicName, std::string(path)) != path) the<Audio>().playMusic(path);
}

void pauseMusic() {
    the<Audio>().pauseMusic();
}

void resumeMusic() {
    the<Audio>().resumeMusic();
}

void stopMusic() {
    // Without this, asking for the same music after a stop would count as a repeat and stay
    // silent.
    the<Playing>().curMusicName.clear();
    the<Audio>().stopMusic();
}

void preloadMusic(std::string_view path) {
    the<Audio>().preloadMusic(path);
}

std::string getMainCityMuisc() {
    const std::string& theme = the<UserData>().getUserInfo().city_fashion_;
    if (theme == "1_fashion") return "sound/main_candy.mp3";
    if (theme == "2_fashion") return "sound/main_eq.mp3";
    // Any other theme, also an empty one, gets the usual music.
    return "sound/main.mp3";
}

void playEffect(std::string_view path) {
    the<Audio>().playEffect(path);
}

void stopAllEffects() {
    the<Audio>().stopAllEffects();
}

void playUIEffect(std::string_view name) {
    playEffect(formatText("sound/ui/%s.mp3", name));
}

void playFightEffect(std::string_view name) {
    playEffect(formatText("sound/fight/%s.mp3", name));
}

void playNorEffect(std::string_view name) {
    // The path grows in two steps: "x" becomes "effect/x.mp3", and `playOther` puts the common
    // folder before it.
    playOther(formatText("effect/%s.mp3", name));
}

void playUISure() {
    playUIEffect("sureBtn");
}

void playUIClose() {
    playUIEffect("closeBtn");
}

void playUIRecall() {
    playUIEffect("recallBtn");
}

void playUIAward() {
    playUIEffect("lingquAwardBtn");
}

void PlayeLvUpEffect() {
    playEffect("sound/lvUp.mp3");
}

void PlayeBtnEffect() {
    playOther("Effect_button.wav");
}

void PlayeBtnEffect1() {
    playOther("b_r_out_effect.mp3");
}

void PlayeBollFlyEffect() {
    playOther("gachabollfly.mp3");
}

void PlayeMcubeBomeEffect() {
    playOther("gachamofangbome.mp3");
}

void PlayeEvolveEffect() {
    playOther("gacha_evolve.mp3");
}

void PlayeWinEffect() {
    playOther("eWin.wav");
}

void PlayeFailEffect() {
    playOther("eFail.wav");
}

void playEffectCV(std::string_view path) {
    // Running effects stop even if the voice itself is then switched off.
    stopAllEffects();
    if (getDubbingVolume() > 0 || !the<Settings>().getBool(defaultsWrittenKey)) playEffect(path);
}

void playBeautySayMuisc(std::string_view companionId) {
    playCompanion(companionId, "say", HFunc::random(1, 2));
}

void playBeautyTouchMuisc(std::string_view companionId, int area) {
    playCompanion(companionId, "touch", area);
}

void setMusicVolume(double volume) {
    the<Audio>().setMusicVolume(volume);
    // Stores what the audio service reports after the change, not the argument, so the settings
    // match the volume in use.
    the<Settings>().set(musicKey, getMusicVolume());
}

void setSoundsVolume(double volume) {
    the<Audio>().setEffectsVolume(volume);
    the<Settings>().set(soundsKey, getSoundsVolume());
}

void setDubbingVolume(double volume) {
    // Nothing else needs telling: `playEffectCV` reads the stored value each time it is asked for
    // a voice.
    the<Settings>().set(dubbingKey, volume);
}

double getMusicVolume() {
    return the<Audio>().musicVolume();
}

double getSoundsVolume() {
    return the<Audio>().effectsVolume();
}

double getDubbingVolume() {
    return the<Settings>().getReal(dubbingKey);
}

void saveVolume() {
    setMusicVolume(getMusicVolume());
    setSoundsVolume(getSoundsVolume());
    setDubbingVolume(getDubbingVolume());
}

void initSoundAndMuisc() {
    Settings& settings = the<Settings>();
    if (settings.getBool(defaultsWrittenKey)) return;
    for (const auto key : {musicKey, soundsKey, dubbingKey}) settings.set(key, 1.0);
    for (const auto key : PushSwitch::all) settings.set(key, true);
    // The mark comes after all the defaults: were it set first, a run broken off in between could
    // leave some of them missing for good. On later runs it keeps the player's own choices from
    // being overwritten.
    settings.set(defaultsWrittenKey, true);
    settings.flush();
}

void initVolume() {
    // Must come first, or the first run would read volumes that are not stored yet. The values
    // then go straight to the audio service, since the setters would only store them again.
    initSoundAndMuisc();
    the<Audio>().setMusicVolume(the<Settings>().getReal(musicKey));
    the<Audio>().setEffectsVolume(the<Settings>().getReal(soundsKey));
}

}  // namespace MusicDirector
