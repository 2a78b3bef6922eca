/*
 * Plays a battle of two waves and watches it every tenth of a second. At each new blow it checks
 * that the striker faces his foe and that attackers further up the screen are drawn behind him.
 * Fighters come from hero and foe, and wholeBattle joins them with an obstacle, a trap, helpers
 * and a boss.
 */
#include "app/scenes/Fight/BattleStage.h"
#include "engine/base/Format.h"

namespace {

Fighter hero(Cell cell, std::string id, int range) {
    return {.cell = cell,
            .id = std::move(id),
            .hp = 2500,
            .attack = 170,
            .range = range,
            .more = {{"critical_hit", 60}, {"hit_right", 90}, {"countryType", 2}}};
}

Fighter foe(Cell cell, std::string id, int range = 1) {
    // Rows 1, 2 and 3 get belong 3, 4 and 2, and only those in row 2 drop anything.
    return {.cell = cell,
            .id = std::move(id),
            .hp = 700,
            .attack = 70,
            .range = range,
            .speed = 150,
            .more = {{"belong", 2 + cell.y % 3}},
            .drops = cell.y == 2 ? Json::array({"gold", "13_card_patch"}) : Json()};
}

BattlePlan wholeBattle() {
    Fighter giant = foe({8, 2}, "s06", 2);
    giant.hp = 6000;
    giant.boss = true;
    return {.army = {hero({3, 2}, "a01", 1), hero({3, 1}, "13_card", 1), hero({3, 3}, "2_card", 1),
                     hero({1, 1}, "19_card", 4), hero({1, 2}, "9_card", 3)},
            .waves = {{.enemies = {foe({7, 1}, "M01"), foe({7, 2}, "M02"), foe({8, 2}, "M01"), foe({9, 3}, "M03", 4),
                                   foe({7, 3}, "6_card"), foe({9, 1}, "17_card", 3)},
                       .obstacles = {{6, 3}},
                       .traps = {{5, 1}},
                       .succor = {{foe({}, "M01"), foe({}, "M03", 4)}},
                       .succorType = SuccorType::dropIn},
                      {.enemies = {giant, foe({9, 1}, "M02"), foe({9, 3}, "b01")}, .scene = 4}},
            .realHud = true};
}

// With SHOTS_DIR it leaves a picture of every second, to be looked at.
TEST(BattleFilm, WhoStrikesFacesHisFoeAndWhoStandsInFrontIsDrawnInFront) {
    BattleStage stage{account()};
    stage.open(wholeBattle());
    int blows = 0;
    std::map<const BaseSoldier*, bool> struck;  // a tenth of a second ago
    // Ends after 120 seconds at the latest, and the final state then shows whether the battle was
    // won.
    for (int tenth = 1; !stage.layer().over && tenth < 1200; ++tenth) {
        stage.wait(0.1);
        if (tenth == 90) stage.army(1).checkReleaseMie();
        if (tenth == 130) stage.director().startKongSkill();
        // One picture in the middle of each second: tenth 15 gives battle-01.
        if (std::getenv("SHOTS_DIR") && tenth % 10 == 5) stage.shot(formatText("battle-%02d", tenth / 10));

        const Soldiers units = stage.director().getLiveSoldierArr();
        for (const BaseSoldier* unit : units) {
            const bool strikes = unit->getState() == SoldierState::attack;
            // The exchange notes the present state before anything is skipped, so an attack
            // lasting three tenths counts once, at its start.
            if (std::exchange(struck[unit], strikes) || !strikes || !unit->underAtker) continue;
            ++blows;
            const float way = unit->underAtker->pos.x - unit->pos.x;
            // Negative means that the foe is behind. With forward() at 1, a foe 30 behind passes
            // and one 80 behind fails, which leaves room for fighters who overlap.
            EXPECT_GT(way * float(unit->forward()), -50) << unit->initId << " at " << tenth;
            for (const BaseSoldier* other : units) {
                if (other->getBFake() || other->getState() != SoldierState::attack) continue;
                // Only an attacker at least 100 higher up needs the smaller z; the striker himself
                // passes by the first half.
                EXPECT_TRUE(other->pos.y < unit->pos.y + 100 || other->z < unit->z) << other->initId << " at " << tenth;
            }
        }
    }
    // Without enough blows the checks above would pass by never being run.
    EXPECT_GT(blows, 40);
    EXPECT_EQ(stage.state(), FightState::win);
}

}  // namespace
