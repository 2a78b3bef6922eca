/*
 * Offers a revival at a price, or opens StrengthenWay at once where the mode has none. A tap on a
 * bonus sets addIndex, checkRevive tests the choice and the coins and sends the request, and
 * cbRequest grants the bonus, raises the army and closes the window. DungeonData keeps the counts
 * from which the price and the bonuses already taken are shown.
 */
#include "app/scenes/Fight/Result/SettleFailLayer.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr double bonusShare = 0.05;
// Entry 0 belongs to bonus 1, entry 3 to bonus 4. A bonus past the end of this table gives
// crystals instead.
constexpr void (FightFactor::*statBonuses[])(double){&FightFactor::addAtk, &FightFactor::addDefence,
                                                     &FightFactor::addMDefence, &FightFactor::addHpF};
constexpr int crystalsOfTheLastBonus = 3;

int64_t price() {
    // cbRequest raises the index after each revival, so the price grows in steps of 20: 20 at
    // index 1, 40 at index 2.
    return 20 * the<DungeonData>().getReviveIdx();
}

}  // namespace

void openSettleFail(FightLayer& battle) {
    if (BattleMode::current().offersRevival)
        open<SettleFailLayer>(battle);
    else
        open<StrengthenWay>(battle);
}

void SettleFailLayer::initUI() {
    loadWhole("CSB/BattleField/SettleFail.csb");
    ui_.button("Btn1", {anniu(3), getLanText("BackBack")}, [this] { hideWhile(open<StrengthenWay>(*this)); });
    leavesBy(ui_.get("Btn1"));
    ui_.button("Btn2", {anniu(1), getLanText("Revive")}, [this] { checkRevive(); });
    ignoreLateTaps(ui_, {"Btn1", "Btn2"});
    ui_.text("Text_1", price());
    for (int bonus = 1; bonus <= DungeonData::reviveBonuses; ++bonus) initAddProp(bonus);
}

void SettleFailLayer::initAddProp(int bonus) {
    const Ui offer = ui_.part(formatText("bonus%d", bonus));
    offer.text("caption", Language::getLanTable("FUAddStrArr")[size_t(bonus - 1)]);
    if (const int taken = the<DungeonData>().getReviveDataByIdx(bonus); taken > 0) offer.text("taken", taken);
    // The icon's place is copied now, and the mark "chosen" moves to it with an offset. A new tap
    // simply replaces the earlier choice.
    offer.button("icon", {formatText("IMGUI/BattleField/Settle/%d.png", bonus)},
                 [this, bonus, place = offer.root().pos] {
                     addIndex = bonus;
                     ui_.show("chosen");
                     ui_.get("chosen").pos = place + Point{50, -40};
                 });
}

void SettleFailLayer::checkRevive() {
    // 0 means that nothing is chosen yet. It must not get through, because cbRequest takes
    // addIndex - 1 as an index.
    if (addIndex == 0) return showToast(getLanText("Text_Fight2"));
    if (the<UserData>().getUserInfo().coin_ >= price())
        send(Req::MainRevive, {}, Shown{price()});
    else
        ComFunc::jumpToCharge(*this);
}

void SettleFailLayer::cbRequest(Request, const Json&) {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setReviveIdx(dungeon.getReviveIdx() + 1);
    dungeon.setReviveDataByIdx(addIndex);
    // Bonuses 1 to 4 go to each unit of the army before revive() is called.
    if (addIndex <= std::ssize(statBonuses))
        for (BaseSoldier* unit : the<FightDirector>().getArmyArr())
            (unit->getFightFactor().*statBonuses[addIndex - 1])(bonusShare);
    the<FightDirector>().revive();
    // The timer hangs on the battle and captures nothing of this window, which is deleted below,
    // long before the two seconds are over.
    if (FightLayer* battle = the<FightDirector>().getFightLayer(); battle && addIndex > std::ssize(statBonuses))
        battle->after(2, [] {
            for (int crystal = 0; crystal < crystalsOfTheLastBonus; ++crystal)
                the<EnergyData>().addEnergy(enumEnergyAddType::Time);
        });
    MusicDirector::playFightEffect("revive");
    deleteMe();
}
