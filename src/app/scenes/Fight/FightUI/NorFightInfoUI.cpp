/*
 * Shows hit points at the top of the battle: the leader's share goes straight to his head, while a
 * boss's share is spread over several bars lying on top of each other. initBossUI has to come
 * before setBossHp, which does nothing without a panel, and a new boss replaces the panel of the
 * last one.
 */
#include "app/scenes/Fight/FightUI/NorFightInfoUI.h"

#include <cmath>

#include "app/Common/Icons/CircleClip.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightUI/FightLeaderHead.h"
#include "app/scenes/Fight/FightUI/HudRow.h"
#include "engine/draw/Pictures.h"

namespace {

// Red and the six colours of pictureOfBar, so loading this many bars ahead covers every picture a
// longer stack can use.
constexpr int barColours = 7;

// Bar 1 is the last to empty.
std::string pictureOfBar(int number) {
    constexpr std::array colours{"orange", "yellow", "green", "cyan", "blue", "purple"};
    // Bar 1 is red, 2 is orange and 7 is purple; from 8 on the six colours repeat, starting with
    // orange.
    return std::string("Img/Fight/ui/blood_") + (number < 2 ? "red" : colours[(number - 2) % colours.size()]) + ".png";
}

void showBar(ProgressBar& bar, int number, double percent) {
    bar.visible = number >= 1;
    bar.setPicture(pictureOfBar(number));
    bar.setPercent(percent);
}

}  // namespace

void NorFightInfoUI::init() {
    row_ = &add<HudRow>(HudRow::top);
    if (the<FightDirector>().getFightLeader()) initMyDeckInfo();
}

void NorFightInfoUI::initMyDeckInfo() {
    leaderHead = &row_->add<FightLeaderHead>(FightLeaderHead::of(*the<FightDirector>().getFightLeader()));
    leaderHead->pos = {90, 700};
}

void NorFightInfoUI::setLeaderHp(double share) {
    if (leaderHead) leaderHead->setHpRate(share);
}

void NorFightInfoUI::initBossUI(std::string_view bossId, int hpLine, std::string_view bossName) {
    if (boss_) boss_->root().remove();
    boss_ = Ui::load(*row_, "CSB/Fight/BossPanel.csb");
    boss_->text("bossName", bossName);
    boss_->get("portrait").add<CircleClip>("IMGUI/Card/Head/" + std::string(bossId) + ".png", 96);
    bossBloodNum = std::max(1, hpLine);
    for (int bar = 1; bar <= std::min(bossBloodNum, barColours); ++bar) the<Pictures>().get(pictureOfBar(bar));
    setBossHp(1);
}

void NorFightInfoUI::setBossHp(double share) {
    if (!boss_) return;
    const double bars = std::clamp(share, 0.0, 1.0) * bossBloodNum;
    // With 3 bars and half the hit points, bars is 1.5: bar 2 is current and 50 percent full, with
    // a full bar 1 beneath it. The tiny subtraction keeps a rounding error just above a whole
    // number from opening another, almost empty bar.
    const int current = int(std::ceil(bars - 1e-9));
    const double fill = 100 * (bars - (current - 1));
    showBar(boss_->get<ProgressBar>("currentBar"), current, fill);
    showBar(boss_->get<ProgressBar>("nextBar"), current - 1, 100);
    boss_->text("barCount", "X" + std::to_string(current));
    boss_->show("barCount", current > 1);

    Node& trail = boss_->get("trailingBar");
    trail.stopAllActions();
    // At zero hit points current is 0 and fill works out as 100. showBar hides that bar, but the
    // trail has to be sent to 0 explicitly.
    trail.run(progressTo(0.15, current >= 1 ? fill : 0));
}
