/*
 * Shows a row of switches for the sound volumes and another for the push reminders. updateUI()
 * reads the current values and gives each switch a callback that flips its value and then calls
 * updateUI() again, so the pictures follow what is stored. The settings are flushed when the layer
 * is left.
 */
#include "app/scenes/UI/PlayerInfo/SettingLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/PushSwitches.h"
#include "engine/base/Settings.h"

namespace {

struct SoundSwitch {
    std::string_view on, off;
    double (*volume)();
    void (*setVolume)(double);
};

// The order counts: the first entry belongs to the node "sound1" and to the first caption in
// "settingContextArray", and so on.
constexpr SoundSwitch soundSwitches[]{
    {"IMGUI/Setting/musicOpen.png", "IMGUI/Setting/musicOff.png", MusicDirector::getMusicVolume,
     MusicDirector::setMusicVolume},
    {"IMGUI/Setting/effectOpen.png", "IMGUI/Setting/effectOff.png", MusicDirector::getSoundsVolume,
     MusicDirector::setSoundsVolume},
    {"IMGUI/Setting/cvOpen.png", "IMGUI/Setting/cvOff.png", MusicDirector::getDubbingVolume,
     MusicDirector::setDubbingVolume},
};

}  // namespace

void SettingLayer::initUI() {
    MusicDirector::initSoundAndMuisc();
    loadDialog("CSB/PlayerInfo/SettingLayer.csb", Outside::never);
}

void SettingLayer::updateUI() {
    // flip is held by value, since the button keeps its callback long after this function has
    // returned.
    const auto showSwitch = [this](std::string_view name, const Json& caption, std::string_view picture, auto flip) {
        const Ui row = ui_.part(name);
        row.text("caption", caption);
        row.button("switch", {.picture = std::string(picture), .sound = Click::silent}, [this, flip] {
            flip();
            updateUI();
        });
        row.made<StandardButton>("switch").isSwitch = true;
    };
    for (size_t index = 0; index < std::size(soundSwitches); ++index) {
        const SoundSwitch& sound = soundSwitches[index];
        // Any volume above 0 counts as on. A switch knows only 0 and 1, so a volume of 0.3 goes to
        // 0 when flipped, and comes back as 1.
        const bool on = sound.volume() > 0;
        // The callback may keep a reference to the sound because the table is static. The captured
        // state doesn't grow stale, as each flip redraws the rows with new callbacks.
        showSwitch(formatText("sound%d", index + 1), Language::getLanTable("settingContextArray")[index],
                   on ? sound.on : sound.off, [&sound, on] { sound.setVolume(on ? 0 : 1); });
    }
    for (size_t index = 0; index < std::size(PushSwitch::all); ++index) {
        const std::string_view key = PushSwitch::all[index];
        const bool on = the<Settings>().getBool(key);
        showSwitch(formatText("push%d", index + 1), Language::getLanTable("pushTextArray")[index],
                   on ? "IMGUI/Setting/open.png" : "IMGUI/Setting/off.png",
                   [key, on] { the<Settings>().set(key, !on); });
    }
}

// Flushing once here spares a write for each flip.
void SettingLayer::onExit() {
    the<Settings>().flush();
}
