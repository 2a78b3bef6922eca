/*
 * Darkens the field, scales the caster up, lights him and scales him back, all in one sequence
 * that runs on the caster. In a mie flash the rest of the scene is paused meanwhile. What
 * showFlashlight changes, end() puts back, and two flags tell it what there is to undo, so it can
 * also be called early or twice.
 */
#include "app/scenes/Fight/Soldier/Flashlight.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int casterZ = 10110;  // over the pass light

void addLight(Node& parent, std::string_view animation, Point at, int z) {
    auto& light = parent.add<ComArmature>(ArmatureFile::common("flashlight"));
    light.pos = at;
    light.z = z;
    light.playAnim(animation);
}

}  // namespace

void Flashlight::showFlashlight(bool bMieRunning, bool bAoRunning) {
    FightDirector& director = the<FightDirector>();
    // Leaves before anything is changed, so such a call needs no end().
    if (owner_.getBDead() || !director.getIsFightState()) return;
    FightLayer& layer = *director.getFightLayer();
    layer.showOrHideDark(true, &owner_);
    bFlash_ = true;
    owner_.updateZorder();
    MusicDirector::playFightEffect(bAoRunning ? "aoyi" : "daMie");
    // If a mie scale is already running, this flash neither pauses the scene again nor takes on
    // the duty to resume it.
    if (bMieRunning && !layer.getBMieScale()) {
        owner_.z = casterZ;
        owner_.setZorderLock(true);
        layer.showMieScale(owner_);
        // The caster is left out of the pause, because the sequence below runs on him and has to
        // reach end(), which resumes the scene. Only his figure is paused, on the next line.
        FightDirector::pauseNode(*director.getFightScene(), &owner_);
        owner_.armature->pause();
        layer.resume();
        layer.showSkillPassLight(owner_);
        bMiePause_ = true;
    }
    const auto shine = [this, bAoRunning] {
        // The x follows the figure's mirroring: an offset of 20 becomes -20 at a scaleX of -1.
        const Point at{owner_.flashPosition.x * owner_.armature->scaleX, owner_.flashPosition.y};
        addLight(*owner_.armNode, bAoRunning ? "flashlight2" : "flashlight", at, 10000);
        addLight(*owner_.armNode, bAoRunning ? "flashlight-diguang2" : "flashlight-diguang", at, 1000);
    };
    const auto tell = [this] { the<FightDirector>().checkNewbie(NewbieTPointType::Default, &owner_); };
    // Takes one second in all: 0.2 to grow, 0.6 to shine and 0.2 to shrink. The newbie check comes
    // after 0.8 s.
    owner_.run(seq(scaleTo(0.2, 1.3f), call(shine), delay(0.6), call(tell), scaleTo(0.2, 1), call([this] { end(); })));
}

void Flashlight::end() {
    owner_.setScale(1);  // also for the second of two flashes that overlapped
    // A second call stops here, so the dark isn't lifted twice.
    if (!std::exchange(bFlash_, false)) return;
    const FightDirector& director = the<FightDirector>();
    if (std::exchange(bMiePause_, false)) FightDirector::resumeNode(*director.getFightScene());
    director.getFightLayer()->showOrHideDark(false);
    // The lock goes first, so that updateZorder can replace the raised z.
    owner_.setZorderLock(false);
    owner_.updateZorder();
}
