#include "app/scenes/Campaign/FieldArmy.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Soldier/GreatBlow.h"
#include "server/Account.h"
#include "server/Content.h"
#include "server/families/heroes/Army.h"

void FieldArmy::raise(Account& player, const Content& content, const std::vector<std::string>& cids, int level) {
    Army& army = player.state<Army>();
    for (const std::string& cid : cids) {
        army.recruit(cid, content);
        Army::Hero& hero = army.heroes.at(cid);
        hero.lv = level;
        hero.star = std::max(hero.star, 1 + level / 10);
        std::ranges::fill(hero.skills, 1 + level / 2);
        for (const auto& [stage, row] : content.table("cardstageconfig").members())
            if (row["need_card_lv"].toInt() <= level - 3) hero.stage = int(Json(stage).toInt());
        army.weapons.at(hero.starterWeapon).lv = level;
    }
}

bool FieldArmy::fightOut(TestStage& stage, Request endOfAWin, const std::string& room, Answer answer) {
    constexpr Point field{667, 420};
    const Json before = stage.lastSent(endOfAWin);
    stage.waitUntil([&] { return stage.isOpen<FightLayer>(); });
    const FightLayer& battle = *stage.all<FightLayer>().front();
    FightDirector& director = the<FightDirector>();
    for (int taps = 0; taps < 100 && !battle.getIsFightState(); ++taps) stage.frame(0.2).tap(field);
    if (!stage.shows("autoLight"))
        stage.tap("autoBtn");  // below level 15 it refuses, and they fight without their skills, but for one answer
    EXPECT_EQ(stage.shows("autoLight"), stage.savedAccount().property.lv >= 15);

    constexpr int beforeHisFirstBlow = 6;
    int seconds = 0, withHim = 0;
    const auto won = [&] { return stage.lastSent(endOfAWin) != before; };
    for (; seconds < 400 && !won() && battle.getState() != FightState::fail; ++seconds) {
        stage.frame(0.24).frame(0.24).frame(0.24).frame(0.24).tap(field);  // a boss waits for a tap
        const GreatBlow* blow = GreatBlow::ofTheWave();
        if (answer == Answer::nothing || !blow || !battle.getIsFightState()) continue;
        if (++withHim == beforeHisFirstBlow || blow->isRaised()) stage.tap("shenSkBtn");
    }
    if (std::getenv("ROOMS")) {
        std::cout << room << (won() ? " won " + stage.lastSent(endOfAWin)["star"].toText() : " LOST") << " in "
                  << seconds << " s, life left:";
        for (BaseSoldier* unit : director.getArmyArr()) std::cout << ' ' << int(unit->getHpPer() * 100);
        std::cout << std::endl;
    }
    return won();
}
