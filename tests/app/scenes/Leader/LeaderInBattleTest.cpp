/*
 * Fights short battles with the leader and one hero, and asks whose blows change when one thing
 * the leader owns is changed. Each measurement builds its own stage from the same account, applies
 * one change to it, starts the fight and reads the attack figures. The test measures the unchanged
 * leader once, then compares each case of its table with that.
 */
#include <gtest/gtest.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/GodWeapon/GodWeaponPlayers.h"
#include "server/families/heroes/Army.h"

namespace {

// What a blow of each is worth, before the enemy's defence.
struct Blows {
    double leader = 0, hero = 0;
};

// The hero is of the yellow crystal, which topazes and the first companion favour.
Blows blowsOf(const std::function<void(Leader&)>& change) {
    BattleStage stage{smith(0).given("21_card").with([&](Account& player) {
        player.state<Army>().heroes.at("21_card").lv = 60;
        Leader& leader = player.state<Leader>();
        // The gloves are in place before the change runs, so a case can alter or copy them. The
        // deck names the piece by its key, so a copy kept under "spare" is not worn.
        leader.pieces["gloves"] = {"335_equipment", 0, {{"attack_add", 5, 100}}};
        leader.deck = {"gloves", "", "", "", "", ""};
        change(leader);
    })};
    the<DungeonData>().setNowDeck(std::string(Deck::leader), 5);
    the<DungeonData>().setNowDeck("21_card", 4);
    stage.start({.waves = {{.enemies = {{.cell = {9, 2}, .hp = 1e9}}}}});
    Blows blows;
    // The army holds the leader as well as the hero. Comparing addresses tells them apart, and
    // each unit fills its own field.
    for (const auto& unit : stage.director().getArmyArr()) {
        const FightFactor& sheet = unit->getFightFactor();
        (&*unit == &*stage.director().getFightLeader() ? blows.leader : blows.hero) =
            sheet.getRealAttack() + sheet.getIPetHurtAdd();
    }
    return blows;
}

}  // namespace

TEST(LeaderInBattle, AllThatHeWearsAndKeepsCounts) {
    const struct {
        const char* name;
        std::function<void(Leader&)> change;
        bool helpsLeader, helpsHero;
    } cases[]{
        {"a better attribute", [](Leader& his) { his.pieces["gloves"].attributes[0].amount = 150; }, true, false},
        {"stars", [](Leader& his) { his.pieces["gloves"].star = 3; }, true, false},
        {"a piece in the bag", [](Leader& his) { his.pieces["spare"] = his.pieces["gloves"]; }, false, false},
        {"decorations", [](Leader& his) { std::ranges::fill(his.decorations, Leader::Decoration{.lv = 9}); }, true,
         false},
        {"a refined god weapon", [](Leader& his) { his.godWeapons["worn"].attributes[0].grade = 4; }, true, false},
        {"a gem in the god weapon", [](Leader& his) { his.godWeapons["worn"].hole[0] = "306_gem"; }, true, true},
        {"a gem in a decoration", [](Leader& his) { his.decorations[0].hole[0] = "306_gem"; }, true, true},
        {"a gem in a spare god weapon", [](Leader& his) { his.godWeapons[his.default_lg].hole[0] = "306_gem"; }, false,
         false},
        {"a companion", [](Leader& his) { his.companions["1_beauty"] = {.exp = 500, .unlocked = true}; }, false, true},
    };
    const Blows plain = blowsOf([](Leader&) {});
    for (const auto& [name, change, helpsLeader, helpsHero] : cases) {
        SCOPED_TRACE(name);
        const Blows blows = blowsOf(change);
        // The two signs are compared: true gives 1 <=> 0, so the blow must be greater, and false
        // gives 0 <=> 0, so it must be exactly equal. A weaker blow fails either way.
        EXPECT_EQ(blows.leader <=> plain.leader, int(helpsLeader) <=> 0) << blows.leader << " for " << plain.leader;
        EXPECT_EQ(blows.hero <=> plain.hero, int(helpsHero) <=> 0) << blows.hero << " for " << plain.hero;
    }
}
