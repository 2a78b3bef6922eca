#pragma once

#include <memory>

#include "engine/device/Audio.h"

// Sound on the device's speakers. The device is opened by the first sound; a file's format is told by its content,
// whatever its name says.
class MixerAudio final : public Audio {
public:
    MixerAudio();
    ~MixerAudio() override;

    void playMusic(std::string_view name, Play = Play::looped) override;
    void preloadMusic(std::string_view name) override;
    void pauseMusic() override;
    void resumeMusic() override;
    void stopMusic() override;
    void playEffect(std::string_view name) override;
    void preloadEffect(std::string_view name) override;
    void stopAllEffects() override;
    void dropAll() override;

private:
    struct Device;

    void volumesChanged() override;
    bool open();

    std::unique_ptr<Device> device_;
    bool triedToOpen_ = false;
};
