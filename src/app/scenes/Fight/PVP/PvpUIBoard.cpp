/*
 * Extends the normal battle HUD with the parts an arena fight needs: a layer against touches,
 * chance labels on the skill buttons, a head with name and luck for each leader, and the node that
 * runs the crystals. The heads are built in init and again when the luck show ends, so they must
 * be able to pick up a fight in progress. The layer starts the crystals and the show through
 * setTwoSideCystalData and showLuckAnim.
 */
#include "app/scenes/Fight/PVP/PvpUIBoard.h"

#include "app/Common/Labels/ColorLabel.h"
#include "app/Common/Screens/NewbieTouchLayer.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/PVP/PvpCrystalNode.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/draw/ColorLayer.h"

using enum SoldierGroupType;

namespace {

constexpr int blockerZ = 1999, luckZ = 3000;  // the keys lie between them
constexpr float namePlateRoom = 240;
constexpr Color lesserLuck{255, 0, 0};

Soldiers unitsOf(SoldierGroupType side) {
    return side == Army ? the<FightDirector>().getArmyArr() : the<FightDirector>().getEnemyArr();
}

// The opponent's reads from the right.
void addNamePlate(Node& head, const std::string& playerName, int64_t luck, SoldierGroupType side) {
    const Ui ui = Ui::load(head, side == Army ? "CSB/Fight/OwnNamePlate.csb" : "CSB/Fight/OpponentNamePlate.csb");
    auto& line = ui.get("line").add<ColorLabel>();
    const std::string total = std::to_string(luck);
    // Both plates are built from left to right, so name and luck swap places around the picture
    // for the opponent.
    line.addString((side == Army ? playerName : total) + " ", Color::white, 24);
    line.addSprite("Img/Fight/ctrlBoard/luck.png");
    line.addString(" " + (side == Army ? total : playerName), Color::white, 24);
    if (side != Army) line.setRight();
    // Fitting comes last, when all the pieces are in the line and its full width is known.
    line.fitInto(namePlateRoom);
}

// It is `bigger` when it has no less luck than the other.
Action weigh(const Ui& panel, int64_t luck, bool bigger, Point goal) {
    panel.text("total", luck, bigger ? Color::white : lesserLuck);
    panel.show("light", bigger);
    panel.get("light").run(forever(rotateBy(0.8, 70)));
    // The returned action takes 0.4 + 0.5 + 0.45 = 1.35 seconds: the panel grows, waits, then
    // shrinks while it flies to its goal. The side with less luck grows to just 0.7 and has its
    // total in red.
    return seq(scaleTo(0.4, bigger ? 1 : 0.7f, ease::in(0.4)), delay(0.5),
               together(moveTo(0.45, goal, ease::out(0.2)), scaleTo(0.45, 0.01f, ease::out(0.2))));
}

}  // namespace

void PvpUIBoard::init() {
    NorFightUIBoard::init();
    add<NewbieTouchLayer>().z = blockerZ;
    showChances();
    // The heads get a parent of their own, so that they can be replaced without touching the rest
    // of the top row.
    heads_ = &topRow_->add<Node>();
    initTwoSideHead();
}

void PvpUIBoard::initEnergyBoard() {
    cystalNode_ = &add<PvpCrystalNode>(addCrystalBoard());
}

void PvpUIBoard::setTwoSideCystalData() {
    cystalNode_->setTwoSideCystalData();
}

void PvpUIBoard::showChances() {
    // Without the first button no label is made. When it exists, the second is taken to exist too.
    if (!huSkBtn) return;
    const auto label = [](Node& button, const char* picture) {
        auto& chance = button.add<Sprite>(picture);
        chance.pos = {0, -38};
        chance.z = 100000;
    };
    label(*huSkBtn, "Img/Fight/ctrlBoard/28per.png");
    label(*shenSkBtn, "Img/Fight/ctrlBoard/25per.png");
}

int64_t PvpUIBoard::getLuck(SoldierGroupType side) {
    // The fraction is cut off, so a total of 99.9 shows as 99.
    return int64_t(PvpCrystalNode::luckOf(unitsOf(side)));
}

void PvpUIBoard::initTwoSideHead() {
    // Clearing first makes this method fit for repeated calls; otherwise the new heads would lie
    // over the old.
    heads_->removeChildren();
    addLeaderHead(FightLeaderHead::ofPlayer(), Army);
    addLeaderHead(opponent_, Enemy);
}

void PvpUIBoard::addLeaderHead(FightLeaderHead::Params player, SoldierGroupType side) {
    // Taking the name out leaves it empty in the parameters, so the head doesn't get it and the
    // plate alone shows it.
    const std::string playerName = std::exchange(player.name, {});  // for a plate that shows the luck as well
    auto& head = heads_->add<FightLeaderHead>(std::move(player));
    head.name = side == Army ? "leaderHead" : "oppHead";
    head.pos = {side == Army ? 90 : 1279, 700};
    addNamePlate(head, playerName, getLuck(side), side);
    // In this arena the heads are darkened and follow no leader's health.
    if (arena_ == Arena::warlords) return head.setBloodDark();
    for (BaseSoldier* unit : unitsOf(side)) {
        if (!unit->getBLeader()) continue;
        unit->bindLeaderHead(head);
        // The rate is set at once, because a head that is rebuilt during the fight may meet a
        // leader who is already hurt.
        head.setHpRate(unit->getHpPer());
    }
}

void PvpUIBoard::showLuckAnim() {
    auto& overlay = add<ColorLayer>(Color::black.withAlpha(178));
    overlay.z = luckZ;
    const Ui ui = Ui::load(overlay, "CSB/Fight/Luck.csb");
    const int64_t own = getLuck(Army), other = getLuck(Enemy);
    // The goal moves with the top row, so the panels fly to the heads wherever that row has been
    // placed.
    const float top = 720 + topRow_->pos.y;
    ui.get("ownLuck").run(weigh(ui.part("ownLuck"), own, own >= other, {300, top}));
    // Both panels take the same time, so one callback at the end of the opponent's is enough to
    // close the show and rebuild the heads.
    ui.get("oppLuck").run(seq(weigh(ui.part("oppLuck"), other, own < other, {1034, top}), call([this, &overlay] {
                                  overlay.remove();
                                  initTwoSideHead();
                              })));
}
