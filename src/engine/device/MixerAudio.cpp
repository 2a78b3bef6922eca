/*
 * Plays music and effects through SDL_mixer. Playing or preloading calls `open` first, while
 * pausing, stopping and volume changes do nothing without a device. Sounds are loaded on first use
 * and kept in `Device`. Each channel's start time is kept there as well, so that an effect
 * repeated within 0.03 seconds is left out.
 */
#include "engine/device/MixerAudio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <cmath>
#include <map>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/device/Clock.h"

namespace {

constexpr int sampleRate = 44100, samplesInBuffer = 1024;
constexpr int channelCount = 64;
// At 44100 stereo frames of 4 bytes a second, this is room for about 285 seconds.
constexpr size_t effectBytesKept = 48 << 20;
constexpr double secondsBetweenStarts = 0.03;

struct Free {
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
    void operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
};

// By path, not by name: an update may put another file in front. What can't be decoded is kept as nothing.
template <class Sound>
using Sounds = std::map<Path, std::unique_ptr<Sound, Free>>;

template <class Sound>
Sound* load(Sounds<Sound>& sounds, std::string_view name, Sound* (*decode)(SDL_RWops*, int)) {
    const auto path = the<Files>().find(name);
    if (!path) return nullptr;
    // A path that is already present isn't decoded again, even if it holds nothing, so a broken
    // file is logged once for as long as its entry stays.
    const auto [entry, isNew] = sounds.try_emplace(*path);
    if (isNew) entry->second.reset(decode(SDL_RWFromFile(path->c_str(), "rb"), SDL_TRUE));
    if (isNew && !entry->second) logWarning(std::string(name) + ": " + Mix_GetError());
    return entry->second.get();
}

bool isPlaying(const Mix_Chunk* effect) {
    // A channel still names its last chunk after it has finished, so `Mix_Playing` has to be asked
    // too.
    for (int channel = 0; channel < channelCount; ++channel)
        if (Mix_Playing(channel) && Mix_GetChunk(channel) == effect) return true;
    return false;
}

// Effects are kept decoded, and all the voice lines of a long evening would be too many.
void trim(Sounds<Mix_Chunk>& effects) {
    size_t bytes = 0;
    for (const auto& [path, effect] : effects) bytes += effect ? effect->alen : 0;
    // Once over the limit, all idle effects go, not just enough to get below it. Those still
    // playing stay, since freeing them would cut them off.
    if (bytes > effectBytesKept) std::erase_if(effects, [](const auto& e) { return !isPlaying(e.second.get()); });
}

int mixerVolume(double volume) {
    return int(std::lround(volume * MIX_MAX_VOLUME));
}

}  // namespace

struct MixerAudio::Device {
    Sounds<Mix_Music> music;
    Sounds<Mix_Chunk> effects;
    std::array<double, channelCount> starts{};

    // Blows that land together would add up to one that is far too loud.
    bool hasJustStarted(const Mix_Chunk* effect) const {
        for (int channel = 0; channel < channelCount; ++channel)
            if (Mix_Playing(channel) && Mix_GetChunk(channel) == effect &&
                the<Clock>().steady() - starts[size_t(channel)] < secondsBetweenStarts)
                return true;
        return false;
    }
};

MixerAudio::MixerAudio() = default;

MixerAudio::~MixerAudio() {
    if (!device_) return;
    // The sounds have to be freed while the mixer is still open, so they go first.
    device_.reset();
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool MixerAudio::open() {
    // There is one attempt only: after a failure, later sounds return here at once and log nothing
    // more.
    if (std::exchange(triedToOpen_, true)) return device_ != nullptr;
    if (Mix_OpenAudio(sampleRate, MIX_DEFAULT_FORMAT, 2, samplesInBuffer) != 0) {
        logWarning(std::string("no sound: ") + Mix_GetError());
        return false;
    }
    device_ = std::make_unique<Device>();
    Mix_AllocateChannels(channelCount);
    // Volumes set earlier had no device to reach. This comes after the channels are allocated,
    // because `Mix_Volume` with -1 sets those that exist.
    volumesChanged();
    return true;
}

void MixerAudio::volumesChanged() {
    if (!device_) return;
    Mix_VolumeMusic(muted() ? 0 : mixerVolume(musicVolume()));
    Mix_Volume(-1, muted() ? 0 : mixerVolume(effectsVolume()));
}

void MixerAudio::playMusic(std::string_view name, Play play) {
    if (!open()) return;
    // The old music ends even when the new one is missing or can't be decoded.
    stopMusic();
    if (Mix_Music* music = load(device_->music, name, Mix_LoadMUS_RW))
        Mix_PlayMusic(music, play == Play::looped ? -1 : 1);
}

void MixerAudio::preloadMusic(std::string_view name) {
    if (open()) load(device_->music, name, Mix_LoadMUS_RW);
}

void MixerAudio::pauseMusic() {
    if (device_) Mix_PauseMusic();
}

void MixerAudio::resumeMusic() {
    if (device_) Mix_ResumeMusic();
}

void MixerAudio::stopMusic() {
    if (device_) Mix_HaltMusic();
}

void MixerAudio::playEffect(std::string_view name) {
    if (!open()) return;
    // Trimming comes before loading: the effect about to play is still idle and could otherwise be
    // freed before it starts.
    trim(device_->effects);
    Mix_Chunk* effect = load(device_->effects, name, Mix_LoadWAV_RW);
    if (!effect || device_->hasJustStarted(effect)) return;
    int channel = Mix_PlayChannel(-1, effect, 0);
    // With all 64 channels busy, the effect that has been playing longest gives way.
    if (channel < 0) channel = Mix_PlayChannel(Mix_GroupOldest(-1), effect, 0);
    if (channel >= 0) device_->starts[size_t(channel)] = the<Clock>().steady();
}

void MixerAudio::preloadEffect(std::string_view name) {
    if (open()) load(device_->effects, name, Mix_LoadWAV_RW);
}

void MixerAudio::stopAllEffects() {
    if (device_) Mix_HaltChannel(-1);
}

void MixerAudio::dropAll() {
    // Replacing the contents frees the sounds, which also halts those playing, and clears the
    // start times; the device stays open.
    if (device_) *device_ = {};
}
