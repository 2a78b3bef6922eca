#pragma once

#include <algorithm>
#include <string_view>

// Sound, `the<Audio>()`: one music channel and any number of effects, named like all resources. A missing file or
// device is silence, never an error. This base itself is silent; a headless engine uses it as it is.
class Audio {
public:
    enum class Play { looped, once };

    virtual ~Audio() = default;

    virtual void playMusic(std::string_view /*name*/, Play = Play::looped) {}  // from its start, in place of any other
    virtual void preloadMusic(std::string_view /*name*/) {}
    virtual void pauseMusic() {}
    virtual void resumeMusic() {}
    virtual void stopMusic() {}

    virtual void playEffect(std::string_view /*name*/) {}  // not again when it has only just started
    virtual void preloadEffect(std::string_view /*name*/) {}
    virtual void stopAllEffects() {}
    virtual void dropAll() {}  // falls silent; files are read anew

    // From 0 to 1; they also reach what is playing.
    double musicVolume() const { return musicVolume_; }
    double effectsVolume() const { return effectsVolume_; }
    void setMusicVolume(double volume) { change(musicVolume_, volume); }
    void setEffectsVolume(double volume) { change(effectsVolume_, volume); }

    // Silence that leaves the volumes as they are.
    bool muted() const { return muted_; }
    void setMuted(bool muted) {
        muted_ = muted;
        volumesChanged();
    }

private:
    virtual void volumesChanged() {}

    void change(double& volume, double wanted) {
        volume = wanted > 0 ? std::min(wanted, 1.0) : 0;
        volumesChanged();
    }

    double musicVolume_ = 1, effectsVolume_ = 1;
    bool muted_ = false;
};
