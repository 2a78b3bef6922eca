// The story of the first battle, from the top down.

#include "app/Common/Toolkit.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightNewbie.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightUI/HudRow.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Newbie/FirstBattle/NewbieFightData.h"
#include "app/scenes/Newbie/FirstBattle/NewbieFightLayer.h"

namespace {

// These are the values of `curStep`, which starts at 1. Their order is the order of the story,
// because `checkDefaultNewbie0` moves from one to the next by adding 1.
enum Step { sorceressAlone = 1, diaoHasCome, lvHasCome, brothersFight, leadersCome, leadersFight };

struct ForcedSkill {
    std::string_view unit;
    int afterAttack;  // counted from 1
    SoldierEvent skill;
};

constexpr std::string_view beast = "s06";
// A row fires when the count of its unit's attacks equals the number in it: "27_card" gets
// `toskill6` as its second attack ends, and nothing at its first or third.
constexpr ForcedSkill forcedSkills[]{
    {"2_card", 1, SoldierEvent::toskill3},  {"14_card", 1, SoldierEvent::toskill6},
    {"27_card", 2, SoldierEvent::toskill6}, {"1_card", 3, SoldierEvent::toskill6},
    {beast, 3, SoldierEvent::toskill2},
};

// The cast is to a reference, so it throws if the running battle has another kind of layer.
NewbieFightLayer& field() {
    return dynamic_cast<NewbieFightLayer&>(*the<FightDirector>().getFightLayer());
}

}  // namespace

void FightNewbie::talk(int number, Callback<> then, NewbieDialog::StoryCover cover) {
    doPause();
    // The battle goes on before `then` runs, so `then` may start actions in it, or open another
    // talk that pauses it again.
    const auto goOn = [this, then] {
        doContinue();
        then();
    };
    NewbieDialog::showStoryDialog(NewbieFightData::getTalkByIdx(number), *this, goOn, cover);
}

// The flash of a skill is reported alike, and means nothing to the story.
void FightNewbie::checkDefaultNewbie0() {
    switch (curStep) {
    case sorceressAlone:
        addSkipButton();
        talk(1, [] { field().initDiao(); });
        break;
    case diaoHasCome: talk(2, [] { field().initLv(); }); break;
    case lvHasCome: talk(3, [] { field().setToFight(); }); break;
    default: return;
    }
    // The step moves on as soon as the talk is opened, not when it closes. The third talk leaves
    // 4, `brothersFight`, which is the step that `checkWin0` waits for.
    ++curStep;
}

void FightNewbie::addSkipButton() {
    auto& skip = add<HudRow>(HudRow::top).add<QVButton>("IMGUI/Newbie/jumpBtn.png", "IMGUI/Newbie/jumpBtn.png");
    skip.name = "skipBtn";
    skip.pos = {GS_SCREEN_WIDTH - 64, GS_SCREEN_HEIGHT - 45};
    skip.mysetScale(0.8f);
    skip.onClick = [this] { cbJump(); };
}

void FightNewbie::checkAttackOver0(BaseSoldier& unit) {
    // A new id starts from 0, so its first attack counts as 1. Units with the same `initId` share
    // one count.
    const int attacks = ++attackCnt[unit.initId];
    for (const ForcedSkill& forced : forcedSkills) {
        if (forced.unit != unit.initId || forced.afterAttack != attacks) continue;
        unit.doEvent(forced.skill);
        if (forced.unit == beast) after(3.5, [this] { talk(7, [this] { showWhite(); }); });
    }
}

void FightNewbie::checkWin0() {
    if (curStep != brothersFight) return;
    // Set before the delays, so that a second report of the win finds another step and starts
    // nothing twice.
    curStep = leadersCome;
    const auto leadersAppear = [this] {
        field().initLeader();
        after(1, [this] { talk(5, [this] { leadersAttack(); }); });
    };
    after(0.5, [=, this] { NewbieDialog::showStoryDialog(NewbieFightData::getTalkByIdx(4), *this, leadersAppear); });
}

void FightNewbie::leadersAttack() {
    curStep = leadersFight;
    field().setLeaderInArmy();
    field().newbieStartFight();
    // The Kong comes 0.5 seconds after the start and talk 6 at 7.5 seconds; its end brings on the
    // next skill.
    run(seq(delay(0.5), call([] { field().leaderReleaseKong(); }), delay(7),
            call([this] { talk(6, [] { field().doTianAoSkill(); }); })));
}

void FightNewbie::showWhite() {
    field().leaderReleaseTemple();
    after(1, [this] {
        field().showWhiteFade([this] {
            talk(
                8, [this] { cbJump(); }, NewbieDialog::StoryCover::clear);
        });
        FightDirector::setTimeScale(0.5);
    });
}

// Both the skip button and the end of the last talk come here, so a dialog may still be open and
// is cleared before the scene goes.
void FightNewbie::cbJump() {
    NewbieDialog::clearNode();
    the<Director>().pop(*the<FightDirector>().getFightScene());
}
