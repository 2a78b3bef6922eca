/*
 * Plays the game on a test stage by tapping what the screen offers, until a condition given by the
 * caller holds. Time passes in short glances: each first follows what is shown, then counts how
 * long nothing has asked for anything, and after a long enough pause tries buttons of its own
 * choice. Taps go through one method that tells the listener, records a short trail and ends the
 * pause. Trail and pause outlast a call, so the next one starts with them.
 */
#include "app/scenes/Newbie/Pupil.h"

#include "app/Common/Story/ComDungeonInterlude.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Screens/Blemishes.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Newbie/StoryDialog.h"
#include "app/scenes/Newbie/TouchTint.h"
#include "app/scenes/Newbie/UnlockPictures.h"
#include "app/scenes/UI/Leader/LeaderLevelUp.h"
#include "engine/base/Format.h"

namespace {

// He acts on his own at the seventh idle glance, since 7 x 0.3 = 2.1 is the first sum above 2.
constexpr double glance = 0.3, hesitation = 2;  // seconds
constexpr int framesInAGlance = 3;
constexpr int tapsRemembered = 12;
constexpr Point besideEverything{667, 20};

}  // namespace

void Pupil::followUntil(const std::function<bool()>& arrived, double seconds) {
    for (double played = 0; !arrived(); played += glance) {
        // A trail of nothing but "anywhere" means twelve taps running found no button, so he gives
        // up long before the default 400 seconds.
        if (played > seconds || std::ranges::count(trail_, "anywhere") == tapsRemembered) {
            stage_.shot("lost");
            std::string trail;
            for (const std::string& what : trail_) trail += " " + what;
            throw Stage::NotThere(formatText("lost at step %d.%d, guide %s.%d, after tapping%s",
                                             NewbieDialog::getServerStep(), NewbieDialog::getMyStep(),
                                             NewbieDialog::getOpenStep(), NewbieDialog::getMyOpenStep(), trail));
        }
        idle_ = obey() || fight() || stage_.waitsForServer() ? 0 : idle_ + glance;
        if (idle_ > hesitation) findHisOwnWay();
        for (int frame = 0; frame < framesInAGlance; ++frame) stage_.frame(glance / framesInAGlance);
    }
}

// From the front to the back. Answers whether anything tells him what to do, or to wait.
bool Pupil::obey() {
    if (tapFirstOf({"netConfirm", "netClose"})) return true;
    const std::vector<TouchTint*> pointers = stage_.all<TouchTint>();
    if (const std::vector<LeaderLevelUp*> risen = stage_.all<LeaderLevelUp>(); !risen.empty())
        tap("levelUp", Stage::middleOf(*risen.back()->seek("btnConfirm")));
    else if (stage_.isOpen<ComDungeonInterlude>() || stage_.isOpen<StoryDialog>())
        tap("story", besideEverything);
    else if (pointers.empty())
        return stage_.isOpen<UnlockPictures>();
    else if (const Node* ring = pointers.back()->seek("guideRing"); ring && ring->visible)
        tap("pointer", ring->parent()->toWorld(Point{}));
    // Also reached when a pointer exists but its ring is not visible: nothing is tapped, yet the
    // answer keeps him waiting instead of wandering off.
    return true;
}

bool Pupil::fight() {
    const std::vector<FightLayer*> battles = stage_.all<FightLayer>();
    return !battles.empty() && battles[0]->getIsFightState();
}

void Pupil::findHisOwnWay() {
    const DungeonData& campaign = the<DungeonData>();
    const std::string room = campaign.getMaxRoomId().empty() ? "1_1" : campaign.getNextRoom(campaign.getMaxRoomId());
    // Order matters: names that lead onward stand before those that close, so he leaves a screen
    // only when nothing on it goes forward.
    if (tapFirstOf({"rightBtnNode", "btnConfirm", "btnSure", "Btn5", "btnFight", "fightBtn", "room" + room,
                    "closeBtnNode", "closeNode", "btnClose", "btnBack", "backBtn", "backBtnNode"}))
        return;
    tap("anywhere", besideEverything);
}

bool Pupil::tapFirstOf(std::initializer_list<std::string> names) {
    for (const std::string& name : names) {
        const Node* node = stage_.find(name);
        if (!node || !node->shown() || !reachable(stage_.scene(), *node)) continue;
        tap(name, Stage::middleOf(*node));
        return true;
    }
    return false;
}

void Pupil::tap(const std::string& what, Point point) {
    // Told before the tap, so that a listener reads the step that was pointed at and not the one
    // the tap leads to.
    if (beforeTap) beforeTap(what);
    trail_.push_back(what);
    if (std::ssize(trail_) > tapsRemembered) trail_.erase(trail_.begin());
    idle_ = 0;
    stage_.tap(point);
}
